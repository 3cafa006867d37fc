#include "platform/layers/paint.h"

#include "platform/graphics/Blend.h"
#include "platform/graphics/Blur.h"
#include "platform/layers/PixelRow.h"
#include "platform/layers/PixelSource.h"
#include "platform/layers/RasterCache.h"

#include <QPainter>

#include <algorithm>
#include <cmath>

namespace {

// What is being painted on. Groups are canvases on top of the one that will take them.
struct Canvas {
    Bitmap& bitmap;
    const Canvas* below = nullptr;
    // Whether results are kept further out already.
    bool isKept = false;
};

struct Painting {
    QRect page;
    // Glass sees a white page where nothing has been painted.
    bool isPageOpaque;

    void paint(const std::vector<Step>& steps, Canvas& canvas) const;
    void paint(const Step& step, Canvas& canvas) const;
    void fill(const Step& step, const PixelSource& source, const QRect& area, CGBlendMode mode, Bitmap& target) const;
    void fill(const Step& step, const QRect& area, CGBlendMode mode, Canvas& canvas) const;
    Bitmap flattened(const Group& group, const QRect& area, const Canvas& canvas) const;
    Bitmap behind(const QRect& area, const Canvas& canvas) const;
};

void blendRow(CGBlendMode mode, Pixel* below, const Pixel* above, int count) {
    blend(mode, below, above, std::size_t(count));
}

// Cuts one row of ink by the outlines of the step, whose fully covered pixels stay untouched.
void cut(Pixel* row, const Step& step, int y, int begin, int end, int solidBegin, int solidEnd) {
    const auto soften = [&](int from, int to) {
        for (int x = from; x < to; ++x) {
            double coverage = 1;
            for (const Outline* outline : step.outlines)
                coverage *= outline->coverage(x, y);
            const auto factor = std::uint8_t(std::lround(coverage * 255));
            multiply(row + (x - begin), factor, 1);
        }
    };
    soften(begin, solidBegin);
    soften(solidEnd, end);
    if (!step.hole) return;
    const Outline::Span hole = step.hole->span(y, begin, end);
    for (int x = hole.begin; x < hole.end; ++x) {
        if (x == hole.solidBegin && hole.solidEnd > x) {
            std::fill(row + (x - begin), row + (hole.solidEnd - begin), Pixel(0));
            x = hole.solidEnd - 1;
            continue;
        }
        multiply(row + (x - begin), int(std::lround((1 - step.hole->coverage(x, y)) * 255)), 1);
    }
}

void apply(const CAFilter::ColorMatrix& matrix, Bitmap& bitmap) {
    std::array<std::array<float, 5>, 4> m{};
    for (std::size_t row = 0; row < 4; ++row)
        std::copy(matrix[row].begin(), matrix[row].end(), m[row].begin());
    for (int y = bitmap.area.top(); y <= bitmap.area.bottom(); ++y) {
        Pixel* pixel = bitmap.at(bitmap.area.left(), y);
        for (int count = bitmap.area.width(); count > 0; --count, ++pixel) {
            const auto channel = [&](int shift) { return float(int(*pixel >> shift & 255)); };
            const float alpha = channel(24);
            if (alpha == 0) continue;
            const float r = channel(16), g = channel(8), b = channel(0);
            // On premultiplied colours: the constant counts as much as the pixel covers.
            const auto mixed = [&](const std::array<float, 5>& row) {
                return row[0] * r + row[1] * g + row[2] * b + row[3] * alpha + row[4] * alpha;
            };
            const float covered = std::clamp(mixed(m[3]), 0.0f, 255.0f), fade = covered / alpha;
            const auto byte = [&](const std::array<float, 5>& row) {
                return Pixel(std::clamp(mixed(row), 0.0f, alpha) * fade + 0.5f);
            };
            *pixel = Pixel(covered + 0.5f) << 24 | byte(m[0]) << 16 | byte(m[1]) << 8 | byte(m[2]);
        }
    }
}

void apply(const std::vector<PixelFilter>& filters, Bitmap& bitmap, bool isNormalized) {
    for (const PixelFilter& filter : filters) {
        if (filter.sigmaX > 0 || filter.sigmaY > 0) {
            const Blur blur{.sigmaX = filter.sigmaX, .sigmaY = filter.sigmaY, .isNormalized = isNormalized};
            bitmap = blur.of(bitmap, bitmap.area);
        } else {
            apply(filter.matrix, bitmap);
        }
    }
}

Bitmap drawn(const DrawingInk& ink, const QRect& area) {
    Bitmap bitmap(area);
    QPainter painter(&bitmap.image);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.setTransform(ink.toTarget * QTransform::fromTranslate(-area.left(), -area.top()));
    ink.drawing->paint(painter);
    return bitmap;
}

// Whether the ink is worth keeping: flat colours and plain copies are painted as fast as a kept bitmap.
bool isCostly(const Step& step) {
    if (const auto* picture = std::get_if<PictureInk>(&step.ink)) return !PictureSource::isCopy(picture->toPicture);
    return !std::holds_alternative<ColorInk>(step.ink) && !step.readsBelow;
}

void Painting::paint(const std::vector<Step>& steps, Canvas& canvas) const {
    for (const Step& step : steps)
        paint(step, canvas);
}

void Painting::paint(const Step& step, Canvas& canvas) const {
    const QRect area = step.area & canvas.bitmap.area;
    if (area.isEmpty()) return;
    constexpr int worthKeeping = 4096;
    if (!isCostly(step) || canvas.isKept || area.width() * area.height() < worthKeeping) {
        return fill(step, area, step.mode, canvas);
    }
    RasterCache& cache = RasterCache::shared();
    std::optional<Bitmap> ready = cache.find(step.digest, area);
    if (!ready) {
        if (!cache.isWorthKeeping(step.digest)) return fill(step, area, step.mode, canvas);
        ready.emplace(step.area);
        Canvas apart{*ready, nullptr, true};
        fill(step, step.area, CGBlendMode::normal, apart);
        cache.keep(step.digest, *ready);
    }
    for (int y = area.top(); y <= area.bottom(); ++y)
        blendRow(step.mode, canvas.bitmap.at(area.left(), y), std::as_const(*ready).at(area.left(), y), area.width());
}

void Painting::fill(const Step& step, const QRect& area, CGBlendMode mode, Canvas& canvas) const {
    const auto put = [&](const PixelSource& source) { fill(step, source, area, mode, canvas.bitmap); };
    if (const auto* color = std::get_if<ColorInk>(&step.ink)) {
        put(ColorSource(color->color));
    } else if (const auto* picture = std::get_if<PictureInk>(&step.ink)) {
        put(PictureSource(*picture->image, picture->toPicture, picture->part, picture->middle));
    } else if (const auto* gradient = std::get_if<GradientInk>(&step.ink)) {
        put(GradientSource(gradient->gradient, gradient->bounds, gradient->toLayer));
    } else if (const auto* drawing = std::get_if<DrawingInk>(&step.ink)) {
        put(BitmapSource(drawn(*drawing, area)));
    } else if (const auto* glass = std::get_if<BackdropInk>(&step.ink)) {
        const int around = reach(glass->filters);
        Bitmap seen = behind(area.adjusted(-around, -around, around, around) & page, canvas);
        apply(glass->filters, seen, true);
        put(BitmapSource(seen));
    } else {
        put(BitmapSource(flattened(*std::get<std::unique_ptr<Group>>(step.ink), area, canvas)));
    }
}

void Painting::fill(const Step& step, const PixelSource& source, const QRect& area, CGBlendMode mode,
                    Bitmap& target) const {
    std::vector<Pixel> row(std::size_t(area.width()));
    for (int y = area.top(); y <= area.bottom(); ++y) {
        int begin = area.left(), end = area.right() + 1, solidBegin = begin, solidEnd = end;
        for (const Outline* outline : step.outlines) {
            const Outline::Span span = outline->span(y, begin, end);
            begin = span.begin;
            end = span.end;
            solidBegin = std::max(solidBegin, span.solidBegin);
            solidEnd = std::min(solidEnd, span.solidEnd);
        }
        if (begin >= end) continue;
        solidBegin = std::clamp(solidBegin, begin, end);
        solidEnd = std::clamp(solidEnd, solidBegin, end);
        source.read(y, begin, end, row.data());
        cut(row.data(), step, y, begin, end, solidBegin, solidEnd);
        if (step.opacity < 255) multiply(row.data(), step.opacity, end - begin);
        blendRow(mode, target.at(begin, y), row.data(), end - begin);
    }
}

Bitmap Painting::flattened(const Group& group, const QRect& area, const Canvas& canvas) const {
    Bitmap content(group.area);
    Canvas inner{content, &canvas, canvas.isKept};
    paint(group.steps, inner);
    apply(group.filters, content, false);
    Bitmap result = std::move(content);

    if (group.shadow) {
        const GroupShadow& shadow = *group.shadow;
        const Blur blur{.sigmaX = shadow.sigmaX, .sigmaY = shadow.sigmaY, .offset = shadow.offset, .alphaOnly = true};
        Bitmap shape = shadow.shape ? flattened(*shadow.shape, shadow.shape->area, canvas) : result;
        Bitmap below = blur.of(shape, area);
        std::vector<Pixel> color(std::size_t(area.width()));
        for (int y = area.top(); y <= area.bottom(); ++y) {
            std::fill(color.begin(), color.end(), shadow.color);
            Pixel* row = below.at(area.left(), y);
            multiplyByAlpha(color.data(), row, area.width());
            std::copy(color.begin(), color.end(), row);
            const int begin = std::max(area.left(), result.area.left()),
                      end = std::min(area.right(), result.area.right()) + 1;
            if (y < result.area.top() || y > result.area.bottom() || begin >= end) continue;
            blendRow(CGBlendMode::normal, below.at(begin, y), std::as_const(result).at(begin, y), end - begin);
        }
        result = std::move(below);
    }

    if (group.mask) {
        const Bitmap mask = flattened(*group.mask, group.mask->area & result.area, canvas);
        std::vector<Pixel> row(std::size_t(result.area.width()));
        for (int y = result.area.top(); y <= result.area.bottom(); ++y) {
            BitmapSource(mask).read(y, result.area.left(), result.area.right() + 1, row.data());
            multiplyByAlpha(result.at(result.area.left(), y), row.data(), result.area.width());
        }
    }
    return result;
}

// All canvases that are open, from the page up.
Bitmap Painting::behind(const QRect& area, const Canvas& canvas) const {
    if (!canvas.below) {
        Bitmap result(area);
        if (isPageOpaque) result.image.fill(Qt::white);
        const QRect shared = area & canvas.bitmap.area;
        for (int y = shared.top(); y <= shared.bottom(); ++y)
            blendRow(CGBlendMode::normal, result.at(shared.left(), y),
                     std::as_const(canvas.bitmap).at(shared.left(), y), shared.width());
        return result;
    }
    Bitmap result = behind(area, *canvas.below);
    const QRect shared = area & canvas.bitmap.area;
    for (int y = shared.top(); y <= shared.bottom(); ++y)
        blendRow(CGBlendMode::normal, result.at(shared.left(), y), std::as_const(canvas.bitmap).at(shared.left(), y),
                 shared.width());
    return result;
}

} // namespace

void paint(const Scene& scene, Bitmap& target, bool isPageOpaque) {
    Canvas canvas{target};
    Painting{scene.page, isPageOpaque}.paint(scene.steps, canvas);
}
