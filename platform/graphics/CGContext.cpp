/*
 * Paints shapes, images and gradients into a bitmap through one QPainter that lives as long as the
 * context. Each drawing method hands paint() a rectangle and a piece of work. Where Qt has the
 * blend mode and no shadow falls, the work runs straight on that painter; otherwise it fills a
 * picture of its own, which gets its shadow and goes into the bitmap through compose(). State
 * keeps the mode, alpha and shadow beside the painter, so saving and restoring must move both
 * together.
 */
#include "platform/graphics/CGContext.h"

#include "platform/graphics/Blend.h"
#include "platform/graphics/Blur.h"
#include "platform/graphics/CGGradient.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ShrunkRows.h"
#include "platform/graphics/ToQt.h"
#include "platform/graphics/UIImage.h"

#include <QPainter>

#include <numbers>
#include <stdexcept>
#include <vector>

namespace {

// The modes that Qt has and works out as we do. Where they clear or cut, they do so within the painted shape only.
std::optional<QPainter::CompositionMode> compositionMode(CGBlendMode mode) {
    switch (mode) {
    case CGBlendMode::normal:
        return QPainter::CompositionMode_SourceOver;
    case CGBlendMode::clear:
        return QPainter::CompositionMode_Clear;
    case CGBlendMode::copy:
        return QPainter::CompositionMode_Source;
    case CGBlendMode::sourceIn:
        return QPainter::CompositionMode_SourceIn;
    case CGBlendMode::sourceOut:
        return QPainter::CompositionMode_SourceOut;
    case CGBlendMode::sourceAtop:
        return QPainter::CompositionMode_SourceAtop;
    case CGBlendMode::destinationOver:
        return QPainter::CompositionMode_DestinationOver;
    case CGBlendMode::destinationIn:
        return QPainter::CompositionMode_DestinationIn;
    case CGBlendMode::destinationOut:
        return QPainter::CompositionMode_DestinationOut;
    case CGBlendMode::destinationAtop:
        return QPainter::CompositionMode_DestinationAtop;
    case CGBlendMode::xor_:
        return QPainter::CompositionMode_Xor;
    case CGBlendMode::plusLighter:
        return QPainter::CompositionMode_Plus;
    // The modes from multiply to luminosity, plusDarker and those from linearBurn on end here; for
    // paint() the empty answer means the way through blend().
    default:
        return std::nullopt;
    }
}

// The painter's own filter looks at four pixels only.
QImage reducedTo(const QImage& image, double width, double height) {
    // A wanted 50.0004 pixels gives 50, so a rounding error costs no extra pixel, while 50.2 gives
    // 51. A side that would grow keeps its size, and the least is 1.
    const auto reduced = [](int now, double wanted) {
        return wanted < now ? std::max(int(std::ceil(wanted - 0.001)), 1) : now;
    };
    const QSize size(reduced(image.width(), width), reduced(image.height(), height));
    return shrunk(image, size);
}

QGradientStops stops(const CGGradient& gradient, double from, double to) {
    QGradientStops result;
    const std::size_t count = gradient.colors.size();
    for (std::size_t i = 0; i < count; ++i) {
        const double even = count > 1 ? double(i) / double(count - 1) : 0;
        const double location = i < gradient.locations.size() ? gradient.locations[i] : even;
        result.append({std::clamp(from + (to - from) * location, 0.0, 1.0), toQt(gradient.colors[i])});
    }
    // With `from` above `to` the places fall, but the loop below and Qt need them rising.
    if (from > to) std::reverse(result.begin(), result.end());
    // Of two stops at one place Qt would keep the last, and a hard edge would be lost.
    for (qsizetype i = 1; i < result.size(); ++i)
        result[i].first = std::max(result[i].first, std::nextafter(result[i - 1].first, 2));
    // The nudge can push a stop just above 1, where Qt takes none. The first stop was clamped, so
    // it stays.
    while (!result.isEmpty() && result.last().first > 1)
        result.removeLast();
    return result;
}

QImage checked(QImage image) {
    if (image.isNull()) throw std::invalid_argument("a bitmap that cannot be painted on");
    return image;
}

// Straight alpha gets the invalid format, so the QImage made with it is null and checked() throws.
QImage::Format paintableFormat(CGBitmapInfo info) {
    const bool isStraight = info.alpha == CGBitmapInfo::Alpha::first || info.alpha == CGBitmapInfo::Alpha::last;
    return isStraight ? QImage::Format_Invalid : formatOf(info);
}

} // namespace

struct CGContext::State {
    State(QImage bitmap, QImage* target, double scale)
        : own(std::move(bitmap))
        , target(target ? target : &own)
        , scale(scale) {
        if (!painter.begin(this->target)) throw std::invalid_argument("a bitmap that cannot be painted on");
        painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
        painter.scale(scale, scale);
    }

