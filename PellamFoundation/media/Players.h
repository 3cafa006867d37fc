#pragma once

#include "platform/media/AVPlayer.h"

inline bool isPlaying(const AVPlayer& player) {
    return player.rate() != 0 && !player.error();
}
