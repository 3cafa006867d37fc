#include "Vantile/document/PageComposition.h"
#include "Vantile/video/model/CurveSpeedPreset.h"
#include "composition/ClipTransitionInstruction.h"
#include "platform/foundation/RawValue.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/media/AVAssetWriter.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/SoundRenderer.h"
#include "tests/document/ClipPage.h"
#include "tests/support/TestClock.h"

#include <cmath>
#include <numbers>
#include <thread>

namespace {

// Four seconds of one colour and one tone.
void record(const Clips& clips, const QString& name, QRgb color, double frequency) {
    QImage picture(160, 90, QImage::Format_RGB32);
    picture.fill(color);
    const auto writer = make<AVAssetWriter>(clips.url("silent " + name), picture.size());
    writer->startWriting();
    for (int i = 0; i < 120; ++i) {
        while (!writer->isReadyForMoreMediaData())
            std::this_thread::yield();
        writer->append(make<CVPixelBuffer>(picture), {i, 30});
    }
    writer->endSession({4, 1});
    std::atomic<bool> isDone = false;
    writer->finishWriting([&] {
        isDone = true;
        isDone.notify_all();
    });
    isDone.wait(false);

    clips.sound(name + ".wav", 4, [&](double time) { return 0.4 * std::sin(2 * std::numbers::pi * frequency * time); });
    const auto film = make<AVMutableComposition>();
    for (const QString& part : {"silent " + name, name + ".wav"}) {
        for (const Ref<AVAssetTrack>& track : make<AVURLAsset>(clips.url(part))->tracks())
            film->addMutableTrack(track->mediaType())->insertTimeRange(track->timeRange(), *track, CMTime::zero);
    }
    const auto session = AVAssetExportSession::create(film, AVAssetExportPreset::highestQuality);
    session->outputURL = clips.url(name);
    ASSERT_EQ(run(session), AVAssetExportSessionStatus::completed);
}

Ref<EditorModel> pageOf(const Clips& clips, const std::vector<QString>& films) {
    const auto page = make<EditorModel>();
    for (const QString& film : films) {
        const auto clip = make<VideoItem>(film);
        clip->projectURL = clips.url(".");
        if (page->videoClips.empty()) {
            setFirstClip(*page, clip);
        } else {
            page->appendClip(clip);
        }
    }
    return page;
}

QImage pictureAt(const EditorModel& page, double time) {
    const PageComposition made = page.makeComposition();
    const auto generator = make<AVAssetImageGenerator>(made.composition);
    generator->videoComposition = page.makeVideoComposition(made);
    generator->requestedTimeToleranceBefore = generator->requestedTimeToleranceAfter = CMTime::zero;
    return generator->copyCGImage(at(time))->pixels();
}

} // namespace

TEST(ClipFilm, TwoClipsDissolveInPictureAndSound) {
    const Clips clips;
    record(clips, "red.mov", qRgb(200, 0, 0), 400);
    record(clips, "blue.mov", qRgb(0, 0, 200), 1100);
    const auto page = pageOf(clips, {"red.mov", "blue.mov"});
    page->setTransition(ClipTransitionType::dissolve, 1.5, 0);
    const PageComposition made = page->makeComposition();
    EXPECT_NEAR(made.composition->duration().seconds(), 6.5, 0.03);

    const auto session = AVAssetExportSession::create(made.composition, AVAssetExportPreset::highestQuality);
    session->outputURL = clips.url("page.mov");
    session->videoComposition = page->makeVideoComposition(made);
    session->audioMix = page->makeAudioMix(made);
    ASSERT_EQ(run(session), AVAssetExportSessionStatus::completed);

    const std::vector<Picture> shown = pictures(session->outputURL);
    EXPECT_NEAR(double(shown.size()), 195, 1);
    // The dissolve mixes light.
    const std::tuple<double, int, int> colors[] = {
        {1, 200, 0}, {2.4, 200, 0}, {3.25, 147, 147}, {4.1, 0, 200}, {6, 0, 200}};
    for (const auto& [time, red, blue] : colors) {
        const QRgb pixel = shown.at(std::size_t(std::lround(time * 30))).image.pixel(45, 80);
        EXPECT_NEAR(qRed(pixel), red, 12) << time;
        EXPECT_NEAR(qBlue(pixel), blue, 12) << time;
    }
    const std::vector<double> heard = samples(audioTrack(*make<AVURLAsset>(session->outputURL)));
    const std::tuple<double, double, double> levels[] = {{1, 0.4, 0}, {3.25, 0.2, 0.2}, {5, 0, 0.4}};
    for (const auto& [time, low, high] : levels) {
        EXPECT_NEAR(toneIn(heard, 400, time - 0.1, time + 0.1), low, 0.03) << time;
        EXPECT_NEAR(toneIn(heard, 1100, time - 0.1, time + 0.1), high, 0.03) << time;
    }
}

