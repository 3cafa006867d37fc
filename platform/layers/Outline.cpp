#include "platform/layers/Outline.h"

#include "platform/layers/Projection.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {

// Less than this part of a pixel cannot be seen.
constexpr double tiny = 1.0 / 512;
// Beyond all targets, and far from where whole numbers overflow.
constexpr double far = 1 << 28;

struct Homogeneous {
    double x, y, w;
};

// The corners as they appear; what lies behind the eye is cut off.
std::vector<CGPoint> visibleCorners(const CGRect& rect, const QTransform& t) {
    const std::array<CGPoint, 4> corners{{{rect.minX(), rect.minY()},
                                          {rect.maxX(), rect.minY()},
                                          {rect.maxX(), rect.maxY()},
                                          {rect.minX(), rect.maxY()}}};
    std::array<Homogeneous, 4> mapped{};
    for (int i = 0; i < 4; ++i) {
        const auto [x, y] = corners[i];
        mapped[i] = {x * t.m11() + y * t.m21() + t.m31(), x * t.m12() + y * t.m22() + t.m32(),
                     x * t.m13() + y * t.m23() + t.m33()};
    }
    constexpr double nearest = 1e-6;
    std::vector<CGPoint> result;
    for (int i = 0; i < 4; ++i) {
        const Homogeneous &a = mapped[i], &b = mapped[(i + 1) % 4];
        if (a.w >= nearest) result.push_back({a.x / a.w, a.y / a.w});
        if ((a.w >= nearest) != (b.w >= nearest)) {
            const double part = (nearest - a.w) / (b.w - a.w);
            result.push_back({(a.x + (b.x - a.x) * part) / nearest, (a.y + (b.y - a.y) * part) / nearest});
        }
    }
    return result;
}

} // namespace

Outline::Edge Outline::edge(double perX, double perY, double offset) {
    // The way from outside to inside is one pixel long along the axes and a little more across.
    const double width = std::abs(perX) + std::abs(perY);
    if (width == 0) return {0, 0, offset < 0 ? 0.0 : 1.0};
    return {perX / width, perY / width, offset / width + 0.5};
}

Outline::Outline(const CGRect& rect, const QTransform& toTarget, double cornerRadius, unsigned corners)
    : toRect(inverted(toTarget))
    , rect(rect)
    , radius(std::clamp(cornerRadius, 0.0, std::min(rect.width(), rect.height()) / 2))
    , corners(radius > 0 ? corners : 0) {
    for (const double value :
         {rect.minX(), rect.minY(), rect.maxX(), rect.maxY(), radius, toTarget.m11(), toTarget.m12(), toTarget.m13(),
          toTarget.m21(), toTarget.m22(), toTarget.m23(), toTarget.m31(), toTarget.m32(), toTarget.m33()})
        key.add(value);
    key.add(this->corners);

    const std::vector<CGPoint> visible = visibleCorners(rect, toTarget);
    const bool isEdgeOn = toRect.m11() == 0 && toRect.m12() == 0 && toRect.m33() == 0;
    if (visible.empty() || rect.isEmpty() || isEdgeOn) return;
    CGRect box = CGRect::null();
    for (const CGPoint& corner : visible)
        box = box.union_({corner, {}});
    if (!std::isfinite(box.minX() + box.maxX() + box.minY() + box.maxY())) return;
    isWhole = visible.size() == 4;
    for (int i = 0; isWhole && i < 4; ++i)
        points[i] = visible[i];

    // A line a u + b v + c = 0 of the rectangle's plane, as a line of the target.
    const auto carried = [&](double a, double b, double c) {
        return edge(a * toRect.m11() + b * toRect.m12() + c * toRect.m13(),
                    a * toRect.m21() + b * toRect.m22() + c * toRect.m23(),
                    a * toRect.m31() + b * toRect.m32() + c * toRect.m33());
    };
    sides = {carried(1, 0, -rect.minX()), carried(-1, 0, rect.maxX()), carried(0, 1, -rect.minY()),
             carried(0, -1, rect.maxY())};
    chords = {carried(1, 1, -rect.minX() - rect.minY() - radius), carried(-1, 1, rect.maxX() - rect.minY() - radius),
              carried(1, -1, -rect.minX() + rect.maxY() - radius), carried(-1, -1, rect.maxX() + rect.maxY() - radius)};

    if (this->corners != 0 && toRect.isAffine()) {
        // A pixel reaches so far from its middle at most.
        const double half =
            (std::hypot(toRect.m11(), toRect.m12()) + std::hypot(toRect.m21(), toRect.m22())) / 2 + 1e-9;
        if (radius > half) coveredWithin = (radius - half) * (radius - half);
        clearBeyond = (radius + half) * (radius + half);
    }

    const auto pixel = [](double edge) { return int(std::clamp(edge, -far, far)); };
    const int left = pixel(std::floor(box.minX() + tiny)), right = pixel(std::ceil(box.maxX() - tiny));
    const int top = pixel(std::floor(box.minY() + tiny)), bottom = pixel(std::ceil(box.maxY() - tiny));
    touched = QRect(left, top, right - left, bottom - top);
    isUpright = this->corners == 0 && isWhole && std::all_of(sides.begin(), sides.end(), [](const Edge& edge) {
                    return std::abs(edge.perX) < 1e-9 || std::abs(edge.perY) < 1e-9;
                });
    aligned = isUpright && std::abs(box.minX() - left) <= tiny && std::abs(box.maxX() - right) <= tiny &&
              std::abs(box.minY() - top) <= tiny && std::abs(box.maxY() - bottom) <= tiny;
}

