/*
 * Drives the program's window as a person would and records what it shows. The constructor
 * installs the shared managers and opens an empty page; the destructor takes both away again.
 * Between them `film()` starts a timer that has `take()` draw the window, and `cut()` ends the
 * recording. Pictures go through a short queue before they are encoded, so that the last ones can
 * still be blended with the first. Clicks and drags move a pointer that `film()` makes, so they
 * belong between `film()` and `cut()`; what comes before uses `screen` directly.
 */
#include "tools/resources/films/Studio.h"

#include "Vantile/canvas/EditorView.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/launch/MainCoordinator.h"
#include "Vantile/rendering/TextPictures.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "platform/foundation/Timer.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/layers/draw.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/MediaOutput.h"
#include "platform/media/VideoEncoder.h"
#include "tests/media/Clips.h"

#include <QElapsedTimer>
#include <QFile>
#include <QPainter>

using namespace Qt::StringLiterals;

namespace {

constexpr int perSecond = 30;
// Pixels of the film for one unit of the window: 1120 × 672 become 1400 × 840.
constexpr double scale = 1.25;
// Pictures at the end that become the first one.
constexpr std::size_t melting = 12;

// The arrow of a mouse, larger than life. Its point is the origin.
CGPath arrow() {
    CGPath path;
    path.move({0, 0});
    for (const CGPoint corner : {CGPoint{0, 27}, {6.5, 21.5}, {11, 31.5}, {15.5, 29.5}, {11.2, 19.8}, {19.5, 19.2}})
        path.addLine(corner);
    path.closeSubpath();
    return path;
}

} // namespace

Studio::Studio(const QDir& photos, CGSize window)
    : photos(photos)
    , screen(window) {
    // The shared objects are in place before the coordinator shows the first screen.
    ItemsManager::replaceShared(make<ItemsManager>());
    ElementPictures::install(std::make_shared<TextPictures>());
    ProjectManager::replaceShared(make<ProjectManager>());
    make<MainCoordinator>(Ref(&screen.window()))->showMainScreen();
    screen.wait(1);
    // `page()` throws while no editor is open, so the page has to be opened before its canvas can
    // be set.
    screen.tap("New project");
    screen.wait(1);
    page().canvasType = CanvasType::canvas1x1;
    screen.wait(0.5);
}

// Lets projects finish saving, then drops the screens, and only then takes away the shared
// objects, in the reverse order of the constructor.
Studio::~Studio() {
    for (const auto& [id, project] : ProjectManager::shared()->allProjects.get())
        project->finishSaving();
    if (const auto editor = openEditor()) editor->project->finishSaving();
    screen.wait(0);
    screen.window().setRootViewController(nullptr);
    ProjectManager::replaceShared(nullptr);
    ElementPictures::install(nullptr);
    ItemsManager::replaceShared(nullptr);
}

// Goes from the root along the presented controllers and returns the first editor, so it is found
// even while it presents something itself. Null if there is none.
Ref<EditorViewController> Studio::openEditor() {
    for (Ref<UIViewController> each = screen.window().rootViewController(); each;
         each = each->presentedViewController()) {
        if (const auto editor = as<EditorViewController>(each)) return editor;
    }
    return nullptr;
}

// The words on the screen go into the error, to show where the program was instead.
Ref<EditorViewController> Studio::editor() {
    if (auto editor = openEditor()) return editor;
    throw std::runtime_error("No page is open:\n" + screen.text().toStdString());
}

EditorModel& Studio::page() {
    return *editor()->project->currentModel.get();
}

TemplatePage Studio::design() {
    return {Ref(&page()), photos};
}

