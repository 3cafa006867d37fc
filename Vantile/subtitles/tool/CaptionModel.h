#pragma once

#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/Task.h"

#include <QUrl>

#include <optional>

// What the larger engine for captions has learned. It is too large to come with the program, so it is fetched once,
// when a person wants it.
class CaptionModel final : public ObservableObject {
public:
    static const Ref<CaptionModel>& shared();

    struct Source {
        QUrl address;
        qint64 size = 0;
        QByteArray sha256; // as hexadecimal digits
    };
    // From the settings.
    static Source usualSource();

    explicit CaptionModel(Source source = usualSource());

    // The engine is there, and lacks nothing else.
    bool isWanted() const;

    // 0…1 while it comes.
    Published<std::optional<double>> progress;
    // In the person's words, after a try that failed.
    Published<QString> failure;
    // The model has arrived, and more languages can be chosen.
    const Subject<void> didArrive;

    // Goes on where an earlier try has stopped. Once is enough, however many ask.
    void fetch();
    void cancel();

private:
    Task<> receive();
    Task<> receivePieces();

    const Source source;
    TaskHandle run;
};
