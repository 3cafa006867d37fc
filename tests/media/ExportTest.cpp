#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/layers/CAAnimation.h"
#include "platform/layers/CALayer.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/layers/draw.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/AVError.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVVideoComposition.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/FrameRenderer.h"
#include "platform/media/VideoEncoder.h"
#include "platform/media/VideoFrame.h"
#include "tests/media/Clips.h"
#include "tests/media/Compositors.h"
#include "tests/support/KeptPictures.h"
#include "tests/support/difference.h"

#include <sys/resource.h>

#include <cmath>
#include <csignal>
#include <numbers>
#include <thread>

namespace {

using Status = AVAssetExportSessionStatus;

CMTimeRange range(double start, double duration) {
    return {CMTime::fromSeconds(start, 1000), CMTime::fromSeconds(duration, 1000)};
}
CMTime time(double seconds) {
    return CMTime::fromSeconds(seconds, 1000);
}

double sine(double frequency, double time) {
    return std::sin(2 * std::numbers::pi * frequency * time);
}

Ref<AVAssetExportSession> session(const Ref<AVAsset>& asset, const QUrl& target) {
    const auto session = AVAssetExportSession::create(asset, AVAssetExportPreset::highestQuality);
    session->outputURL = target;
    return session;
}

} // namespace

TEST(Export, EachPictureIsWhereItsTimeSays) {
    const Clips clips;
    const auto film = make<AVURLAsset>(clips.film("film.mov", 120));
    struct Case {
        double trim, speed;
        CMTime frameDuration;
    };
    const Case cases[] = {
        {0, 1, {1, 30}},       {1.001, 1, {1, 30}}, {1.001, 1, {1000, 29970}}, {0.0333, 1, {1, 60}},
        {1.001, 0.5, {1, 30}}, {0.5, 2, {1, 30}},   {0.25, 2, {1000, 29970}},
    };
    for (const Case& each : cases) {
        const auto composition = make<AVMutableComposition>();
        const auto track = composition->addMutableTrack(AVMediaType::video);
        track->insertTimeRange(range(each.trim, 2), *videoTrack(*film), CMTime::zero);
        if (each.speed != 1) track->scaleTimeRange(range(0, 2), time(2 / each.speed));
        const QUrl target = clips.url("out.mov");
        const auto session = ::session(composition, target);
        session->videoComposition = make<AVMutableVideoComposition>(*composition);
        session->videoComposition->frameDuration = each.frameDuration;
        ASSERT_EQ(run(session), Status::completed);

        const std::vector<int> shown = numbers(target);
        EXPECT_EQ(shown.size(), std::size_t(std::ceil(2 / each.speed / each.frameDuration.seconds() - 1e-6)));
        for (std::size_t i = 0; i < shown.size(); ++i) {
            const double source = each.trim + double(i) * each.frameDuration.seconds() * each.speed;
            ASSERT_EQ(shown[i], int((source + 0.002) * 30)) << i << " at speed " << each.speed;
        }
        FileManager::removeItem(target);
    }
}

