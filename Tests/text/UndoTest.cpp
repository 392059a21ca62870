/*
 * Checks the history that engines write to: which edits join into one step, what undo and redo
 * bring back, and what happens when the text or the history runs out of room. Names puts the texts
 * for undo and redo into one string of list and item numbers, where 4.4 in second place means that
 * there is nothing to redo. The last test makes random edits and goes through all their steps back
 * and forth.
 */
#include "RandomEditor.h"
#include "text/xVergoObjects.h"

#include <gtest/gtest.h>

static std::string Names(const xVergoUndo& inUndo) {
    const auto [list, item] = inUndo.GetUndoText();
    const auto [redoList, redoItem] = inUndo.GetRedoText();
    return std::to_string(list) + '.' + std::to_string(item) + ' ' + std::to_string(redoList) + '.' +
           std::to_string(redoItem);
}

TEST(Undo, TypingIsOneStepWhileItGoesOn) {
    TextSample sample("ab");
    xVergoEngine& text = sample.engine;
    text.Select(1, 2);
    for (const char16_t c : {u'x', u'y', u'z'}) text.Type({&c, 1});
    // Three keys have made one step, not three: it holds the replaced b with 2 bytes and xyz with
    // 6, at two bytes a unit.
    EXPECT_EQ(sample.undo.GetBytesInUse(), 48 + 24 + 2 + 24 + 6);
    // Moving the caret ends the step, and so does ClosePending, although 2 is typed right behind
    // 1. That leaves three steps to undo.
    text.Select(0, 0);
    text.Type(u"1");
    sample.undo.ClosePending();
    text.Type(u"2");
    EXPECT_EQ(sample.Describe(), "12axyz");

    for (const char* expected : {"1axyz", "axyz", "ab"}) {
        sample.undo.Undo();
        EXPECT_EQ(sample.Describe(), expected);
    }
    EXPECT_EQ(text.GetSelectionLength(), 1);
    EXPECT_EQ(Names(sample.undo), "4.3 4.5");
    sample.undo.Redo();
    EXPECT_EQ(text.GetSelectionStart(), 4);
    text.Insert(TextSample::Parse("[16000]"));
    EXPECT_EQ(Names(sample.undo), "2.1 4.4"); // what could be redone is gone
}

TEST(Undo, GroupsAndSpellingMarksAreNoStepsOfTheirOwn) {
    TextSample sample("one two"), other("three");
    xVergoEngine& text = sample.engine;
    xVergoEngine second{sample, &sample.undo};
    second.SetText(u"three");

    sample.undo.BeginGroup(kReplaceAllGroup);
    sample.undo.EndGroup();
    EXPECT_FALSE(sample.undo.CanUndo());

    text.SelectAll();
    sample.undo.BeginGroup(kStyleSheetGroup);
    text.ApplyProperty(PROP_BOLD, 1);
    second.SelectAll();
    second.ApplyProperty(PROP_BOLD, 1);
    sample.undo.EndGroup();
    sample.modified = 0;
    text.Select(0, 3);
    text.SetSpellingMark(1);
    EXPECT_EQ(sample.modified, 0);
    second.Select(0, 0);
    // This change and the spelling mark make no step of their own. They go with the group before
    // them, so one undo takes them back in both engines, and redo brings them again.
    second.ReplaceData(0, 0, u"x"); // outside an action
    EXPECT_EQ(Names(sample.undo), "4.16 4.4");

    const std::string all = sample.Describe();
    sample.undo.Undo();
    EXPECT_FALSE(sample.undo.CanUndo());
    EXPECT_EQ(sample.modified, 1);
    EXPECT_EQ(sample.Describe(), "one two");
    EXPECT_EQ(second.GetData(), u"three");
    sample.undo.Redo();
    EXPECT_FALSE(sample.undo.CanRedo());
    EXPECT_EQ(sample.Describe(), all);
    EXPECT_EQ(second.GetNbChars(), 6);
}

TEST(Undo, ReplacedTextIsAStepOrAPartOfOne) {
    TextSample sample("one two");
    xVergoEngine& text = sample.engine;
    text.Select(7, 7);
    text.Insert(3, TextSample::Parse("[16000]"));
    EXPECT_EQ(Names(sample.undo), "2.1 4.4");
    text.Delete({0, 1});
    EXPECT_EQ(Names(sample.undo), "4.6 4.4");
    // The caret was at 7, went to 8 with the tab put in before it, and came back with the
    // character deleted at 0.
    EXPECT_EQ(text.GetSelectionStart(), 7);

    const std::string before = sample.Describe();
    for (const int32_t result : {int32_t(kDone), int32_t(kStopped)}) {
        // The results are added up, which relies on kDone being zero. With kStopped, WithUndo
        // itself takes back both edits and leaves no step, so the two undos after the loop still
        // reach the beginning.
        text.WithUndo(kReplaceAction, 0, [&] { return text.Insert(0, u"x") + text.Delete({4, 6}) + result; });
        if (result == kDone) {
            EXPECT_EQ(Names(sample.undo), "4.12 4.4");
            sample.undo.Undo();
        }
        EXPECT_EQ(sample.Describe(), before);
    }
    sample.undo.Undo();
    sample.undo.Undo();
    EXPECT_FALSE(sample.undo.CanUndo());
}

