#include "platform/vision/ClickedThing.h"

#include "platform/graphics/CGImage.h"
#include "platform/vision/EdgeCut.h"
#include "platform/vision/FloatNetwork.h"
#include "platform/vision/KnownThings.h"
#include "platform/vision/SoftEdges.h"
#include "platform/vision/SubjectMask.h"

#include <ranges>

using namespace Qt::StringLiterals;

namespace {

constexpr int seenSide = 256, answeredSide = seenSide / 2;

// With a margin, and not much longer than wide.
cv::Rect surroundings(const cv::Rect& thing, double margin, cv::Size photo) {
    constexpr double narrowest = .75;
    const double more = 2 * margin * std::max(thing.width, thing.height) + 8;
    const double width = std::max(thing.width + more, narrowest * (thing.height + more));
    const double height = std::max(thing.height + more, narrowest * (thing.width + more));
    const cv::Point2d middle(thing.x + thing.width / 2., thing.y + thing.height / 2.);
    return cv::Rect(int(middle.x - width / 2), int(middle.y - height / 2), int(width), int(height)) &
           cv::Rect({}, photo);
}

cv::Rect withMargin(const cv::Rect& place, int margin) {
    return {place.x - margin, place.y - margin, place.width + 2 * margin, place.height + 2 * margin};
}

double commonPart(const cv::Rect& one, const cv::Rect& other) {
    return (one & other).area() / std::max(1., double((one | other).area()));
}

// What the network sees in a part of the photo.
struct Look {
    cv::Rect place;
    // Of the thing at the point, smaller than the place.
    cv::Mat chances;
    // Whether it knows where the thing ends.
    double clearness = 0;
    // Where the thing lies, if that is known.
    cv::Rect box = {};

    cv::Rect thing() const {
        const cv::Rect seen = cv::boundingRect(chances > .5);
        const double across = place.width / double(chances.cols), down = place.height / double(chances.rows);
        return {place.x + int(seen.x * across), place.y + int(seen.y * down), int(std::ceil(seen.width * across)),
                int(std::ceil(seen.height * down))};
    }
};

class Eye {
public:
    Eye(const cv::Mat& photo, cv::Point point)
        : network(shippedNetwork(u"clicks"_s, seenSide))
        , photo(photo)
        , point(point) {}

    // `box` is where the thing lies, if that is known.
    Look look(const cv::Rect& place, const cv::Rect& box = {}) {
        constexpr double likely = .7, hardly = .3;
        const cv::Point2d scale(seenSide / double(place.width), seenSide / double(place.height));
        const auto seenAt = [&](cv::Point there) {
            return cv::Point2d((there.x - place.x) * scale.x, (there.y - place.y) * scale.y);
        };
        cv::Mat picture, input({1, channels, seenSide, seenSide}, CV_32F, cv::Scalar(0));
        cv::resize(photo(place), picture, {seenSide, seenSide}, 0, 0, cv::INTER_AREA);
        const cv::Mat colors = cv::dnn::blobFromImage(picture, 1 / 255., {}, {}, true);
        std::copy_n(colors.ptr<float>(), colors.total(), input.ptr<float>());
        const cv::Point2d at = seenAt(point);
        tell(input, at);
        if (!box.empty()) {
            const cv::Rect there(cv::Point(seenAt(box.tl())), cv::Point(seenAt(box.br())));
            channel(input, 5)(there & cv::Rect(0, 0, seenSide, seenSide)) = 1;
        }

        // The picture and its mirror image: what both show is there.
        Look result{.place = place, .chances = answer(input), .box = box};
        for (int i = 0; i < channels; ++i)
            cv::flip(channel(input, i), channel(input, i), 1);
        cv::Mat mirrored;
        cv::flip(answer(input), mirrored, 1);
        result.chances = (result.chances + mirrored) / 2;

        // Nobody hits a spoke exactly.
        const cv::Rect spot(int(at.x / 2) - 2, int(at.y / 2) - 2, 5, 5);
        double there = 0;
        cv::minMaxLoc(result.chances(spot & cv::Rect(0, 0, answeredSide, answeredSide)), nullptr, &there);
        if (there > .5)
            result.clearness = std::min(1., there / likely) * cv::countNonZero(result.chances > likely) /
                               std::max(1, cv::countNonZero(result.chances > hardly));
        return result;
    }

private:
    static constexpr int channels = 6;

