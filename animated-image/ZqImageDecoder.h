#pragma once

#include "animated-image/ZqImageType.h"
#include "platform/foundation/Object.h"

#include <QByteArray>

#include <memory>
#include <mutex>

class UIImage;

// Reads images frame by frame. GIF, APNG and WebP may hold many; of all other kinds it gives the first picture. A
// moving file whose parts do not fit together gives a still image, or none. For any thread.
class ZqImageDecoder : public Object {
public:
    // Nothing when there is no frame in it.
    static Ref<ZqImageDecoder> decoderWithData(const QByteArray& data, double scale);

    // `scale` is that of the images.
    explicit ZqImageDecoder(double scale);
    ~ZqImageDecoder() override;

    // Takes a file while it arrives: always all of it so far. Until it is complete there is one frame at most. False
    // for data that cannot be the same file, and after its end.
    bool updateData(const QByteArray& data, bool isFinal);

    QByteArray data() const;
    ZqImageType type() const;
    int frameCount() const;
    // 0 is endless.
    int loopCount() const;
    // As it is seen; nothing when the frame is damaged.
    Ref<UIImage> frameAtIndex(int index) const;
    // The earliest frame that must be decoded to arrive at this one, unless the one before it was read last.
    int firstNeededAtIndex(int index) const;
    // In seconds, as the file says. Never waits for a frame that is being decoded.
    double frameDurationAtIndex(int index) const;

private:
    struct Contents;
    std::shared_ptr<const Contents> now() const;

    const double scale;
    mutable std::mutex lock;
    std::shared_ptr<const Contents> contents;
    bool isFinal = false;
};