TEST(Export, TwoClipsOverlapAndAThirdFollows) {
    const Clips clips;
    const double tones[] = {400, 700, 1100};
    const auto composition = make<AVMutableComposition>();
    Ref<AVMutableCompositionTrack> video[2], audio[2];
    for (int i = 0; i < 2; ++i) {
        video[i] = composition->addMutableTrack(AVMediaType::video);
        audio[i] = composition->addMutableTrack(AVMediaType::audio);
    }
    const double starts[] = {0, 2.5, 6.5};
    for (int i = 0; i < 3; ++i) {
        const auto film = make<AVURLAsset>(clips.film(QString("%1.mov").arg(i), 120));
        const auto sound = make<AVURLAsset>(
            clips.sound(QString("%1.wav").arg(i), 4, [&](double time) { return 0.4 * sine(tones[i], time); }));
        video[i % 2]->insertTimeRange(range(0, 4), *videoTrack(*film), time(starts[i]));
        audio[i % 2]->insertTimeRange(range(0, 4), *audioTrack(*sound), time(starts[i]));
    }
    const auto mix = make<AVMutableAudioMix>();
    const auto out = make<AVMutableAudioMixInputParameters>(*audio[0]);
    out->setVolumeRamp(1, 0, range(2.5, 1.5));
    const auto in = make<AVMutableAudioMixInputParameters>(*audio[1]);
    in->setVolumeRamp(0, 1, range(2.5, 1.5));
    mix->inputParameters = {out, in};

    const auto session = ::session(composition, clips.url("out.mov"));
    session->audioMix = mix;
    session->videoComposition = make<AVMutableVideoComposition>();
    session->videoComposition->renderSize = {640, 180};
    session->videoComposition->customVideoCompositorClass = [] { return make<SideBySideCompositor>(); };
    const CMPersistentTrackID first = video[0]->trackID(), second = video[1]->trackID();
    session->videoComposition->instructions = {make<SideBySide>(range(0, 2.5), std::vector{first}),
                                               make<SideBySide>(range(2.5, 1.5), std::vector{first, second}),
                                               make<SideBySide>(range(4, 2.5), std::vector{second}),
                                               make<SideBySide>(range(6.5, 2.99), std::vector{first})};
    ASSERT_EQ(run(session), Status::completed);

    const std::vector<Picture> shown = pictures(clips.url("out.mov"));
    ASSERT_EQ(shown.size(), 315u);
    for (int i = 0; i < 315; ++i) {
        const QImage& image = shown[std::size_t(i)].image;
        if (i < 75) {
            ASSERT_EQ(numberOn(image), i);
        } else if (i < 120) {
            ASSERT_EQ(numberOn(image.copy(0, 0, 320, 180)), i);
            ASSERT_EQ(numberOn(image.copy(320, 0, 320, 180)), i - 75);
        } else if (i < 195) {
            ASSERT_EQ(numberOn(image), i - 75);
        } else if (i < 285) {
            ASSERT_EQ(numberOn(image), i - 195);
        } else {
            // No instruction, though there is a clip.
            ASSERT_EQ(qGray(image.pixel(10, 170)), 0);
        }
    }

    const std::vector<double> heard = samples(audioTrack(*make<AVURLAsset>(clips.url("out.mov"))));
    struct Level {
        double time, first, second, third;
    };
    const Level levels[] = {{1, 0.4, 0, 0}, {3.25, 0.2, 0.2, 0}, {5, 0, 0.4, 0}, {7.5, 0, 0, 0.4}};
    for (const Level& level : levels) {
        EXPECT_NEAR(toneIn(heard, tones[0], level.time - 0.1, level.time + 0.1), level.first, 0.02) << level.time;
        EXPECT_NEAR(toneIn(heard, tones[1], level.time - 0.1, level.time + 0.1), level.second, 0.02) << level.time;
        EXPECT_NEAR(toneIn(heard, tones[2], level.time - 0.1, level.time + 0.1), level.third, 0.02) << level.time;
    }
}

