/*
 * Shows one navigation item as a row of buttons and a title over a blurred background. `show` ties
 * the item to the bar and calls `replace`, which builds new `Contents` and removes or fades out
 * the old ones; a later change of the item goes the same way, without animation. `Contents`
 * measures its buttons once, when it is built, and its layout gives them room first and the title
 * what remains.
 */
#include "platform/ui/UINavigationBar.h"

#include "platform/graphics/UIImage.h"
#include "platform/layers/CABackdropLayer.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UINavigationController.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 4, textPadding = 12, gap = 8, foremostGap = 12;
constexpr double target = 44;
constexpr double duration = 0.3;

Ref<UIButton> buttonFor(const Ref<UIBarButtonItem>& item) {
    UIButtonConfiguration look = UIButtonConfiguration::barIcon();
    if (!item->image()) {
        look = UIButtonConfiguration::plain();
        look.font = UIFont::system(17, item->style() == UIBarButtonItem::Style::done ? UIFont::Weight::semibold
                                                                                     : UIFont::Weight::regular);
        look.contentInsets = {0, textPadding, 0, textPadding};
        look.minimumSize = {target, target};
    }
    if (item->style() == UIBarButtonItem::Style::done) look.foregroundColor = UIColor::named(u"systemYellow"_s);
    // Set last, so an item's own tint wins over the yellow of a done button.
    if (item->tintColor()) look.foregroundColor = *item->tintColor();
    const auto button = make<UIButton>(look, item->title());
    if (item->image()) button->setImage(item->image());
    button->setAccessibilityLabel(item->accessibilityLabel);
    button->setEnabled(item->isEnabled());
    // The width that comes out here is what `add` records for the layout, so text and image have
    // to be set before.
    button->sizeToFit();
    button->setMenu(item->menu());
    button->on(UIControlEvents::touchUpInside, [item] { item->perform(); });
    return button;
}

} // namespace

class UINavigationBar::Contents final : public UIView {
public:
    Contents(const CGRect& frame, const UINavigationItem& item, const Ref<UIBarButtonItem>& back)
        : UIView(frame) {
        setAutoresizingMask(UIViewAutoresizing::flexibleWidth);
        if (item.leftBarButtonItems().empty() && back) {
            add(left, back);
        } else {
            for (const auto& each : item.leftBarButtonItems())
                add(left, each);
        }
        // The right side is laid out from the edge inwards, so what is added first stands
        // outermost. In a bar 400 wide with buttons of 44, a foremost item takes 340 to 384 and
        // the next button 296 to 340.
        for (const auto& each : item.foremostItems())
            add(right, each, foremostGap);
        for (const auto& each : item.rightBarButtonItems())
            add(right, each);
        title = item.titleView();
        if (!title) {
            const auto label = make<UILabel>();
            label->setFont(UIFont::system(17, UIFont::Weight::semibold));
            label->setTextAlignment(NSTextAlignment::center);
            label->setAdjustsFontSizeToFitWidth(true);
            label->setMinimumScaleFactor(0.8);
            label->setText(item.title());
            title = label;
        }
        addSubview(title);
    }

    void layoutSubviews() override {
        double from = margin, to = bounds().width() - margin;
        // Where parts that can shrink have to stop. In a bar 800 wide with tabs of 300 this is
        // 558, so the outermost part gets at most 796 - 8 - 558 = 230.
        const double middleEnd = tabs > 0 ? bounds().midX() + tabs / 2 + gap : from;
        for (const Part& part : left) {
            place(part, from, part.width);
            from += part.width;
        }
        for (const Part& part : right) {
            const double width =
                part.canShrink ? std::min(part.width, std::max(to - gap - middleEnd, 0.0)) : part.width;
            to -= part.gap + width;
            place(part, to, width);
        }
        if (tabs > 0) {
            // With a bar of 800, tabs of 300 and one left button of 44, `from` is 48 and 186
            // remain: the title reaches from 56 to 242 at most, a gap before the tabs at 250.
            const double room = std::max(bounds().midX() - tabs / 2 - gap - from - gap, 0.0);
            const CGSize wanted = title->sizeThatFits({room, bounds().height()});
            title->setFrame(
                {from + gap, (bounds().height() - wanted.height) / 2, std::min(wanted.width, room), wanted.height});
            return;
        }
        // In the middle of the bar, or as near to it as the buttons let it be.
        const CGSize wanted = title->sizeThatFits({std::max(to - from - 2 * gap, 0.0), bounds().height()});
        const double width = std::clamp(wanted.width, 0.0, std::max(to - from - 2 * gap, 0.0));
        const double middle = bounds().midX();
        // A bar 320 wide with one button of 44 on the left and two on the right leaves 48 to 228.
        // A title of 150 would start at 85 in the middle, but has to end by 220 and so starts at
        // 70. The inner `max` keeps the upper bound from falling below the lower one, which
        // `std::clamp` requires.
        const double start = std::clamp(middle - width / 2, from + gap, std::max(to - gap - width, from + gap));
        title->setFrame({start, (bounds().height() - wanted.height) / 2, width, wanted.height});
    }

