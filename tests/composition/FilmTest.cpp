/*
 * Runs timelines through CompositionGenerator and reads the outcome back as pixels, picture
 * numbers or sound samples. The sources are plain colours, numbered films and pure tones, so that
 * what comes out tells which source was used and at what moment. still() and square() make the
 * pictures, and numbersOf() turns a whole film into a list of numbers. The last test leaves
 * timelines aside and checks how resources load and what a copy of them keeps.
 */
#include "composition/AVAssetReaderImageResource.h"
#include "composition/AVAssetTrackResource.h"
#include "composition/CompositionGenerator.h"
#include "composition/ImageGenerators.h"
#include "composition/ImageOverlayItem.h"
#include "composition/Keyframes.h"
#include "composition/PhotoLibraryResources.h"
#include "composition/ResourceTask.h"
#include "composition/TrackItem.h"
#include "composition/Transitions.h"
#include "platform/filters/CIImage.h"
#include "platform/graphics/CGImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/media/AVAssetReader.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVVideoComposition.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/SoundRenderer.h"
#include "tests/filters/Pictures.h"
#include "tests/media/Clips.h"

#include <QCoreApplication>

#include <gtest/gtest.h>

#include <numbers>

namespace {

// Used for the stills and for the rendered films, so a still fills its film exactly. The film
// inside the live photo must report this size too.
constexpr CGSize size{320, 180};

// 600 units a second hold tenths exactly: 0.2 s is 120 units.
CMTime seconds(double time) {
    return CMTime::fromSeconds(time, 600);
}

// An image made from a colour alone has no bounds, so it is cropped to get an extent that can be
// placed and measured.
Ref<CIImage> colored(const UIColor& color, const CGRect& rect = {{}, size}) {
    return make<CIImage>(color)->cropped(rect);
}

// The transition is set on the earlier of two clips and leads over to the one that follows.
Ref<TrackItem> still(const UIColor& color, double duration, const Ref<VideoTransition>& transition = nullptr) {
    const auto item = make<TrackItem>(make<ImageResource>(colored(color), seconds(duration)));
    item->videoTransition = transition;
    return item;
}

// The picture is made at the origin and placed by its frame, so it covers 10 to 30 both ways. The
// test looks at its middle, (20, 20).
Ref<ImageOverlayItem> square(const UIColor& color, double start, double duration) {
    const auto item = make<ImageOverlayItem>(make<ImageResource>(colored(color, {0, 0, 20, 20}), seconds(duration)));
    item->videoConfiguration->frame = CGRect(10, 10, 20, 20);
    item->startTime = seconds(start);
    return item;
}

// Compares the channel that is furthest off, with alpha left out. The colours come from an encoded
// film, so they are near the expected ones and not equal to them.
void expectColor(const QColor& found, const QColor& expected, const char* what) {
    EXPECT_LE(std::max({std::abs(found.red() - expected.red()), std::abs(found.green() - expected.green()),
                        std::abs(found.blue() - expected.blue())}),
              6)
        << what << ": " << qPrintable(found.name());
}

// The numbers of the pictures that a film of one item shows, at so many pictures a second.
std::vector<int> numbersOf(const Ref<TrackItem>& item, int perSecond) {
    const auto timeline = make<Timeline>();
    timeline->renderSize = size;
    timeline->videoChannel = {item};
    const auto generator = make<CompositionGenerator>(timeline);
    generator->compositionFrameRate = perSecond;
    const auto reader = make<AVAssetReader>(generator->buildComposition(), generator->buildVideoComposition());
    std::vector<int> numbers;
    // The reader returns null after the last picture, which ends the loop. Repeated pictures are
    // kept, so the length of the list is the number of pictures shown.
    while (const auto picture = reader->copyNextSampleBuffer())
        numbers.push_back(numberOn(picture->imageBuffer->image()->pixels()));
    return numbers;
}

} // namespace

