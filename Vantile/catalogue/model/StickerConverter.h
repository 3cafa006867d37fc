#pragma once

#include "platform/foundation/Object.h"

class StickerModel;

// Makes the small moving pictures of animated stickers, one at a time in the background.
namespace StickerConverter {

// Any thread. One that is being made is not made twice.
void makePreview(const Ref<StickerModel>& sticker);

} // namespace StickerConverter
