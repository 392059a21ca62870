// A text field: text that its user selects, types, copies and takes back. It knows nothing of windows. Whoever has one
// tells it what the user does, and draws it where it belongs:
//
//     TextField field({.password = true});
//     field.SetSize(200, 20);
//     field.Type(u"secret");
//     field.Draw(port, {10, 10}, true);
//
// Offsets are in UTF-16 units and always lie between whole characters. Lines end with u'\r', whatever comes in. Points
// are those of its box, from the top left corner.
#pragma once

#include "Platform/desktop/Events.h"
#include "Platform/text/Fonts.h"
#include "Platform/text/TextLayout.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

enum class TextAlign : uint8_t { kNatural, kLeft, kRight, kCenter };

struct TextFieldOptions {
    bool multiLine = false;
    bool wraps = true;           // several lines: long ones go on in the next
    bool styled = false;         // parts of the text can look different
    bool password = false;       // shows dots, and lets nothing be copied
    bool readOnly = false;       // can still be selected and copied
    bool keepsSelection = false; // in sight when something else has the keys
    bool rightToLeft = false;
    TextAlign align = TextAlign::kNatural;

    bool operator==(const TextFieldOptions&) const = default;
};

struct TextFormat {
    int16_t family = kSystemFont;
    double size = 12;
    uint8_t style = 0; // TextStyle
    Color color = 0;

    bool operator==(const TextFormat&) const = default;
};

struct TextRange {
    int32_t begin = 0, end = 0;

    int32_t Length() const { return end - begin; }
    bool IsEmpty() const { return begin == end; }
    bool operator==(const TextRange&) const = default;
};

// The keys that do something else than typing their character.
enum class TextKey : uint8_t { kNone, kLeft, kRight, kHome, kEnd, kUp, kDown, kPageUp, kPageDown, kBackspace, kDelete };
TextKey TextKeyOf(uint8_t inKey); // the number of a key on the keyboard, as events have it

class TextField {
public:
    explicit TextField(const TextFieldOptions& inOptions = {}, const TextFormat& inFormat = {});

    const TextFieldOptions& GetOptions() const { return fOptions; }
    void SetOptions(const TextFieldOptions& inOptions);
    void SetSize(int32_t inWidth, int32_t inHeight);
    int32_t GetWidth() const { return fWidth; }
    int32_t GetHeight() const { return fHeight; }

    // The text. Setting it is no work of the user's, and nothing that could be taken back.
    const std::u16string& GetText() const { return fText; }
    int32_t GetLength() const { return int32_t(fText.size()); }
    void SetText(std::u16string_view inText);

    TextRange GetSelection() const { return {std::min(fAnchor, fCaret), std::max(fAnchor, fCaret)}; }
    void Select(int32_t inAnchor, int32_t inCaret); // and shows the caret
    void SelectAll();                               // and stays where it is scrolled to

    // What the user does. Each answers whether the text is another one now.
    bool Type(std::u16string_view inText); // in place of the selection
    bool Press(TextKey inKey, bool inSelects = false, bool inByWord = false);
    void Compose(std::u16string_view inText, int32_t inCaret); // shown in place of the selection, but not yet typed
    void Complete(std::u16string_view inWhole); // of which a part is typed; the rest is selected, to be typed over
    bool Cut();
    void Copy() const;
    bool Paste();
    bool Clear() { return Type({}); }
    bool Undo();
    bool Redo();
    bool CanUndo() const { return !fUndo.empty(); }
    bool CanRedo() const { return !fRedo.empty(); }
    bool CanCopy() const { return !GetSelection().IsEmpty() && !fOptions.password; }

    // A press selects: once a place, twice a word, three times a line. Dragging extends by the same; what is selected
    // already is moved by it. Whoever follows the mouse calls DragTo while it rests, too: the text then scrolls on.
    void Click(Point inWhere, int32_t inClicks, bool inExtends);
    void DragTo(Point inWhere);
    bool Release(bool inCopies);

    // How parts of the text look. A field that isn't styled looks the same throughout. Changing the empty selection
    // changes what is typed next.
    std::vector<TextFormat> GetFormats(TextRange inRange) const; // each stretch has one; never empty
    void ChangeFormat(TextRange inRange, const std::function<void(TextFormat&)>& inChange);
    std::string GetRTF(TextRange inRange) const; // which a styled field copies, too; empty for a password

    // Drawing. The background is the caller's. Only a field that has the keys shows its caret.
    void Draw(Port& ioPort, Point inAt, bool inHasFocus);
    bool NeedsBlink() const; // the caret has to be drawn, or to go
    Rect GetCaretBox() const { return CaretBoxAt({fCaret, fEndsLine}); }
    void ShowDrop(Point inWhere); // something is dragged there: marks the place, and scrolls near the edges
    void EndDrop() { fDropPlace = -1; }

