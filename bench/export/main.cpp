/*
 * Measures how long exports of films take and compares each with the least work it could need.
 * Every job exports something, then renders the same pictures beforehand and has encodeAgain() do
 * nothing but write them, so the reported ratio shows what the export adds. The compositions of
 * clips and the collages count decoding as well, and the strip of thumbnails is held against bare
 * keyframe decoding. All jobs share one temporary folder, and the first of them records the
 * "clip.mov" there that the others open, so the order in main matters.
 */
#include "Vantile/collage/CollageExportVideoService.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/export/PageExport.h"
#include "Vantile/export/PageFilm.h"
#include "Vantile/export/exportPage.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/VideoItem.h"
#include "bench/export/Camera.h"
#include "bench/export/Collage.h"
#include "bench/export/Page.h"
#include "bench/export/Story.h"
#include "bench/support/Bench.h"
#include "composition/CompositionGenerator.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/RawValue.h"
#include "platform/foundation/Semaphore.h"
#include "platform/graphics/CGImage.h"
#include "platform/layers/CALayer.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVVideoComposition.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/FilmExport.h"
#include "platform/media/FramePipeline.h"
#include "platform/media/MediaFile.h"
#include "platform/media/MediaInput.h"
#include "platform/media/PixelBufferImages.h"
#include "platform/media/VideoEncoder.h"
#include "platform/ui/UIView.h"

#include <QCoreApplication>
#include <QFile>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>

#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <limits>
#include <thread>
#include <vector>

using namespace Qt::StringLiterals;

namespace {

// Turns the export into a call that blocks. The callback refers to the semaphore on this stack, so
// the function must not leave before the signal. The old file is removed first, since the same
// target is written several times, and an error of the session is thrown to the caller.
void run(const Ref<AVAssetExportSession>& session) {
    QFile::remove(session->outputURL.toLocalFile());
    Semaphore isDone(0);
    session->exportAsynchronously([&] { isDone.signal(); });
    isDone.wait();
    if (session->error()) throw Error(*session->error());
}

// A film with a tone, as a camera would leave it.
QUrl recordClip(const Page& page, const QTemporaryDir& folder) {
    const QUrl silent = QUrl::fromLocalFile(folder.filePath("silent.mov"));
    recordFilm(silent, page.size, page.seconds, page.framesPerSecond);
    QFile sound(folder.filePath("tone.wav"));
    sound.open(QFile::WriteOnly);
    // One channel of 16-bit samples, so two bytes each: 8 s make 384000 samples and 768000 bytes.
    const quint32 bytes = quint32(page.seconds * 48000) * 2;
    // Writes the lowest bytes of the value as they lie in memory. A WAV file wants the low byte
    // first, so this counts on a little-endian machine.
    const auto number = [&](quint32 value, int size) { sound.write(reinterpret_cast<const char*>(&value), size); };
    // The sizes have to agree with what follows: 36 is the rest of the header after the first size
    // field, and 96000 is the bytes of one second, 48000 samples of two bytes.
    sound.write("RIFF"), number(36 + bytes, 4), sound.write("WAVEfmt "), number(16, 4), number(1, 2), number(1, 2);
    number(48000, 4), number(96000, 4), number(2, 2), number(16, 2), sound.write("data"), number(bytes, 4);
    // A sine of about 380 Hz. Of a negative sample, the lowest two bytes are still the right
    // 16-bit value.
    for (quint32 i = 0; i < bytes / 2; ++i)
        number(quint32(qint16(std::sin(i * 0.05) * 9000)), 2);
    // Closed before it is read back, so that nothing is left in the buffer.
    sound.close();

    const auto film = make<AVMutableComposition>();
    for (const QUrl& url : {silent, QUrl::fromLocalFile(sound.fileName())}) {
        const auto asset = make<AVURLAsset>(url);
        // Each track gets a track of its own, inserted at zero, so picture and sound start
        // together.
        for (const Ref<AVAssetTrack>& track : asset->tracks())
            film->addMutableTrack(track->mediaType())->insertTimeRange(track->timeRange(), *track, CMTime::zero);
    }
    const auto session = AVAssetExportSession::create(film, AVAssetExportPreset::highestQuality);
    session->outputURL = QUrl::fromLocalFile(folder.filePath("clip.mov"));
    run(session);
    return session->outputURL;
}

// Fills the page with the clip, by way of the filters, as pages do.
class Compositor final : public AVVideoCompositing {
public:
    struct Instruction final : AVVideoCompositionInstruction {
        // One instruction serves the whole film, as long as that is shorter than 1000 s.
        CMTimeRange timeRange() const override { return {CMTime::zero, {1000, 1}}; }
        // The same track number that the request is asked for below.
        std::vector<CMPersistentTrackID> requiredSourceTrackIDs() const override { return {1}; }
    };

