#pragma once

#include "platform/foundation/Object.h"

#include <memory>

class Font;
class ItemAdditionalInfo;
class UIImage;

// Makes the pictures that need more than the document knows: texts in the letters of their fonts. The renderers install
// theirs when the program starts.
class ElementPictures {
public:
    virtual ~ElementPictures() = default;

    // The text of the settings, set in that font. Nothing when there is nothing to be seen. Called on any thread, with
    // copies that nobody else changes.
    virtual Ref<UIImage> text(const Ref<Font>& font, const ItemAdditionalInfo& settings, double scale) const = 0;

    static void install(std::shared_ptr<const ElementPictures> pictures);
    // Without any installed, texts have no pictures.
    static std::shared_ptr<const ElementPictures> installed();
};
