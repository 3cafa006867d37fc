/*
 * Sets up a story page in a project directory of its own and gives tests the means to fill it,
 * look at it and export it. Media are first written as files into that directory, then wrapped in
 * an item that knows the file by name, then in an element with settings and a frame, which the
 * page receives as background, backdrop or front element. The canvas methods set the page's time,
 * let the screen run for a while and capture the editor view. Exports are coroutines, so finish()
 * keeps the screen going until one has left a result or an error.
 */
#include "tests/export/Story.h"

#include "Vantile/canvas/EditorView.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/store/Project.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Semaphore.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAssetWriter.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/SoundOutput.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/FullDisk.h"
#include "tests/support/WaitFor.h"

#include <QPainter>

using namespace Qt::StringLiterals;

namespace {

// The size of 540 × 960 has the proportions of the 1080 × 1920 page.
QImage meadow() {
    QImage picture(540, 960, QImage::Format_RGB32);
    QPainter painter(&picture);
    QLinearGradient light(0, 0, 200, 960);
    light.setColorAt(0, QColor(250, 214, 150));
    light.setColorAt(0.5, QColor(190, 130, 110));
    light.setColorAt(1, QColor(40, 60, 50));
    painter.fillRect(picture.rect(), light);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(255, 244, 214));
    painter.drawEllipse(QPoint(380, 260), 90, 90);
    return picture;
}

} // namespace

// Members are initialised in the order of the header, not of this list: the screen comes first,
// and the project stands before the page that is read from it.
Story::Story()
    : project(make<Project>(u"story"_s, Date()))
    , page(project->currentModel)
    , editor(make<EditorView>(CGRect(15, 60, 360, 700))) {
    SoundOutput::replace(nullptr);
    // write() puts files straight into this directory, so it is made before a test can add
    // anything.
    FileManager::createDirectory(project->url());
    // The editor is 360 points wide, so 1080 pixels give three to a point, and 1920 pixels become
    // 640 points.
    page->setCanvasType(CanvasType::canvasCustom, {1080, 1920});
    const auto controller = make<UIViewController>();
    screen.window().setRootViewController(controller);
    controller->view()->addSubview(editor);
    editor->project = project;
    editor->tempIsReady = true;
    // Comes after the project and the flag are set, so that the reload finds both.
    editor->reloadModel();
    screen.wait(0.4);
}

// The body runs before the members are destroyed, so the project, page and editor still exist
// while saving ends.
Story::~Story() {
    project->finishSaving();
}

// Returns the bare name, not the path; whoever reads the file needs the project's URL as well. A
// fresh UUID for each call keeps two copies of one picture apart.
QString Story::write(const QByteArray& file, const QString& extension) const {
    const QString name = uuidString() + extension;
    FileManager::write(file, appendingPathComponent(project->url(), name));
    return name;
}

Ref<ItemIdentifiable> Story::photo(const QImage& picture) const {
    return make<ImageItem>(write(pngData(make<CGImage>(picture)), u".png"_s));
}

// Gets the project's URL at once, while the item from photo() has to wait for element() to set it.
Ref<Sticker> Story::sticker(const QImage& picture) const {
    const QString kind = u"photoSticker"_s;
    return make<Sticker>(make<StickerModel>(kind, kind), write(pngData(make<CGImage>(picture)), u".png"_s),
                         std::nullopt, 1000, 1, project->url());
}

Ref<EditorPreviewModel> Story::element(const Ref<ItemIdentifiable>& item, const Ref<ItemAdditionalInfo>& settings,
                                       const CGRect& frame) const {
    // Items made here hold a file name without a folder, which this URL completes.
    item->projectURL = project->url();
    return make<EditorPreviewModel>(item, settings, CATransform3D(), frame);
}

// Hands the element back so that a test can still change it, with appearAt() for instance.
Ref<EditorPreviewModel> Story::add(const Ref<EditorPreviewModel>& element) const {
    page->addModel(element);
    return element;
}

void Story::setBackground(const Ref<ItemIdentifiable>& item) const {
    page->setBackground(element(item, make<ItemAdditionalInfo>(), {0, 0, 1, 1}));
}

// The number of pictures is cut down to a whole one: 0.5 seconds give 15.
void Story::setFilm(double seconds) {
    const QUrl film = clips.film(uuidString() + u".mov"_s, int(seconds * 30), 30, {180, 320});
    setBackground(make<VideoItem>(write(FileManager::read(film), u".mov"_s)));
}

