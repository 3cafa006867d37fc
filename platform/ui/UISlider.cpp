#include "platform/ui/UISlider.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/ControlLook.h"
#include "platform/ui/FocusRing.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIKey.h"

#include <algorithm>

namespace {

constexpr double trackHeight = 6, thumbSize = 24, ringWidth = 3, gapToEnds = 10;
constexpr double keySteps = 20;
constexpr double duration = 0.25;

Ref<UIView> part(const UIColor& color, double height) {
    const auto view = make<UIView>(CGRect(0, 0, height, height));
    view->setBackgroundColor(color);
    view->layer()->setCornerRadius(height / 2);
    view->setUserInteractionEnabled(false);
    return view;
}

} // namespace

UISlider::UISlider(const CGRect& frame)
    : UIControl(frame)
    , highTrack(part(UIColor::gray(0x61 / 255.0), trackHeight))
    , lowTrack(part(UIColor::gray(0x61 / 255.0), trackHeight))
    , thumb(part(UIColor::gray(0x61 / 255.0), thumbSize)) {
    thumb->layer()->setBorderWidth(ringWidth);
    thumb->layer()->setBorderColor(UIColor::white());
    for (const auto& view : {highTrack, lowTrack, thumb})
        addSubview(view);
}

void UISlider::setValue(double value, bool animated) {
    value = std::clamp(value, lowest, std::max(lowest, highest));
    if (current == value) return;
    current = value;
    if (animated) {
        animate(duration, [&] { place(); });
    } else {
        place();
    }
}

void UISlider::setMinimumValue(double value) {
    if (lowest == value) return;
    lowest = value;
    setValue(current);
    place();
}

void UISlider::setMaximumValue(double value) {
    if (highest == value) return;
    highest = value;
    setValue(current);
    place();
}

// Pictures

void UISlider::setEnd(Ref<UIImageView>& end, const Ref<UIImage>& image) {
    if (end) std::exchange(end, nullptr)->removeFromSuperview();
    if (image) addSubview(end = make<UIImageView>(image));
    setNeedsLayout();
}

void UISlider::setThumbImage(const Ref<UIImage>& image, unsigned state) {
    setSkin(thumbSkin, *thumb, image, state);
}

void UISlider::setMinimumTrackImage(const Ref<UIImage>& image, unsigned state) {
    setSkin(lowSkin, *lowTrack, image, state);
}

void UISlider::setMaximumTrackImage(const Ref<UIImage>& image, unsigned state) {
    setSkin(highSkin, *highTrack, image, state);
}

void UISlider::setSkin(Skin& skin, UIView& plain, const Ref<UIImage>& image, unsigned state) {
    if (image) {
        skin.images[state] = image;
    } else {
        skin.images.erase(state);
    }
    if (!skin.view) insertSubviewAbove(skin.view = make<UIImageView>(), plain);
    show(skin, plain);
    setNeedsLayout();
}

void UISlider::show(Skin& skin, UIView& plain) {
    if (!skin.view) return;
    const auto found =
        skin.images.contains(state()) ? skin.images.find(state()) : skin.images.find(UIControlState::normal);
    const bool hasImage = found != skin.images.end();
    skin.view->setImage(hasImage ? found->second : nullptr);
    skin.view->setHidden(!hasImage);
    plain.setHidden(hasImage);
}

// Places

double UISlider::thumbWidth() const {
    return thumb->isHidden() ? thumbSkin.view->intrinsicContentSize().width : thumbSize;
}

CGRect UISlider::track() const {
    const CGRect& own = bounds();
    const double left = lowEnd ? lowEnd->bounds().width() + gapToEnds : 0,
                 right = highEnd ? highEnd->bounds().width() + gapToEnds : 0;
    return {own.minX() + left, own.minY(), std::max(own.width() - left - right, 0.0), own.height()};
}

