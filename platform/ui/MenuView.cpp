#include "platform/ui/MenuView.h"

#include "platform/graphics/UIImage.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/UIControl.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIVisualEffectView.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double rowHeight = 44, titleHeight = 34, groupGap = 8;
constexpr double margin = 8, padding = 16, iconSize = 20, iconGap = 12, signMargin = 12;
constexpr double cornerRadius = 16, hairline = 0.5;
// On which symbols are drawn unless somebody asks for another size.
constexpr double usualBox = UIImageSymbolConfiguration().pointSize * symbolBoxPerPoint;
constexpr int tilesInRow = 5;
constexpr double duration = 0.2, smallScale = 0.9;

UIColor color(const char* name) {
    return UIColor::named(QLatin1String(name));
}

// Entries that belong together.
struct Group {
    QString title;
    UIMenuElements elements;
};

void collect(const UIMenuElements& elements, std::vector<Group>& groups) {
    for (const auto& element : elements) {
        if (const auto deferred = as<UIDeferredMenuElement>(element)) {
            collect(deferred->provider(), groups);
            continue;
        }
        const auto menu = as<UIMenu>(element);
        if (!menu || menu->display != UIMenu::Display::inline_) {
            groups.back().elements.push_back(element);
            continue;
        }
        groups.push_back({menu->title, {}});
        collect(menu->children, groups);
        groups.push_back({});
    }
}

std::vector<Group> groupsOf(const UIMenu& menu) {
    std::vector<Group> groups{{menu.title, {}}};
    collect(menu.children, groups);
    std::erase_if(groups, [](const Group& each) { return each.elements.empty(); });
    return groups;
}

} // namespace

// An entry: an image, a text and a sign at the end; in a palette the image alone.
class MenuView::Row final : public UIControl {
public:
    Row(const CGRect& frame, const Ref<UIMenuElement>& element, bool isTile, bool isIndented)
        : UIControl(frame)
        , element(element) {
        const auto action = as<UIAction>(element);
        const bool isMenu = !action;
        const bool isDestructive = action && action->isDestructive;
        setEnabled(!action || !action->isDisabled);
        setAccessibilityLabel(element->title);

        if (element->image) {
            const auto picture = make<UIImageView>(element->image);
            picture->setContentMode(UIViewContentMode::scaleAspectFit);
            picture->setTintColor(isDestructive ? color("systemRed") : UIColor::white());
            // Symbols keep their proportions to each other, photos fill the room.
            const CGSize size = element->image->size();
            const double scale = iconSize / std::max({usualBox, size.width, size.height});
            const CGPoint middle{isTile ? frame.width() / 2 : padding + iconSize / 2, frame.height() / 2};
            picture->setFrame({middle.x - size.width * scale / 2, middle.y - size.height * scale / 2,
                               size.width * scale, size.height * scale});
            addSubview(picture);
        }
        if (!isTile) {
            const double left = isIndented ? padding + iconSize + iconGap : padding;
            const QString sign = isMenu ? u"chevron.right"_s : u"checkmark"_s;
            const bool hasSign = isMenu || action->isOn;
            const double right = padding + (hasSign ? iconSize + iconGap : 0);
            const auto label = make<UILabel>(CGRect(left, 0, frame.width() - left - right, frame.height()));
            label->setFont(UIFont::system(16));
            label->setTextColor(color(isDestructive ? "systemRed" : "label"));
            // Some languages need more room.
            label->setAdjustsFontSizeToFitWidth(true);
            label->setMinimumScaleFactor(0.8);
            if (action && !action->attributedTitle.isEmpty()) {
                label->setAttributedText(action->attributedTitle);
            } else {
                label->setText(element->title);
            }
            addSubview(label);
            if (hasSign) {
                const auto end =
                    make<UIImageView>(UIImage::system(sign, symbolBox(iconSize, UIImageSymbolWeight::semibold)));
                end->setContentMode(UIViewContentMode::center);
                end->setTintColor(isMenu ? color("tertiaryLabel") : action->tint);
                end->setFrame({frame.width() - signMargin - iconSize, 0, iconSize, frame.height()});
                addSubview(end);
            }
        }
        if (!isEnabled()) setAlpha(0.5);
    }

    // The menu itself takes the keys.
    bool canBecomeFirstResponder() const override { return false; }
    bool pointInside(CGPoint point) const override { return bounds().contains(point); }

    const Ref<UIMenuElement> element;

protected:
    void stateDidChange() override {
        setBackgroundColor(isHighlighted() || isSelected() ? UIColor::gray(1, 0.08) : UIColor::clear());
    }
};

