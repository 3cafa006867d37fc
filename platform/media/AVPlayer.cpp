/*
 * Plays an item by running a clock and showing the picture that is due at each beat of the
 * display. An item is first opened in the background and then settles, which means that the
 * picture for the current time has arrived; only then does the clock start, if playing is wanted.
 * Seeking stops the clock and settles again. While the clock runs, `time` is where it started and
 * currentTime adds what has passed; stopClock writes the sum back. Changes of time go out through
 * `moments`, where turning points such as starts, pauses and seeks are marked.
 */
#include "platform/media/AVPlayer.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/MainLoop.h"
#include "platform/foundation/NotificationCenter.h"
#include "platform/media/AVError.h"
#include "platform/media/PlayerPictures.h"
#include "platform/media/PlayerSound.h"

#include <cmath>

namespace {

// In pixels, as large as a screen shows a film. A player whose layer grows must not make a new size for every pixel.
constexpr double largeSide = 1920, smallSide = 480;

} // namespace

AVPlayer::AVPlayer(const Ref<AVPlayerItem>& item)
    : beat(make<CADisplayLink>(weakly(this, [](AVPlayer& self, const auto&) { self.tick(); }))) {
    // The display link runs only while the clock does; startClock and stopClock switch it.
    beat->setPaused(true);
    if (item) replaceCurrentItem(item);
}

AVPlayer::~AVPlayer() {
    beat->invalidate();
    if (sound) sound->end();
    // A seek that is still open hears that it did not finish.
    answerSeek(false);
}

void AVPlayer::replaceCurrentItem(const Ref<AVPlayerItem>& next) {
    answerSeek(false);
    // Must come before the item changes, because currentTime limits the time by the item's
    // duration. The rate stays, so a player that was playing goes on with the next item once it
    // has settled.
    stopClock();
    isSettled = false;
    error_ = std::nullopt;
    time = CMTime::zero;
    compositionChanges = {};
    item = next;
    status_ = AVPlayerStatus::unknown;
    if (!next) {
        pictures = nullptr;
        picture_ = nullptr;
        return;
    }
    compositionChanges = next->videoComposition.onChange(weakly(this, [](AVPlayer& self) { self.recompose(); }));

    // Neither a slow disk nor the search for a sound device may hold up the main thread.
    const auto isOpen = [weak = Weak<AVPlayer>(this), next] {
        SoundOutput::current();
        MainLoop::post([weak, next] {
            const Ref<AVPlayer> self = weak.lock();
            // The item may have been replaced in the meantime. If it was replaced and then set
            // again, two answers arrive for it, and the status lets only the first one through.
            if (self && self->item == next && self->status_ == AVPlayerStatus::unknown) self->itemIsOpen();
        });
    };
    if (auto* const file = dynamic_cast<AVURLAsset*>(next->asset().get())) {
        file->loadValuesAsynchronously(isOpen);
    } else {
        DispatchQueue::global(QualityOfService::userInitiated).async(isOpen);
    }
}

void AVPlayer::itemIsOpen() {
    const AVAsset& asset = *item->asset();
    // An asset without tracks counts as failed, with the error from loading the file if there is
    // one.
    if (asset.tracks().empty()) {
        const auto* const file = dynamic_cast<const AVURLAsset*>(&asset);
        const std::optional<Error> reason = file ? file->loadingError() : std::nullopt;
        return fail(reason.value_or(AVError::make(AVError::fileFormatNotRecognized)));
    }
    // A film that changes all the time, as while somebody trims it, is to be seen all the time: what was asked for
    // before still comes, and files stay open.
    const double side = longestSide > 0 ? longestSide : largeSide;
    if (asset.tracks(AVMediaType::video).empty()) {
        pictures = nullptr;
    } else if (pictures) {
        pictures->setFilm(asset, item->videoComposition, side);
    } else {
        pictures =
            std::make_unique<PlayerPictures>(asset, item->videoComposition, side,
                                             weakly(this, [](AVPlayer& self, const Ref<CGImage>& picture, bool isLast) {
                                                 // Without a new picture the old one stays.
                                                 if (picture) self.picture_ = picture;
                                                 // Pictures asked for by the item before may still
                                                 // arrive while the next one opens; they must not
                                                 // settle it.
                                                 const bool isOfItem = self.status_ == AVPlayerStatus::readyToPlay;
                                                 if (isLast && isOfItem && !self.isSettled) self.hasSettled();
                                             }));
    }
    settle();
    status_ = AVPlayerStatus::readyToPlay;
}

