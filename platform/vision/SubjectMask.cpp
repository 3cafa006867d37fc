#include "platform/vision/SubjectMask.h"

#include "platform/graphics/CGImage.h"
#include "platform/vision/ClickNetwork.h"
#include "platform/vision/EdgeCut.h"
#include "platform/vision/Focus.h"
#include "platform/vision/InstalledNetwork.h"
#include "platform/vision/KnownThings.h"
#include "platform/vision/LostParts.h"
#include "platform/vision/NamedParts.h"
#include "platform/vision/SkyThrough.h"
#include "platform/vision/SoftEdges.h"
#include "platform/vision/SubjectAlone.h"
#include "platform/vision/SubjectNetwork.h"

#include <ranges>

using namespace Qt::StringLiterals;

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

double partOf(const cv::Mat& mask) {
    return cv::countNonZero(mask) / double(mask.total());
}

int pieces(const cv::Mat& mask) {
    cv::Mat labels;
    return cv::connectedComponents(mask, labels) - 1;
}

// Whether the picture ends within it.
bool isCutOff(const cv::Mat& mask) {
    const int touching = std::max(cv::countNonZero(mask.col(0)), cv::countNonZero(mask.col(mask.cols - 1)));
    return touching > mask.rows / 5;
}

// Hills do, from one side to the other.
bool fillsTheWidth(const cv::Mat& mask) {
    return std::min(cv::countNonZero(mask.col(0)), cv::countNonZero(mask.col(mask.cols - 1))) > mask.rows / 10;
}

struct Candidate {
    cv::Mat mask;
    double worth = 0;
    // Of that, how well the outline keeps to edges and colours.
    double outline = 0;
    // What else stands out, apart from it: somebody's dog.
    std::vector<cv::Mat> companions = {};
    // No second network sees the same.
    bool isDoubtful = false;
    // How surely a network sees just this.
    double surety = 1;
    // The longest part of its outline where the photo has no edge.
    double gap = 0;
    // What each network sees, first the one that knows people and animals.
    std::vector<cv::Mat> looks = {};
};

cv::Mat reduced(const cv::Mat& chances, const cv::Mat& lab) {
    cv::Mat result;
    cv::resize(chances, result, lab.size(), 0, 0, cv::INTER_AREA);
    return result;
}

// A sharp outline for what was seen, and how likely it is the right one.
Candidate outlined(const cv::Mat& chances, const cv::Mat& lab) {
    const cv::Mat seen = reduced(chances, lab);
    const cv::Mat mask = tidied(cutAlongEdges(lab, seen), seen);
    const double outline = worthOfOutline(lab, mask);
    if (outline <= 0) return {};
    return {mask, outline + overlap(seen > .5, mask) + .1 * std::min(1., partOf(mask) / .2), outline};
}

struct Finding {
    Candidate best;
    // The mean of all looks.
    cv::Mat chances;
};

// The network looks at the whole picture, then twice more at what it found.
Finding find(SubjectNetwork& network, const cv::Mat& picture, const cv::Mat& lab) {
    Finding finding;
    const cv::Rect all(0, 0, picture.cols, picture.rows);
    cv::Rect place = all;
    cv::Mat sum(picture.size(), CV_32F, cv::Scalar(0)), looks = sum.clone(), strongest = sum.clone();
    int look = 0;
    const auto consider = [&](const cv::Mat& chances) {
        auto found = outlined(chances, lab);
        // Of two that are as good, the closer look knows more of what is thin.
        found.worth += .005 * look;
        if (found.worth > finding.best.worth && !found.mask.empty()) finding.best = std::move(found);
    };
    for (; look < 3; ++look) {
        const cv::Mat chances = network.look(picture(place));
        cv::Mat whole(picture.size(), CV_32F, cv::Scalar(0));
        chances.copyTo(whole(place));
        sum(place) += chances;
        looks(place) += cv::Scalar(1);
        cv::max(strongest, whole, strongest);
        consider(whole);

        const cv::Rect closer = surroundings(chances, place, all);
        if (closer.empty() || closer == place) break;
        place = closer;
    }
    // Each look may have seen another part of it.
    if (look > 0) consider(strongest);
    finding.chances = sum / looks;
    return finding;
}

