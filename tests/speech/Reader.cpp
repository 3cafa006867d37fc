/*
 * Reads the spoken passages of the pocketsphinx test data, turns their sound into samples, and
 * measures how well two lists of words agree.
 */
#include "tests/speech/Reader.h"

#include <QFile>

#include <algorithm>
#include <stdexcept>

using namespace Qt::StringLiterals;

namespace {

const QString folder = u"/usr/share/pocketsphinx/test/data/librivox/"_s;

QByteArray contents(const QString& path) {
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) throw std::runtime_error("Install the package pocketsphinx-testdata");
    return file.readAll();
}

} // namespace

std::vector<Passage> readPassages() {
    std::vector<Passage> passages;
    // "<s> he was not an ill disposed young man </s> (name)"
    for (const QString& line :
         QString::fromUtf8(contents(folder + u"transcription"_s)).split(u'\n', Qt::SkipEmptyParts)) {
        // The name is what follows the last opening bracket.
        const QString name = line.section(u'(', -1).section(u')', 0, 0);
        // simplified() trims the ends and joins runs of spaces, so the split yields no empty words
        // in between.
        const QString words = line.section(u"<s>"_s, 1).section(u"</s>"_s, 0, 0).simplified();
        passages.push_back({QUrl::fromLocalFile(folder + name + u".wav"_s), words.split(u' ')});
    }
    return passages;
}

std::vector<float> readSamples(const QUrl& sound) {
    constexpr qsizetype header = 44;
    const QByteArray bytes = contents(sound.toLocalFile()).mid(header);
    const auto* const samples = reinterpret_cast<const qint16*>(bytes.constData());
    std::vector<float> voice(std::size_t(bytes.size()) / sizeof(qint16));
    // Maps 16-bit values to the range from -1 to just below 1: 16384 becomes 0.5.
    std::transform(samples, samples + voice.size(), voice.begin(), [](qint16 each) { return float(each) / 32768; });
    return voice;
}

// Finds the longest common subsequence with a single row, where row[i] is the best count for the
// first i words of other. "a b c" and "a c" share 2; an empty list gives 0.
int wordsInCommon(const QStringList& one, const QStringList& other) {
    std::vector<int> row(std::size_t(other.size()) + 1);
    for (const QString& word : one) {
        int before = 0;
        for (std::size_t i = 1; i < row.size(); ++i) {
            // Kept before it is overwritten, as the next column needs it as its diagonal.
            const int above = row[i];
            const bool isSame = word.compare(other[qsizetype(i) - 1], Qt::CaseInsensitive) == 0;
            row[i] = isSame ? before + 1 : std::max(row[i], row[i - 1]);
            before = above;
        }
    }
    return row.back();
}
