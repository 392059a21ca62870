/*
 * Runs the same tests on lists kept as arrays and as chains, then checks lists of object pointers
 * and nested lists. Indices start at 1, and 0 stands for no item. IsArray picks the expected
 * result where the two kinds differ. The Outline fixture hangs lists below items of other lists
 * and moves item references through the levels, writing each reference as a path such as 2.2.1.
 */
#include "core/VListOf.h"

#include <gmock/gmock.h>

using namespace oldpack;
using testing::ElementsAre;

namespace {

template <typename List>
class Lists : public testing::Test {
protected:
    List list;
    std::vector<int> Items() const { return {list.begin(), list.end()}; }
    void Fill(std::initializer_list<int> inItems) {
        for (int item : inItems) list.Add(item);
    }
};

constexpr bool IsArray(const VArrayListOf<int>&) { return true; }
constexpr bool IsArray(const VChainListOf<int>&) { return false; }

// Keeps a count of living objects in a variable of the test, which shows when a list deletes one.
struct Counted : VObject {
    explicit Counted(int& ioAlive) : alive(ioAlive) { alive++; }
    ~Counted() override { alive--; }
    int& alive;
};

} // namespace

using Kinds = testing::Types<VArrayListOf<int>, VChainListOf<int>>;
TYPED_TEST_SUITE(Lists, Kinds);

TYPED_TEST(Lists, PlaceItemsAtTheNearerEndWhenTheIndexIsOutside) {
    // Members are reached through this-> because the base class depends on the template parameter.
    this->Fill({10, 20, 30});
    this->list.InsertAt(1, 0);
    this->list.InsertAt(99, 100);
    this->list.InsertAt(25, 4);
    this->list.SetNth(11, 2);
    // Setting, unlike inserting, does nothing when the index is outside.
    this->list.SetNth(0, 7);
    EXPECT_THAT(this->Items(), ElementsAre(1, 11, 20, 25, 30, 99));
    for (int i = 1; i <= 6; i++) EXPECT_EQ(this->list.Find(this->list.GetNth(i)), i);
    for (int outside : {-1, 0, 7}) EXPECT_EQ(this->list.GetNth(outside), 0);
}

TYPED_TEST(Lists, RemoveByIndexAndByItem) {
    this->Fill({1, 2, 3, 2});
    // Just the first of the two equal items goes; removing an absent item or index changes
    // nothing.
    this->list.RemoveItem(2, false);
    this->list.RemoveItem(7, false);
    this->list.DeleteNth(4, false);
    EXPECT_THAT(this->Items(), ElementsAre(1, 3, 2));
    this->list.DestroyAll(false);
    EXPECT_TRUE(this->list.IsEmpty());
    EXPECT_EQ(this->list.GetLast(), 0);
}

TYPED_TEST(Lists, TreatAbsentReferencesAsTheirKindDoes) {
    const bool array = IsArray(this->list);
    this->Fill({1, 2, 3});
    EXPECT_EQ(this->list.GetNext(2), 3);
    EXPECT_EQ(this->list.GetPrevious(2), 1);
    // An absent item has index 0. The array goes on from there to its first item, while the chain
    // gives nothing.
    EXPECT_EQ(this->list.GetNext(7), array ? 1 : 0);
    EXPECT_EQ(this->list.GetPrevious(7), 0);
    this->list.InsertAfter(21, 2);
    this->list.InsertBefore(19, 2);
    EXPECT_THAT(this->Items(), ElementsAre(1, 19, 2, 21, 3));
    // For the same reason the array inserts at the front, and the chain adds at the end, as item
    // 6.
    this->list.InsertAfter(50, 7);
    EXPECT_EQ(this->list.Find(50), array ? 1 : 6);
}

TYPED_TEST(Lists, RefuseWhatTheyHoldWhenUnique) {
    this->list.SetUnique(true);
    this->Fill({1, 2, 1, 2});
    this->list.AddHead(2);
    EXPECT_THAT(this->Items(), ElementsAre(1, 2));
    // InsertAfter differs: the array refuses the duplicate, but the chain takes it even though it
    // is unique.
    this->list.InsertAfter(1, 2);
    EXPECT_EQ(this->list.GetCount(), IsArray(this->list) ? 2 : 3);
}