TEST(Film, ClipsDissolveBelowPicturesThatComeAndGo) {
    const Clips clips;
    const auto timeline = make<Timeline>();
    timeline->renderSize = size;
    timeline->videoChannel = {still(UIColor(1, 0, 0), 2, make<CrossDissolveTransition>(seconds(1))),
                              still(UIColor(0, 0, 1), 2)};
    // The clips overlap by the length of the transition: the second starts at 1 s, the dissolve
    // runs from 1 to 2 s, and the film lasts 2 + 2 - 1 = 3 s.
    Timeline::layOutVideoStartTimes(timeline->videoChannel);
    const auto pictures = make<ImageCompositionGroupProvider>();
    // Both squares have the same frame. White shows from 0 to 2 s and green from 1 to 2.5 s, so at
    // 1.5 s they compete, and the later one in the list must win.
    pictures->imageCompositionProviders = {square(UIColor::white(), 0, 2), square(UIColor(0, 1, 0), 1, 1.5)};
    timeline->passingThroughVideoCompositionProvider = pictures;

    const auto session = make<CompositionGenerator>(timeline)->buildExportSession(AVAssetExportPreset::highestQuality);
    session->outputURL = clips.url("film.mov");
    ASSERT_EQ(run(session), AVAssetExportSessionStatus::completed);
    const auto film = make<AVURLAsset>(session->outputURL);
    EXPECT_NEAR(film->duration().seconds(), 3, 0.04);
    const auto shown = makeCopy(*makeExactImageGenerator(film));
    const auto colorAt = [&](double time, int x, int y) {
        return shown->copyCGImage(seconds(time))->pixels().pixelColor(x, y);
    };
    expectColor(colorAt(0.5, 200, 100), Qt::red, "before");
    // The mix is made in linear light: half of full intensity is stored as 188 in sRGB. Mixing the
    // stored values would give 128.
    expectColor(colorAt(1.5, 200, 100), QColor(188, 0, 188), "half of the light of each");
    expectColor(colorAt(2.5, 200, 100), Qt::blue, "after");
    expectColor(colorAt(0.5, 20, 20), Qt::white, "the first picture");
    expectColor(colorAt(1.5, 20, 20), Qt::green, "the second lies on top");
    expectColor(colorAt(2.6, 20, 20), Qt::blue, "both are gone");
}

TEST(Film, ItRunsAtEveryPaceAndBackwards) {
    const Clips clips;
    // Twelve pictures, numbered 0 to 11, at ten a second, so the one at 0.2 s bears the number 2.
    const auto film = make<AVURLAsset>(clips.film("numbers.mov", 12, 10));
    // Cuts a piece out of the resource and stretches it to the scaled length. The resource itself
    // is changed, so each call needs a new one.
    const auto part = [&](const auto& resource, double start, double duration, double scaled) {
        resource->selectedTimeRange = {seconds(start), seconds(duration)};
        resource->setScaledDuration(seconds(scaled));
        return make<TrackItem>(resource);
    };
    const auto plain = [&] { return make<AVAssetTrackResource>(film); };
    using Numbers = std::vector<int>;
    EXPECT_EQ(numbersOf(part(plain(), 0.2, 0.4, 0.4), 10), (Numbers{2, 3, 4, 5}));
    // 0.4 s stretched to 0.8 s is half speed, so every picture comes twice.
    EXPECT_EQ(numbersOf(part(plain(), 0.2, 0.4, 0.8), 10), (Numbers{2, 2, 3, 3, 4, 4, 5, 5})) << "slow";
    // A piece far shorter than one picture, stretched to 0.3 s, holds picture 2 for three
    // pictures.
    EXPECT_EQ(numbersOf(part(plain(), 0.2, 0.001, 0.3), 10), (Numbers{2, 2, 2})) << "frozen";
    // Not stretched, but shown at 20 pictures a second, so 0.4 s needs eight pictures from the
    // four in the film.
    EXPECT_EQ(numbersOf(part(make<AVAssetReaderImageResource>(film), 0.2, 0.4, 0.4), 20),
              (Numbers{2, 2, 3, 3, 4, 4, 5, 5}))
        << "read on the way";
    // The piece from 0.2 to 1 s holds pictures 2 to 9, and they come out last first.
    EXPECT_EQ(numbersOf(part(make<AVAssetReverseImageResource>(film), 0.2, 0.8, 0.8), 10),
              (Numbers{9, 8, 7, 6, 5, 4, 3, 2}))
        << "backwards";

    const auto ramp = make<SlowMotionRampTrackItem>(plain());
    const Numbers numbers = numbersOf(ramp, 10);
    // A tenth of a second that has only begun still gets a picture, hence the rounding up. The
    // small deduction stops a rounding error from adding one: 12.0000001 counts as 12, not 13.
    EXPECT_EQ(int(numbers.size()), int(std::ceil(ramp->duration().seconds() * 10 - 1e-6)));
    EXPECT_TRUE(std::ranges::is_sorted(numbers));
    // The fourth picture is shown at 0.3 s. At half speed that is 0.15 s into the film, where
    // picture 1 stands.
    EXPECT_EQ(numbers[3], 1) << "half as fast at first";
    EXPECT_EQ(numbers.back(), 11);
    EXPECT_EQ(numbersOf(ramp->copy(), 10), numbers);
}

