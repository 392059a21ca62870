// Prints the tables that host programs meet as numbers, for the page that describes them: a line a row, with tabs.
#include "commands/xVergoCommands.h"
#include "document/xVergoCommandNumber.h"
#include "document/xVergoDocumentProperties.h"
#include "document/xVergoFileFormats.h"
#include "menus/xVergoActions.h"

#include <cstdio>

static void PrintCommands() {
    // Tries the positive 16-bit numbers one after another, so the rows are sorted and gaps are
    // left out.
    for (int32_t number = 1; number <= INT16_MAX; number++)
        if (FindCommand(number)) std::printf("command\t%d\n", number);
}

// A format gets a row for each of its kinds; a kind of 0 is an empty place. The four characters
// are unpacked from the highest byte down, so 0x54455854 prints as TEXT, and the last two columns
// are 1 or 0.
static void PrintFormats() {
    for (const xVergoFileFormat& format : gFileFormats)
        for (const uint32_t kind : format.kinds)
            if (kind)
                std::printf("format\t%c%c%c%c\t%d\t%d\n", char(kind >> 24), char(kind >> 16), char(kind >> 8),
                            char(kind), format.read != nullptr, format.write != nullptr);
}

static void PrintProperties() {
    // Indexed by the range's form, so the order must be that of its values.
    constexpr const char* kForms[] = {"number", "length", "colour"};
    for (int32_t id = 0; id < xVergoDocumentProperty::kCount; id++)
        if (const auto range = GetDocumentPropertyRange(id))
            std::printf("property\t%d\t%s\t%d\t%d\n", id, kForms[range->form], range->min, range->max);
}

static void PrintActions() {
    for (const auto& [action, command] : gCommandActions) std::printf("action\t%d\t%d\n", action, command);
}

int main() {
    PrintCommands();
    PrintFormats();
    PrintProperties();
    PrintActions();
}
