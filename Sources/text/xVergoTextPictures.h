// Pictures in a text. Each is decoded once and kept by its engine until the cache is cleared.
#pragma once

#include "text/xVergoObjects.h"

namespace oldpack {
class VPictData;
class VPicture;
} // namespace oldpack

// A picture as an object block; empty when it can't be stored.
std::u16string StoreTextPicture(const oldpack::VValue& inPicture, const xVergoPictureInfo& inInfo = {});

// The decoded picture of an object block; null for data that are none.
std::shared_ptr<oldpack::VPicture> GetTextPicture(xVergoEngine& ioText, const xVergoPictureObject& inObject);

// The one that is selected, in the text or as the value of an expression. Setting its size or mode is an undo action.
std::optional<xVergoPictureObject> GetSelectedTextPictureInfo(const xVergoEngine& inText);
std::unique_ptr<oldpack::VValue> GetSelectedTextPicture(const xVergoEngine& inText);
int32_t SetSelectedTextPictureScale(xVergoEngine& ioText, int32_t inWidth, int32_t inHeight);
int32_t SetSelectedTextPictureMode(xVergoEngine& ioText, const xVergoPictureObject& inInfo);