// The first network knows whom it knows so well that it overlooks others, which the rest see.
std::vector<cv::Mat> companionsOf(const cv::Mat& mask, const std::vector<cv::Mat>& seenByOthers) {
    constexpr double least = .15;
    cv::Mat votes(mask.size(), CV_8U, cv::Scalar(0)), around;
    for (const cv::Mat& seen : seenByOthers)
        if (!seen.empty()) votes += (seen > 0) / 255;
    cv::dilate(mask, around, cv::getStructuringElement(cv::MORPH_ELLIPSE, {7, 7}));
    votes.setTo(0, around);
    cv::Mat labels, stats, centers;
    const int count = cv::connectedComponentsWithStats(votes == int(seenByOthers.size()), labels, stats, centers, 4);
    std::vector<cv::Mat> companions;
    for (int label = 1; label < count; ++label)
        if (stats.at<int>(label, cv::CC_STAT_AREA) > least * cv::countNonZero(mask))
            companions.push_back(labels == label);
    return companions;
}

// Dark trunks before dark water look like a hole in whoever wears them, though not to all networks.
void fillHoles(cv::Mat& mask, const cv::Mat& chances) {
    cv::Mat labels;
    const int count = cv::connectedComponents(~mask, labels, 4);
    for (int label = 1; label < count; ++label) {
        const cv::Mat hole = labels == label;
        if (cv::mean(chances, hole)[0] > .75) mask.setTo(255, hole);
    }
}

// A cloud beside somebody, of which the networks see a little.
void leaveWhatIsHardlySeen(cv::Mat& mask, const cv::Mat& chances) {
    constexpr double crumb = .01, hardly = .6;
    cv::Mat labels, stats, centers;
    const int count = cv::connectedComponentsWithStats(mask, labels, stats, centers, 8);
    const double all = cv::countNonZero(mask);
    std::vector<double> seen(std::size_t(count), 0);
    for (int label = 1; label < count; ++label)
        if (stats.at<int>(label, cv::CC_STAT_AREA) > crumb * all)
            seen[std::size_t(label)] = cv::mean(chances, labels == label)[0];
    const double most = *std::ranges::max_element(seen);
    for (int label = 1; label < count; ++label)
        if (seen[std::size_t(label)] < hardly * most) mask.setTo(0, labels == label);
}

// `looks` are what each network sees, `seen` is their mean.
void leaveTheRest(Candidate& found, const Focus& focus, const cv::Mat& lab, const std::vector<cv::Mat>& looks,
                  const cv::Mat& seen) {
    const auto surest = [&] {
        double most = 0;
        for (const cv::Mat& look : looks)
            most = std::max(most, agreement(found.mask, look));
        return most;
    };
    const cv::Mat whole = found.mask;
    const double before = surest();
    found.mask = partInFront(focus, lab, whole);
    leaveWhatIsHardlySeen(found.mask, seen);
    if (cv::countNonZero(found.mask) < cv::countNonZero(whole)) {
        // Whoever was clear with others behind is so without them.
        const double better = std::max(0., worthOfOutline(lab, found.mask) - found.outline);
        found.worth += better;
        found.outline += better;
    }
    found.surety = std::max(before, surest());
    found.gap = longestGap(focus, found.mask);
}

// Of two that are nearly alike, whether the first has all of the second and more, which the networks see, too, and an
// outline that is as clean.
bool isMoreComplete(const Candidate& own, const Candidate& other, const std::vector<cv::Mat>& looks) {
    constexpr double clearly = .01, hardly = .035, nearlyAll = .97;
    double more = 0;
    for (const cv::Mat& look : looks)
        more += agreement(own.mask, look) - agreement(other.mask, look);
    return more > clearly && own.outline > other.outline - hardly &&
           cv::countNonZero(own.mask & other.mask) > nearlyAll * cv::countNonZero(other.mask);
}

// Whether the network that has learnt most is right where the others found something else. `chances` are what it sees,
// `surety` is how surely the others see somebody.
bool seesMoreClearly(const Candidate& own, const Candidate& others, const cv::Mat& chances, double surety) {
    constexpr double clearly = .08, cleaner = .05, half = .55, likely = .8, clean = .5;
    const double common = others.mask.empty() ? 0 : overlap(own.mask, others.mask);
    if (own.worth < others.worth - .1) return false;
    // A tuft out of a dune is no subject.
    const double seen = agreement(own.mask, chances);
    if (seen < half && own.outline < clean) return false;
    // Nor is somebody with a piece of the rock behind him.
    if (surety > half && seen < likely) return false;
    // A plant leaf by leaf, where the others see one tuft.
    if (common > half && own.outline > others.outline + cleaner) return true;
    return own.worth + seen > others.worth + agreement(others.mask, chances) + clearly;
}

