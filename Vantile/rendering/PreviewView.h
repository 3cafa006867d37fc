#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Published.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIView.h"

#include <QString>

#include <functional>
#include <initializer_list>

class BaseAdditionalInfo;
class ModelPlaceble;
class UIImageView;

// Shows an element or a group on the canvas, which places it by its frame and tells it the time of the page. It follows
// the settings: opacity, shadow, mask, corners and animations.
//
// Subclasses build a tree of the layers, from the outside: the view's own, `backLayer`, `animationLayer`,
// `contentLayer`. They do so in `bindModel`, before or after that of their base, which `didInit` calls.
class PreviewView : public UIView {
public:
    // With `observeTransform` the view turns and grows by itself as the model says.
    PreviewView(const Ref<ModelPlaceble>& placebleModel, bool observeTransform, bool perspective);
    ~PreviewView() override;

    // Of the view, not of what it shows.
    const QString id;
    const Ref<ModelPlaceble> placebleModel;
    virtual Ref<BaseAdditionalInfo> additionalInfo() const = 0;
    // Whether lists show its picture, or a star.
    virtual bool hasContentPreview() const { return true; }

    Ref<CALayer> backLayer = make<CALayer>();
    Ref<CALayer> animationLayer = make<CALayer>();
    Ref<CALayer> contentLayer = make<CALayer>();
    const Ref<CAShapeLayer> maskLayer = make<CAShapeLayer>();
    // Has the opacity of the settings.
    virtual Ref<CALayer> animatedLayer() const { return layer(); }
    // Has their shadow, and the bounds in which the mask lies.
    virtual Ref<CALayer> snapshotLayer() const { return layer(); }
    // The size of `snapshotLayer` for which shadow and place of the mask are stored. They grow and shrink with it.
    virtual CGSize contentSize() const { return bounds().size; }

    // How wide the canvas is. What is measured by the page grows with it.
    void setPageWidth(double width);
    // Turns and grows as the model says.
    void updateTransform();
    // For a view that lies elsewhere in the place of another: what that one's surroundings do to it.
    void setSurroundings(const CGAffineTransform& transform);

    // The page's time. `updateForCurrentTime` shows the item as it is then.
    CMTime currentTime = CMTime::zero;
    virtual void updateForCurrentTime();
    // The entrance, the exit and what the item does in between, at their places in the time of the page.
    void applyAnimations();
    // Where no time goes by, nothing comes, leaves or moves.
    virtual bool hasTime() const { return true; }

    // The frame around a selected item. It is as thick on screen at any zoom: that of `transformLayer`, or else of the
    // view.
    bool showOutline() const { return showsOutline; }
    virtual void setShowOutline(bool showOutline);
    Publisher<bool> showOutlinePublisher() const { return showsOutline.publisher(); }
    virtual void updateBorder();
    const Ref<UIImageView> borderImageView;
    // The same around something that is seen in that scale.
    static void drawFrame(UIView& view, double scale);
    Ref<CALayer> transformLayer;

    // From now on a light runs over the item.
    void startShimmer();

    // What fingers are doing with it: `MovingInfoOptions`. Whoever changes that publishes it, so that all of it is one
    // step of undo.
    unsigned movingPreviewState = 0;
    void publishMovingState();

    void layoutSubviews() override;

protected:
    void didInit() override { bindModel(); }
    // From here on the layers follow the settings.
    virtual void bindModel();

    using Properties = std::initializer_list<std::reference_wrapper<const AnyProperty>>;
    // Calls the function now, and for as long as the view lives after each change of one of the properties.
    void follow(Properties properties, const std::function<void()>& update);
    // How many times as large as the usual page the canvas is.
    Published<double> pageScale = 1;
    // The same with the size of a layer.
    void followBounds(const CALayer& layer, const std::function<void()>& update);
    // Puts shadow and mask where they belong. Another picture may have other pixels and be seen as large as before.
    virtual void contentSizeDidChange();

private:
    // How much smaller looks what turns away, in points of the canvas.
    double depth() const;
    double shownDepth = 0;
    CGAffineTransform surroundings;
    void updateMask();
    void updateMaskTransform();
    void updateCorners();
    void updateShadow();

    const bool observesTransform, hasPerspective;
    Published<bool> showsOutline = false;
    Tokens subscriptions;
};