TYPED_TEST(Lists, AreWalkedBothWays) {
    this->Fill({1, 2, 3});
    const auto iterator = this->list.NewIterator();
    // Position -1 means not started: Next then begins at the first item and Previous at the last.
    EXPECT_EQ(iterator->GetPosition(), -1);
    for (int expected : {1, 2, 3, 0}) EXPECT_EQ(iterator->Next(), expected);
    // After running off the end, the array's iterator starts over and the chain's stays off.
    EXPECT_EQ(iterator->Next(), IsArray(this->list) ? 1 : 0);
    iterator->SetPosition(-1);
    for (int expected : {3, 2, 1, 0}) EXPECT_EQ(iterator->Previous(), expected);
    iterator->SetToItem(2);
    EXPECT_EQ(iterator->GetPosition(), 2);
    EXPECT_EQ(iterator->Current(), 2);
    // A position past the end counts as having run off, which is 0.
    iterator->SetPosition(4);
    EXPECT_EQ(iterator->GetPosition(), 0);
    iterator->SetPosition(-1);
    // Asking for the current item before the start moves to the first, so the following Next gives
    // the second.
    EXPECT_EQ(iterator->Current(), 1);
    EXPECT_EQ(iterator->Next(), 2);
    EXPECT_EQ(iterator->GetPosition(), 2);
    iterator->SetList(nullptr);
    EXPECT_EQ(iterator->Next(), 0);
}

template <typename List>
static void CheckOwnership() {
    int alive = 0;
    auto* kept = new Counted(alive);
    auto* forgotten = new Counted(alive);
    {
        List list;
        for (auto* object : {kept, new Counted(alive), new Counted(alive)}) list.Add(object);
        // True keeps the object: it leaves the list but lives on, so four are still alive. With
        // false it is deleted.
        list.DeleteNth(1, true);
        EXPECT_EQ(alive, 4);
        list.DeleteNth(1, false);
        EXPECT_EQ(alive, 3);
        list.DestroyAll(false);
        EXPECT_EQ(alive, 2);
        list.Add(forgotten);
    }
    // The list has ended with an object in it and hasn't deleted it, so whoever drops a list must
    // call DestroyAll first or own the items elsewhere.
    EXPECT_EQ(alive, 2);
    delete kept;
    delete forgotten;
}

TEST(OwningLists, DeleteObjectsOnlyWhenTheyAreRemovedAndNotKept) {
    CheckOwnership<VArrayListPtrOf<VObject*>>();
    CheckOwnership<VChainListPtrOf<VObject*>>();
}

TEST(OwningLists, AreLeftByAnObjectBeforeItEnds) {
    // An object that takes itself out of its list while being deleted. The list must have unlinked
    // it by then, so that Find gives 0 and RemoveItem has nothing left to do.
    struct Leaving : VObject {
        explicit Leaving(VChainListPtrOf<VObject*>& inList) : list(inList) {}
        ~Leaving() override {
            EXPECT_EQ(list.Find(this), 0);
            list.RemoveItem(this, true);
        }
        VChainListPtrOf<VObject*>& list;
    };
    VChainListPtrOf<VObject*> list;
    for (int i = 0; i < 3; i++) list.Add(new Leaving(list));
    list.DeleteNth(2, false);
    list.DestroyAll(false);
    EXPECT_TRUE(list.IsEmpty());
}

// The outline 1, 2 (a, b (x)), 3.
class Outline : public testing::Test {
protected:
    // An array holds chains here, so references must cross from one kind of list to the other.
    Outline() {
        for (int item : {1, 2, 3}) top.Add(item);
        for (int item : {1, 2}) inner.Add(item);
        deepest.Add(1);
        top.SetSubList(2, &inner);
        inner.SetSubList(2, &deepest);
    }

    // The indices on the way down, "2.1", with "!" for a reference that ran off.
    static std::string Path(const VItemRef& inRef) {
        std::string path;
        // Each nested reference is one level further down, so the path grows from the outermost
        // list inwards.
        for (const VItemRef* ref = &inRef; ref; ref = ref->GetNested())
            path += (path.empty() ? "" : ".") + std::to_string(ref->GetIndex());
        return path + (inRef.IsOut() ? "!" : "");
    }

