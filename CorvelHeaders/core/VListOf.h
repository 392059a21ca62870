// Lists of pointers or small records, counted from 1. VArrayListOf keeps its items side by side, VChainListOf each in a
// node of its own. Either can refuse items that it already holds (SetUnique).
//
// Deleting a list never deletes what its items point to. The Ptr variants own that nevertheless: they delete it when an
// item is removed without being kept, so an owner who wants everything gone calls DestroyAll(false) first.
//
// A read that finds no item answers a null pointer or an empty record; a change that finds none does nothing.
#pragma once

#include "core/VValueMultiple.h"

#include <algorithm>
#include <iterator>
#include <list>
#include <memory>
#include <vector>

namespace oldpack {

template <typename T>
class VIteratorOf;
template <typename T>
class VItemRefOf;

// T is compared with ==.
template <typename T>
class VListOf : public VValueMultiple {
public:
    std::unique_ptr<VItemRef> NewItemRef() override { return std::make_unique<VItemRefOf<T>>(*this); }
    bool IsEmpty() const { return GetCount() == 0; }

    virtual void AddTail(const T& inItem) { Add(inItem); }
    virtual void AddHead(const T& inItem) { InsertAt(inItem, 1); }
    virtual void Add(const T& inItem) { InsertAt(inItem, GetCount() + 1); }
    virtual void InsertAt(const T& inItem, int32_t inIndex) = 0; // at the nearer end for an index outside

    virtual T GetFirst() const { return GetNth(1); }
    virtual T GetLast() const { return GetNth(GetCount()); }
    virtual T GetNth(int32_t inIndex) const = 0;
    virtual void SetNth(const T& inItem, int32_t inIndex) = 0;

    virtual void DeleteNth(int32_t inIndex, bool inKeep) = 0;
    virtual void DestroyAll(bool inKeep) = 0;

    // Starts before the first item, unless an index is given. The list outlives its iterators.
    virtual std::unique_ptr<VIteratorOf<T>> NewIterator(int32_t inIndex = -1) const = 0;

    // By item: the first one that is equal counts. Where the reference is absent, an array list puts the new item
    // first, a chain list last; GetNext of an absent item is the first one of an array list, and none of a chain list.
    virtual void InsertAfter(const T& inItem, const T& inReference) = 0;
    virtual void InsertBefore(const T& inItem, const T& inReference) = 0;
    virtual int32_t Find(const T& inItem) const = 0; // its index, or 0
    virtual T FindItem(const T& inItem) const { return GetNth(Find(inItem)); }
    virtual T GetNext(const T& inItem) const = 0;
    virtual T GetPrevious(const T& inItem) const { return GetNth(Find(inItem) - 1); }
    virtual void RemoveItem(const T& inItem, bool inKeep) { DeleteNth(Find(inItem), inKeep); }

    bool IsUnique() const { return fUnique; }
    void SetUnique(bool inUnique) { fUnique = inUnique; }

protected:
    virtual void DeleteItemObject(const T& inItem) {}
    bool Refuses(const T& inItem) const { return fUnique && Find(inItem) > 0; }
    bool Holds(int32_t inIndex) const { return inIndex >= 1 && inIndex <= GetCount(); }

private:
    bool fUnique = false;
};

template <typename T>
class VArrayListOf : public VListOf<T> {
public:
    int32_t GetCount() const override { return int32_t(fItems.size()); }
    void InsertAt(const T& inItem, int32_t inIndex) override;
    T GetNth(int32_t inIndex) const override { return this->Holds(inIndex) ? fItems[inIndex - 1] : T{}; }
    void SetNth(const T& inItem, int32_t inIndex) override;
    void DeleteNth(int32_t inIndex, bool inKeep) override;
    void DestroyAll(bool inKeep) override;
    std::unique_ptr<VIteratorOf<T>> NewIterator(int32_t inIndex = -1) const override;
    void InsertAfter(const T& inItem, const T& inReference) override { InsertAt(inItem, Find(inReference) + 1); }
    void InsertBefore(const T& inItem, const T& inReference) override { InsertAt(inItem, Find(inReference)); }
    int32_t Find(const T& inItem) const override;
    T GetNext(const T& inItem) const override { return GetNth(Find(inItem) + 1); }