    void startVideoCompositionRequest(const Ref<AVAsynchronousVideoCompositionRequest>& request) override {
        // The lambda holds its own reference to the request, which keeps it alive after this
        // method has returned.
        queue.async([request] {
            const Ref<CIImage> clip = imageOf(request->sourceFrame(1));
            const CGSize page = request->renderContext()->size(), size = clip->extent().size;
            // The larger of the two ratios fills the page, and what sticks out is cropped evenly
            // on both sides. A clip of 1920 by 1080 on a page of 1080 by 1920 is scaled by 1.78 to
            // a width of 3413 and moved 1167 to the left.
            const double scale = std::max(page.width / size.width, page.height / size.height);
            const CGAffineTransform placed{
                scale, 0, 0, scale, (page.width - size.width * scale) / 2, (page.height - size.height * scale) / 2};
            const Ref<CVPixelBuffer> picture = request->renderContext()->newPixelBuffer();
            render(clip->transformed(placed)->cropped({0, 0, page.width, page.height}), *picture);
            request->finish(picture);
        });
    }

private:
    const DispatchQueue queue{"compositor"};
};

// Joins the page's layers to the clip. The one video layer goes both into the layer tree and to
// the animation tool, which is how the tool knows where among the layers the film's pictures
// belong.
Ref<AVMutableVideoComposition> composition(const Page& page, const AVAsset& clip) {
    const auto result = make<AVMutableVideoComposition>(clip);
    result->renderSize = {double(page.size.width()), double(page.size.height())};
    result->instructions = {make<Compositor::Instruction>()};
    result->customVideoCompositorClass = [] { return make<Compositor>(); };
    const auto videoLayer = make<CALayer>();
    result->animationTool = make<AVVideoCompositionCoreAnimationTool>(videoLayer, page.layers(videoLayer));
    return result;
}

struct Time {
    // By the clock, and of all cores together: the second hardly depends on what else the machine does.
    double seconds, work;
};

// The least of several runs, since disturbances only ever add time. Seconds and work are taken
// separately and may come from different runs.
Time shortest(int runs, const std::function<void()>& job) {
    const auto used = [](int who) {
        rusage usage{};
        getrusage(who, &usage);
        const auto seconds = [](const timeval& time) { return double(time.tv_sec) + double(time.tv_usec) / 1e6; };
        return seconds(usage.ru_utime) + seconds(usage.ru_stime);
    };
    // The system adds a child's time only once the child has ended and been waited for, so a job
    // that starts a program has to wait for it.
    const auto work = [&] { return used(RUSAGE_SELF) + used(RUSAGE_CHILDREN); };
    Time best{std::numeric_limits<double>::infinity(), std::numeric_limits<double>::infinity()};
    for (int run = 0; run < runs; ++run) {
        const double before = work();
        const auto begin = std::chrono::steady_clock::now();
        job();
        const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - begin;
        best = {std::min(best.seconds, passed.count()), std::min(best.work, work() - before)};
    }
    return best;
}

void print(const char* what, Time time) {
    std::printf("%-16s %6.2f s, %6.1f s of all cores\n", what, time.seconds, time.work);
    // Flushed so that a line is seen before the next long job, also when the output goes to a
    // pipe.
    std::fflush(stdout);
}

// Writes the finished pictures and does nothing else.
Time encodeAgain(const Page& page, FrameRenderer& renderer, const QUrl& target) {
    const qint64 count = qint64(page.seconds * page.framesPerSecond);
    // Rendering happens once and before the clock starts; after that, each run only encodes. All
    // pictures stay in memory meanwhile: 8 s at 30 frames a second are 240 of them.
    FramePipeline pipeline(renderer, CMTime::zero, {1, page.framesPerSecond}, count, 8);
    std::vector<ffmpeg::Frame> frames;
    // An empty frame marks the end.
    while (ffmpeg::Frame frame = pipeline.next())
        frames.push_back(std::move(frame));
    return shortest(3, [&] {
        QFile::remove(target.toLocalFile());
        MediaOutput output(target, AVFileType::mov);
        VideoEncoder encoder(output, page.size, {1, page.framesPerSecond}, page.framesPerSecond);
        output.begin(false);
        for (std::size_t i = 0; i < frames.size(); ++i)
            encoder.encode(frames[i].get(), qint64(i), 1);
        encoder.finish();
        output.finish();
    });
}

// Exports the clip under the page's animated layers, then gives the same page to other programs
// where they are installed. It has to be the first job, because recordClip() leaves the clip that
// the rest work with.
void exportLayers(const Page& page, const QTemporaryDir& folder) {
    const auto clip = make<AVURLAsset>(recordClip(page, folder));
    const QUrl target = QUrl::fromLocalFile(folder.filePath("page.mov"));

    const Time ours = shortest(3, [&] {
        // A new session and composition for every run, so that building them is part of the time.
        const auto session = AVAssetExportSession::create(clip, AVAssetExportPreset::highestQuality);
        session->outputURL = target;
        session->videoComposition = composition(page, *clip);
        run(session);
    });
    // Has to come before encodeAgain(), which writes over the same target. KEEP is the whole name
    // of the file here, and a prefix for the others: "out" gives "out", "outmelt.mov",
    // "outstory.mov" and so on. QFile::copy does not replace a file that exists.
    if (const char* kept = std::getenv("KEEP")) QFile::copy(target.toLocalFile(), kept);

    print("export", ours);
    FrameRenderer renderer(*clip, composition(page, *clip), {});
    const Time bare = encodeAgain(page, renderer, target);
    print("bare encoder", bare);
    report("export of a page with a clip and 8 elements, by the bare encoder", ours.seconds / bare.seconds, 1.2, "x");

    // The argument lists below name these files.
    page.savePictures(folder.path());
    const QString clipPath = clip->url().toLocalFile(), other = folder.filePath("other.mov");
    const struct {
        const char* name;
        QStringList arguments;
        double aim;
    } programs[] = {{"ffmpeg", page.ffmpeg(clipPath, folder.path(), other), 0.5},
                    {"melt", page.melt(clipPath, folder.path(), other), 1}};
    for (const auto& [program, arguments, aim] : programs) {
        // A program that is not installed is left out, without a report.
        if (QStandardPaths::findExecutable(program).isEmpty()) continue;
        QProcess process;
        // One of them will not paint without a screen, though it needs none.
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert("DISPLAY", ":0");
        environment.insert("QT_QPA_PLATFORM", "offscreen");
        process.setProcessEnvironment(environment);
        const Time time = shortest(1, [&] {
            process.start(program, arguments);
            // No time limit; the wait is also what brings the program's processor time into the
            // figure.
            process.waitForFinished(-1);
        });
        print(program, time);
        if (const char* kept = std::getenv("KEEP")) QFile::copy(other, QString(kept) + program + ".mov");
        report(std::string("export, by the same with ") + program, ours.seconds / time.seconds, aim, "x");
    }
}

// Turns a task into a plain call: it starts the task and handles events in this thread until the
// result is there. Waiting on a semaphore instead would stop the events that a task may need in
// order to go on. Between events the loop sleeps, so it hardly adds to the measured work.
template <class T>
T finished(const std::function<Task<T>()>& task) {
    std::optional<T> result;
    Task<>::start([&]() -> Task<> { result = co_await task(); });
    while (!result)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    return *std::move(result);
}

// All the work from the tap to the finished file.
void exportStory(const Page& page, const QTemporaryDir& folder) {
    const Ref<EditorModel> story = makeStory(page, folder);
    const CGSize size = story->renderSize();
    QUrl file;
    // The three runs assign the same variable, so the file of the last one is left.
    Time ours =
        shortest(3, [&] { file = finished<ExportResult>([&] { return exportPage(story, size); }).files.front(); });
    print("export", ours);
    std::printf("%.1f s of that are a wait for the screen that shows it\n", exportDelay);
    // Each run contains the wait once, so it is taken off once. It is no work of the export, and
    // the printed line above still includes it.
    ours.seconds -= exportDelay;
    if (const char* kept = std::getenv("KEEP")) QFile::copy(file.toLocalFile(), QString(kept) + "story.mov");

    const PageFilm film(*story, size);
    const PageExport view = finished<PageExport>([&] { return exportView(story, size, PageExport::Purpose::film); });
    // The editor's view supplies the layers that lie over the clips, so the bare encoder gets the
    // page with its photos and not just the background.
    film.pictures->animationTool = make<AVVideoCompositionCoreAnimationTool>(view.film, view.view->layer());
    FrameRenderer renderer(*film.clips.composition, film.pictures, {});
    const Time bare = encodeAgain(page, renderer, QUrl::fromLocalFile(folder.filePath("again.mov")));
    print("bare encoder", bare);
    report("export of the same page made in the editor, from when its screen is there", ours.seconds / bare.seconds,
           1.2, "x");
}

// Ten clips, each of which gives way to the next in another manner.
void exportClips(const Page& page, const QTemporaryDir& folder) {
    using enum ClipTransitionType;
    // Nine transitions for the nine gaps between ten clips.
    constexpr ClipTransitionType transitions[] = {dissolve, pushLeft, circleIn, fadeUp, pageLeft,
                                                  ripple,   polkaDot, stripes,  flash};
    // A clip in the middle has a transition at both ends, which takes 1.6 of its 2 s and leaves
    // 0.4 s between them.
    constexpr double length = 2, overlap = 0.8;
    const auto story = make<EditorModel>();
    const QUrl project = QUrl::fromLocalFile(folder.path());
    story->projectURL = project;
    story->setCanvasType(CanvasType::canvasCustom, {double(page.size.width()), double(page.size.height())});
    for (int i = 0; i < 10; ++i) {
        const auto clip = make<VideoItem>(u"clip.mov"_s);
        clip->projectURL = project;
        // Every clip is a later piece of the same film, so two neighbours show different pictures
        // while one gives way to the other: clip 3 starts at 2.1 s.
        clip->trimStartSeconds = 0.7 * i;
        clip->trimDurationSeconds = length;
        if (i > 0) {
            story->appendClip(clip);
            // Clips count from the background, which is 0, so transition i - 1 leads from clip i -
            // 1 to clip i and can be set only once clip i has been appended.
            story->setTransition(transitions[i - 1], overlap, i - 1);
        } else {
            story->setBackground(
                make<EditorPreviewModel>(clip, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1)));
        }
    }
    const CGSize size = story->renderSize();
    const Time ours = shortest(3, [&] { finished<ExportResult>([&] { return exportPage(story, size); }); });
    print("export of clips", ours);