// A clean outline is enough. Else what is small has to stand out more, or it is a part of something: the pot without
// its plant, a piece of a cloud.
bool isClear(const Candidate& found) {
    constexpr double poor = .3, none = .1, clean = .45, sure = .85;
    // A pot without its plant; and a shore or a hill goes on beyond the picture.
    if (found.surety < (isCutOff(found.mask) ? .62 : .55)) return false;
    if (found.outline > clean) return true;
    // Half a chair with half of its table, or a piece of a room.
    if ((found.surety < .73 && found.gap > .035) || (found.surety < .5 && partOf(found.mask) > .15)) return false;
    // An animal that fills the picture, half behind leaves; or cups, one beside the other.
    const bool isStrange = found.isDoubtful || (fillsTheWidth(found.mask) && found.surety < sure);
    if (found.outline < (isStrange ? poor : none)) return false;
    if (partOf(found.mask) > .12) return found.worth > 1.1;
    return found.worth > (isCutOff(found.mask) ? 1.35 : 1.2);
}

Candidate subjectOf(const cv::Mat& colors, bool onlyPeople = false) {
    constexpr double leastWorth = .3;
    const cv::Mat picture = fitted(colors, seenSide);
    cv::Mat lab;
    fitted(colors, cutSide).convertTo(lab, CV_32F, 1 / 255.);
    cv::cvtColor(lab, lab, cv::COLOR_BGR2Lab);

    std::vector<SubjectNetwork> networks;
    networks.emplace_back(u"people"_s);
    if (!onlyPeople) {
        networks.emplace_back(u"things"_s);
        networks.emplace_back(u"subjects"_s);
    }
    std::vector<Finding> findings(networks.size());
    cv::parallel_for_({0, int(networks.size())}, [&](const cv::Range& range) {
        for (int i = range.start; i < range.end; ++i)
            findings[std::size_t(i)] = find(networks[std::size_t(i)], picture, lab);
    });
    std::vector<cv::Mat> seenByOthers;
    for (std::size_t i = 1; i < findings.size(); ++i)
        seenByOthers.push_back(findings[i].best.mask.clone());
    Finding ofExpert;
    if (!onlyPeople) {
        ofExpert = std::move(findings.back());
        findings.pop_back();
    }

    std::vector<cv::Mat> looks;
    cv::Mat seenByAll(lab.size(), CV_32F, cv::Scalar(0));
    for (const Finding& finding : findings)
        seenByAll += looks.emplace_back(reduced(finding.chances, lab));
    if (!onlyPeople) seenByAll += looks.emplace_back(reduced(ofExpert.chances, lab));
    seenByAll /= double(looks.size());

    const Candidate ofFirst = findings[0].best;
    Candidate best{{}, leastWorth};
    cv::Mat together(picture.size(), CV_32F, cv::Scalar(0));
    for (Finding& finding : findings) {
        if (finding.best.worth > best.worth) best = std::move(finding.best);
        together += finding.chances / double(findings.size());
    }
    // What one network overlooks the other may see.
    if (findings.size() > 1) {
        if (auto found = outlined(together, lab); found.worth > best.worth) best = std::move(found);
    }
    // Whom the first network sees this surely is a person or an animal.
    constexpr double known = .85, clearly = .02;
    const cv::Mat seenByFirst = reduced(findings[0].chances, lab);
    double surety = agreement(best.mask, seenByFirst);
    // Before a dark ground, a face without its hair or a shirt without its head has the cleaner outline.
    const double wholeSurety = agreement(ofFirst.mask, seenByFirst);
    if (wholeSurety > std::max(known, surety + clearly) &&
        agreement(best.mask, reduced(findings.back().chances, lab)) < known) {
        best = ofFirst;
        surety = wholeSurety;
    }
    if (surety <= known && ofExpert.best.worth > leastWorth) {
        constexpr double alike = .85;
        if (best.mask.empty() || overlap(ofExpert.best.mask, best.mask) <= alike) {
            if (seesMoreClearly(ofExpert.best, best, looks.back(), surety)) best = ofExpert.best;
        } else if (isMoreComplete(ofExpert.best, best, looks)) {
            best.mask = ofExpert.best.mask;
        }
    }
    if (best.mask.empty()) return best;
    fillHoles(best.mask, seenByAll);
    // The foot of a glass stands apart when the stem is overlooked: perhaps one of the networks saw that.
    if (findings.size() > 1 && pieces(best.mask) > 1) {
        const auto whole = outlined(cv::max(findings[0].chances, findings[1].chances), lab);
        if (!whole.mask.empty() && pieces(whole.mask) == 1 && overlap(whole.mask, best.mask) > .8) best = whole;
    }
    if (surety > known && !onlyPeople) best.companions = companionsOf(best.mask, seenByOthers);
    seenByOthers.push_back(ofFirst.mask);
    best.isDoubtful = std::ranges::count_if(seenByOthers, [&](const cv::Mat& seen) {
                          return !seen.empty() && overlap(seen, best.mask) > .3;
                      }) < 2;
    const Focus focus(colors);
    leaveTheRest(best, focus, lab, looks, seenByAll);
    constexpr double likely = .8;
    if (!onlyPeople) addLostParts(best.mask, surety > likely, networks[0], picture, focus, looks);
    best.looks = std::move(looks);
    return best;
}

