#include "platform/speech/DraftEngine.h"

#include "platform/foundation/Error.h"
#include "platform/speech/VoiceNetwork.h"
#include "platform/speech/spokenParts.h"

#include <QDir>

#include <pocketsphinx.h>
#include <sphinxbase/err.h>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Where Debian keeps the voice, the words and their order.
constexpr char model[] = "/usr/share/pocketsphinx/model/en-us/";
constexpr double framesPerSecond = 100;

// The dictionary tells ways to say a word apart, as in "read(2)", and has marks for what is no word: "<sil>",
// "[NOISE]",
// "++UM++".
QString spokenWord(const char* entry) {
    QString word = QString::fromUtf8(entry);
    if (word.startsWith(u'<') || word.startsWith(u'[') || word.startsWith(u'+')) return {};
    word.truncate(word.indexOf(u'(') < 0 ? word.size() : word.indexOf(u'('));
    const bool isMyself = word == "i"_L1 || word.startsWith("i'"_L1);
    return isMyself ? u'I' + word.mid(1) : word;
}

} // namespace

bool DraftEngine::isInstalled() {
    return QDir(QString::fromLatin1(model)).exists();
}

void DraftEngine::open() {
    if (decoder) return;
    err_set_logfp(nullptr);
    const QByteArray folder = model;
    const auto path = [&](const char* name) { return folder + name; };
    // Silence stays, or all that follows would be told too early.
    cmd_ln_t* const settings = cmd_ln_init(nullptr, ps_args(), TRUE, "-hmm", path("en-us").constData(), "-lm",
                                           path("en-us.lm.bin").constData(), "-dict",
                                           path("cmudict-en-us.dict").constData(), "-remove_silence", "no", nullptr);
    decoder = std::shared_ptr<ps_decoder_s>(settings ? ps_init(settings) : nullptr, [](ps_decoder_s* each) {
        if (each) ps_free(each);
    });
    if (settings) cmd_ln_free_r(settings);
    if (!decoder) throw Error(u"Speech"_s, 2, u"The English speech model cannot be read."_s);
}

SFTranscription DraftEngine::listen(const std::vector<float>& sound, const Progress& progress,
                                    const std::function<bool()>& isCancelled) {
    open();
    SFTranscription heard;
    for (const SoundPart& part : spokenParts(sound, isCancelled)) {
        if (isCancelled()) break;
        std::vector<int16> samples(part.end - part.start);
        std::transform(sound.begin() + std::ptrdiff_t(part.start), sound.begin() + std::ptrdiff_t(part.end),
                       samples.begin(), [](float sample) { return int16(std::clamp(sample, -1.0f, 1.0f) * 32767); });
        ps_start_utt(decoder.get());
        // All at once: so it learns first how loud and how clear the voice is.
        ps_process_raw(decoder.get(), samples.data(), samples.size(), FALSE, TRUE);
        ps_end_utt(decoder.get());

        const double start = double(part.start) / VoiceNetwork::sampleRate;
        for (ps_seg_t* segment = ps_seg_iter(decoder.get()); segment; segment = ps_seg_next(segment)) {
            const QString word = spokenWord(ps_seg_word(segment));
            if (word.isEmpty()) continue;
            int first = 0, last = 0;
            ps_seg_frames(segment, &first, &last);
            heard.segments.push_back({word, start + first / framesPerSecond, (last + 1 - first) / framesPerSecond});
        }
        progress(heard);
    }
    return heard;
}
