#include "platform/declarative/ScrollView.h"

#include "platform/declarative/LeafPlace.h"
#include "platform/declarative/ScrollProxy.h"
#include "platform/declarative/ScrollTarget.h"
#include "platform/ui/UIActivityIndicatorView.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIScrollView.h"

using namespace Qt::StringLiterals;

namespace {

const EnvironmentKey<std::shared_ptr<ScrollProxy::Target>> scrollProxyKey;

class ScrollNode final : public Node {
public:
    ScrollNode(Axis axis, const View& contents, bool showsIndicators)
        : axis(axis)
        , contents(contents)
        , showsIndicators(showsIndicators) {}
    std::unique_ptr<Place> makePlace() const override;

    const Axis axis;
    const View contents;
    const bool showsIndicators;
};

const EnvironmentKey<std::function<Task<>()>> refreshKey;

// Waits for a pull beyond the top, and shows that something is under way. Only who pulls makes room for the ring: for a
// wheel or a key it lies over the contents, since a mouse may be about to click there.
class Refresher final : public Object, public UIScrollViewDelegate {
public:
    explicit Refresher(UIScrollView& view)
        : view(&view) {
        disc->layer()->setCornerRadius(discSize / 2);
        disc->setUserInteractionEnabled(false);
        spinner->setFrame({(discSize - ringSize) / 2, (discSize - ringSize) / 2, ringSize, ringSize});
        disc->addSubview(spinner);
    }

    void scrollViewWillBeginDragging(UIScrollView& scroll) override { begin = scroll.contentOffset(); }
    void scrollViewWillEndDragging(UIScrollView& scroll, CGPoint, CGPoint& target) override {
        const double top = -scroll.adjustedContentInset().top, now = scroll.contentOffset().y;
        // A wheel that is turned on at the top moves nothing.
        const bool isTurnedOn = now <= top && scroll.contentOffset() == begin;
        if (now >= top - pull && !isTurnedOn) return;
        start(now < top - pull);
        if (isRunning) target.y = -scroll.adjustedContentInset().top;
    }

    void start(bool isPulled) {
        if (!work || std::exchange(isRunning, true)) return;
        makesRoom = isPulled;
        if (const Ref<UIScrollView> scroll = view.lock()) {
            const CGRect seen = scroll->bounds();
            const double middle = isPulled ? -room / 2 : seen.minY() + covered.top + room / 2;
            disc->setFrame({seen.midX() - discSize / 2, middle - discSize / 2, discSize, discSize});
            disc->setBackgroundColor(isPulled ? UIColor::clear() : UIColor::named(u"toolbarItemBackgroundColor"_s));
            spinner->startAnimating();
            scroll->addSubview(disc);
            animate();
        }
        Task<>::start([self = Ref<Refresher>(this)] { return self->run(); });
    }

    // What bars cover, beside the room for the ring.
    void setInset(const UIEdgeInsets& next) {
        covered = next;
        showInset();
    }

    std::function<Task<>()> work;

private:
    static constexpr double pull = 60, room = 52, discSize = 40, ringSize = 24;

    Task<> run() {
        try {
            co_await work();
        } catch (const Error&) {
            // The work itself says what went wrong.
        }
        disc->removeFromSuperview();
        isRunning = false;
        animate();
    }

    void animate() {
        UIView::animate(0.25, [this] { showInset(); });
    }
    void showInset() {
        UIEdgeInsets inset = covered;
        if (isRunning && makesRoom) inset.top += room;
        if (const Ref<UIScrollView> scroll = view.lock()) scroll->setContentInset(inset);
    }

    const Weak<UIScrollView> view;
    const Ref<UIView> disc = make<UIView>();
    const Ref<UIActivityIndicatorView> spinner = make<UIActivityIndicatorView>();
    UIEdgeInsets covered;
    CGPoint begin;
    bool isRunning = false, makesRoom = false;
};

} // namespace

class ScrollPlace final : public LeafPlace<UIScrollView> {
public:
    ScrollPlace()
        : LeafPlace(make<UIScrollView>()) {
        view->setAdjustsInsetForSafeArea(false);
        view->delegate = refresher.get();
    }
    ~ScrollPlace() override {
        if (proxy) *proxy = {};
    }

    void collectViews(std::vector<Ref<UIView>>& views) override {
        std::vector<Ref<UIView>> within;
        children.collectViews(within);
        setSubviews(*view, within);
        views.push_back(view);
    }