    // The bounds of the clip in pixels, rounded outwards. A turned or curved clip gives the box
    // around it, so its exact edge is left to the painter.
    QRect visiblePixels() const {
        if (!painter.hasClipping()) return target->rect();
        return painter.transform().mapRect(painter.clipBoundingRect()).toAlignedRect() & target->rect();
    }

    // Offset and blur are multiplied by `scale` but not by later transforms: a blur of 10 at scale
    // 2 gives a sigma of 10 pixels.
    struct Shadow {
        CGSize offset;
        double blur = 0;
        UIColor color;
    };
    struct Graphics {
        CGBlendMode mode = CGBlendMode::normal;
        double alpha = 1;
        CGInterpolationQuality quality = CGInterpolationQuality::default_;
        Shadow shadow;
    };

    // Stays null when the caller brings a QImage. It must stand before `painter`: members are
    // destroyed in reverse, and the painter has to end before its image goes.
    QImage own;
    QImage* target;
    double scale;
    QPainter painter;
    Graphics now;
    std::vector<Graphics> saved;
};

CGContext::CGContext(int width, int height, CGBitmapInfo info) {
    QImage bitmap = checked(QImage(width, height, paintableFormat(info)));
    bitmap.fill(Qt::transparent);
    state = std::make_unique<State>(std::move(bitmap), nullptr, 1);
}

// The caller's image is painted on in place, over what it already shows, and must outlive the
// context.
CGContext::CGContext(QImage& target, double scale)
    : state(std::make_unique<State>(QImage(), &target, scale)) {}

// QImage wraps this memory without copying it, so it must outlive the context, and its present
// pixels are the backdrop.
CGContext::CGContext(void* memory, int width, int height, qsizetype bytesPerRow, CGBitmapInfo info)
    : state(std::make_unique<State>(
          checked(QImage(static_cast<uchar*>(memory), width, height, bytesPerRow, paintableFormat(info))), nullptr,
          1)) {}

CGContext::~CGContext() = default;

void CGContext::saveGState() {
    state->painter.save();
    state->saved.push_back(state->now);
}

void CGContext::restoreGState() {
    // One restore too many does nothing, so `saved` stays as deep as the painter's own stack.
    if (state->saved.empty()) return;
    state->painter.restore();
    state->now = state->saved.back();
    state->saved.pop_back();
}

void CGContext::translateBy(double x, double y) {
    state->painter.translate(x, y);
}

void CGContext::scaleBy(double x, double y) {
    state->painter.scale(x, y);
}

void CGContext::rotate(double angle) {
    concatenate(CGAffineTransform::rotation(angle));
}

// The new transform applies first and the earlier ones after it: a move by 10 and then a scaling
// by 2 take 5 to 20.
void CGContext::concatenate(const CGAffineTransform& transform) {
    state->painter.setTransform(toQt(transform), true);
}

CGAffineTransform CGContext::ctm() const {
    return fromQt(state->painter.transform());
}

void CGContext::clip(const CGRect& rect) {
    state->painter.setClipRect(toQt(rect), Qt::IntersectClip);
}

void CGContext::clip(const CGPath& path, FillRule rule) {
    state->painter.setClipPath(toQt(path, rule), Qt::IntersectClip);
}

CGRect CGContext::boundingBoxOfClip() const {
    const CGRect all = applying(CGRect(0, 0, width(), height()), ctm().inverted());
    return state->painter.hasClipping() ? all.intersection(fromQt(state->painter.clipBoundingRect())) : all;
}

void CGContext::setBlendMode(CGBlendMode mode) {
    state->now.mode = mode;
    // For a mode that Qt lacks the painter stays at SourceOver, and paint() goes by `now.mode`
    // instead.
    state->painter.setCompositionMode(compositionMode(mode).value_or(QPainter::CompositionMode_SourceOver));
}

CGBlendMode CGContext::blendMode() const {
    return state->now.mode;
}

void CGContext::setAlpha(double alpha) {
    state->now.alpha = std::clamp(alpha, 0.0, 1.0);
    state->painter.setOpacity(state->now.alpha);
}

void CGContext::setShouldAntialias(bool antialias) {
    state->painter.setRenderHint(QPainter::Antialiasing, antialias);
}

void CGContext::setInterpolationQuality(CGInterpolationQuality quality) {
    state->now.quality = quality;
    state->painter.setRenderHint(QPainter::SmoothPixmapTransform, quality != CGInterpolationQuality::none);
}