TEST(Undo, WhatFailsIsTakenBackAlone) {
    TextSample sample("<32=1>one|<32=2>two|three");
    xVergoEngine& text = sample.engine;
    text.Select(2, 2);
    text.Type(u"x");
    text.Type(u"y");
    const std::string before = sample.Describe();
    text.SetMaxSize(text.GetDataSize());
    EXPECT_EQ(text.Type(u"z"), kNoMemory);
    EXPECT_EQ(sample.alert, kNoMemoryAlert);
    EXPECT_EQ(sample.Describe(), before);
    EXPECT_EQ(text.GetSelectionStart(), 4);

    // For each size at which some step of it finds no room.
    const std::u16string inserted = TextSample::Parse("<32=3><0=1>long|text");
    // With little room the insertion fails at one point or another, and whatever it had done by
    // then must be gone. Nine characters for four need 5 units, and the properties more, so it
    // can't succeed with 5. The typing from before has to remain a single step through all of
    // this.
    for (int32_t room = 0; room < 60; room++) {
        text.SetMaxSize(text.GetDataSize() + room);
        text.Select(3, 7);
        if (text.Insert(inserted) == kDone) {
            sample.undo.Undo();
            EXPECT_GT(room, 5);
        }
        EXPECT_EQ(sample.Describe(), before) << room;
    }
    sample.undo.Undo();
    EXPECT_EQ(sample.Describe(), "<32=1>one|<32=2>two|three");
}

TEST(Undo, ObjectsComeBackAsTheTextShowsThem) {
    TextSample sample("a[24005]b[24000]");
    xVergoEngine& text = sample.engine;
    const std::u16string values(text.GetData());
    text.SelectAll();
    text.DeleteSelection();
    text.SetShowsReferences(true);
    // The objects were deleted while they showed values, but the text shows references by now.
    // Undo has to bring them back with their labels, without a call of ApplyObjectDisplayMode.
    sample.undo.Undo();
    xVergoTextCursor cursor(text.GetData());
    while (cursor.Next() && !cursor.IsObject()) {
    }
    EXPECT_EQ(cursor.GetObject().shown, u"label");
    text.SetShowsReferences(false);
    ApplyObjectDisplayMode(text, 0, text.GetDataSize());
    EXPECT_TRUE(text.GetData() == values);
}

TEST(Undo, AHistoryThatGrowsTooLongIsLost) {
    TextSample sample;
    sample.undo.SetMaxSize(1000);
    sample.undo.BeginGroup(kReplaceAllGroup);
    // Ten times 50 units are 1000 bytes of text alone, so the limit is passed within the group.
    // What is left of the history takes back whole insertions, hence a multiple of 50.
    for (int i = 0; i < 10; i++) {
        sample.engine.Insert(std::u16string(50, u'a'));
        sample.engine.Select(0, 0);
    }
    sample.undo.EndGroup();
    EXPECT_EQ(sample.alert, kHistoryLostAlert);
    sample.undo.Undo();
    EXPECT_FALSE(sample.undo.CanUndo());
    EXPECT_EQ(sample.engine.GetNbChars() % 50, 0);

    const xVergoUndoPause pause(sample.undo);
    sample.engine.Insert(TextSample::Parse("[16000]"));
    EXPECT_FALSE(sample.undo.CanUndo());
}

TEST(Undo, LeadsBackAndForthUnitForUnit) {
    for (unsigned seed = 1; seed <= 5; seed++) {
        RandomEditor editor(seed);
        TextSample& sample = editor.GetSample();
        std::vector<std::u16string> texts = {std::u16string(sample.engine.GetData())};
        for (int i = 0; i < 150; i++) {
            editor.SelectSomething();
            // Without this an edit could join the step before it. Then a change in the bytes in
            // use wouldn't mean a new step, and texts would no longer have one entry for each.
            sample.undo.ClosePending();
            const int64_t size = sample.undo.GetBytesInUse();
            editor.Edit();
            ASSERT_TRUE(sample.engine.CheckConsistency());
            if (sample.undo.GetBytesInUse() != size) texts.emplace_back(sample.engine.GetData());
        }
        for (size_t i = texts.size(); i-- > 1; sample.undo.Undo())
            ASSERT_TRUE(sample.engine.GetData() == texts[i]) << seed << ' ' << i;
        EXPECT_FALSE(sample.undo.CanUndo());
        // Begins with texts[0], which the loop before has reached but not compared. The last Redo
        // finds nothing left to do.
        for (size_t i = 0; i < texts.size(); i++, sample.undo.Redo())
            ASSERT_TRUE(sample.engine.GetData() == texts[i]) << seed << ' ' << i;
        EXPECT_FALSE(sample.undo.CanRedo());
    }
}
