#include "Vantile/items/PathInfo.h"

#include "Vantile/items/PathShapes.h"
#include "platform/foundation/CaseTable.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

#include <numbers>

using namespace Qt::StringLiterals;

namespace {

using enum PathInfo::PathType;

struct Names {
    const char* tip;
    const char* image;
};
constexpr CaseTable<PathInfo::PathType, Names> names{
    {none, {"editor.path_none", "bigNoneIcon"}},
    {circle, {"editor.path_circle", "pathCircleText"}},
    {spiral, {"editor.path_spiral", "pathSpiralText"}},
    {heart, {"editor.path_heart", "pathHeartText"}},
    {speechballoon, {"editor.path_speechballoon", "pathSpeechBalloonText"}},
    {speechbox, {"editor.path_speechbox", "pathSpeechBoxText"}},
    {popupHint, {"editor.path_popupHint", "pathPopupHintText"}},
    {triangleRound, {"editor.path_triangleRound", "pathTriangleRoundText"}},
    {drop, {"editor.path_drop", "pathDropText"}},
    {star, {"editor.path_star", "pathStarText"}},
    {rombus, {"editor.path_rombus", "pathRombusText"}},
    {moon, {"editor.path_moon", "pathMonnText"}},
    {square, {"editor.path_square", "pathSquareText"}},
    {stories, {"editor.path_stories", "pathStoriesText"}},
    {rectangle, {"editor.path_rectangle", "pathRectangleTxt"}},
    {santabarbara, {"editor.path_santabarbara", "pathSantabarbaraText"}},
    {triangle, {"editor.path_triangle", "pathTriangleText"}},
    {polygon6, {"editor.path_polygon6", "pathPolygon6Text"}},
    {polygon5, {"editor.path_polygon5", "pathPolygon5Text"}},
    {oval, {"editor.path_oval", "pathOvalText"}},
    {path, {"editor.path_path", "pathText"}}};

void add(UIBezierPath& path, const PathSegment& segment) {
    if (segment.controlPoint1 && segment.controlPoint2) {
        path.addCurve(segment.point, *segment.controlPoint1, *segment.controlPoint2);
    } else {
        path.addLine(segment.point);
    }
}

UIBezierPath opened(std::span<const PathSegment> line) {
    UIBezierPath path;
    path.move(line.front().point);
    for (const PathSegment& segment : line.subspan(1))
        add(path, segment);
    return path;
}

UIBezierPath closed(std::span<const PathSegment> outline, double beginning) {
    const std::size_t last = outline.size() - 1;
    const auto start = std::size_t(std::clamp(beginning, 0.0, 1.0) * double(last));
    UIBezierPath path;
    path.move(outline[start].point);
    for (std::size_t i = 1; i <= outline.size(); ++i)
        add(path, outline[(start + i) % outline.size()]);
    return path;
}

// As long as the rectangle is wide, so that more of a circle is a smaller one.
UIBezierPath arc(const CGRect& rect, double bend) {
    using std::numbers::pi;
    const double width = rect.width(), middle = width / 2;
    UIBezierPath path;
    if (std::abs(bend) < 0.001) {
        path.move({0, rect.height() / 2});
        path.addLine({width, rect.height() / 2});
        return path;
    }
    const double radius = width / (2 * pi * std::abs(bend)), half = pi * std::abs(bend);
    if (bend > 0) {
        path.addArc({middle, radius}, radius, -pi / 2 - half, -pi / 2 + half, true);
    } else {
        path.addArc({middle, -radius}, radius, pi / 2 + half, pi / 2 - half, false);
    }
    return path;
}

double curveLength(CGPoint from, const std::array<CGPoint, 3>& points) {
    constexpr int steps = 100;
    double length = 0;
    CGPoint last = from;
    for (int i = 1; i <= steps; ++i) {
        const double t = double(i) / steps, u = 1 - t;
        const CGPoint next =
            from * (u * u * u) + points[0] * (3 * t * u * u) + points[1] * (3 * t * t * u) + points[2] * (t * t * t);
        length += distance(last, next);
        last = next;
    }
    return length;
}

double length(const UIBezierPath& path) {
    double length = 0;
    CGPoint last;
    for (const auto& element : path.elements()) {
        if (element.kind == CGPath::Element::line) length += distance(last, element.end());
        if (element.kind == CGPath::Element::curve) length += curveLength(last, element.points);
        last = element.end();
    }
    return length;
}

} // namespace

std::optional<UIBezierPath> PathInfo::pathIn(const CGRect& rect) const {
    UIBezierPath path;
    if (pathType == PathType::none) {
        return std::nullopt;
    } else if (pathType == PathType::circle) {
        path = arc(rect, pathValue);
    } else if (const auto line = openLine(pathType); !line.empty()) {
        path = opened(line);
    } else {
        path = closed(outline(pathType), pathValue);
    }
    const double scale = rect.width() / length(path);
    return std::isfinite(scale) ? path.applying(CGAffineTransform::scale(scale, scale)) : path;
}

bool PathInfo::isEqual(const FilterBasicInfo& other) const {
    return isSameKind(other) && pathValue == static_cast<const PathInfo&>(other).pathValue;
}

Ref<FilterBasicInfo> PathInfo::copy() const {
    return make<PathInfo>(*this);
}

QString PathInfo::tipText() const {
    return localized(QString::fromLatin1(names[pathType].tip));
}

Ref<UIImage> PathInfo::typeImage() const {
    return UIImage::named(QString::fromLatin1(names[pathType].image));
}

bool PathInfo::showsValue() const {
    return pathType == PathType::circle || !outline(pathType).empty();
}

double PathInfo::value() const {
    return std::clamp(pathValue, minimumValue(), maximumValue());
}

std::vector<double> PathInfo::stepValues() const {
    if (pathType == PathType::circle) return {0};
    std::vector<double> corners;
    const std::size_t count = outline(pathType).size();
    for (std::size_t i = 1; i < count; ++i)
        corners.push_back(double(i) / double(count));
    return corners;
}

Ref<UIImage> PathInfo::minimumValueImage() const {
    return pathType == PathType::circle ? UIImage::named(u"arcLower"_s) : nullptr;
}

Ref<UIImage> PathInfo::maximumValueImage() const {
    return pathType == PathType::circle ? UIImage::named(u"arcUpper"_s) : nullptr;
}

void PathInfo::fields(Coder& c) {
    c.required("pathType", pathType);
    c.required("pathValue", pathValue);
    c.optional("path", path);
}