// From here play does nothing and seek answers false, until replaceCurrentItem sets the status
// back to unknown.
void AVPlayer::fail(const Error& error) {
    error_ = error;
    pictures = nullptr;
    rate_ = 0;
    answerSeek(false);
    status_ = AVPlayerStatus::failed;
    timeControlStatus_ = AVPlayerTimeControlStatus::paused;
}

void AVPlayer::recompose() {
    if (!pictures || status_ != AVPlayerStatus::readyToPlay) return;
    pictures->setFilm(*item->asset(), item->videoComposition, longestSide > 0 ? longestSide : largeSide);
    // While the clock runs, the next tick asks for a picture anyway.
    if (!isRunning) pictures->request(time);
}

void AVPlayer::showWithin(double side) {
    // Nobody sees that there are a few pixels less.
    constexpr double enough = 0.9;
    // Sizes are 480, 960 and 1920. A side of 1000 needs at least 900 and gets 960; a side of 1100
    // needs 990 and gets 1920. The size never shrinks.
    double needed = smallSide;
    while (needed < enough * side && needed < largeSide)
        needed *= 2;
    if (needed <= longestSide) return;
    // Before the first call films are made at the largest size, so only a later, larger size needs
    // the film set anew.
    const bool isTooSmall = longestSide > 0;
    longestSide = needed;
    if (isTooSmall) recompose();
}

void AVPlayer::settle() {
    isSettled = false;
    // A seek behind the end lands on the end.
    time = std::min(time, item->duration());
    if (pictures) return pictures->request(time);
    // With sound alone there is no picture to wait for. Posting lets the caller of seek return
    // before anyone is told.
    MainLoop::post(weakly(this, [asked = item.get()](AVPlayer& self) {
        if (self.item == asked && !self.isSettled) self.hasSettled();
    }));
}

// Whoever is told in here may seek, pause or replace the item.
void AVPlayer::hasSettled() {
    // A callback may let go of the last reference to the player.
    const Ref<AVPlayer> alive(this);
    isSettled = true;
    const Ref<AVPlayerItem> settled = item;
    // Posted only the first time that an item settles.
    if (!settled->isPlaybackLikelyToKeepUp) {
        settled->isPlaybackLikelyToKeepUp = true;
        NotificationCenter::default_().post(AVPlayerItem::newAccessLogEntryNotification, settled);
    }
    // A listener that seeks or replaces the item clears this. The new position then settles by
    // itself and answers its own seek.
    if (!isSettled) return;
    answerSeek(true);
    moments.send({time, true});
    start();
}

void AVPlayer::answerSeek(bool finished) {
    if (!seeking) return;
    // Taken out at once, so that each seek is answered one time, but called later, when the player
    // is done with its own changes.
    MainLoop::post([completion = std::exchange(seeking, nullptr), finished] { completion(finished); });
}

void AVPlayer::seek(CMTime target, std::function<void(bool)> completion) {
    // A new seek ends the one before it with false.
    answerSeek(false);
    seeking = std::move(completion);
    if (!item || status_ == AVPlayerStatus::failed) return answerSeek(false);
    stopClock();
    isSettled = false;
    time = target.isNumeric() ? std::max(target, CMTime::zero) : CMTime::zero;
    // While the item still opens, the time is only kept; itemIsOpen settles there.
    if (status_ == AVPlayerStatus::readyToPlay) settle();
}

void AVPlayer::play() {
    if (rate_ == 1) return;
    if (status_ == AVPlayerStatus::failed) return;
    rate_ = 1;
    timeControlStatus_ = AVPlayerTimeControlStatus::waitingToPlayAtSpecifiedRate;
    // start() returns while the item has not settled, and hasSettled calls it again, so whichever
    // comes last starts the clock.
    MainLoop::post(weakly(this, [](AVPlayer& self) { self.start(); }));
}