void CGContext::setShadow(CGSize offset, double blur, const UIColor& color) {
    state->now.shadow = {offset, blur, color};
}

void CGContext::fill(const CGRect& rect, const UIColor& color) {
    paint(rect, [&](QPainter& painter) { painter.fillRect(toQt(rect), brush(color)); });
}

void CGContext::fill(const CGPath& path, const UIColor& color, FillRule rule) {
    paint(path.controlPointBox(), [&](QPainter& painter) { painter.fillPath(toQt(path, rule), brush(color)); });
}

void CGContext::stroke(const CGPath& path, const UIColor& color, const StrokeStyle& style) {
    // What lies outside of the bounds may be cut off in paint(), so they must hold the longest
    // tip: width 4 and miter limit 10 add 40 on each side.
    const double reach = style.lineWidth * (style.join == LineJoin::miter ? std::max(style.miterLimit, 1.5) : 1);
    paint(path.controlPointBox().insetBy(-reach, -reach),
          [&](QPainter& painter) { painter.strokePath(toQt(path), toQt(style, brush(color))); });
}

void CGContext::clear(const CGRect& rect) {
    saveGState();
    setBlendMode(CGBlendMode::clear);
    // With an opacity of 0.5, Qt's Clear would leave half of what was there.
    setAlpha(1);
    fill(rect, UIColor::clear());
    restoreGState();
}

void CGContext::draw(const Ref<CGImage>& image, const CGRect& rect) {
    if (!image || rect.isEmpty()) return;
    const CGAffineTransform t = ctm();
    // The lengths of the transformed axes give the size in pixels whatever the rotation: 100 units
    // at scale 2 ask for 200 pixels.
    const QImage pixels =
        state->now.quality == CGInterpolationQuality::none
            ? image->pixels()
            : reducedTo(image->pixels(), std::hypot(t.a, t.b) * rect.width(), std::hypot(t.c, t.d) * rect.height());
    paint(rect, [&](QPainter& painter) { painter.drawImage(toQt(rect), pixels); });
}

void CGContext::drawLinearGradient(const CGGradient& gradient, CGPoint start, CGPoint end) {
    const double length = distance(start, end);
    const CGRect visible = boundingBoxOfClip();
    if (length == 0 || visible.isEmpty()) return;
    // The strip between the two ends, wide enough to leave the visible part.
    const double reach =
        distance(start, {visible.midX(), visible.midY()}) + std::hypot(visible.width(), visible.height());
    // `across` is `along` turned by a right angle and stretched to `reach`: (30, 40) with a reach
    // of 200 gives (-160, 120).
    const CGPoint along = end - start, across = CGPoint{-along.y, along.x} * (reach / length);
    CGPath strip;
    strip.move(start - across);
    strip.addLine(end - across);
    strip.addLine(end + across);
    strip.addLine(start + across);
    strip.closeSubpath();

    QLinearGradient colors(toQt(start), toQt(end));
    colors.setStops(stops(gradient, 0, 1));
    paint(strip.boundingBox(), [&](QPainter& painter) { painter.fillPath(toQt(strip), colors); });
}

void CGContext::drawRadialGradient(const CGGradient& gradient, CGPoint center, double startRadius, double endRadius) {
    const double outer = std::max(startRadius, endRadius);
    if (outer <= 0 || startRadius == endRadius) return;
    const auto circle = [&](double radius) {
        return CGPath::oval({center.x - radius, center.y - radius, 2 * radius, 2 * radius});
    };
    CGPath ring = circle(outer);
    if (std::min(startRadius, endRadius) > 0) ring.append(circle(std::min(startRadius, endRadius)));

    QRadialGradient colors(toQt(center), outer);
    // Qt counts places from the centre to `outer`: radii 50 and 200 give 0.25 to 1. The other way
    // round they give 1 to 0.25, which stops() reverses.
    colors.setStops(stops(gradient, startRadius / outer, endRadius / outer));
    paint(ring.boundingBox(), [&](QPainter& painter) { painter.fillPath(toQt(ring, FillRule::evenOdd), colors); });
}