    // Nothing lies over the contents for good: a person can move them.
    Room roomForContents() const override {
        const CGRect contents({}, view->contentSize());
        return {view.get(), view.get(), contents, contents};
    }

protected:
    void show() override {
        const ScrollNode& now = as<ScrollNode>();
        view->showsVerticalScrollIndicator = view->showsHorizontalScrollIndicator = now.showsIndicators;
        const auto* const work = environment()[refreshKey];
        refresher->work = work ? *work : nullptr;
        view->alwaysBounceVertical = work != nullptr;
        const auto* const given = environment()[scrollProxyKey];
        // It may already belong to another one beside this.
        if (given && !(*given)->scroll) {
            proxy = *given;
            proxy->scroll = [this](const Identity& id, const Alignment& alignment, bool animated) {
                scrollTo(id, alignment, animated);
            };
            // A wheel drags, too, but without one.
            proxy->isHeld = [this] { return view->panGestureRecognizer()->numberOfTouches() > 0; };
        }
        auto next = std::make_shared<Environment>(environment());
        forgetScrolling(*next);
        if (!inner || !(*inner == *next)) inner = std::move(next);
        children.update(*this, *tree, {&now.contents, 1}, inner);
    }
    CGSize measure(const Proposal& proposal) override {
        const CGSize contents = children.bundle().size(within(proposal));
        return isRow() ? CGSize{proposal.width.value_or(contents.width), contents.height}
                       : CGSize{contents.width, proposal.height.value_or(contents.height)};
    }
    // It runs on beneath bars that it touches; its contents keep clear of them at their ends.
    void arrange(const CGRect& area, const Proposal& proposal) override {
        const Room around = room();
        const CGRect whole = spreadUnderBars(area, around);
        view->setFrame(whole);
        refresher->setInset({area.minY() - whole.minY(), area.minX() - whole.minX(), whole.maxY() - area.maxY(),
                             whole.maxX() - area.maxX()});
        StackedItems contents = children.bundle();
        view->setContentSize(contents.size(within(proposal)));
        contents.place({}, within(proposal));
    }

private:
    void scrollTo(const Identity& id, const Alignment& alignment, bool animated) {
        tree->settle();
        for (ScrollTarget* const target : std::vector(tree->scrollTargets)) {
            const std::optional<CGRect> found = target->reveal(id, *view);
            if (!found) continue;
            // Lengths that have just become known count.
            tree->settle();
            const CGRect place = target->reveal(id, *view).value_or(*found);
            const CGRect room = view->bounds().inset(view->adjustedContentInset());
            const CGPoint offset = view->contentOffset() +
                                   CGPoint{place.minX() - room.minX() - (room.width() - place.width()) * alignment.x,
                                           place.minY() - room.minY() - (room.height() - place.height()) * alignment.y};
            const CGPoint now = view->contentOffset();
            const CGPoint aim = view->withinContents(isRow() ? CGPoint{offset.x, now.y} : CGPoint{now.x, offset.y});
            // A long way goes past entries of unknown length: only its last part is shown.
            const CGPoint way = aim - now;
            const double screens = std::max(std::abs(way.x) / room.width(), std::abs(way.y) / room.height());
            if (animated && screens > 1) {
                view->setContentOffset(aim - CGPoint{way.x / screens, way.y / screens});
                tree->settle();
            }
            view->setContentOffset(aim, animated);
            tree->settle();
            return;
        }
    }

    bool isRow() const { return as<ScrollNode>().axis == Axis::horizontal; }
    Proposal within(const Proposal& proposal) const {
        return isRow() ? Proposal({}, proposal.height) : Proposal(proposal.width, {});
    }

    const Ref<Refresher> refresher = make<Refresher>(*view);
    Children children;
    EnvironmentRef inner;
    std::shared_ptr<ScrollProxy::Target> proxy;
};

std::unique_ptr<Place> ScrollNode::makePlace() const {
    return std::make_unique<ScrollPlace>();
}

View ScrollView(Axis axis, const View& contents, bool showsIndicators) {
    return View(std::make_shared<ScrollNode>(axis, contents, showsIndicators));
}

View View::scrollProxy(const ScrollProxy& proxy) const {
    return environment(scrollProxyKey, proxy.target);
}

View View::refreshable(std::function<Task<>()> work) const {
    return environment(refreshKey, std::move(work));
}

void forgetScrolling(Environment& environment) {
    environment.remove(refreshKey);
    environment.remove(scrollProxyKey);
}

bool refreshWithin(const UIView& view) {
    for (const Ref<UIView>& child : view.subviews()) {
        if (child->isHidden()) continue;
        const Ref<UIScrollView> scroll = as<UIScrollView>(child);
        const auto refresher = scroll ? as<Refresher>(scroll->delegate.lock()) : nullptr;
        if (refresher && refresher->work) {
            refresher->start(false);
            return true;
        }
        if (refreshWithin(*child)) return true;
    }
    return false;
}

std::optional<CGRect> frameIn(UIScrollView& scrollView, Place& place) {
    std::vector<Ref<UIView>> views;
    place.collectViews(views);
    std::optional<CGRect> frame;
    for (const Ref<UIView>& view : views) {
        if (!view->isDescendantOf(scrollView)) return std::nullopt;
        const CGRect own = view->convertTo(&scrollView, view->bounds());
        frame = frame ? frame->union_(own) : own;
    }
    return frame;
}
