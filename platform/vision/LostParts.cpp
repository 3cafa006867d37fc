/*
 * Looks again, closely, at each body in a mask and adds connected pieces that the mask lacks. A
 * piece has to pass tests of size, chance, contrast with its surroundings and blur, and the looks
 * passed in must agree. All tests measure against the mask as it was at the start, so the order of
 * the bodies doesn't matter.
 */
#include "platform/vision/LostParts.h"

#include "platform/vision/Focus.h"
#include "platform/vision/SubjectNetwork.h"

namespace {

// The mean of several looks at the body alone: each is wrong elsewhere.
cv::Mat seenFromNear(cv::Size size, SubjectNetwork& people, const cv::Mat& picture, const cv::Rect& body) {
    constexpr std::array margins{.06, .12, .2, .3};
    cv::Mat seen(size, CV_32F, cv::Scalar(0));
    for (const double part : margins) {
        // A body of 100 × 200 gets margins of 12, 24, 40 and 60, less where the picture ends.
        const int margin = int(part * std::max(body.width, body.height));
        const cv::Rect place =
            cv::Rect(body.x - margin, body.y - margin, body.width + 2 * margin, body.height + 2 * margin) &
            cv::Rect({}, size);
        // The same frame in the points of `picture`, which may have another size than the mask.
        const cv::Rect near =
            cv::Rect(place.x * picture.cols / size.width, place.y * picture.rows / size.height,
                     place.width * picture.cols / size.width, place.height * picture.rows / size.height);
        cv::Mat look;
        cv::resize(people.look(picture(near)), look, place.size(), 0, 0, cv::INTER_AREA);
        // Every look adds a quarter, even where some don't reach. What lies only in the widest
        // frame gets just that one share.
        seen(place) += look / double(margins.size());
    }
    return seen;
}

cv::Mat ringAround(const cv::Mat& part, int reach) {
    cv::Mat ring;
    cv::dilate(part, ring, cv::Mat::ones(2 * reach + 1, 2 * reach + 1, CV_8U));
    // The part itself is left out, so the ring holds only what is near it.
    return ring & ~part;
}

// Somebody on a palm is only a part of what is seen.
std::vector<cv::Rect> bodiesIn(const cv::Mat& mask, const cv::Mat& chances) {
    constexpr double likely = .6, least = .08, most = .6;
    cv::Mat labels, stats, centers;
    const int count = cv::connectedComponentsWithStats((chances > likely) & mask, labels, stats, centers, 4);
    std::vector<cv::Rect> bodies;
    for (int label = 1; label < count; ++label) {
        const double part = stats.at<int>(label, cv::CC_STAT_AREA) / double(cv::countNonZero(mask));
        // Crumbs are no bodies, and a piece with most of the mask is no mere part of it.
        if (part > least && part < most) bodies.push_back(cv::boundingRect(labels == label));
    }
    return bodies;
}

} // namespace

void addLostParts(cv::Mat& mask, bool isBody, SubjectNetwork& people, const cv::Mat& picture, const Focus& focus,
                  const std::vector<cv::Mat>& looks) {
    constexpr double likely = .45, crumb = .005, hardly = .05, little = .03, blurred = 1.6;
    // If the mask is more than a body, a piece must stand out more strongly.
    const double clearly = isBody ? 1.75 : 3;
    const std::vector<cv::Rect> bodies = isBody ? std::vector{cv::boundingRect(mask)} : bodiesIn(mask, looks[0]);
    if (bodies.empty()) return;
    const cv::Mat blur = focus.blurAround(mask.size()).amount;

    // A copy, since `mask` grows in the loop while the tests need the old state.
    const cv::Mat known = mask.clone();
    const int top = cv::boundingRect(known).y;
    const double own = cv::mean(blur, known)[0], points = cv::countNonZero(known);
    for (const cv::Rect& body : bodies) {
        const cv::Mat near = seenFromNear(mask.size(), people, picture, body);
        cv::Mat more = (near > likely) & ~known;
        // Opening removes strips thinner than three points, such as the soft rim along the mask.
        cv::morphologyEx(more, more, cv::MORPH_OPEN, cv::Mat::ones(3, 3, CV_8U));
        cv::Mat labels, stats, centers;
        const int count = cv::connectedComponentsWithStats(more, labels, stats, centers, 4);
        for (int label = 1; label < count; ++label) {
            const double size = stats.at<int>(label, cv::CC_STAT_AREA) / points;
            if (size < crumb) continue;
            cv::Mat part = labels == label;
            // Above a head it expects a little more hair.
            if (size < little) part.rowRange(0, top).setTo(0);
            // `rim` may touch the mask and shows how far the piece is enclosed; `around` leaves
            // the mask out, so the contrast is with the ground alone.
            const cv::Mat rim = ringAround(part, 1), around = ringAround(part, 7) & ~known;
            // Ground in the bend of an arm, or below a round thing, where it expects shoulders, is nearly as likely.
            const double enclosed = cv::countNonZero(rim & known) / std::max(1., double(cv::countNonZero(rim)));
            // A piece of .02 of the mask with half its rim against it needs a mean of .48 + .125 +
            // .02 = .625.
            if (cv::mean(near, part)[0] < .48 + .25 * enclosed + size) continue;
            // The first condition keeps a tiny chance from passing merely because its surroundings
            // have even less.
            const auto standsOut = [&](const cv::Mat& look) {
                const double chance = cv::mean(look, part)[0];
                return chance > hardly && chance > clearly * cv::mean(look, around)[0];
            };
            // Spots of light beside hair are blurred.
            if (standsOut(near) && std::ranges::all_of(looks, standsOut) && cv::mean(blur, part)[0] < blurred * own)
                mask |= part;
        }
    }
}
