#pragma once

#include "platform/photos/PHAsset.h"

class CGImage;

// Small pictures of what takes long to decode, kept as files for the next time that somebody looks. Any thread.
namespace Thumbnails {

// None when it was never made, or the asset has changed since.
Ref<CGImage> find(const PHAsset& asset, int side);
void keep(const Ref<CGImage>& picture, const PHAsset& asset, int side);

// All of those that belong to none of the assets.
void removeOthers(const std::vector<Ref<PHAsset>>& assets);

} // namespace Thumbnails
