#include "PellamComponents/BigSlider.h"

#include "OrvaneKit/Haptics.h"
#include "PellamComponents/NonKeyboardHostingController.h"
#include "PellamComponents/NumberInputAlert.h"
#include "PellamComponents/SliderTitleView.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/ControlLook.h"
#include "platform/ui/FocusRing.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double titleHeight = 21, titleGap = 8;
constexpr double trackHeight = 20, draggedTrackHeight = 54;
constexpr double smallThumb = 28, largeThumb = 46, ringWidth = 5;
constexpr double imageWidth = 46, dotSize = 4;

// Layers round no more than half their height, so with the radius of the large form the ends stay round while it grows.
Ref<UIView> roundView(double largestHeight) {
    const auto view = make<UIView>();
    view->layer()->setCornerRadius(largestHeight / 2);
    return view;
}

Ref<UIImageView> imageView() {
    const auto view = make<UIImageView>();
    view->setContentMode(UIViewContentMode::center);
    view->setHidden(true);
    return view;
}

UIColor accent() {
    return UIColor::named(u"premium_subtitles"_s);
}

} // namespace

BigSlider::BigSlider(const CGRect& frame)
    : SliderComponent(frame)
    , titleModel(make<SliderTitleModel>())
    , number(make<UILabel>())
    , room(make<UIView>())
    , track(roundView(draggedTrackHeight))
    , fill(make<UIView>())
    , thumb(roundView(largeThumb))
    , leftView(imageView())
    , rightView(imageView()) {
    number->setFont(UIFont::system(13, UIFont::Weight::bold));
    number->setTextColor(UIColor::white());
    number->setHidden(true);
    track->setBackgroundColor({0.453, 0.453, 0.5, 0.24});
    track->setClipsToBounds(true);
    fill->setBackgroundColor(accent());
    CALayer& ring = *thumb->layer();
    ring.setBorderWidth(ringWidth);
    ring.setBorderColor(UIColor::white());
    ring.setShadowOpacity(0.35);
    ring.setShadowOffset({0, 1});
    ring.setShadowRadius(3);
    addSubview(number);
    addSubview(room);
    for (const Ref<UIView>& view : std::vector<Ref<UIView>>{leftView, rightView, track, thumb})
        room->addSubview(view);
    track->addSubview(fill);
}

BigSlider::~BigSlider() = default;

void BigSlider::didInit() {
    SliderComponent::didInit();
    titleHost = make<NonKeyboardHostingController>(
        SliderTitleView{titleModel, weakly(this, [](BigSlider& self) { self.showValueInput(); })});
    titleHost->view()->setBackgroundColor(UIColor::clear());
    addSubview(titleHost->view());
    title.didSet([this] {
        updateUI(false);
        setNeedsLayout();
    });
    isIgnored.didSet([this] { updateUI(false); });
    minValue.didSet([this] { updateAdditionalViews(); });
    maxValue.didSet([this] { updateAdditionalViews(); });
    additionalPoints.didSet([this] { updateAdditionalViews(); });
    leftImage.didSet([this] { showImages(); });
    rightImage.didSet([this] { showImages(); });
    showImages();
    updateUI(false);
    room->addGestureRecognizer(make<UITapGestureRecognizer>(this, &BigSlider::touched));
    room->addGestureRecognizer(make<UIPanGestureRecognizer>(this, &BigSlider::touched));
}

// Look

CGSize BigSlider::intrinsicContentSize() const {
    return {noIntrinsicMetric, titleHeight + titleGap + draggedTrackHeight};
}

void BigSlider::layoutSubviews() {
    const double width = bounds().width();
    titleHost->view()->setFrame({0, 0, width, titleHost->sizeThatFits(width).height});
    layOutTrack();
}

void BigSlider::updateUI(bool animated) {
    const auto& written = valueDescription.get();
    const QString text = written ? written(value) : QString();
    titleModel->title = title.get();
    titleModel->numberText = text;
    titleModel->isActive = !isIgnored;
    titleHost->view()->setHidden(isDragged);
    number->setText(text);
    for (const Ref<UIView>& view : std::vector<Ref<UIView>>{number, leftView, rightView})
        view->setHidden(!isDragged);
    for (const Dot& dot : dots)
        dot.view->setHidden(!isDragged);
    // It comes up where the thumb is going to be.
    const CGSize size = number->intrinsicContentSize();
    number->setFrame({{placeOf(currentPercent) - size.width / 2, 0}, size});
    animate(animated ? animationDuration : 0, [this] { layOutTrack(); });
}

double BigSlider::thumbWidth() const {
    return isDragged ? largeThumb : smallThumb;
}

double BigSlider::placeOf(double percent) const {
    const double way = std::max(bounds().width() - thumbWidth(), 0.0);
    return thumbWidth() / 2 + way * std::clamp(percent, 0.0, 1.0);
}

