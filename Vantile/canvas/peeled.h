#pragma once

class QImage;

// A sticker on its way up from the ground: the upper edge comes first, and a fold runs down to the lower one. At 1 all
// of it has come nearer by `lift`, in parts of the way to the eye. The result is larger, around the same middle.
QImage peeled(const QImage& sticker, double progress, double lift);
