#include "platform/ui/UIStackView.h"

#include "platform/ui/PinLayout.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScreen.h"

#include <algorithm>
#include <cmath>

namespace {

// Of a column that is as wide as it likes.
constexpr double unlimited = std::numeric_limits<double>::max();

// An unknown measure takes no room of its own.
double known(double measure) {
    return std::max(measure, 0.0);
}

} // namespace

UIStackView::UIStackView(const std::vector<Ref<UIView>>& arrangedSubviews) {
    setInsetsLayoutMarginsFromSafeArea(false);
    setLayoutMargins({});
    for (const auto& view : arrangedSubviews)
        addArrangedSubview(view);
}

void UIStackView::insertArrangedSubview(const Ref<UIView>& view, std::size_t index) {
    const Ref<UIView> added = view;
    const auto known = std::find(arranged.begin(), arranged.end(), added);
    if (known != arranged.end()) arranged.erase(known);
    arranged.insert(arranged.begin() + std::ptrdiff_t(std::min(index, arranged.size())), added);
    if (added->superview() != this) addSubview(added);
    setNeedsLayout();
    invalidateIntrinsicContentSize();
}

void UIStackView::removeArrangedSubview(const Ref<UIView>& view) {
    if (std::erase(arranged, view) == 0) return;
    setNeedsLayout();
    invalidateIntrinsicContentSize();
}

bool UIStackView::arranges(const UIView& subview) const {
    return std::any_of(arranged.begin(), arranged.end(), [&](const auto& each) { return each.get() == &subview; });
}

void UIStackView::setCustomSpacing(double spacing, const UIView& after) {
    customGaps[&after] = spacing;
    setNeedsLayout();
    invalidateIntrinsicContentSize();
}

void UIStackView::layoutMarginsDidChange() {
    if (usesMargins) set(room, layoutMargins());
}

void UIStackView::setLayoutMarginsRelativeArrangement(bool isRelative) {
    usesMargins = isRelative;
    set(room, isRelative ? layoutMargins() : UIEdgeInsets());
}

double UIStackView::gapAfter(const std::vector<Place>& places, std::size_t index) const {
    const UIView& view = *places[index].view;
    const auto custom = customGaps.find(&view);
    double wanted = custom == customGaps.end() ? gap : custom->second;
    if (!fromBaseline || direction == Axis::horizontal || index + 1 >= places.size()) return wanted;
    if (const auto* label = dynamic_cast<const UILabel*>(&view)) wanted -= label->font().descent();
    if (const auto* label = dynamic_cast<const UILabel*>(places[index + 1].view.get()))
        wanted -= label->font().ascent();
    return wanted;
}

double UIStackView::gaps(const std::vector<Place>& places) const {
    double sum = 0;
    for (std::size_t i = 0; i + 1 < places.size(); ++i)
        sum += gapAfter(places, i);
    return sum;
}

std::vector<UIStackView::Place> UIStackView::wanted(double width) const {
    std::vector<Place> places;
    for (const auto& view : arranged) {
        if (view->isHidden()) continue;
        CGSize size = wantedSize(*view);
        if (direction == Axis::horizontal) {
            places.push_back({view, size.width, size.height});
        } else {
            if (width != unlimited && (across == Alignment::fill || size.width > width))
                size = wantedSize(*view, width);
            places.push_back({view, size.height, size.width});
        }
    }
    return places;
}

void UIStackView::fill(std::vector<Place>& places, double length) const {
    double left = length - gaps(places);
    if (distribution == Distribution::fillEqually) {
        for (Place& place : places)
            place.length = known(left / double(places.size()));
        return;
    }
    std::vector<Place*> flexible;
    for (Place& place : places) {
        if (place.length < 0) flexible.push_back(&place);
        place.length = known(place.length);
        left -= place.length;
    }
    const auto chosen = std::find_if(places.begin(), places.end(),
                                     [view = stretched.lock()](const Place& place) { return place.view == view; });
    if (chosen != places.end()) flexible = {&*chosen};
    if (flexible.empty()) flexible = {&places.back()};
    if (left >= 0) {
        for (Place* place : flexible)
            place->length += left / double(flexible.size());
        return;
    }
    // When these have nothing more to give, the last ones do.
    for (auto place = places.rbegin(); place != places.rend(); ++place)
        flexible.push_back(&*place);
    for (Place* place : flexible) {
        const double given = std::min(place->length, -left);
        place->length -= given;
        left += given;
    }
}

CGSize UIStackView::sizeOf(const std::vector<Place>& places) const {
    double length = gaps(places), longest = 0, breadth = 0;
    for (const Place& place : places) {
        length += known(place.length);
        longest = std::max(longest, place.length);
        breadth = std::max(breadth, place.breadth);
    }
    if (distribution == Distribution::fillEqually) length = gaps(places) + longest * double(places.size());
    const CGSize size = direction == Axis::horizontal ? CGSize{length, breadth} : CGSize{breadth, length};
    return {room.left + size.width + room.right, room.top + size.height + room.bottom};
}

CGSize UIStackView::intrinsicContentSize() const {
    return sizeOf(wanted(unlimited));
}

double UIStackView::intrinsicHeight(double width) const {
    const double within = known(width - room.left - room.right);
    std::vector<Place> places = wanted(within);
    if (direction == Axis::horizontal && !places.empty()) {
        fill(places, within);
        for (Place& place : places)
            place.breadth = wantedSize(*place.view, place.length).height;
    }
    return sizeOf(places).height;
}

void UIStackView::layoutSubviews() {
    const bool isRow = direction == Axis::horizontal;
    const CGRect inside(bounds().minX() + room.left, bounds().minY() + room.top,
                        known(bounds().width() - room.left - room.right),
                        known(bounds().height() - room.top - room.bottom));
    std::vector<Place> places = wanted(inside.width());
    if (places.empty()) return;
    fill(places, isRow ? inside.width() : inside.height());
    const double breadth = isRow ? inside.height() : inside.width();
    const double side = isRow ? inside.minY() : inside.minX();
    double start = isRow ? inside.minX() : inside.minY();
    for (std::size_t i = 0; i < places.size(); ++i) {
        const auto& [view, length, own] = places[i];
        const double taken = across == Alignment::fill || own < 0 ? breadth : std::min(own, breadth);
        const double free = across == Alignment::center     ? (breadth - taken) / 2
                            : across == Alignment::trailing ? breadth - taken
                                                            : 0;
        const double from = onPixel(start), to = onPixel(start + length);
        view->setFrame(isRow ? CGRect(from, side + onPixel(free), to - from, taken)
                             : CGRect(side + onPixel(free), from, taken, to - from));
        start += length + gapAfter(places, i);
    }
}