// One list of entries.
class MenuView::Panel final : public UIView {
public:
    Panel(MenuView& menu, const UIMenu& list)
        : glass(make<UIVisualEffectView>(UIBlurEffect{UIBlurEffect::Style::systemThickMaterialDark}))
        , scroll(make<UIScrollView>()) {
        const auto groups = groupsOf(list);
        const bool isPalette = list.display == UIMenu::Display::palette;
        double y = 0;
        for (const Group& group : groups) {
            if (y > 0) {
                const auto gap = make<UIView>(CGRect(0, y, width, groupGap));
                gap->setBackgroundColor(color("settingsBackground").withAlphaComponent(0.5));
                scroll->addSubview(gap);
                y += groupGap;
            }
            if (!group.title.isEmpty()) {
                const auto title = make<UILabel>(CGRect(padding, y, width - 2 * padding, titleHeight));
                title->setFont(UIFont::system(13));
                title->setTextColor(color("secondaryLabel"));
                title->setText(group.title);
                scroll->addSubview(title);
                y += titleHeight;
            }
            y = isPalette ? addTiles(menu, group, y) : addRows(menu, group, y);
        }
        height = y;

        layer()->setShadowOpacity(0.5);
        layer()->setShadowOffset({0, 16});
        layer()->setShadowRadius(24);
        glass->layer()->setCornerRadius(cornerRadius);
        glass->setClipsToBounds(true);
        glass->layer()->setBorderWidth(0.5);
        glass->layer()->setBorderColor(UIColor::gray(1, 0.12));
        scroll->setContentSize({width, height});
        glass->contentView()->addSubview(scroll);
        addSubview(glass);
    }

    void layoutSubviews() override {
        glass->setFrame(bounds());
        scroll->setFrame(bounds());
        layer()->setShadowPath(CGPath::roundedRect(bounds(), cornerRadius));
    }

    // Behind the list that one of its entries has opened.
    void setBehind(bool isBehind) { scroll->setAlpha(isBehind ? 0.3 : 1); }

    void mark(int step) {
        const int count = int(rows.size());
        int next = marked;
        for (int tries = 0; tries < count; ++tries) {
            next = next < 0 ? (step > 0 ? 0 : count - 1) : (next + step + count) % count;
            if (rows[std::size_t(next)]->isEnabled()) break;
        }
        if (next < 0 || !rows[std::size_t(next)]->isEnabled()) return;
        if (marked >= 0) rows[std::size_t(marked)]->setSelected(false);
        marked = next;
        rows[std::size_t(marked)]->setSelected(true);
        scroll->scrollRectToVisible(rows[std::size_t(marked)]->frame(), false);
    }

    void markEnd(bool isLast) {
        if (marked >= 0) rows[std::size_t(marked)]->setSelected(false);
        marked = -1;
        mark(isLast ? -1 : 1);
    }

    Ref<Row> markedRow() const { return marked < 0 ? nullptr : rows[std::size_t(marked)]; }

    double height = 0;

private:
    void add(MenuView& menu, const Ref<Row>& row) {
        row->on(UIControlEvents::touchUpInside, weakly(&menu, [row = Weak<Row>(row)](MenuView& self) {
                    if (const auto chosen = row.lock()) self.choose(chosen->element, *chosen);
                }));
        rows.push_back(row);
        scroll->addSubview(row);
    }

    double addRows(MenuView& menu, const Group& group, double y) {
        const bool hasImages = std::any_of(group.elements.begin(), group.elements.end(),
                                           [](const auto& each) { return each->image != nullptr; });
        for (const auto& element : group.elements) {
            add(menu, make<Row>(CGRect(0, y, width, rowHeight), element, false, hasImages));
            y += rowHeight;
            if (element == group.elements.back()) break;
            const double left = hasImages ? padding + iconSize + iconGap : padding;
            const auto line = make<UIView>(CGRect(left, y - hairline, width - left, hairline));
            line->setBackgroundColor(UIColor::gray(1, 0.08));
            scroll->addSubview(line);
        }
        return y;
    }

    double addTiles(MenuView& menu, const Group& group, double y) {
        const double side = width / tilesInRow;
        int place = 0;
        for (const auto& element : group.elements) {
            add(menu, make<Row>(CGRect(place % tilesInRow * side, y + place / tilesInRow * rowHeight, side, rowHeight),
                                element, true, false));
            ++place;
        }
        return y + (place + tilesInRow - 1) / tilesInRow * rowHeight;
    }

    const Ref<UIVisualEffectView> glass;
    const Ref<UIScrollView> scroll;
    std::vector<Ref<Row>> rows;
    int marked = -1;
};

Ref<MenuView> MenuView::open(const Ref<UIMenu>& menu, const UIView& source, const CGRect& about,
                             std::function<void()> willClose) {
    const Ref<UIWindow> window(source.window());
    if (!window) return nullptr;
    closeIn(*window);
    const auto opened =
        make<MenuView>(menu, window->bounds(), source.convertTo(window.get(), about), std::move(willClose));
    if (opened->panels.front()->height == 0) return nullptr;
    window->addSubview(opened);
    return opened;
}

void MenuView::closeIn(const UIWindow& window) {
    const auto views = window.subviews();
    for (const auto& view : views) {
        if (const auto open = as<MenuView>(view)) open->close();
    }
}

MenuView::MenuView(const Ref<UIMenu>& menu, const CGRect& frame, const CGRect& about, std::function<void()> willClose)
    : UIView(frame)
    , willClose(std::move(willClose))
    , room(frame.size) {
    setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    openPanel(menu, about);
}

MenuView::~MenuView() = default;