    auto begin() const { return fItems.begin(); }
    auto end() const { return fItems.end(); }

private:
    std::vector<T> fItems;
};

template <typename T>
class VChainListOf : public VListOf<T> {
public:
    int32_t GetCount() const override { return int32_t(fItems.size()); }
    void InsertAt(const T& inItem, int32_t inIndex) override;
    T GetNth(int32_t inIndex) const override { return this->Holds(inIndex) ? *NodeAt(inIndex) : T{}; }
    void SetNth(const T& inItem, int32_t inIndex) override;
    void DeleteNth(int32_t inIndex, bool inKeep) override;
    void DestroyAll(bool inKeep) override;
    std::unique_ptr<VIteratorOf<T>> NewIterator(int32_t inIndex = -1) const override;
    // A reference that is present lets in an item that the list holds already, unique or not.
    void InsertAfter(const T& inItem, const T& inReference) override;
    void InsertBefore(const T& inItem, const T& inReference) override;
    int32_t Find(const T& inItem) const override;
    T GetNext(const T& inItem) const override;

    auto begin() const { return fItems.begin(); }
    auto end() const { return fItems.end(); }

private:
    template <typename>
    friend class VChainIteratorOf;
    using Node = typename std::list<T>::const_iterator;

    Node NodeAt(int32_t inIndex) const; // walks from the nearer end

    std::list<T> fItems;
};

template <typename T>
class VArrayListPtrOf : public VArrayListOf<T> {
public:
    VArrayListPtrOf() = default;
    VArrayListPtrOf(const VArrayListPtrOf&) = delete;
    VArrayListPtrOf& operator=(const VArrayListPtrOf&) = delete;

protected:
    void DeleteItemObject(const T& inItem) override { delete inItem; }
};

template <typename T>
class VChainListPtrOf : public VChainListOf<T> {
public:
    VChainListPtrOf() = default;
    VChainListPtrOf(const VChainListPtrOf&) = delete;
    VChainListPtrOf& operator=(const VChainListPtrOf&) = delete;

protected:
    void DeleteItemObject(const T& inItem) override { delete inItem; }
};

// Walks a list that stays. Its position is -1 before the first item, 0 on none.
template <typename T>
class VIteratorOf : public VObject {
public:
    virtual void SetList(const VListOf<T>* inList) = 0;
    virtual T Next() = 0;
    virtual T Current() = 0;
    virtual T Previous() = 0;
    virtual T First() = 0;
    virtual T Last() = 0;
    virtual void SetToItem(const T& inItem) = 0;
    virtual void SetPosition(int32_t inIndex) = 0;
    virtual int32_t GetPosition() const = 0;
};

// Keeps an index, whatever item has it after the list changed. Having run off the end it starts again.
template <typename T>
class VArrayIteratorOf : public VIteratorOf<T> {
public:
    explicit VArrayIteratorOf(const VListOf<T>* inList) : fList(inList) {}

    void SetList(const VListOf<T>* inList) override { fList = inList, fPosition = -1; }
    T Next() override;
    T Current() override;
    T Previous() override;
    T First() override { return GoTo(Count() > 0 ? 1 : 0); }
    T Last() override { return GoTo(Count()); }
    void SetToItem(const T& inItem) override { fPosition = fList ? fList->Find(inItem) : 0; }
    void SetPosition(int32_t inIndex) override { fPosition = inIndex >= -1 && inIndex <= Count() ? inIndex : 0; }
    int32_t GetPosition() const override { return fPosition; }

private:
    int32_t Count() const { return fList ? fList->GetCount() : 0; }
    T GoTo(int32_t inPosition) {
        fPosition = inPosition;
        return fList ? fList->GetNth(fPosition) : T{};
    }

