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
#include "platform/layers/draw.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/MediaOutput.h"
#include "platform/media/VideoEncoder.h"
#include "tests/media/Clips.h"

#include <QFile>
#include <QPainter>

namespace {

constexpr int perSecond = 30;
constexpr double scale = 1.6, dotSize = 34;
// Pictures at the end that become the first one.
constexpr std::size_t melting = 12;

} // namespace

Studio::Studio(const QDir& photos)
    : photos(photos) {
    ItemsManager::replaceShared(make<ItemsManager>());
    ElementPictures::install(std::make_shared<TextPictures>());
    ProjectManager::replaceShared(make<ProjectManager>());
    make<MainCoordinator>(Ref(&screen.window()))->showMainScreen();
    screen.wait(1);
    screen.tap("New project");
    screen.wait(1);
}

Studio::~Studio() {
    for (const auto& [id, project] : ProjectManager::shared()->allProjects.get())
        project->finishSaving();
    editor()->project->finishSaving();
    screen.wait(0);
    screen.window().setRootViewController(nullptr);
    ProjectManager::replaceShared(nullptr);
    ElementPictures::install(nullptr);
    ItemsManager::replaceShared(nullptr);
}

Ref<EditorViewController> Studio::editor() {
    for (Ref<UIViewController> each = screen.window().rootViewController(); each;
         each = each->presentedViewController()) {
        if (const auto editor = as<EditorViewController>(each)) return editor;
    }
    throw std::runtime_error("No page is open:\n" + screen.text().toStdString());
}

EditorModel& Studio::page() {
    return *editor()->project->currentModel.get();
}

TemplatePage Studio::design() {
    return {Ref(&page()), photos};
}

void Studio::bringFilm(const QString& photo, const QUrl& sound) {
    const auto recording = make<AVURLAsset>(sound);
    const int length = int(recording->duration().seconds() * 10) + 10;
    const QString silent = pictures.path("silent.mov"), name = photo + ".mov";
    const QSize size(720, 1280);
    QImage picture =
        QImage(photos.filePath(photo + ".jpg")).scaled(size, Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation);
    picture = picture.copy((picture.width() - size.width()) / 2, 0, size.width(), size.height());
    {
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
    for (const QUrl& file : {QUrl::fromLocalFile(silent), sound}) {
        for (const Ref<AVAssetTrack>& track : make<AVURLAsset>(file)->tracks())
            film->addMutableTrack(track->mediaType())->insertTimeRange(track->timeRange(), *track, CMTime::zero);
    }
    const auto session = AVAssetExportSession::create(film, AVAssetExportPreset::highestQuality);
    session->outputURL = QUrl::fromLocalFile(pictures.path(name));
    run(session);
    QFile::remove(silent);

    screen.tap("Add");
    screen.wait(0.5);
    screen.tap("Full page");
    until([&] { return screen.shows(name); });
    screen.wait(0.5);
    screen.tap(name);
    until([&] { return page().videoAsset.get() != nullptr && !editor()->presentedViewController(); });
    screen.wait(2);
}

CGPoint Studio::placeOfElement(CGPoint part) {
    const CGRect frame = page().previewModels.get().back()->globalFrame(), canvas = page().editorFrame;
    const CGPoint place{frame.minX() + frame.width() * part.x, frame.minY() + frame.height() * part.y};
    return editor()->baseEditorView->convertTo(
        nullptr, canvas.origin + CGPoint{place.x * canvas.width(), place.y * canvas.height()});
}

void Studio::selectElement() {
    screen.wait(1);
    screen.tap(placeOfElement());
    screen.wait(1);
}

void Studio::film(const QString& target) {
    screen.wait(1);
    dot = make<UIView>(CGRect(0, 0, dotSize, dotSize));
    dot->setBackgroundColor(UIColor::gray(1, 0.55));
    dot->layer()->setCornerRadius(dotSize / 2);
    dot->layer()->setShadowOpacity(0.4);
    dot->setUserInteractionEnabled(false);
    dot->setAlpha(0);
    dot->setCenter({300, 500});
    screen.window().addSubview(dot);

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
    if (last.size() <= melting) return;
    keep(last.front());
    last.pop_front();
}

void Studio::keep(const QImage& picture) {
    encoder->encode(frames->make(picture).get(), count++, 1);
}

void Studio::cut() {
    camera->invalidate();
    dot->removeFromSuperview();
    for (std::size_t i = 0; i < last.size(); ++i) {
        QPainter painter(&last[i]);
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

CGPoint Studio::pointOf(const ScreenDriver::Place& place) {
    return screen.placeOf(place);
}

void Studio::moveDot(CGPoint place) {
    if (!dot) return;
    screen.window().bringSubviewToFront(dot);
    UIView::animate({.duration = 0.4, .curve = CAMediaTimingFunction::easeInEaseOut()}, [&] {
        dot->setAlpha(1);
        dot->setCenter(place);
    });
    screen.wait(0.45);
}

void Studio::tap(const ScreenDriver::Place& place) {
    const CGPoint point = pointOf(place);
    moveDot(point);
    UIView::animate(0.1, [&] { dot->setTransform(CGAffineTransform::scale(0.7, 0.7)); });
    screen.wait(0.1);
    screen.tap(point);
    screen.window().bringSubviewToFront(dot);
    UIView::animate(0.2, [&] { dot->setTransform({}); });
    screen.wait(0.3);
    UIView::animate(0.3, [&] { dot->setAlpha(0); });
}

void Studio::drag(const std::vector<CGPoint>& way, double seconds) {
    moveDot(way.front());
    screen.touchDown(way.front());
    const int steps = int(seconds * 60);
    for (int i = 1; i <= steps; ++i) {
        // Slow at both ends.
        const double part = (1 - std::cos(std::numbers::pi * i / steps)) / 2 * double(way.size() - 1);
        const auto from = std::min(std::size_t(part), way.size() - 2);
        const double rest = part - double(from);
        const CGPoint place = way[from] * (1 - rest) + way[from + 1] * rest;
        dot->setCenter(place);
        screen.moveTo(place);
        screen.wait(1.0 / 60);
    }
    screen.wait(0.1);
    screen.touchUp();
    UIView::animate(0.3, [&] { dot->setAlpha(0); });
    screen.wait(0.4);
}

void Studio::type(const QString& text) {
    for (const QChar letter : text) {
        screen.type(QString(letter));
        screen.wait(0.09);
    }
}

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

void Studio::openTool(const char* name) {
    const double y = 806;
    for (int tries = 0; tries < 6 && !screen.shows(name); ++tries)
        drag({{330, y}, {60, y}}, 0.5);
    tap(name);
    wait(0.3);
}
