#pragma once

#include <QStringList>

#include <optional>
#include <vector>

struct WordTime {
    double start, end; // in seconds
};

// When each word of a text that is known is said. It knows how the words sound in some hundred languages, from the
// program espeak-ng, and looks for these sounds; none for words that it does not find. `sound` has 16,000 samples a
// second.
std::vector<std::optional<WordTime>> wordTimes(const QStringList& words, const QString& language,
                                               const std::vector<float>& sound);