    const VListOf<T>* fList;
    int32_t fPosition = -1;
};

// Keeps its item, which must not be removed while the iterator stands on it. Having run off the end it stays there.
template <typename T>
class VChainIteratorOf : public VIteratorOf<T> {
public:
    explicit VChainIteratorOf(const VChainListOf<T>* inList) { Bind(inList); }

    void SetList(const VListOf<T>* inList) override { Bind(dynamic_cast<const VChainListOf<T>*>(inList)); }
    T Next() override;
    T Current() override { return fPosition == -1 ? First() : Item(); }
    T Previous() override;
    T First() override { return GoTo(1); }
    T Last() override { return GoTo(fList ? fList->GetCount() : 0); }
    void SetToItem(const T& inItem) override { GoTo(fList ? fList->Find(inItem) : 0); }
    void SetPosition(int32_t inIndex) override { inIndex == -1 ? Bind(fList) : void(GoTo(inIndex)); }
    int32_t GetPosition() const override { return fPosition; }

private:
    void Bind(const VChainListOf<T>* inList) { fList = inList, fPosition = -1; }
    T GoTo(int32_t inIndex);
    T Item() const { return fPosition > 0 ? *fNode : T{}; }

    const VChainListOf<T>* fList;
    typename std::list<T>::const_iterator fNode; // while the position is above 0
    int32_t fPosition;
};

template <typename T>
class VItemRefOf : public VItemRef {
public:
    explicit VItemRefOf(VListOf<T>& inList) : fList(inList) {}

