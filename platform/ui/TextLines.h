#pragma once

#include "platform/graphics/TextLayout.h"
#include "platform/layers/CALayer.h"

// Shows a text on one layer for each line, so that a letter that is typed repaints its own line and no other.
class TextLines {
public:
    const Ref<CALayer>& layer() const { return ground; }
    void show(const std::shared_ptr<const TextLayout>& layout);

private:
    const Ref<CALayer> ground = make<CALayer>();
    std::shared_ptr<const TextLayout> shown;
};
