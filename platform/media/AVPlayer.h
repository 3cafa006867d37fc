#pragma once

#include "platform/foundation/CADisplayLink.h"
#include "platform/foundation/Observed.h"
#include "platform/foundation/Subject.h"
#include "platform/graphics/CGImage.h"
#include "platform/media/AVPlayerItem.h"

class PlayerPictures;
class PlayerSound;

enum class AVPlayerStatus { unknown, readyToPlay, failed };
enum class AVPlayerTimeControlStatus { paused, waitingToPlayAtSpecifiedRate, playing };
enum class AVPlayerActionAtItemEnd { pause, none };

// Plays one item after the other, with the sound as its clock, or without sound the current clock. Belongs to the main
// thread, on which it also answers, always in a later turn.
class AVPlayer final : public Object {
public:
    explicit AVPlayer(const Ref<AVPlayerItem>& item = nullptr);
    ~AVPlayer() override;

    const Property<Ref<AVPlayerItem>>& currentItem() const { return item; }
    // The new one begins at its start. A player that was playing goes on with it.
    void replaceCurrentItem(const Ref<AVPlayerItem>& item);

    void play();
    void pause();
    // 1 from the call of `play` on, 0 from that of `pause` on.
    double rate() const { return rate_; }
    const Property<AVPlayerTimeControlStatus>& timeControlStatus() const { return timeControlStatus_; }

    CMTime currentTime() const;
    // Shows the very picture of that time and then answers, also when another seek or item came in between. A player
    // that was playing goes on from there.
    void seek(CMTime time, std::function<void(bool finished)> completion = {});

    // While the time moves, and after every start, stop and seek. The end of the item is never left out.
    Token addPeriodicTimeObserver(CMTime interval, std::function<void(CMTime)> observer);

    const Property<AVPlayerStatus>& status() const { return status_; }
    // Why the item cannot be played.
    const std::optional<Error>& error() const { return error_; }

    bool isMuted() const { return muted; }
    void setMuted(bool isMuted);
    // Without one, the rate stays 1 at the end, and a seek starts the film again.
    AVPlayerActionAtItemEnd actionAtItemEnd = AVPlayerActionAtItemEnd::pause;

    // What is to be seen now. It stays until the next item has a picture.
    const Property<Ref<CGImage>>& picture() const { return picture_; }
    // Told by layers that show it, in pixels: pictures are made no larger than they are seen.
    void showWithin(double longestSide);

private:
    struct Moment {
        CMTime time;
        // A start, a stop or a seek, which every observer hears of.
        bool isTurningPoint;
    };

    void itemIsOpen();
    void fail(const Error& error);
    void recompose();

    // Asks for the picture of `time`, and goes on when it is there.
    void settle();
    void hasSettled();
    void answerSeek(bool finished);
    void start();

    void startClock();
    void stopClock();
    void tick();
    void reachEnd();

    Observed<Ref<AVPlayerItem>> item;
    Observed<AVPlayerStatus> status_ = AVPlayerStatus::unknown;
    Observed<AVPlayerTimeControlStatus> timeControlStatus_ = AVPlayerTimeControlStatus::paused;
    Observed<Ref<CGImage>> picture_;
    std::optional<Error> error_;
    Token compositionChanges;
    double rate_ = 0;
    bool muted = false;

    std::unique_ptr<PlayerPictures> pictures;
    // Of the pictures; 0 while no layer has told.
    double longestSide = 0;
    // The picture of `time` is on show: the film may start from there.
    bool isSettled = false;
    std::function<void(bool)> seeking;

    // While the clock runs, this is where it started.
    CMTime time = CMTime::zero;
    bool isRunning = false;
    double startedAt = 0;
    std::shared_ptr<PlayerSound> sound;
    Ref<CADisplayLink> beat;
    Subject<Moment> moments;
};
