#include "platform/declarative/ListRow.h"

#include "platform/declarative/ButtonView.h"
#include "platform/declarative/ViewTree.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UIPanGestureRecognizer.h"

#include <algorithm>

const EnvironmentKey<UIColor> rowSurface;

namespace {

constexpr double radius = 16, minimumHeight = 44, lineWidth = 0.5;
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

    void setInsets(const std::optional<UIEdgeInsets>& next) {
        insets = next.value_or(usualInsets);
        invalidateLayout();
    }
    void setRemoval(const Action& remove) {
        row->setRemoval(remove ? std::function<void()>(whileHere([remove] { remove(); })) : nullptr);
    }
    void setBackground(const std::optional<UIColor>& color) {
        background = color;
        look();
    }

protected:
    void apply(const Node*) override {
        look();
        Environment within = environment();
        within.isInRow = true;
        children.update(*this, *tree, {&as<RowNode>().contents, 1}, std::make_shared<const Environment>(within));
    }
    CGSize measure(const Proposal& proposal) override {
        const CGSize size = children.bundle().size(inner(proposal));
        return {proposal.width.value_or(size.width + insets.left + insets.right),
                std::max(minimumHeight, size.height + insets.top + insets.bottom)};
    }
    void arrange(const CGRect& area, const Proposal& proposal) override {
        row->setFrame(area);
        const CGSize size = children.bundle().size(inner(proposal));
        children.bundle().place({insets.left, (area.height() - size.height) / 2}, inner(proposal));
    }

private:
    void look() {
        const UIColor* const around = environment()[rowSurface];
        row->show(as<RowNode>().neighbours,
                  background.value_or(around ? *around : UIColor::named(QStringLiteral("settingsCell"))));
    }
    Proposal inner(const Proposal& proposal) const {
        return {proposal.width ? std::optional(std::max(0.0, *proposal.width - insets.left - insets.right))
                               : std::nullopt,
                {}};
    }

    const Ref<RowView> row = make<RowView>();
    Children children;
    UIEdgeInsets insets = usualInsets;
    std::optional<UIColor> background;
};

std::unique_ptr<Place> RowNode::makePlace() const {
    return std::make_unique<RowPlace>();
}

// Tells the row around it how it looks.
class RowWishNode final : public Node {
public:
    RowWishNode(const View& content, const std::optional<UIEdgeInsets>& insets, const std::optional<UIColor>& color,
                const Action& remove = {})
        : content(content)
        , insets(insets)
        , color(color)
        , remove(remove) {}
    std::unique_ptr<Place> makePlace() const override;

    const View content;
    const std::optional<UIEdgeInsets> insets;
    const std::optional<UIColor> color;
    const Action remove;
};

class RowWishPlace final : public TransparentPlace {
protected:
    void apply(const Node*) override {
        const auto& now = as<RowWishNode>();
        Place* around = parent();
        while (around && !dynamic_cast<RowPlace*>(around))
            around = around->parent();
        if (auto* const row = static_cast<RowPlace*>(around)) {
            if (now.insets) row->setInsets(now.insets);
            if (now.color) row->setBackground(now.color);
            if (now.remove) row->setRemoval(now.remove);
        }
        show(now.content, surroundings);
    }
};

std::unique_ptr<Place> RowWishNode::makePlace() const {
    return std::make_unique<RowWishPlace>();
}

} // namespace

RowView::RowView() {
    line->setBackgroundColor(UIColor::gray(1, 0.08));
    layer()->addSublayer(line);
}

void RowView::show(const LazyNeighbours& neighbours, const UIColor& background) {
    surface = background;
    setBackgroundColor(background);
    layer()->setCornerRadius(neighbours.hasBefore && neighbours.hasAfter ? 0 : radius);
    layer()->setMaskedCorners((neighbours.hasBefore ? 0 : CornerMask::topLeft | CornerMask::topRight) |
                              (neighbours.hasAfter ? 0 : CornerMask::bottomLeft | CornerMask::bottomRight));
    line->setHidden(!neighbours.hasAfter || background.alpha() == 0);
}

void RowView::setPressed(bool isPressed) {
    setBackgroundColor(isPressed && surface.alpha() > 0 ? UIColor::named(QStringLiteral("toolbarSelectionColor"))
                                                        : surface);
}

void RowView::setRemoval(std::function<void()> next) {
    remove = std::move(next);
    if (!remove || swipe) return;
    swipe = make<UIPanGestureRecognizer>(this, &RowView::swiped);
    addGestureRecognizer(swipe);
}

bool RowView::gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) {
    if (&recognizer != swipe.get()) return true;
    const CGPoint speed = swipe->velocityIn(this);
    return open || (speed.x < 0 && std::abs(speed.x) > std::abs(speed.y));
}

void RowView::swiped(UIPanGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    if (recognizer.state() == State::began && !open) {
        open = make<SwipedCell>(
            Ref<ListCell>(this),
            std::vector{UISwipeAction{.title = localized(QStringLiteral("common.delete_button")), .handler = remove}},
            weakly(this, [](RowView& self) { self.open = nullptr; }));
    }
    if (!open) return;
    open->pull(recognizer.translationIn(this).x);
    if (recognizer.state() == State::ended || recognizer.state() == State::cancelled)
        open->release(recognizer.velocityIn(this).x);
}

bool RowView::openMenu(CGPoint point) {
    if (!remove) return ListCell::openMenu(point);
    const auto entry = make<UIAction>(localized(QStringLiteral("common.delete_button")),
                                      UIImage::system(QStringLiteral("trash")), remove);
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

// It begins where the text does.
void RowView::layoutSubviews() {
    const double left = usualInsets.left;
    line->setFrame({left, bounds().height() - lineWidth, std::max(0.0, bounds().width() - left), lineWidth});
}

View ListRow(const View& contents, const LazyNeighbours& neighbours) {
    return View(std::make_shared<RowNode>(contents, neighbours));
}

View View::listRowInsets(const UIEdgeInsets& insets) const {
    return View(std::make_shared<RowWishNode>(*this, insets, std::nullopt));
}

View View::onDelete(const Action& remove) const {
    return View(std::make_shared<RowWishNode>(*this, std::nullopt, std::nullopt, remove));
}

View View::listRowBackground(const UIColor& color) const {
    return View(std::make_shared<RowWishNode>(*this, std::nullopt, color));
}
