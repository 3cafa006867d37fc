#include "platform/vision/ClickedThing.h"

#include "platform/graphics/CGImage.h"
#include "platform/vision/ClickNetwork.h"
#include "platform/vision/EdgeCut.h"
#include "platform/vision/KnownThings.h"
#include "platform/vision/SoftEdges.h"
#include "platform/vision/SubjectMask.h"

#include <ranges>

namespace {

constexpr int seenSide = 256;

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

double commonPart(const cv::Rect& one, const cv::Rect& other) {
    return (one & other).area() / std::max(1., double((one | other).area()));
}

double overlap(const cv::Mat& one, const cv::Mat& other) {
    return cv::countNonZero(one & other) / std::max(1., double(cv::countNonZero(one | other)));
}

// As a part of a photo would lie in a picture of another part, of that size.
cv::Mat movedTo(const cv::Mat& seen, const cv::Rect& place, const cv::Rect& other, cv::Size size) {
    const double across = double(size.width) / other.width, down = double(size.height) / other.height;
    const cv::Matx23d moved(across * place.width / seen.cols, 0, across * (place.x - other.x), //
                            0, down * place.height / seen.rows, down * (place.y - other.y));
    cv::Mat result;
    cv::warpAffine(seen, result, moved, size, cv::INTER_LINEAR);
    return result;
}

// What the network sees in a part of the photo.
struct Look {
    cv::Rect place;
    // Where the thing lies, if that is known.
    cv::Rect box;
    // Of the thing at the point, smaller than the place.
    cv::Mat chances;
    // How surely it is all of one thing.
    double clearness = 0;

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
        : photo(photo)
        , point(point) {}

    // `box` is where the thing lies, if that is known.
    Look look(const cv::Rect& place, const cv::Rect& box = {}) {
        const cv::Point2d at((point.x - place.x) * double(seenSide) / place.width,
                             (point.y - place.y) * double(seenSide) / place.height);
        Look result{.place = place, .box = box, .chances = network.look(photo, place, point, box)};
        takePart(result, at / 2);
        return result;
    }

private:
    // Of several like it, the one at the point. What has a name may lie apart, such as a head above a white collar.
    void takePart(Look& look, cv::Point2d at) const {
        constexpr double likely = .7, hardly = .3, surely = .85, much = .5, cutOff = .3;
        // Nobody hits a spoke exactly.
        const cv::Rect spot = cv::Rect(int(at.x) - 2, int(at.y) - 2, 5, 5) & cv::Rect({}, look.chances.size());
        double there = 0;
        cv::minMaxLoc(look.chances(spot), nullptr, &there);
        if (there <= .5) {
            look.chances = 0;
            return;
        }
        look.clearness = std::min(1., there / likely) * cv::countNonZero(look.chances > likely) /
                         std::max(1, cv::countNonZero(look.chances > hardly));
        const cv::Mat seen = look.chances > .5;
        cv::Mat hit(seen.size(), CV_8U, cv::Scalar(0));
        hit(spot) = 255;
        cv::Mat thing = partsIn(hit, seen, 0);
        if (!look.box.empty()) thing |= partsIn(look.chances > surely, seen, much);
        look.chances.setTo(0, seen & ~thing);

        // Where it goes on beyond the place, only a part of it is in sight.
        const int right = seen.cols - 1, bottom = seen.rows - 1;
        const int touching = (look.place.x > 0 ? cv::countNonZero(thing.col(0)) : 0) +
                             (look.place.y > 0 ? cv::countNonZero(thing.row(0)) : 0) +
                             (look.place.br().x < photo.cols ? cv::countNonZero(thing.col(right)) : 0) +
                             (look.place.br().y < photo.rows ? cv::countNonZero(thing.row(bottom)) : 0);
        if (touching > much * std::sqrt(cv::countNonZero(thing))) look.clearness *= cutOff;
    }