TEST(ClipFilm, EachClipDecidesAboutItsPitch) {
    const Clips clips;
    record(clips, "red.mov", qRgb(200, 0, 0), 400);
    const auto page = pageOf(clips, {"red.mov", "red.mov", "red.mov"});
    page->setClipSpeed(0, 0.5, false);
    page->setClipSpeed(1, 2, true);
    page->setClipSpeedCurve(2, std::vector<SpeedCurvePoint>{{0, 2}, {1, 2}}, {});
    // Of two channels that are heard as one.
    const double height = 0.4 * std::numbers::sqrt2;
    const auto expectTones = [&](const std::vector<double>& frequencies) {
        const PageComposition made = page->makeComposition();
        SoundRenderer sound(made.composition->tracks(), page->makeAudioMix(made), {48000, 1},
                            AVAudioTimePitchAlgorithm::spectral);
        for (std::size_t clip = 0; clip < 3; ++clip) {
            const float* start = sound.read(qint64((made.clipStartTimes[clip].seconds() + 0.1) * 48000), 80000);
            const std::vector<double> heard(start, start + 80000);
            const double frequency = frequencies[clip];
            EXPECT_NEAR(toneIn(heard, frequency, 0.8, 0.85), height, 0.05) << clip;
            // The pieces of a curve have no joints.
            const double steepest = height * 2 * std::numbers::pi * frequency / 48000;
            for (std::size_t i = 1; i < heard.size(); ++i)
                ASSERT_LT(std::abs(heard[i] - heard[i - 1]), 1.3 * steepest) << clip << " at " << double(i) / 48000;
        }
    };
    expectTones({200, 400, 400});
    page->setClipSpeed(0, 0.5, true);
    page->setClipSpeed(2, 1, false);
    expectTones({400, 400, 800});
}

// The pieces of a curve belong to their clip, however near the next one begins.
TEST(ClipFilm, ACurvedClipFadesOutOnce) {
    const Clips clips;
    record(clips, "red.mov", qRgb(200, 0, 0), 400);
    const auto page = pageOf(clips, {"red.mov", "red.mov", "red.mov"});
    page->setTransition(ClipTransitionType::dissolve, 1, 0);
    page->setClipSpeedCurve(0, curvePoints(CurvePreset::hero), {});
    const PageComposition made = page->makeComposition();
    const auto mix = page->makeAudioMix(made);
    ASSERT_TRUE(mix);
    ASSERT_EQ(mix->inputParameters.size(), 2u);
    const auto out = mix->inputParameters[0]->volumeRamps(), in = mix->inputParameters[1]->volumeRamps();
    ASSERT_EQ(out.size(), 1u);
    ASSERT_EQ(in.size(), 1u);
    EXPECT_EQ(out[0].endVolume, 0);
    EXPECT_EQ(in[0].endVolume, 1);
    EXPECT_NEAR(out[0].timeRange.start.seconds(), in[0].timeRange.start.seconds(), 0.05);
    EXPECT_NEAR(out[0].timeRange.duration.seconds(), page->transitionOverlap(0), 0.05);
}

// Else the page shows the next clip's first picture to whoever trims the end of this one.
TEST(ClipFilm, ACurvedClipEndsWhenThePageSaysSo) {
    const ClipPage page{4, 4};
    for (const CurvePreset preset : casesOf<CurvePreset>()) {
        page->setClipSpeedCurve(0, curvePoints(preset), rawValue(preset));
        for (int i = 0; i < 40; ++i) {
            page->trimClip(0, 0.5, 0.1 + 0.173 * i);
            const CMTime cut = page->clipStartTimes()[1];
            ASSERT_EQ(page->makeComposition().clipStartTimes[1], cut)
                << qPrintable(rawValue(preset)) << ", " << i << ": " << cut.seconds();
        }
    }
    page->canvasType = CanvasType::canvas16x9;
    page->setClipSpeedCurve(0, curvePoints(CurvePreset::bullet), {});
    for (const double length : {2.1, 2.4, 2.7, 3.0, 3.3}) {
        page->trimClip(0, 0, length);
        EXPECT_NEAR(numberOn(pictureAt(*page, page->clipTimeRange(0)->end - 0.002)), length * 30 - 1, 1) << length;
    }
}

