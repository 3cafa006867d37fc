#include "platform/vision/ObjectRemoval.h"

#include "platform/graphics/CGImage.h"
#include "platform/vision/JoinedPatches.h"
#include "platform/vision/LostColors.h"
#include "platform/vision/PaintedThing.h"
#include "platform/vision/PatchSources.h"
#include "platform/vision/SoftShadow.h"
#include "platform/vision/SubjectNetwork.h"
#include "platform/vision/Texture.h"

#include <opencv2/photo.hpp>

#include <array>

using namespace Qt::StringLiterals;

namespace {

// A large place is worked out in a smaller picture. What is kept of that is where each point comes from: so the result
// is as sharp as the photo.
constexpr int workingSide = 900;

struct Networks {
    Networks() {
        const std::array all{std::pair(&meaning, &PaintedThing::network),
                             std::pair(&expectation, &ExpectedColors::network)};
        cv::parallel_for_({0, int(all.size())}, [&](const cv::Range& range) {
            for (auto i = std::size_t(range.start); i < std::size_t(range.end); ++i)
                *all[i].first = all[i].second();
        });
    }

    cv::dnn::Net meaning, expectation;
};

// A thing that goes, and what else there is.
struct Scene {
    // What goes later, or was filled before, gives nothing.
    Scene(const cv::dnn::Net& network, const cv::Mat& picture, const cv::Mat& opacity, const cv::Mat& painted,
          const cv::Mat& spared, const cv::Mat& unreal) {
        // The large network has all cores to itself, the small ones share them.
        const PaintedThing thing(network, picture, painted);
        hole = withSoftEdge(thing.hole, opacity);
        alike = thing.alike | hole;
        const std::array names{u"people"_s, u"things"_s};
        std::array<cv::Mat, names.size()> seen;
        cv::parallel_for_({0, int(names.size()) + 1}, [&](const cv::Range& range) {
            for (auto i = std::size_t(range.start); i < std::size_t(range.end); ++i)
                i < names.size() ? void(seen[i] = SubjectNetwork(names[i]).look(picture)) : leaveGround(picture);
        });
        const cv::Mat chances = (seen[0] + seen[1]) / 2;
        findOthers(chances);
        addShadow(picture);
        others |= muchSharper(picture, alike);
        others |= unreal & ~hole;
        hole &= ~spared;
        alike &= ~spared;
    }

    // Where every point of the hole comes from, or nothing when there is nowhere to take it from.
    cv::Mat sources(const cv::Mat& picture, const ExpectedColors& expected) const {
        const Around around = isWithin ? Around::sameThing : Around::ground;
        const cv::Mat found = patchSources(picture, alike, others, expected, around);
        return found.empty() ? patchSources(picture, alike, cv::Mat::zeros(hole.size(), CV_8U), expected, around)
                             : found;
    }

    cv::Mat hole;

private:
    // What looks like the thing may be the ground that the brush has covered, too. Only a thing has colours that are
    // seen nowhere else around it.
    void leaveGround(const cv::Mat& picture) {
        constexpr int side = 230;
        const cv::Mat small = fitted(picture, side);
        cv::Mat place, plain, others, parts;
        cv::resize(hole, place, small.size(), 0, 0, cv::INTER_AREA);
        place = place > 127;
        cv::inpaint(small, place, plain, 3, cv::INPAINT_TELEA);
        cv::resize(LostColors(small, plain, place).in(small), others, hole.size(), 0, 0, cv::INTER_NEAREST);
        alike = hole | partsIn(others, alike & ~hole, .5);
    }

    // The brush has slipped onto somebody beside the thing: he goes on below it.
    void leaveCovered(cv::Mat& things) const {
        constexpr double slip = .02, most = .4;
        const int covered = cv::countNonZero(things & hole), all = cv::countNonZero(hole);
        if (covered > slip * all && covered < most * all) things &= ~partsIn(hole, things, 0);
    }

