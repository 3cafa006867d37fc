/*
 * Shows a photo under its mask and lets a finger or the KeyBrush paint on that mask. panned() and
 * touch() lead to beginStroke(), addStrokePoint() and endStroke(), and paint() sends the dabs to a
 * MaskStroke. highResMask stays as it was until endStroke() keeps the stroke. The screen gets a
 * reduced copy, `preview`, which a stroke updates in place and updatePreviewMask() makes anew. The
 * brush size is in points of the screen, places are in points of the view: zoom leads from one to
 * the other, and toMask() on to the pixels of the mask.
 */
#include "MaskableView/MaskableView.h"

#include "DustEffect/DustEffectLayer.h"
#include "MaskableView/MagnifyingGlassLayer.h"
#include "MaskableView/checkerboard.h"
#include "MaskableView/colorWeights.h"
#include "MaskableView/rimOfSubject.h"
#include "PellamComponents/KeyBrush.h"
#include "PellamComponents/TouchDownPanGestureRecognizer.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Timer.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

using BrushKind = MaskableView::BrushKind;

constexpr double ringWidth = 2, glassRadius = 75;
// A dab follows the one before after this part of the brush's size.
constexpr double spacing = 0.12, leastSpacing = 1;
constexpr double airbrushBeat = 1.0 / 30;
// What the smart brush does at least, wherever it is.
constexpr double smartFloor = 0.18;
constexpr double largestDust = 1000, dustSpeed = 2.2;

struct Title {
    const char* key;
    const char* fallback;
};

Title titleOf(BrushKind kind) {
    switch (kind) {
    case BrushKind::soft:
        return {"removebg.soft", "Soft"};
    case BrushKind::smart:
        return {"removebg.smart", "Smart"};
    case BrushKind::color:
        return {"removebg.color", "Color"};
    case BrushKind::hard:
        return {"removebg.hard", "Hard"};
    case BrushKind::airbrush:
        return {"removebg.airbrush", "Air"};
    }
    return {};
}

// From `a` towards `b`, without `a` itself. What is left over counts for the next part of the way.
std::vector<CGPoint> dabsBetween(CGPoint a, CGPoint b, double spacing) {
    const double distance = std::hypot(b.x - a.x, b.y - a.y);
    std::vector<CGPoint> dabs;
    // From 0 to 10 with a spacing of 4 this gives 4 and 8, and the caller goes on from 8. The
    // spacing must be above 0, or the loop would not end. A distance of 0 gives no dabs, so it is
    // never divided by.
    for (int i = 1; i * spacing <= distance; ++i)
        dabs.push_back(a + (b - a) * (i * spacing / distance));
    return dabs;
}

} // namespace

QString MaskableView::title(BrushKind kind) {
    const QString key = QString::fromLatin1(titleOf(kind).key), text = localized(key);
    return text == key ? QString::fromLatin1(titleOf(kind).fallback) : text;
}

MaskableView::MaskableView(const CGRect& frame)
    : UIView(frame)
    , blurLayer(make<CALayer>())
    , removedLayer(make<CALayer>())
    , imageLayer(make<CALayer>())
    , rimLayer(make<CALayer>())
    , maskLayer(make<CALayer>())
    , brushAreaLayer(make<CAShapeLayer>())
    , magnifierLayer(
          make<MagnifyingGlassLayer>(UIColor(0x8E / 255.0, 0x8A / 255.0, 0x84 / 255.0), glassRadius, ringWidth))
    , keyBrush(make<KeyBrush>())
    , brush(make<TouchDownPanGestureRecognizer>(this, &MaskableView::panned)) {
    brushAreaLayer->setStrokeColor(UIColor::named(u"systemYellow"_s));
    brushAreaLayer->setStroke({.lineWidth = ringWidth});
    brushAreaLayer->setFillColor(UIColor::clear());
    brushAreaLayer->setOpacity(0);
    magnifierLayer->setGround(checkerboard());
    magnifierLayer->setOpacity(0);
    // From the bottom to the top. maskLayer is not among them, as it becomes the mask of
    // imageLayer.
    for (const Ref<CALayer>& part :
         std::initializer_list<Ref<CALayer>>{blurLayer, removedLayer, imageLayer, brushAreaLayer, magnifierLayer})
        layer()->addSublayer(part);
    // Inside the image, so that the mask cuts the rim, too.
    imageLayer->addSublayer(rimLayer);
    removedLayer->setOpacity(0);
    keyBrush->paint = [this](CGPoint place) { touch(convertFrom(keyBrush.get(), place)); };
    addSubview(keyBrush);
    addGestureRecognizer(brush);
    updateRing();
}

