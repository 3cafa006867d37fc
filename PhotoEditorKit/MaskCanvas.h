#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <deque>
#include <optional>
#include <vector>

class CGContext;
class CIImage;
class UIImage;

// A selection that is painted over a photo, in white on clear ground. What was found by itself, or inverted, lies on a
// layer of its own below the brush.
class MaskCanvas final : public Object {
public:
    // As large as the photo, or smaller: nobody needs a selection sharper than that.
    explicit MaskCanvas(CGSize imageSize, double maxSide = 1024);

    CGSize size() const { return extent; }

    // One straight piece of a stroke, in the pixels of the canvas. Erasing takes away from both layers.
    void paint(CGPoint from, CGPoint to, double radius);
    void erase(CGPoint from, CGPoint to, double radius);
    // Without a rectangle it covers the whole canvas.
    void addSubject(const Ref<UIImage>& subject, const std::optional<CGRect>& rect = {});
    void invert();
    void clear();

    // Ends a step: a whole stroke, or one of the others.
    void pushSnapshot();
    bool canUndo() const { return undoSteps.size() > 1; }
    bool canRedo() const { return !redoSteps.empty(); }
    bool undo();
    bool redo();

    struct Layers {
        Ref<UIImage> subject, brush;
        // What somebody has taken out of the selection, and not painted again.
        Ref<UIImage> spared;

        bool operator==(const Layers&) const = default;
    };
    // For who has steps of its own.
    const Layers& currentLayers() const { return layers; }
    void show(const Layers& next);

    // Everything that is selected, to be shown and to confine adjustments; nothing when that is nothing.
    const Ref<UIImage>& combined() const { return composite; }
    Ref<CIImage> maskImage() const;
    bool isSelected(CGPoint place) const;

    // White or black, and the box around what is white. Nothing when nothing is selected.
    struct Export {
        Ref<UIImage> mask;
        CGRect box;
        // White is what is to stay, whatever it belongs to; or nothing.
        Ref<UIImage> spared;
    };
    std::optional<Export> exportMask() const;

private:
    Ref<UIImage> painted(const std::function<void(CGContext&)>& draw) const;
    Ref<UIImage> withStroke(const Ref<UIImage>& layer, CGPoint from, CGPoint to, double radius) const;
    Ref<UIImage> withoutStroke(const Ref<UIImage>& layer, CGPoint from, CGPoint to, double radius) const;

    CGSize extent;
    Layers layers;
    Ref<UIImage> composite;
    std::deque<Layers> undoSteps{{}};
    std::vector<Layers> redoSteps;
};
