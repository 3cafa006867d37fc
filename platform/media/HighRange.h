#pragma once

class QImage;
struct AVFrame;

// Films of a high dynamic range store light that no ordinary screen can show, in colours of their own. Shown as they
// are, they look grey.
namespace HighRange {

bool isStoredIn(const AVFrame& frame);

// `deep` holds the frame's red, green and blue with 16 bits each. Light up to a white sheet of paper stays nearly as it
// is, what is brighter comes closer and closer to white.
void translate(const AVFrame& frame, const QImage& deep, QImage& image);

} // namespace HighRange