    Page finishedPage = page;
    // encodeAgain() works out the number of pictures from the seconds, so the copy needs the
    // length of the story and not that of the clip.
    finishedPage.seconds = story->pageDuration().seconds();
    const PageFilm film(*story, size);
    const int count = int(finishedPage.seconds * page.framesPerSecond);
    const auto timeOf = [&](int picture) { return CMTime(picture, page.framesPerSecond); };
    const Time decoding = shortest(3, [&] {
        // A new renderer for each run starts at the first picture again. read() fetches the
        // sources without composing them, which leaves the cost of the transitions out of the
        // measure.
        FrameRenderer renderer(*film.clips.composition, film.pictures, {});
        for (int i = 0; i < count; ++i)
            renderer.read(timeOf(i));
    });
    print("decoding", decoding);
    FrameRenderer renderer(*film.clips.composition, film.pictures, {});
    const Time bare = encodeAgain(finishedPage, renderer, QUrl::fromLocalFile(folder.filePath("again.mov")));
    print("bare encoder", bare);
    // Compared by work and not by the clock, because reading and writing can overlap in time while
    // their processor time can be added up.
    report("export of ten clips with nine transitions", ours.work / (decoding.work + bare.work), 1.15, "x");

    // As a player shows the page of the editor: half as large.
    FrameRenderer small(*film.clips.composition, film.pictures, {.pixels = page.size / 2});
    const FrameRenderer::Composer composer(small);
    double longest = 0;
    for (std::size_t i = 0; i < std::size(transitions); ++i) {
        const double start = story->clipTimeRange(int(i) + 1)->start;
        std::vector<FrameRenderer::Sources> sources;
        // Looks at each transition at a quarter, half and three quarters of its way, which is 0.2,
        // 0.4 and 0.6 s after the incoming clip starts. Reading happens here, outside the clock.
        for (const double part : {0.25, 0.5, 0.75})
            sources.push_back(small.read(CMTime::fromSeconds(start + overlap * part, 1000)));
        const Time time = shortest(3, [&] {
            for (const auto& each : sources)
                composer.compose(each);
        });
        // Each run composes three pictures, so the work is divided by three to give the
        // milliseconds of one.
        std::printf("%-12s %5.1f ms of all cores\n", qPrintable(rawValue(transitions[i])), time.work * 1000 / 3);
        longest = std::max(longest, time.work * 1000 / 3);
    }
    // Of four cores during a thirtieth of a second, decoding takes a part.
    report("the slowest transition in the player", longest, 60, "ms");
}

