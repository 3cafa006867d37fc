#pragma once

#include <QString>

// What the network learns from, written to the standard output one after the other.

// A model from several sides, or a drawing on clear ground: 256 × 256 points of red, green and blue as far as the thing
// covers what is behind it, how far it covers, and whether it is there at all. Glass is there and covers little.
void writeModel(const QString& path);
void writeDrawing(const QString& path);
// A place for things: 640 × 640 points of red, green and blue.
void writeGround(const QString& path);
// A photo that the program cuts out well already: 384 × 384 points of red, green and blue, and what it is about.
void writePhoto(const QString& path);