MaskableView::~MaskableView() {
    if (airbrushTimer) airbrushTimer->invalidate();
}

// What is seen

void MaskableView::setShowBlurImage(bool blurs) {
    isBlurred = blurs;
    setNeedsLayout();
}

void MaskableView::setHighResOriginalImage(const Ref<UIImage>& image) {
    // The pixels themselves are turned, since a CGImage carries no orientation.
    photo = image ? upright(image)->cgImage() : nullptr;
    colorMap.reset();
    imageLayer->setContents(photo);
    removedLayer->setContents(photo);
    magnifierLayer->setOriginalImage(photo);
    setNeedsLayout();
}

void MaskableView::setShowsRemoved(bool isShown) {
    constexpr float faint = 0.3F;
    removedLayer->setOpacity(isShown ? faint : 0);
    magnifierLayer->setRemovedOpacity(isShown ? faint : 0);
}

void MaskableView::layoutSubviews() {
    // A stroke goes on where it was, whatever size the photo has now.
    const CGSize before = std::exchange(laidOut, bounds().size);
    if (before.width > 0 && before != laidOut) {
        // The width speaks for both directions: from 300 to 600 points, a dab at (50, 20) goes to
        // (100, 40). The old rim is stretched until a new one is there.
        const double growth = laidOut.width / before.width;
        lastDab = lastDab * growth;
        rimLayer->setFrame(applying(rimLayer->frame(), CGAffineTransform::scale(growth, growth)));
    }
    for (const auto& part : {blurLayer, removedLayer, imageLayer})
        part->setFrame(bounds());
    blurLayer->setContents(isBlurred ? photo : nullptr);
    blurLayer->setFilters(isBlurred ? std::vector{CAFilter::gaussianBlur(bounds().width() / 10)}
                                    : std::vector<CAFilter>());
    blurLayer->setBackgroundColor(isBlurred ? UIColor::clear() : checkerboard());
    blurLayer->setMasksToBounds(isBlurred);
    updateRing();
    updatePreviewMask();
}

CGAffineTransform MaskableView::toMask() const {
    // Pixels of the mask for each point of the view, such as 2000 / 500 = 4. It needs a mask, and
    // bounds that are not empty.
    return CGAffineTransform::scale(highResMask->width() / bounds().width(), highResMask->height() / bounds().height());
}

CGRect MaskableView::visiblePart() const {
    return window() ? bounds().intersection(convertFrom(nullptr, window()->bounds())) : bounds();
}

MaskWindow MaskableView::seen(const CGRect& part, double pixelsPerPoint) const {
    const CGAffineTransform scale = toMask();
    const CGRect pixels = applying(part, scale);
    // Too little would be gained by making it just a bit smaller.
    constexpr double leastStep = 1.5;
    // Pixels of the mask for one of the screen: 4 for each point against 2 on the screen make a
    // step of 2, while 4 against 3 make 1.33, which becomes 1.
    const double step = scale.a / pixelsPerPoint;
    // During a stroke its unfinished mask is shown.
    return {stroke ? stroke->mask() : highResMask->pixels(),
            QRectF(pixels.minX(), pixels.minY(), pixels.width(), pixels.height()).toAlignedRect(),
            step < leastStep ? 1 : step};
}

CGRect MaskableView::place(const MaskWindow& window) const {
    const CGAffineTransform scale = toMask();
    const QRectF pixels = window.place();
    return {pixels.x() / scale.a, pixels.y() / scale.d, pixels.width() / scale.a, pixels.height() / scale.d};
}

