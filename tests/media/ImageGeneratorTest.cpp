/*
 * Asks AVAssetImageGenerator for single pictures and checks their number, size and direction. The
 * films carry a number in each picture, which numberOn reads back, so a time can be checked
 * against the picture it must give. The synchronous tests go through picture(), which makes a new
 * generator per call and lets the caller set it up before the copy. The last test asks several
 * generators asynchronously and collects the answers under a mutex, with a semaphore to count
 * them.
 */
#include "platform/foundation/Semaphore.h"
#include "platform/graphics/CGImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVVideoComposition.h"
#include "tests/media/Clips.h"
#include "tests/media/Compositors.h"

#include <QTransform>

#include <mutex>
#include <set>

namespace {

// Zero tolerance on both sides demands the picture at that very time instead of a near one that is
// cheaper to reach. The caller's settings come after it and so may override it. Errors pass
// through to the caller, as the test with the absent file needs.
QImage picture(const Ref<AVAsset>& asset, double time, const std::function<void(AVAssetImageGenerator&)>& set = {}) {
    const auto generator = make<AVAssetImageGenerator>(asset);
    generator->requestedTimeToleranceBefore = generator->requestedTimeToleranceAfter = CMTime::zero;
    if (set) set(*generator);
    return generator->copyCGImage(CMTime::fromSeconds(time, 1000))->pixels();
}

// The place is given in fractions of the size, so one check fits pictures of different sizes. Both
// must stay below 1, since 1 would be one pixel past the edge.
bool isLight(const QImage& image, double x, double y) {
    return qGray(image.pixel(int(x * image.width()), int(y * image.height()))) > 127;
}

} // namespace

TEST(ImageGenerator, ShowsTheExactPicture) {
    const Clips clips;
    const auto film = make<AVURLAsset>(clips.film("film.mov", 300));
    // The times jump back and forth, so no picture may depend on the one asked for before. The
    // 0.002 keeps a product just below a whole number from being cut down: 3.3 s gives 99.06 and
    // so picture 99, while 9.99 s gives 299.76 and so 299.
    for (const double time : {0.0, 3.3, 9.99, 0.5, 7.0})
        EXPECT_EQ(numberOn(picture(film, time)), int((time + 0.002) * 30));
    // The last picture stays.
    EXPECT_EQ(numberOn(picture(film, 20)), 299);
    EXPECT_THROW(picture(make<AVURLAsset>(clips.url("none.mov")), 0), Error);

    // The size is a box to fit into, with the shape kept: 320x180 in 80x80 becomes 80x45. Below, a
    // height of 0 sets no limit, and a box wider than the film doesn't enlarge it.
    const QImage small = picture(film, 5, [](auto& generator) { generator.maximumSize = {80, 80}; });
    EXPECT_EQ(small.size(), QSize(80, 45));
    EXPECT_EQ(numberOn(small), 150);
    EXPECT_EQ(picture(film, 5, [](auto& generator) { generator.maximumSize = {4000, 0}; }).size(), QSize(320, 180));
}

// Cameras turn the film, not its pictures; whoever shows it turns them once.
TEST(ImageGenerator, TurnedFilmsAreUprightOnce) {
    const Clips clips;
    const QUrl stored = clips.film("film.mov", 10);
    struct Case {
        std::vector<double> matrix;
        int angle;
    };
    // The six numbers are a, b, c, d, tx, ty, with x' = ax + cy + tx and y' = bx + dy + ty. In the
    // second case x' = 180 - y and y' = x, which puts the 320x180 picture upright into 180x320.
    // The last case has the same turn without the shift, so its picture lies left of the origin,
    // and must come out the same.
    const Case cases[] = {{{1, 0, 0, 1, 0, 0}, 0},
                          {{0, 1, -1, 0, 180, 0}, 90},
                          {{-1, 0, 0, -1, 320, 180}, 180},
                          {{0, -1, 1, 0, 0, 320}, 270},
                          {{0, 1, -1, 0, 0, 0}, 90}};
    for (const Case& each : cases) {
        const auto film = make<AVURLAsset>(clips.turned(stored, "turned.mov", each.matrix));
        const QImage expected = numberedPicture(0, {320, 180}).transformed(QTransform().rotate(each.angle));
        const auto composition = make<AVMutableComposition>();
        const auto track = composition->addMutableTrack(AVMediaType::video);
        track->insertTimeRange(film->tracks()[0]->timeRange(), *film->tracks()[0], CMTime::zero);
        track->setPreferredTransform(film->tracks()[0]->preferredTransform());

        const auto session = AVAssetExportSession::create(composition, AVAssetExportPreset::highestQuality);
        // The distance from the start of the array is the number of the case, so each export gets
        // a name of its own. This needs the loop variable to be a reference.
        session->outputURL = clips.url(QString("%1.mov").arg(&each - cases));
        ASSERT_EQ(run(session), AVAssetExportSessionStatus::completed);
        const auto upright = [](AVAssetImageGenerator& generator) { generator.appliesPreferredTrackTransform = true; };
        // Five ways to the same first picture. A turn applied twice, or not at all, on one of them
        // shows up as a wrong shape or wrong corners.
        const std::pair<const char*, QImage> results[] = {
            {"file", picture(film, 0, upright)},
            {"composition", picture(composition, 0, upright)},
            {"small",
             picture(film, 0, [&](auto& generator) { upright(generator), generator.maximumSize = {160, 160}; })},
            {"with a video composition", picture(film, 0,
                                                 [&](auto& generator) {
                                                     upright(generator);
                                                     generator.videoComposition =
                                                         make<AVMutableVideoComposition>(*film);
                                                 })},
            {"exported", picture(make<AVURLAsset>(session->outputURL), 0, upright)},
        };
        for (const auto& [what, image] : results) {
            // Quarter turns swap the sides, half turns don't. The shape alone can't tell 90 from
            // 270 or 0 from 180, so the four corners are compared as well.
            EXPECT_EQ(image.width() > image.height(), each.angle % 180 == 0) << what << each.angle;
            for (const double x : {0.03, 0.97}) {
                for (const double y : {0.03, 0.97})
                    EXPECT_EQ(isLight(image, x, y), isLight(expected, x, y))
                        << what << each.angle << " " << x << " " << y;
            }
        }
        // Without the flag the picture comes as it is stored, lying down, whatever the matrix
        // says.
        EXPECT_EQ(picture(film, 0).size(), QSize(320, 180));
    }
}

