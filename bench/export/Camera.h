#pragma once

#include <QImage>
#include <QUrl>

// What a hand-held camera sees: detail everywhere, moving, with some noise.
QImage cameraPicture(QSize size, int number);

// Without sound.
void recordFilm(const QUrl& file, QSize size, double seconds, int framesPerSecond);
// The clip, over and over.
void longFilm(const QUrl& clip, const QUrl& file, double seconds);
