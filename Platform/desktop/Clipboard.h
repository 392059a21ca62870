// The clipboard: data that programs leave for each other, the same thing in several flavours. A flavour is named by a
// four-character type and has its stored form: 'utxt' is UTF-16 and 'TEXT' Mac Roman, without an end mark; 'PICT' is a
// picture; other types are the business of the programs that know them. Numbers in all of them are big-endian.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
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
    kPicturesFlavour = 0x50494373,    // PICs: where there are several, each behind its size in four bytes
    kFilesFlavour = 0x6675726C,       // furl, a list of addresses
};

using Flavours = std::map<uint32_t, std::vector<uint8_t>>;

// A text goes out as 'utxt' and 'TEXT', and comes from the first of them that there is.
Flavours FlavoursOfText(std::u16string_view inText);
std::optional<std::u16string>
TextOfFlavours(const std::function<std::optional<std::vector<uint8_t>>(uint32_t inType)>& inGet);

// Several pictures go as all of them, and as the first for those who take only one.
Flavours FlavoursOfPictures(std::vector<std::vector<uint8_t>> inPictures);
std::vector<std::vector<uint8_t>>
PicturesOfFlavours(const std::function<std::optional<std::vector<uint8_t>>(uint32_t inType)>& inGet);

// Flavours of which some are written only when somebody asks for them.
class OfferedFlavours {
public:
    using Writer = std::function<std::vector<uint8_t>(uint32_t inType)>;

    OfferedFlavours() = default;
    explicit OfferedFlavours(Flavours inFlavours) : fFlavours(std::move(inFlavours)) {}

    void Clear();
    void Put(uint32_t inType, std::span<const uint8_t> inData);
    void Promise(std::span<const uint32_t> inTypes, Writer inWrite); // all that are promised at a time
    void KeepPromises();                                             // writes those that are left

    bool Has(uint32_t inType) const { return fFlavours.contains(inType); }
    std::optional<std::vector<uint8_t>> Get(uint32_t inType) {
        return Has(inType) ? std::optional(Find(inType)) : std::nullopt;
    }
    const std::vector<uint8_t>& Find(uint32_t inType); // one that there is
    const Flavours& GetAll() const { return fFlavours; }

private:
    Flavours fFlavours;
    std::set<uint32_t> fPromised;
    Writer fWrite;
};

class Clipboard {
public:
    static Clipboard& Current();
    static void SetCurrent(std::unique_ptr<Clipboard> inClipboard);

    virtual ~Clipboard() = default;

    virtual void Clear() = 0; // before a new set of flavours
    virtual bool Put(uint32_t inType, std::span<const uint8_t> inData) = 0;
    virtual void Promise(std::span<const uint32_t> inTypes, OfferedFlavours::Writer inWrite) = 0;
    virtual void KeepPromises() = 0; // before their writer ends
    virtual bool Has(uint32_t inType) = 0;
    virtual std::optional<std::vector<uint8_t>> Get(uint32_t inType) = 0;
};

// Shared by what runs in this process, and by nobody else.
class ScriptedClipboard : public Clipboard {
public:
    void Clear() override { fFlavours.Clear(); }
    bool Put(uint32_t inType, std::span<const uint8_t> inData) override { return fFlavours.Put(inType, inData), true; }
    void Promise(std::span<const uint32_t> inTypes, OfferedFlavours::Writer inWrite) override {
        fFlavours.Promise(inTypes, std::move(inWrite));
    }
    void KeepPromises() override { fFlavours.KeepPromises(); }
    bool Has(uint32_t inType) override { return fFlavours.Has(inType); }
    std::optional<std::vector<uint8_t>> Get(uint32_t inType) override { return fFlavours.Get(inType); }

private:
    OfferedFlavours fFlavours;
};

} // namespace platform
