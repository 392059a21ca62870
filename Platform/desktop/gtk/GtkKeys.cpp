// Keys, and the input methods that compose text from them.
#include "Platform/desktop/gtk/GtkDesktop.h"
#include "Platform/text/Unicode.h"

#include <unicode/utf16.h>

#include <algorithm>

namespace platform {

// ToKey looks here first and then among the letters. Keys of the same meaning share a number, so
// Home on the keypad can't be told from the other Home, and Insert arrives as Help. Control stands
// for the command key and Alt for the option key.
static constexpr std::pair<guint, uint8_t> kNamedKeys[] = {
    {GDK_KEY_Return, kReturnKey},
    {GDK_KEY_Tab, kTabKey},
    {GDK_KEY_ISO_Left_Tab, kTabKey},
    {GDK_KEY_space, kSpaceKey},
    {GDK_KEY_grave, 50},
    {GDK_KEY_BackSpace, kBackspaceKey},
    {GDK_KEY_Escape, kEscapeKey},
    {GDK_KEY_KP_Enter, kEnterKey},
    {GDK_KEY_Help, kHelpKey},
    {GDK_KEY_Insert, kHelpKey},
    {GDK_KEY_Home, kHomeKey},
    {GDK_KEY_KP_Home, kHomeKey},
    {GDK_KEY_Page_Up, kPageUpKey},
    {GDK_KEY_KP_Page_Up, kPageUpKey},
    {GDK_KEY_Delete, kDeleteKey},
    {GDK_KEY_KP_Delete, kDeleteKey},
    {GDK_KEY_End, kEndKey},
    {GDK_KEY_KP_End, kEndKey},
    {GDK_KEY_Page_Down, kPageDownKey},
    {GDK_KEY_KP_Page_Down, kPageDownKey},
    {GDK_KEY_Left, kLeftKey},
    {GDK_KEY_KP_Left, kLeftKey},
    {GDK_KEY_Right, kRightKey},
    {GDK_KEY_KP_Right, kRightKey},
    {GDK_KEY_Down, kDownKey},
    {GDK_KEY_KP_Down, kDownKey},
    {GDK_KEY_Up, kUpKey},
    {GDK_KEY_KP_Up, kUpKey},
    {GDK_KEY_F1, kF1Key},
    {GDK_KEY_F2, kF2Key},
    {GDK_KEY_F3, kF3Key},
    {GDK_KEY_F4, kF4Key},
    {GDK_KEY_F5, kF5Key},
    {GDK_KEY_F6, kF6Key},
    {GDK_KEY_F7, kF7Key},
    {GDK_KEY_F8, kF8Key},
    {GDK_KEY_F9, kF9Key},
    {GDK_KEY_F10, kF10Key},
    {GDK_KEY_F11, kF11Key},
    {GDK_KEY_F12, kF12Key},
    {GDK_KEY_KP_Decimal, 65},
    {GDK_KEY_KP_Multiply, 67},
    {GDK_KEY_KP_Add, 69},
    {GDK_KEY_KP_Divide, 75},
    {GDK_KEY_KP_Subtract, 78},
    {GDK_KEY_KP_0, 82},
    {GDK_KEY_KP_1, 83},
    {GDK_KEY_KP_2, 84},
    {GDK_KEY_KP_3, 85},
    {GDK_KEY_KP_4, 86},
    {GDK_KEY_KP_5, 87},
    {GDK_KEY_KP_6, 88},
    {GDK_KEY_KP_7, 89},
    {GDK_KEY_KP_8, 91},
    {GDK_KEY_KP_9, 92},
    {GDK_KEY_Control_L, kCommandKey},
    {GDK_KEY_Control_R, kCommandKey},
    {GDK_KEY_Shift_L, kShiftKey},
    {GDK_KEY_Shift_R, kShiftKey},
    {GDK_KEY_Caps_Lock, kCapsLockKey},
    {GDK_KEY_Alt_L, kOptionKey},
    {GDK_KEY_Alt_R, kOptionKey},
};

// Letters have the number of the key that types them on Apple's keyboards, so that shortcuts follow what is written on
// the keys.
static uint8_t ToKey(guint inValue) {
    // The place in this text is the key's number: a is 0, s is 1, b is 11. The space at 10 and the
    // return at 36 only hold their places; the test below keeps them from being found.
    static constexpr std::string_view kLetters = "asdfhgzxcv bqweryt123465=97-80]ou[ip\rlj'k;\\,/nm.";
    const auto named = std::ranges::find(kNamedKeys, inValue, [](const auto& key) { return key.first; });
    if (named != std::end(kNamedKeys)) return named->second;
    // Capitals are looked up as small letters, so a shortcut has the same key with and without
    // shift.
    const guint32 letter = gdk_keyval_to_unicode(gdk_keyval_to_lower(inValue));
    const size_t place = letter > ' ' && letter < 0x7F ? kLetters.find(char(letter)) : kLetters.npos;
    return place == kLetters.npos ? uint8_t(kUnknownKey) : uint8_t(place);
}

// Whether some key types an "a" in this layout, which tells Latin keyboards from others. If no key
// does, the list is empty and the answer no.
static bool HasLatinLetters(GdkKeymap* inKeymap, gint inLayout) {
    GdkKeymapKey* keys = nullptr;
    gint count = 0;
    gdk_keymap_get_entries_for_keyval(inKeymap, GDK_KEY_a, &keys, &count);
    const bool has = std::any_of(keys, keys + count, [=](const GdkKeymapKey& key) { return key.group == inLayout; });
    g_free(keys);
    return has;
}

// What a key means. Shortcuts are Latin letters: where a keyboard of another script is chosen, they lie as on its
// user's Latin one.
static guint GetKeyValue(const GdkEventKey& inKey, guint inShortcutMask) {
    GdkKeymap* const keymap = gdk_keymap_get_for_display(gdk_display_get_default());
    if (inKey.keyval == GDK_KEY_ISO_Left_Tab) return GDK_KEY_Tab; // with the shift key
    // Plain typing keeps its own script; only keys with one of the given modifiers are translated.
    if (!(inKey.state & inShortcutMask) || HasLatinLetters(keymap, inKey.group)) return inKey.keyval;
    guint* values = nullptr;
    gint count = 0;
    // All values this key has in any installed layout. With Russian chosen beside a Latin layout,
    // the key of the Cyrillic "с" also lists "c", so Control with it gives "c", and with shift
    // "C".
    gdk_keymap_get_entries_for_keycode(keymap, inKey.hardware_keycode, nullptr, &values, &count);
    const auto isSmallLetter = [](guint value) { return value < 0x80 && g_ascii_islower(gchar(value)); };
    const auto isShortcut = [](guint value) { return value < 0x80 && g_ascii_isalnum(gchar(value)); };
    const guint* found = std::find_if(values, values + count, isSmallLetter); // Hebrew keyboards have capitals
    // Digits and capitals come second. If the key has neither, as without any Latin layout, its
    // own value remains.
    if (found == values + count) found = std::find_if(values, values + count, isShortcut);
    const guint value = found == values + count ? inKey.keyval : *found;
    g_free(values);
    return inKey.state & GDK_SHIFT_MASK ? gdk_keyval_to_upper(value) : value;
}

// Input methods may give back what they were asked about: the same press, from the same time.
bool GtkDesktop::IsHeld(const GdkEventKey& inKey) {
    // A press counts as repeated if the same key is still down from an earlier time. Pressed at
    // 1000 it is new, at 1500 repeated; the press from 1000, handed back, is still new. The first
    // time is kept throughout, so a repeat that is handed back stays a repeat.
    const bool isSame = inKey.hardware_keycode == fHeldKey;
    if (inKey.type == GDK_KEY_RELEASE) {
        if (isSame) fHeldKey = 0;
        return false;
    }
    if (isSame) return inKey.time != fHeldSince;
    fHeldKey = inKey.hardware_keycode;
    fHeldSince = inKey.time;
    return false;
}

void GtkDesktop::HandleKey(GdkEventKey& inKey) {
    // Needed for releases too, since they end the holding.
    fKeyRepeats = IsHeld(inKey);
    fKeyTyped = false;
    // Set only while the input method looks at the key, so Commit can tell text typed by this key
    // from text that comes by itself.
    fCurrentKey = &inKey;
    const bool isPress = inKey.type == GDK_KEY_PRESS && !inKey.is_modifier;
    const bool hasCommand = isPress && inKey.state & (GDK_CONTROL_MASK | GDK_MOD1_MASK);
    if (hasCommand && !(inKey.state & GDK_SHIFT_MASK)) FinishComposing(); // with it, characters are typed by number
    // May call Commit or ShowComposed before it returns.
    const bool isTaken = fTakesText && gtk_im_context_filter_keypress(fInputMethod, &inKey);
    fCurrentKey = nullptr;
    // Commit has already posted the character; going on would type it twice.
    if (isTaken || fKeyTyped) return;
    if (hasCommand) FinishComposing();

    const guint value = GetKeyValue(inKey, GDK_CONTROL_MASK); // menus may have letters of any script
    Event event{.kind = inKey.type == GDK_KEY_PRESS ? Event::kKeyDown : Event::kKeyUp,
                .where = fInput.mouse,
                .modifiers = ToModifiers(inKey.state),
                .key = ToKey(GetKeyValue(inKey, GDK_CONTROL_MASK | GDK_MOD1_MASK))};
    event.repeated = fKeyRepeats;
    if (const guint32 character = gdk_keyval_to_unicode(value)) {
        const char32_t text = character;
        event.text =
            text > 0xFFFF ? std::u16string{U16_LEAD(text), U16_TRAIL(text)} : std::u16string(1, char16_t(text));
    }
    Post(std::move(event));
}

void GtkDesktop::Commit(const char* inText) {
    Event event{.kind = Event::kText, .where = fInput.mouse, .text = ToUTF16(inText)};
    // Return and others only accept what is there.
    if (fCurrentKey && gdk_keyval_to_unicode(fCurrentKey->keyval) >= ' ' && event.text.size() == 1) {
        event.kind = Event::kKeyDown;
        event.key = ToKey(fCurrentKey->keyval);
        event.modifiers = ToModifiers(fCurrentKey->state);
        event.repeated = fKeyRepeats;
    }
    fKeyTyped = true;
    Post(std::move(event));
}

void GtkDesktop::ShowComposed() {
    gchar* text = nullptr;
    gint caret = 0;
    gtk_im_context_get_preedit_string(fInputMethod, &text, nullptr, &caret);
    Event event{.kind = Event::kCompose, .where = fInput.mouse, .text = ToUTF16(text), .caret = caret};
    g_free(text);
    // An empty text means that the composing has ended, whether it was accepted or given up.
    fIsComposing = !event.text.empty();
    Post(std::move(event));
}

// Before clicks and commands do something else to the text. Some input methods keep what they have, others drop it.
void GtkDesktop::FinishComposing() {
    if (!fIsComposing) return;
    // May call Commit and ShowComposed from within. If they have ended the composing, nothing more
    // is to be told; otherwise the empty event below removes the composed text from the window.
    gtk_im_context_reset(fInputMethod);
    if (!std::exchange(fIsComposing, false)) return;
    Post({.kind = Event::kCompose, .where = fInput.mouse});
}

void GtkDesktop::BeginTextInput(bool) {
    const Window* active = GetActiveWindow();
    if (!active) return;
    // The input method needs the window of the widget to place its own windows and to know whose
    // keys it gets.
    fInputWindow = gtk_widget_get_window(static_cast<const GtkDesktopWindow*>(active)->GetWidget());
    gtk_im_context_set_client_window(fInputMethod, fInputWindow);
    gtk_im_context_focus_in(fInputMethod);
    // From here on HandleKey shows its keys to the input method first.
    fTakesText = true;
}

void GtkDesktop::EndTextInput() {
    // Ending twice does nothing the second time.
    if (!std::exchange(fTakesText, false)) return;
    FinishComposing();
    // Also when nothing was being composed, since a dead key may wait for its letter.
    gtk_im_context_reset(fInputMethod);
    gtk_im_context_focus_out(fInputMethod);
}

void GtkDesktop::PlaceTextInput(const Rect& inCaret) {
    const Window* active = GetActiveWindow();
    if (!active) return;
    const Rect& bounds = active->GetBounds();
    // From the screen to the window: a caret at 310 in a window that begins at 300 is at 10. The
    // input method puts its list of candidates there.
    const GdkRectangle caret{inCaret.left - bounds.left, inCaret.top - bounds.top, inCaret.Width(), inCaret.Height()};
    gtk_im_context_set_cursor_location(fInputMethod, &caret);
}

} // namespace platform
