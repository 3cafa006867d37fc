#pragma once

#include "platform/graphics/UIColor.h"
#include "platform/ui/UIPresentationController.h"

using namespace Qt::StringLiterals;

class CAShapeLayer;

// From where the arrow comes. The bits add up.
namespace UIPopoverArrowDirection {
// The arrow points up, the bubble hangs below its source; or the other way round.
constexpr unsigned up = 1, down = 2, any = up | down;
} // namespace UIPopoverArrowDirection

// A bubble whose arrow points at what it is about, in the preferred content size of its screen. A tap elsewhere closes
// it, if its delegate agrees.
class UIPopoverPresentationController final : public UIPresentationController {
public:
    using UIPresentationController::UIPresentationController;

    // The source may move while the bubble is open.
    void setSource(const Ref<UIView>& view, const CGRect& rect);
    const Ref<UIView>& sourceView() const { return source; }
    const CGRect& sourceRect() const { return rect; }
    void setSourceRect(const CGRect& rect) { setSource(source, rect); }
    void setPermittedArrowDirections(unsigned directions) { permitted = directions; }
    void setBackgroundColor(const UIColor& color);
    // Stay in use while the bubble is open.
    std::vector<Weak<UIView>> passthroughViews;

protected:
    void install(const Ref<UIView>& view) override;
    void layOut(const CGRect& room, bool isArrived) override;
    Ref<UIView> viewBehind(CGPoint point) const override;

private:
    Ref<UIView> source;
    CGRect rect;
    unsigned permitted = UIPopoverArrowDirection::any;
    UIColor color = UIColor::named(u"toolbarBackgroundColor"_s);
    Ref<UIView> bubble;
    Ref<CAShapeLayer> shape;
    Ref<UIView> clip;
};