    void findOthers(const cv::Mat& chances) {
        cv::Mat rim, things = chances > .5, parts, stats, centers;
        const int reach = std::max(1, std::max(hole.cols, hole.rows) / 100);
        cv::dilate(things, things, cv::Mat::ones(2 * reach + 1, 2 * reach + 1, CV_8U));
        leaveCovered(things);
        things &= ~hole;
        cv::dilate(hole, rim, cv::Mat::ones(3, 3, CV_8U));
        rim -= hole;
        others = cv::Mat::zeros(hole.size(), CV_8U);
        const int count = cv::connectedComponentsWithStats(things, parts, stats, centers);
        for (int i = 1; i < count; ++i) {
            constexpr double crumb = .003, mostContact = .3, nearlyAll = .95, larger = 1.5, muchLarger = 3;
            const int area = stats.at<int>(i, cv::CC_STAT_AREA);
            if (area < crumb * double(hole.total())) continue;
            const cv::Mat part = parts == i;
            const double contact = double(cv::countNonZero(part & rim)) / std::max(1, cv::countNonZero(rim));
            // Whoever takes a spot off a face, or the print off a shirt, wants more of that, and nothing else.
            if (contact > nearlyAll && area > larger * cv::countNonZero(hole)) {
                isWithin = true;
                others = ~part & ~hole;
                return;
            }
            // Of two who stand arm in arm, neither is a spot.
            if (contact < mostContact || area < muchLarger * cv::countNonZero(hole)) others |= part;
        }
    }

    // On the ground beside the thing, as far as it can be seen, and a little beyond: from there nothing is taken.
    void addShadow(const cv::Mat& picture) {
        constexpr double faint = .2;
        const cv::Mat shadow = softShadow(picture, hole) & ~others;
        if (cv::countNonZero(shadow) == 0) return;
        hole |= shadow;
        alike |= shadow;
        cv::Mat away;
        cv::distanceTransform(~shadow, away, cv::DIST_L2, 5);
        others |= (away < faint * deepest(hole)) & ~hole;
    }

    // People and things beside the hole, and what is too sharp for it: no copies of them are wanted there.
    cv::Mat others;
    // The hole and what looks like it.
    cv::Mat alike;
    // Of another thing.
    bool isWithin = false;
};

cv::Mat opacityOf(const QImage& picture) {
    const cv::Mat pixels(picture.height(), picture.width(), CV_8UC4, const_cast<uchar*>(picture.constBits()),
                         std::size_t(picture.bytesPerLine()));
    cv::Mat opacity;
    cv::extractChannel(pixels, opacity, 3);
    return opacity;
}

// What is white, and as much on each side as it is wide; in the pixels of the photo.
QRect surroundings(const cv::Mat& mask, const QRect& photo) {
    constexpr int least = 96;
    const cv::Rect box = cv::boundingRect(mask);
    if (box.empty()) return {};
    const double across = double(photo.width()) / mask.cols, down = double(photo.height()) / mask.rows;
    const QRect place(QPoint(int(box.x * across), int(box.y * down)),
                      QPoint(int(std::ceil(box.br().x * across)), int(std::ceil(box.br().y * down))));
    const int margin = std::max({least, place.width(), place.height()});
    return place.adjusted(-margin, -margin, margin, margin) & photo;
}

// A part of a photo, and a small picture of it in which `scale` points a side are one.
class Window {
public:
    Window(const QImage& photo, const QRect& place)
        : place(place)
        , scale((std::max(place.width(), place.height()) + workingSide - 1) / workingSide)
        , photo(photo)
        , size((place.width() + scale - 1) / scale, (place.height() + scale - 1) / scale) {}

    QImage picture() const {
        QImage result(size, photo.format());
        if (result.isNull()) throw std::bad_alloc();
        uchar* const bits = result.bits();
        forEachRow(size.height(), [&](int y) {
            auto* row = reinterpret_cast<QRgb*>(bits + result.bytesPerLine() * y);
            for (int x = 0; x < size.width(); ++x)
                row[x] = mean(QRect(x * scale, y * scale, scale, scale).translated(place.topLeft()) & place);
        });
        return result;
    }

    // What of a mask of the whole photo lies there.
    cv::Mat mask(const cv::Mat& whole) const {
        const double across = double(whole.cols) / photo.width(), down = double(whole.rows) / photo.height();
        // Middles of points lie on each other.
        const cv::Matx23d way(scale * across, 0, (place.x() + scale / 2.) * across - .5, //
                              0, scale * down, (place.y() + scale / 2.) * down - .5);
        cv::Mat result;
        cv::warpAffine(whole, result, way, {size.width(), size.height()}, cv::INTER_LINEAR | cv::WARP_INVERSE_MAP,
                       cv::BORDER_REPLICATE);
        return result > 127;
    }