// The same place as in a smaller picture of these colors, which is so wide.
cv::Rect placeIn(const cv::Mat& colors, const cv::Rect& place, int width) {
    const double scale = double(colors.cols) / width;
    return cv::Rect(int(place.x * scale), int(place.y * scale), int(place.width * scale), int(place.height * scale)) &
           cv::Rect({}, colors.size());
}

struct NearLook {
    cv::Rect place;
    cv::Mat mask;
};

// `thing`, one of `things`, from near, where more of it is seen. Nothing if what is seen there is, for the most part,
// something else.
std::optional<NearLook> lookFromNear(const cv::Mat& colors, const cv::Mat& things, const cv::Mat& thing, double most) {
    const cv::Rect place = surroundings(thing / 255, {}, {{}, thing.size()});
    if (place.empty()) return {};
    const cv::Rect near = placeIn(colors, place, thing.cols);
    const Candidate seen = subjectOf(colors(near));
    if (seen.mask.empty() || !isClear(seen)) return {};
    cv::Mat known, there;
    cv::resize(things(place), known, seen.mask.size(), 0, 0, cv::INTER_NEAREST);
    cv::resize(thing(place), there, seen.mask.size(), 0, 0, cv::INTER_NEAREST);
    if (cv::countNonZero(seen.mask & known) < most * cv::countNonZero(seen.mask) ||
        cv::countNonZero(seen.mask & there) < most * cv::countNonZero(there))
        return {};
    return NearLook{near, softEdges(colors(near), seen.mask)};
}

void addCompanions(const cv::Mat& colors, const Candidate& found, cv::Mat& mask) {
    for (const cv::Mat& companion : found.companions) {
        const auto seen = lookFromNear(colors, found.mask | companion, companion, .7);
        if (!seen) continue;
        cv::Mat part = mask(seen->place);
        cv::max(part, seen->mask, part);
    }
}

// In a small picture of the whole photo, a horse on a beach loses its back to the sand.
void outlineSmallThings(const cv::Mat& colors, const Candidate& found, cv::Mat& mask) {
    constexpr double small = .3, least = .1;
    const bool hasMorePoints = std::max(colors.cols, colors.rows) > 1.3 * seenSide;
    if (!hasMorePoints) return;
    cv::Mat labels, stats, centers;
    const int count = cv::connectedComponentsWithStats(found.mask, labels, stats, centers, 8);
    const double all = cv::countNonZero(found.mask);
    for (int label = 1; label < count; ++label) {
        const cv::Mat thing = labels == label;
        const cv::Rect place = surroundings(thing / 255, {}, {{}, thing.size()});
        if (stats.at<int>(label, cv::CC_STAT_AREA) < least * all || place.area() > small * double(thing.total()))
            continue;
        const auto seen = lookFromNear(colors, found.mask, thing, .85);
        if (!seen) continue;
        cv::Mat before;
        cv::dilate(thing, before, cv::getStructuringElement(cv::MORPH_ELLIPSE, {13, 13}));
        before.setTo(0, found.mask & ~thing);
        cv::resize(before, before, mask.size(), 0, 0, cv::INTER_NEAREST);
        mask.setTo(0, before);
        cv::Mat part = mask(seen->place);
        cv::max(part, seen->mask, part);
    }
}

Ref<CGImage> maskOfLoneThing(const cv::Mat& colors) {
    const cv::Mat picture = fitted(colors, seenSide);
    SubjectNetwork network(u"things"_s);
    const cv::Rect place = subjectAlone(network, picture);
    // An eye in black fur is a part of somebody.
    constexpr double known = .5;
    if (place.empty() || cv::mean(SubjectNetwork(u"people"_s).look(picture)(place))[0] > known) return {};
    const cv::Rect near = placeIn(colors, place, picture.cols);
    const Candidate found = subjectOf(colors(near));
    if (found.mask.empty() || !isClear(found)) return {};
    cv::Mat mask(colors.size(), CV_8U, cv::Scalar(0));
    softEdges(colors(near), found.mask).copyTo(mask(near));
    return make<CGImage>(grayImage(mask));
}

