#pragma once

#include "PhotoEditorKit/CropOverlayView.h"
#include "PhotoEditorKit/model/CropState.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIViewController.h"

#include <QImage>

#include <array>

class CADisplayLink;
class CIImage;
class UIImage;
class UIImageView;
class UIPanGestureRecognizer;

// Which part of a photo stays, and how it is turned, tilted and mirrored. A frame lies over the photo, which a finger
// moves and enlarges beneath it; the photo always fills the frame.
class CropEditController final : public UIViewController, public UIScrollViewDelegate {
public:
    // Around the frame, beside what lies over the view.
    static constexpr double margin = 8;

    // `size` is that of the photo that will be cropped, in pixels.
    explicit CropEditController(CGSize size);
    ~CropEditController() override;

    // As the photo looks meanwhile, in any size.
    void setPhoto(const Ref<UIImage>& photo);
    // A crop to go on with. Set before the view is shown, as are the others here.
    std::optional<CropState> pendingRestore;
    // What lies over the view beside a frame of that shape. When it changes, that counts from the next layout on.
    std::function<UIEdgeInsets(double ratio)> safeInsets = [](double) { return UIEdgeInsets(); };
    // There is another step, or another value.
    std::function<void()> onChange;
    std::function<void(const CGRect&)> onCropBoxChanged;

    CropState currentState() const;
    const CGRect& cropBox() const { return state.cropBox; }
    // Of the photo as it is turned now.
    double photoRatio() const;
    // The photo is not shown whole and upright.
    bool isResettable() const;

    // Ends what moves by itself: a frame that is on its way has arrived.
    void settle();
    // The frame goes at once where it would go by itself.
    void arrive();

    // Without a finger: the photo goes on by so much beneath the frame, and comes nearer by the factor. What follows
    // soon belongs to the same step.
    void movePhoto(CGPoint way, double factor = 1);

    void setStraighten(double degrees);
    void setPerspective(double vertical, double horizontal);
    void mirror();
    // To the left.
    void rotate90();
    void reset();
    // The shape that the frame keeps; nothing for a free one.
    void setAspectRatio(std::optional<double> ratio);

    // Steps of the crop. Turns and tilts that follow a ruler become one when it has ended.
    void commitHistory();
    // The present step is not the first.
    bool isChanged() const;
    bool canUndo() const { return historyCursor > 0; }
    bool canRedo() const { return historyCursor + 1 < history.size(); }
    void undo();
    void redo();

    // Of a picture as large as the photo: what is seen in the frame. Nothing when there is no memory for it.
    Ref<UIImage> renderCroppedImage(const Ref<CIImage>& picture) const;
    // The other way: a picture of what is seen in the frame, clear where nothing changes, goes back to its place.
    QImage putBack(const QImage& part, const QImage& picture) const;

    void viewDidLayoutSubviews() override;
    void viewWillDisappear(bool animated) override;

    Ref<UIView> viewForZooming(UIScrollView&) override { return photo; }
    void scrollViewWillBeginDragging(UIScrollView&) override;
    void scrollViewWillEndDragging(UIScrollView&, CGPoint velocity, CGPoint& target) override;
    void scrollViewWillBeginZooming(UIScrollView&) override { touchBegan(); }
    void scrollViewDidZoom(UIScrollView&) override;
    void scrollViewDidEndDragging(UIScrollView&, bool willDecelerate) override;
    void scrollViewDidEndDecelerating(UIScrollView&) override { commitHistory(); }
    void scrollViewDidEndZooming(UIScrollView&, double) override { commitHistory(); }

protected:
    void viewDidLoad() override;

private:
    // The part of the photo in the frame, whatever the size and the place of that: what lies in its middle, in parts of
    // the photo, and how much nearer the photo is than it has to be to fill the frame.
    struct Look {
        CGPoint middle{0.5, 0.5};
        double nearness = 1;
    };
    // The frame on its way to another place.
    struct Move {
        CGRect from, to;
        Look look;
        std::optional<CGRect> eyeRoom;
        double start = 0, duration = 0;
        bool isStep = false;
    };

    // What is cut out.
    struct Cut {
        // From the photo as it is turned to the photo as it came.
        CGAffineTransform back;
        // In whole pixels of the turned photo, if that stands upright.
        std::optional<CGRect> pixels;
        // Of the photo as it came.
        std::array<CGPoint, 4> corners;
        CGSize size;
    };
    Cut cut() const;

    CGRect roomFor(double ratio) const;
    // While it is dragged it may become as wide as the photo, and goes to its own room afterwards.
    CGRect reach() const;
    bool isInRoom() const;
    double frameRatio() const { return cropBox().width() / cropBox().height(); }
    CGSize photoSize() const;
    CGPoint photoPoint(CGPoint place) const;
    // What of the photo's plane the frame covers, tilted as it is.
    CGRect neededPart() const;
    double coveringZoom() const;

    void orientPhoto();
    void tiltPhoto();
    // The eye goes along with the frame, so that the photo leans as before. `turn` leads from one way of lying to the
    // other.
    void takeEyeAlong(std::optional<CGRect> eyeRoom, const CGRect& from, const CGRect& to,
                      const CGAffineTransform& turn = {});
    // Zoom and offset of the photo are set next.
    void setCropBox(const CGRect& box);
    void setPhotoPlace(double zoom, CGPoint offset);
    Look look() const;
    void show(const CGRect& box, const Look& look);
    void restore(const CropState& state);
    void showWhole();
    // The frame may lie elsewhere from now on; what is seen stays as it is.
    void enterRoom(const CGRect& next);
    void restoreStep();
    void goTo(std::size_t step);

    void tilt(const std::function<void()>& change);
    void turnFrom(const CGRect& former, const CATransform3D& turn);
    void touchBegan();
    void resized(UIPanGestureRecognizer& recognizer);

    void growLater();
    void grow();
    void moveFrame(const CGRect& to, const Look& look, double duration, bool isStep);
    void showMoved(const CGRect& box);
    void frameMoved();
    void frameArrived();

    const CGSize sourceSize;
    // Those beside a square, by which everything lies now.
    UIEdgeInsets insets;
    // Where a frame of the present shape may lie.
    CGRect room;
    // `zoomScale` and `contentOffset` are those of the scroll view.
    CropState state;
    std::vector<CropState> history;
    std::size_t historyCursor = 0;

    const Ref<CropOverlayView> overlay;
    // All that turns when the photo is turned.
    const Ref<UIView> stage;
    // Tilted, with the photo on it.
    const Ref<UIView> wrapper;
    const Ref<UIScrollView> scrollView;
    const Ref<UIView> photo;
    const Ref<UIImageView> picture;

    std::optional<CropOverlayView::Handle> activeHandle;
    CGRect resizeStart;
    CGPoint offsetBeforeDrag;
    // While a ruler goes to and fro.
    std::optional<Look> tiltedLook;
    DispatchWorkItem growing, pausing;
    bool isMovedByKeys = false;
    std::optional<Move> move;
    Ref<CADisplayLink> link;
};
