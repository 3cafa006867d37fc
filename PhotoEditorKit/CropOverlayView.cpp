/*
 * Draws a crop frame over a photo, with its surroundings blurred and dark, and finds which edges a
 * touch would move. Everything follows from one rectangle, the crop box: a new box or a new layout
 * runs the same placing code, which derives the mask and the line paths from it. The hit test
 * reads the same box, so what is drawn and what can be grabbed stay together.
 */
#include "PhotoEditorKit/CropOverlayView.h"

#include "platform/layers/CABackdropLayer.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/FocusRing.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double reach = 36, cornerLength = 20;
constexpr double blurRadius = 14, brightness = 0.34;

Ref<CAShapeLayer> lines(double alpha, double width) {
    const auto layer = make<CAShapeLayer>();
    layer->setFillColor({});
    layer->setStrokeColor(UIColor::gray(1, alpha));
    layer->setStroke({.lineWidth = width});
    return layer;
}

void add(CGPath& path, CGPoint start, std::initializer_list<CGPoint> next) {
    path.move(start);
    for (const CGPoint& point : next)
        path.addLine(point);
}

} // namespace

CropOverlayView::CropOverlayView()
    : inside(make<UIView>())
    , surroundings(make<CABackdropLayer>())
    , hole(make<CAShapeLayer>())
    , grid(lines(0.4, 0.5))
    , outline(lines(0.9, 1))
    , corners(lines(0.9, 3)) {
    const double b = brightness;
    surroundings->setFilters(
        {CAFilter::gaussianBlur(blurRadius),
         CAFilter::colorMatrix({{{b, 0, 0, 0, 0}, {0, b, 0, 0, 0}, {0, 0, b, 0, 0}, {0, 0, 0, 1, 0}}})});
    // With even-odd filling the box, lying inside the larger rectangle, is left out of the mask,
    // so the blur shows around it but not in it.
    hole->setFillRule(FillRule::evenOdd);
    hole->setFillColor(UIColor::black());
    surroundings->setMask(hole);
    grid->setOpacity(0);
    for (const Ref<CALayer>& each : std::initializer_list<Ref<CALayer>>{surroundings, grid, outline, corners})
        layer()->addSublayer(each);
    inside->setUserInteractionEnabled(false);
    addSubview(inside);
}

CropOverlayView::~CropOverlayView() = default;

void CropOverlayView::layoutSubviews() {
    place();
}

void CropOverlayView::setCropBox(const CGRect& next) {
    if (next == box) return;
    box = next;
    place();
}

void CropOverlayView::setShowsGrid(bool shows) {
    grid->setOpacity(shows ? 1 : 0);
}

void CropOverlayView::setIsReached(bool isReached) {
    ring = isReached ? FocusRing::within(*inside, 0, UIColor::named(u"systemYellow"_s)) : nullptr;
}

void CropOverlayView::place() {
    inside->setFrame(box);
    // The view is turned together with the photo; there must be no end in sight then, either.
    const double beyond = std::max(bounds().width(), bounds().height());
    const CGRect all = bounds().insetBy(-beyond, -beyond);
    surroundings->setFrame(all);
    // The mask uses the coordinates of the enlarged layer, which starts at minus beyond. With
    // bounds of 300 by 400, beyond is 400, and a box at (20, 50) has to be cut out at (420, 450).
    CGPath around = CGPath::rect({{}, all.size});
    around.append(CGPath::rect(box.offsetBy(beyond, beyond)));
    hole->setFrame({{}, all.size});
    hole->setPath(around);
    outline->setPath(CGPath::rect(box));

    CGPath thirds, angles;
    for (const double part : {1 / 3.0, 2 / 3.0}) {
        const double x = box.minX() + box.width() * part, y = box.minY() + box.height() * part;
        add(thirds, {x, box.minY()}, {{x, box.maxY()}});
        add(thirds, {box.minX(), y}, {{box.maxX(), y}});
    }
    for (const auto& [x, inwardX] : {std::pair{box.minX(), 1}, {box.maxX(), -1}}) {
        for (const auto& [y, inwardY] : {std::pair{box.minY(), 1}, {box.maxY(), -1}})
            add(angles, {x + inwardX * cornerLength, y}, {{x, y}, {x, y + inwardY * cornerLength}});
    }
    grid->setPath(thirds);
    corners->setPath(angles);
}

std::optional<CropOverlayView::Handle> CropOverlayView::handle(CGPoint p) const {
    // The checks below look at one coordinate each, so a point level with an edge but far away
    // from the box must be turned down first.
    if (box.isEmpty() || !box.insetBy(-reach, -reach).contains(p)) return std::nullopt;
    const auto isNear = [](double a, double b) { return std::abs(a - b) < reach; };
    Handle found{.movesLeft = isNear(p.x, box.minX()), .movesTop = isNear(p.y, box.minY())};
    // In a narrow box both sides can be within reach. Left then wins over right, and top over
    // bottom, so opposite edges never move together: with edges at 0 and 50, a touch at 30 takes
    // the left one.
    found.movesRight = !found.movesLeft && isNear(p.x, box.maxX());
    found.movesBottom = !found.movesTop && isNear(p.y, box.maxY());
    return found == Handle() ? std::nullopt : std::optional(found);
}
