/*
 * Keeps a list of points together with the rectangle around them, moves and scales both, and
 * passes the points to and from a stream. AddPoint is where points come in, also for Close and
 * ReadFromStream, so the bounds and the limit kMostPoints are kept there. SetPosition and SetSize
 * reckon from the old bounds and therefore change them last.
 */
#include "graphics/VPolygon.h"

#include "core/VStream.h"

#include <algorithm>

namespace oldpack {

void VPolygon::AddPoint(int32_t inX, int32_t inY) {
    // A full polygon drops further points silently, and so Close can leave it open.
    if (fPoints.size() == kMostPoints) return;
    platform::Rect bounds = fPoints.empty() ? platform::Rect{inX, inY, inX, inY} : fBounds.ToPlatform();
    bounds = {std::min(bounds.left, inX), std::min(bounds.top, inY), std::max(bounds.right, inX),
              std::max(bounds.bottom, inY)};
    fBounds = VRect(bounds);
    fPoints.emplace_back(inX, inY);
}

void VPolygon::Close() {
    if (fPoints.size() >= 3) AddPoint(fPoints.front().x, fPoints.front().y);
}

void VPolygon::SetPosition(int32_t inLeft, int32_t inTop) {
    for (VPoint& point : fPoints) {
        // Reckoned in 64 bits, so that the sum can't overflow before Limited narrows it.
        point.x = platform::Limited(int64_t(point.x) - fBounds.left + inLeft);
        point.y = platform::Limited(int64_t(point.y) - fBounds.top + inTop);
    }
    fBounds.SetPosition(inLeft, inTop);
}

void VPolygon::SetSize(int32_t inWidth, int32_t inHeight) {
    const auto scale = [](int32_t value, int32_t start, int32_t from, int32_t to) {
        // An axis without extent keeps its values, as there is nothing to divide by. Otherwise a
        // value of 30 with start 10, from 40 and to 80 becomes 10 + 20 * 80 / 40 = 50.
        return from ? platform::Limited(start + int64_t((double(value) - start) * to / from)) : value;
    };
    for (VPoint& point : fPoints) {
        point.x = scale(point.x, fBounds.left, fBounds.width, inWidth);
        point.y = scale(point.y, fBounds.top, fBounds.height, inHeight);
    }
    fBounds.SetSize(inWidth, inHeight);
}

void VPolygon::SetEmpty() {
    fPoints.clear();
    fBounds.SetEmpty();
}

VResult VPolygon::ReadFromStream(VStream& inStream, intptr_t) {
    if (inStream.GetLong() != int32_t("POLY"_code)) {
        const VResult error = inStream.GetLastError();
        return error ? error : VE_NOT_FOUND;
    }
    // Filled apart, so that a stream that fails midway leaves this polygon as it was.
    VPolygon read;
    for (int32_t left = uint16_t(inStream.GetWord()); left > 0 && inStream.GetLastError() == VE_OK; left--) {
        // Read in a statement of its own, as C++ leaves the order of arguments open and x comes
        // first in the stream.
        const int32_t x = inStream.GetLong();
        read.AddPoint(x, inStream.GetLong());
    }
    if (inStream.GetLastError() == VE_OK) *this = std::move(read);
    return inStream.GetLastError();
}

VResult VPolygon::WriteToStream(VStream& inStream, intptr_t) const {
    inStream.PutLong(int32_t("POLY"_code));
    inStream.PutWord(int16_t(fPoints.size()));
    for (const VPoint& point : fPoints) {
        inStream.PutLong(point.x);
        inStream.PutLong(point.y);
    }
    return inStream.GetLastError();
}

} // namespace oldpack
