/*
 * Keeps a selection as layers of white on clear ground and draws a new picture for each change
 * instead of painting into an old one. That lets the undo steps share pictures with the present
 * layers. Changes go through show(), which also joins subject and brush into the composite that is
 * shown, asked about and exported. A caller makes its changes first and calls pushSnapshot()
 * afterwards, since a snapshot holds the state that a step has led to.
 */
#include "PhotoEditorKit/MaskCanvas.h"

#include "platform/filters/CIImage.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGGradient.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"

namespace {

// The empty canvas at the start is an entry too, so 24 of them allow 23 steps back.
constexpr std::size_t mostSteps = 24;
// The dab is drawn once at this size and scaled to each brush. The spacing is a part of the
// radius.
constexpr double stampSize = 128, spacing = 0.24;
// Fainter than this is not meant.
constexpr int faintest = 3;

// A soft round dab.
const UIImage& stamp() {
    static const Ref<UIImage> dab = UIGraphicsImageRenderer({stampSize, stampSize}, 1).image([](CGContext& context) {
        const CGPoint middle{stampSize / 2, stampSize / 2};
        context.drawRadialGradient({{UIColor::white(), UIColor::gray(1, 0)}}, middle, 0, stampSize / 2);
    });
    return *dab;
}

// With radius 10 the dabs are 2.4 apart, so a way of 6 gets them at 0, 2.4, 4.8 and 6. The step is
// at least one pixel, without which a radius of 0 would never reach the end. A mere tap gives one
// point.
std::vector<CGPoint> pointsBetween(CGPoint from, CGPoint to, double radius) {
    std::vector points{from};
    const double way = distance(from, to), step = std::max(radius * spacing, 1.0);
    for (double done = step; done < way; done += step)
        points.push_back(from + (to - from) * (done / way));
    if (way > 0) points.push_back(to);
    return points;
}

void drawStroke(CGContext& context, CGPoint from, CGPoint to, double radius, CGBlendMode mode) {
    for (const CGPoint point : pointsBetween(from, to, radius))
        stamp().draw(context, {point.x - radius, point.y - radius, 2 * radius, 2 * radius}, mode);
}

// White or black, without what is selected all the same.
Ref<UIImage> sparedBeside(const QImage& selected, const Ref<UIImage>& spared) {
    if (!spared) return nullptr;
    // Higher than the limit for being selected, so soft edges are not spared. An alpha of 200 on
    // unselected ground gives 255; an alpha of 100 gives 0.
    constexpr int mostly = 127;
    const QImage soft = spared->cgImage()->pixels();
    QImage hard(selected.size(), QImage::Format_Grayscale8);
    for (int y = 0; y < soft.height(); ++y) {
        const auto* from = reinterpret_cast<const QRgb*>(soft.constScanLine(y));
        const uchar* other = selected.constScanLine(y);
        uchar* to = hard.scanLine(y);
        for (int x = 0; x < soft.width(); ++x)
            to[x] = qAlpha(from[x]) > mostly && !other[x] ? 255 : 0;
    }
    return make<UIImage>(make<CGImage>(hard));
}

} // namespace

MaskCanvas::MaskCanvas(CGSize imageSize, double maxSide) {
    // Never enlarges. 4000 by 3000 with a limit of 1024 gives 1024 by 768. The 1.0 prevents a
    // division by zero, and each side keeps at least one pixel.
    const double scale = std::min(maxSide / std::max({imageSize.width, imageSize.height, 1.0}), 1.0);
    extent = {std::max(std::round(imageSize.width * scale), 1.0), std::max(std::round(imageSize.height * scale), 1.0)};
}

Ref<UIImage> MaskCanvas::painted(const std::function<void(CGContext&)>& draw) const {
    return UIGraphicsImageRenderer(extent, 1).image(draw);
}

void MaskCanvas::show(const Layers& next) {
    layers = next;
    const auto& [subject, brush, spared] = layers;
    // A single layer is used as it is, without drawing. With neither, the composite is null, which
    // is how others see that there is no selection. What is spared doesn't count.
    composite = subject && brush ? painted([&](CGContext& context) {
        subject->draw(context, {{}, extent});
        brush->draw(context, {{}, extent});
    })
                : subject        ? subject
                                 : brush;
}

Ref<UIImage> MaskCanvas::withStroke(const Ref<UIImage>& layer, CGPoint from, CGPoint to, double radius) const {
    return painted([&](CGContext& context) {
        if (layer) layer->draw(context, {{}, extent});
        drawStroke(context, from, to, radius, CGBlendMode::normal);
    });
}

