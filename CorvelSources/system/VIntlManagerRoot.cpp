/*
 * Owns the shared language data: managers by language, converter data by encoding and case tables
 * by type and language, made when first asked for and then kept. Create must come before other
 * use, as it makes the root with manager 0 and points gIntl at that manager. The language of
 * manager 0 also serves later managers whose own table is missing. Shutdown clears both globals.
 */
#include "system/VIntlMgr.h"

#include "system/VLanguages.h"

#include "Platform/Bytes.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <numeric>

namespace oldpack {

VIntlManagerRoot* gIntlRoot = nullptr;
VIntlMgr* gIntl = nullptr;

void VIntlManagerRoot::Create(int32_t inLanguage) {
    if (!gIntlRoot) new VIntlManagerRoot(inLanguage); // registers itself
    gIntl = gIntlRoot->fManagers[0].get();
}

void VIntlManagerRoot::Shutdown() {
    // Cleared before the root goes, as it is a plain pointer to a manager the root holds.
    gIntl = nullptr;
    delete gIntlRoot;
}

VIntlManagerRoot::VIntlManagerRoot() { gIntlRoot = this; }

// Its managers look for the root while they are made. When one fails, the destructor takes the root back.
VIntlManagerRoot::VIntlManagerRoot(int32_t inLanguage) : VIntlManagerRoot() {
    const int16_t script = SystemScript();
    fDoubleByteSystem = script == 1 || script == 2 || script == 3 || script == 25; // Japanese, Chinese, Korean
    fApplicationLanguage = LanguageForScript(script);
    VRef<VIntlMgr> manager = VRef<VIntlMgr>::Adopt(new VIntlMgr);
    // Manager 0 isn't there yet to lend its language, so 1033 serves as the fallback here.
    if (manager->Init(inLanguage) == VIntlMgr::kMissingTable) manager->Init(1033);
    fManagers[0] = manager;
}

VIntlManagerRoot::~VIntlManagerRoot() { gIntlRoot = nullptr; }

void VIntlManagerRoot::Init() {
    fKeyboards.InitKeyboards();
    SelectLanguage(0, false);
}

void VIntlManagerRoot::SelectLanguage(int32_t inLanguage, bool inForce) {
    fCurrent = GetManager(inLanguage);
    fKeyboards.SelectKeyboard(inLanguage, inForce);
}

VRef<VIntlMgr> VIntlManagerRoot::GetManager(int32_t inLanguage) {
    VRef<VIntlMgr>& manager = fManagers[inLanguage];
    if (!manager) {
        manager = VRef<VIntlMgr>::Adopt(new VIntlMgr);
        // A substitute is kept under the language asked for, so the failed search isn't repeated.
        if (manager->Init(inLanguage) == VIntlMgr::kMissingTable) manager->Init(fManagers[0]->GetLanguage());
    }
    return manager;
}

VRef<VIntlConverterData> VIntlManagerRoot::GetConverterData(int32_t inEncodingCode) {
    if (inEncodingCode < 0 || inEncodingCode >= int32_t(fConverterData.size())) return {};
    VRef<VIntlConverterData>& data = fConverterData[size_t(inEncodingCode)];
    if (!data) data = VRef<VIntlConverterData>::Adopt(new VIntlConverterData(inEncodingCode));
    return data;
}

// Ranges in ascending order, each with a replacement for every character of it. What damage follows is left out.
static std::shared_ptr<const VCaseTable> ReadCaseTable(VTableBytes inBytes) {
    using platform::GetU16;
    auto table = std::make_shared<VCaseTable>(0x10000);
    // Each character first maps to itself, so those outside the ranges stay as they are.
    std::iota(table->begin(), table->end(), u'\0');
    if (inBytes.size() < 2) return table;
    VTableBytes rest = inBytes.subspan(2);
    for (int ranges = GetU16(&inBytes[0]); ranges > 0 && rest.size() >= 4; ranges--) {
        const size_t first = GetU16(&rest[0]), last = GetU16(&rest[2]);
        rest = rest.subspan(4);
        // A range from 0x61 to 0x7A needs 26 replacements, 52 bytes; when fewer remain, reading
        // stops and the ranges before it stand.
        if (last < first || rest.size() < 2 * (last - first + 1)) break;
        for (size_t character = first; character <= last; character++, rest = rest.subspan(2))
            (*table)[character] = GetU16(&rest[0]);
    }
    return table;
}

std::shared_ptr<const VCaseTable> VIntlManagerRoot::GetCaseTable(VCode inType, int32_t inLanguage) {
    std::shared_ptr<const VCaseTable>& table = fCaseTables[{inType, inLanguage}];
    if (table) return table;
    const VTableBytes bytes = FindLanguageResource(inType, inLanguage);
    if (!bytes.empty()) return table = ReadCaseTable(bytes);
    // The table of language 0 is kept under this language too. If that is missing as well, the
    // answer is null and the next call searches again.
    return inLanguage ? table = GetCaseTable(inType, 0) : nullptr;
}

int32_t VIntlManagerRoot::ComposeUnicode(UniChar* ioChars, int32_t inByteCount) {
    // Both counts are in bytes. The result goes back in place: 6 bytes that compose to two
    // characters return 4, and the last 2 bytes keep their old contents.
    const std::u16string composed = platform::Compose({ioChars, size_t(inByteCount / 2)});
    const int32_t byteCount = int32_t(composed.size() * 2);
    if (byteCount > inByteCount) return inByteCount; // a few characters grow; there is no room for that
    std::copy(composed.begin(), composed.end(), ioChars);
    return byteCount;
}

} // namespace oldpack
