#pragma once

#include <QByteArray>
#include <QImage>

// JPEGs for which Qt's reader isn't enough. In sRGB, or nothing.

// Printers' colours that come with a profile. No smaller than `atLeast` on the longer side, if the file has that.
QImage readInkJpeg(const QByteArray& file, int atLeast);
// A file that was cut off on its way: the part that is there, and the rest clear. Nothing if that is hardly anything.
QImage readCutJpeg(const QByteArray& file);
// A smaller form that is as sharp as the file. No smaller than `atLeast`, as above.
QImage readSmallJpeg(const QByteArray& file, int atLeast);