TEST(ImageGenerator, AComposedFilmIsComposed) {
    const Clips clips;
    const auto film = make<AVURLAsset>(clips.film("film.mov", 90));
    const auto composition = make<AVMutableVideoComposition>();
    composition->renderSize = {640, 180};
    composition->customVideoCompositorClass = [] { return make<SideBySideCompositor>(); };
    const CMPersistentTrackID track = videoTrack(*film)->trackID();
    // One instruction covers all 3 seconds of the 90 pictures, with the same track on both sides.
    composition->instructions = {make<SideBySide>(CMTimeRange{CMTime::zero, {3, 1}}, std::vector{track, track})};
    const QImage image = picture(film, 1, [&](auto& generator) {
        generator.videoComposition = composition;
        generator.maximumSize = {320, 0};
    });
    // The limit applies to the composed picture, not to the film: 640x180 is halved to 320x90.
    // Each half is then a whole picture of 160x90, and at 1 s both show number 30.
    ASSERT_EQ(image.size(), QSize(320, 90));
    EXPECT_EQ(numberOn(image.copy(0, 0, 160, 90)), 30);
    EXPECT_EQ(numberOn(image.copy(160, 0, 160, 90)), 30);
}

// A strip asks many generators at once and forgets them.
TEST(ImageGenerator, EveryTimeIsAnsweredOnce) {
    const Clips clips;
    const auto film = make<AVURLAsset>(clips.film("film.mov", 300));
    std::mutex lock;
    // A multiset keeps repeated times, so an answer given twice can be told from two different
    // ones.
    std::multiset<qint64> answered;
    int cancelled = 0;
    Semaphore answers(0);
    std::vector<Ref<AVAssetImageGenerator>> generators;
    for (int i = 0; i < 8; ++i) {
        std::vector<CMTime> times;
        // Seven generators get five times each and the last gets six, 35 to 40, which makes 41.
        // Key 40 is 10 s, the very end of the film.
        for (int key = i * 5; key < std::min(i * 5 + 5 + i / 7, 41); ++key)
            times.emplace_back(key * 250, 1000);
        const auto generator = make<AVAssetImageGenerator>(film);
        generator->maximumSize = {64, 36};
        // Only those with an odd number are kept, to be cancelled later. The others lose their
        // last reference here while their work may still be under way, and must answer all the
        // same.
        if (i % 2) generators.push_back(generator);
        // The callback holds references to locals of the test, so the test may not return before
        // all answers are in. No tolerance is set here, so a keyframe up to half a second away
        // will do.
        generator->generateCGImagesAsynchronously(
            times, [&](CMTime time, const Ref<CGImage>& image, AVAssetImageGeneratorResult result, const auto&) {
                const std::lock_guard guard(lock);
                answered.insert(time.value);
                if (result == AVAssetImageGeneratorResult::cancelled) {
                    ++cancelled;
                } else {
                    // The film has a keyframe each second.
                    EXPECT_NEAR(numberOn(image->pixels()) / 30.0, time.seconds(), 0.51);
                }
                answers.signal();
            });
    }
    for (const Ref<AVAssetImageGenerator>& generator : generators)
        generator->cancelAllCGImageGeneration();
    generators.clear();
    for (int i = 0; i < 41; ++i)
        answers.wait();
    // The last one may still hold it.
    const std::lock_guard guard(lock);
    EXPECT_EQ(answered.size(), 41u);
    // With 41 answers and 41 different times, none is missing and none came twice.
    EXPECT_EQ(std::set(answered.begin(), answered.end()).size(), 41u);
    // Only generators 1, 3, 5 and 7 were cancelled, and they had 5 + 5 + 5 + 6 = 21 times. How
    // many of these were done before is left open.
    EXPECT_LE(cancelled, 21);
}