    // Where things are.
    int32_t OffsetAt(Point inWhere) const { return PlaceAt(inWhere).offset; }
    Point PointAt(int32_t inOffset) const; // the top of the line, between two characters
    Point GetTextSize() const { return fTextSize; }
    int32_t GetLineHeight() const { return fLines[0].height; } // of the first
    Point GetScroll() const { return fScroll; }
    void ScrollBy(int32_t inDX, int32_t inDY) { ScrollTo({fScroll.x + inDX, fScroll.y + inDY}); } // as far as it goes
    void ShowBeginning(); // of the text, as its alignment has it: where the user doesn't type, nothing else is shown

private:
    struct Run {
        int32_t end;
        TextFormat format;
    };
    struct State { // what undo brings back
        std::u16string text;
        std::vector<Run> runs;
        int32_t anchor, caret;
    };
    struct Piece { // of a line, in one format
        int32_t begin, end;
        double x;
        GlyphRun glyphs;
        Color color;
    };
    struct Line {
        int32_t begin, end; // without its break
        int32_t top = 0, height = 0;
        double left = 0, ascent = 0, width = 0;
        std::vector<Piece> pieces{};
    };

    struct Place { // where one line goes on in the next, the end of the first or the beginning of the second
        Place(int32_t inOffset, bool inEndsLine = false) : offset(inOffset), endsLine(inEndsLine) {}
        int32_t offset;
        bool endsLine;
    };

    // Editing.
    std::u16string Cleaned(std::u16string_view inText) const;
    void Replace(TextRange inRange, std::u16string_view inText);
    bool Erase(TextKey inKey, bool inByWord);
    void PutCaret(Place inCaret, bool inSelects);
    void EndStep(); // of undo
    State GetState() const { return {fText, fRuns, fAnchor, fCaret}; }
    void SetState(State inState);
    void Remember(bool inTyping);
    bool Restore(std::vector<State>& ioFrom, std::vector<State>& ioTo);
    void EndComposing();
    Place FindPlace(TextKey inKey, bool inByWord) const;
    Place FindLinePlace(int32_t inLines) const;
    void SelectBetween(int32_t inAnchor, Place inCaret);
    TextRange UnitAt(Point inWhere) const; // as large as the last click selects
    bool IsSelectedAt(Point inWhere) const;
    bool MoveSelection(int32_t inTo, bool inCopies);
    size_t SplitRuns(int32_t inAt); // answers the run that begins there
    void JoinRuns();
    const TextFormat& FormatAt(int32_t inOffset) const;

    // Layout.
    void LayOut();
    Line MakeLine(int32_t inBegin, int32_t inEnd) const;
    Line MakeWrappedLine(int32_t inBegin, int32_t inEnd) const;
    std::u16string ShownText(int32_t inBegin, int32_t inEnd) const;
    int32_t CountFitting(const Line& inLine) const; // characters, from the first on
    const Line& LineAt(Place inPlace) const;
    const Line& LineAtHeight(int32_t inY) const;
    Place EndOf(const Line& inLine) const;
    Place PlaceAt(Point inWhere) const;
    int32_t CharacterAt(Point inWhere) const;
    static double PlaceInLine(const Line& inLine, int32_t inOffset);
    std::vector<Rect> BoxesOf(const Line& inLine, TextRange inRange) const;
    void ScrollTo(Point inScroll);
    void ShowCaret();
    Rect CaretBoxAt(Place inPlace) const;
    void DrawCaret(Port& ioPort, Point inAt, Place inPlace) const;
    bool IsCaretPhase() const;

    TextFieldOptions fOptions;
    std::u16string fText;
    std::vector<Run> fRuns; // never empty
    std::optional<TextFormat> fNextFormat;
    int32_t fAnchor = 0, fCaret = 0;
    bool fEndsLine = false;        // the caret, as a Place has it
    std::optional<double> fColumn; // to which the caret returns as it goes up and down
    std::vector<State> fUndo, fRedo;
    bool fIsTyping = false;           // the next character belongs to the same step
    std::optional<State> fUncomposed; // without the text that is being composed
    TextRange fComposed;
    TextRange fClicked; // what a press selected
    int32_t fClicks = 1;
    std::optional<Point> fHeld; // where the selection was pressed, to be moved

    int32_t fWidth = 0, fHeight = 0;
    std::vector<Line> fLines; // never empty
    Point fTextSize;
    Point fScroll;
    int64_t fCaretSince = 0; // the caret's rhythm begins anew with each step
    bool fIsCaretDrawn = false;
    int32_t fDropPlace = -1;
};

} // namespace platform