CGSize UISlider::intrinsicContentSize() const {
    return {noIntrinsicMetric,
            thumb->isHidden() ? std::max(thumbSkin.view->intrinsicContentSize().height, thumbSize) : thumbSize};
}

void UISlider::layoutSubviews() {
    place();
}

void UISlider::place() {
    const CGRect own = track();
    const double part = highest > lowest ? (current - lowest) / (highest - lowest) : 0;
    const double width = thumbWidth();
    const CGPoint middle{own.minX() + width / 2 + std::max(own.width() - width, 0.0) * part, own.midY()};
    const double top = own.midY() - trackHeight / 2;
    highTrack->setFrame({own.minX(), top, own.width(), trackHeight});
    lowTrack->setFrame({own.minX(), top, middle.x - own.minX(), trackHeight});
    thumb->setCenter(middle);
    const auto putTrack = [&](const Skin& skin, double from, double to) {
        if (!skin.view) return;
        const double height = skin.view->intrinsicContentSize().height;
        skin.view->setFrame({from, own.midY() - height / 2, std::max(to - from, 0.0), height});
    };
    putTrack(lowSkin, own.minX(), middle.x);
    putTrack(highSkin, lowSkin.view ? middle.x : own.minX(), own.maxX());
    if (thumbSkin.view) {
        thumbSkin.view->setBounds({{}, thumbSkin.view->intrinsicContentSize()});
        thumbSkin.view->setCenter(middle);
    }
    if (lowEnd) lowEnd->setCenter({bounds().minX() + lowEnd->bounds().width() / 2, own.midY()});
    if (highEnd) highEnd->setCenter({bounds().maxX() - highEnd->bounds().width() / 2, own.midY()});
}

void UISlider::stateDidChange() {
    showDisabled(*layer(), !isEnabled());
    show(thumbSkin, *thumb);
    show(lowSkin, *lowTrack);
    show(highSkin, *highTrack);
}

std::unique_ptr<FocusRing> UISlider::makeFocusRing() const {
    return std::make_unique<FocusRing>(*thumb, thumbSize / 2);
}

bool UISlider::beginTracking(const UITouch& touch) {
    former = current;
    const double way = thumb->center().x - touch.locationIn(this).x;
    // Beside the thumb the finger calls it.
    const bool isOnThumb = std::abs(way) <= thumbWidth() / 2;
    grip = isOnThumb ? way : 0;
    if (isOnThumb) return true;
    // Whoever hears of the value can tell that it is not the last one.
    setHighlighted(true);
    continueTracking(touch);
    return true;
}

void UISlider::continueTracking(const UITouch& touch) {
    const CGRect way = track();
    const double room = way.width() - thumbWidth();
    if (room <= 0) return;
    const double part = (touch.locationIn(this).x + grip - way.minX() - thumbWidth() / 2) / room;
    const double value = lowest + (highest - lowest) * part;
    if (isContinuous) {
        change(value);
    } else {
        setValue(value);
    }
}

void UISlider::endTracking(const UITouch* touch) {
    if (!touch) return isContinuous ? change(former) : setValue(former);
    if (!isContinuous && current != former) sendActions(UIControlEvents::valueChanged);
}

void UISlider::change(double value) {
    const double before = current;
    setValue(value);
    if (current != before) sendActions(UIControlEvents::valueChanged);
}

bool UISlider::keyPressed(const UIKey& key) {
    using Code = UIKey::Code;
    if (!isFirstResponder() || !isEnabled()) return UIControl::keyPressed(key);
    const double step = (highest - lowest) / keySteps;
    switch (key.code) {
    case Code::left:
    case Code::down:
        change(current - step);
        break;
    case Code::right:
    case Code::up:
        change(current + step);
        break;
    case Code::home:
        change(lowest);
        break;
    case Code::end:
        change(highest);
        break;
    default:
        return UIControl::keyPressed(key);
    }
    sendActions(UIControlEvents::touchUpInside);
    return true;
}
