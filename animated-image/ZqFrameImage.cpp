/*
 * Makes a moving image out of a list of files or data blocks. Each becomes a function that decodes
 * it on demand, next to its duration. The first is decoded at once, since it is the still picture
 * that the base class holds, and without it there is no image. The list does not change
 * afterwards.
 */
#include "animated-image/ZqFrameImage.h"

#include "animated-image/ImageScale.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <QFile>

Ref<ZqFrameImage> ZqFrameImage::fromFiles(const QStringList& paths, const std::vector<double>& frameDurations,
                                          int loopCount) {
    if (std::size_t(paths.size()) != frameDurations.size()) return nullptr;
    std::vector<Frame> frames;
    for (const QString& path : paths) {
        const auto read = [path]() -> Ref<UIImage> {
            QFile file(path);
            if (!file.open(QIODevice::ReadOnly)) return nullptr;
            return UIImage::fromData(file.readAll(), imageScaleOfFile(path));
        };
        // The size before the push is the index of this frame: with two in the list, the third
        // gets frameDurations[2].
        frames.push_back({read, frameDurations[frames.size()]});
    }
    return fromFrames(std::move(frames), loopCount);
}

Ref<ZqFrameImage> ZqFrameImage::fromData(const std::vector<QByteArray>& images,
                                         const std::vector<double>& frameDurations, int loopCount) {
    if (images.size() != frameDurations.size()) return nullptr;
    std::vector<Frame> frames;
    for (const QByteArray& image : images)
        frames.push_back({[image] { return UIImage::fromData(image, screenScale); }, frameDurations[frames.size()]});
    return fromFrames(std::move(frames), loopCount);
}

Ref<ZqFrameImage> ZqFrameImage::fromFrames(std::vector<Frame> frames, int loopCount) {
    const auto first = frames.empty() ? nullptr : frames[0].read();
    // The constructor takes over pixels and scale but no orientation, so the picture must be
    // turned upright first.
    return first ? make<ZqFrameImage>(*upright(first), std::move(frames), loopCount) : nullptr;
}

ZqFrameImage::ZqFrameImage(const UIImage& first, std::vector<Frame> frames, int loopCount)
    : UIImage(first.cgImage(), first.scale())
    , frames(std::move(frames))
    , loopCount(loopCount) {}

qint64 ZqFrameImage::animatedImageBytesPerFrame() const {
    // The first frame stands for all of them; images of another size need more or less.
    return cgImage()->bytesPerRow() * cgImage()->height();
}

Ref<UIImage> ZqFrameImage::animatedImageFrameAtIndex(int index) const {
    return index >= 0 && index < animatedImageFrameCount() ? frames[std::size_t(index)].read() : nullptr;
}

double ZqFrameImage::animatedImageDurationAtIndex(int index) const {
    return index >= 0 && index < animatedImageFrameCount() ? frames[std::size_t(index)].duration : 0;
}
