#pragma once

class QImage;

// A mask of another size, with smooth edges.
QImage resizedMask(const QImage& mask, int width, int height);
