// The system object: file kinds, fonts, international settings, clicks, and small services of the machine. One
// instance, gSystem, from the library's start to its end.
#pragma once

#include "core/VArrays.h"
#include "core/VString.h"
#include "graphics/VRect.h"

#include <memory>
#include <vector>

namespace oldpack {

class VFile;
class VFolder;
class VResourceFile;

struct VDateTimeRecord {
    uint16_t year, month, day, weekday /* 0 Sunday */, hour, minute, second, reserved;
};

struct VMargins {
    int32_t left = 0, top = 0, right = 0, bottom = 0;
};

class VSystem : public VObject {
public:
    static constexpr VCode kAnyFile = "????"_code;

    VSystem();

    // File kinds: the library's own codes, mapped to system file types and to codes of file-name extensions.
    void LoadFileKindMap();
    bool IsKnownKind(VCode inKind) const;
    VCode GetMacKindFromVirtualKind(VCode inKind) const;
    VCode GetKindCodeFromVirtualKind(VCode inKind) const;
    bool IsStationeryKind(VCode inKind) const;
    VCode GetVirtualKindFromMacKind(VCode inType, bool inStationery, const VString* inName = nullptr) const;
    VCode RegisterFileKind(VCode inExtensionCode);
    VCode RegisterMacType(VCode inType);
    void UnregisterKind(VCode inKind);
    VCode GetExtensionCode(const VString& inName) const;

    // Fonts. A name that was ever asked for keeps its number, whether it is installed or not.
    void ActivateFonts();
    VArrayString& GetFontNames() { return fFontNames; } // of the families installed at start-up, sorted
    VArrayString& GetFontDisplayNames() { return fFontDisplayNames; }
    int16_t GetFontNumber(const VString& inName);
    void GetFontName(int16_t inNumber, VString& outName) const;

    // International settings.
    UniChar GetDecimalSeparator() const { return fDecimalSeparator; }
    UniChar GetThousandsSeparator() const { return fThousandsSeparator; }
    UniChar GetDateSeparator() const { return fDateSeparator; }
    UniChar GetTimeSeparator() const { return fTimeSeparator; }
    const VString& GetAMText() const { return fAMText; }
    const VString& GetPMText() const { return fPMText; }
    int32_t GetDateOrder() const { return fDateOrder; } // 0 month-day-year, 1 day-month-year, 2 year-month-day, ...
    bool Is12HourClock() const { return f12HourClock; }
    void GetBooleanWord(VString& outWord, bool inValue);

    // 1 a single click, 2 a double one, ...; 0 for a mouse-up. The time is in ticks.
    int32_t IsMultipleClick(const VPoint& inWhere, int64_t inWhen, bool inMouseUp);

    // Screens.
    int32_t GetMenuBarHeight(bool inFixed) const;
    VRect GetMainScreenRect() const;
    VRect GetDeviceAtPoint(const VPoint& inPoint) const; // the main one's where there is none
    VRect GetGreatestDevice(const VRect& inRect) const;  // the screen that shows most of it, else the main one
    VRect GetWindowScreenRect(const VRect& inWindow, const VMargins& inMargins) const;
    bool GetDesktopBounds(VRect& outBounds, const VPoint* inPoint = nullptr) const; // of all, or of the screen there
    int32_t GetScreenWidth(const VPoint* inPoint = nullptr) const;
    int32_t GetScreenHeight(const VPoint* inPoint = nullptr) const;

    // Keys and mouse as they are now.
    bool IsCommandKeyDown() const;
    bool IsShiftKeyDown() const;
    bool IsCapsLockDown() const;
    bool IsOptionKeyDown() const;
    bool IsClearKeyDown() const;
    bool IsAnyKeyDown(bool inIgnoreModifiers) const;
    VPoint GetGlobalMouse() const;

    // Loops that follow the mouse ask with inWait: it gives the mouse up to 0.03 seconds to move. While the control key
    // is held, the one button counts as the secondary one.
    bool StillDown(bool inWait) const;
    bool EventButtonStillDown(bool inWait) const;
    bool EventSecondaryButtonStillDown(bool inWait) const;

    // Times in ticks, sixtieths of a second; they never wrap.
    int64_t GetTicks() const;
    int32_t GetDoubleClickTime() const;
    int32_t GetCaretBlinkTime() const;
    int32_t GetTipDelay() const { return 30; }

    void Beep() const;
    int32_t GetSystemFontSize() const;
    uint32_t GetSystemVersion() const { return 0x1049; }
    int32_t Random(int32_t inMinimum, int32_t inMaximum) const; // the maximum is never answered
    void GetLocalDateTime(VDateTimeRecord& outNow) const;
    void GetDateTimeSeconds(uint32_t& outHigh, uint32_t& outLow) const; // since 1904, local time

    // A packed colour, red in the lowest byte. It is what the picker begins with, and stays when the user cancels.
    bool PickColor(uint32_t& ioColor);
    void Alert(const VString& inText);
    void AlertFromResource(VResourceFile& inFile, int16_t inList, int32_t inIndex);

    // The file that the user chooses in a dialog, which a resource describes ('FGET', 'FPUT'), and the kind that goes
    // with the chosen entry of its pop-up. Null when the user cancels. The dialog begins in the folder, if it exists.
    std::unique_ptr<VFile> SelectFileToOpen(VResourceFile& inFile, int16_t inID, VCode& outKind,
                                            const VFolder* inFolder = nullptr);
    std::unique_ptr<VFile> SelectFileToSave(const VString& inName, VResourceFile& inFile, int16_t inID, VCode& outKind,
                                            const VFolder* inFolder = nullptr);
    // Several, where the description allows it; none when the user cancels.
    std::vector<std::unique_ptr<VFile>> SelectFilesToOpen(VResourceFile& inFile, int16_t inID, VCode& outKind,
                                                          const VFolder* inFolder = nullptr);

private:
    struct FileKind {
        VCode kind, systemType, extension;
        bool stationery;
    };

    const FileKind* FindKind(VCode inKind) const;
    VCode NewKind();

    std::vector<FileKind> fKinds;
    uint32_t fMadeKinds = 0;

    VArrayString fFontNames, fFontDisplayNames; // these three in the same order
    VArrayWord fFontNumbers;

    VPoint fLastClick{-32000, -32000};
    int64_t fLastClickTime;
    int32_t fClickedWindow = 0; // of the desktop
    int32_t fClickCount = 0;

    UniChar fDecimalSeparator, fThousandsSeparator, fDateSeparator, fTimeSeparator;
    VStr<8> fAMText, fPMText;
    VStr<15> fFalseWord, fTrueWord;
    bool f12HourClock;
    int32_t fDateOrder;
};

extern VSystem* gSystem;

} // namespace oldpack