// A look at a body with so much of the photo around it. Beyond the photo its rim goes on: who fills a photo stands out
// once there is ground around him.
class BodyLook {
public:
    BodyLook(const cv::Mat& colors, const cv::Rect& body, double margin) {
        constexpr int mostSide = 1024;
        const int more = int(margin * std::max(body.width, body.height));
        const cv::Rect wide(body.x - more, body.y - more, body.width + 2 * more, body.height + 2 * more);
        place = wide & cv::Rect({}, colors.size());
        const cv::Mat there = fitted(colors(place), mostSide);
        const auto beyond = [&](int points) { return points * there.cols / place.width; };
        const cv::Point corner(beyond(place.x - wide.x), beyond(place.y - wide.y));
        cv::Mat view;
        cv::copyMakeBorder(there, view, corner.y, beyond(wide.br().y - place.br().y), corner.x,
                           beyond(wide.br().x - place.br().x), cv::BORDER_REPLICATE);
        found = subjectOf(view);
        if (found.mask.empty()) return;
        cv::Mat whole;
        cv::resize(found.mask, whole, view.size(), 0, 0, cv::INTER_NEAREST);
        mask = fitted(whole(cv::Rect(corner, there.size())), cutSide) > 127;
    }

    // Whether the network that knows people and animals sees just this, and none sees nearly as much beside it, as
    // where something is a part of a plant.
    bool isSomebody() const {
        constexpr double likely = .5, mostBeside = .4, hardly = .3;
        if (cv::countNonZero(mask) == 0 || surety() < likely) return false;
        cv::Mat near, wide;
        cv::dilate(found.mask, near, cv::Mat::ones(7, 7, CV_8U));
        cv::dilate(found.mask, wide, cv::Mat::ones(41, 41, CV_8U));
        return std::ranges::none_of(found.looks, [&](const cv::Mat& look) {
            const double there = cv::mean(look, found.mask)[0];
            return there > hardly && cv::mean(look, wide & ~near)[0] > mostBeside * there;
        });
    }
    double surety() const { return agreement(found.mask, found.looks[0]); }
    bool isClear() const { return ::isClear(found); }

    // Where he is in the photo.
    cv::Rect body() const {
        const cv::Rect there = cv::boundingRect(mask);
        const double scale = double(place.width) / mask.cols;
        return {place.x + int(there.x * scale), place.y + int(there.y * scale), int(there.width * scale),
                int(there.height * scale)};
    }
    // The mask as another look would have it.
    cv::Mat maskIn(const BodyLook& other) const {
        const double scale = double(other.mask.cols) / other.place.width, size = scale * place.width / mask.cols;
        const cv::Matx23d moved(size, 0, scale * (place.x - other.place.x), 0, size, scale * (place.y - other.place.y));
        cv::Mat result;
        cv::warpAffine(mask, result, moved, other.mask.size(), cv::INTER_NEAREST);
        return result;
    }

    // The part of the photo that is in view, and what stands out there.
    cv::Rect place;
    cv::Mat mask;

private:
    Candidate found;
};

// Beside things that have a name, what has none is a part of one, such as a peg in a plant.
bool isPartOfSomething(const cv::Mat& colors, const cv::Rect& body) {
    const std::vector<KnownThing> things = knownThings(colors);
    return !things.empty() && std::ranges::none_of(things, [&](const KnownThing& thing) {
        return (thing.place & body).area() > .5 * (thing.place | body).area();
    });
}