// `bounds` must cover all that `work` draws, in units of the current transform. `work` must use
// the painter it is given, which may be the context's own or that of a picture apart.
void CGContext::paint(const CGRect& bounds, const std::function<void(QPainter&)>& work) {
    QPainter& painter = state->painter;
    const auto& [mode, alpha, quality, shadow] = state->now;
    const bool isBlend = mode == CGBlendMode::normal || !compositionMode(mode);
    // The modes that Qt works out itself, apart from normal, throw no shadow.
    const bool hasShadow = shadow.color.alpha() > 0 && isBlend;
    if (compositionMode(mode) && !hasShadow) {
        painter.save();
        work(painter);
        painter.restore();
        return;
    }

    // Painted apart first. What lies outside of the clip may still throw its shadow inside.
    const QRect visible = state->visiblePixels();
    const QPointF offset = QPointF(shadow.offset.width, shadow.offset.height) * state->scale;
    const double sigma = shadow.blur / 2 * state->scale;
    const auto grown = [reach = blurReach(sigma)](const QRect& area) {
        return area.adjusted(-reach, -reach, reach, reach);
    };
    // A shape with a visible shadow may lie against the offset, as far off as the blur reaches:
    // with pixels 0 to 99 visible, an offset of 20 and a reach of 8, painting covers -28 to 99.
    const QRect seen = hasShadow ? visible | grown(visible.translated((-offset).toPoint())) : visible;
    const QRectF shape = painter.transform().mapRect(toQt(bounds)) & QRectF(seen);
    if (shape.isEmpty()) return;
    Bitmap picture(shape.toAlignedRect());
    QPainter apart(&picture.image);
    apart.setRenderHints(painter.renderHints());
    apart.setTransform(painter.transform() * QTransform::fromTranslate(-picture.area.x(), -picture.area.y()));
    // Clip, alpha and blend mode are not set on this painter, since compose() applies them once to
    // the finished picture.
    work(apart);
    apart.end();

    if (!hasShadow) return compose(picture);

    // Both become one picture before they are blended, else the shadow would show through.
    const QRect area = (picture.area | grown(picture.area.translated(offset.toPoint()))) & visible;
    if (area.isEmpty()) return;
    Bitmap both = Blur{.sigmaX = sigma, .sigmaY = sigma, .offset = offset, .alphaOnly = true}.of(picture, area);
    QPainter joining(&both.image);
    // SourceIn gives the blurred alpha its colour without changing the shape; the picture then
    // goes over it.
    joining.setCompositionMode(QPainter::CompositionMode_SourceIn);
    joining.fillRect(both.image.rect(), toQt(shadow.color));
    joining.setCompositionMode(QPainter::CompositionMode_SourceOver);
    joining.drawImage(picture.area.topLeft() - area.topLeft(), picture.image);
    joining.end();
    compose(both);
}

// Puts a picture of pixels into the bitmap, with the blend mode, alpha and clip of the moment.
void CGContext::compose(const Bitmap& picture) {
    QPainter& painter = state->painter;
    painter.save();
    painter.resetTransform();
    if (state->now.mode == CGBlendMode::normal) {
        painter.drawImage(picture.area.topLeft(), picture.image);
    } else if (const QRect area = picture.area & state->visiblePixels(); !area.isEmpty()) {
        // Blending can write straight into the bitmap if its layout is the one that blend() reads
        // and no clip has to be kept.
        const bool isDirect = state->target->format() == QImage::Format_ARGB32_Premultiplied && !painter.hasClipping();
        QImage copy =
            isDirect ? QImage() : state->target->copy(area).convertToFormat(QImage::Format_ARGB32_Premultiplied);
        for (int y = area.top(); y <= area.bottom(); ++y) {
            uchar* backdrop = isDirect ? state->target->scanLine(y) + 4 * area.left() : copy.scanLine(y - area.top());
            blend(state->now.mode, reinterpret_cast<Pixel*>(backdrop), picture.at(area.left(), y),
                  std::size_t(area.width()), float(state->now.alpha));
        }
        // Only the painter knows the clip and the other layouts.
        if (!isDirect) {
            // The copy already holds both alpha and backdrop. A second alpha of 0.5 would leave a
            // quarter of the effect, and SourceOver would count the backdrop twice.
            painter.setOpacity(1);
            painter.setCompositionMode(QPainter::CompositionMode_Source);
            painter.drawImage(area.topLeft(), copy);
        }
    }
    painter.restore();
}

QBrush CGContext::brush(const UIColor& color) const {
    QBrush result = ::brush(color);
    if (color.isPattern()) {
        // Qt runs a brush through the painter's transform as well. The inverse cancels that, so
        // the pattern stays fixed to the bitmap: at scale 2, what ::brush() puts at 8 falls on
        // pixel 16, however the context was moved.
        result.setTransform(result.transform() * QTransform::fromScale(state->scale, state->scale) *
                            state->painter.transform().inverted());
    }
    return result;
}

int CGContext::width() const {
    return state->target->width();
}

int CGContext::height() const {
    return state->target->height();
}

Ref<CGImage> CGContext::makeImage() const {
    // A deep copy, so later painting does not change the image. If both shared their pixels,
    // scanLine() in compose() would detach the target from the memory that the running painter
    // holds.
    return make<CGImage>(state->target->copy());
}
