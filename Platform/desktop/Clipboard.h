// The clipboard: data that programs leave for each other, the same thing in several flavours. A flavour is named by a
// four-character type and has its stored form: 'utxt' is UTF-16 and 'TEXT' Mac Roman, without an end mark; 'PICT' is a
// picture; other types are the business of the programs that know them. Numbers in all of them are big-endian.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// The types that are known here.
enum FlavourType : uint32_t {
    kUnicodeTextFlavour = 0x75747874, // utxt
    kMacTextFlavour = 0x54455854,     // TEXT
    kRichTextFlavour = 0x52544620,    // "RTF "
    kPictureFlavour = 0x50494354,     // PICT
    kFilesFlavour = 0x6675726C,       // furl, a list of addresses
};

using Flavours = std::map<uint32_t, std::vector<uint8_t>>;

// A text goes out as 'utxt' and 'TEXT', and comes from the first of them that there is.
Flavours FlavoursOfText(std::u16string_view inText);
std::optional<std::u16string>
TextOfFlavours(const std::function<std::optional<std::vector<uint8_t>>(uint32_t inType)>& inGet);

class Clipboard {
public:
    static Clipboard& Current();
    static void SetCurrent(std::unique_ptr<Clipboard> inClipboard);

    virtual ~Clipboard() = default;

    virtual void Clear() = 0; // before a new set of flavours
    virtual bool Put(uint32_t inType, std::span<const uint8_t> inData) = 0;
    virtual bool Has(uint32_t inType) = 0;
    virtual std::optional<std::vector<uint8_t>> Get(uint32_t inType) = 0;
};

// Shared by what runs in this process, and by nobody else.
class ScriptedClipboard : public Clipboard {
public:
    void Clear() override { fFlavours.clear(); }
    bool Put(uint32_t inType, std::span<const uint8_t> inData) override;
    bool Has(uint32_t inType) override { return fFlavours.contains(inType); }
    std::optional<std::vector<uint8_t>> Get(uint32_t inType) override;

private:
    Flavours fFlavours;
};

} // namespace platform