    VListOf<T>* GetList() const override { return &fList; }
    int16_t GetItemKind() const override { return fNested ? fNested->GetItemKind() : fList.GetItemKind(); }
    std::unique_ptr<VItemRef> Duplicate() const override;
    bool IsLast() const override { return fIndex == fList.GetCount(); }
    bool IsFirst() const override { return fIndex == 1; }

private:
    VListOf<T>& fList;
};

template <typename T>
void VArrayListOf<T>::InsertAt(const T& inItem, int32_t inIndex) {
    if (this->Refuses(inItem)) return;
    fItems.insert(fItems.begin() + std::clamp(inIndex, 1, GetCount() + 1) - 1, inItem);
}

template <typename T>
void VArrayListOf<T>::SetNth(const T& inItem, int32_t inIndex) {
    if (this->Holds(inIndex)) fItems[inIndex - 1] = inItem;
}

// Removing unlinks first: the object's end may come back to this list.
template <typename T>
void VArrayListOf<T>::DeleteNth(int32_t inIndex, bool inKeep) {
    if (!this->Holds(inIndex)) return;
    const T item = fItems[inIndex - 1];
    fItems.erase(fItems.begin() + inIndex - 1);
    if (!inKeep) this->DeleteItemObject(item);
}

template <typename T>
void VArrayListOf<T>::DestroyAll(bool inKeep) {
    while (!inKeep && !fItems.empty()) DeleteNth(GetCount(), false);
    std::vector<T>().swap(fItems);
}

template <typename T>
std::unique_ptr<VIteratorOf<T>> VArrayListOf<T>::NewIterator(int32_t inIndex) const {
    auto iterator = std::make_unique<VArrayIteratorOf<T>>(this);
    iterator->SetPosition(inIndex);
    return iterator;
}

template <typename T>
int32_t VArrayListOf<T>::Find(const T& inItem) const {
    const auto found = std::find(fItems.begin(), fItems.end(), inItem);
    return found == fItems.end() ? 0 : int32_t(found - fItems.begin()) + 1;
}

template <typename T>
typename VChainListOf<T>::Node VChainListOf<T>::NodeAt(int32_t inIndex) const {
    const int32_t count = GetCount();
    return inIndex <= count / 2 ? std::next(fItems.begin(), inIndex - 1) : std::prev(fItems.end(), count - inIndex + 1);
}

template <typename T>
void VChainListOf<T>::InsertAt(const T& inItem, int32_t inIndex) {
    if (this->Refuses(inItem)) return;
    fItems.insert(NodeAt(std::clamp(inIndex, 1, GetCount() + 1)), inItem);
}

template <typename T>
void VChainListOf<T>::SetNth(const T& inItem, int32_t inIndex) {
    if (!this->Holds(inIndex)) return;
    const Node node = NodeAt(inIndex);
    *fItems.erase(node, node) = inItem; // erases nothing: it makes the node writable
}

template <typename T>
void VChainListOf<T>::DeleteNth(int32_t inIndex, bool inKeep) {
    if (!this->Holds(inIndex)) return;
    const Node node = NodeAt(inIndex);
    const T item = *node;
    fItems.erase(node);
    if (!inKeep) this->DeleteItemObject(item);
}

template <typename T>
void VChainListOf<T>::DestroyAll(bool inKeep) {
    while (!inKeep && !fItems.empty()) DeleteNth(1, false);
    fItems.clear();
}

template <typename T>
std::unique_ptr<VIteratorOf<T>> VChainListOf<T>::NewIterator(int32_t inIndex) const {
    auto iterator = std::make_unique<VChainIteratorOf<T>>(this);
    iterator->SetPosition(inIndex);
    return iterator;
}

template <typename T>
void VChainListOf<T>::InsertAfter(const T& inItem, const T& inReference) {
    const auto node = std::find(fItems.begin(), fItems.end(), inReference);
    if (node == fItems.end()) return this->Add(inItem);
    fItems.insert(std::next(node), inItem);
}

template <typename T>
void VChainListOf<T>::InsertBefore(const T& inItem, const T& inReference) {
    const auto node = std::find(fItems.begin(), fItems.end(), inReference);
    if (node == fItems.end()) return this->Add(inItem);
    fItems.insert(node, inItem);
}

template <typename T>
int32_t VChainListOf<T>::Find(const T& inItem) const {
    int32_t index = 0;
    for (const T& item : fItems) {
        index++;
        if (item == inItem) return index;
    }
    return 0;
}

template <typename T>
T VChainListOf<T>::GetNext(const T& inItem) const {
    const int32_t index = Find(inItem);
    return index ? GetNth(index + 1) : T{};
}

template <typename T>
T VArrayIteratorOf<T>::Next() {
    if (fPosition == -1) return First();
    return GoTo(fPosition < Count() ? fPosition + 1 : 0);
}

template <typename T>
T VArrayIteratorOf<T>::Current() {
    return fPosition == -1 ? First() : fList ? fList->GetNth(fPosition) : T{};
}

template <typename T>
T VArrayIteratorOf<T>::Previous() {
    if (fPosition == -1) return Last();
    return GoTo(fPosition > 1 ? fPosition - 1 : 0);
}

template <typename T>
T VChainIteratorOf<T>::GoTo(int32_t inIndex) {
    fPosition = fList && fList->Holds(inIndex) ? inIndex : 0;
    if (fPosition) fNode = fList->NodeAt(inIndex);
    return Item();
}

template <typename T>
T VChainIteratorOf<T>::Next() {
    if (fPosition == -1) return First();
    if (!fPosition || ++fNode == fList->end()) return GoTo(0);
    fPosition++;
    return *fNode;
}

template <typename T>
T VChainIteratorOf<T>::Previous() {
    if (fPosition == -1) return Last();
    if (!fPosition || fNode == fList->begin()) return GoTo(0);
    fPosition--;
    return *--fNode;
}

template <typename T>
std::unique_ptr<VItemRef> VItemRefOf<T>::Duplicate() const {
    auto copy = std::make_unique<VItemRefOf>(fList);
    copy->fLevel = fLevel;
    copy->fIndex = fIndex;
    copy->fOut = fOut;
    if (fNested) copy->fNested = fNested->Duplicate();
    return copy;
}

} // namespace oldpack
