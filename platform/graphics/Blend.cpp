#include "platform/graphics/Blend.h"

#include "platform/graphics/Pixel.h"

#include <algorithm>
#include <cmath>

namespace {

// A short run of pixels, channel by channel, in 0…1 and premultiplied: loops over it become vector instructions.
struct Run {
    static constexpr int length = 64;
    float red[length], green[length], blue[length], alpha[length];
};

#define INLINE [[gnu::always_inline]] inline

INLINE void load(Run& run, const std::uint32_t* pixels, int count, float factor) {
    factor /= 255;
    for (int i = 0; i < count; ++i) {
        const std::uint32_t pixel = pixels[i];
        run.red[i] = static_cast<float>(static_cast<int>(pixel >> 16 & 255)) * factor;
        run.green[i] = static_cast<float>(static_cast<int>(pixel >> 8 & 255)) * factor;
        run.blue[i] = static_cast<float>(static_cast<int>(pixel & 255)) * factor;
        run.alpha[i] = static_cast<float>(static_cast<int>(pixel >> 24)) * factor;
    }
}

INLINE void store(std::uint32_t* pixels, const Run& run, int count) {
    const auto byte = [](float value) { return static_cast<std::uint32_t>(static_cast<int>(value * 255 + 0.5f)); };
    for (int i = 0; i < count; ++i) {
        // A colour above its alpha would overflow in whoever paints with it next.
        const float alpha = std::min(std::max(run.alpha[i], 0.0f), 1.0f);
        const auto color = [&](float value) { return byte(std::min(std::max(value, 0.0f), alpha)); };
        pixels[i] = byte(alpha) << 24 | color(run.red[i]) << 16 | color(run.green[i]) << 8 | color(run.blue[i]);
    }
}

INLINE void load(Run& run, const ChannelRows& rows, std::size_t first, int count) {
    for (int i = 0; i < count; ++i) {
        const std::size_t at = first + static_cast<std::size_t>(i);
        const float alpha = std::min(std::max(rows.alpha[at], 0.0f), 1.0f);
        const auto color = [&](float value) { return std::min(std::max(value, 0.0f), alpha); };
        run.red[i] = color(rows.red[at]);
        run.green[i] = color(rows.green[at]);
        run.blue[i] = color(rows.blue[at]);
        run.alpha[i] = alpha;
    }
}

INLINE void store(const ChannelRows& rows, std::size_t first, const Run& run, int count) {
    for (int i = 0; i < count; ++i) {
        const std::size_t at = first + static_cast<std::size_t>(i);
        rows.red[at] = run.red[i];
        rows.green[at] = run.green[i];
        rows.blue[at] = run.blue[i];
        rows.alpha[at] = run.alpha[i];
    }
}

// Porter and Duff: each side counts as far as the factors say, which depend on the alpha of the other.
template <class Factors>
INLINE void compose(Run& backdrop, const Run& source, Factors factors) {
    for (int i = 0; i < Run::length; ++i) {
        const auto [ofSource, ofBackdrop] = factors(source.alpha[i], backdrop.alpha[i]);
        backdrop.red[i] = source.red[i] * ofSource + backdrop.red[i] * ofBackdrop;
        backdrop.green[i] = source.green[i] * ofSource + backdrop.green[i] * ofBackdrop;
        backdrop.blue[i] = source.blue[i] * ofSource + backdrop.blue[i] * ofBackdrop;
        backdrop.alpha[i] = source.alpha[i] * ofSource + backdrop.alpha[i] * ofBackdrop;
    }
}

// Modes that treat each channel alone. `mix(s, sa, b, ba)` gives the blended colour times both alphas, out of
// premultiplied values: for most modes that spares the division.
template <class Mix>
INLINE void blendChannels(Run& backdrop, const Run& source, Mix mix) {
    for (int i = 0; i < Run::length; ++i) {
        const float sa = source.alpha[i], ba = backdrop.alpha[i];
        const auto channel = [&](float s, float b) { return s * (1 - ba) + b * (1 - sa) + mix(s, sa, b, ba); };
        backdrop.red[i] = channel(source.red[i], backdrop.red[i]);
        backdrop.green[i] = channel(source.green[i], backdrop.green[i]);
        backdrop.blue[i] = channel(source.blue[i], backdrop.blue[i]);
        backdrop.alpha[i] = sa + ba - sa * ba;
    }
}

struct Color {
    float red, green, blue;
};

INLINE float luminosity(Color c) {
    return 0.3f * c.red + 0.59f * c.green + 0.11f * c.blue;
}
INLINE float lowest(Color c) {
    return std::min(std::min(c.red, c.green), c.blue);
}
INLINE float highest(Color c) {
    return std::max(std::max(c.red, c.green), c.blue);
}
INLINE float saturation(Color c) {
    return highest(c) - lowest(c);
}

INLINE Color withSaturation(Color c, float wanted) {
    const float low = lowest(c), range = highest(c) - low;
    const float factor = range > 0 ? wanted / range : 0;
    return {(c.red - low) * factor, (c.green - low) * factor, (c.blue - low) * factor};
}

// Moved to the wanted luminosity; what then lies outside of 0…1 is drawn towards grey.
INLINE Color withLuminosity(Color c, float wanted) {
    const float shift = wanted - luminosity(c);
    const float low = lowest(c) + shift, high = highest(c) + shift;
    const float fromBelow = low < 0 ? wanted / (wanted - low) : 1;
    const float fromAbove = high > 1 ? (1 - wanted) / (high - wanted) : 1;
    const float factor = fromBelow * fromAbove;
    const auto channel = [&](float value) { return wanted + (value + shift - wanted) * factor; };
    return {channel(c.red), channel(c.green), channel(c.blue)};
}

// Modes that look at the whole colour: `mix(source, backdrop)` works on straight colours.
template <class Mix>
INLINE void blendColors(Run& backdrop, const Run& source, Mix mix) {
    for (int i = 0; i < Run::length; ++i) {
        const float sa = source.alpha[i], ba = backdrop.alpha[i];
        const float perSource = sa > 0 ? 1 / sa : 0, perBackdrop = ba > 0 ? 1 / ba : 0;
        const Color mixed =
            mix(Color{source.red[i] * perSource, source.green[i] * perSource, source.blue[i] * perSource},
                Color{backdrop.red[i] * perBackdrop, backdrop.green[i] * perBackdrop, backdrop.blue[i] * perBackdrop});
        const float both = sa * ba;
        backdrop.red[i] = source.red[i] * (1 - ba) + backdrop.red[i] * (1 - sa) + mixed.red * both;
        backdrop.green[i] = source.green[i] * (1 - ba) + backdrop.green[i] * (1 - sa) + mixed.green * both;
        backdrop.blue[i] = source.blue[i] * (1 - ba) + backdrop.blue[i] * (1 - sa) + mixed.blue * both;
        backdrop.alpha[i] = sa + ba - both;
    }
}

INLINE float hardLight(float s, float sa, float b, float ba) {
    return 2 * s <= sa ? 2 * s * b : sa * ba - 2 * (ba - b) * (sa - s);
}

INLINE float dodge(float s, float sa, float b, float ba) {
    const float lit = sa > s ? std::min(sa * ba, b * sa * sa / (sa - s)) : sa * ba;
    return b > 0 ? lit : 0;
}

INLINE float burn(float s, float sa, float b, float ba) {
    const float burnt = s > 0 ? sa * ba - std::min(sa * ba, (ba - b) * sa * sa / s) : 0;
    return b < ba ? burnt : sa * ba;
}

INLINE float softLight(float s, float sa, float b, float ba) {
    const float straight = ba > 0 ? b / ba : 0;
    const float lifted = straight <= 0.25f ? ((16 * straight - 12) * straight + 4) * straight : std::sqrt(straight);
    const float towards = 2 * s <= sa ? b * (1 - straight) : ba * (lifted - straight);
    return b * sa + (2 * s - sa) * towards;
}

INLINE void blendRun(CGBlendMode mode, Run& backdrop, const Run& source) {
    struct Factors {
        float source, backdrop;
    };
    using Mode = CGBlendMode;
    switch (mode) {
    case Mode::normal:
        return compose(backdrop, source, [](float sa, float) { return Factors{1, 1 - sa}; });
    case Mode::clear:
        return compose(backdrop, source, [](float, float) { return Factors{0, 0}; });
    case Mode::copy:
        return compose(backdrop, source, [](float, float) { return Factors{1, 0}; });
    case Mode::sourceIn:
        return compose(backdrop, source, [](float, float ba) { return Factors{ba, 0}; });
    case Mode::sourceOut:
        return compose(backdrop, source, [](float, float ba) { return Factors{1 - ba, 0}; });
    case Mode::sourceAtop:
        return compose(backdrop, source, [](float sa, float ba) { return Factors{ba, 1 - sa}; });
    case Mode::destinationOver:
        return compose(backdrop, source, [](float, float ba) { return Factors{1 - ba, 1}; });
    case Mode::destinationIn:
        return compose(backdrop, source, [](float sa, float) { return Factors{0, sa}; });
    case Mode::destinationOut:
        return compose(backdrop, source, [](float sa, float) { return Factors{0, 1 - sa}; });
    case Mode::destinationAtop:
        return compose(backdrop, source, [](float sa, float ba) { return Factors{1 - ba, sa}; });
    case Mode::xor_:
        return compose(backdrop, source, [](float sa, float ba) { return Factors{1 - ba, 1 - sa}; });
    case Mode::plusLighter:
        return compose(backdrop, source, [](float, float) { return Factors{1, 1}; });
    case Mode::plusDarker:
        for (int i = 0; i < Run::length; ++i) {
            const float sa = source.alpha[i], ba = backdrop.alpha[i], alpha = std::min(sa + ba, 1.0f);
            const auto channel = [&](float s, float b) { return alpha - (sa - s) - (ba - b); };
            backdrop.red[i] = channel(source.red[i], backdrop.red[i]);
            backdrop.green[i] = channel(source.green[i], backdrop.green[i]);
            backdrop.blue[i] = channel(source.blue[i], backdrop.blue[i]);
            backdrop.alpha[i] = alpha;
        }
        return;

    case Mode::multiply:
        return blendChannels(backdrop, source, [](float s, float, float b, float) { return s * b; });
    case Mode::screen:
        return blendChannels(backdrop, source,
                             [](float s, float sa, float b, float ba) { return s * ba + b * sa - s * b; });
    case Mode::overlay:
        return blendChannels(backdrop, source,
                             [](float s, float sa, float b, float ba) { return hardLight(b, ba, s, sa); });
    case Mode::darken:
        return blendChannels(backdrop, source,
                             [](float s, float sa, float b, float ba) { return std::min(s * ba, b * sa); });
    case Mode::lighten:
        return blendChannels(backdrop, source,
                             [](float s, float sa, float b, float ba) { return std::max(s * ba, b * sa); });
    case Mode::colorDodge:
        return blendChannels(backdrop, source, [](auto... values) { return dodge(values...); });
    case Mode::colorBurn:
        return blendChannels(backdrop, source, [](auto... values) { return burn(values...); });
    case Mode::softLight:
        return blendChannels(backdrop, source, [](auto... values) { return softLight(values...); });
    case Mode::hardLight:
        return blendChannels(backdrop, source, [](auto... values) { return hardLight(values...); });
    case Mode::difference:
        return blendChannels(backdrop, source,
                             [](float s, float sa, float b, float ba) { return std::abs(s * ba - b * sa); });
    case Mode::exclusion:
        return blendChannels(backdrop, source,
                             [](float s, float sa, float b, float ba) { return s * ba + b * sa - 2 * s * b; });
    case Mode::linearBurn:
        return blendChannels(backdrop, source, [](float s, float sa, float b, float ba) {
            return std::max(s * ba + b * sa - sa * ba, 0.0f);
        });
    case Mode::linearDodge:
        return blendChannels(backdrop, source,
                             [](float s, float sa, float b, float ba) { return std::min(s * ba + b * sa, sa * ba); });
    case Mode::linearLight:
        return blendChannels(backdrop, source, [](float s, float sa, float b, float ba) {
            return std::min(std::max(2 * s * ba + b * sa - sa * ba, 0.0f), sa * ba);
        });
    case Mode::vividLight:
        return blendChannels(backdrop, source, [](float s, float sa, float b, float ba) {
            return 2 * s <= sa ? burn(2 * s, sa, b, ba) : dodge(2 * s - sa, sa, b, ba);
        });
    case Mode::pinLight:
        return blendChannels(backdrop, source, [](float s, float sa, float b, float ba) {
            return std::max(std::min(b * sa, 2 * s * ba), 2 * s * ba - sa * ba);
        });
    case Mode::subtract:
        return blendChannels(backdrop, source,
                             [](float s, float sa, float b, float ba) { return std::max(b * sa - s * ba, 0.0f); });
    case Mode::divide:
        return blendChannels(backdrop, source, [](float s, float sa, float b, float ba) {
            const float quotient = s > 0 ? std::min(sa * ba, b * sa * sa / s) : sa * ba;
            return b > 0 ? quotient : 0;
        });

    case Mode::hue:
        return blendColors(backdrop, source, [](Color s, Color b) {
            return withLuminosity(withSaturation(s, saturation(b)), luminosity(b));
        });
    case Mode::saturation:
        return blendColors(backdrop, source, [](Color s, Color b) {
            return withLuminosity(withSaturation(b, saturation(s)), luminosity(b));
        });
    case Mode::color:
        return blendColors(backdrop, source, [](Color s, Color b) { return withLuminosity(s, luminosity(b)); });
    case Mode::luminosity:
        return blendColors(backdrop, source, [](Color s, Color b) { return withLuminosity(b, luminosity(s)); });
    }
}

// By far the most common case: whole numbers are exact here, and many times as fast.
[[gnu::target_clones("avx2", "default")]]
void putOver(Pixel* backdrop, const Pixel* source, std::size_t count) {
    for (std::size_t i = 0; i < count; ++i)
        backdrop[i] = source[i] + scaled(backdrop[i], 255 - (source[i] >> 24));
}

} // namespace

// Built twice: the loader takes the wide registers where the processor has them. Both give the same pixels.
[[gnu::target_clones("avx2", "default")]]
void blend(CGBlendMode mode, std::uint32_t* backdrop, const std::uint32_t* source, std::size_t count, float opacity) {
    if (mode == CGBlendMode::normal && opacity == 1) return putOver(backdrop, source, count);
    Run below{}, above{};
    for (std::size_t done = 0; done < count; done += Run::length) {
        const int length = static_cast<int>(std::min<std::size_t>(count - done, Run::length));
        load(below, backdrop + done, length, 1);
        load(above, source + done, length, opacity);
        blendRun(mode, below, above);
        store(backdrop + done, below, length);
    }
}

[[gnu::target_clones("avx2", "default")]]
void blend(CGBlendMode mode, const ChannelRows& backdrop, const ChannelRows& source, std::size_t count) {
    Run below{}, above{};
    for (std::size_t done = 0; done < count; done += Run::length) {
        const int length = static_cast<int>(std::min<std::size_t>(count - done, Run::length));
        load(below, backdrop, done, length);
        load(above, source, done, length);
        blendRun(mode, below, above);
        store(backdrop, done, below, length);
    }
}
