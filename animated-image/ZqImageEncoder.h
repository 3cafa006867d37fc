#pragma once

#include "animated-image/ZqImageType.h"
#include "platform/foundation/Object.h"

#include <QByteArray>

#include <functional>
#include <vector>

class CGImage;
class UIImage;
class ZqImageDecoder;
struct StillFrame;

// Writes still and moving images: add frames, then encode. WebP, PNG and GIF may move, the others hold the first
// frame; ICNS and JPEG 2000 cannot be written. For one thread at a time.
class ZqImageEncoder {
public:
    explicit ZqImageEncoder(ZqImageType type);

    ZqImageType type() const { return type_; }
    // 0 is endless.
    int loopCount = 0;
    bool lossless;
    // 0…1
    double quality() const { return quality_; }
    void setQuality(double quality);

    // Durations in seconds. Pictures are read when they are encoded.
    void addImage(const Ref<UIImage>& image, double duration);
    void addImageWithData(const QByteArray& data, double duration);
    void addImageWithFile(const QString& path, double duration);

    // Empty when a frame cannot be read or written.
    QByteArray encode() const;
    bool encodeToFile(const QString& path) const;

    static QByteArray encodeImage(const Ref<UIImage>& image, ZqImageType type, double quality);
    // All frames of a file anew.
    static QByteArray encodeImageWithDecoder(const Ref<ZqImageDecoder>& decoder, ZqImageType type, double quality);

private:
    struct Frame {
        std::function<Ref<UIImage>()> read;
        double duration;
    };
    // Each frame as a file of its own; none when one cannot be read or written.
    std::vector<StillFrame> stills(const std::function<QByteArray(const Ref<CGImage>&)>& write) const;
    QByteArray gif() const;

    const ZqImageType type_;
    double quality_;
    std::vector<Frame> frames;
};