    ClickNetwork network;
    cv::Mat photo;
    cv::Point point;
};

// What most looks agree on. Near enough, each button is a thing, and from afar all balloons are one.
struct Agreement {
    Agreement(const std::vector<Look>& looks, const cv::Mat& photo) {
        constexpr int comparedSide = 512;
        constexpr double alike = .5, alone = .2;
        const cv::Rect all({}, photo.size());
        const cv::Size size = fitted(photo, comparedSide).size();
        std::vector<cv::Mat> masks;
        for (const Look& look : looks)
            masks.push_back(movedTo(look.chances, look.place, all, size) > .5);
        const Look* best = nullptr;
        std::vector<double> common(looks.size()), commonWithBest;
        for (std::size_t i = 0; i < looks.size(); ++i) {
            double agreed = 0;
            for (std::size_t k = 0; k < looks.size(); ++k) {
                common[k] = k == i ? 1 : overlap(masks[i], masks[k]);
                agreed += looks[k].clearness * (k == i ? alone : common[k]);
            }
            const double worth = looks[i].clearness * looks[i].clearness * agreed;
            if (worth <= surety) continue;
            surety = worth;
            best = &looks[i];
            commonWithBest = common;
        }
        if (!best) return;
        place = surroundings(best->thing(), .2, photo.size());
        chances = cv::Mat(seenSide, seenSide, CV_32F, cv::Scalar(0));
        double sum = 0;
        for (std::size_t i = 0; i < looks.size(); ++i) {
            if (commonWithBest[i] < alike) continue;
            const double worth = looks[i].clearness * commonWithBest[i] * commonWithBest[i];
            chances += worth * movedTo(looks[i].chances, looks[i].place, place, chances.size());
            sum += worth;
        }
        chances /= sum;
    }

