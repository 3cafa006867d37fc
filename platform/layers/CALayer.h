#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/Observed.h"
#include "platform/layers/CAAnimation.h"
#include "platform/layers/LayerValues.h"

#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <vector>

struct LayerNode;

// A rectangle with pictures, colours and other layers in it. Whatever is seen is a tree of these. Shown layers belong
// to the main thread; a tree that nobody shows may be built and drawn on any.
class CALayer : public Object {
public:
    CALayer() = default;
    ~CALayer() override;

    QString name;

    // In the points of the layer that holds this one. The position is where the anchor point lies, which is given in
    // parts of the bounds. Setting the frame looks at no transform.
    CGRect frame() const { return values.frame(); }
    virtual void setFrame(const CGRect& frame);
    const CGRect& bounds() const { return values.bounds; }
    virtual void setBounds(const CGRect& bounds);
    // The bounds now, and then after every change.
    Publisher<CGRect> boundsPublisher() const { return watchedBounds.publisher(); }
    CGPoint position() const { return values.position; }
    void setPosition(CGPoint position) { set(values.position, position); }
    CGPoint anchorPoint() const { return values.anchorPoint; }
    void setAnchorPoint(CGPoint anchorPoint) { set(values.anchorPoint, anchorPoint); }
    const CATransform3D& transform() const { return values.transform; }
    void setTransform(const CATransform3D& transform) { set(values.transform, transform); }
    // Only orders the layers of one parent.
    double zPosition() const { return values.zPosition; }
    void setZPosition(double zPosition) { set(values.zPosition, zPosition); }

    double opacity() const { return values.opacity; }
    void setOpacity(double opacity) { set(values.opacity, opacity); }
    bool isHidden() const { return values.isHidden; }
    void setHidden(bool isHidden) { set(values.isHidden, isHidden); }
    bool masksToBounds() const { return values.masksToBounds; }
    void setMasksToBounds(bool masksToBounds) { set(values.masksToBounds, masksToBounds); }
    double cornerRadius() const { return values.cornerRadius; }
    void setCornerRadius(double radius) { set(values.cornerRadius, radius); }
    unsigned maskedCorners() const { return values.maskedCorners; }
    void setMaskedCorners(unsigned corners) { set(values.maskedCorners, corners); }

    const UIColor& backgroundColor() const { return values.backgroundColor; }
    void setBackgroundColor(const UIColor& color) { set(values.backgroundColor, color); }
    const Ref<CGImage>& contents() const { return values.contents; }
    void setContents(const Ref<CGImage>& contents) { set(values.contents, contents); }
    ContentsGravity contentsGravity() const { return values.contentsGravity; }
    void setContentsGravity(ContentsGravity gravity) { set(values.contentsGravity, gravity); }
    double contentsScale() const { return values.contentsScale; }
    void setContentsScale(double scale) { set(values.contentsScale, scale); }
    // The part of the contents that shows, in parts of their size.
    const CGRect& contentsRect() const { return values.contentsRect; }
    void setContentsRect(const CGRect& rect) { set(values.contentsRect, rect); }
    // Lies over the contents and stays sharp at any size.
    const std::shared_ptr<const LayerDrawing>& drawing() const { return values.drawing; }
    void setDrawing(const std::shared_ptr<const LayerDrawing>& drawing) { set(values.drawing, drawing); }
    // Whoever draws the tree may hand in other contents under this name: the film that runs beneath an overlay.
    const QString& slot() const { return values.slot; }
    void setSlot(const QString& name) { set(values.slot, name); }

    double borderWidth() const { return values.borderWidth; }
    void setBorderWidth(double width) { set(values.borderWidth, width); }
    const UIColor& borderColor() const { return values.borderColor; }
    void setBorderColor(const UIColor& color) { set(values.borderColor, color); }

    const UIColor& shadowColor() const { return values.shadowColor; }
    void setShadowColor(const UIColor& color) { set(values.shadowColor, color); }
    double shadowOpacity() const { return values.shadowOpacity; }
    void setShadowOpacity(double opacity) { set(values.shadowOpacity, opacity); }
    CGSize shadowOffset() const { return values.shadowOffset; }
    void setShadowOffset(CGSize offset) { set(values.shadowOffset, offset); }
    double shadowRadius() const { return values.shadowRadius; }
    void setShadowRadius(double radius) { set(values.shadowRadius, radius); }
    // Takes the place of the layer's own shape.
    const std::optional<CGPath>& shadowPath() const { return values.shadowPath; }
    void setShadowPath(const std::optional<CGPath>& path) { set(values.shadowPath, path); }

