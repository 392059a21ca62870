// The roots: VObject stands under nearly every class and can be stored and loaded; IRefCountable is mixed into the few
// objects that are shared by count.
#pragma once

#include "core/VTypes.h"

#include <utility>

namespace oldpack {

class VStream;

class VObject {
public:
    virtual ~VObject() = default;

    // The stored form. inParam means what each class makes of it: a tag, a flag.
    virtual VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0);
    virtual VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const;

    // The same through a memory-manager block, made when ioBlock is 0, or from fixed memory.
    virtual VResult LoadFromHandle(VBlockID inBlock, intptr_t inParam = 0);
    virtual VResult SaveToHandle(VBlockID& ioBlock, intptr_t inParam = 0) const;
    virtual VResult LoadFromMemory(const void* inData, uint32_t inSize, intptr_t inParam = 0);

    virtual VResult QueryInfo(int32_t inWhat, int32_t inWhich, int32_t& outInfo);
};

class IRefCountable {
public:
    virtual ~IRefCountable() = default;

    void Retain() { fCount++; }
    void Release();

private:
    int32_t fCount = 1;
};

// Holds one count of a shared object.
template <typename T>
class VRef {
public:
    VRef() = default;
    VRef(const VRef& inOther) : fObject(inOther.fObject) {
        if (fObject) fObject->Retain();
    }
    VRef(VRef&& inOther) noexcept : fObject(std::exchange(inOther.fObject, nullptr)) {}
    VRef& operator=(VRef inOther) noexcept {
        std::swap(fObject, inOther.fObject);
        return *this;
    }
    ~VRef() {
        if (fObject) fObject->Release();
    }

    static VRef Adopt(T* inObject) { // takes over the caller's count
        VRef ref;
        ref.fObject = inObject;
        return ref;
    }

    T* get() const { return fObject; }
    T* operator->() const { return fObject; }
    T& operator*() const { return *fObject; }
    explicit operator bool() const { return fObject != nullptr; }

private:
    T* fObject = nullptr;
};

} // namespace oldpack
