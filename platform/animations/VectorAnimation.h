#pragma once

#include "platform/graphics/Geometry.h"

#include <QImage>
#include <QString>

#include <memory>

namespace rlottie {
class Animation;
}

// The contents of an animation file. What cannot be read has no frames.
class VectorAnimation {
public:
    explicit VectorAnimation(const QString& file);
    ~VectorAnimation();

    double numberOfFrames() const { return frames; }
    double framesPerSecond() const { return rate; }
    // As large as fits into the size, in pixels.
    QImage picture(double frame, CGSize size) const;

private:
    const std::unique_ptr<rlottie::Animation> contents;
    double frames = 0;
    double rate = 60;
};