    // A point of the photo that lies as far in its small point as (x, y) does in another one.
    QRgb borrowed(cv::Point smallPoint, int x, int y) const {
        const int fromX = std::min(smallPoint.x * scale + x % scale, place.width() - 1),
                  fromY = std::min(smallPoint.y * scale + y % scale, place.height() - 1);
        return reinterpret_cast<const QRgb*>(photo.constScanLine(place.y() + fromY))[place.x() + fromX];
    }

    template <typename Function>
    static void forEachRow(int count, const Function& function) {
        cv::parallel_for_({0, count}, [&](const cv::Range& rows) {
            for (int y = rows.start; y < rows.end; ++y)
                function(y);
        });
    }

    const QRect place;
    const int scale;

private:
    QRgb mean(const QRect& points) const {
        unsigned red = 0, green = 0, blue = 0, alpha = 0;
        for (int y = points.top(); y <= points.bottom(); ++y) {
            const auto* row = reinterpret_cast<const QRgb*>(photo.constScanLine(y));
            for (int x = points.left(); x <= points.right(); ++x) {
                red += unsigned(qRed(row[x]));
                green += unsigned(qGreen(row[x]));
                blue += unsigned(qBlue(row[x]));
                alpha += unsigned(qAlpha(row[x]));
            }
        }
        const auto count = unsigned(points.width() * points.height());
        const auto part = [&](unsigned sum) { return int((sum + count / 2) / count); };
        return qRgba(part(red), part(green), part(blue), part(alpha));
    }