// Four films that play side by side, by what nobody can spare: reading them and writing the result. Processor time
// counts here, since the films are read on cores of their own.
void exportCollage(const Page& page, const QTemporaryDir& folder, bool isSlanted) {
    const QUrl clip = QUrl::fromLocalFile(folder.filePath("clip.mov")),
               target = QUrl::fromLocalFile(folder.filePath("collage.mov"));
    const Ref<CollageCanvasView> canvas = filmCollage(clip, isSlanted);
    // The film is made once, outside the clock. 1080 by 1350 has the same proportions as the
    // canvas that filmCollage() lays out.
    const auto film = finished<Ref<CompositionGenerator>>(
        [&] { return CollageExportVideoService::makeFilm(*canvas, {1080, 1350}, page.framesPerSecond); });
    const Time ours = shortest(2, [&] {
        const auto session = film->buildExportSession(AVAssetExportPreset::highestQuality);
        session->outputURL = target;
        run(session);
    });
    // Copied before encodeAgain() writes over the target.
    if (const char* kept = std::getenv("KEEP")) QFile::copy(target.toLocalFile(), QString(kept) + "collage.mov");
    const auto source = make<AVURLAsset>(clip);
    // Reads the clip once, without a composition. The export reads it in four cells, so the report
    // counts this figure four times.
    const Time reading = shortest(2, [&] {
        FrameRenderer renderer(*source, nullptr, {});
        for (int i = 0; i < int(page.seconds * page.framesPerSecond); ++i)
            renderer.read({i, page.framesPerSecond});
    });
    Page collage = page;
    // The encoder takes its size from the page, and it has to fit the pictures that the collage
    // renders.
    collage.size = {1080, 1350};
    FrameRenderer renderer(*film->buildComposition(), film->buildVideoComposition(), {});
    const Time bare = encodeAgain(collage, renderer, target);
    print("export", ours);
    print("reading a film", reading);
    print("bare encoder", bare);
    report(isSlanted ? "export of a collage of four films in slanted cells, by reading and writing them"
                     : "export of a collage of four films, by reading and writing them",
           ours.work / (4 * reading.work + bare.work), 1.5, "x");
}