void Outline::snap() {
    if (!isUpright || aligned) return;
    // Half pixels are common: they must fall to the same side however they were worked out.
    const auto whole = [](double edge) { return int(std::floor(std::clamp(edge, -far, far) + 0.5 + 1e-6)); };
    const auto [left, right] = std::minmax(points[0].x, points[2].x);
    const auto [top, bottom] = std::minmax(points[0].y, points[2].y);
    if (right - left < 1.5 || bottom - top < 1.5) {
        // Within one pixel, or they would be faint; and before the end, where a neighbour begins.
        const auto way = [&](double begin, double end) { return end - begin < 1 ? whole(end) - end : 0; };
        *this = Outline(rect, inverted(toRect) * QTransform::fromTranslate(way(left, right), way(top, bottom)));
        return;
    }
    touched = QRect(QPoint(whole(left), whole(top)), QPoint(whole(right) - 1, whole(bottom) - 1));
    aligned = true;
    key.add(touched.width());
}

bool Outline::contains(const Outline& other) const {
    if (key == other.key) return true;
    if (corners != 0 || !other.isWhole) return false;
    return std::all_of(other.points.begin(), other.points.end(), [&](CGPoint point) {
        return std::all_of(sides.begin(), sides.end(),
                           [&](const Edge& side) { return side.at(point.x, point.y) >= 0.5 - 1.0 / 32; });
    });
}

// Leaves the pixels where the edge function has at least the given value.
void Outline::narrow(const Edge& edge, int y, double least, int& begin, int& end) {
    const double atZero = edge.at(0.5, y + 0.5) - least;
    if (std::abs(edge.perX) < 1e-12) {
        if (atZero < 0) end = begin;
        return;
    }
    const double crossing = std::clamp(-atZero / edge.perX, -far, far);
    if (edge.perX > 0) {
        begin = std::max(begin, int(std::ceil(crossing)));
    } else {
        end = std::min(end, int(std::floor(crossing)) + 1);
    }
}

