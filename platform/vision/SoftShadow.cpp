/*
 * Finds a soft shadow by walking away from the outline of a thing and watching how the ground
 * grows lighter. The work is done on a small picture: from each outline point a way of colours is
 * taken, ways beside each other are averaged, and from the means follows how wide the shadow is
 * there, or that there is none. The widths are painted as a rim along the outline, gaps are
 * closed, and the result is scaled back and cleared of the thing itself.
 */
#include "platform/vision/SoftShadow.h"

#include "platform/vision/WaysOut.h"

namespace {

// Holds one thing and the softened colours around it; mask() goes from outlines to ways, from ways
// to widths and from widths to the painted rim.
class SoftShadow {
public:
    SoftShadow(const cv::Mat& lab, const cv::Mat& thing)
        : thing(thing)
        , ways(thing)
        , most(int(std::clamp(wide * deepest(thing), 8., 40.))) {
        constexpr double noise = 1;
        colors = softened(lab, thing, noise);
    }

    cv::Mat mask() const {
        constexpr double mostly = .45, gaps = .7;
        cv::Mat result = cv::Mat::zeros(thing.size(), CV_8U), whole, beside;
        for (const std::vector<cv::Point>& outline : ways.outlines()) {
            // An outline of fewer than 16 points is left out, as it has too few ways to average.
            const auto near = std::min<std::ptrdiff_t>(8, std::ssize(outline) / 8);
            if (near >= 2) addRim(result, outline, widths(outline, near), near, mostly);
        }
        // If a shadow may reach 8 points, gaps are closed with a brush 11 wide. Closing may also
        // fill hollows of the thing far from any shadow, so only what lies near the painted rim is
        // kept.
        const int reach = int(gaps * most), side = 2 * reach + 1;
        cv::morphologyEx(result | thing, whole, cv::MORPH_CLOSE,
                         cv::getStructuringElement(cv::MORPH_ELLIPSE, {side, side}));
        cv::dilate(result, beside, cv::Mat::ones(side, side, CV_8U));
        return whole & beside;
    }

private:
    struct Place {
        cv::Vec3f color;
        bool isGround = false;
    };
    using Way = std::vector<Place>;

    Way wayFrom(cv::Point point) const {
        // The rim of a thing has some of its colours.
        constexpr int rim = 2, beyond = 8;
        // Places after the first obstacle keep isGround false, so the ground in a way is always
        // one unbroken piece from its start. The extra steps show whether it stays light behind
        // the shadow.
        Way way(std::size_t(most + beyond));
        const cv::Point2d out = ways.from(point);
        for (std::size_t i = 0; i < way.size(); ++i) {
            const cv::Point there = cv::Point2d(point) + out * double(i + rim);
            if (!cv::Rect({}, thing.size()).contains(there) || thing.at<uchar>(there)) break;
            way[i] = {colors.at<cv::Vec3f>(there), true};
        }
        return way;
    }

    std::vector<int> widths(const std::vector<cv::Point>& outline, std::ptrdiff_t near) const {
        std::vector<Way> all;
        // All ways are needed before the first width, since the means reach to both sides and
        // around the end of the outline.
        for (const cv::Point& point : outline)
            all.push_back(wayFrom(point));
        std::vector<int> result;
        for (std::ptrdiff_t i = 0; i < std::ssize(all); ++i)
            result.push_back(widthAt(all, i, near));
        return result;
    }

    // 0 where there is no shadow. One way alone says little: what counts is the mean of those beside each other.
    int widthAt(const std::vector<Way>& all, std::ptrdiff_t middle, std::ptrdiff_t near) const {
        constexpr float visible = 3.5f, faint = .1f, darkest = .42f;
        constexpr std::size_t shortest = 7, flat = 4;
        std::vector<cv::Vec3f> means;
        std::vector<float> unevenness;
        for (std::size_t step = 0; step < all.front().size(); ++step) {
            cv::Vec3f sum;
            float count = 0, squares = 0, slope = 0, offsets = 0;
            for (std::ptrdiff_t offset = -near; offset <= near; ++offset) {
                // The outline is closed: before its first point comes its last. Adding the size
                // keeps the index from going below 0.
                const Place& place = all[std::size_t((middle + offset + std::ssize(all)) % std::ssize(all))][step];
                const auto along = float(offset);
                offsets += along * along;
                if (!place.isGround) continue;
                sum += place.color;
                squares += place.color[0] * place.color[0];
                slope += along * place.color[0];
                ++count;
            }
            // More than half of the ways must still be on the ground, with `near` 8 at least 9 of
            // 17.
            if (count <= float(near)) break;
            means.push_back(sum / count);
            // A shadow may grow darker along the outline, but not all at once.
            unevenness.push_back(std::sqrt(
                std::max(0.f, (squares - slope * slope / offsets) / count - means.back()[0] * means.back()[0])));
        }
        if (means.size() < shortest) return 0;

        std::size_t end = 0;
        // Goes on while the ground grows lighter, over at most 4 steps that don't. If step 9 was
        // the last gain and 10 to 13 bring none, the end is 9.
        for (std::size_t i = 1; i < means.size() && i <= end + flat; ++i)
            if (means[i][0] > means[end][0] + faint) end = i;
        const cv::Vec3f &first = means.front(), &last = means[end];
        const auto gained = [&](std::size_t i) { return means[i][0] - first[0]; };
        const float gain = gained(end), light = first[0] / std::max(1.f, last[0]);
        if (gain < visible || light < darkest) return 0;
        // Where another thing begins there is an edge, or other colours.
        float steepest = 0, uneven = 0;
        for (std::size_t i = 0; i <= end; ++i) {
            if (i > 0) steepest = std::max(steepest, means[i][0] - means[i - 1][0]);
            uneven += unevenness[i] / float(end + 1);
        }
        // A shadow dims colour as much as lightness. From 80 down to 60 `light` is .75, so a value
        // of 8 in the ground should be 6 in the shadow. With that gain of 20 the distance may be
        // 9, a single step 6, and halfway at least 6 must be gained.
        const double otherColor = std::hypot(first[1] - light * last[1], first[2] - light * last[2]);
        if (steepest > std::max(2.4f, .3f * gain) || gained(end / 2) < .3f * gain || uneven > 2.5f + .1f * gain ||
            otherColor > 5 + .2f * gain)
            return 0;
        constexpr float nearlyAll = .85f;
        constexpr int rim = 3;
        int width = 0;
        // This ends at the latest at `end`, where all is gained. Nothing is gained at 0, so the
        // width found is at least 1 and the answer at least 4.
        while (gained(std::size_t(width)) < nearlyAll * gain)
            ++width;
        return std::min(width + rim, most);
    }

    static constexpr double wide = .6;
    const cv::Mat thing;
    const WaysOut ways;
    // How far a shadow may reach.
    const int most;
    cv::Mat colors;
};

} // namespace

cv::Mat softShadow(const cv::Mat& picture, const cv::Mat& thing) {
    constexpr int workingSide = 300;
    const cv::Mat small = fitted(picture, workingSide);
    cv::Mat place, shadow;
    // A small point counts as thing if any of it is covered, which keeps the thing's colours out
    // of the ground.
    cv::resize(thing, place, small.size(), 0, 0, cv::INTER_AREA);
    cv::resize(SoftShadow(inLab(small), place > 0).mask(), shadow, thing.size(), 0, 0, cv::INTER_LINEAR);
    return (shadow > 127) & ~thing;
}