void BigSlider::layOutTrack() {
    const double width = bounds().width(), height = isDragged ? draggedTrackHeight : trackHeight;
    room->setFrame({0, titleHost->view()->frame().maxY() + titleGap, width, draggedTrackHeight});
    leftView->setFrame({0, 0, imageWidth, draggedTrackHeight});
    rightView->setFrame({width - imageWidth, 0, imageWidth, draggedTrackHeight});
    track->setFrame({0, (draggedTrackHeight - height) / 2, width, height});
    const double percent = currentPercent, middle = placeOf(percent);
    fill->setFrame({0, 0, percent <= 0 ? 0 : percent >= 1 ? width : middle, height});
    thumb->setBounds({0, 0, thumbWidth(), thumbWidth()});
    thumb->setCenter({middle, draggedTrackHeight / 2});
    for (const Dot& dot : dots)
        dot.view->setCenter({placeOf(dot.percent), height / 2});
}

void BigSlider::updateAdditionalViews() {
    for (const Dot& dot : std::exchange(dots, {}))
        dot.view->removeFromSuperview();
    const double lowest = minValue, highest = maxValue;
    if (lowest == highest) return;
    for (const double point : additionalPoints.get()) {
        if (point < lowest || point > highest) continue;
        const auto view = make<UIView>(CGRect(0, 0, dotSize, dotSize));
        view->setBackgroundColor(accent().withAlphaComponent(0.9));
        view->layer()->setCornerRadius(dotSize / 2);
        view->setHidden(!isDragged);
        track->addSubview(view);
        dots.push_back({(point - lowest) / (highest - lowest), view});
    }
    layOutTrack();
}

void BigSlider::showImages() {
    const Ref<UIImage> left = leftImage, right = rightImage;
    leftView->setImage(left ? left : UIImage::named(u"leftSliderIcon"_s));
    rightView->setImage(right ? right : UIImage::named(u"rightSliderIcon"_s));
}

void BigSlider::stateDidChange() {
    showDisabled(*layer(), !isEnabled());
    setUserInteractionEnabled(isEnabled());
    thumb->setHidden(!isEnabled());
}

std::unique_ptr<FocusRing> BigSlider::makeFocusRing() const {
    return std::make_unique<FocusRing>(*thumb, thumb->layer()->cornerRadius());
}

// Touches

void BigSlider::touched(UIGestureRecognizer& gesture) {
    using State = UIGestureRecognizer::State;
    const State state = gesture.state();
    const double before = value;
    follow(gesture, bounds().width() > thumbWidth() ? valueAt(gesture.locationIn(this).x) : before);
    if (state == State::began) return setDragged(true);
    if (state == State::changed) {
        if (value != before && isSnapPoint(value)) Vibrate(VibroStyle::minimal);
        return;
    }
    setDragged(false);
    if (state == State::ended) Vibrate(VibroStyle::minimal);
    sendActions(UIControlEvents::editingDidEnd);
}

void BigSlider::setDragged(bool next) {
    isDragged = next;
    updateUI(true);
}

double BigSlider::valueAt(double x) const {
    const double lowest = minValue, highest = maxValue, thumb = thumbWidth();
    const double part = std::clamp((x - thumb / 2) / (bounds().width() - thumb), 0.0, 1.0);
    const double exact = lowest + part * (highest - lowest);
    const double reach = (std::abs(lowest) + std::abs(highest)) / 200;
    std::vector<double> points = additionalPoints;
    points.insert(points.end(), {lowest, highest});
    const auto near =
        std::find_if(points.begin(), points.end(), [&](double point) { return std::abs(point - exact) < reach; });
    return near == points.end() ? exact : *near;
}

bool BigSlider::isSnapPoint(double value) const {
    const auto& points = additionalPoints.get();
    return value == minValue || value == maxValue || std::find(points.begin(), points.end(), value) != points.end();
}

void BigSlider::showValueInput() {
    const auto number = [&](double each) { return scale ? scale->number(each) : each; };
    std::vector<double> quickNumbers = quickValues;
    std::ranges::transform(quickNumbers, quickNumbers.begin(), number);
    present(NumberInputAlert{.title = localized(title),
                             .quickValues = quickNumbers,
                             .minValue = number(minValue),
                             .maxValue = number(maxValue),
                             .valueMultiplier = valueMultiplier,
                             .initialValue = number(value),
                             .onConfirm = weakly(this, [](BigSlider& self, double typed) {
                                 self.value = self.scale ? self.scale->value(typed) : typed;
                                 // Some screens wait for the end before they take the value over.
                                 self.sendActions(UIControlEvents::valueChanged);
                                 self.sendActions(UIControlEvents::editingDidEnd);
                             })});
}