void Outline::narrowToArcs(int y, int& begin, int& end) const {
    const double v = (y + 0.5) * toRect.m22() + toRect.m32();
    const bool isLower = v > rect.midY();
    const double dy = isLower ? v - (rect.maxY() - radius) : rect.minY() + radius - v;
    if (dy <= 0) return;
    const double half = std::sqrt(std::max(coveredWithin - dy * dy, 0.0));
    // Where the arc is above the pixels, they are covered from the middle of its circle on.
    const bool isLeftRound = corners >> (unsigned(isLower) * 2) & 1,
               isRightRound = corners >> (unsigned(isLower) * 2 + 1) & 1;
    const auto column = [&](double u) { return std::clamp((u - toRect.m31()) / toRect.m11() - 0.5, -far, far); };
    if (isLeftRound) begin = std::max(begin, int(std::ceil(column(rect.minX() + radius - half))));
    if (isRightRound) end = std::min(end, int(std::floor(column(rect.maxX() - radius + half))) + 1);
}

Outline::Span Outline::span(int y, int begin, int end) const {
    for (const Edge& side : sides)
        narrow(side, y, tiny, begin, end);
    if (begin >= end) return {begin, begin, begin, begin};
    int solidBegin = begin, solidEnd = end;
    for (const Edge& side : sides)
        narrow(side, y, 1 - tiny, solidBegin, solidEnd);
    const bool isUnturned = coveredWithin >= 0 && toRect.m12() == 0 && toRect.m21() == 0 && toRect.m11() > 0;
    if (isUnturned) narrowToArcs(y, solidBegin, solidEnd);
    for (unsigned corner = 0; !isUnturned && corner < 4; ++corner) {
        if (corners >> corner & 1) narrow(chords[corner], y, 1 - tiny, solidBegin, solidEnd);
    }
    if (solidBegin >= solidEnd) return {begin, end, end, end};
    return {begin, end, solidBegin, solidEnd};
}

Outline::Span Outline::Span::within(const Span& inner) const {
    const int first = std::clamp(std::max(solidBegin, inner.solidBegin), inner.begin, inner.end);
    return {inner.begin, inner.end, first, std::clamp(std::min(solidEnd, inner.solidEnd), first, inner.end)};
}

double Outline::coverage(int column, int row) const {
    const double x = column + 0.5, y = row + 0.5;
    if (corners != 0) {
        const double w = x * toRect.m13() + y * toRect.m23() + toRect.m33();
        const double u = (x * toRect.m11() + y * toRect.m21() + toRect.m31()) / w;
        const double v = (x * toRect.m12() + y * toRect.m22() + toRect.m32()) / w;
        const bool isRight = u > rect.midX(), isLower = v > rect.midY();
        // Away from the middle of the round corner's circle.
        const double dx = isRight ? u - (rect.maxX() - radius) : u - (rect.minX() + radius);
        const double dy = isLower ? v - (rect.maxY() - radius) : v - (rect.minY() + radius);
        const bool isInCorner = (isRight ? dx > 0 : dx < 0) && (isLower ? dy > 0 : dy < 0);
        if (isInCorner && corners >> (unsigned(isLower) * 2 + unsigned(isRight)) & 1) {
            const double square = dx * dx + dy * dy;
            if (square <= coveredWithin) return 1;
            if (square >= clearBeyond) return 0;
            const double away = std::hypot(dx, dy);
            const double perX =
                (dx * (toRect.m11() - u * toRect.m13()) + dy * (toRect.m12() - v * toRect.m13())) / (w * away);
            const double perY =
                (dx * (toRect.m21() - u * toRect.m23()) + dy * (toRect.m22() - v * toRect.m23())) / (w * away);
            return std::clamp(0.5 + (radius - away) / (std::abs(perX) + std::abs(perY)), 0.0, 1.0);
        }
    }
    // Opposite edges may share a pixel: what both leave of it is covered.
    const auto between = [&](const Edge& a, const Edge& b) {
        return std::max(std::clamp(a.at(x, y), 0.0, 1.0) + std::clamp(b.at(x, y), 0.0, 1.0) - 1, 0.0);
    };
    return between(sides[0], sides[1]) * between(sides[2], sides[3]);
}
