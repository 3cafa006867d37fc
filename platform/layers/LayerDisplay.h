#pragma once

#include "platform/layers/LayerTree.h"

#include <QImage>

#include <memory>

struct Scene;

// The picture of a tree on a screen. Only what looks different is painted again, so a finger that drags one thing costs
// no more than that thing.
class LayerDisplay {
public:
    LayerDisplay();
    ~LayerDisplay();

    // Shows the root's bounds at a time, at so many pixels a point, and returns the pixels that have changed. On any
    // thread, one call at a time.
    QRect update(const LayerTree& tree, double time, double scale);

    const QImage& image() const { return picture; }

private:
    QImage picture;
    std::unique_ptr<Scene> shown;
};
