#include "platform/screens/PlayerControls.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UISlider.h"
#include "platform/ui/UIVisualEffectView.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double margin = 4, buttonSize = 44, gap = 8, timeWidth = 44;

QString timeText(double seconds) {
    const int whole = std::isfinite(seconds) ? int(std::max(seconds, 0.0)) : 0;
    return QString("%1:%2").arg(whole / 60).arg(whole % 60, 2, 10, QChar('0'));
}

Ref<UIImage> symbol(const char* name) {
    return UIImage::system(QLatin1String(name));
}

} // namespace

PlayerControls::PlayerControls()
    : playButton(make<UIButton>(UIButtonConfiguration::barIcon()))
    , muteButton(make<UIButton>(UIButtonConfiguration::barIcon()))
    , slider(make<UISlider>())
    , timeLabel(make<UILabel>()) {
    const auto glass = make<UIVisualEffectView>(UIBlurEffect{UIBlurEffect::Style::systemChromeMaterialDark});
    glass->pinToEdges();
    addSubview(glass);
    layer()->setCornerRadius(18);
    layer()->setMasksToBounds(true);
    timeLabel->setFont(UIFont::system(13));
    timeLabel->setTextAlignment(NSTextAlignment::center);
    for (const Ref<UIView>& part : std::initializer_list<Ref<UIView>>{playButton, slider, timeLabel, muteButton})
        addSubview(part);

    playButton->on(UIControlEvents::touchUpInside, weakly(this, [](PlayerControls& self) { self.playOrPause(); }));
    muteButton->on(UIControlEvents::touchUpInside, weakly(this, [](PlayerControls& self) {
                       self.player->setMuted(!self.player->isMuted());
                       self.update();
                   }));
    slider->setMinimumTrackTintColor(UIColor::named("systemYellow"));
    slider->setAccessibilityLabel(localized("Time"));
    slider->addTarget(this, &PlayerControls::scrub, UIControlEvents::valueChanged);
    slider->addTarget(this, &PlayerControls::endScrubbing,
                      UIControlEvents::touchUpInside | UIControlEvents::touchUpOutside | UIControlEvents::touchCancel);
}

void PlayerControls::setPlayer(const Ref<AVPlayer>& next) {
    player = next;
    changes.clear();
    if (!player) return;
    const auto changed = weakly(this, [](PlayerControls& self) { self.update(); });
    changes.add(player->addPeriodicTimeObserver({1, 30}, [changed = changed](CMTime) mutable { changed(); }));
    changes.add(player->timeControlStatus().onChange(changed));
    changes.add(player->status().onChange(changed));
    update();
}

void PlayerControls::layoutSubviews() {
    const double width = bounds().width(), top = (bounds().height() - buttonSize) / 2;
    playButton->setFrame({margin, top, buttonSize, buttonSize});
    muteButton->setFrame({width - margin - buttonSize, top, buttonSize, buttonSize});
    timeLabel->setFrame({muteButton->frame().minX() - timeWidth, top, timeWidth, buttonSize});
    const double left = playButton->frame().maxX() + gap;
    slider->setFrame({left, top, timeLabel->frame().minX() - gap - left, buttonSize});
}

void PlayerControls::update() {
    const bool isPlaying = player->rate() > 0;
    playButton->setImage(symbol(isPlaying ? "pause" : "play"));
    playButton->setAccessibilityLabel(localized(isPlaying ? "pause" : "play"));
    muteButton->setImage(symbol(player->isMuted() ? "speaker.slash" : "speaker.wave.2"));
    muteButton->setAccessibilityLabel(localized("Sound"));
    if (player->status() != AVPlayerStatus::readyToPlay) return;
    const double duration = player->currentItem()->duration().seconds();
    if (!scrubbing && duration > 0) slider->setValue(player->currentTime().seconds() / duration);
    timeLabel->setText(timeText(slider->value() * duration));
}

void PlayerControls::playOrPause() {
    if (!player || !player->currentItem()) return;
    if (player->rate() > 0) return player->pause();
    if (player->status() == AVPlayerStatus::readyToPlay && player->currentTime() >= player->currentItem()->duration())
        player->seek(CMTime::zero);
    player->play();
}

void PlayerControls::skip(double seconds) {
    if (player) player->seek(player->currentTime() + CMTime::fromSeconds(seconds, 1000));
}

void PlayerControls::scrub() {
    if (!player || player->status() != AVPlayerStatus::readyToPlay) return;
    if (!scrubbing) {
        scrubbing = true;
        wasPlaying = player->rate() > 0;
        player->pause();
    }
    update();
    seekToThumb();
}

void PlayerControls::seekToThumb() {
    if (isSeeking) return;
    isSeeking = true;
    const double target = slider->value();
    player->seek(player->currentItem()->duration() * target, weakly(this, [target](PlayerControls& self, bool) {
                     self.isSeeking = false;
                     if (self.slider->value() != target && self.scrubbing) self.seekToThumb();
                 }));
}

void PlayerControls::endScrubbing() {
    if (!std::exchange(scrubbing, false)) return;
    player->seek(player->currentItem()->duration() * slider->value());
    if (wasPlaying) player->play();
}
