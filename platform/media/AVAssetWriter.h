#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Object.h"

#include <QSize>
#include <QUrl>

#include <functional>
#include <memory>
#include <optional>

class CVPixelBuffer;

enum class AVAssetWriterStatus { unknown, writing, completed, failed, cancelled };

// Writes pictures that arrive one by one into a film, encoding them on a thread of its own. Needs no main loop.
class AVAssetWriter final : public Object {
public:
    // The size is even.
    AVAssetWriter(const QUrl& url, QSize size);
    // An unfinished film is cancelled.
    ~AVAssetWriter() override;

    // False when the file cannot be written.
    bool startWriting();

    // While some pictures wait to be encoded, better bring the next one later.
    bool isReadyForMoreMediaData() const;
    // A picture begins at its time and stays until the next. Times grow. False once writing has failed.
    bool append(const Ref<CVPixelBuffer>& pixelBuffer, CMTime time);

    // Where the last picture ends.
    void endSession(CMTime time);
    // `completion` is called once, on another thread.
    void finishWriting(std::function<void()> completion);
    void cancelWriting();

    AVAssetWriterStatus status() const;
    std::optional<Error> error() const;

private:
    struct State;
    const std::shared_ptr<State> state;
};