void MaskableView::updatePreviewMask() {
    const CGRect part = visiblePart();
    imageLayer->setMask(highResMask ? maskLayer : nullptr);
    if (!highResMask || part.isEmpty()) return;
    preview = seen(part, screenScale * zoom);
    showMask();
    refreshRim();
    // Its ring keeps its size on the screen, too.
    keyBrush->setTransform(CGAffineTransform::scale(1 / zoom, 1 / zoom));
    // A visible part of 100 points at zoom 2 gets 200, which the transform takes back to 100.
    keyBrush->setBounds({{}, part.size * zoom});
    keyBrush->setCenter({part.midX(), part.midY()});
}

void MaskableView::showMask() {
    maskLayer->setFrame(place(preview));
    maskLayer->setContents(make<CGImage>(preview.picture()));
}

// It follows a little later.
void MaskableView::refreshRim() {
    // begin() stands last, so that it is not called when something else is in the way; the
    // finish() below belongs to it.
    if (!photo || !highResMask || stroke || !rims.begin(true)) return;
    const CGRect frame = place(preview), whole = bounds();
    // In fractions of the view, so that the rim still fits after a change of size: 100 to 300 of
    // 400 points is 0.25 with a width of 0.5, which is 200 to 600 of 800.
    const CGRect part(frame.minX() / whole.width(), frame.minY() / whole.height(), frame.width() / whole.width(),
                      frame.height() / whole.height());
    // The work gets copies and a weak reference, so it neither reads the view in the background
    // nor keeps it alive.
    DispatchQueue::global(QualityOfService::userInitiated)
        .async([=, photo = photo, mask = preview.picture(), weak = Weak<MaskableView>(this)] {
            const Ref<CGImage> rim = rimOfSubject(*photo, part, mask);
            DispatchQueue::main().async([=] {
                const auto self = weak.lock();
                if (!self) return;
                // The view may have another size by now.
                const CGSize size = self->bounds().size;
                const CGRect frame = applying(part, CGAffineTransform::scale(size.width, size.height));
                self->rimLayer->setFrame(frame);
                self->rimLayer->setContents(rim);
                self->magnifierLayer->setRim(rim, frame);
                // finish() says whether to go round again, with the preview as it is by then.
                if (self->rims.finish()) self->refreshRim();
            });
        });
}

// Masks

void MaskableView::setMask(const Ref<CGImage>& mask) {
    highResMask = mask;
    updatePreviewMask();
}

void MaskableView::invertMask() {
    if (!highResMask) return;
    QImage inverted = highResMask->pixels();
    inverted.invertPixels();
    setMask(make<CGImage>(inverted));
}

void MaskableView::playDustEffect() {
    if (!photo || bounds().isEmpty()) return;
    // The longer side becomes 1000, so 400 by 200 points turn into 1000 by 500, at one pixel a
    // point.
    const CGSize points = bounds().size * (largestDust / std::max(bounds().width(), bounds().height()));
    const auto picture =
        UIGraphicsImageRenderer(points, 1).image([&](CGContext& context) { context.draw(photo, {{}, points}); });
    if (!picture) return;
    const auto dust = make<DustEffectLayer>();
    dust->setFrame(bounds());
    dust->animationSpeed = dustSpeed;
    // Held weakly, or the layer would own itself through its own function. At this speed the dust
    // is gone after 4 / 2.2 = 1.8 seconds.
    dust->becameEmpty = weakly(dust.get(), [](DustEffectLayer& self) { self.removeFromSuperlayer(); });
    layer()->insertSublayerBelow(dust, *imageLayer);
    dust->addItem(picture, imageLayer->frame());
}

// Brush

void MaskableView::setBrushSize(double next) {
    size = next;
    keyBrush->setSize(size);
    updateRing();
}

void MaskableView::setBrushStrength(double next) {
    strength = next;
    // The strength goes into the colour map, so that has to be made anew.
    colorMap.reset();
}

void MaskableView::setBrushColor(const UIColor& next) {
    color = next;
    colorMap.reset();
}

void MaskableView::setShowBrushArea(bool isShown) {
    brushAreaLayer->setOpacity(isShown ? 1 : 0);
}

