#include "PellamFoundation/RoundedRectUnion.h"

#include <numbers>
#include <optional>

namespace {

bool isSolid(const CGRect& rect) {
    return std::isfinite(rect.origin.x) && std::isfinite(rect.origin.y) && std::isfinite(rect.size.width) &&
           std::isfinite(rect.size.height) && rect.size.width > 0 && rect.size.height > 0;
}

// Sorted places where edges lie. Lines of equal width differ by a hair: near places are one.
class Places {
public:
    void add(double place) { all.push_back(place); }
    void merge() {
        constexpr double hair = 0.01;
        std::sort(all.begin(), all.end());
        std::vector<double> kept;
        for (const double place : all) {
            if (kept.empty() || place - kept.back() > hair) kept.push_back(place);
        }
        all = std::move(kept);
    }
    int indexOf(double place) const { return int(std::upper_bound(all.begin(), all.end(), place) - all.begin()) - 1; }
    int cells() const { return int(all.size()) - 1; }
    double operator[](int index) const { return all[std::size_t(index)]; }

private:
    std::vector<double> all;
};

// The plane, cut at all places, and which of its cells are covered.
class Plane {
public:
    explicit Plane(const std::vector<CGRect>& rects) {
        for (const CGRect& rect : rects) {
            x.add(rect.minX()), x.add(rect.maxX());
            y.add(rect.minY()), y.add(rect.maxY());
        }
        x.merge(), y.merge();
        covered.resize(std::size_t(x.cells()) * std::size_t(y.cells()));
        for (const CGRect& rect : rects) {
            for (int row = y.indexOf(rect.minY()); row < y.indexOf(rect.maxY()); ++row) {
                for (int column = x.indexOf(rect.minX()); column < x.indexOf(rect.maxX()); ++column)
                    covered[index(column, row)] = true;
            }
        }
    }

    // Corner after corner, with the covered side on the right: outlines run clockwise, holes the other way.
    std::vector<std::vector<CGPoint>> contours() {
        std::vector<std::vector<CGPoint>> result;
        std::vector<bool> isDone(covered.size());
        for (int row = 0; row < y.cells(); ++row) {
            for (int column = 0; column < x.cells(); ++column) {
                const bool isTopEdge = isCovered(column, row) && !isCovered(column, row - 1);
                if (isTopEdge && !isDone[index(column, row)]) result.push_back(follow(column, row, isDone));
            }
        }
        return result;
    }

private:
    std::size_t index(int column, int row) const {
        return std::size_t(row) * std::size_t(x.cells()) + std::size_t(column);
    }
    bool isCovered(int column, int row) const {
        return column >= 0 && row >= 0 && column < x.cells() && row < y.cells() && covered[index(column, row)];
    }

    // Walks along the upper edge of a cell, then on until it is there again, and marks the upper edges on its way.
    std::vector<CGPoint> follow(int column, int row, std::vector<bool>& isDone) const {
        struct Step {
            int dx, dy;
            // The cells ahead, to the right and to the left, as seen from the crossing that is reached.
            int rightX, rightY, leftX, leftY;
        };
        constexpr Step steps[] = {
            {1, 0, 0, 0, 0, -1}, {0, 1, -1, 0, 0, 0}, {-1, 0, -1, -1, -1, 0}, {0, -1, 0, -1, -1, -1}};
        std::vector<CGPoint> corners;
        int atX = column, atY = row, direction = 0;
        do {
            if (direction == 0) isDone[index(atX, atY)] = true;
            atX += steps[direction].dx, atY += steps[direction].dy;
            const Step& ahead = steps[direction];
            // Where two cells touch at a corner only, the way keeps to its own cell.
            const int turn = !isCovered(atX + ahead.rightX, atY + ahead.rightY) ? 1
                             : isCovered(atX + ahead.leftX, atY + ahead.leftY)  ? 3
                                                                                : 0;
            if (turn != 0) corners.push_back({x[atX], y[atY]});
            direction = (direction + turn) % 4;
        } while (atX != column || atY != row || direction != 0);
        return corners;
    }

    Places x, y;
    std::vector<bool> covered;
};

void addRounded(CGPath& path, const std::vector<CGPoint>& corners, double cornerRadius) {
    // How far the handles of a quarter circle reach from its ends towards the corner.
    constexpr double handle = 4 * (std::numbers::sqrt2 - 1) / 3;
    const std::size_t count = corners.size();
    for (std::size_t i = 0; i < count; ++i) {
        const CGPoint corner = corners[i], before = corners[(i + count - 1) % count], after = corners[(i + 1) % count];
        const double toBefore = distance(corner, before), toAfter = distance(corner, after);
        const double radius = std::clamp(cornerRadius, 0.0, std::min(toBefore, toAfter) / 2);
        const CGPoint in = (before - corner) * (radius / toBefore), out = (after - corner) * (radius / toAfter);
        i == 0 ? path.move(corner + in) : path.addLine(corner + in);
        if (radius > 0) path.addCurve(corner + out, corner + in * (1 - handle), corner + out * (1 - handle));
    }
    path.closeSubpath();
}

} // namespace

CGPath roundedRectUnionPath(const std::vector<CGRect>& rects, double cornerRadius) {
    std::vector<CGRect> solid;
    std::copy_if(rects.begin(), rects.end(), std::back_inserter(solid), isSolid);
    CGPath path;
    if (solid.empty()) return path;
    for (const auto& corners : Plane(solid).contours())
        addRounded(path, corners, cornerRadius);
    return path;
}
