// Edits a text of some pages at random: the same seed does the same.
#pragma once

#include "TextSample.h"

#include <random>

// All choices are drawn from one generator, so a draw added or left out shifts whatever follows.
// Callers alternate SelectSomething and Edit, since the edits work on the current selection.
class RandomEditor {
public:
    explicit RandomEditor(unsigned inSeed) : fRandom(inSeed) {
        std::u16string text;
        while (text.size() < 15000) text += RandomText();
        fSample.engine.SetText(text);
        // The initial text is not an edit, so undoing must stop there.
        fSample.undo.Clear();
    }

    TextSample& GetSample() { return fSample; }
    // Gives 0 to inCount - 1. The count is a divisor and must be above 0.
    int Pick(int inCount) { return int(fRandom() % unsigned(inCount)); }

    void SelectSomething() {
        // The start may also be the very end of the text. A third of the draws multiply the length
        // by 0, which gives a caret; otherwise it reaches up to 2 * 199 characters, clipped to the
        // text.
        const int32_t count = fSample.engine.GetNbChars(), start = Pick(count + 1);
        fSample.engine.Select(start, std::min(count, start + Pick(3) * Pick(200)));
    }

    void Edit() {
        xVergoEngine& text = fSample.engine;
        switch (Pick(9)) {
        case 0: text.ApplyProperty(Pick(2) ? PROP_BOLD : PROP_SIZE, Pick(2)); break;
        case 1: text.ApplyProperty(PROP_ALIGNMENT + Pick(2), Pick(3)); break;
        case 2: text.ApplyProperty(PROP_TAB, RandomTab(0).ToValue()); break;
        case 3: text.ChangeTabs(text.GetSharedTabs(), RandomTabs()); break;
        case 4: text.DeleteSelection(); break;
        case 5: text.Insert(RandomText()); break;
        case 6: text.Insert(TextSample::Parse("[24004]")); break;
        case 7: text.ChangeCase(xVergoCase(Pick(4))); break;
        default:
            // One to five keys are typed, about a quarter of them returns.
            for (int i = Pick(5); i >= 0; i--) text.Type(Pick(4) ? u"x" : u"\r");
        }
    }

private:
    xVergoTab RandomTab(int inKind) { return {int16_t(Pick(4) * 10), 0, uint8_t(inKind + Pick(2))}; }
    xVergoTabs RandomTabs() {
        xVergoTabs tabs;
        for (int i = Pick(3); i > 0; i--) tabs.AddTab(RandomTab(1));
        return tabs;
    }
    std::u16string RandomText() {
        std::u16string text;
        for (int i = Pick(4); i >= 0; i--) {
            text.append(size_t(Pick(60)), u'a');
            text += u' ';
            if (Pick(2)) AppendProperty(text, PROP_BOLD, Pick(2));
            // Two times out of three the paragraph goes on, as its properties belong directly
            // behind a return.
            if (Pick(3)) continue;
            text += kReturn;
            if (Pick(2)) AppendProperty(text, PROP_ALIGNMENT, Pick(3));
            if (Pick(2)) AppendProperty(text, PROP_TAB, RandomTab(1).ToValue());
        }
        return text;
    }

    std::mt19937 fRandom;
    TextSample fSample;
};
