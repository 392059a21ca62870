/*
 * Checks how commands are loaded, grouped and watched. Entries packs commands into resource bytes,
 * Load puts them into a resource file in memory, and the manager reads its commands from there;
 * other tests create commands directly. Values are then set on a leader or a member to see that
 * the group stays consistent, and an Observer counts what it is told. An observer that lives
 * shorter than the manager has to be detached first or see its command deleted.
 */
#include "controls/VCommand.h"
#include "core/VArrays.h"
#include "core/VScalars.h"
#include "system/VMemResFile.h"

#include "Platform/Bytes.h"

#include <gtest/gtest.h>

using namespace oldpack;

namespace {

// Two bytes of count are followed by 36 bytes per command: four for the number, one for the length
// of the name and 31 for its characters, filled up with zeros. The count's upper byte is fixed at
// 0, so 255 commands are the limit.
std::string Entries(std::initializer_list<std::pair<int32_t, std::string>> inCommands) {
    std::string data{'\0', char(inCommands.size())};
    for (const auto& [number, name] : inCommands) {
        char entry[36] = {};
        platform::PutU32(entry, uint32_t(number));
        entry[4] = char(name.size());
        name.copy(entry + 5, 31);
        data.append(entry, sizeof entry);
    }
    return data;
}

// The state starts at -1, which no test sets, so it shows that no change of state was reported.
struct Observer : VCommandObserver {
    void CommandValueChanged(VRedraw) override { values++; }
    void CommandStateChanged(uint8_t inState, VRedraw) override { state = inState; }
    void CommandNameChanged() override { names++; }
    void CommandGone() override { gone = true; }
    int values = 0, names = 0, state = -1;
    bool gone = false;
};

class Commands : public testing::Test {
protected:
    ~Commands() override { gMemory->DisposeHandle(image); }

    void Load(const std::string& inCommands, const std::string& inMembers) {
        VMemResFile file(image, true);
        const VStr<31> group("Align");
        file.AddResource("XCOM"_code, 1, nullptr, inCommands.data(), uint32_t(inCommands.size()));
        // Resource 1 is the one asked for. The members in resource 2 are reached through its entry
        // -12, which bears the same name, "Align", and makes 12 their leader.
        file.AddResource("XCOM"_code, 2, &group, inMembers.data(), uint32_t(inMembers.size()));
        manager.LoadCommands(file, 1);
    }
    int32_t Value(int32_t inNumber) { return manager.FindCommand(inNumber)->GetValueLong(); }

    VBlockID image = gMemory->NewHandle();
    VCommandMgr manager;
};

} // namespace

TEST_F(Commands, FormGroups) {
    Load(Entries({{5, "Five"}, {-12, "Align"}, {0, "none"}}), Entries({{13, "Left"}, {14, "Right"}, {12, "Align"}}));
    EXPECT_EQ(manager.FindCommand(5)->GetName().ToUTF8(), "Five");
    EXPECT_EQ(manager.FindCommand(6), nullptr);
    VCommand &leader = *manager.FindCommand(12), &left = *manager.FindCommand(13), &right = *manager.FindCommand(14);
    EXPECT_EQ(left.GetLeader(), &leader);

    // The leader's value is the number of the member that is on. Left times 10 plus right puts
    // both into one number: 10 means left alone, 22 means both mixed.
    leader.SetValueLong(13, kRedrawLater);
    EXPECT_EQ(left.GetValueLong() * 10 + right.GetValueLong(), 10);
    leader.SetValueLong(VCommand::kMixed, kRedrawLater);
    EXPECT_EQ(left.GetValueLong() * 10 + right.GetValueLong(), 22);
    Observer observer;
    left.AttachItem(observer);
    // Any value other than 0 switches a member on as 1, turns the other off and passes its number,
    // 14, to the leader.
    right.SetValueLong(7, kRedrawLater);
    EXPECT_EQ(left.GetValueLong() * 10 + right.GetValueLong(), 1);
    EXPECT_EQ(Value(12), 14);
    EXPECT_EQ(observer.values, 1);
    manager.DeleteCommand(13);
    EXPECT_TRUE(observer.gone);
    leader.SetValueLong(14, kRedrawLater);
    manager.DeleteCommand(12);
    EXPECT_EQ(right.GetLeader(), nullptr);
}

