#pragma once

#include "platform/foundation/ObservableObject.h"
#include "platform/media/AVPlayer.h"

// One player for the films of the pages, which follow each other.
class VideoPlayerManager final : public ObservableObject {
public:
    explicit VideoPlayerManager(int index);

    const Ref<AVPlayer> player = make<AVPlayer>();

    // From its beginning. Without a film the player has nothing to show.
    void play(int index);

private:
    void replaceItem(int index);
};