void MaskableView::setCanvasScale(double scale) {
    // Written this way round it refuses NaN, too. The preview takes on the new zoom with the next
    // updatePreviewMask().
    if (!(scale > 0) || scale == zoom) return;
    zoom = scale;
    updateRing();
}

// Ring and glass keep their size on the screen.
void MaskableView::updateRing() {
    constexpr double ringInGlass = 75, strongest = 4;
    brushAreaLayer->setPath(CGPath::oval({-size / 2, -size / 2, size, size}));
    const CGRect part = visiblePart().isEmpty() ? bounds() : visiblePart();
    brushAreaLayer->setPosition({part.midX(), part.midY()});
    const auto unscaled = CATransform3D::from(CGAffineTransform::scale(1 / zoom, 1 / zoom));
    // The canvas enlarges by the zoom, and this takes it back.
    brushAreaLayer->setTransform(unscaled);
    magnifierLayer->setTransform(unscaled);
    magnifierLayer->brushSize = size / zoom;
    // The glass shows the ring 75 points wide where it can: a brush of 30 gives 2.5, while one of
    // 10 is held at 4 and one of 100 at 1. The zoom is multiplied in because brushSize has been
    // divided by it.
    magnifierLayer->scale = std::clamp(ringInGlass / size, 1.0, strongest) * zoom;
}

std::optional<StrokeGuide> MaskableView::guide() {
    // Erasing counts fully where the reference is black, drawing where it is white; at the other
    // end 0.18 of the brush remains.
    if (brushKind == BrushKind::smart && smartReferenceMask)
        return StrokeGuide{smartReferenceMask->pixels(), smartFloor, drawingAction == DrawingAction::erase};
    if (brushKind != BrushKind::color || !photo) return {};
    if (!colorMap) {
        // Smaller pictures have less noise.
        const int reduction = int(2 * std::log2(std::max(photo->width() / (bounds().width() * screenScale), 1.0)));
        // A photo of 4000 pixels across 1000 of the screen gives 2 * log2(4) = 4. The map may be
        // smaller than the mask, as MaskStroke interpolates between its pixels.
        colorMap = colorWeights(photo->reduced(reduction, reduction).pixels, color, strength);
    }
    return StrokeGuide{*colorMap};
}

// Strokes

void MaskableView::panned(TouchDownPanGestureRecognizer& pan) {
    using State = UIGestureRecognizer::State;
    if (!highResMask || !maskingAvailable || bounds().isEmpty()) return;
    const CGPoint point = pan.locationIn(this);
    // A colour is being waited for, so the finger paints nothing.
    if (colorTaken) return takeColor(pan, point);
    switch (pan.state()) {
    case State::began:
        return beginStroke(point);
    case State::changed:
        if (!stroke) return;
        addStrokePoint(point);
        return updateGlass(point);
    case State::ended:
        if (!stroke) return;
        addStrokePoint(point);
        return endStroke(true);
    default:
        return endStroke(false);
    }
}

void MaskableView::takeColor(const TouchDownPanGestureRecognizer& pan, CGPoint point) {
    using State = UIGestureRecognizer::State;
    // A single pixel may be noise.
    constexpr double reach = 2;
    const bool isAiming = pan.state() == State::began || pan.state() == State::changed;
    magnifierLayer->setOpacity(isAiming ? 1 : 0);
    if (isAiming) {
        // The ring marks the spot that is averaged below: 4 points of the screen across, before
        // the glass enlarges it.
        magnifierLayer->brushSize = 2 * reach / zoom;
        return updateGlass(point);
    }
    // Gives the glass the size of the brush back.
    updateRing();
    if (pan.state() != State::ended || !photo || !bounds().contains(point)) return;
    // With 2000 pixels on 500 points at zoom 1, the radius is 2 * 4 = 8 pixels.
    const double scale = photo->width() / bounds().width(), radius = reach / zoom * scale;
    const QRect around =
        QRectF(point.x * scale - radius, point.y * scale - radius, 2 * radius, 2 * radius).toAlignedRect() &
        QRect(0, 0, photo->width(), photo->height());
    const QColor mean =
        photo->pixels().copy(around).scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).pixelColor(0, 0);
    // A copy, since the receiver may clear colorTaken while it runs.
    const auto told = colorTaken;
    told(UIColor(mean.redF(), mean.greenF(), mean.blueF()));
}