// Makes a silent film of the still photo first, then joins it with the sound in a composition and
// exports that.
QString Studio::makeFilm(const QString& photo, const QUrl& sound, QSize size) {
    const auto recording = make<AVURLAsset>(sound);
    // Ten pictures a second and ten more, so that the picture outlasts the sound: 7.26 seconds
    // give 72 + 10 = 82 pictures, or 8.2 seconds.
    const int length = int(recording->duration().seconds() * 10) + 10;
    const QString silent = pictures.path("silent.mov"), name = photo + ".mov";
    QImage picture =
        QImage(photos.filePath(photo + ".jpg")).scaled(size, Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation);
    // The scaled photo covers the whole size and what is left over is cut off, evenly at the sides
    // but only a quarter of it at the top. A photo of 1000 × 1500 for 960 × 720 becomes 960 ×
    // 1440, and the cut begins 180 below its top.
    picture = picture.copy(
        QRect(QPoint(), size).translated((picture.width() - size.width()) / 2, (picture.height() - size.height()) / 4));
    {
        // The block ends the writer and the file before the composition reads that file.
        MediaOutput file(QUrl::fromLocalFile(silent), AVFileType::mov);
        VideoEncoder writer(file, size, {1, 10}, 10);
        const EncoderFrames pool(size);
        file.begin(true);
        for (int i = 0; i < length; ++i)
            writer.encode(pool.make(picture).get(), i, 1);
        writer.finish();
        file.finish();
    }
    const auto film = make<AVMutableComposition>();
    // Tracks of both files are inserted at zero, so they run side by side and not one after the
    // other.
    for (const QUrl& file : {QUrl::fromLocalFile(silent), sound}) {
        for (const Ref<AVAssetTrack>& track : make<AVURLAsset>(file)->tracks())
            film->addMutableTrack(track->mediaType())->insertTimeRange(track->timeRange(), *track, CMTime::zero);
    }
    const auto session = AVAssetExportSession::create(film, AVAssetExportPreset::highestQuality);
    session->outputURL = QUrl::fromLocalFile(pictures.path(name));
    run(session);
    QFile::remove(silent);
    return name;
}

void Studio::bringFilm(const QString& photo, const QUrl& sound, QSize size) {
    const QString name = makeFilm(photo, sound, size);
    page().canvasType = nearestCanvas(double(size.width()) / size.height());
    screen.tap("Background");
    until([&] { return screen.shows(name); });
    screen.wait(0.5);
    screen.tap(name);
    // Waits until the page has the film and nothing is presented over the editor, as later taps
    // are meant for the editor.
    until([&] { return page().videoAsset.get() != nullptr && !editor()->presentedViewController(); });
    screen.wait(2);
}

// Counts from the upper left corner of the element, so {1, 0} is its upper right one. The page
// needs at least one element.
CGPoint Studio::placeOfElement(CGPoint part) {
    const CGRect frame = page().previewModels.get().back()->globalFrame();
    return placeOnPage({frame.minX() + frame.width() * part.x, frame.minY() + frame.height() * part.y});
}

CGPoint Studio::placeOnPage(CGPoint place) {
    const CGRect canvas = page().editorFrame;
    return editor()->baseEditorView->convertTo(
        nullptr, canvas.origin + CGPoint{place.x * canvas.width(), place.y * canvas.height()});
}

// The second below this headline.
CGPoint Studio::placeOfTemplate() {
    return {200, screen.placeOf(u"🌿 Quiet days"_s).y + 100};
}

void Studio::selectElement() {
    screen.wait(1);
    screen.tap(placeOfElement());
    screen.wait(1);
}

void Studio::film(const QString& target, bool hasPointer) {
    screen.wait(1);
    const auto shape = make<CAShapeLayer>();
    shape->setPath(arrow());
    shape->setFillColor(UIColor::white());
    shape->setStrokeColor(UIColor::black());
    shape->setStroke({.lineWidth = 1.5, .join = LineJoin::round});
    shape->setShadowOpacity(0.4);
    // The view has no size of its own, so its centre is the origin of the path: setting the centre
    // puts the point of the arrow there.
    pointer = make<UIView>(CGRect(), shape);
    pointer->setUserInteractionEnabled(false);
    // Without a pointer the view is hidden but still made, because `cut()` removes it.
    pointer->setHidden(!hasPointer);
    pointer->setCenter({screen.window().bounds().width() * 0.8, screen.window().bounds().height() * 0.6});
    screen.window().addSubview(pointer);
    // The window has to be painted before the camera starts, since the first picture is also the
    // one the film ends on.
    settle();

    QFile::remove(target);
    const QSize size = (QSizeF(screen.window().bounds().width(), screen.window().bounds().height()) * scale).toSize();
    output = std::make_unique<MediaOutput>(QUrl::fromLocalFile(target), AVFileType::mov);
    encoder = std::make_unique<VideoEncoder>(*output, size, CMTime{1, perSecond}, perSecond);
    frames = std::make_unique<EncoderFrames>(size);
    output->begin(true);
    count = 0;
    camera = make<Timer>(1.0 / perSecond, Timer::repeating, [this] { take(); });
}