TEST_F(Commands, LoadAsFarAsTheDataGo) {
    std::string data = Entries({{1, "One"}, {2, "Two"}, {3, "Three"}});
    // Byte 6 is the first length, behind two bytes of count and four of number. Loading has to cut
    // the 200 to 31.
    data[6] = char(200); // the first name claims to be longer than its place
    // One byte less leaves the third entry with 35 of its 36 bytes, so it is not loaded, though
    // the count still says 3.
    data.resize(data.size() - 1);
    Load(data, "");
    EXPECT_EQ(manager.FindCommand(1)->GetName().GetLength(), 31);
    EXPECT_NE(manager.FindCommand(2), nullptr);
    EXPECT_EQ(manager.FindCommand(3), nullptr);
}

TEST_F(Commands, TellOnlyOfChanges) {
    VCommand& command = *manager.CreateCommand(7, VStr<31>("Name"));
    EXPECT_EQ(manager.CreateCommand(7, VStr<31>("Other")), nullptr);
    Observer first, second;
    // The first observer is attached twice on purpose and must still be told once, as its single
    // name change shows.
    for (Observer* observer : {&first, &first, &second}) command.AttachItem(*observer);
    // The observer passed along is the one that made the change, and it is not told about it.
    command.SetValueLong(3, kRedrawLater, &first);
    command.SetValueLong(3, kRedrawLater);
    EXPECT_EQ(first.values, 0);
    EXPECT_EQ(second.values, 1);
    command.SetValue(VStr<31>("12"), kRedrawLater);
    command.SetValue(VStr<31>("12"), kRedrawLater);
    EXPECT_EQ(second.values, 2);
    EXPECT_EQ(command.GetValueLong(), 12);
    // A new command already has state 1, so this is no change.
    command.SetState(1, kRedrawLater);
    EXPECT_EQ(first.state, -1);
    command.SetState(0, kRedrawLater);
    EXPECT_EQ(first.state, 0);
    command.SetName(VStr<31>("Name"));
    command.SetName(VStr<31>("name"));
    EXPECT_EQ(first.names, 1);

    auto choices = std::make_shared<VArrayString>();
    for (const char* text : {"6", "12"}) choices->AppendString(VStr<31>(text));
    EXPECT_EQ(command.FindChoice(), 0);
    command.SetChoiceList(choices);
    // Choices count from 1, and 0 means no list or no match; "12" is the second.
    EXPECT_EQ(command.FindChoice(), 2);
    // The manager outlives these two local observers, so they have to let go before they end.
    command.DetachItem(first);
    command.DetachItem(second);
}

TEST_F(Commands, EditCommandsFollowTheFocus) {
    for (int32_t number = 1; number <= 7; number++) manager.CreateCommand(number, VStr<1>());
    const VStr<31> undo("Undo Typing"), redo("Can't Redo");
    EXPECT_TRUE(manager.SetEditCommands(kCanUndo | kCanPaste, undo, redo, false));
    // The result tells whether a state changed. Swapped names alone give false, although they are
    // taken over.
    EXPECT_FALSE(manager.SetEditCommands(kCanUndo | kCanPaste, redo, undo, false));
    EXPECT_EQ(manager.FindCommand(1)->GetName().ToUTF8(), "Can't Redo");
    std::string states;
    for (int32_t number = 0; number <= 8; number++) states += char('0' + manager.GetCommandState(number));
    // Commands 1 and 5, undo and paste, are on. The numbers 0 and 8 do not exist and count as off.
    EXPECT_EQ(states, "010001000");
}