TEST(Export, SoundStaysWithItsPicture) {
    const Clips clips;
    const auto film = make<AVURLAsset>(clips.film("film.mov", 120));
    const auto beep =
        make<AVURLAsset>(clips.sound("beep.wav", 4, [](double time) { return time < 2 ? 0 : 0.8 * sine(440, time); }));
    for (const double speed : {1.0, 2.0}) {
        const auto composition = make<AVMutableComposition>();
        for (const Ref<AVAssetTrack>& source : {videoTrack(*film), audioTrack(*beep)}) {
            const auto track = composition->addMutableTrack(source->mediaType());
            track->insertTimeRange(range(0.5, 3), *source, CMTime::zero);
            if (speed != 1) track->scaleTimeRange(range(0, 3), time(3 / speed));
        }
        const QUrl target = clips.url("out.mov");
        ASSERT_EQ(run(session(composition, target)), Status::completed);

        const auto result = make<AVURLAsset>(target);
        EXPECT_NEAR(result->duration().seconds(), 3 / speed, 0.001);
        const std::vector<double> heard = samples(audioTrack(*result));
        const auto first =
            std::find_if(heard.begin(), heard.end(), [](double sample) { return std::abs(sample) > 0.2; });
        const double begin = double(first - heard.begin()) / 48000;
        for (const Picture& picture : pictures(target)) {
            if (numberOn(picture.image) < 60) continue;
            EXPECT_NEAR(begin, picture.time, 0.02);
            break;
        }
        EXPECT_NEAR(toneIn(heard, 440 * speed, begin + 0.1, begin + 0.4), 0.8, 0.04);
        FileManager::removeItem(target);
    }
}

// A speed curve is a row of pieces, each at its own speed: no joint may be heard.
TEST(Export, SpeedCurvesDoNotClick) {
    const Clips clips;
    const auto tone = make<AVURLAsset>(clips.sound("tone.wav", 4, [](double time) { return 0.8 * sine(200, time); }));
    const auto composition = make<AVMutableComposition>();
    const auto track = composition->addMutableTrack(AVMediaType::audio);
    CMTime cursor = CMTime::zero;
    for (int i = 0; i < 16; ++i) {
        const CMTime length = CMTime::fromSeconds(0.25 / (0.5 + 0.1 * i), 600);
        track->insertTimeRange({{150 * i, 600}, {150, 600}}, *audioTrack(*tone), cursor);
        track->scaleTimeRange({cursor, {150, 600}}, length);
        cursor = track->timeRange().end();
    }
    // At most twice the speed: the steepest slope of the wave is known, and a click is steeper.
    const std::vector<double> heard = samples(track);
    const double steepest = 0.8 * 2 * std::numbers::pi * 200 * 2.0 / 48000;
    for (std::size_t i = 1; i < heard.size(); ++i)
        ASSERT_LT(std::abs(heard[i] - heard[i - 1]), steepest * 1.1) << i;
    EXPECT_GT(loudness(heard, 0, 1), 0.75);
}

TEST(Export, APageLooksAsItDidOnTheCanvas) {
    const Clips clips;
    const auto film = make<AVURLAsset>(clips.film("film.mov", 60));

    const auto page = make<CALayer>();
    page->setFrame({0, 0, 360, 640.6});
    const auto backdrop = make<CALayer>();
    backdrop->setFrame(page->bounds());
    backdrop->setBackgroundColor(UIColor(0.9, 0.6, 0.2));
    const auto video = make<CALayer>();
    video->setFrame({20, 160, 320, 180});
    video->setCornerRadius(30);
    video->setMasksToBounds(true);
    video->setTransform(CATransform3D::rotation(0.2, 0, 0, 1));
    const auto label = make<CALayer>();
    label->setFrame({60, 420, 240, 80});
    label->setBackgroundColor(UIColor(0.1, 0.2, 0.7));
    CABasicAnimation appear("opacity");
    appear.beginTime = 1;
    appear.duration = 0.2;
    appear.fillMode = CAMediaTimingFillMode::both;
    appear.fromValue = 0.0;
    appear.toValue = 1.0;
    label->add(appear, "appear");
    const auto sticker = make<CALayer>();
    sticker->setFrame({100, 240, 160, 240});
    sticker->setBackgroundColor(UIColor(0.5, 0.9, 0.9));
    sticker->setCompositingFilter("multiplyBlendMode");
    for (const Ref<CALayer>& layer : {backdrop, video, label, sticker})
        page->addSublayer(layer);

    const auto session = ::session(film, clips.url("out.mov"));
    session->videoComposition = make<AVMutableVideoComposition>(*film);
    session->videoComposition->renderSize = page->bounds().size;
    session->videoComposition->animationTool = make<AVVideoCompositionCoreAnimationTool>(video, page);
    ASSERT_EQ(run(session), Status::completed);

    const std::vector<Picture> shown = pictures(clips.url("out.mov"));
    ASSERT_EQ(shown.size(), 60u);
    for (const int number : {15, 45}) {
        QImage canvas(360, 640, QImage::Format_ARGB32_Premultiplied);
        draw(snapshot(*page), number / 30.0, canvas, 1, {0, 0, 360, 640},
             {{AVVideoCompositionCoreAnimationTool::slot, make<CGImage>(numberedPicture(number, {320, 180}))}});
        keep(number == 15 ? "export-early" : "export-late", shown[std::size_t(number)].image);
        EXPECT_LT(difference(shown[std::size_t(number)].image, canvas), 3) << number;
    }
}