// Makes 41 small pictures from a film of ten minutes, once with one generator and once with the
// times shared out, and compares both with the cheapest way to get a picture near each time, which
// is to decode the keyframe before it.
void filmstrip(const Page& page, const QTemporaryDir& folder) {
    constexpr int cells = 41;
    constexpr double length = 600;
    const QUrl file = QUrl::fromLocalFile(folder.filePath("long.mov"));
    longFilm(QUrl::fromLocalFile(folder.filePath("clip.mov")), file, length);
    const auto film = make<AVURLAsset>(file);
    std::vector<CMTime> times;
    // The film is divided into 41 equal parts and each is asked for its start, so the last time is
    // about 585.4 s and the very end is never asked for.
    for (int i = 0; i < cells; ++i)
        times.push_back(CMTime::fromSeconds(length * i / cells, 1000));

    const double bare = milliseconds(
        [&] {
            const MediaFile& file = *film->tracks()[0]->segments()[0].file;
            const MediaInput input(file);
            const ffmpeg::Codec decoder = openDecoder(file.streams()[0], input->streams[0]->time_base, 1);
            const ffmpeg::Packet packet(av_packet_alloc());
            const ffmpeg::Frame frame(av_frame_alloc());
            for (const CMTime time : times) {
                const AVRational unit = input->streams[0]->time_base;
                // The seek wants units of the stream: 14.634 s in units of 1/600 s are 8780.
                // Searching backward lands on the keyframe at or before that time, which can be
                // decoded without any other packet.
                av_seek_frame(input.context(), 0, std::int64_t(time.seconds() / av_q2d(unit)), AVSEEK_FLAG_BACKWARD);
                input.read(0, packet.get());
                avcodec_send_packet(decoder.get(), packet.get());
                av_packet_unref(packet.get());
                // An empty packet tells the decoder that no more will come, so it gives out the
                // picture at once instead of waiting for further packets.
                avcodec_send_packet(decoder.get(), nullptr);
                if (avcodec_receive_frame(decoder.get(), frame.get()) < 0) std::abort();
                // Ends that state; without the flush the decoder would refuse the packet of the
                // next time.
                avcodec_flush_buffers(decoder.get());
            }
        },
        3);

    const auto strip = [&](std::size_t generators) {
        Semaphore isDone(0);
        // Rounded up, so that no time is left over. 41 times for 8 generators make parts of 6,
        // which are used up by seven generators, the last with 5 times.
        const std::size_t part = (times.size() + generators - 1) / generators;
        for (std::size_t i = 0; i < times.size(); i += part) {
            const auto generator = make<AVAssetImageGenerator>(film);
            generator->appliesPreferredTrackTransform = true;
            generator->maximumSize = {90, 160};
            generator->generateCGImagesAsynchronously(
                {times.begin() + std::ptrdiff_t(i), times.begin() + std::ptrdiff_t(std::min(i + part, times.size()))},
                [&](CMTime, const Ref<CGImage>& image, AVAssetImageGeneratorResult, const std::optional<Error>&) {
                    // A missing picture ends the program, since a strip with gaps would count as a
                    // fast one.
                    if (!image) std::abort();
                    isDone.signal();
                });
        }
        // One wait for each thumbnail, whichever generator made it. The callbacks refer to the
        // semaphore on this stack, so all of them have to have signalled before the function
        // returns.
        for (int i = 0; i < cells; ++i)
            isDone.wait();
    };
    std::printf("keyframes %.0f ms\n", bare);
    report("41 thumbnails of a 10-minute film, by decoding keyframes", milliseconds([&] { strip(1); }, 3) / bare, 3,
           "x");
    report("the same with 8 generators", milliseconds([&] { strip(8); }, 3) / bare, 3, "x");
    (void)page;
}

} // namespace

int main(int count, char** arguments) {
    const QCoreApplication application(count, arguments);
    // Found from the folder of the program and not from the working directory, so the program has
    // to lie three folders below the one that holds "bench".
    const Page page(QCoreApplication::applicationDirPath() + "/../../../bench/export/page.json");
    const QTemporaryDir folder;
    // First, as it records the clip. The folder outlives all the jobs and is removed with its
    // films at the end.
    exportLayers(page, folder);
    exportStory(page, folder);
    exportClips(page, folder);
    exportCollage(page, folder, false);
    exportCollage(page, folder, true);
    filmstrip(page, folder);
    return benchResult();
}
