#pragma once

#include "Vantile/rendering/PreviewContentView.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Latest.h"

#include <optional>

class MissingFileView;
class UIBackdropView;
class UIImage;
struct ImageAnimation;

// An element of a page as it is seen on the canvas: its picture with tint, outline, glass and blend mode, from its
// start to its end.
//
// The layers from `backLayer` on are as large as the picture, and scaled together to the size of the view.
class PreviewRenderView : public PreviewContentView {
public:
    explicit PreviewRenderView(const Ref<EditorPreviewModel>& model);
    ~PreviewRenderView() override;

    // Shown now. Nothing until the element has one.
    const Ref<UIImage>& realtimePreviewImage() const { return image; }
    // Width / height of what is shown; 1 without anything.
    virtual double contentAspectRatio() const;

    Ref<CALayer> animatedLayer() const override { return backLayer; }
    Ref<CALayer> snapshotLayer() const override { return backLayer; }
    CGSize contentSize() const override;
    void updateForCurrentTime() override;
    // On a page without a film no time goes by. Letters that move do so all the same.
    void setHasFilm(bool hasFilm);
    bool hasTime() const override { return isOnFilm; }

    void layoutSubviews() override;
    // Where hands find it, in its bounds.
    virtual CGRect reachableBounds() const { return bounds(); }
    // Texts and the middle of all but drawings can be hit anywhere, the rest only where it is not clear.
    bool pointInside(CGPoint point) const override;
    // Whether anything of it is seen in that part of its bounds.
    bool isSeenIn(const CGRect& region) const;

protected:
    void bindModel() override;

    // Places the layers within `backLayer`.
    virtual void layoutContent();
    // How large a picture of that size is laid out. The width stays.
    virtual CGSize fittedContentSize(CGSize size) const { return size; }
    void applyContentSize();
    // Shows the picture of the element, and its outline, in the present colours.
    virtual void updatePicture();
    virtual void updateOutline();
    // Scales the content to the view, in step with the animation that moves the view, if there is one.
    virtual void updateLayout(const Ref<const CAAnimation>& animation);

    // Of the picture that is shown.
    std::optional<CGSize> currentSize;

private:
    struct OutlineRequest {
        Ref<UIImage> image;
        double radius;
        UIColor color;
    };

    void updateVisibility();
    void imageDidChange();
    void itemDidChange();
    void updateContents();
    void showWhatIsMissing();
    void loadFrames();
    void playFrames();
    void letTimeGoBy();
    bool isGlass() const;
    void updateBlending();
    void updateGlass();
    void drawOutline(const OutlineRequest& request);
    // None for what stands still.
    void loadOutlineFrames(const OutlineRequest* request);

    Ref<UIImage> image;
    Ref<MissingFileView> missingFileView;
    bool isOnFilm = true;
    // Of what moves, as soon as they are decoded.
    std::unique_ptr<const ImageAnimation> frames, outlineFrames;
    const Ref<UIView> blurBackView = make<UIView>();
    const Ref<UIBackdropView> blurView;
    Tokens itemSubscriptions;

    DispatchQueue outlineRenderQueue{"preview.outline.render", QualityOfService::userInitiated};
    Latest<OutlineRequest> outlines;
    bool isOutlineActive = false;
};
