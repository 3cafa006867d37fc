#pragma once

#include "Vantile/video/ComponentsViewDataSource.h"
#include "Vantile/video/ComponentsViewDelegate.h"
#include "Vantile/video/EdgeMagnet.h"
#include "Vantile/video/KeyStop.h"
#include "Vantile/video/SideScrolling.h"
#include "platform/foundation/Token.h"
#include "platform/ui/UIContextMenuInteraction.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIScrollView.h"

class AVAssetTimeSelector;
class CAGradientLayer;
class CMTime;
class DottedView;
class UILongPressGestureRecognizer;
class UIPanGestureRecognizer;
class UITapGestureRecognizer;

// The elements of a page as bars over its film, in as few rows as their times allow. A person selects them, and drags
// the ends of the selected one, which catch on those of others, or the whole bar.
class ComponentsView final : public KeyStop<UIScrollView>,
                             public UIScrollViewDelegate,
                             public UIGestureRecognizerDelegate,
                             public UIContextMenuInteractionDelegate {
public:
    explicit ComponentsView(const CGRect& frame = {});

    Weak<ComponentsViewDelegate> timingsDelegate;
    // Says where a time is.
    Weak<AVAssetTimeSelector> assetView;
    // Moves on while a bar's end is held near a side of the screen.
    Weak<UIScrollView> videoScrollView;
    // To be set again when it shows another page.
    void setDataSource(const Weak<ComponentsViewDataSource>& source);

    // Words of subtitles lie in a higher row, keep clear of one another, and have one colour.
    double cellHeight = 27;
    bool enableOverlaping = true;
    std::optional<UIColor> overrideColor;

    // Where clips meet: ends catch there, too.
    std::vector<double> joints;

    // How far the timeline has been moved: titles stay in sight.
    void setOffset(double offset);
    // To be called when the timeline has another scale.
    void updateTimeScale();
    void layoutComponents();
    void updateColors();

    void layoutSubviews() override;
    // Arrows choose a bar. Where the Tab key has reached an end of it, or the bar itself, they move that by a picture,
    // with Shift by a second.
    bool keyPressed(const UIKey& key) override;
    // Bars and their ends stay where the hand has them now.
    void endPulling();
    // Ends that are dragged stand beside their bars, also before the film begins.
    bool pointInside(CGPoint point) const override;

    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;
    bool shouldReceiveTouch(const UIGestureRecognizer& recognizer, const UITouch& touch) override;
    bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer& other) override;
    void scrollViewDidScroll(UIScrollView&) override { updateFade(); }
    void scrollViewWillEndDragging(UIScrollView&, CGPoint velocity, CGPoint& target) override;
    Ref<UIContextMenuConfiguration> configurationForMenu(UIContextMenuInteraction&, CGPoint location) override;
    Ref<UITargetedPreview> previewForHighlightingMenu(UIContextMenuInteraction&, UIContextMenuConfiguration&) override;

private:
    // Bars
    void followGroup(const Ref<EditorGroupModel>& group);
    void reload();
    void watchElements();
    // The bars by their time, those of subtitles before all others.
    std::vector<Ref<ComponentView>> byTime() const;
    bool isInSight(CGPoint point) const;
    Ref<ComponentView> componentAt(CGPoint point) const;
    Ref<ComponentView> clickedAt(CGPoint point) const;
    void select(const std::optional<QString>& id);
    void scrollTo(const ComponentView& bar);
    void updateFade();

    // Much may change in one turn.
    enum Work : unsigned { colors = 1, places = 2, bars = 4 };
    void doSoon(unsigned work);

    // The ends of the selected bar
    void placePullViews();
    PullViewPosition pullAt(CGPoint point) const;
    void setPulled(PullViewPosition end);
    void beginPulling(PullViewPosition end);
    void pullTo(double wanted);
    // As far as the edge may go, of what is wanted.
    double withinLimits(double wanted) const;
    void placePulled(double edge);
    void pullByKey(PullViewPosition end, int way, bool isFar);
    void chooseBeside(int way);
    void followFinger() { pullTo(fingerPlace() - grip); }
    void scrollTimeline(double step);
    double fingerPlace() const;
    double pulledEdge() const;
    // How far the ends of the bar may go.
    std::pair<double, double> frameLimitations(const ComponentView& bar) const;

    void tapped(UITapGestureRecognizer& tap);
    void doubleTapped(UITapGestureRecognizer& tap);
    void pulled(UILongPressGestureRecognizer& press);
    // The mouse moves a bar as a whole; fingers move the timeline.
    void dragged(UIPanGestureRecognizer& pan);
    void followPull(const UIGestureRecognizer& gesture, PullViewPosition end);
    std::vector<double> edgesToCatch() const;

    static constexpr double pullHeight = 27, minWidth = 50;

    Weak<ComponentsViewDataSource> dataSource;
    Tokens subscriptions, groupSubscriptions, modelSubscriptions;
    unsigned pendingWork = 0;

    std::vector<Ref<ComponentView>> componentViews;
    Ref<ComponentView> selectedComponent;
    double offset = 0;
    Ref<CAGradientLayer> fade;

    Ref<UIPanGestureRecognizer> barDrag;
    Ref<UITapGestureRecognizer> doubleTap;
    // By the last tap.
    bool isJustSelected = false;
    const Ref<KeyStop<UIImageView>> leftPullView, rightPullView;
    const Ref<DottedView> xMagnetView;
    PullViewPosition pullPosition = PullViewPosition::none;
    // Of the drag under way: the bar, whether it has changed, and how short it may become.
    Ref<ComponentView> pulledComponent;
    bool hasMoved = false;
    double narrowest = 0;
    // Where the finger is on the screen, how far beside the end it has hold of it, and where the end was before.
    double finger = 0, grip = 0, edgeBefore = 0;
    EdgeMagnet magnet;
    SideScrolling sideScrolling{[this](double step) { scrollTimeline(step); }};
    // Whose menu is open.
    Ref<ComponentView> menuComponent;
};
