#include "platform/speech/WordTimes.h"

#include "platform/foundation/FileManager.h"

#include <QProcess>

#include <pocketsphinx.h>
#include <sphinxbase/err.h>

#include <algorithm>
#include <cstdint>
#include <memory>

using namespace Qt::StringLiterals;

namespace {

// Signs of the phonetic alphabet, and the nearest sounds of the English voice. Longer signs first.
constexpr struct {
    QStringView sign;
    const char* sounds;
} nearestSounds[] = {
    {u"tʃ", "CH"},  {u"dʒ", "JH"},  {u"aɪ", "AY"},  {u"aʊ", "AW"},  {u"ɔɪ", "OY"},  {u"ɔø", "OY"},  {u"ɔʏ", "OY"},
    {u"oʊ", "OW"},  {u"əʊ", "OW"},  {u"eɪ", "EY"},  {u"ts", "T S"}, {u"dz", "D Z"}, {u"pf", "P F"}, {u"ɜː", "ER"},
    {u"ɑ̃", "AA N"}, {u"ɔ̃", "AO N"}, {u"ɛ̃", "AE N"}, {u"œ̃", "AH N"}, {u"ɝ", "ER"},   {u"ɚ", "ER"},   {u"ɐ", "AH"},
    {u"ɑ", "AA"},   {u"a", "AA"},   {u"æ", "AE"},   {u"ʌ", "AH"},   {u"ə", "AH"},   {u"ɔ", "AO"},   {u"ɒ", "AA"},
    {u"b", "B"},    {u"β", "V"},    {u"ç", "HH"},   {u"ɕ", "SH"},   {u"d", "D"},    {u"ð", "DH"},   {u"ɛ", "EH"},
    {u"e", "EY"},   {u"ɜ", "ER"},   {u"f", "F"},    {u"ɡ", "G"},    {u"g", "G"},    {u"ɣ", "G"},    {u"h", "HH"},
    {u"x", "HH"},   {u"χ", "HH"},   {u"i", "IY"},   {u"ɪ", "IH"},   {u"ɨ", "IH"},   {u"ᵻ", "IH"},   {u"j", "Y"},
    {u"ʝ", "Y"},    {u"k", "K"},    {u"l", "L"},    {u"ɭ", "L"},    {u"ɬ", "L"},    {u"ʟ", "L"},    {u"ɽ", "R"},
    {u"ɻ", "R"},    {u"ɳ", "N"},    {u"ɖ", "D"},    {u"ɯ", "UW"},   {u"ɤ", "AH"},   {u"ɘ", "AH"},   {u"ɵ", "ER"},
    {u"ʉ", "UW"},   {u"ħ", "HH"},   {u"ʕ", "AA"},   {u"ɫ", "L"},    {u"ʎ", "L Y"},  {u"m", "M"},    {u"n", "N"},
    {u"ɲ", "N Y"},  {u"ŋ", "NG"},   {u"o", "OW"},   {u"ø", "ER"},   {u"œ", "ER"},   {u"p", "P"},    {u"ɸ", "F"},
    {u"q", "K"},    {u"r", "R"},    {u"ɹ", "R"},    {u"ɾ", "D"},    {u"ʁ", "R"},    {u"ʀ", "R"},    {u"s", "S"},
    {u"ʃ", "SH"},   {u"ʂ", "SH"},   {u"t", "T"},    {u"ʈ", "T"},    {u"θ", "TH"},   {u"u", "UW"},   {u"ʊ", "UH"},
    {u"v", "V"},    {u"ʋ", "V"},    {u"w", "W"},    {u"ɥ", "W"},    {u"y", "UW"},   {u"ʏ", "UH"},   {u"z", "Z"},
    {u"ʒ", "ZH"},   {u"ʐ", "ZH"},   {u"ʑ", "ZH"},   {u"c", "K"},    {u"ɟ", "G"},
};

QByteArray soundsOf(QStringView signs) {
    QByteArrayList sounds;
    while (!signs.isEmpty()) {
        const auto* const known =
            std::ranges::find_if(nearestSounds, [&](const auto& each) { return signs.startsWith(each.sign); });
        if (known != std::end(nearestSounds)) sounds.append(known->sounds);
        signs = signs.sliced(known != std::end(nearestSounds) ? known->sign.size() : 1);
    }
    return sounds.join(' ');
}

QString voiceFor(const QString& language) {
    if (language == "en"_L1) return u"en-us"_s;
    if (language == "zh"_L1) return u"cmn"_s;
    if (language == "no"_L1) return u"nb"_s;
    return language;
}

// One line a word. Marks would begin lines of their own.
QByteArray spelled(const QStringList& words) {
    QByteArray lines;
    for (QString word : words) {
        word.removeIf(
            [](QChar each) { return !each.isLetterOrNumber() && !each.isMark() && each != u'\'' && each != u'’'; });
        lines += word.toUtf8() + '\n';
    }
    return lines;
}

// None when the program is missing or does not know the language.
QByteArrayList soundsOf(const QStringList& words, const QString& language) {
    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), u"words.txt"_s);
    FileManager::write(spelled(words), file);
    QProcess speaker;
    speaker.start(u"espeak-ng"_s,
                  {u"-v"_s, voiceFor(language), u"--ipa"_s, u"-q"_s, u"-l"_s, u"9999"_s, u"-f"_s, file.toLocalFile()});
    if (!speaker.waitForFinished() || speaker.exitStatus() != QProcess::NormalExit || speaker.exitCode() != 0)
        return {};
    QByteArrayList sounds;
    for (const QString& line : QString::fromUtf8(speaker.readAllStandardOutput()).split(u'\n'))
        sounds.append(soundsOf(line));
    if (sounds.last().isEmpty()) sounds.removeLast();
    return sounds.size() == words.size() ? sounds : QByteArrayList();
}

