/*
 * Reads the table templates from the plug-in's "ARAY" resources in the order of their ids; each
 * resource has a flag for rules, an alignment and one list of settings for each part of a table.
 */
#include "dialogs/xVergoTableTemplates.h"

#include "core/VArrays.h"
#include "core/VStream.h"
#include "system/VResourceFile.h"
#include "text/xVergoChunks.h"

#include <algorithm>

using namespace oldpack;

// A count, then a property's number and its value for each. Those of no property are left out.
static std::vector<xVergoSetting> ReadSettings(VStream& ioStream) {
    std::vector<xVergoSetting> settings;
    for (int32_t count = ioStream.GetWord(); count > 0 && !ioStream.GetLastError(); count--) {
        // Both are read before the property is judged, so that a setting that is left out doesn't
        // put the stream out of step.
        const int32_t id = ioStream.GetLong(), value = ioStream.GetLong();
        if (IsCharacterProperty(id) || IsParagraphProperty(id)) settings.push_back({id, value});
    }
    return settings;
}

static xVergoTableTemplate ReadTemplate(VStream& ioStream, const VString& inName) {
    constexpr uint32_t unused = 3;
    xVergoTableTemplate look;
    look.name.FromString(inName);
    look.hasRules = ioStream.GetByte() != 0;
    for (uint32_t i = 0; i < unused; i++) ioStream.GetByte();
    // Clamped, because a number from a resource may lie outside the kinds that a column can have.
    look.alignment = xVergoTab::Kind(std::clamp<int16_t>(ioStream.GetWord(), xVergoTab::kLeft, xVergoTab::kDecimal));
    // The lists are stored in the order of the Part values, so that order can't change without the
    // resources.
    for (auto& settings : look.settings) settings = ReadSettings(ioStream);
    return look;
}

std::vector<xVergoTableTemplate> ReadTableTemplates() {
    constexpr VCode kind = "ARAY"_code;
    std::vector<xVergoTableTemplate> templates;
    std::vector<int16_t> ids;
    if (const auto all = gPlugInResFile->GetResourceIDs(kind))
        for (int32_t i = 1; i <= all->GetCount(); i++) ids.push_back(all->GetWord(i));
    // Callers pick templates by index, and sorting makes the lowest id the first.
    std::ranges::sort(ids);
    for (const int16_t id : ids) {
        VStr<255> name;
        gPlugInResFile->GetResourceName(name, kind, id);
        const StResource resource(*gPlugInResFile, kind, id);
        ReadFromMemory(resource.Bytes(), [&](VStream& stream) {
            templates.push_back(ReadTemplate(stream, name));
            return true;
        });
    }
    return templates;
}
