/*
 * Draws the caret as a thin layer and blinks it by a chain of scheduled beats. Each new row of
 * beats gets a number, and a beat with an older number ends its chain, so hiding or restarting
 * needs no timer to be cancelled.
 */
#include "platform/ui/TextCaret.h"

#include "platform/foundation/Clock.h"
#include "platform/ui/UIApplication.h"

namespace {

constexpr double beatLength = 0.5;
constexpr int beatsBeforeRest = 20;

} // namespace

TextCaret::TextCaret() {
    line->setHidden(true);
    line->setCornerRadius(width / 2);
    auto& center = NotificationCenter::default_();
    center.addObserver(this, &TextCaret::activityChanged, UIApplication::didBecomeActiveNotification);
    center.addObserver(this, &TextCaret::activityChanged, UIApplication::willResignActiveNotification);
}

void TextCaret::show(const CGRect& place, const UIColor& color) {
    line->setBackgroundColor(color);
    // Repeated layout at the same place must not start the blinking anew.
    if (!line->isHidden() && line->frame() == place) return;
    line->setFrame(place);
    line->setHidden(false);
    begin();
}

void TextCaret::hide() {
    line->setHidden(true);
    ++latestRow;
}

void TextCaret::begin() {
    line->setOpacity(1);
    ++latestRow;
    if (UIApplication::shared().applicationState() == UIApplication::State::active) beat(0, latestRow);
}

void TextCaret::beat(int count, unsigned row) {
    if (row != latestRow) return;
    line->setOpacity(count % 2 == 0 ? 1 : 0);
    // Beat 20 comes after ten seconds. As the number is even, the caret has just been made visible
    // and rests that way; an odd one would leave it hidden.
    if (count == beatsBeforeRest) return;
    Clock::current().schedule(Clock::current().mediaTime() + beatLength,
                              weakly(this, [=](TextCaret& self) { self.beat(count + 1, row); }));
}

void TextCaret::activityChanged(const Notification&) {
    if (!line->isHidden()) begin();
}
