#pragma once

#include "platform/foundation/Object.h"

#include <functional>

class ItemModel;
class QString;
class UIImage;

// What lists show of an item: the text in the font or, without a text, the picture of the item. It is made in the
// background, one item after the other, and kept. `show` is called at once when the picture is there, else later on the
// main loop; with nothing for an item without a picture. Each view asks for itself, and forgets what it asked for
// before. Fonts in a toolbar don't wait for those of other lists.
void loadItemPreview(const Object& view, const Ref<ItemModel>& item, const QString& text,
                     std::function<void(const Ref<UIImage>&)> show, bool isInToolbar = false);
