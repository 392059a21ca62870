// A drop-down whose choices are texts, numbers or the machine's fonts.
//
//     auto& size = bar.Make<VTextDropDown>(kSizeCommand);
//     size.SetEditable(true);
//     size.SetInputFilter(std::make_shared<VPositiveRealInputFilter>());
#pragma once

#include "controls/VDropDown.h"

namespace oldpack {

class ControlResource;

class VTextDropDown : public VDropDown {
public:
    explicit VTextDropDown(VView* inParent, int32_t inCommand = 0) : VDropDown(inParent, inCommand) {}
    VTextDropDown(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0); // an 'XDRP'

    void SetListsFonts(bool inFonts); // those of the machine, each with a sample

    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VTextDropDown>(inParent, inPainter);
    }

protected:
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;
    void DrawContent(VPainter& ioPainter, const VRect& inRect) override;
    VTextDropDownList& CreateListView(VViewScroller& ioScroller, const VArrayValue& inChoices) override;

private:
    void ReadChoices(const ControlResource& inResource, VResourceFile& inFile);

    bool fListsFonts = false;
};

} // namespace oldpack
