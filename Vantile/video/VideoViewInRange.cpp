/*
 * Plays a range of a film in a loop and reports the time. setVideo makes a muted player and hands
 * the range to setRange, which seeks to its start and observes the time; timeIs then passes each
 * tick on and leads the player back from the end.
 */
#include "Vantile/video/VideoViewInRange.h"

#include "PellamFoundation/media/Assets.h"
#include "PellamFoundation/media/Players.h"

VideoViewInRange::VideoViewInRange(const CGRect& frame)
    : UIView(frame)
    , playerLayer(make<AVPlayerLayer>()) {
    layer()->addSublayer(playerLayer);
}

void VideoViewInRange::setPlayer(const Ref<AVPlayer>& player) {
    playerLayer->setPlayer(player);
    // A player that paused at the film's end would fail the isPlaying check in timeIs, and the
    // loop would end there.
    if (player) player->actionAtItemEnd = AVPlayerActionAtItemEnd::none;
}

void VideoViewInRange::setVideo(const Ref<AVAsset>& film, CMTime from, CMTime to) {
    const auto next = make<AVPlayer>(make<AVPlayerItem>(film));
    next->setMuted(true);
    setPlayer(next);
    status = next->timeControlStatus()
                 .publisher()
                 .dropFirst()
                 .removeDuplicates()
                 .receive(DispatchQueue::main())
                 .sink(weakly(this, [](VideoViewInRange& self, AVPlayerTimeControlStatus next) {
                     if (self.statusChanged) self.statusChanged(next);
                 }));
    setRange(from, to == CMTime::zero ? videoDuration(*film) : to);
    next->play();
}

void VideoViewInRange::setRange(CMTime from, CMTime to) {
    start = from;
    end = to;
    ticks = {};
    if (!player()) return;
    player()->seek(start);
    ticks = player()->addPeriodicTimeObserver(
        {1, 100}, weakly(this, [](VideoViewInRange& self, CMTime now) { self.timeIs(now); }));
}

void VideoViewInRange::timeIs(CMTime now) {
    // In a range from 2 to 6 s, 3 s gives a part of 0.25.
    if (timeObserver) timeObserver(float(now.seconds()), float((now - start).seconds() / (end - start).seconds()));
    if (now >= end && isPlaying(*player())) player()->seek(start);
}
