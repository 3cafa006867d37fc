/*
 * Shows a row of equally wide segments with a thumb behind the chosen one. Two indexes carry the
 * state: the selected one is what counts, the shown one is where the thumb is. While a finger is
 * down only the shown one follows it; letting go inside makes them agree again and sends
 * valueChanged, anything else takes the thumb back. Changes to the segments or to the selection by
 * code also bring the two together, but send nothing.
 */
#include "platform/ui/UISegmentedControl.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/ControlLook.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScreen.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double height = 32, radius = 10, inset = 2, padding = 12;
constexpr double duration = 0.25;

bool isBright(const UIColor& color) {
    return 0.3 * color.red() + 0.59 * color.green() + 0.11 * color.blue() > 0.5;
}

} // namespace

UISegmentedControl::UISegmentedControl(const QStringList& titles)
    : thumb(make<UIView>()) {
    setBackgroundColor(UIColor::named(u"toolbarItemBackgroundColor"_s));
    layer()->setCornerRadius(radius);
    thumb->setBackgroundColor({0x55 / 255.0, 0x51 / 255.0, 0x4A / 255.0});
    // Smaller by the inset, 10 - 2 = 8, so that the thumb's corners run parallel to those of the
    // control.
    thumb->layer()->setCornerRadius(radius - inset);
    thumb->layer()->setShadowOpacity(0.3);
    thumb->layer()->setShadowOffset({0, 1});
    thumb->layer()->setShadowRadius(1.5);
    thumb->setUserInteractionEnabled(false);
    thumb->setHidden(true);
    // Added before any segment, so that titles and images lie above the thumb.
    addSubview(thumb);
    for (const QString& title : titles)
        insertSegment(title, numberOfSegments());
    sizeToFit();
}

// The first constructor has measured an empty row, so the size is taken again once the images are
// in.
UISegmentedControl::UISegmentedControl(const std::vector<Ref<UIImage>>& images)
    : UISegmentedControl(QStringList()) {
    for (const auto& image : images)
        insertSegment(image, numberOfSegments());
    sizeToFit();
}

// Segments

void UISegmentedControl::insertSegment(const QString& title, int index) {
    const auto label = make<UILabel>();
    label->setTextAlignment(NSTextAlignment::center);
    // A long word is rather smaller than cut.
    label->setAdjustsFontSizeToFitWidth(true);
    label->setMinimumScaleFactor(0.75);
    insert({title, nullptr, label}, index);
}

void UISegmentedControl::insertSegment(const Ref<UIImage>& image, int index) {
    const auto picture = make<UIImageView>(image);
    picture->setContentMode(UIViewContentMode::center);
    insert({{}, image, picture}, index);
}

// An index out of range goes to the nearer end. The selection stays with its segment: if 1 is
// selected, inserting at 1 makes it 2. The view is added before the segment is moved from.
void UISegmentedControl::insert(Segment segment, int index) {
    index = std::clamp(index, 0, numberOfSegments());
    addSubview(segment.view);
    segments.insert(segments.begin() + index, std::move(segment));
    if (selected >= index) ++selected;
    shown = selected;
    style();
    invalidateIntrinsicContentSize();
}

// Removing the selected segment leaves none selected. One further along moves down with its
// segment: if 2 is selected, removing 0 makes it 1.
void UISegmentedControl::removeSegment(int index) {
    if (index < 0 || index >= numberOfSegments()) return;
    segments[std::size_t(index)].view->removeFromSuperview();
    segments.erase(segments.begin() + index);
    if (selected == index) {
        selected = noSegment;
    } else if (selected > index) {
        --selected;
    }
    shown = selected;
    style();
    invalidateIntrinsicContentSize();
}

void UISegmentedControl::removeAllSegments() {
    while (!segments.empty())
        removeSegment(numberOfSegments() - 1);
}

QString UISegmentedControl::titleForSegment(int index) const {
    return index >= 0 && index < numberOfSegments() ? segments[std::size_t(index)].title : QString();
}

// The name goes to the segment's view, which accessibilityChoices hands out, and so gives an image
// words of its own.
void UISegmentedControl::setNameForSegment(const QString& name, int index) {
    if (index >= 0 && index < numberOfSegments()) segments[std::size_t(index)].view->setAccessibilityLabel(name);
}

std::vector<Ref<UIView>> UISegmentedControl::accessibilityChoices() const {
    std::vector<Ref<UIView>> views;
    std::ranges::transform(segments, std::back_inserter(views), &Segment::view);
    return views;
}

// Choice

void UISegmentedControl::setSelectedSegmentIndex(int index) {
    // An index out of range means no selection. The thumb jumps there without animation.
    selected = index >= 0 && index < numberOfSegments() ? index : noSegment;
    show(selected, false);
}

// The thumb slides only from one segment to another. Coming from none it was hidden at some older
// place, so it is put straight where it belongs. The index is stored first because style reads it.
void UISegmentedControl::show(int index, bool animated) {
    if (shown == index) return;
    const bool isMove = animated && shown != noSegment && index != noSegment;
    shown = index;
    style();
    if (isMove) {
        animate(duration, [&] { thumb->setFrame(place(index)); });
    } else if (index != noSegment) {
        thumb->setFrame(place(index));
    }
}

