#pragma once

#include "platform/ui/UIView.h"

#include <optional>

class CAShapeLayer;
class FocusRing;

// The frame around the part of a photo that stays. What lies beside it is seen blurred and dark. Touches near the
// edges belong to the frame, all others to what is beneath.
class CropOverlayView final : public UIView {
public:
    // The edges that a finger moves.
    struct Handle {
        bool movesLeft = false;
        bool movesRight = false;
        bool movesTop = false;
        bool movesBottom = false;

        bool operator==(const Handle&) const = default;
    };

    CropOverlayView();
    ~CropOverlayView() override;

    const CGRect& cropBox() const { return box; }
    void setCropBox(const CGRect& box);
    // Lines at the thirds.
    void setShowsGrid(bool shows);
    // By the keys, which move the photo then.
    void setIsReached(bool isReached);

    std::optional<Handle> handle(CGPoint point) const;
    bool pointInside(CGPoint point) const override { return handle(point).has_value(); }
    void layoutSubviews() override;

private:
    void place();

    CGRect box;
    // As large as the frame.
    const Ref<UIView> inside;
    std::unique_ptr<FocusRing> ring;
    const Ref<CALayer> surroundings;
    const Ref<CAShapeLayer> hole, grid, outline, corners;
};