using Decoder = std::unique_ptr<ps_decoder_t, decltype([](ps_decoder_t* decoder) { ps_free(decoder); })>;

// It knows no words yet, and gives up none.
Decoder openDecoder() {
    err_set_logfp(nullptr);
    const QUrl words = appendingPathComponent(FileManager::temporaryDirectory(), u"words.dict"_s);
    FileManager::write("sil SIL\n", words);
    cmd_ln_t* const settings =
        cmd_ln_init(nullptr, ps_args(), TRUE, "-hmm", "/usr/share/pocketsphinx/model/en-us/en-us", "-dict",
                    words.toLocalFile().toUtf8().constData(), "-beam", "1e-300", "-wbeam", "1e-300", "-pbeam", "1e-300",
                    "-remove_silence", "no", "-remove_noise", "no", "-bestpath", "no", nullptr);
    Decoder decoder(settings ? ps_init(settings) : nullptr);
    if (settings) cmd_ln_free_r(settings);
    return decoder;
}

// Words are named by their place. Any may be the last, as speakers leave some out.
bool learn(ps_decoder_t& decoder, const QByteArrayList& sounds) {
    QByteArray grammar = "#JSGF V1.0;\ngrammar text;\npublic <text> =";
    int open = 0;
    for (qsizetype i = 0; i < sounds.size(); ++i) {
        if (sounds[i].isEmpty()) continue;
        const QByteArray name = 'w' + QByteArray::number(i);
        if (ps_add_word(&decoder, name.constData(), sounds[i].constData(), FALSE) < 0) return false;
        grammar += open++ ? " [ " + name : ' ' + name;
    }
    if (open == 0) return false;
    grammar += QByteArray(" ]").repeated(open - 1) + ";\n";
    // The last word that is added makes the decoder take in all of them.
    return ps_add_word(&decoder, "end", "AH", TRUE) >= 0 &&
           ps_set_jsgf_string(&decoder, "text", grammar.constData()) == 0 && ps_set_search(&decoder, "text") == 0;
}

constexpr int margin = 4800;

// With a little noise, also before and after it: where it is quite silent, the decoder loses all words.
std::vector<int16> noisy(const std::vector<float>& sound) {
    std::vector<int16> samples(sound.size() + 2 * margin);
    std::uint32_t random = 1;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        random = random * 1664525u + 1013904223u;
        const bool isInside = i >= margin && i - margin < sound.size();
        const float sample = isInside ? std::clamp(sound[i - margin], -1.0f, 1.0f) * 32750 : 0;
        samples[i] = int16(int(sample) + int(random >> 28) - 8);
    }
    return samples;
}

} // namespace

std::vector<std::optional<WordTime>> wordTimes(const QStringList& words, const QString& language,
                                               const std::vector<float>& sound) {
    std::vector<std::optional<WordTime>> times(std::size_t(words.size()));
    const QByteArrayList sounds = words.isEmpty() ? QByteArrayList() : soundsOf(words, language);
    const Decoder decoder = sounds.isEmpty() ? nullptr : openDecoder();
    if (!decoder || !learn(*decoder, sounds)) return times;
    const std::vector<int16> samples = noisy(sound);
    ps_start_utt(decoder.get());
    ps_process_raw(decoder.get(), samples.data(), samples.size(), FALSE, TRUE);
    ps_end_utt(decoder.get());
    for (ps_seg_t* segment = ps_seg_iter(decoder.get()); segment; segment = ps_seg_next(segment)) {
        const QByteArray name = ps_seg_word(segment);
        bool isWord = name.startsWith('w');
        const int place = name.mid(1).toInt(&isWord);
        if (!isWord || place >= words.size()) continue;
        int first = 0, last = 0;
        ps_seg_frames(segment, &first, &last);
        constexpr double framesPerSecond = 100, early = margin / 16000.0;
        times[std::size_t(place)] = {first / framesPerSecond - early, (last + 1) / framesPerSecond - early};
    }
    return times;
}
