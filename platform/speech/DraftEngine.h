#pragma once

#include "platform/speech/SpeechEngine.h"

#include <memory>

struct ps_decoder_s;

// English, on any computer, without much memory. About one word in four comes out wrong: what it writes is a draft.
class DraftEngine final : public SpeechEngine {
public:
    static bool isInstalled();

    SFTranscription listen(const std::vector<float>& sound, const Progress& progress,
                           const std::function<bool()>& isCancelled) override;

private:
    void open();

    std::shared_ptr<ps_decoder_s> decoder;
};
