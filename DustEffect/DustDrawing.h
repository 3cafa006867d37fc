#pragma once

#include "platform/layers/LayerDrawing.h"

#include <QImage>

// A picture that turns to dust, at one moment: grain by grain it breaks up from the left to the right, drifts off and
// fades.
class DustDrawing final : public LayerDrawing {
public:
    // A grain is so many pixels wide.
    static constexpr int grain = 2;
    // By then nothing is left.
    static constexpr double lastPhase = 4;

    // The picture lies in the frame. The phase is 0…4.
    DustDrawing(QImage picture, const CGRect& frame, double phase);

    CGRect bounds() const override;
    void paint(QPainter& painter) const override;

private:
    // How far grains may have got, in grains.
    int reach() const;

    const QImage picture;
    const CGRect frame;
    const double phase;
};
