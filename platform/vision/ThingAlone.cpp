#include "platform/vision/ThingAlone.h"

#include "platform/vision/EdgeCut.h"
#include "platform/vision/Focus.h"
#include "platform/vision/SoftEdges.h"
#include "platform/vision/SubjectNetwork.h"
#include "platform/vision/TouchingParts.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int nearSide = 224;

cv::Mat pieceAt(const cv::Mat& mask, cv::Point point) {
    if (!mask.at<uchar>(point)) return {};
    cv::Mat labels;
    cv::connectedComponents(mask, labels, 4);
    return labels == labels.at<int>(point);
}

cv::Mat grown(const cv::Mat& mask, int side) {
    cv::Mat result;
    cv::dilate(mask, result, cv::Mat::ones(side, side, CV_8U));
    return result;
}

cv::Rect withMargin(const cv::Rect& place, int margin) {
    return {place.x - margin, place.y - margin, place.width + 2 * margin, place.height + 2 * margin};
}

// Left, top, right, bottom: how much of each side something covers.
using Sides = std::array<double, 4>;

bool isWhole(const Sides& cut) {
    return std::ranges::all_of(cut, [](double part) { return part == 0; });
}

// The things, which were seen as one.
struct Group {
    explicit Group(const cv::Mat& mask)
        : mask(mask)
        , points(cv::countNonZero(mask))
        , place(cv::boundingRect(mask)) {
        const int sides =
            (place.x <= 2) + (place.y <= 2) + (place.br().x >= mask.cols - 2) + (place.br().y >= mask.rows - 2);
        isGround = sides > 2;
    }

    cv::Mat mask;
    double points;
    cv::Rect place;
    // It leaves the photo on three sides, as a trunk does. What sits on it may be small.
    bool isGround = false;
};

// A part of the photo around a point.
class NearView {
public:
    NearView(const cv::Mat& photo, const Group& group, cv::Point point, const cv::Rect& place,
             std::vector<SubjectNetwork>& networks)
        : group(group)
        , place(place)
        , colors(photo(place))
        , lab(inLab(fitted(colors, nearSide)))
        , focus(colors)
        , at(std::min(lab.cols - 1, (point.x - place.x) * lab.cols / place.width),
             std::min(lab.rows - 1, (point.y - place.y) * lab.rows / place.height))
        , looks(networks.size()) {
        known = partInView(group.mask);
        cv::parallel_for_({0, int(networks.size())}, [&](const cv::Range& range) {
            for (auto i = std::size_t(range.start); i < std::size_t(range.end); ++i) {
                cv::resize(networks[i].look(colors), looks[i], lab.size(), 0, 0, cv::INTER_AREA);
                looks[i].setTo(0, ~grown(known, 5));
            }
        });
    }

    // What lies at the point, if it is whole and stands for itself. `cut` tells where it goes on beyond the view.
    cv::Mat thing(Sides& cut) const {
        std::vector<cv::Mat> all = looks;
        cv::Mat mean(lab.size(), CV_32F, cv::Scalar(0));
        for (const cv::Mat& look : looks)
            mean += look / double(looks.size());
        all.push_back(mean);
        cv::Mat best;
        double most = 0, seen = 0;
        for (const cv::Mat& look : all) {
            const cv::Mat rough = pieceAt(look > .5, at);
            if (rough.empty()) continue;
            ++seen;
            const Sides sides = cutSides(rough);
            std::ranges::transform(cut, sides, cut.begin(), std::plus());
            if (!isWhole(sides)) continue;
            const cv::Mat sharp = pieceAt(outlined(look, rough), at);
            const cv::Mat& found = sharp.empty() ? rough : sharp;
            const double worth = isWhole(cutSides(found)) ? worthAlone(found) : 0;
            if (worth <= most) continue;
            most = worth;
            best = found;
        }
        for (double& part : cut)
            part /= std::max(1., seen);
        return best;
    }