TEST(Film, SoundFadesOverToTheNextClip) {
    const Clips clips;
    // Two seconds of a sine with a peak of 0.5. The two pitches differ, so toneIn() can measure
    // each of them while both sound.
    const auto tone = [&](const char* name, double frequency) {
        return make<AVAssetTrackResource>(make<AVURLAsset>(clips.sound(
            name, 2, [=](double time) { return 0.5 * std::sin(2 * std::numbers::pi * frequency * time); })));
    };
    const auto first = make<TrackItem>(tone("low.wav", 440)), second = make<TrackItem>(tone("high.wav", 1000));
    first->audioTransition = make<FadeInOutAudioTransition>(seconds(1));
    second->audioConfiguration->volume = 0.5;
    const auto timeline = make<Timeline>();
    timeline->audioChannel = {first, second};
    // As with the pictures, the clips overlap by the second of the transition: both sound from 1
    // to 2 s, and the whole lasts 3 s.
    Timeline::layOutAudioStartTimes(timeline->audioChannel);
    const auto generator = make<CompositionGenerator>(timeline);
    SoundRenderer sound(generator->buildComposition()->tracks(), generator->buildAudioMix(), {48000, 1});
    std::vector<double> samples;
    // 144 blocks of 1000 samples at 48000 a second make the 3 s.
    for (int block = 0; block < 3 * 48; ++block) {
        const float* heard = sound.read(block * 1000, 1000);
        // Copied at once, so nothing here depends on how long the block stays valid after the next
        // read().
        samples.insert(samples.end(), heard, heard + 1000);
    }
    EXPECT_NEAR(toneIn(samples, 440, 0.2, 0.9), 0.5, 0.02);
    // The span is centred on the middle of the overlap. There both gains are 1/16, the fourth
    // power of a half, so this tone is down to about 0.031 and the other, at half volume, to about
    // 0.016.
    EXPECT_NEAR(toneIn(samples, 440, 1.45, 1.55), 0.5 / 16, 0.02) << "first quickly, then slowly";
    EXPECT_NEAR(toneIn(samples, 1000, 1.45, 1.55), 0.25 / 16, 0.01);
    EXPECT_NEAR(toneIn(samples, 1000, 2.1, 2.9), 0.25, 0.01);
    EXPECT_NEAR(toneIn(samples, 440, 2.1, 2.9), 0, 0.01);
}

