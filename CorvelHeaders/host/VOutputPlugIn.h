// Areas that only show their document: on a form that nobody can enter (VOutputPlugIn), and on one that is printed
// (VPrintingPlugIn), which goes on from slice to slice. They draw on whatever the host lends them.
#pragma once

#include "host/VFormArea.h"

namespace oldpack {

class VOutputPlugIn : public VFormArea {
public:
    VOutputPlugIn(int32_t inRoutine, const QoAreaBlock& inBlock) : VOutputPlugIn(kOutputArea, inRoutine, inBlock) {}

    void HandleAreaEvent(QoAreaBlock& ioBlock) override;
    void Close() override {}

protected:
    VOutputPlugIn(VAreaKind inKind, int32_t inRoutine, const QoAreaBlock& inBlock);

    virtual void Draw(VPainter& ioPainter) = 0; // from the area's top left corner on

    VRect fBounds; // on the form

private:
    void Open(QoEventRecord& ioEvent);
};

class VPrintingPlugIn : public VOutputPlugIn {
public:
    VPrintingPlugIn(int32_t inRoutine, const QoAreaBlock& inBlock) : VOutputPlugIn(kPrintingArea, inRoutine, inBlock) {}

    void HandleAreaEvent(QoAreaBlock& ioBlock) override;

protected:
    virtual bool BeginPrintArea() = 0;                             // whether it takes part
    virtual int32_t GetPrintHeight(bool inFirst) = 0;              // of what is left
    virtual void Print(VPainter& ioPainter, int32_t inHeight) = 0; // the next slice

private:
    void Draw(VPainter&) override {}

    bool fIsFirstSlice = true;
};

} // namespace oldpack
