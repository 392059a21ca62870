/*
 * Registers the host's services for formatting and reading values. One hands out four callbacks,
 * for dates, times, numbers and texts, which write their results through Put into the caller's
 * buffer; the others answer in the block itself.
 */
#include "Host/FormatServices.h"

#include "Host/dialogs/Formats.h"

#include <algorithm>

namespace host {

// Into the caller's text, as much as there is room for.
static void Put(const std::u16string& from, char16_t* text, int32_t capacity) {
    // A negative capacity counts as 0. The closing zero comes on top: with capacity 4, 12:30
    // becomes 12:3 and a zero at index 4, so the buffer has to hold capacity + 1 units.
    const size_t length = std::min(from.size(), size_t(std::max(capacity, 0)));
    std::copy_n(from.begin(), length, text);
    text[length] = 0;
}

void OfferFormats(Services& services) {
    services.Offer(kQoGetFormatters, [](QoCallExBlock& block) {
        *static_cast<QoFormatters*>(block.pointer) = {
            true,
            [](const HostDate& date, char16_t* text, int32_t capacity, int16_t format) {
                Put(FormatDate(date, format), text, capacity);
            },
            [](int32_t seconds, char16_t* text, int32_t capacity, int16_t format) {
                Put(FormatTime(seconds, format), text, capacity);
            },
            [](char16_t* text, int32_t capacity, const char16_t* format) {
                Put(FormatNumber(text, format), text, capacity);
            },
            [](char16_t* text, int32_t capacity, const char16_t* format) {
                Put(FormatText(text, format), text, capacity);
            },
        };
    });
    services.Offer(kQoParseValue, [](QoCallExBlock& block) {
        block.param2 = ParseTime(block.name);
        block.error = block.param1 == kHostTime && block.param2 >= 0 ? 0 : -1;
    });
    services.Offer(kQoGetCentury, [](QoCallExBlock& block) {
        block.param1 = 30;
        block.param2 = 19;
    });
}

} // namespace host