    VArrayListOf<int> top;
    VChainListOf<int> inner, deepest;
};

TEST_F(Outline, IsNumberedAndWalkedInReadingOrder) {
    const std::vector<std::string> order = {"1", "2", "2.1", "2.2", "2.2.1", "3", "3!"};
    ASSERT_EQ(top.GetTotalCount(), 6);
    // The walker goes step by step while new references jump straight to each position; both must
    // agree, including at 7, one past the end.
    const auto walker = top.NewItemRefAt(1, VItemRef::kToPosition);
    for (int position = 1; position <= 7; position++) {
        const std::string& expected = order[position - 1];
        EXPECT_EQ(Path(*top.NewItemRefAt(position, VItemRef::kToPosition)), expected);
        EXPECT_EQ(Path(*walker), expected);
        walker->Move(0, VItemRef::kNext);
    }
    // A reference that ran off keeps the index of its last item. Going back from "3!" therefore
    // leads to 2.2.1 and not to 3.
    for (int position = 5; position >= 1; position--)
        EXPECT_EQ(Path(walker->Move(0, VItemRef::kPrevious)), order[position - 1]);
    EXPECT_EQ(Path(walker->Move(0, VItemRef::kPrevious)), "1!");
}

TEST_F(Outline, IsWalkedByLevels) {
    // Sibling moves stay in their list and run off at its end, while climbing moves carry on in
    // the list above: from 2.2 the next sibling is "2.2!", but climbing leads to 3. The deep moves
    // count within the innermost list, so position 3 from 2.1 passes 2.1 and 2.2 and ends at
    // 2.2.1.
    const struct {
        const char* from;
        VItemRef::Operation operation;
        int argument;
        const char* to;
    } kMoves[] = {
        {"1", VItemRef::kToIndex, 5, "3!"},
        {"3", VItemRef::kNextSibling, 0, "3!"},
        {"1", VItemRef::kPreviousSibling, 0, "1!"},
        {"2.1", VItemRef::kNextSibling, 0, "2.2"},
        {"2.2", VItemRef::kNextSibling, 0, "2.2!"},
        {"2.2", VItemRef::kNextClimbing, 0, "3"},
        {"2.1", VItemRef::kPreviousClimbing, 0, "1"},
        {"2.1", VItemRef::kToDeepIndex, 2, "2.2"},
        {"2.1", VItemRef::kToDeepPosition, 3, "2.2.1"},
        {"2", VItemRef::kDown, 0, "2.1"},
        {"1", VItemRef::kDown, 0, "1!"},
        {"2", VItemRef::kDownToLast, 0, "2.2.1"},
        {"2.2.1", VItemRef::kUp, 0, "2.2"},
        {"2.2", VItemRef::kUp, 0, "2"},
        {"2", VItemRef::kUp, 0, "2!"},
        {"2.2.1", VItemRef::kTop, 0, "1"},
        {"2.2", VItemRef::kFirstDeep, 0, "2.1"},
        {"2.1", VItemRef::kLastDeep, 0, "2.2"},
    };
    for (const auto& move : kMoves) {
        const auto ref = top.NewItemRefAt(1, VItemRef::kToPosition);
        while (Path(*ref) != move.from) ref->Move(0, VItemRef::kNext);
        // The copy must have nested references of its own, or moving the original would move it
        // too.
        const auto copy = ref->Duplicate();
        ref->Move(move.argument, move.operation);
        EXPECT_EQ(Path(*ref), move.to) << move.from << " by " << move.operation;
        EXPECT_EQ(Path(*copy), move.from);
    }
}

TEST_F(Outline, TellsLevelsAndSubLists) {
    const auto ref = top.NewItemRefAt(4, VItemRef::kToPosition);
    EXPECT_EQ(ref->GetLevel(), 2);
    EXPECT_TRUE(ref->HasSubList());
    // This gives the list that contains the item 2.2, not the one hanging below it.
    EXPECT_EQ(ref->FindSubList(), &inner);
    // Detaching the deepest list takes its one item out of the total, from 6 to 5.
    inner.SetSubList(2, nullptr);
    EXPECT_FALSE(ref->HasSubList());
    EXPECT_EQ(top.GetTotalCount(), 5);
}
