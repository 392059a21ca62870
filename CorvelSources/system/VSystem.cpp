/*
 * Copies the user's number, date and time settings when the system object is made, supplies the
 * words for true and false, and counts clicks. The settings are read once, in the constructor. The
 * words are loaded on first use, and the click count lives on from one call of IsMultipleClick to
 * the next.
 */
#include "system/VSystem.h"

#include "Platform/desktop/Clock.h"
#include "Platform/desktop/Events.h"
#include "Platform/desktop/Settings.h"
#include "system/VResourceFile.h"

#include <cstdlib>
#include <utility>

namespace oldpack {

VSystem* gSystem = nullptr;

constexpr int16_t kBooleanWords = 9003;

// A suffix stands apart from its time.
static void SetSuffix(VString& outText, const std::u16string& inSuffix) {
    if (inSuffix.empty()) return;
    outText.AppendUniChar(u' ');
    outText.AppendUniCString(inSuffix.c_str());
}

VSystem::VSystem() : fLastClickTime(platform::Ticks()) {
    const platform::Settings& settings = platform::CurrentSettings();
    fDecimalSeparator = settings.decimalSeparator;
    fThousandsSeparator = settings.thousandsSeparator;
    fDateSeparator = settings.dateSeparator;
    fTimeSeparator = settings.timeSeparator;
    fDateOrder = int32_t(settings.dateOrder);
    f12HourClock = settings.twelveHourClock;
    SetSuffix(fAMText, settings.morning);
    SetSuffix(fPMText, settings.evening);
}

void VSystem::GetBooleanWord(VString& outWord, bool inValue) {
    // An empty true word means not loaded yet, so without a resource file the next call tries
    // again.
    if (fTrueWord.IsEmpty() && gPlugInResFile) {
        gPlugInResFile->GetString(fFalseWord, kBooleanWords, 1);
        gPlugInResFile->GetString(fTrueWord, kBooleanWords, 2);
    }
    outWord.FromString(inValue ? fTrueWord : fFalseWord);
}

int32_t VSystem::IsMultipleClick(const VPoint& inWhere, int64_t inWhen, bool inMouseUp) {
    // A release leaves the remembered click alone, so it can't break a series.
    if (inMouseUp) return 0;
    const platform::Desktop& desktop = platform::Desktop::Current();
    const platform::Window* const window = desktop.FindWindowAt(desktop.Input().mouse);
    const platform::WindowRef in = window ? window->GetRef() : 0;
    // The window is exchanged first, so it is remembered even when the distance test fails. Up to
    // 2 pixels each way from the previous click still count as the same place.
    const bool near = std::exchange(fClickedWindow, in) == in && std::abs(inWhere.x - fLastClick.x) < 3 &&
                      std::abs(inWhere.y - fLastClick.y) < 3;
    // The count starts from 0 and the answer from 1: a third quick click in one place makes it 2
    // and answers 3.
    fClickCount = near && inWhen - fLastClickTime < GetDoubleClickTime() ? fClickCount + 1 : 0;
    fLastClick = inWhere;
    fLastClickTime = inWhen;
    return fClickCount + 1;
}

} // namespace oldpack