Ref<UIImage> MaskCanvas::withoutStroke(const Ref<UIImage>& layer, CGPoint from, CGPoint to, double radius) const {
    if (!layer) return layer;
    return painted([&](CGContext& context) {
        layer->draw(context, {{}, extent});
        drawStroke(context, from, to, radius, CGBlendMode::destinationOut);
    });
}

void MaskCanvas::paint(CGPoint from, CGPoint to, double radius) {
    // Painting also takes the place out of what is spared, and erase() does the reverse, so the
    // latest stroke over a place counts.
    show({layers.subject, withStroke(layers.brush, from, to, radius), withoutStroke(layers.spared, from, to, radius)});
}

void MaskCanvas::erase(CGPoint from, CGPoint to, double radius) {
    show({withoutStroke(layers.subject, from, to, radius), withoutStroke(layers.brush, from, to, radius),
          withStroke(layers.spared, from, to, radius)});
}

void MaskCanvas::addSubject(const Ref<UIImage>& subject, const std::optional<CGRect>& rect) {
    show({painted([&](CGContext& context) {
              if (layers.subject) layers.subject->draw(context, {{}, extent});
              // The spared layer stays as it is. Where the new subject covers it, exportMask()
              // lets the selection win.
              subject->draw(context, rect.value_or(CGRect({}, extent)));
          }),
          layers.brush, layers.spared});
}

void MaskCanvas::invert() {
    // Taking the composite out of full white keeps soft edges: an alpha of 200 becomes 55. The
    // result already accounts for the brush, so that layer has to go, or its strokes would be
    // selected again.
    show({painted([&](CGContext& context) {
              context.fill({{}, extent}, UIColor::white());
              if (composite) composite->draw(context, {{}, extent}, CGBlendMode::destinationOut);
          }),
          nullptr, nullptr});
}

void MaskCanvas::clear() {
    show({});
}

void MaskCanvas::pushSnapshot() {
    redoSteps.clear();
    undoSteps.push_back(layers);
    if (undoSteps.size() > mostSteps) undoSteps.pop_front();
}

bool MaskCanvas::undo() {
    if (!canUndo()) return false;
    // The last entry is what is shown now. From A, B, C, undo moves C over to the redo steps and
    // shows B; the first entry always stays.
    redoSteps.push_back(undoSteps.back());
    undoSteps.pop_back();
    show(undoSteps.back());
    return true;
}

bool MaskCanvas::redo() {
    if (!canRedo()) return false;
    undoSteps.push_back(redoSteps.back());
    redoSteps.pop_back();
    show(undoSteps.back());
    return true;
}

Ref<CIImage> MaskCanvas::maskImage() const {
    return composite ? make<CIImage>(composite->cgImage()) : nullptr;
}

bool MaskCanvas::isSelected(CGPoint place) const {
    if (!composite || !CGRect({}, extent).contains(place)) return false;
    return qAlpha(composite->cgImage()->pixels().pixel(int(place.x), int(place.y))) > faintest;
}

std::optional<MaskCanvas::Export> MaskCanvas::exportMask() const {
    if (!composite) return std::nullopt;
    const QImage soft = composite->cgImage()->pixels();
    QImage hard(soft.size(), QImage::Format_Grayscale8);
    // The box starts inside out, so the first selected pixel sets all four sides. If right is
    // still -1 at the end, nothing was selected, even though a composite exists.
    int left = soft.width(), top = soft.height(), right = -1, bottom = -1;
    for (int y = 0; y < soft.height(); ++y) {
        const auto* from = reinterpret_cast<const QRgb*>(soft.constScanLine(y));
        uchar* to = hard.scanLine(y);
        for (int x = 0; x < soft.width(); ++x) {
            // White on clear ground: the alpha says it all.
            const bool isSelected = qAlpha(from[x]) > faintest;
            to[x] = isSelected ? 255 : 0;
            if (!isSelected) continue;
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = y;
        }
    }
    if (right < 0) return std::nullopt;
    // Both edges belong to the box, hence the added 1: columns 10 to 19 are 10 wide.
    return Export{make<UIImage>(make<CGImage>(hard)),
                  {double(left), double(top), double(right - left + 1), double(bottom - top + 1)},
                  sparedBeside(hard, layers.spared)};
}