    const QImage& photo;
    const QSize size;
};

// Between four points of the small picture, as far as they lie in the mask.
cv::Vec3f between(const cv::Mat_<cv::Vec3f>& values, const cv::Mat& mask, const cv::Point2d& place) {
    const cv::Point corner(int(std::floor(place.x)), int(std::floor(place.y)));
    cv::Vec3f sum;
    float weights = 0;
    for (const cv::Point side : {cv::Point(0, 0), cv::Point(1, 0), cv::Point(0, 1), cv::Point(1, 1)}) {
        const cv::Point point = corner + side;
        if (!cv::Rect({}, mask.size()).contains(point) || !mask.at<uchar>(point)) continue;
        const float weight = float((1 - std::abs(place.x - point.x)) * (1 - std::abs(place.y - point.y)));
        sum += values(point) * weight;
        weights += weight;
    }
    return weights > 0 ? sum * (1 / weights) : sum;
}

// With no more opacity than there was.
QRgb lifted(QRgb color, const cv::Vec3f& lift, int mostOpacity) {
    if (mostOpacity == 0 || qAlpha(color) == 0) return 0;
    const int opacity = std::min(qAlpha(color), mostOpacity);
    const float part = float(opacity) / float(qAlpha(color));
    const auto channel = [&](int value, float more) {
        return std::clamp(int(std::lround(float(value) * part + more * float(opacity) / 255)), 0, opacity);
    };
    return qRgba(channel(qRed(color), lift[2]), channel(qGreen(color), lift[1]), channel(qBlue(color), lift[0]),
                 opacity);
}

bool hasClearPoint(const QImage& photo, const QRect& place) {
    if (!photo.hasAlphaChannel()) return false;
    for (int y = place.top(); y <= place.bottom(); ++y) {
        const auto* row = reinterpret_cast<const QRgb*>(photo.constScanLine(y)) + place.x();
        if (std::any_of(row, row + place.width(), [](QRgb color) { return qAlpha(color) == 0; })) return true;
    }
    return false;
}

// Each has surroundings of its own. Strokes that lie close together are about one thing.
std::vector<cv::Mat> thingsIn(const cv::Mat& painted) {
    // It takes time to look around each.
    constexpr int most = 8;
    if (cv::countNonZero(~painted) == 0) return {painted};
    cv::Mat away, parts;
    cv::distanceTransform(~painted, away, cv::DIST_L2, 5);
    const int count = cv::connectedComponents(away <= deepest(painted) / 2, parts);
    if (count > most + 1) return {painted};
    std::vector<cv::Mat> things;
    for (int i = 1; i < count; ++i)
        things.push_back(painted & (parts == i));
    return things;
}

// A filled point may by chance look as it did.
cv::Mat changed(const cv::Mat& colors, const cv::Mat& original) {
    constexpr int crumb = 5;
    cv::Mat change, same, result;
    cv::absdiff(colors, original, change);
    cv::inRange(change, cv::Scalar::all(0), cv::Scalar::all(0), same);
    cv::morphologyEx(~same, result, cv::MORPH_CLOSE, cv::Mat::ones(crumb, crumb, CV_8U));
    return result;
}

QImage withoutThing(const QImage& before, const QImage& original, const cv::Mat& painted, const cv::Mat& spared,
                    const cv::Mat& laterGone, const Networks& networks) {
    const QRect place = surroundings(painted, before.rect());
    if (place.isEmpty()) return before;

    const Window window(before, place);
    const QImage picture = window.picture();
    const cv::Mat opacity = hasClearPoint(before, place) ? opacityOf(picture) : cv::Mat();
    const cv::Mat colors = opaqueColors(picture);
    cv::Mat unreal = window.mask(laterGone);
    if (original.size() == before.size() && original.cacheKey() != before.cacheKey())
        unreal |= changed(colors, opaqueColors(Window(original, place).picture()));
    const Scene scene(networks.meaning, colors, opacity, window.mask(painted), window.mask(spared), unreal);
    const cv::Mat hole = scene.hole, known = ~hole;
    if (cv::countNonZero(hole) == 0) return before;
    const ExpectedColors expected(networks.expectation, colors, hole);
    const cv::Mat plain = opacity.empty() ? plainGround(colors, hole) : cv::Mat();
    cv::Mat_<cv::Point> sources = scene.sources(colors, expected);
    cv::Mat filled;
    if (sources.empty()) {
        sources = cv::Mat_<cv::Point>(hole.size(), cv::Point(-1, -1));
        cv::inpaint(colors, hole, filled, 5, cv::INPAINT_TELEA);
    } else {
        filled = joinedPatches(colors, hole, sources, expected);
    }
    cv::Mat_<cv::Vec3f> there = colors, here = filled;
    // Then only the grain is borrowed.
    if (!plain.empty()) there = here = plain;
    if (!opacity.empty()) {
        for (cv::Point& source : sources) {
            // A bit of another soft edge would be a speck here.
            constexpr int faint = 32;
            if (source.x >= 0 && opacity.at<uchar>(source) < faint) source = {-1, -1};
        }
    }

    QImage result(before.size(), before.format());
    if (result.isNull()) throw std::bad_alloc();
    uchar* const bits = result.bits();
    Window::forEachRow(result.height(), [&](int wholeY) {
        uchar* const line = bits + result.bytesPerLine() * wholeY;
        std::copy_n(before.constScanLine(wholeY), result.bytesPerLine(), line);
        const int y = wholeY - window.place.y(), scale = window.scale;
        if (y < 0 || y >= window.place.height()) return;
        auto* row = reinterpret_cast<QRgb*>(line) + window.place.x();
        for (int x = 0; x < window.place.width(); ++x) {
            if (!hole.at<uchar>(y / scale, x / scale)) continue;
            const cv::Point source = sources(y / scale, x / scale);
            const QRgb color = source.x >= 0 ? window.borrowed(source, x, y) : opacity.empty() ? qRgb(0, 0, 0) : 0;
            // By how much the light differs between a place and where it comes from. What comes from nowhere is all
            // light.
            const cv::Point2d part((x % scale + .5) / scale - .5, (y % scale + .5) / scale - .5);
            cv::Vec3f lift = between(here, hole, cv::Point2d(x / scale, y / scale) + part);
            if (source.x >= 0) lift -= between(there, known, cv::Point2d(source) + part);
            row[x] = lifted(color, lift, qAlpha(row[x]));
        }
    });
    return result;
}

QImage inColor(const CGImage& photo) {
    return photo.isGray() ? photo.pixels().convertToFormat(QImage::Format_RGB32) : photo.pixels();
}

} // namespace

Ref<CGImage> withoutObject(const Ref<CGImage>& photo, const Ref<CGImage>& mask, const Ref<CGImage>& spared,
                           const Ref<CGImage>& original) {
    QImage result = inColor(*photo);
    const QImage first = original ? inColor(*original) : result;
    const cv::Mat painted = grayMatrix(mask->pixels()) > 127;
    const std::vector<cv::Mat> things = thingsIn(painted);
    if (things.empty()) return photo;
    const cv::Mat staying = spared ? grayMatrix(spared->pixels()) : cv::Mat::zeros(painted.size(), CV_8U);
    const Networks networks;
    cv::Mat left = painted.clone();
    for (const cv::Mat& thing : things) {
        left &= ~thing;
        result = withoutThing(result, first, thing, staying, left, networks);
    }
    return make<CGImage>(result);
}
