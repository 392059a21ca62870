// A polygon that grows point by point, and can be stored.
#pragma once

#include "core/VObject.h"
#include "graphics/VRect.h"

#include <vector>

namespace oldpack {

class VPolygon : public VObject {
public:
    static constexpr size_t kMostPoints = 8189; // what readers of the stored form can hold

    void AddPoint(int32_t inX, int32_t inY); // does nothing when there are too many
    void Close();                            // back to the first point, from the third on

    const std::vector<VPoint>& GetPoints() const { return fPoints; }
    const VRect& GetBounds() const { return fBounds; }
    bool IsEmpty() const { return fBounds.IsEmpty(); }
    bool Contains(const VPoint& inPoint) const { return fBounds.Contains(inPoint); } // its bounds do

    void SetPosition(int32_t inLeft, int32_t inTop);
    void SetSize(int32_t inWidth, int32_t inHeight); // scales it
    void SetEmpty();

    // The tag 'POLY', the number of points, and each point's x and y. Data with another tag answer VE_NOT_FOUND and
    // leave the polygon as it was; so does any error.
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;

private:
    std::vector<VPoint> fPoints;
    VRect fBounds;
};

} // namespace oldpack
