#include "platform/vision/SubjectMask.h"

#include "platform/graphics/CGImage.h"
#include "platform/vision/EdgeCut.h"
#include "platform/vision/SoftEdges.h"
#include "platform/vision/SubjectNetwork.h"

namespace {

constexpr int seenSide = 512;
constexpr int cutSide = 320;

// The smallest upright rectangle around what is likely, with a quarter of its longer side around it.
cv::Rect surroundings(const cv::Mat& chances, const cv::Rect& place, const cv::Rect& all) {
    std::vector<cv::Point> points;
    cv::findNonZero(chances > .5, points);
    if (points.size() < 30) return {};
    const cv::Rect found = cv::boundingRect(points) + place.tl();
    const int margin = std::max(found.width, found.height) / 4;
    return cv::Rect(found.x - margin, found.y - margin, found.width + 2 * margin, found.height + 2 * margin) & all;
}

double overlap(const cv::Mat& a, const cv::Mat& b) {
    return cv::countNonZero(a & b) / std::max(1., double(cv::countNonZero(a | b)));
}

struct Candidate {
    cv::Mat mask;
    double worth = 0;
};

// The network looks at the whole picture, then twice more at what it found. Each look gives an outline; the best one
// counts.
Candidate bestCandidate(SubjectNetwork& network, const cv::Mat& picture, const cv::Mat& lab) {
    Candidate best;
    const cv::Rect all(0, 0, picture.cols, picture.rows);
    cv::Rect place = all;
    cv::Mat chances = network.look(picture);
    for (int look = 0; look < 3; ++look) {
        if (look > 0) {
            const cv::Rect closer = surroundings(chances, place, all);
            if (closer.empty() || closer == place) break;
            place = closer;
            chances = network.look(picture(place));
        }
        cv::Mat whole(picture.size(), CV_32F, cv::Scalar(0)), seen;
        chances.copyTo(whole(place));
        cv::resize(whole, seen, lab.size(), 0, 0, cv::INTER_AREA);
        const cv::Mat mask = tidied(cutAlongEdges(lab, seen), seen);
        double worth = worthOfOutline(lab, mask);
        if (worth <= 0) continue;
        const double part = cv::countNonZero(mask) / double(mask.total());
        worth += overlap(seen > .5, mask) + .1 * std::min(1., part / .2);
        if (worth > best.worth) best = {mask, worth};
    }
    return best;
}

Ref<CGImage> maskOf(const Ref<CGImage>& photo, const std::vector<QString>& names) {
    constexpr double leastWorth = .3;
    const cv::Mat colors = opaqueColors(photo->pixels());
    const cv::Mat picture = fitted(colors, seenSide);
    cv::Mat lab;
    fitted(colors, cutSide).convertTo(lab, CV_32F, 1 / 255.);
    cv::cvtColor(lab, lab, cv::COLOR_BGR2Lab);

    std::vector<SubjectNetwork> networks(names.begin(), names.end());
    std::vector<Candidate> candidates(networks.size());
    cv::parallel_for_({0, int(networks.size())}, [&](const cv::Range& range) {
        for (int i = range.start; i < range.end; ++i)
            candidates[std::size_t(i)] = bestCandidate(networks[std::size_t(i)], picture, lab);
    });
    Candidate best{{}, leastWorth};
    for (Candidate& each : candidates)
        if (each.worth > best.worth) best = std::move(each);
    if (best.mask.empty()) return {};
    return make<CGImage>(grayImage(softEdges(colors, best.mask)));
}

} // namespace

Ref<CGImage> subjectMask(const Ref<CGImage>& photo) {
    return maskOf(photo, {QStringLiteral("people"), QStringLiteral("things")});
}

Ref<CGImage> personMask(const Ref<CGImage>& photo) {
    return maskOf(photo, {QStringLiteral("people")});
}

Ref<CGImage> cutOut(const Ref<CGImage>& photo, const Ref<CGImage>& mask) {
    const QImage pixels = photo->pixels();
    const cv::Mat colors = opaqueColors(pixels);
    cv::Mat alpha = grayMatrix(mask->pixels());
    if (alpha.size() != colors.size()) cv::resize(alpha, alpha, colors.size(), 0, 0, cv::INTER_LINEAR);
    if (photo->hasAlpha()) {
        cv::Mat before;
        cv::extractChannel(cv::Mat(pixels.height(), pixels.width(), CV_8UC4, const_cast<uchar*>(pixels.constBits()),
                                   std::size_t(pixels.bytesPerLine())),
                           before, 3);
        cv::multiply(alpha, before, alpha, 1 / 255.);
    }
    QImage result(pixels.size(), QImage::Format_ARGB32_Premultiplied);
    if (result.isNull()) throw std::bad_alloc();
    cv::Mat painted(result.height(), result.width(), CV_8UC4, result.bits(), std::size_t(result.bytesPerLine()));
    paintSubject(colors, alpha, painted);
    return make<CGImage>(result);
}