// A stroke that ends where it began.
void MaskableView::touch(CGPoint point) {
    if (!highResMask || !maskingAvailable || stroke || colorTaken) return;
    beginStroke(point);
    endStroke(true);
}

// A brush of 40 at zoom 2 is 20 points wide in the view, so with 4 pixels a point its radius is 40
// pixels. The first dab is painted at once, so a mere tap leaves a mark, too.
void MaskableView::beginStroke(CGPoint point) {
    if (willBeginStroke) willBeginStroke();
    // The colour brush spends its strength on how choosy it is.
    stroke.emplace(highResMask->pixels(),
                   MaskBrush{drawingAction, size / zoom / 2 * toMask().a, brushKind == BrushKind::color ? 1 : strength,
                             brushKind == BrushKind::hard, guide()});
    lastDab = point;
    hasReachedPhoto = false;
    paint({point});
    if (brushKind == BrushKind::airbrush) startAirbrush();
    magnifierLayer->setOpacity(1);
    setShowBrushArea(true);
    updateGlass(point);
}

void MaskableView::addStrokePoint(CGPoint point) {
    const auto dabs = dabsBetween(lastDab, point, std::max(size / zoom * spacing, leastSpacing));
    if (dabs.empty()) return;
    // The last dab, not the finger: steps shorter than the spacing add up until they are enough
    // for a dab.
    lastDab = dabs.back();
    paint(dabs);
}

void MaskableView::paint(const std::vector<CGPoint>& dabs) {
    std::vector<CGPoint> pixels;
    std::ranges::transform(dabs, std::back_inserter(pixels),
                           [scale = toMask()](CGPoint dab) { return applying(dab, scale); });
    // The callers make sure that there is a stroke. Only the area that it gives back is reduced
    // anew for the screen.
    const QRect changed = stroke->add(pixels);
    // A stroke that stays beside the photo changes nothing, and endStroke() does not keep it.
    hasReachedPhoto = hasReachedPhoto || !changed.isEmpty();
    preview.update(stroke->mask(), changed);
    showMask();
}

// Held still it goes on, dab over dab.
void MaskableView::startAirbrush() {
    airbrushTimer = make<Timer>(airbrushBeat, Timer::repeating, weakly(this, [](MaskableView& self) {
                                    // At a strength of 0.1, the thirty dabs of one second cover
                                    // about 1 - 0.9^30 = 96 percent in the middle.
                                    if (self.stroke && self.maskingAvailable) self.paint({self.finger});
                                }));
}

void MaskableView::endStroke(bool isKept) {
    if (const auto timer = std::exchange(airbrushTimer, nullptr)) timer->invalidate();
    setShowBrushArea(false);
    magnifierLayer->setOpacity(0);
    updateRing();
    if (!stroke) return;
    isKept = isKept && hasReachedPhoto;
    if (isKept) highResMask = make<CGImage>(stroke->mask());
    // Both ways on need this first: seen() would still take the mask of the stroke, and
    // refreshRim() does nothing during one.
    stroke.reset();
    // The preview has the dropped stroke in it and is made anew from highResMask.
    if (!isKept) return updatePreviewMask();
    refreshRim();
    if (didCommitStroke) didCommitStroke();
}

void MaskableView::updateGlass(CGPoint point) {
    finger = point;
    brushAreaLayer->setPosition(point);
    const MaskWindow near = seen(magnifierLayer->partAround(point), screenScale * magnifierLayer->scale);
    const CGPoint onScreen = (point - visiblePart().origin) * zoom;
    // placementOffset() counts in points of the screen: its -75 at zoom 2 are -37.5 in the view.
    magnifierLayer->update(point, MagnifyingGlassLayer::placementOffset(onScreen) * (1 / zoom),
                           make<CGImage>(near.picture()), place(near), bounds().size);
}
