#pragma once

#include "platform/foundation/Object.h"

class Font;
class ImageCreator;

// What draws texts in that font: straight, without a plate. Elements then hand in their own shape and plate.
Ref<ImageCreator> makeImageCreator(const Ref<Font>& font);
