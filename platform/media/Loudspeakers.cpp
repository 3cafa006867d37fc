#include "platform/media/Loudspeakers.h"

#include "platform/foundation/Clock.h"

#include <QAudioDevice>
#include <QAudioFormat>
#include <QAudioSink>
#include <QCoreApplication>
#include <QIODevice>
#include <QMediaDevices>

#include <algorithm>
#include <limits>

namespace {

// In seconds. What is waiting in the device is heard late, and still heard after a pause.
constexpr double buffered = 0.12;
// The device rests when nothing was to be heard for so long.
constexpr double patience = 2;

QAudioFormat deviceFormat() {
    QAudioFormat format;
    format.setSampleRate(SoundOutput::format.sampleRate);
    format.setChannelCount(SoundOutput::format.channels);
    format.setSampleFormat(QAudioFormat::Float);
    return format;
}

} // namespace

// Lives on the sound thread. The device reads from it whenever it has room.
class Loudspeakers::Feed final : public QIODevice {
public:
    explicit Feed(Loudspeakers& output)
        : output(output) {
        open(QIODevice::ReadOnly | QIODevice::Unbuffered);
    }

    bool isSequential() const override { return true; }
    qint64 bytesAvailable() const override { return std::numeric_limits<int>::max(); }

    void start() {
        silent = 0;
        if (sink && sink->state() != QAudio::StoppedState) return;
        // The device that the person has chosen may be another one than last time.
        sink = std::make_unique<QAudioSink>(QMediaDevices::defaultAudioOutput(), deviceFormat());
        sink->setBufferSize(deviceFormat().bytesForDuration(qint64(buffered * 1e6)));
        begun = double(output.mixed());
        connect(sink.get(), &QAudioSink::stateChanged, this, [this](QAudio::State state) {
            if (state == QAudio::StoppedState) output.lose();
        });
        output.measure(begun);
        sink->start(this);
    }

    void stop() {
        if (sink) sink->disconnect(this);
        sink = nullptr;
        const std::lock_guard guard(output.measuring);
        output.isRunning = false;
    }

protected:
    qint64 readData(char* data, qint64 size) override {
        const int frameSize = deviceFormat().bytesPerFrame();
        const int count = int(size / frameSize);
        if (sink) output.measure(begun + double(sink->processedUSecs()) * 1e-6 * format.sampleRate);
        silent = output.mix(reinterpret_cast<float*>(data), count) ? 0 : silent + count;
        if (silent > patience * format.sampleRate)
            QMetaObject::invokeMethod(this, [this] { rest(); }, Qt::QueuedConnection);
        return qint64(count) * frameSize;
    }
    qint64 writeData(const char*, qint64) override { return -1; }

private:
    void rest() {
        if (silent > patience * format.sampleRate) stop();
    }

    Loudspeakers& output;
    std::unique_ptr<QAudioSink> sink;
    // The position at which the device was started.
    double begun = 0;
    double silent = 0;
};

Loudspeakers* Loudspeakers::find() {
    static Loudspeakers& only = *new Loudspeakers;
    return only.hasDevice ? &only : nullptr;
}

Loudspeakers::Loudspeakers()
    : feed(new Feed(*this)) {
    thread.setObjectName("sound");
    feed->moveToThread(&thread);
    thread.start(QThread::TimeCriticalPriority);
    // Qt ties what it knows about devices to the thread that first asks.
    QMetaObject::invokeMethod(
        feed, [this] { hasDevice = !QMediaDevices::defaultAudioOutput().isNull(); }, Qt::BlockingQueuedConnection);
    // The device must be closed while Qt is still there.
    static Loudspeakers* const only = this;
    qAddPostRoutine([] {
        QMetaObject::invokeMethod(only->feed, [] { only->feed->stop(); }, Qt::BlockingQueuedConnection);
        only->thread.quit();
        only->thread.wait();
    });
}

void Loudspeakers::wake() {
    QMetaObject::invokeMethod(feed, [this] { feed->start(); }, Qt::QueuedConnection);
}

void Loudspeakers::measure(double heard) {
    const std::lock_guard guard(measuring);
    lastHeard = heard;
    measuredAt = Clock::current().mediaTime();
    isRunning = true;
    isLost = false;
}

void Loudspeakers::lose() {
    const std::lock_guard guard(measuring);
    isLost = true;
}

double Loudspeakers::heard() const {
    const std::lock_guard guard(measuring);
    if (!isRunning) return lastHeard;
    const double now = lastHeard + (Clock::current().mediaTime() - measuredAt) * format.sampleRate;
    // A busy computer may be late with the next samples.
    return isLost ? now : std::min(now, double(mixed()));
}