    // That of a network which sees `thing` and nothing of `other`, if any does. Both masks are as large as the photo.
    cv::Mat lookWithout(const cv::Mat& other, const cv::Mat& thing) const {
        constexpr double clearly = .5, enough = .02;
        const cv::Mat here = partInView(thing), beside = partInView(other);
        const auto surety = [&](const cv::Mat& look) { return agreement(here, look) - cv::mean(look, beside)[0]; };
        const cv::Mat& surest = *std::ranges::max_element(looks, {}, surety);
        const bool isBeside = cv::countNonZero(beside) > enough * cv::countNonZero(here);
        return isBeside && surety(surest) > clearly ? surest : cv::Mat();
    }

    // With a sharp outline, what a look shows at the point.
    cv::Mat thingIn(const cv::Mat& look) const {
        const cv::Mat thing = outlined(look, look > .5);
        cv::Mat filled(lab.size(), CV_8U, cv::Scalar(0));
        std::vector<std::vector<cv::Point>> outlines;
        cv::findContours(thing, outlines, cv::RETR_EXTERNAL, cv::CHAIN_APPROX_NONE);
        cv::drawContours(filled, outlines, -1, 255, cv::FILLED);
        // A tongue has other colours than its dog.
        return pieceAt(thing | (filled & known), at);
    }

    cv::Mat softMask(const cv::Mat& thing) const {
        cv::Mat result(group.mask.size(), CV_8U, cv::Scalar(0));
        softEdges(colors, thing).copyTo(result(place));
        return result;
    }

private:
    cv::Mat partInView(const cv::Mat& mask) const {
        cv::Mat part;
        cv::resize(mask(place), part, lab.size(), 0, 0, cv::INTER_NEAREST);
        return part;
    }

    // Ground of the same colour, such as a rim of bark, stays where it is.
    cv::Mat outlined(const cv::Mat& look, const cv::Mat& rough) const {
        return (tidied(cutAlongEdges(lab, look), look) | (look > .9)) & grown(rough, 11);
    }

    Sides cutSides(const cv::Mat& thing) const {
        const auto covered = [](const cv::Mat& line) {
            constexpr double little = .04;
            const double part = cv::countNonZero(line) / double(line.total());
            return part > little ? part : 0;
        };
        return {place.x > 0 ? covered(thing.col(0)) : 0, place.y > 0 ? covered(thing.row(0)) : 0,
                place.br().x < group.mask.cols ? covered(thing.col(thing.cols - 1)) : 0,
                place.br().y < group.mask.rows ? covered(thing.row(thing.rows - 1)) : 0};
    }

    // 0 for a mere part of something: of a car its body without the wheels, of somebody his face.
    double worthAlone(const cv::Mat& thing) const {
        constexpr double nearlyAll = .82, leastOutline = .3, mostGap = .07, leastEdge = 11;
        const double points = cv::countNonZero(thing);
        const double part = points * place.area() / double(thing.total()) / group.points;
        if (part < (group.isGround ? .02 : .1) || part > nearlyAll || cv::countNonZero(thing & known) < .8 * points)
            return 0;
        const double outline = worthOfOutline(lab, thing);
        if (outline < leastOutline || longestGap(focus, thing) > mostGap) return 0;
        const float edge = weakEdge(focus, grown(thing, 3) & ~thing & ~grown(~known, 5));
        // The first network knows people and animals, and sees them whole.
        const cv::Mat body = pieceAt(looks[0] > .5, at);
        if (edge < leastEdge || (!body.empty() && cv::countNonZero(thing & body) < .8 * cv::countNonZero(body)))
            return 0;
        const double surest = suretyAlone(thing, part, edge);
        return surest > 0 ? outline + surest : 0;
    }

