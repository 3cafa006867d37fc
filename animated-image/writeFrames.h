#pragma once

#include <QByteArray>

#include <vector>

// Puts still files together to a moving one. Durations are in seconds, 0 plays is endless. Empty when they do not fit
// together.
struct StillFrame {
    QByteArray file;
    double duration;
};
// The files must be PNGs that all store alpha.
QByteArray writeApngFrames(std::vector<StillFrame> frames, int loopCount);
QByteArray writeWebpFrames(const std::vector<StillFrame>& frames, int loopCount);
