#include "PhotoEditorKit/RulerSlider.h"

#include "PhotoEditorKit/TickStripView.h"
#include "platform/foundation/CADisplayLink.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UITapGestureRecognizer.h"

namespace {

// A tenth is as wide as a mouse can move, and a tick stands for a whole one.
constexpr double pointsOfWhole = 2, pointsOfTenth = 1;
// How far the ruler can be drawn beyond its ends, and how hard that is.
constexpr double rubberPoints = 50, rubberStiffness = 0.55;
// What is left of the momentum after each picture.
constexpr double deceleration = 0.82;
constexpr double springPace = 14, settlingPace = 18, nearEnough = 0.05;

double overshoot(double points) {
    const double pull = points * rubberStiffness / rubberPoints;
    return rubberPoints * (1 - 1 / (pull + 1));
}

void feelNeutral(double intensity) {
    UIImpactFeedbackGenerator(UIImpactFeedbackGenerator::Style::rigid).impactOccurred(intensity);
}

} // namespace

RulerSlider::RulerSlider()
    : strip(make<TickStripView>()) {
    addSubview(strip);
    const auto pan = make<UIPanGestureRecognizer>(this, &RulerSlider::panned);
    pan->maximumNumberOfTouches = 1;
    pan->mouseThreshold = 2;
    addGestureRecognizer(pan);
    const auto doubleTap = make<UITapGestureRecognizer>(this, &RulerSlider::doubleTapped);
    doubleTap->numberOfTapsRequired = 2;
    addGestureRecognizer(doubleTap);
}

RulerSlider::~RulerSlider() {
    if (link) link->invalidate();
}

void RulerSlider::layoutSubviews() {
    strip->setFrame(bounds());
    showStrip();
}

void RulerSlider::configure(double low, double high, double zero, double value, Precision precision) {
    const bool isFine = precision == Precision::tenths;
    perValue = isFine ? 10 : 1;
    pointsPerUnit = strip->pointsPerUnit = isFine ? pointsOfTenth : pointsOfWhole;
    strip->unitsPerTick = isFine ? 10 : 5;
    low *= perValue;
    high *= perValue;
    lowest = strip->lowest = low;
    highest = strip->highest = high;
    neutral = strip->neutral = zero * perValue;
    strip->markers.clear();
    for (const double part : {0.0, 0.25, 0.5, 0.75, 1.0})
        strip->markers.push_back(low + part * (high - low));
    setValue(value, false);
}

void RulerSlider::setValue(double value, bool animated) {
    setSteps(value * perValue, animated);
}

void RulerSlider::setSteps(double steps, bool animated, bool notify) {
    published = held(std::round(steps));
    if (!animated) {
        raw = continuous = published;
        momentum = 0;
        strip->resetAnimation();
    }
    showStrip();
    if (animated) startMoving();
    if (notify) sendActions(UIControlEvents::valueChanged);
}

bool RulerSlider::endGesture() {
    isDragging = false;
    setSteps(published, false);
    if (!std::exchange(isInGesture, false)) return false;
    sendActions(UIControlEvents::editingDidEnd);
    return true;
}

void RulerSlider::showStrip() {
    strip->continuousValue = continuous;
    strip->snappedValue = published;
    strip->setNeedsDisplay();
}

void RulerSlider::setRaw(double value) {
    raw = value;
    continuous = value < lowest    ? lowest - overshoot((lowest - value) * pointsPerUnit) / pointsPerUnit
                 : value > highest ? highest + overshoot((value - highest) * pointsPerUnit) / pointsPerUnit
                                   : value;
}

void RulerSlider::snap() {
    const double next = held(std::round(continuous));
    if (next != published) {
        const double before = std::exchange(published, next);
        if (strip->tickOf(before) != strip->tickOf(next)) UISelectionFeedbackGenerator().selectionChanged();
        if ((before - neutral) * (next - neutral) < 0) feelNeutral(0.7);
        sendActions(UIControlEvents::valueChanged);
    }
    showStrip();
}

void RulerSlider::begin() {
    momentum = 0;
    if (!std::exchange(isInGesture, true)) sendActions(UIControlEvents::editingDidBegin);
}

void RulerSlider::panned(UIPanGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    if (recognizer.state() == State::began ? !scrubbingEnabled : !isDragging) return;
    const double translation = recognizer.translationIn(this).x;
    switch (recognizer.state()) {
    case State::began:
        begin();
        isDragging = true;
        beforeDrag = published;
        raw = continuous;
        // The way that told the drag from a tap doesn't count.
        lastTranslation = translation;
        startMoving();
        break;
    case State::changed:
        setRaw(raw - (translation - std::exchange(lastTranslation, translation)) / pointsPerUnit);
        snap();
        break;
    case State::cancelled:
        isDragging = false;
        setSteps(beforeDrag, true, true);
        break;
    default:
        isDragging = false;
        momentum = -recognizer.velocityIn(this).x / pointsPerUnit;
        startMoving();
    }
}

void RulerSlider::doubleTapped() {
    if (!scrubbingEnabled || published == neutral) return;
    begin();
    setSteps(neutral, true, true);
    feelNeutral(1);
}

void RulerSlider::jumpTo(double value) {
    if (!scrubbingEnabled || held(value) == published) return;
    begin();
    setSteps(value, true, true);
}

// A wheel that is turned up gives more.
void RulerSlider::goOn(int units) {
    jumpTo(published - units);
}

bool RulerSlider::keyPressed(const UIKey& key) {
    using Code = UIKey::Code;
    if (!isFirstResponder() || !isEnabled()) return UIControl::keyPressed(key);
    const double step = key.shift ? 10 : 1;
    switch (key.code) {
    case Code::left:
    case Code::down:
        jumpTo(published - step);
        return true;
    case Code::right:
    case Code::up:
        jumpTo(published + step);
        return true;
    case Code::home:
        jumpTo(lowest);
        return true;
    case Code::end:
        jumpTo(highest);
        return true;
    default:
        return UIControl::keyPressed(key);
    }
}

void RulerSlider::startMoving() {
    if (link) return;
    link = make<CADisplayLink>([weak = Weak<RulerSlider>(this)](const CADisplayLink& link) {
        if (const auto self = weak.lock()) self->step(link.duration());
    });
}

void RulerSlider::step(double seconds) {
    const Ref<RulerSlider> alive(this);
    if (!isDragging) glide(seconds);
    const bool isStripMoving = strip->advanceAnimation(seconds);
    if (isDragging || isInGesture || momentum != 0 || raw != published || isStripMoving) return;
    link->invalidate();
    link = nullptr;
}

void RulerSlider::glide(double seconds) {
    const double end = held(raw);
    if (momentum != 0) {
        setRaw(raw + seconds * momentum);
        momentum *= deceleration;
        if (raw <= lowest || raw >= highest || std::abs(momentum) < 1) momentum = 0;
        snap();
    } else if (std::abs(raw - end) > 0.001) {
        const double next = raw + std::min(seconds * springPace, 1.0) * (end - raw);
        setRaw(std::abs(next - end) < nearEnough ? end : next);
        snap();
    } else if (raw != published) {
        const double way = published - raw;
        setRaw(std::abs(way) > nearEnough ? raw + std::min(seconds * settlingPace, 1.0) * way : published);
        showStrip();
    } else if (std::exchange(isInGesture, false)) {
        sendActions(UIControlEvents::editingDidEnd);
    }
}