// Each export reads the one before: matrices that do not fit show at once.
TEST(Export, ColorsStayAsTheyAre) {
    const Clips clips;
    const auto page = make<CALayer>(), video = make<CALayer>();
    page->setFrame({0, 0, 320, 180});
    for (int i = 0; i < 8; ++i) {
        const auto field = make<CALayer>();
        field->setFrame({40.0 * i, 0, 40, 180});
        field->setBackgroundColor(UIColor(i & 1 ? 0.9 : 0.1, i & 2 ? 0.9 : 0.1, i & 4 ? 0.9 : 0.1));
        page->addSublayer(field);
    }
    QUrl latest = clips.film("0.mov", 5);
    for (int round = 1; round <= 4; ++round) {
        const auto film = make<AVURLAsset>(latest);
        latest = clips.url(QString("%1.mov").arg(round));
        const auto session = ::session(film, latest);
        if (round == 1) {
            session->videoComposition = make<AVMutableVideoComposition>(*film);
            session->videoComposition->animationTool = make<AVVideoCompositionCoreAnimationTool>(video, page);
        }
        ASSERT_EQ(run(session), Status::completed);
    }
    const QImage picture = pictures(latest).at(2).image;
    for (int i = 0; i < 8; ++i) {
        const QRgb color = picture.pixel(40 * i + 20, 90);
        EXPECT_NEAR(qRed(color), i & 1 ? 230 : 26, 4) << i;
        EXPECT_NEAR(qGreen(color), i & 2 ? 230 : 26, 4) << i;
        EXPECT_NEAR(qBlue(color), i & 4 ? 230 : 26, 4) << i;
    }
}

// Clips reach the encoder as their files store them, and only what lies over them is worked out.
TEST(Export, PlanesOfClipsAreHandedOnAndLookTheSame) {
    const Clips clips;
    const auto film = make<AVURLAsset>(clips.film("film.mov", 30));
    for (const bool hasLayers : {false, true}) {
        const auto page = make<CALayer>(), video = make<CALayer>(), element = make<CALayer>();
        for (const auto& layer : {page, video})
            layer->setFrame({0, 0, 320, 180});
        element->setFrame({101, 51, 40, 30});
        element->setBackgroundColor(UIColor(0.9, 0.1, 0.3, 0.5));
        page->addSublayer(video);
        if (hasLayers) page->addSublayer(element);
        const auto composition = make<AVMutableVideoComposition>(*film);
        composition->animationTool = make<AVVideoCompositionCoreAnimationTool>(video, page);

        FrameRenderer renderer(*film, composition, {});
        const FrameRenderer::Composer composer(renderer);
        const EncoderFrames frames({320, 180});
        const FrameRenderer::Sources sources = renderer.read(time(0.5));
        const AVFrame& stored = sources.frames.at(0).second->stored();
        const ffmpeg::Frame planes = composer.compose(sources, frames),
                            pixels = frames.make(composer.compose(sources)->image()->pixels());
        EXPECT_EQ(planes->data[0] == stored.data[0], !hasLayers);
        for (const int plane : {0, 1, 2}) {
            const int half = plane ? 2 : 1;
            int furthest = 0, changed = 0;
            for (int y = 0; y < 180 / half; ++y) {
                for (int x = 0; x < 320 / half; ++x) {
                    // Encoders overshoot black and white, which nobody sees.
                    const auto at = [&](const AVFrame& frame) {
                        const int value = frame.data[plane][y * frame.linesize[plane] + x];
                        return plane ? value : std::clamp(value, 16, 235);
                    };
                    furthest = std::max(furthest, std::abs(at(*planes) - at(*pixels)));
                    changed += at(*planes) != at(stored);
                }
            }
            EXPECT_LE(furthest, 2) << plane;
            EXPECT_LE(changed, hasLayers ? 42 * 32 / half : 0) << plane;
            EXPECT_EQ(changed > 0, hasLayers) << plane;
        }
    }
}

