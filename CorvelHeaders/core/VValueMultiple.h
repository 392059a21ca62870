// The base of values that hold several items: lists and arrays. Any item may own a sub-list, so that a list is an
// outline; VItemRef walks it.
#pragma once

#include "core/VValue.h"

#include <map>
#include <memory>

namespace oldpack {

class VValueMultiple;

// A place in an outline: an index in a list, and perhaps a reference into that item's sub-list.
class VItemRef : public VObject {
public:
    enum Operation : int32_t {
        kToPosition, // in reading order
        kToIndex,
        kToDeepPosition,
        kToDeepIndex,
        kNext, // in reading order
        kPrevious,
        kNextSibling,
        kPreviousSibling,
        kNextClimbing,
        kPreviousClimbing,
        kDown,
        kDownToLast,
        kUp,
        kTop,
        kFirstDeep,
        kLastDeep,
    };

    VItemRef& Move(int32_t inArgument, Operation inOperation);
    bool IsOut() const; // the last move ran off the list
    VValueMultiple* FindSubList() const;
    int32_t GetIndex() const { return fIndex; }
    const VItemRef* GetNested() const { return fNested.get(); }

    virtual int16_t GetLevel() const;
    virtual bool HasSubList() const;
    virtual VValueMultiple* GetList() const = 0;
    virtual int16_t GetItemKind() const = 0;
    virtual std::unique_ptr<VItemRef> Duplicate() const = 0;
    virtual bool IsLast() const = 0;
    virtual bool IsFirst() const = 0;

protected:
    friend class VValueMultiple;

    int16_t fLevel = 1;
    std::unique_ptr<VItemRef> fNested;
    int32_t fIndex = 0;
    bool fOut = true;

private:
    void MoveToPosition(int32_t inPosition);
    void MoveToIndex(int32_t inIndex);
    void MoveDown(bool inToLast);
    void MoveUp();
    void MoveNext();
    void MovePrevious();
    void MoveClimbing(Operation inOperation, Operation inSibling);
};

class VValueMultiple : public VValue {
public:
    explicit VValueMultiple(int16_t inItemKind = -1) : fItemKind(inItemKind) {}

    std::unique_ptr<VValue> Clone() const override { return nullptr; }
    bool IsSortable() const override { return false; }
    int32_t GetValueKind() const override { return kEmptyValue; }
    int32_t CompareTo(const VValue&, int32_t = 0, int32_t = -1) const override { return kNotComparable; }

    virtual std::unique_ptr<VItemRef> NewItemRefAt(int32_t inArgument, VItemRef::Operation inOperation);
    virtual int32_t GetTotalCount() const; // with all sub-lists
    virtual int32_t GetCount() const = 0;
    virtual std::unique_ptr<VItemRef> NewItemRef() { return nullptr; }

    int16_t GetItemKind() const { return fItemKind; }

    // Gives an item a sub-list, which stays its owner's; null takes it away.
    void SetSubList(int32_t inIndex, VValueMultiple* inList);
    VValueMultiple* GetSubList(int32_t inIndex) const;

private:
    friend class VItemRef;

    std::map<int32_t, VValueMultiple*> fSubLists; // by the index of their item
    int16_t fItemKind;
};

} // namespace oldpack
