#pragma once

#include <QStringList>
#include <QUrl>

#include <vector>

// Somebody who reads from a novel, and what they say.
struct Passage {
    QUrl sound; // 16,000 samples a second
    QStringList words;
};
std::vector<Passage> readPassages();

std::vector<float> readSamples(const QUrl& sound);

// How many words both have in the same order.
int wordsInCommon(const QStringList& one, const QStringList& other);