void Studio::take() {
    UIWindow& window = screen.window();
    window.layoutIfNeeded();
    QImage picture((QSizeF(window.bounds().width(), window.bounds().height()) * scale).toSize(),
                   QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::black);
    draw(snapshot(*window.layer()), screen.clock().mediaTime(), picture, scale, window.bounds());
    if (first.isNull()) first = picture;
    last.push_back(std::move(picture));
    // The newest twelve are held back: the thirteenth picture sends the first to the encoder, and
    // twelve are left for `cut()`.
    if (last.size() <= melting) return;
    keep(last.front());
    last.pop_front();
}

void Studio::keep(const QImage& picture) {
    encoder->encode(frames->make(picture).get(), count++, 1);
}

// The camera stops first, so no picture joins the queue while it is blended.
void Studio::cut() {
    camera->invalidate();
    pointer->removeFromSuperview();
    for (std::size_t i = 0; i < last.size(); ++i) {
        QPainter painter(&last[i]);
        // With twelve pictures the first one covers them by 1/12, 2/12 and so on up to 12/12, so
        // the film ends on exactly the picture it began with.
        painter.setOpacity(double(i + 1) / double(last.size()));
        painter.drawImage(0, 0, first);
        painter.end();
        keep(last[i]);
    }
    last.clear();
    first = {};
    encoder->finish();
    output->finish();
}

void Studio::movePointer(CGPoint place) {
    if (!pointer) return;
    screen.window().bringSubviewToFront(pointer);
    UIView::animate({.duration = 0.5, .curve = CAMediaTimingFunction::easeInEaseOut()},
                    [&] { pointer->setCenter(place); });
    // A little longer than the animation, so that the pointer has arrived before it presses.
    screen.wait(0.55);
}

void Studio::press(CGPoint place) {
    UIView::animate(0.1, [&] { pointer->setTransform(CGAffineTransform::scale(0.8, 0.8)); });
    screen.touchDown(place);
    screen.wait(0.1);
}

void Studio::letGo() {
    screen.touchUp();
    // The click may have brought a new view above the pointer.
    screen.window().bringSubviewToFront(pointer);
    UIView::animate(0.2, [&] { pointer->setTransform({}); });
    settle();
    screen.wait(0.3);
}

void Studio::click(const ScreenDriver::Place& place) {
    const CGPoint point = screen.placeOf(place);
    movePointer(point);
    press(point);
    letGo();
}

// Needs at least two points. Each stretch between two points gets the same share of the way,
// however long it is.
void Studio::drag(const std::vector<CGPoint>& way, double seconds) {
    movePointer(way.front());
    press(way.front());
    const int steps = int(seconds * 60);
    for (int i = 1; i <= steps; ++i) {
        // Slow at both ends.
        const double part = (1 - std::cos(std::numbers::pi * i / steps)) / 2 * double(way.size() - 1);
        // Held to the last stretch: at the last step of three points `part` is 2, and stretch 1
        // with a rest of 1 gives the last point.
        const auto from = std::min(std::size_t(part), way.size() - 2);
        const double rest = part - double(from);
        const CGPoint place = way[from] * (1 - rest) + way[from + 1] * rest;
        pointer->setCenter(place);
        screen.moveTo(place);
        screen.wait(1.0 / 60);
    }
    screen.wait(0.1);
    letGo();
}

void Studio::type(const QString& text) {
    for (const QChar letter : text) {
        screen.type(QString(letter));
        screen.wait(0.09);
    }
}

// Takes the camera away while it waits, so no pictures are made meanwhile, and starts a new one
// afterwards only if one was running. If the condition doesn't come, it throws and the camera
// stays off.
void Studio::until(const std::function<bool()>& condition) {
    const Ref<Timer> running = std::exchange(camera, nullptr);
    if (running) running->invalidate();
    const bool came = runUntil([&] {
        screen.wait(0.02);
        return condition();
    });
    if (!came) throw std::runtime_error("It never comes:\n" + screen.text().toStdString());
    if (running) camera = make<Timer>(1.0 / perSecond, Timer::repeating, [this] { take(); });
}

void Studio::settle() {
    constexpr int longEnough = 400;
    QImage before;
    QElapsedTimer unchanged;
    // Compares small pictures of the window until none has differed for 400 milliseconds of real
    // time. The first one differs from the empty `before`, which starts the clock.
    runUntil(
        [&] {
            screen.wait(0);
            const QImage now = screen.picture(0.25);
            if (now != before) unchanged.start();
            before = now;
            return unchanged.elapsed() > longEnough;
        },
        10);
}