TEST(Export, OneWorkerAndEightWriteTheSame) {
    const Clips clips;
    const auto composition = make<AVMutableComposition>();
    const auto film = make<AVURLAsset>(clips.film("film.mov", 90));
    const auto tone = make<AVURLAsset>(clips.sound("tone.wav", 3, [](double time) { return sine(300, time) * 0.5; }));
    for (const Ref<AVAssetTrack>& source : {videoTrack(*film), audioTrack(*tone)})
        composition->addMutableTrack(source->mediaType())->insertTimeRange(range(0, 3), *source, CMTime::zero);
    QByteArray files[2];
    for (const int workers : {1, 8}) {
        const auto session = ::session(composition, clips.url(QString::number(workers) + ".mov"));
        session->workers = workers;
        ASSERT_EQ(run(session), Status::completed);
        files[workers / 8] = FileManager::read(session->outputURL);
    }
    EXPECT_FALSE(files[0].isEmpty());
    EXPECT_TRUE(files[0] == files[1]);
}

TEST(Export, AFailureLeavesNothingBehindAndSaysWhy) {
    const Clips clips;
    const auto film = make<AVURLAsset>(clips.film("film.mov", 300));
    const QStringList before = clips.names();

    const auto cancelled = session(film, clips.url("cancelled.mov"));
    std::atomic<int> completions = 0;
    cancelled->exportAsynchronously([&] { ++completions; });
    while (cancelled->progress() < 0.3)
        std::this_thread::yield();
    cancelled->cancelExport();
    while (completions == 0)
        std::this_thread::yield();
    EXPECT_EQ(cancelled->status(), Status::cancelled);
    EXPECT_LT(cancelled->progress(), 1);
    EXPECT_EQ(clips.names(), before);

    // As a disk that has room for so much and no more.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit former;
    getrlimit(RLIMIT_FSIZE, &former);
    const rlimit tight{4096, former.rlim_max};
    const auto full = session(film, clips.url("full.mov"));
    setrlimit(RLIMIT_FSIZE, &tight);
    const Status status = run(full);
    setrlimit(RLIMIT_FSIZE, &former);
    EXPECT_EQ(status, Status::failed);
    ASSERT_TRUE(full->error());
    EXPECT_EQ(full->error()->code(), AVError::diskFull);
    EXPECT_EQ(clips.names(), before);

    // More than the encoder can take; the same page, smaller, then works.
    const auto large = session(film, clips.url("large.mov"));
    large->videoComposition = make<AVMutableVideoComposition>(*film);
    large->videoComposition->renderSize = {17000, 16};
    EXPECT_EQ(run(large), Status::failed);
    EXPECT_EQ(large->error()->code(), AVError::exportFailed);
    EXPECT_EQ(clips.names(), before);
    const auto small = session(film, clips.url("large.mov"));
    small->videoComposition = make<AVMutableVideoComposition>(*film);
    small->videoComposition->renderSize = {191.4, 107};
    EXPECT_EQ(run(small), Status::completed);
    EXPECT_EQ(videoTrack(*make<AVURLAsset>(clips.url("large.mov")))->naturalSize(), (CGSize{192, 108}));

    const auto taken = session(film, clips.url("film.mov"));
    EXPECT_EQ(run(taken), Status::failed);
    EXPECT_EQ(taken->error()->code(), AVError::fileAlreadyExists);
    EXPECT_EQ(numbers(clips.url("film.mov")).size(), 300u);

    EXPECT_FALSE(
        AVAssetExportSession::create(make<AVURLAsset>(clips.url("none.mov")), AVAssetExportPreset::highestQuality));
    EXPECT_FALSE(AVAssetExportSession::create(film, AVAssetExportPreset::hevcHighestQuality));
}