// The thumb is moved even if the selection stays the same, as tracking may have left it elsewhere.
// The selection is stored before the action is sent, so that whoever receives it reads the new
// index.
void UISegmentedControl::choose(int index) {
    show(index, true);
    if (selected == index) return;
    selected = index;
    sendActions(UIControlEvents::valueChanged);
}

// In a control 300 wide with 3 segments, x = 150 gives 0.5 * 3 = 1.5, hence segment 1. The right
// edge would give 3 and is clamped to 2. Needs at least one segment, or the limits of the clamp
// would cross; beginTracking turns an empty control down.
int UISegmentedControl::segmentAt(const UITouch& touch) const {
    const double part = (touch.locationIn(this).x - bounds().minX()) / std::max(bounds().width(), 1.0);
    return std::clamp(int(std::floor(part * numberOfSegments())), 0, numberOfSegments() - 1);
}

bool UISegmentedControl::beginTracking(const UITouch& touch) {
    if (segments.empty()) return false;
    show(segmentAt(touch), true);
    return true;
}

// Outside the control the thumb returns to the selection, which shows what letting go there would
// do.
void UISegmentedControl::continueTracking(const UITouch& touch) {
    show(pointInside(touch.locationIn(this)) ? segmentAt(touch) : selected, true);
}

// Without a touch, or with one that ends outside, the selection stays and no action is sent.
void UISegmentedControl::endTracking(const UITouch* touch) {
    if (touch && pointInside(touch->locationIn(this))) {
        choose(segmentAt(*touch));
    } else {
        show(selected, true);
    }
}

// At either end the arrow key is still used up, but the clamped index equals the selection, so
// choose sends nothing.
bool UISegmentedControl::keyPressed(const UIKey& key) {
    const int step = key.code == UIKey::Code::left ? -1 : key.code == UIKey::Code::right ? 1 : 0;
    if (step == 0 || !isFirstResponder() || !isEnabled() || segments.empty()) return UIControl::keyPressed(key);
    choose(std::clamp(selected + step, 0, numberOfSegments() - 1));
    return true;
}

// Look

void UISegmentedControl::setSelectedSegmentTintColor(const UIColor& color) {
    if (thumb->backgroundColor() == color) return;
    thumb->setBackgroundColor(color);
    // The chosen title's colour depends on how bright the thumb is.
    style();
}

void UISegmentedControl::setTitleTextAttributes(const TextAttributes& attributes, unsigned state) {
    looks[state] = attributes;
    style();
    // Another font may change the widest title and with it the width of the whole row.
    invalidateIntrinsicContentSize();
}

// Looks are merged in order: the built-in font and colour, those set for normal, and for the
// chosen segment those set for selected. Images take only the tint. The cast holds because a
// segment made from a title has a label as its view.
void UISegmentedControl::style() {
    thumb->setHidden(shown == noSegment);
    const UIColor chosenColor = isBright(thumb->backgroundColor()) ? UIColor::black() : UIColor::named(u"label"_s);
    for (int i = 0; i < numberOfSegments(); ++i) {
        const Segment& segment = segments[std::size_t(i)];
        const bool isChosen = i == shown;
        const UIColor color = isChosen ? chosenColor : UIColor::named(u"systemGray"_s);
        if (segment.image) {
            segment.view->setTintColor(color);
            continue;
        }
        TextAttributes look{.font = UIFont::system(13, isChosen ? UIFont::Weight::semibold : UIFont::Weight::medium),
                            .foregroundColor = color};
        look = look.merging(looks[UIControlState::normal]);
        if (isChosen) look = look.merging(looks[UIControlState::selected]);
        static_cast<UILabel&>(*segment.view).setAttributedText(NSAttributedString(segment.title, look));
    }
    setNeedsLayout();
}

void UISegmentedControl::stateDidChange() {
    showDisabled(*layer(), !isEnabled());
}

// Every segment gets the room of the widest: three with a widest content of 50 need 2 * 2 + 3 *
// (50 + 24) = 226.
CGSize UISegmentedControl::intrinsicContentSize() const {
    double widest = 0;
    for (const Segment& segment : segments)
        widest = std::max(widest, segment.view->intrinsicContentSize().width);
    return {2 * inset + numberOfSegments() * (widest + 2 * padding), height};
}

// Edges are aligned to pixels rather than widths, so neighbours share an edge with neither gap nor
// overlap. A width of 104 with 3 segments gives edges at 2, 35.33, 68.67 and 102 before alignment.
CGRect UISegmentedControl::place(int index) const {
    const CGRect inside = bounds().insetBy(inset, inset);
    const double width = inside.width() / std::max(numberOfSegments(), 1);
    const auto edge = [&](int number) { return onPixel(inside.minX() + number * width); };
    return CGRect::fromEdges(edge(index), inside.minY(), edge(index + 1), inside.maxY());
}

// The thumb gets the same frame here as in show, so a layout doesn't shift it. Titles and images
// keep a further 2 points from its edges.
void UISegmentedControl::layoutSubviews() {
    for (int i = 0; i < numberOfSegments(); ++i)
        segments[std::size_t(i)].view->setFrame(place(i).insetBy(inset, inset));
    if (shown != noSegment) thumb->setFrame(place(shown));
}