void Story::setFilm(const QImage& picture) {
    const QUrl film = clips.url(uuidString() + u".mov"_s);
    const auto writer = make<AVAssetWriter>(film, picture.size());
    writer->startWriting();
    // Six pictures at 30 a second make a film of 0.2 seconds. The session ends at 6/30, so the
    // last picture, which starts at 5/30, lasts as long as the others.
    for (int i = 0; i < 6; ++i)
        writer->append(make<CVPixelBuffer>(picture), {i, 30});
    writer->endSession({6, 30});
    // The end of writing is reported by a callback. Without the wait the file could be read below
    // before it is complete.
    Semaphore isDone(0);
    writer->finishWriting([&] { isDone.signal(); });
    isDone.wait();
    setBackground(make<VideoItem>(write(FileManager::read(film), u".mov"_s)));
}

void Story::setPhoto() {
    setBackground(photo(meadow()));
}

void Story::setBackdrop(const QImage& picture, const CGRect& frame) {
    page->setBackdropModel(element(photo(picture), make<ItemAdditionalInfo>(), frame));
}

Ref<EditorPreviewModel> Story::addPicture(const QImage& picture, const CGRect& frame) {
    return add(element(photo(picture), make<ItemAdditionalInfo>(), frame));
}

Ref<EditorPreviewModel> Story::addText(const QString& words, const CGRect& frame, const char* font) {
    // The parameter hides the inherited function of the same name, hence the qualifier.
    return add(element(Lettering::font(font, Gradient(UIColor(1, 0.95, 0.82))), text(words), frame));
}

// Times are kept in thousandths: 1.5 seconds become 1500/1000.
void Story::appearAt(EditorPreviewModel& element, double start, double end) {
    element.additionalInfo->timeInitialized = true;
    element.additionalInfo->startTime = CMTime::fromSeconds(start, 1000);
    element.additionalInfo->endTime = CMTime::fromSeconds(end, 1000);
}

QImage Story::canvas(double time) {
    page->currentTime = CMTime::fromSeconds(time, 1000);
    screen.wait(0.4);
    // The film's picture is drawn from its number instead of being decoded, which fits films from
    // setFilm(double). The 0.01 catches products just below a whole number: 2.9999 becomes 3.0099
    // and so picture 3, not 2.
    const auto film = make<CGImage>(numberedPicture(int(time * 30 + 0.01), {180, 320}));
    const auto picture =
        page->videoClips.empty() ? editor->makeCanvasSnapshot() : editor->captureCanvas(make<UIImage>(film));
    return picture->cgImage()->pixels();
}

QImage Story::playedCanvas(double time) {
    page->currentTime = CMTime::fromSeconds(time, 1000);
    screen.wait(0.4);
    Ref<UIImage> film;
    // The picture may arrive after this call returns, so the screen runs on until it is there. A
    // null picture counts as none yet.
    page->captureCurrentFrame(640, [&](const Ref<UIImage>& shown) { film = shown; });
    if (!screen.until([&] { return film != nullptr; })) throw std::runtime_error("No picture of the film");
    return editor->captureCanvas(film)->cgImage()->pixels().scaled(360, 640, Qt::IgnoreAspectRatio,
                                                                   Qt::SmoothTransformation);
}

// The outcome is shared with the coroutine, so it still has a place to write to if waiting is
// given up and this function throws.
ExportResult Story::finish(Task<ExportResult> task) {
    struct Outcome {
        std::optional<ExportResult> result;
        std::optional<Error> error;
    };
    const auto outcome = std::make_shared<Outcome>();
    Task<>::start([outcome, running = std::make_shared<Task<ExportResult>>(std::move(task))]() -> Task<> {
        try {
            outcome->result = co_await std::move(*running);
        } catch (const Error& reason) {
            outcome->error = reason;
        }
    });
    if (!screen.until([&] { return outcome->result || outcome->error; }))
        throw std::runtime_error("No end of an export");
    // Thrown again from here, so a caller can catch the export's error as if it had made a plain
    // call.
    if (outcome->error) throw Error(*outcome->error);
    return *outcome->result;
}

Error Story::failOnFullDisk(Task<ExportResult> task) {
    // Lives until the function returns and so spans the whole export. An export that succeeds
    // nevertheless ends in the exception at the bottom.
    const FullDisk disk;
    try {
        finish(std::move(task));
    } catch (const Error& reason) {
        return reason;
    }
    throw std::runtime_error("An export on a full disk");
}

// Looks at the top level of both folders, leaves directories out and gives names without their
// folder.
QStringList Story::exportedFiles() {
    QStringList files;
    for (const QUrl& folder : {FileManager::temporaryDirectory(), FileManager::documentDirectory()}) {
        for (const auto& item : FileManager::itemsInDirectory(folder)) {
            if (!item.isDirectory) files.push_back(item.url.fileName());
        }
    }
    return files;
}