TEST(Film, APhotoMovesInIt) {
    const Clips clips;
    const auto item = make<TrackItem>(make<ImageResource>(colored(UIColor::white(), {0, 0, 40, 40}), seconds(2)));
    item->videoConfiguration->contentMode = BaseContentMode::custom;
    // 40 high from 70 down, so the row at 90 that is looked at below runs through its middle.
    item->videoConfiguration->frame = CGRect(0, 70, 40, 40);
    using Way = KeyframeVideoConfiguration<TransformKeyframeValue>;
    const auto way = make<Way>();
    // The only keyframe is at the end, so the photo sets out from its own place and covers 200 in
    // 2 s, that is 100 a second.
    way->insert(make<Way::Keyframe>(seconds(2), TransformKeyframeValue{.translation = {200, 0}}));
    item->videoConfiguration->configurations = {way};
    const auto film = makeImageGenerator({item}, size);
    // Without this the generator may hand out a later picture, on which the photo has already
    // moved on.
    film->requestedTimeToleranceAfter = CMTime::zero;
    for (const double time : {0.0, 1.0, 1.5}) {
        const QImage picture = film->copyCGImage(seconds(time))->pixels();
        // At 1 s the photo covers 100 to 140: the point at 120 is its middle, and the one at 160
        // lies 20 beyond its right edge.
        EXPECT_EQ(picture.pixelColor(int(20 + 100 * time), 90), QColor(Qt::white)) << time;
        EXPECT_EQ(picture.pixelColor(int(60 + 100 * time), 90), QColor(Qt::black)) << time;
    }
}

TEST(Resource, MediaAreLoadedFromFilesAndFromTheLibrary) {
    const Clips clips;
    const QUrl film = clips.film("film.mov", 10, 10);
    // Makes loading synchronous by running the event loop until the callback has set the status.
    // The callback writes to a local variable, so the function must not return before it has come;
    // without a callback it waits on.
    const auto load = [](const Ref<Resource>& resource) {
        std::optional<ResourceStatus> status;
        resource->startLoading({}, [&](ResourceStatus found, const std::optional<Error>&) { status = found; });
        while (!status)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        return *status;
    };
    // A still photo that carries a film of ten pictures at ten a second, which gives the duration
    // of 1 s expected below.
    const auto photo = make<PHAsset>(clips.file("photo.jpg", {}), PHAsset::Facts{.duration = 1}, film);
    const auto moving = make<PHAssetLivePhotoResource>(photo);
    EXPECT_TRUE(moving->mediaTracks(AVMediaType::video).empty());
    EXPECT_EQ(load(moving), ResourceStatus::avaliable);
    EXPECT_EQ(moving->size, size);
    EXPECT_EQ(moving->duration, seconds(1));
    // A copy takes over the loaded tracks but not the status, which starts again as unavailable.
    const Ref<Resource> copy = moving->copy();
    EXPECT_EQ(copy->status, ResourceStatus::unavaliable);
    EXPECT_EQ(copy->mediaTracks(AVMediaType::video).size(), 1U);
    EXPECT_EQ(load(make<PHAssetTrackResource>(photo)), ResourceStatus::unavaliable) << "it is no video";
    const auto composed = make<AVMutableComposition>();
    EXPECT_EQ(load(make<AVAssetTrackResource>(composed)), ResourceStatus::unavaliable) << "nothing is in it";
    const auto track = copy->mediaTracks(AVMediaType::video)[0];
    // Fills the composition that has just failed to load, so the next check shows that only its
    // emptiness was the reason.
    composed->addMutableTrack(AVMediaType::video)->insertTimeRange(track->timeRange(), *track, CMTime::zero);
    EXPECT_EQ(load(make<AVAssetTrackResource>(composed)), ResourceStatus::avaliable);
    EXPECT_EQ(load(make<AVAssetTrackResource>(make<AVURLAsset>(clips.url("lost.mov")))), ResourceStatus::unavaliable);
    EXPECT_EQ(load(make<PHAssetImageResource>(photo, seconds(1))), ResourceStatus::unavaliable) << "no picture";
}