    static cv::Mat channel(cv::Mat& input, int i) { return {seenSide, seenSide, CV_32F, input.ptr<float>(0, i)}; }

    cv::Mat answer(const cv::Mat& input) {
        network.setInput(input);
        cv::Mat seen = network.forward();
        return cv::Mat(answeredSide, answeredSide, CV_32F, seen.ptr<float>()).clone();
    }

    // Where the point is, and how near each other is to it.
    static void tell(cv::Mat& input, cv::Point2d at) {
        constexpr double width = .025, nearness = 4;
        cv::Mat spot = channel(input, 3), near = channel(input, 4);
        for (int y = 0; y < seenSide; ++y) {
            for (int x = 0; x < seenSide; ++x) {
                const double far = std::hypot(x - at.x, y - at.y) / seenSide;
                spot.at<float>(y, x) = float(std::exp(-far * far / (2 * width * width)));
                near.at<float>(y, x) = float(std::exp(-nearness * far));
            }
        }
    }

    cv::dnn::Net network;
    cv::Mat photo;
    cv::Point point;
};

// Whether a thing goes on beyond a part of the photo, or nearly so.
bool isCutOff(const cv::Rect& thing, const cv::Rect& part, cv::Size photo) {
    const int rim = std::max(part.width, part.height) / 14;
    return (part.x > 0 && thing.x < part.x + rim) || (part.y > 0 && thing.y < part.y + rim) ||
           (part.br().x < photo.width && thing.br().x > part.br().x - rim) ||
           (part.br().y < photo.height && thing.br().y > part.br().y - rim);
}

// Where things lie at the point that have a name, the surest first. Many are known only from near.
std::vector<cv::Rect> knownPlaces(const cv::Mat& photo, cv::Point point) {
    constexpr std::array parts{1., .75, .5, .35};
    constexpr double alike = .65;
    constexpr int bed = 59, table = 60; // others lie on them
    std::array<std::vector<KnownThing>, parts.size()> seen;
    cv::parallel_for_({0, int(parts.size())}, [&](const cv::Range& range) {
        for (auto i = std::size_t(range.start); i < std::size_t(range.end); ++i) {
            const cv::Rect part = partAround(point, parts[i], photo.size());
            for (KnownThing thing : knownThings(photo(part))) {
                thing.place += part.tl();
                if (thing.kind != bed && thing.kind != table && thing.place.contains(point) &&
                    !isCutOff(thing.place, part, photo.size()))
                    seen[i].push_back(thing);
            }
        }
    });
    std::vector<KnownThing> things;
    for (const auto& some : seen)
        things.insert(things.end(), some.begin(), some.end());
    std::ranges::sort(things, std::greater(), &KnownThing::surety);
    std::vector<cv::Rect> places;
    for (const KnownThing& thing : things) {
        const auto isThis = [&](const cv::Rect& place) { return commonPart(place, thing.place) > alike; };
        if (std::ranges::none_of(places, isThis)) places.push_back(thing.place);
    }
    return places;
}

// What was seen where, the clearest first.
std::vector<Look> looksAt(const cv::Mat& photo, cv::Point point) {
    constexpr std::size_t mostPlaces = 3;
    constexpr double clear = .55, clearly = .1;
    Eye eye(photo, point);
    std::vector<Look> looks;
    const auto consider = [&](const Look& look) {
        const auto place =
            std::ranges::find_if(looks, [&](const Look& other) { return look.clearness > other.clearness + clearly; });
        looks.insert(place, look);
    };
    for (const cv::Rect& place : knownPlaces(photo, point) | std::views::take(mostPlaces)) {
        Look look = eye.look(surroundings(place, .15, photo.size()), place);
        look.clearness *= std::sqrt(commonPart(look.thing(), place));
        consider(look);
    }
    if (!looks.empty() && looks.front().clearness > clear) return looks;
    // From the whole photo closer and closer.
    Look look = eye.look({{}, photo.size()});
    for (int i = 0; i < 2 && look.clearness > 0; ++i) {
        look = eye.look(surroundings(look.thing(), .2, photo.size()));
        consider(look);
    }
    return looks;
}

// With a sharp outline, and as large as the photo.
cv::Mat maskOf(const Look& look, const cv::Mat& photo) {
    constexpr double surely = .8, inaccuracy = .08;
    const cv::Mat colors = photo(look.place), lab = inLab(fitted(colors, seenSide));
    cv::Mat seen, reach;
    cv::resize(look.chances, seen, lab.size(), 0, 0, cv::INTER_LINEAR);
    cv::dilate(seen > .5, reach, cv::Mat::ones(13, 13, CV_8U));
    const cv::Mat all = (tidied(cutAlongEdges(lab, seen), seen) | (seen > .9)) & reach;
    const cv::Mat thing = partsIn(seen > surely, all, .5);
    cv::Mat result(photo.size(), CV_8U, cv::Scalar(0));
    if (cv::countNonZero(thing) == 0) return result;
    // What runs on far beyond the place of something that is known belongs to its neighbours.
    const int margin = int(inaccuracy * std::max(look.box.width, look.box.height));
    const cv::Rect near = look.box.empty() ? look.place : look.place & withMargin(look.box, margin);
    softEdges(colors, thing)(near - look.place.tl()).copyTo(result(near));
    return result;
}

// Of what the photo is about, the part that lies there.
cv::Mat subjectAt(const Ref<CGImage>& photo, cv::Point point) {
    const auto subject = subjectMask(photo);
    if (!subject) return {};
    const cv::Mat mask = grayMatrix(subject->pixels());
    if (mask.at<uchar>(point) <= 127) return {};
    cv::Mat spot(mask.size(), CV_8U, cv::Scalar(0));
    spot.at<uchar>(point) = 255;
    return mask & partsIn(spot, mask > 0, 0);
}

} // namespace

