#include "platform/media/Interlacing.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <vector>

namespace {

template <class Sample>
const Sample* rowOf(const AVFrame& frame, int plane, int y) {
    return reinterpret_cast<const Sample*>(frame.data[plane] + std::ptrdiff_t(y) * frame.linesize[plane]);
}

// Rows above and below belong to the moment that stays. A comb is a row that differs from both of them and is like its
// own neighbours two rows on.
template <class Sample>
void fillCombs(const AVFrame& frame, AVFrame& filled, int plane, int width, int height, int threshold) {
    const int first = frame.top_field_first ? 1 : 0;
    std::vector<std::uint8_t> isComb(std::size_t(width) + 2);
    for (int y = first; y < height; y += 2) {
        const auto row = [&](int at) {
            if (at < 0) at += 2;
            if (at >= height) at -= 2;
            return rowOf<Sample>(frame, plane, at);
        };
        const Sample *above = row(y - 1), *below = row(y + 1), *own = row(y), *before = row(y - 2), *after = row(y + 2);
        for (int x = 0; x < width; ++x) {
            const int up = own[x] - above[x], down = own[x] - below[x];
            isComb[std::size_t(x) + 1] =
                (up > 0) == (down > 0) && std::min(std::abs(up), std::abs(down)) > threshold &&
                std::abs(before[x] + 4 * own[x] + after[x] - 3 * (above[x] + below[x])) > 6 * threshold;
        }
        auto* const target = reinterpret_cast<Sample*>(filled.data[plane] + std::ptrdiff_t(y) * filled.linesize[plane]);
        for (int x = 0; x < width; ++x) {
            // The soft rim of what moved counts along.
            const std::uint8_t* const near = isComb.data() + x;
            if (near[0] | near[1] | near[2]) target[x] = Sample((above[x] + below[x] + 1) / 2);
        }
    }
}

} // namespace

bool Interlacing::isStoredIn(const AVFrame& frame) {
    return frame.interlaced_frame && frame.height >= 4;
}

ffmpeg::Frame Interlacing::withoutCombs(const AVFrame& frame) {
    const AVPixFmtDescriptor* const pixels = av_pix_fmt_desc_get(AVPixelFormat(frame.format));
    if (!pixels || !(pixels->flags & AV_PIX_FMT_FLAG_PLANAR) ||
        pixels->flags & (AV_PIX_FMT_FLAG_RGB | AV_PIX_FMT_FLAG_BE) || pixels->nb_components != 3 ||
        pixels->comp[1].plane == pixels->comp[2].plane)
        return nullptr;
    ffmpeg::Frame filled(av_frame_clone(&frame));
    if (!filled || av_frame_make_writable(filled.get()) < 0) return nullptr;
    for (int plane = 0; plane < 3; ++plane) {
        const int width = plane ? AV_CEIL_RSHIFT(frame.width, pixels->log2_chroma_w) : frame.width;
        const int height = plane ? AV_CEIL_RSHIFT(frame.height, pixels->log2_chroma_h) : frame.height;
        const int depth = pixels->comp[plane].depth, threshold = 10 << (depth - 8);
        if (depth == 8)
            fillCombs<std::uint8_t>(frame, *filled, plane, width, height, threshold);
        else
            fillCombs<std::uint16_t>(frame, *filled, plane, width, height, threshold);
    }
    return filled;
}
