#include "platform/declarative/ListRow.h"

#include "platform/declarative/ButtonView.h"
#include "platform/declarative/ViewTree.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UIPanGestureRecognizer.h"

#include <algorithm>
#include <map>

using namespace Qt::StringLiterals;

const EnvironmentKey<UIColor> rowSurface;

namespace {

constexpr double radius = 16, usualHeight = 44, lineWidth = 0.5;
// Rows reach a little below the next one, so that the ground never shines through in a window of odd size.
constexpr double overlap = 0.5;
// A single line or control comes nearer to the ends of its row than several lines do.
constexpr double leastMargins = 12;
const UIEdgeInsets usualInsets{10, 16, 10, 16};

// The buttons of the row that say nothing of how they look.
void collectPlainButtons(const UIView& view, std::vector<Ref<UIView>>& buttons) {
    for (const Ref<UIView>& child : view.subviews()) {
        const auto* const button = dynamic_cast<const ButtonView*>(child.get());
        if (!button) {
            collectPlainButtons(*child, buttons);
        } else if (button->answersForRow) {
            buttons.push_back(child);
        }
    }
}

// How a view wants the row around it to be.
struct RowWish {
    std::optional<UIEdgeInsets> insets = {};
    std::optional<double> height = {};
    std::optional<UIColor> color = {};
    struct Line {
        std::optional<double> start;
    };
    std::optional<Line> line = {};
    Action remove = {};

    void update(const RowWish& other) {
        if (other.insets) insets = other.insets;
        if (other.height) height = other.height;
        if (other.color) color = other.color;
        if (other.line) line = other.line;
        if (other.remove) remove = other.remove;
    }
};

class RowNode final : public Node {
public:
    RowNode(const View& contents, const LazyNeighbours& neighbours)
        : contents(contents)
        , neighbours(neighbours) {}
    std::unique_ptr<Place> makePlace() const override;

    const View contents;
    const LazyNeighbours neighbours;
};

class RowPlace final : public Place {
public:
    ~RowPlace() override {
        isEnding = true;
        children = Children();
    }

    void collectItems(std::vector<LayoutItem*>& items) override {
        std::vector<LayoutItem*> within;
        children.collectItems(within);
        if (!within.empty()) items.push_back(this);
    }
    void collectViews(std::vector<Ref<UIView>>& views) override {
        std::vector<Ref<UIView>> within;
        children.collectViews(within);
        setSubviews(*row->contentView(), within);
        if (!within.empty()) views.push_back(row);
    }
    Room roomForContents() const override { return room().within(frame(), *row->contentView()); }

    // Of several wishes the outermost one counts.
    void follow(const RowWish& wish, int depth) {
        wishes[depth] = wish;
        comply(wish);
    }
    // The row may get other contents.
    void forget(int depth) {
        if (isEnding) return;
        const auto last = wishes.extract(depth);
        if (last) comply(last.mapped());
    }

protected:
    void apply(const Node*) override {
        look();
        Environment within = environment();
        if (within.text.font == fontOf(Body)) within.text.font = fontOf(Subheadline);
        // What goes on over several lines is read more easily when they are a little apart.
        if (within.text.lineSpacing == 0) within.text.lineSpacing = 1.6;
        within.isInRow = true;
        children.update(*this, *tree, {&as<RowNode>().contents, 1}, std::make_shared<const Environment>(within));
    }
    CGSize measure(const Proposal& proposal) override {
        const CGSize size = children.bundle().size(inner(proposal));
        const double margins = insets.top + insets.bottom;
        const bool isLine = size.height + std::min(margins, leastMargins) <= leastHeight;
        return {proposal.width.value_or(size.width + insets.left + insets.right),
                isLine ? leastHeight : size.height + margins};
    }
    void arrange(const CGRect& area, const Proposal& proposal) override {
        const double reach = as<RowNode>().neighbours.hasAfter ? overlap : 0;
        row->setFrame({area.origin, {area.width(), area.height() + reach}});
        const CGSize size = children.bundle().size(inner(proposal));
        const double above = (area.height() - size.height + insets.top - insets.bottom) / 2;
        children.bundle().place({insets.left, above}, inner(proposal));
    }

private:
    void comply(const RowWish& changed) {
        RowWish all;
        for (auto each = wishes.rbegin(); each != wishes.rend(); ++each)
            all.update(each->second);
        insets = all.insets.value_or(usualInsets);
        leastHeight = all.height.value_or(usualHeight);
        background = all.color;
        if (changed.insets || changed.height) invalidateLayout();
        if (changed.color) look();
        if (changed.line) row->setLine(all.line ? all.line->start : usualInsets.left);
        if (changed.remove)
            row->setRemoval(all.remove ? whileHere([remove = all.remove] { remove(); }) : std::function<void()>());
    }
    void look() {
        const UIColor* const around = environment()[rowSurface];
        row->show(as<RowNode>().neighbours, background.value_or(around ? *around : UIColor::named(u"settingsCell"_s)));
    }
    Proposal inner(const Proposal& proposal) const {
        return {proposal.width ? std::optional(std::max(0.0, *proposal.width - insets.left - insets.right))
                               : std::nullopt,
                {}};
    }

    const Ref<RowView> row = make<RowView>();
    Children children;
    UIEdgeInsets insets = usualInsets;
    double leastHeight = usualHeight;
    std::optional<UIColor> background;
    std::map<int, RowWish> wishes;
    bool isEnding = false;
};

std::unique_ptr<Place> RowNode::makePlace() const {
    return std::make_unique<RowPlace>();
}

// Tells the row around it how it looks.
class RowWishNode final : public Node {
public:
    RowWishNode(const View& content, RowWish wish)
        : content(content)
        , wish(std::move(wish)) {}
    std::unique_ptr<Place> makePlace() const override;