    // How surely a network sees it, if they don't see the others beside it just as well.
    double suretyAlone(const cv::Mat& thing, double part, float edge) const {
        constexpr double wellKnown = .85, clearEdge = 30;
        const cv::Mat others = known & grown(thing, 41) & ~grown(thing, 5);
        std::vector<double> sure, beside;
        bool isClosed = false;
        for (const cv::Mat& look : looks) {
            sure.push_back(agreement(thing, look));
            beside.push_back(cv::mean(look, others)[0]);
            isClosed = isClosed || (part < .5 && edge > clearEdge && sure.back() > .5 && beside.back() < .15);
        }
        const double surest = std::ranges::max(sure), most = std::ranges::max(beside);
        const bool isAlone = sure[0] > wellKnown ? beside[0] < (part > .5 ? .2 : .3) && most < .5
                             : group.isGround    ? surest > .5 && most < .3
                                                 : surest > .65 && most < .2;
        return isAlone || isClosed ? surest : 0;
    }

    const Group& group;
    cv::Rect place;
    cv::Mat colors, lab, known;
    Focus focus;
    cv::Point at;
    std::vector<cv::Mat> looks;
};

// Two dogs that touch are seen together from afar, and each without the other from near. Nobody's head is seen without
// the body, nor the body without the head.
cv::Mat oneOfSeveral(const cv::Mat& photo, const Group& group, const cv::Rect& around, cv::Point point,
                     std::vector<SubjectNetwork>& networks) {
    constexpr double narrowing = 1.25;
    const cv::Mat parts = partsThatTouch(fitted(group.mask(around), nearSide) > 127, narrowing);
    if (parts.empty()) return {};
    cv::Mat numbers(photo.size(), CV_32S, cv::Scalar(0)), there = numbers(around);
    cv::resize(parts, there, there.size(), 0, 0, cv::INTER_NEAREST);
    const int number = numbers.at<int>(point);
    if (number == 0) return {};
    const cv::Mat thing = numbers == number, others = (numbers > 0) & ~thing;
    const auto viewOf = [&](const cv::Mat& some) {
        const cv::Rect place = cv::boundingRect(some);
        const cv::Rect near = withMargin(place, std::max(place.width, place.height) / 10);
        return NearView(photo, group, point, near & cv::Rect({}, photo.size()), networks);
    };
    const NearView view = viewOf(thing);
    const cv::Mat look = view.lookWithout(others, thing);
    if (look.empty() || viewOf(others).lookWithout(thing, others).empty()) return {};
    const cv::Mat found = view.thingIn(look);
    return found.empty() ? found : view.softMask(found);
}

} // namespace

cv::Mat thingAlone(const cv::Mat& photo, const cv::Mat& things, cv::Point point) {
    constexpr int mostLooks = 12;
    const cv::Rect all({}, photo.size());
    const Group group(things > 127);
    if (group.place.empty()) return {};
    const cv::Rect around = withMargin(group.place, std::max(group.place.width, group.place.height) / 8) & all;
    std::vector<SubjectNetwork> networks;
    for (const QString& name : {u"people"_s, u"things"_s, u"outdoors"_s})
        networks.emplace_back(name);

    // A third of the group, then wider and wider, to where the thing goes on.
    cv::Rect place = withMargin({point, cv::Size(1, 1)}, int(.19 * std::sqrt(group.points)) + 4) & all;
    for (int look = 0; look < mostLooks; ++look) {
        const NearView view(photo, group, point, place, networks);
        Sides cut{};
        if (const cv::Mat thing = view.thing(cut); !thing.empty()) return view.softMask(thing);
        const auto more = [&](std::size_t side) {
            const double part = isWhole(cut) ? .2 : cut[side] == 0 ? 0 : .08 + .4 * cut[side];
            return int(part * std::max(place.width, place.height));
        };
        const cv::Rect wider(place.tl() - cv::Point(more(0), more(1)), place.br() + cv::Point(more(2), more(3)));
        const cv::Rect next = place | (wider & around);
        if (next == place) break;
        place = next;
    }
    return oneOfSeveral(photo, group, around, point, networks);
}