// A player stops at the last picture that it can read; a film would show it as if it belonged there.
TEST(Export, AFilmThatCannotBeReadToItsEndIsAFailure) {
    const Clips clips;
    const auto whole = make<AVURLAsset>(clips.film("film.mov", 240));
    const auto forTheWeb = session(whole, clips.url("web.mov"));
    forTheWeb->shouldOptimizeForNetworkUse = true;
    ASSERT_EQ(run(forTheWeb), Status::completed);
    const QByteArray web = FileManager::read(clips.url("web.mov"));
    QByteArray hole = FileManager::read(clips.url("film.mov"));
    const qsizetype pictures = hole.indexOf("mdat") + 4, index = hole.indexOf("moov") - 4;
    std::fill(hole.begin() + pictures + (index - pictures) / 3, hole.begin() + index, '\0');

    int made = 0;
    const auto exported = [&](const QUrl& film, const CMTimeRange& part) {
        const auto exporting = session(make<AVURLAsset>(film), clips.url(QString::number(++made) + ".mov"));
        exporting->timeRange = part;
        run(exporting);
        return exporting->error() ? exporting->error()->code() : 0;
    };
    const QByteArray recording = FileManager::read(clips.late(clips.url("film.mov"), "film.mkv", 0));
    EXPECT_EQ(exported(clips.url("film.mkv"), range(0, 8)), 0);
    for (const QUrl& film : {clips.file("hole.mov", hole), clips.file("short.mov", web.first(web.size() * 2 / 3)),
                             clips.file("short.mkv", recording.first(recording.size() * 2 / 3))}) {
        EXPECT_EQ(exported(film, range(0, 8)), AVError::decodeFailed) << film.fileName().toStdString();
        EXPECT_EQ(exported(film, range(0, 1)), 0) << "what is left out may be damaged";
    }
}

TEST(Export, PassingThroughKeepsEveryByteOfThePictures) {
    const Clips clips;
    const QUrl film = clips.turned(clips.film("film.mov", 60), "turned.mov", {0, 1, -1, 0, 180, 0});
    const auto copy = AVAssetExportSession::create(make<AVURLAsset>(film), AVAssetExportPreset::passthrough);
    copy->outputURL = clips.url("copy.mov");
    copy->shouldOptimizeForNetworkUse = true;
    ASSERT_EQ(run(copy), Status::completed);
    const QByteArray bytes = FileManager::read(copy->outputURL);
    EXPECT_LT(bytes.indexOf("moov"), bytes.indexOf("mdat"));
    const std::vector<Picture> before = pictures(film), after = pictures(copy->outputURL);
    ASSERT_EQ(after.size(), before.size());
    for (std::size_t i = 0; i < before.size(); ++i) {
        EXPECT_EQ(after[i].image, before[i].image);
        EXPECT_DOUBLE_EQ(after[i].time, before[i].time);
    }
    const auto asset = make<AVURLAsset>(copy->outputURL);
    EXPECT_EQ(videoTrack(*asset)->preferredTransform(), (CGAffineTransform{0, 1, -1, 0, 180, 0}));
    EXPECT_EQ(asset->duration(), CMTime(2, 1));
}
