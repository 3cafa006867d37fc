#pragma once

#include "animated-image/ZqImageType.h"
#include "platform/foundation/Object.h"

#include <QByteArray>

#include <vector>

class UIImage;
class ZqImageDecoder;

// Writes still and moving images: add frames, then encode. For one thread at a time.
class ZqImageEncoder {
public:
    // All but `ZqImageType::unknown`.
    explicit ZqImageEncoder(ZqImageType type);
    ~ZqImageEncoder();

    ZqImageType type() const { return type_; }
    // 0 is endless.
    int loopCount = 0;
    bool lossless;
    // 0…1
    double quality() const { return quality_; }
    void setQuality(double quality);

    // Durations in seconds. A frame without a picture is left out.
    void addImage(const Ref<UIImage>& image, double duration);
    void addImageWithData(const QByteArray& data, double duration);
    void addImageWithFile(const QString& path, double duration);

    // Empty when a frame cannot be read or written.
    QByteArray encode() const;
    bool encodeToFile(const QString& path) const;

    static QByteArray encodeImage(const Ref<UIImage>& image, ZqImageType type, double quality);
    static QByteArray encodeImageWithDecoder(const Ref<ZqImageDecoder>& decoder, ZqImageType type, double quality);

private:
    struct Frame;

    ZqImageType type_;
    double quality_;
    std::vector<Frame> frames;
};
