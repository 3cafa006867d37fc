#pragma once

#include "Vantile/document/ElementPictures.h"

// The pictures of texts for thumbnails and exports, with the same lines as on the canvas. The program installs them at
// its start.
class TextPictures final : public ElementPictures {
public:
    Ref<UIImage> text(const Ref<Font>& font, const ItemAdditionalInfo& settings, double scale) const override;
};
