#pragma once

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Latest.h"
#include "platform/ui/UIView.h"
#include "platform/ui/WheelTarget.h"

class CIImage;

// Shows a picture that is worked out in the background, in the middle of its room, enlarged and moved as a finger asks.
// What is there already follows a finger at once, the sharper picture comes after it.
class MetalImageView final : public UIView, public WheelMovable {
public:
    MetalImageView();

    // Asked for each picture. All that it answers have the shape of `imageSize`.
    std::function<Ref<CIImage>()> imageProvider;
    // How many seconds a picture has taken.
    std::function<void(double)> frameTimeHandler;
    std::function<void(CGPoint way)> onWheel;

    void setImageSize(CGSize size);
    // Room that the picture leaves free until it is enlarged.
    const UIEdgeInsets& contentInsets() const { return insets; }
    void setContentInsets(const UIEdgeInsets& next);
    double zoomScale() const { return zoom; }
    // From the middle of the room, in points.
    CGPoint panInPoints() const { return pan; }
    void setZoom(double scale, CGPoint panInPoints);

    // Where the whole picture lies, also where it reaches over the view; null without one.
    CGRect displayedRect() const { return displayedRect(zoom, pan); }
    CGRect displayedRect(double zoom, CGPoint pan) const;

    void requestRender();
    // What is asked for is not on the screen yet.
    bool isRendering() const { return pictures.isBusy(); }
    void layoutSubviews() override;
    void moveByWheel(CGPoint way) override {
        if (onWheel) onWheel(way);
    }

private:
    struct Request {
        Ref<CIImage> image;
        CGSize wholeSize;
        // In parts of the picture.
        CGRect part;
        // Of the part, in pixels of the screen.
        CGSize size;
    };

    CGRect placeOf(CGSize image, double zoom, CGPoint pan) const;
    std::optional<Request> request() const;
    void paint(const Request& request);
    void show(const Request& request, const Ref<CGImage>& picture, double seconds);
    void place();

    const DispatchQueue renderQueue{"com.kelvadry.PhotoEditor.render", QualityOfService::userInteractive};
    Latest<Request> pictures;
    const Ref<CALayer> picture = make<CALayer>();
    // Which part of the whole the layer shows, and how large that was: a photo that was cropped keeps its old shape
    // until the new picture has come.
    CGRect shownPart{0, 0, 1, 1};
    CGSize shownSize;

    CGSize imageSize;
    UIEdgeInsets insets;
    double zoom = 1;
    CGPoint pan;
};
