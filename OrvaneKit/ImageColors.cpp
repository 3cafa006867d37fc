/*
 * Picks a background and three further colours from the pixels of an image. getColors draws the
 * image at the wanted size, counts each exact colour, takes a frequent one as background, and then
 * goes through candidates on the other side of the line between dark and light, the most frequent
 * first. The second getColors does the same work on a global queue.
 */
#include "OrvaneKit/ImageColors.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace {

// 0xRRGGBB
using Color = std::uint32_t;
using Counts = std::unordered_map<Color, int>;

constexpr int redOf(Color color) {
    return int(color >> 16 & 0xFF);
}
constexpr int greenOf(Color color) {
    return int(color >> 8 & 0xFF);
}
constexpr int blueOf(Color color) {
    return int(color & 0xFF);
}

double luma(Color color) {
    return 0.2126 * redOf(color) + 0.7152 * greenOf(color) + 0.0722 * blueOf(color);
}

// Luma runs from 0 to 255, and this is its middle. Pure green has 182 and is light; pure red with
// 54 and pure blue with 18 are dark.
bool isDark(Color color) {
    return luma(color) < 127.5;
}

bool isBlackOrWhite(Color color) {
    const auto [least, most] = std::minmax({redOf(color), greenOf(color), blueOf(color)});
    return least > 232 || most < 23;
}

// Green and blue may each differ from red by at most 7, as the limit is 7.65.
bool isGray(Color color) {
    constexpr double tolerance = 0.03 * 255;
    return std::abs(redOf(color) - greenOf(color)) < tolerance && std::abs(redOf(color) - blueOf(color)) < tolerance;
}

// One channel must differ by at least 64. Two grays are never distinct, not even black and white,
// so at most one gray gets chosen.
bool areDistinct(Color one, Color other) {
    const int difference = std::max({std::abs(redOf(one) - redOf(other)), std::abs(greenOf(one) - greenOf(other)),
                                     std::abs(blueOf(one) - blueOf(other))});
    return difference > 0.25 * 255 && !(isGray(one) && isGray(other));
}

bool areContrasting(Color one, Color other) {
    constexpr double offset = 0.05 * 255;
    const auto [darker, lighter] = std::minmax(luma(one) + offset, luma(other) + offset);
    return lighter / darker > 1.6;
}

// Pale colours get as much colour as it takes to be one.
Color saturated(Color color) {
    constexpr double least = 0.15;
    const UIColor pale(redOf(color) / 255.0, greenOf(color) / 255.0, blueOf(color) / 255.0);
    const UIColor::HSB parts = *pale.hsb();
    // 0xC8B4B4 has a saturation of 0.1 and becomes 0xC8AAAA. Black stays as it is, since no
    // saturation can change it.
    if (parts.saturation >= least || parts.brightness == 0) return color;
    const UIColor strong = UIColor::hsb(parts.hue, least, parts.brightness);
    // What was a whole byte stays one.
    const auto byte = [](double part) { return Color(part * 255 + 1e-6); };
    return byte(strong.red()) << 16 | byte(strong.green()) << 8 | byte(strong.blue());
}

Ref<UIImage> reduced(const Ref<UIImage>& image, ImageColorsQuality quality) {
    CGSize size = image->size();
    // At high, 1000 × 500 becomes 250 × 125. The highest quality has the value 0 and must skip
    // this, or the size would be nothing; 1e-9 keeps an empty image from dividing by zero.
    if (quality != ImageColorsQuality::highest)
        size = size * (double(quality) / std::max({size.width, size.height, 1e-9}));
    return UIGraphicsImageRenderer(size).image([&](CGContext& context) { image->draw(context, {{}, size}); });
}

Counts countColors(const QImage& picture) {
    Counts counts;
    for (int y = 0; y < picture.height(); ++y) {
        const auto* row = reinterpret_cast<const QRgb*>(picture.constScanLine(y));
        for (int x = 0; x < picture.width(); ++x) {
            // Pixels less than about half opaque don't count. The mask drops alpha, so the same
            // colour has one key however opaque it is.
            if (qAlpha(row[x]) >= 127) ++counts[row[x] & 0xFFFFFF];
        }
    }
    return counts;
}

using Counted = std::pair<Color, int>;

void sortByCount(std::vector<Counted>& colors) {
    std::sort(colors.begin(), colors.end(), [](const Counted& one, const Counted& other) {
        // Equal counts are ordered by colour, because the order of an unordered_map is not fixed
        // and the result could vary.
        return one.second != other.second ? one.second > other.second : one.first < other.first;
    });
}

// The most frequent colour. In the place of black or white comes a real colour, if there is almost as much of it.
Color backgroundOf(const Counts& counts, int threshold) {
    std::vector<Counted> frequent;
    std::copy_if(counts.begin(), counts.end(), std::back_inserter(frequent),
                 [&](const Counted& each) { return each.second > threshold; });
    // Nothing above the threshold means black. For 250 rows the threshold is 2, so a colour needs
    // three pixels.
    if (frequent.empty()) return 0;
    sortByCount(frequent);
    const Counted first = frequent.front();
    if (!isBlackOrWhite(first.first)) return first.first;
    for (const auto& [color, count] : frequent) {
        // If white has 1000 pixels, a blue with 400 takes its place, but one with 250 does not. As
        // the list is sorted, nothing after this can qualify either.
        if (double(count) / first.second <= 0.3) break;
        if (!isBlackOrWhite(color)) return color;
    }
    return first.first;
}

UIColor toColor(Color color) {
    return {redOf(color) / 255.0, greenOf(color) / 255.0, blueOf(color) / 255.0};
}

} // namespace

std::optional<ImageColors> getColors(const Ref<UIImage>& image, ImageColorsQuality quality) {
    const auto small = image ? reduced(image, quality) : nullptr;
    if (!small) return {};
    const QImage picture = small->cgImage()->pixels();
    const Counts counts = countColors(picture);
    const Color background = backgroundOf(counts, picture.height() / 100);

    std::vector<Counted> candidates;
    for (const auto& [color, count] : counts) {
        const Color strong = saturated(color);
        // The count is that of the strengthened colour. If the picture doesn't hold it, it is 0
        // and the candidate goes to the end.
        const auto found = counts.find(strong);
        if (isDark(strong) != isDark(background))
            candidates.emplace_back(strong, found == counts.end() ? 0 : found->second);
    }
    sortByCount(candidates);
    std::vector<Color> chosen;
    for (const auto& [color, count] : candidates) {
        // Several pale colours may have become the same one; this also drops such repeats.
        const bool isNew =
            std::all_of(chosen.begin(), chosen.end(), [color](Color other) { return areDistinct(color, other); });
        if (isNew && areContrasting(color, background)) chosen.push_back(color);
        if (chosen.size() == 3) break;
    }
    // Fills what is left with white on a dark background and black on a light one, so the three
    // places read below exist.
    chosen.resize(3, isDark(background) ? 0xFFFFFF : 0);
    return ImageColors{toColor(background), toColor(chosen[0]), toColor(chosen[1]), toColor(chosen[2])};
}

void getColors(const Ref<UIImage>& image, ImageColorsQuality quality,
               std::function<void(const std::optional<ImageColors>&)> completion) {
    // The colours are worked out in the inner closure's capture, thus still on the global queue;
    // only the completion runs on the main one.
    DispatchQueue::global().async(
        [=] { DispatchQueue::main().async([completion, colors = getColors(image, quality)] { completion(colors); }); });
}