void MenuView::didMoveToWindow() {
    if (window()) window()->catchKeys(this);
}

void MenuView::layoutSubviews() {
    if (bounds().size != room) close();
}

void MenuView::showPreview(const Ref<UIView>& preview, bool isRaised) {
    insertSubview(preview, 0);
    if (!isRaised) return;
    const auto shade = make<UIView>(bounds());
    shade->setBackgroundColor(UIColor::gray(0, 0.4));
    shade->setUserInteractionEnabled(false);
    shade->setAlpha(0);
    insertSubview(shade, 0);
    UIView::animate(duration, [&] {
        shade->setAlpha(1);
        preview->setTransform(CGAffineTransform::scale(raisedScale, raisedScale));
    });
}

void MenuView::openPanel(const Ref<UIMenu>& menu, const CGRect& about) {
    const auto panel = make<Panel>(*this, *menu);
    const CGRect room = bounds().insetBy(margin, margin);
    const double height = std::min(panel->height, room.height());
    // Below what it is about if there is room, else above, else where it fits.
    const bool fitsBelow = about.maxY() + height <= room.maxY(), fitsAbove = about.minY() - height >= room.minY();
    const double y = fitsBelow   ? std::max(about.maxY(), room.minY())
                     : fitsAbove ? about.minY() - height
                                 : room.maxY() - height;
    const double x = std::clamp(about.midX() > bounds().midX() ? about.maxX() - width : about.minX(), room.minX(),
                                room.maxX() - width);
    panel->layer()->setAnchorPoint(
        {std::clamp((about.midX() - x) / width, 0.0, 1.0), fitsBelow || !fitsAbove ? 0.0 : 1.0});
    panel->setFrame({x, y, width, height});
    addSubview(panel);
    if (!panels.empty()) panels.back()->setUserInteractionEnabled(false);
    panels.push_back(panel);
    panel->layoutIfNeeded();

    panel->setAlpha(0);
    panel->setTransform(CGAffineTransform::scale(smallScale, smallScale));
    UIView::animate(duration, [&] {
        panel->setAlpha(1);
        panel->setTransform({});
        if (panels.size() > 1) panels[panels.size() - 2]->setBehind(true);
    });
}

void MenuView::closePanel() {
    const Ref<Panel> closed = panels.back();
    panels.pop_back();
    panels.back()->setUserInteractionEnabled(true);
    UIView::animate(
        duration,
        [&] {
            closed->setAlpha(0);
            panels.back()->setBehind(false);
        },
        [closed](bool) { closed->removeFromSuperview(); });
}

void MenuView::choose(const Ref<UIMenuElement>& element, const UIView& row) {
    if (isClosing) return;
    if (const auto menu = as<UIMenu>(element)) {
        const CGRect place = row.convertTo(this, row.bounds());
        return openPanel(menu, {place.minX() + margin, place.minY(), width, 0});
    }
    const auto action = as<UIAction>(element);
    close();
    if (action && action->handler) action->handler();
}

void MenuView::close() {
    if (std::exchange(isClosing, true)) return;
    const Ref<MenuView> alive(this);
    setUserInteractionEnabled(false);
    if (window()) window()->catchKeys(nullptr);
    if (const auto told = std::exchange(willClose, nullptr)) told();
    UIView::animate(duration, [&] { setAlpha(0); }, [alive](bool) { alive->removeFromSuperview(); });
}

void MenuView::touchesEnded(const UITouches&, const UIEvent&) {
    if (panels.size() > 1) {
        closePanel();
    } else {
        close();
    }
}

bool MenuView::openMenu(CGPoint point) {
    if (std::ranges::any_of(panels, [&](const auto& panel) { return panel->frame().contains(point); })) return true;
    const Ref<UIWindow> in(window());
    close();
    return in->openMenuAt(convertTo(in.get(), point));
}

void MenuView::markFirst() {
    panels.back()->mark(1);
}

bool MenuView::keyPressed(const UIKey& key) {
    Panel& panel = *panels.back();
    const Ref<Row> row = panel.markedRow();
    const auto chooseIt = [&] {
        const std::size_t before = panels.size();
        choose(row->element, *row);
        if (panels.size() > before) markFirst();
    };
    switch (key.code) {
    case UIKey::Code::down:
    case UIKey::Code::tab:
        panel.mark(key.shift ? -1 : 1);
        break;
    case UIKey::Code::up:
        panel.mark(-1);
        break;
    case UIKey::Code::home:
    case UIKey::Code::end:
        panel.markEnd(key.code == UIKey::Code::end);
        break;
    case UIKey::Code::enter:
        if (row) chooseIt();
        break;
    case UIKey::Code::right:
        if (row && as<UIMenu>(row->element)) chooseIt();
        break;
    case UIKey::Code::left:
        if (panels.size() > 1) closePanel();
        break;
    case UIKey::Code::escape:
        touchesEnded({}, {{}, 0});
        break;
    default:
        // Who goes on typing means the text.
        if (const Ref<UIWindow> in(window()); in && in->firstResponder() && in->firstResponder()->textInput()) {
            close();
            return in->sendKey(key);
        }
        break;
    }
    return true;
}
