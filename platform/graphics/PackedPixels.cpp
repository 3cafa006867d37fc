#include "platform/graphics/PackedPixels.h"

#include <algorithm>

std::optional<PackedPixels> PackedPixels::of(const QImage& image) {
    constexpr std::ptrdiff_t shortestRun = 4;
    const qsizetype count = qsizetype(image.width()) * image.height();
    if (image.depth() != 32 || image.bytesPerLine() != 4 * qsizetype(image.width()) || count > 1 << 30)
        return std::nullopt;
    PackedPixels packed;
    packed.size_ = image.size();
    packed.format_ = image.format();
    std::vector<std::uint32_t>& words = packed.words;
    const auto* begin = reinterpret_cast<const std::uint32_t*>(image.constBits());
    const auto *end = begin + count, *written = begin;
    const auto writeEach = [&](const std::uint32_t* until) {
        if (until == written) return;
        words.push_back(std::uint32_t(until - written) << 1);
        words.insert(words.end(), written, until);
    };
    for (const auto* run = begin; run != end;) {
        const auto* next = std::find_if(run, end, [pixel = *run](std::uint32_t other) { return other != pixel; });
        if (next - run >= shortestRun) {
            writeEach(run);
            words.push_back(std::uint32_t(next - run) << 1 | 1);
            words.push_back(*run);
            written = next;
        }
        run = next;
        if (qsizetype(words.size()) + (run - written) > count / 2) return std::nullopt;
    }
    writeEach(end);
    words.shrink_to_fit();
    return packed;
}

QImage PackedPixels::image() const {
    QImage image(size_, format_);
    auto* pixel = reinterpret_cast<std::uint32_t*>(image.bits());
    for (auto word = words.begin(); word != words.end();) {
        const auto count = std::ptrdiff_t(*word >> 1);
        const bool isRun = *word++ & 1;
        pixel = isRun ? std::fill_n(pixel, count, *word) : std::copy_n(word, count, pixel);
        word += isRun ? 1 : count;
    }
    return image;
}