    // In the middle, which is no place for the title then.
    double tabs = 0;

private:
    struct Part {
        Ref<UIView> view;
        double width;
        bool canShrink;
        // Behind it.
        double gap;
    };

    void add(std::vector<Part>& side, const Ref<UIBarButtonItem>& item, double gap = 0) {
        const Ref<UIView> view = item->customView() ? item->customView() : Ref<UIView>(buttonFor(item));
        // The width is fixed from here on, while `place` reads the height at each layout.
        side.push_back({view, view->bounds().width(), item->canShrink, gap});
        addSubview(view);
    }

    void place(const Part& part, double x, double width) const {
        const double tall = part.view->bounds().height();
        part.view->setFrame({x, (bounds().height() - tall) / 2, width, tall});
    }

    std::vector<Part> left, right;
    Ref<UIView> title;
};

UINavigationBar::UINavigationBar()
    : UIView({0, 0, 0, height})
    , background(make<UIView>(CGRect(), make<CABackdropLayer>()))
    , floor(make<UIView>()) {
    setIsBlack(false);
    floor->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    background->addSubview(floor);
    background->layer()->setFilters({CAFilter::gaussianBlur(24)});
    background->setFrame(bounds());
    background->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    addSubview(background);
}

void UINavigationBar::setIsBlack(bool isBlack) {
    floor->setBackgroundColor(isBlack ? UIColor::black()
                                      : UIColor::named(u"settingsBackground"_s).withAlphaComponent(0.86));
}

void UINavigationBar::setShowsSeparator(bool shows) {
    if (!shows) {
        if (line) std::exchange(line, nullptr)->removeFromSuperview();
        return;
    }
    if (line) return;
    line = make<UIView>();
    line->setBackgroundColor(UIColor::gray(1, 0.14));
    line->pin(Anchor::left);
    line->pin(Anchor::right);
    line->pin(Anchor::bottom);
    line->pin(Anchor::height, 0.5);
    background->addSubview(line);
}

CGRect UINavigationBar::placeOfContents() const {
    return {0, bounds().height() - contentsHeight(), bounds().width(), contentsHeight()};
}

void UINavigationBar::setRoomForTabs(double width) {
    // Kept even without contents, as `replace` hands it to the next ones. The frame of the bar
    // does not change here; whoever sets it has to ask `contentsHeight` again.
    tabs = width;
    if (!contents) return;
    contents->tabs = tabs;
    contents->setNeedsLayout();
    setNeedsLayout();
}

void UINavigationBar::layoutSubviews() {
    if (contents) contents->setFrame(placeOfContents());
}

void UINavigationBar::show(UINavigationItem& item, bool hasWayBack, bool animated) {
    // The item is held weakly because it owns this callback and would otherwise keep itself alive.
    // Each `show` takes a new number, so an item shown earlier can still call but no longer
    // changes the bar.
    item.didChange =
        weakly(this, [weak = Weak<UINavigationItem>(&item), hasWayBack, number = ++shown](UINavigationBar& self) {
            const auto changed = weak.lock();
            if (changed && self.shown == number) self.replace(*changed, hasWayBack, false);
        });
    replace(item, hasWayBack, animated);
}

void UINavigationBar::replace(const UINavigationItem& item, bool hasWayBack, bool animated) {
    Ref<UIBarButtonItem> back;
    if (hasWayBack) {
        back = make<UIBarButtonItem>(UIImage::system(u"chevron.left"_s), UIBarButtonItem::Style::plain,
                                     weakly(this, [](UINavigationBar& self) {
                                         if (self.goBack) self.goBack();
                                     }));
        back->accessibilityLabel = u"Back"_s;
    }
    // Done at each replacement, so buttons that the item got since the last one report their
    // changes too.
    for (const auto* items : {&item.leftBarButtonItems(), &item.rightBarButtonItems()}) {
        for (const auto& each : *items)
            each->didChange = item.didChange;
    }
    const auto old = std::exchange(contents, make<Contents>(placeOfContents(), item, back));
    contents->tabs = tabs;
    addSubview(contents);
    if (!old) return;
    if (!animated) return old->removeFromSuperview();
    contents->setAlpha(0);
    UIView::animate(
        duration,
        [&] {
            old->setAlpha(0);
            contents->setAlpha(1);
        },
        [old](bool) { old->removeFromSuperview(); });
}

bool UINavigationBar::keyPressed(const UIKey& key) {
    // The nearest navigation controller up the chain that has a top screen gets the key; without
    // one it takes the usual way.
    for (UIResponder* above = nextResponder(); above; above = above->nextResponder()) {
        const auto* stack = dynamic_cast<const UINavigationController*>(above);
        if (stack && stack->topViewController()) return stack->topViewController()->keyPressed(key);
    }
    return UIView::keyPressed(key);
}