    double surety = 0;
    cv::Rect place;
    cv::Mat chances;
};

// Whether a thing goes on beyond a part of the photo, or nearly so.
bool isCutOff(const cv::Rect& thing, const cv::Rect& part, cv::Size photo) {
    const int rim = std::max(part.width, part.height) / 14;
    return (part.x > 0 && thing.x < part.x + rim) || (part.y > 0 && thing.y < part.y + rim) ||
           (part.br().x < photo.width && thing.br().x > part.br().x - rim) ||
           (part.br().y < photo.height && thing.br().y > part.br().y - rim);
}

// What has a name in a part of the photo, and is all there.
std::vector<KnownThing> thingsIn(const cv::Rect& part, const cv::Mat& photo) {
    constexpr int bed = 59, table = 60; // others lie on them
    std::vector<KnownThing> found;
    for (KnownThing thing : knownThings(photo(part))) {
        thing.place += part.tl();
        if (thing.kind != bed && thing.kind != table && !isCutOff(thing.place, part, photo.size()))
            found.push_back(thing);
    }
    return found;
}

// Where those lie that are asked for, the surest first.
template <typename Function>
std::vector<cv::Rect> placesOf(std::vector<KnownThing> things, const Function& isAskedFor) {
    constexpr double alike = .65;
    std::erase_if(things, [&](const KnownThing& thing) { return !isAskedFor(thing); });
    std::ranges::sort(things, std::greater(), &KnownThing::surety);
    std::vector<cv::Rect> places;
    for (const KnownThing& thing : things) {
        const auto isThis = [&](const cv::Rect& place) { return commonPart(place, thing.place) > alike; };
        if (std::ranges::none_of(places, isThis)) places.push_back(thing.place);
    }
    return places;
}

// What was seen there, and what has a name near it.
struct Sight {
    std::vector<Look> looks;
    std::vector<KnownThing> things;
};

// From the whole photo closer and closer; and at what has a name, of which much is known only from near.
Sight sightAt(const cv::Mat& photo, cv::Point point) {
    constexpr std::size_t mostPlaces = 3, eyeCount = 3;
    constexpr double named = 1.3, sure = 1;
    constexpr std::array knownFrom{1., .75, .5, .35};
    constexpr std::array<std::array<double, 2>, eyeCount> parts{{{1, .6}, {.36, .22}, {.13, .08}}};
    std::array<std::vector<KnownThing>, knownFrom.size()> known;
    std::array<std::optional<Eye>, eyeCount> eyes;
    std::vector<Look> looks(2 * eyeCount);
    cv::parallel_for_({0, int(eyeCount + knownFrom.size())}, [&](const cv::Range& range) {
        for (auto i = std::size_t(range.start); i < std::size_t(range.end); ++i) {
            if (i >= eyeCount) {
                const std::size_t which = i - eyeCount;
                known[which] = thingsIn(partAround(point, knownFrom[which], photo.size()), photo);
                continue;
            }
            eyes[i].emplace(photo, point);
            for (std::size_t k = 0; k < 2; ++k)
                looks[2 * i + k] = eyes[i]->look(partAround(point, parts[i][k], photo.size()));
        }
    });
    std::vector<KnownThing> things;
    for (const auto& some : known)
        things.insert(things.end(), some.begin(), some.end());
    const auto isThere = [point](const KnownThing& thing) { return thing.place.contains(point); };
    for (const cv::Rect& place : placesOf(things, isThere) | std::views::take(mostPlaces)) {
        looks.push_back(eyes[0]->look(surroundings(place, .15, photo.size()), place));
        looks.back().clearness *= named;
    }
    // Of what fills the photo, no part shows more.
    const Agreement found(looks, photo);
    if (found.surety > 0 && found.surety < sure) looks.push_back(eyes[0]->look(found.place));
    return {looks, things};
}

// Of several of a kind that touch, each keeps what is more surely its own.
void leaveOthers(Agreement& found, const cv::Mat& photo, cv::Point point, const std::vector<KnownThing>& things) {
    constexpr double alike = .5;
    constexpr std::size_t most = 3;
    const cv::Rect thing = Look{.place = found.place, .box = {}, .chances = found.chances}.thing();
    const auto like = [&](const KnownThing& other) { return commonPart(other.place, thing); };
    const auto own = std::ranges::max_element(things, {}, like);
    if (own == things.end() || like(*own) < alike) return;
    const auto isOther = [&](const KnownThing& other) {
        return other.kind == own->kind && like(other) < alike && !(other.place & thing).empty();
    };
    const cv::Point2d at((point.x - found.place.x) * double(seenSide) / found.place.width,
                         (point.y - found.place.y) * double(seenSide) / found.place.height);
    ClickNetwork network;
    for (const cv::Rect& box : placesOf(things, isOther) | std::views::take(most)) {
        const cv::Rect place = surroundings(box, .15, photo.size());
        const cv::Mat theirs = movedTo(network.look(photo, place, (box.tl() + box.br()) / 2, box), place, found.place,
                                       found.chances.size());
        // Whose middle is covered by this one has not been seen.
        if (theirs.at<float>(at) > .5) continue;
        found.chances.setTo(0, (theirs > .5) & (theirs > found.chances));
    }
}

// With a sharp outline, and as large as the photo; or nothing.
cv::Mat maskOf(const Agreement& found, const cv::Mat& photo) {
    constexpr double likely = .6;
    const cv::Mat colors = photo(found.place), lab = inLab(fitted(colors, seenSide));
    cv::Mat seen, reach;
    cv::resize(found.chances, seen, lab.size(), 0, 0, cv::INTER_LINEAR);
    cv::dilate(seen > .5, reach, cv::Mat::ones(13, 13, CV_8U));
    const cv::Mat all = (tidied(cutAlongEdges(lab, seen), seen) | (seen > .9)) & reach;
    const cv::Mat thing = partsIn(seen > likely, all, .5);
    if (cv::countNonZero(thing) == 0) return {};
    cv::Mat result(photo.size(), CV_8U, cv::Scalar(0));
    softEdges(colors, thing).copyTo(result(found.place));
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
    constexpr double leastSure = .25;
    const cv::Mat photo = opaqueColors(picture->pixels());
    const cv::Point point(std::clamp(int(spot.x * photo.cols), 0, photo.cols - 1),
                          std::clamp(int(spot.y * photo.rows), 0, photo.rows - 1));
    const auto [looks, things] = sightAt(photo, point);
    Agreement found(looks, photo);
    if (found.surety == 0) return nullptr;
    if (found.surety > leastSure) {
        leaveOthers(found, photo, point, things);
        const cv::Mat thing = maskOf(found, photo);
        return thing.empty() ? nullptr : make<CGImage>(grayImage(thing));
    }
    // A lily, or a palace that goes on beyond the photo: that is what the photo is about.
    constexpr double alike = .6;
    const cv::Mat subject = subjectAt(picture, point);
    const auto isThis = [&](const Look& look) {
        return look.clearness > 0 && commonPart(cv::boundingRect(subject), look.thing()) > alike;
    };
    return !subject.empty() && std::ranges::any_of(looks, isThis) ? make<CGImage>(grayImage(subject)) : nullptr;
}