    const View content;
    const RowWish wish;
};

class RowWishPlace final : public TransparentPlace {
public:
    ~RowWishPlace() override {
        if (RowPlace* const around = row()) around->forget(depth());
    }

protected:
    void apply(const Node*) override {
        const auto& now = as<RowWishNode>();
        if (RowPlace* const around = row()) around->follow(now.wish, depth());
        show(now.content, surroundings);
    }

private:
    RowPlace* row() const {
        Place* around = parent();
        while (around && !dynamic_cast<RowPlace*>(around))
            around = around->parent();
        return static_cast<RowPlace*>(around);
    }
};

std::unique_ptr<Place> RowWishNode::makePlace() const {
    return std::make_unique<RowWishPlace>();
}

} // namespace

RowView::RowView()
    : lineStart(usualInsets.left) {
    layer()->addSublayer(line);
}

void RowView::show(const LazyNeighbours& next, const UIColor& background) {
    neighbours = next;
    surface = background;
    setBackgroundColor(background);
    layer()->setCornerRadius(neighbours.hasBefore && neighbours.hasAfter ? 0 : radius);
    layer()->setMaskedCorners((neighbours.hasBefore ? 0 : CornerMask::topLeft | CornerMask::topRight) |
                              (neighbours.hasAfter ? 0 : CornerMask::bottomLeft | CornerMask::bottomRight));
    showLine();
}

void RowView::setLine(std::optional<double> start) {
    if (lineStart == start) return;
    lineStart = start;
    showLine();
    setNeedsLayout();
}

// Without a line of its own, the row covers the one that the row above has drawn.
void RowView::showLine() {
    line->setHidden(surface.alpha() == 0 || !(lineStart ? neighbours.hasAfter : neighbours.hasBefore));
    line->setBackgroundColor(lineStart ? UIColor::gray(1, 0.08) : surface);
}

void RowView::setPressed(bool isPressed) {
    setBackgroundColor(isPressed && surface.alpha() > 0 ? UIColor::named(u"toolbarSelectionColor"_s) : surface);
}

void RowView::setRemoval(std::function<void()> next) {
    remove = std::move(next);
    if (!remove || swipe) return;
    swipe = make<UIPanGestureRecognizer>(this, &RowView::swiped);
    addGestureRecognizer(swipe);
}

bool RowView::gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) {
    if (&recognizer != swipe.get()) return true;
    if (!remove) return false;
    const CGPoint speed = swipe->velocityIn(this);
    return open || (speed.x < 0 && std::abs(speed.x) > std::abs(speed.y));
}

void RowView::swiped(UIPanGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    if (recognizer.state() == State::began && !open) {
        open =
            make<SwipedCell>(Ref<ListCell>(this), SwipedCell::Side::right,
                             std::vector{UISwipeAction{.title = localized("common.delete_button"), .handler = remove}},
                             weakly(this, [](RowView& self) { self.open = nullptr; }));
    }
    if (!open) return;
    open->pull(recognizer.translationIn(this).x);
    if (recognizer.state() == State::ended || recognizer.state() == State::cancelled)
        open->release(recognizer.velocityIn(this).x);
}

bool RowView::openMenu(CGPoint point) {
    if (!remove) return ListCell::openMenu(point);
    const auto entry = make<UIAction>(localized("common.delete_button"), UIImage::system(u"trash"_s), remove);
    entry->isDestructive = true;
    MenuView::open(make<UIMenu>(UIMenuElements{entry}), *this, {point, {}});
    return true;
}

Ref<UIView> RowView::hitTest(CGPoint point) {
    const Ref<UIView> hit = UIView::hitTest(point);
    if (!hit || (hit.get() != this && hit != contentView())) return hit;
    std::vector<Ref<UIView>> buttons;
    collectPlainButtons(*this, buttons);
    return buttons.size() == 1 ? buttons.front() : hit;
}

void RowView::layoutSubviews() {
    const double end = bounds().height() - (neighbours.hasAfter ? overlap : 0);
    const double left = lineStart.value_or(0), top = lineStart ? end - lineWidth : -lineWidth;
    line->setFrame({left, top, std::max(0.0, bounds().width() - left), lineWidth});
}

View ListRow(const View& contents, const LazyNeighbours& neighbours) {
    return View(std::make_shared<RowNode>(contents, neighbours));
}

UIColor controlSurface() {
    return UIColor::named(env()[rowSurface] ? u"toolbarSelectionColor"_s : u"toolbarItemBackgroundColor"_s);
}

View View::listRowInsets(const UIEdgeInsets& insets) const {
    return View(std::make_shared<RowWishNode>(*this, RowWish{.insets = insets}));
}

View View::listRowHeight(double least) const {
    return View(std::make_shared<RowWishNode>(*this, RowWish{.height = least}));
}

View View::listRowLine(std::optional<double> start) const {
    return View(std::make_shared<RowWishNode>(*this, RowWish{.line = RowWish::Line{start}}));
}

View View::listRowBackground(const UIColor& color) const {
    return View(std::make_shared<RowWishNode>(*this, RowWish{.color = color}));
}

View View::onDelete(const Action& remove) const {
    return View(std::make_shared<RowWishNode>(*this, RowWish{.remove = remove}));
}