Ref<CGImage> clickedThing(const Ref<CGImage>& picture, CGPoint spot) {
    constexpr double leastClear = .55;
    const cv::Mat photo = opaqueColors(picture->pixels());
    const cv::Point point(std::clamp(int(spot.x * photo.cols), 0, photo.cols - 1),
                          std::clamp(int(spot.y * photo.rows), 0, photo.rows - 1));
    const std::vector<Look> looks = looksAt(photo, point);
    if (looks.empty() || looks.front().clearness == 0) return nullptr;
    if (looks.front().clearness < leastClear) {
        // A lily, or a palace that goes on beyond the photo: that is what the photo is about.
        constexpr double alike = .6;
        const cv::Mat subject = subjectAt(picture, point);
        const auto isThis = [&](const Look& look) {
            return look.clearness > 0 && commonPart(cv::boundingRect(subject), look.thing()) > alike;
        };
        return !subject.empty() && std::ranges::any_of(looks, isThis) ? make<CGImage>(grayImage(subject)) : nullptr;
    }
    // Of two that stand arm in arm, the one who was hit. Nobody hits a spoke exactly.
    constexpr double clearly = .3, leastHit = .2;
    const cv::Rect around =
        withMargin({point, cv::Size(1, 1)}, std::max(photo.cols, photo.rows) / 100) & cv::Rect({}, photo.size());
    cv::Mat thing;
    double most = leastHit - clearly;
    for (const Look& look : looks) {
        if (look.clearness < leastClear) break;
        const cv::Mat mask = maskOf(look, photo);
        const double hit = cv::mean(mask(around))[0] / 255;
        if (hit < most + clearly) continue;
        thing = mask;
        most = hit;
    }
    return thing.empty() ? nullptr : make<CGImage>(grayImage(thing));
}