TEST(ClipFilm, ClipsTakeTurnsOnTwoTracks) {
    const ClipPage page{4, 4, 3};
    page->setTransition(ClipTransitionType::pushLeft, 1.5, 0);
    const PageComposition made = page->makeComposition();
    // There is no sound.
    ASSERT_EQ(made.composition->tracks().size(), 2u);
    EXPECT_FALSE(page->makeAudioMix(made));
    const CMPersistentTrackID a = made.composition->tracks()[0]->trackID(),
                              b = made.composition->tracks()[1]->trackID();

    const ClipInstructions script = page->makeClipInstructions(made, nullptr, {0, 0, 90, 160});
    EXPECT_NEAR(script.frameRate, 30, 0.01);
    const std::tuple<double, double, std::vector<CMPersistentTrackID>> expected[] = {
        {0, 2.5, {a}}, {2.5, 4, {a, b}}, {4, 6.5, {b}}, {6.5, 9.5, {a}}};
    ASSERT_EQ(script.instructions.size(), std::size(expected));
    for (std::size_t i = 0; i < std::size(expected); ++i) {
        const auto& [start, end, tracks] = expected[i];
        const ClipTransitionInstruction& found = *script.instructions[i];
        EXPECT_EQ(found.timeRange().start, at(start));
        EXPECT_EQ(found.timeRange().end(), at(end));
        EXPECT_EQ(found.requiredSourceTrackIDs(), tracks);
        EXPECT_EQ(found.transition().has_value(), tracks.size() == 2);
    }
}

TEST(ClipFilm, SpeedAndCurveReachTheRightPictures) {
    const ClipPage page{8};
    page->setCanvasType(CanvasType::canvas16x9, {});
    page.clip(0).trimStartSeconds = 1;
    EXPECT_EQ(numberOn(pictureAt(*page, 2)), 90);
    page->setClipSpeed(0, 2, true);
    EXPECT_EQ(numberOn(pictureAt(*page, 2)), 150);
    const std::vector<SpeedCurvePoint> curve = curvePoints(CurvePreset::montage);
    page->setClipSpeedCurve(0, curve, {});
    EXPECT_NEAR(page->makeComposition().composition->duration().seconds(), page.duration(), 0.05);
    for (const double position : {0.2, 0.5, 0.7, 0.95}) {
        // A step of the curve is a sixteenth of the film.
        EXPECT_NEAR(numberOn(pictureAt(*page, 8 * speedCurveDuration(curve, 0, position))), 30 + position * 240, 7)
            << position;
    }
}

TEST(ClipFilm, APortraitClipIsUpright) {
    const Clips clips;
    clips.turned(clips.film("film.mov", 30), "portrait.mov", {0, 1, -1, 0, 180, 0});
    const auto page = pageOf(clips, {"portrait.mov"});
    const QImage stored = numberedPicture(0, {320, 180}).transformed(QTransform().rotate(90));
    const QImage shown = pictureAt(*page, 0);
    ASSERT_EQ(shown.size(), QSize(180, 320));
    for (const QPoint corner : {QPoint(5, 5), QPoint(174, 5), QPoint(5, 314), QPoint(174, 314)})
        EXPECT_NEAR(qGray(shown.pixel(corner)), qGray(stored.pixel(corner)), 20) << corner.x() << ", " << corner.y();

    // Turned by hand and half as large, in the middle of the page.
    page->setClipPlacement(0, {0, 0, 1, 1}, CATransform3D::rotation(std::numbers::pi, 0, 0, 1).scaledBy(0.5, 0.5, 1));
    const QImage turned = pictureAt(*page, 0);
    EXPECT_EQ(qAlpha(turned.pixel(20, 160)), 0);
    for (const QPoint place : {QPoint(50, 85), QPoint(130, 85), QPoint(50, 235), QPoint(130, 235)}) {
        const QPoint source(90 - 2 * (place.x() - 90), 160 - 2 * (place.y() - 160));
        EXPECT_NEAR(qGray(turned.pixel(place)), qGray(stored.pixel(source)), 20) << place.x() << ", " << place.y();
    }
}

TEST(ClipFilm, AStillIsNoLargerThanAsked) {
    const ClipPage page{4};
    page->setCanvasType(CanvasType::canvas16x9, {});
    page->currentTime = at(2);
    const std::pair<double, QSize> sizes[] = {{160, {160, 90}}, {4000, {320, 180}}};
    for (const auto& [limit, size] : sizes) {
        std::optional<Ref<UIImage>> image;
        page->captureCurrentFrame(limit, [&](const Ref<UIImage>& made) { image = made; });
        ASSERT_TRUE(runUntil([&] { return image.has_value(); }));
        ASSERT_TRUE(*image);
        const QImage pixels = (*image)->cgImage()->pixels();
        EXPECT_EQ(pixels.size(), size);
        EXPECT_NEAR(numberOn(pixels), 60, 8);
    }
    bool isAnswered = false;
    make<EditorModel>()->captureCurrentFrame(400, [&](const Ref<UIImage>& image) { isAnswered = !image; });
    EXPECT_TRUE(isAnswered);
}

TEST(ClipFilm, AnUntouchedClipPlaysFromItsFile) {
    const ClipPage page{12};
    EXPECT_EQ(page->playbackAsset(), page->videoAsset.get());
    page.clip(0).trimStartSeconds = 0.001;
    EXPECT_FALSE(page->playbackAsset() == page->videoAsset.get());
    EXPECT_FALSE(make<EditorModel>()->playbackAsset());
}
