#pragma once

#include "platform/media/SoundOutput.h"

#include <QThread>

// The computer's own sound device. It asks for samples on a thread that does nothing else.
class Loudspeakers final : public SoundOutput {
public:
    // None when the computer has no sound device.
    static Loudspeakers* find();

    double heard() const override;

private:
    class Feed;

    Loudspeakers();
    void wake() override;
    void measure(double heard);
    // The device was unplugged: films go on in silence.
    void lose();

    QThread thread;
    Feed* const feed;
    bool hasDevice = false;

    // How far the device was when it last told.
    mutable std::mutex measuring;
    double lastHeard = 0;
    double measuredAt = 0;
    bool isRunning = false;
    bool isLost = false;
};
