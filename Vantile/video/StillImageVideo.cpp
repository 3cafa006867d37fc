#include "Vantile/video/StillImageVideo.h"

#include "platform/foundation/FileManager.h"
#include "platform/foundation/Semaphore.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAssetWriter.h"
#include "platform/media/AVError.h"
#include "platform/media/CVPixelBuffer.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>

QSize evenPixelSize(const UIImage& image, int maxSide) {
    const CGSize size = image.size() * image.scale();
    if (!(size.width > 0 && size.height > 0)) return {maxSide, maxSide};
    const double factor = std::min(maxSide / std::max(size.width, size.height), 1.0);
    const auto even = [factor](double side) { return std::max(int(std::round(side * factor / 2)) * 2, 2); };
    return {even(size.width), even(size.height)};
}

Ref<CGImage> renderOpaqueImage(const Ref<UIImage>& image, QSize size) {
    const CGRect all(0, 0, size.width(), size.height());
    const Ref<UIImage> drawn = UIGraphicsImageRenderer(all.size, 1, true).image([&](CGContext& context) {
        context.fill(all, UIColor::black());
        image->draw(context, all);
    });
    return drawn ? drawn->cgImage() : nullptr;
}

void writeStillImageVideo(const Ref<CGImage>& image, double duration, int framesPerSecond, const QUrl& url) {
    if (FileManager::fileExists(url)) FileManager::removeItem(url);
    const auto writer = make<AVAssetWriter>(url, QSize(image->width(), image->height()));
    const auto fail = [&] { throw Error(writer->error().value_or(AVError::make(AVError::exportFailed))); };
    if (!writer->startWriting()) fail();

    const auto picture = make<CVPixelBuffer>(image->pixels());
    const int count = std::max(int(duration * framesPerSecond), 1);
    for (int i = 0; i < count; ++i) {
        while (writer->status() == AVAssetWriterStatus::writing && !writer->isReadyForMoreMediaData())
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        if (!writer->append(picture, {i, framesPerSecond})) break;
    }
    writer->endSession({count, framesPerSecond});
    Semaphore isDone(0);
    writer->finishWriting([&] { isDone.signal(); });
    isDone.wait();
    if (writer->status() != AVAssetWriterStatus::completed) fail();
}

Task<> writeStillImageVideoAsync(Ref<CGImage> image, double duration, int framesPerSecond, QUrl url) {
    constexpr double shortest = 0.1;
    co_await onPool([&] { writeStillImageVideo(image, std::max(duration, shortest), framesPerSecond, url); });
}
