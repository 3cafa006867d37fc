#pragma once

#include <QUrl>

#include <vector>

class Clips;

// A film in which these recordings are heard one after the other, each from its time on.
struct Spoken {
    QUrl sound;
    double start;
};
void makeSpokenFilm(const QUrl& target, double seconds, const std::vector<Spoken>& voices);