    // How the layer mixes with what lies below it: a name such as "multiplyBlendMode", or none.
    const QString& compositingFilter() const { return values.compositingFilter; }
    void setCompositingFilter(const QString& name) { set(values.compositingFilter, name); }
    // Change the layer itself with all that it holds; for glass, what lies behind it.
    const std::vector<CAFilter>& filters() const { return values.filters; }
    void setFilters(const std::vector<CAFilter>& filters) { set(values.filters, filters); }

    // A layer has one place: adding it here takes it from wherever it was.
    CALayer* superlayer() const { return isMask ? nullptr : parent; }
    const std::vector<Ref<CALayer>>& sublayers() const { return children; }
    void addSublayer(const Ref<CALayer>& layer) { insertSublayer(layer, children.size()); }
    void insertSublayer(const Ref<CALayer>& layer, std::size_t index);
    void insertSublayerBelow(const Ref<CALayer>& layer, const CALayer& sibling);
    void insertSublayerAbove(const Ref<CALayer>& layer, const CALayer& sibling);
    // Also ends the role of a mask.
    void removeFromSuperlayer();
    // Only its alpha counts. It lies in the bounds as a sublayer would.
    const Ref<CALayer>& mask() const { return masking; }
    void setMask(const Ref<CALayer>& mask);

    // Layer time = (time of the parent - beginTime) x speed + timeOffset
    double beginTime() const { return values.beginTime; }
    void setBeginTime(double time) { set(values.beginTime, time); }
    double speed() const { return values.speed; }
    void setSpeed(double speed) { set(values.speed, speed); }
    double timeOffset() const { return values.timeOffset; }
    void setTimeOffset(double offset) { set(values.timeOffset, offset); }
    double convertTime(double mediaTime) const;

    // Takes a copy, which replaces one under an equal key, "" too.
    void add(const CAAnimation& animation, const QString& key);
    Ref<const CAAnimation> animation(const QString& key) const;
    std::vector<QString> animationKeys() const;
    void removeAnimation(const QString& key);
    void removeAllAnimations();

    // The layer as its animations make it look now; absent while it is not shown.
    std::optional<LayerValues> presentation() const;

    // A point of this layer in `other`, as the two stand without animations. Not a number where a layer is seen
    // edge-on.
    CGPoint convertPoint(CGPoint point, const CALayer& other) const;
    // The foremost layer as it looks now under a point of the layer that holds this one.
    Ref<CALayer> hitTest(CGPoint point);

    // `display` is called before the layer is drawn next.
    void setNeedsDisplay();

    // For whoever puts the tree on a screen. `needsFrame` is called when something has changed since the last snapshot.
    void beginShowing(std::function<void()> needsFrame);
    void endShowing();
    bool isShown() const { return shown; }

    std::shared_ptr<const LayerNode> node();

protected:
    virtual void display() {}
    virtual void didEnterShownTree() {}
    virtual void didLeaveShownTree() {}

    template <class T>
    void set(T& member, const std::type_identity_t<T>& value) {
        if (member == value) return;
        member = value;
        changed();
    }

    LayerValues values;

private:
    struct Running {
        QString key;
        Ref<const CAAnimation> animation;
        // Holds back the completion of the transaction in which the animation was added.
        std::shared_ptr<void> transaction;
        // It stays for its last value only.
        bool hasEnded = false;
    };

    void changed();
    void attach(CALayer& layer, bool asMask);
    void setShown(bool isShown);
    void start(Running& running);
    void watch(const Running& running);
    void endIfOver(const CAAnimation& animation);
    void stop(std::vector<Running>::iterator running, bool finished);

    Observed<CGRect> watchedBounds;
    CALayer* parent = nullptr;
    std::vector<Ref<CALayer>> children;
    Ref<CALayer> masking;
    std::vector<Running> animations;
    // As it was when last drawn; none after a change here or below.
    std::shared_ptr<const LayerNode> latest;
    std::function<void()> needsFrame;
    bool isMask = false;
    bool shown = false;
    bool needsDisplay = false;
};
