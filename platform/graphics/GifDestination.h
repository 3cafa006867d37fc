#pragma once

#include "platform/foundation/Object.h"

#include <QByteArray>

#include <cstdint>

class CGImage;

// Writes an animation frame by frame. Each frame clears the one before, so clear pixels stay clear.
class GifDestination {
public:
    // 0 plays is endless.
    explicit GifDestination(int loopCount = 0)
        : loopCount(loopCount) {}

    // The first frame gives the size; others are scaled to it. The delay is in seconds.
    void add(const Ref<CGImage>& image, double delay);
    // The whole file; empty without frames.
    QByteArray finalize() const;

private:
    void addWord(int value);

    QByteArray bytes;
    int loopCount;
    int width = 0;
    int height = 0;
    double time = 0;
};