// A kangaroo among bushes, or a black cat that fills the photo, is seen only from nearer or from further away. Two
// looks have to see the same.
Ref<CGImage> maskOfOverlookedBody(const cv::Mat& colors, const std::vector<cv::Mat>& looks) {
    constexpr std::size_t mostBodies = 2;
    constexpr double sure = .65, alike = .7;
    if (looks.empty()) return {};
    cv::Mat seen(looks[0].size(), CV_32F, cv::Scalar(0));
    for (const cv::Mat& look : looks)
        seen += look / double(looks.size());
    const cv::Mat picture = fitted(colors, seenSide);
    SubjectNetwork people(u"people"_s);
    for (const cv::Rect& body : overlookedBodies(people, picture, seen) | std::views::take(mostBodies)) {
        const BodyLook wide(colors, placeIn(colors, body, picture.cols), .45);
        if (!wide.isSomebody() || !wide.isClear()) continue;
        const BodyLook near(colors, wide.body(), .3);
        if (!near.isSomebody() || std::max(near.surety(), wide.surety()) < sure ||
            overlap(near.maskIn(wide), wide.mask) < alike)
            continue;
        if (isPartOfSomething(colors(near.place), near.body() - near.place.tl())) continue;
        cv::Mat mask(colors.size(), CV_8U, cv::Scalar(0));
        // Each may have missed an ear.
        softEdges(colors(near.place), near.mask | wide.maskIn(near)).copyTo(mask(near.place));
        return make<CGImage>(grayImage(mask));
    }
    return {};
}

// A red board on a striped road: most networks see the stripes, but a click on it takes just this.
bool isTakenByClick(const Candidate& found, const cv::Mat& colors) {
    constexpr double clean = .4, same = .85;
    if (found.outline < clean) return false;
    return overlap(ClickNetwork().lookAt(fitted(colors, seenSide), found.mask) > .5, found.mask) > same;
}

// Grass before the sea, which fills half of the photo: the networks that look for something alone see nothing, but
// clicks all over it take the same.
Ref<CGImage> maskOfWideThing(const cv::Mat& colors) {
    constexpr double clean = .45, inFront = .9;
    constexpr std::array<std::array<double, 2>, 5> clicks{{{.5, .35}, {.25, .6}, {.5, .6}, {.75, .6}, {.5, .85}}};
    const cv::Mat picture = fitted(colors, seenSide);
    const cv::Rect all({}, picture.size());
    const int rim = all.width / 32;
    const cv::Rect box(rim, rim, all.width - 2 * rim, all.height - 2 * rim);
    std::array<cv::Mat, clicks.size()> looks;
    cv::parallel_for_({0, int(clicks.size())}, [&](const cv::Range& range) {
        for (auto i = std::size_t(range.start); i < std::size_t(range.end); ++i)
            looks[i] =
                ClickNetwork().look(picture, all, {int(clicks[i][0] * all.width), int(clicks[i][1] * all.height)}, box);
    });
    cv::Mat chances(looks[0].size(), CV_32F, cv::Scalar(0));
    for (const cv::Mat& look : looks)
        chances += look / double(looks.size());
    const Candidate found = outlined(chances, inLab(fitted(colors, cutSide)));
    // A mountain is a piece of the landscape, and stripes are many.
    if (found.outline < clean || pieces(found.mask) > 1 ||
        cv::countNonZero(found.mask.row(found.mask.rows - 1)) < inFront * found.mask.cols)
        return {};
    return make<CGImage>(grayImage(softEdges(colors, found.mask)));
}

} // namespace

Ref<CGImage> subjectMask(const Ref<CGImage>& photo) {
    if (const cv::Mat mask = seenByInstalledNetwork(photo->pixels()); !mask.empty())
        return make<CGImage>(grayImage(mask));
    const cv::Mat colors = opaqueColors(photo->pixels());
    Candidate found = subjectOf(colors);
    bool isThere = !found.mask.empty() && isClear(found);
    // What a network sees just like this misses nothing.
    constexpr double whole = .9;
    if (!found.mask.empty() && found.surety < whole)
        isThere = mendByName(found.mask, colors, found.looks.back()) || isThere || isTakenByClick(found, colors);
    // A kite is so small that the sky looks like more.
    constexpr double sure = 1.35, large = .3;
    if (!isThere || (found.worth < sure && partOf(found.mask) > large)) {
        if (const auto alone = maskOfLoneThing(colors)) return alone;
    }
    if (!isThere) {
        const auto body = maskOfOverlookedBody(colors, found.looks);
        return body ? body : maskOfWideThing(colors);
    }
    found.mask = withoutSky(inLab(fitted(colors, cutSide)), found.mask, found.looks[0]);
    cv::Mat mask = softEdges(colors, found.mask);
    outlineSmallThings(colors, found, mask);
    addCompanions(colors, found, mask);
    return make<CGImage>(grayImage(mask));
}

Ref<CGImage> personMask(const Ref<CGImage>& photo) {
    const cv::Mat colors = opaqueColors(photo->pixels());
    const Candidate found = subjectOf(colors, true);
    return found.mask.empty() ? nullptr : make<CGImage>(grayImage(softEdges(colors, found.mask)));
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