void AVPlayer::start() {
    if (rate_ == 0 || isRunning || !isSettled) return;
    // Playing from the end pauses again at once or, with another action, keeps the rate and waits
    // for a seek.
    if (time >= item->duration()) {
        if (actionAtItemEnd == AVPlayerActionAtItemEnd::pause) pause();
        return;
    }
    startClock();
    timeControlStatus_ = AVPlayerTimeControlStatus::playing;
    moments.send({currentTime(), true});
}

void AVPlayer::pause() {
    if (rate_ == 0) return;
    rate_ = 0;
    stopClock();
    timeControlStatus_ = AVPlayerTimeControlStatus::paused;
    MainLoop::post(weakly(this, [](AVPlayer& self) {
        // Playing may have been asked for again before this runs; then no pause is told.
        if (self.rate_ == 0) self.moments.send({self.time, true});
    }));
}

void AVPlayer::setMuted(bool isMuted) {
    if (muted == isMuted) return;
    muted = isMuted;
    if (!isRunning) return;
    // Whether there is sound is decided in startClock, so the clock is started again from the time
    // it has reached.
    stopClock();
    startClock();
}

void AVPlayer::startClock() {
    isRunning = true;
    // Counts only when there is no sound: when muted, without a device or without audio tracks.
    startedAt = Clock::current().mediaTime();
    const std::vector<Ref<AVAssetTrack>> tracks = item->asset()->tracks(AVMediaType::audio);
    SoundOutput* const output = SoundOutput::current();
    if (!muted && output && !tracks.empty()) {
        sound = std::make_shared<PlayerSound>(tracks, item->audioMix, item->audioTimePitchAlgorithm, time.seconds());
        PlayerSound::begin(sound, *output);
    }
    beat->setPaused(false);
}

void AVPlayer::stopClock() {
    if (!isRunning) return;
    // Must be read while the clock still counts as running and the sound is still there, or the
    // time played since the start is lost.
    time = currentTime();
    isRunning = false;
    beat->setPaused(true);
    if (pictures) pictures->rest();
    if (sound) std::exchange(sound, nullptr)->end();
}

CMTime AVPlayer::currentTime() const {
    if (!isRunning) return time;
    // Sound leads where there is some, so that pictures follow what is heard. Started at 4 s,
    // after 1.5 s the time is 5.5 s.
    const double elapsed = sound ? sound->elapsed(*SoundOutput::current()) : Clock::current().mediaTime() - startedAt;
    return std::min(time + CMTime::fromSeconds(elapsed, 1'000'000'000), item->duration());
}

void AVPlayer::tick() {
    const CMTime now = currentTime();
    if (now >= item->duration()) return reachEnd();
    // Without a new picture due, the one before stays.
    if (const Ref<CGImage> due = pictures ? pictures->next(now) : nullptr) picture_ = due;
    moments.send({now, false});
}

// Those who watch the time hear of the end while the player still plays, so that they can lead it back to the start of
// a loop.
void AVPlayer::reachEnd() {
    const Ref<AVPlayer> alive(this);
    const Ref<AVPlayerItem> ended = item;
    stopClock();
    // Set exactly to the end, as the clock is read only at each beat.
    time = ended->duration();
    if (pictures) pictures->request(time);
    moments.send({time, true});
    // An observer that seeks back makes this false. The rate then stays 1, and the player starts
    // again when it has settled.
    const bool isStillThere = item == ended && isSettled;
    if (isStillThere && actionAtItemEnd == AVPlayerActionAtItemEnd::pause && rate_ == 1) {
        rate_ = 0;
        timeControlStatus_ = AVPlayerTimeControlStatus::paused;
    }
    // Names the item that ended, even if an observer has put another in its place.
    NotificationCenter::default_().post(AVPlayerItem::didPlayToEndTimeNotification, ended);
}

Token AVPlayer::addPeriodicTimeObserver(CMTime interval, std::function<void(CMTime)> observer) {
    return moments.sink(
        [interval = interval.seconds(), observer = std::move(observer), last = -1.0](const Moment& moment) mutable {
            // With an interval of 0.5 s, 1.2 s lies in beat 2, and the next call comes at 1.5 s.
            // Several beats passed at once give one call. Turning points are told in any case, and
            // -1 at the start lets time 0 through.
            const double beat = std::floor(moment.time.seconds() / interval);
            if (beat == last && !moment.isTurningPoint) return;
            last = beat;
            observer(moment.time);
        });
}
