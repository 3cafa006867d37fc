#pragma once

#include "animated-image/ZqImageFrame.h"

#include <QByteArray>
#include <QColor>

#include <vector>

// Frames of one colour, as a file may store them: parts of the canvas that go over or in place of what is there.
struct ColorFrame {
    QRect area;
    QColor color;
    ZqFrameDispose dispose = ZqFrameDispose::none;
    ZqFrameBlend blend = ZqFrameBlend::none;
    int hundredths = 10;
};

// What a test does to the parts of the file before they are written.
struct ApngFaults {
    int promisedFrames = -1;
    int sequenceStep = 1;
    // The picture of other programs is no frame.
    bool hasExtraPicture = false;
};
QByteArray apngFile(QSize canvas, const std::vector<ColorFrame>& frames, const ApngFaults& faults = {});
QByteArray webpFile(QSize canvas, const std::vector<ColorFrame>& frames);
