#include "platform/media/AVAssetImageGenerator.h"

#include "platform/media/AVAsset.h"
#include "platform/media/AVError.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/FrameRenderer.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <new>
#include <thread>

namespace {

// In seconds. A strip may always be so inexact.
constexpr double leastLeeway = 1;

Ref<CGImage> picture(FrameRenderer& renderer, const FrameRenderer::Composer& composer, CMTime time, double leeway) {
    const FrameRenderer::Sources sources = renderer.read(time, leeway);
    if (sources.frames.empty() && !sources.instruction) throw AVError::make(AVError::noImageAtTime);
    return composer.compose(sources)->image();
}

// Where the times lie further apart than keyframes, each has one that is nearest to no other.
double leewayAt(const std::vector<CMTime>& sorted, std::size_t index) {
    double distance = std::numeric_limits<double>::infinity();
    if (index > 0) distance = std::min(distance, (sorted[index] - sorted[index - 1]).seconds());
    if (index + 1 < sorted.size()) distance = std::min(distance, (sorted[index + 1] - sorted[index]).seconds());
    return std::isfinite(distance) ? std::max(distance / 2, leastLeeway) : leastLeeway;
}

} // namespace

AVAssetImageGenerator::AVAssetImageGenerator(const Ref<AVAsset>& asset)
    : asset(asset) {}

bool AVAssetImageGenerator::isExact() const {
    return !requestedTimeToleranceBefore.isPositiveInfinity() || !requestedTimeToleranceAfter.isPositiveInfinity();
}

std::unique_ptr<FrameRenderer> AVAssetImageGenerator::renderer() const {
    FrameRenderer::Options options{.pixels = {}, .decodingThreads = 1, .isUpright = appliesPreferredTrackTransform};
    const CGSize full = FrameRenderer(*asset, videoComposition, options).size();
    const double fitting = std::min({maximumSize.width > 0 ? maximumSize.width / full.width : 1,
                                     maximumSize.height > 0 ? maximumSize.height / full.height : 1, 1.0});
    const auto side = [&](double length) { return std::max(int(std::lround(length * fitting)), 1); };
    if (full.width > 0 && full.height > 0) options.pixels = {side(full.width), side(full.height)};
    return std::make_unique<FrameRenderer>(*asset, videoComposition, options);
}

Ref<CGImage> AVAssetImageGenerator::copyCGImage(CMTime time) const {
    const std::unique_ptr<FrameRenderer> renderer = this->renderer();
    return picture(*renderer, FrameRenderer::Composer(*renderer), time, isExact() ? 0 : leastLeeway);
}

void AVAssetImageGenerator::generateCGImagesAsynchronously(const std::vector<CMTime>& times, Handler handler) {
    std::vector<CMTime> sorted = times;
    std::sort(sorted.begin(), sorted.end());
    std::shared_ptr<FrameRenderer> renderer = this->renderer();
    std::thread([self = Ref(this), begun = cancellations.load(), isExact = isExact(), sorted = std::move(sorted),
                 renderer = std::move(renderer), handler = std::move(handler)] {
        const FrameRenderer::Composer composer(*renderer);
        for (std::size_t i = 0; i < sorted.size(); ++i) {
            using Result = AVAssetImageGeneratorResult;
            if (self->cancellations != begun) {
                handler(sorted[i], nullptr, Result::cancelled, AVError::make(AVError::operationCancelled));
                continue;
            }
            try {
                const double leeway = isExact ? 0 : leewayAt(sorted, i);
                handler(sorted[i], picture(*renderer, composer, sorted[i], leeway), Result::succeeded, {});
            } catch (const Error& error) {
                handler(sorted[i], nullptr, Result::failed, error);
            } catch (const std::bad_alloc&) {
                handler(sorted[i], nullptr, Result::failed, AVError::make(AVError::unknown, "out of memory"));
            }
        }
    }).detach();
}

void AVAssetImageGenerator::cancelAllCGImageGeneration() {
    ++cancellations;
}
