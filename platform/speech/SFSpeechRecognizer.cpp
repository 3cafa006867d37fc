#include "platform/speech/SFSpeechRecognizer.h"

#include "platform/media/AVAsset.h"
#include "platform/media/SoundRenderer.h"
#include "platform/speech/DraftEngine.h"
#include "platform/speech/SentenceEngine.h"
#include "platform/speech/VoiceNetwork.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

bool isEnglish(const Locale& locale) {
    return locale.languageCode() == u"en"_s;
}

std::vector<float> readSound(const QUrl& file, const SFSpeechRecognitionTask& task) {
    const auto asset = make<AVURLAsset>(file);
    const auto tracks = asset->tracks(AVMediaType::audio);
    if (tracks.empty())
        throw asset->loadingError().value_or(Error(u"Speech"_s, 3, u"There is no sound to listen to."_s));
    constexpr int second = VoiceNetwork::sampleRate;
    SoundRenderer renderer(tracks, nullptr, {second, 1});
    const auto count = qint64(std::ceil(asset->duration().seconds() * second));
    std::vector<float> sound;
    sound.reserve(std::size_t(count));
    for (qint64 first = 0; first < count && !task.isCancelled(); first += second) {
        const int part = int(std::min<qint64>(second, count - first));
        const float* const samples = renderer.read(first, part);
        sound.insert(sound.end(), samples, samples + part);
    }
    return sound;
}

} // namespace

std::vector<Locale> SFSpeechRecognizer::supportedLocales() {
    std::vector<Locale> locales;
    if (DraftEngine::isInstalled()) {
        for (const QString& identifier : {u"en_AU"_s, u"en_CA"_s, u"en_GB"_s, u"en_IE"_s, u"en_IN"_s, u"en_NZ"_s,
                                          u"en_SG"_s, u"en_US"_s, u"en_ZA"_s})
            locales.emplace_back(identifier);
    }
    for (const Locale& each : SentenceEngine::languages()) {
        if (std::ranges::find(locales, each) == locales.end()) locales.push_back(each);
    }
    std::ranges::sort(locales, {}, &Locale::identifier);
    return locales;
}

SFSpeechRecognizer::SFSpeechRecognizer(std::unique_ptr<SpeechEngine> engine)
    : engine(std::move(engine)) {}

Ref<SFSpeechRecognizer> SFSpeechRecognizer::create(const Locale& locale) {
    return isEnglish(locale) && DraftEngine::isInstalled() ? make<SFSpeechRecognizer>(std::make_unique<DraftEngine>())
                                                           : createAnalyzer(locale);
}

Ref<SFSpeechRecognizer> SFSpeechRecognizer::createAnalyzer(const Locale& locale) {
    auto engine = SentenceEngine::create(locale);
    return engine ? make<SFSpeechRecognizer>(std::move(engine)) : nullptr;
}

bool SFSpeechRecognizer::isAvailable() const {
    return DraftEngine::isInstalled() || !dynamic_cast<const DraftEngine*>(engine.get());
}

Ref<SFSpeechRecognitionTask> SFSpeechRecognizer::recognitionTask(const QUrl& soundFile, Handler handler) {
    const auto task = make<SFSpeechRecognitionTask>();
    queue.async([self = Ref(this), task, soundFile, handler = std::move(handler)] {
        const auto report = [&](const std::optional<SFSpeechRecognitionResult>& result,
                                const std::optional<Error>& error) {
            if (!task->isCancelled()) handler(result, error);
        };
        if (task->isCancelled()) return;
        try {
            const std::vector<float> sound = readSound(soundFile, *task);
            const SFTranscription heard = self->engine->listen(
                sound, [&](const SFTranscription& soFar) { report(SFSpeechRecognitionResult{soFar, false}, {}); },
                [&] { return task->isCancelled(); });
            report(SFSpeechRecognitionResult{heard, true}, {});
        } catch (const Error& error) {
            report({}, error);
        }
    });
    return task;
}
