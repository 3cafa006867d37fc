// The templates of tools/backend, opened as a person does who has chosen one.

#include "PellamFoundation/Images.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/export/renderSceneImage.h"
#include "Vantile/imports/PageMedia.h"
#include "Vantile/imports/StickerURL.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/TextPictures.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "tests/support/SourceTree.h"
#include "tests/support/TemporaryHome.h"
#include "tests/support/WaitFor.h"
#include "tests/support/difference.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {

struct SampleTemplates : testing::Test {
    // The member home is built before this body runs, so the temporary home is already in place.
    // Each test has its own fixture, so the pictures are installed anew for each.
    SampleTemplates() { ElementPictures::install(std::make_shared<TextPictures>()); }

    // Every project that has a preview; the others are texts to put on a page.
    static QStringList ids() {
        QStringList names;
        // baseName() ends at the first dot, so x.webp gives x, and that id names both the preview
        // and the project file.
        for (const QFileInfo& file : QDir(files(u"previews"_s)).entryInfoList(QDir::Files))
            names.push_back(file.baseName());
        return names;
    }
    static QString files(const QString& name) { return inSourceTree(u"tools/backend/data/files/"_s + name); }
    // Blocks until the import has finished, so the tests can use it as a plain call.
    static Ref<Project> opened(const QString& id) {
        return waitFor(
            ProjectManager::shared()->importProject(QUrl::fromLocalFile(files(u"projects/%1.pellamproj"_s.arg(id)))));
    }

    const TemporaryHome home;
};

QUrl photo(QSize size) {
    QImage picture(size, QImage::Format_RGB32);
    picture.fill(QColor(70, 130, 180));
    // A new name for each photo keeps one from overwriting another.
    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), uuidString() + u".png"_s);
    FileManager::write(pngData(make<CGImage>(picture)), file);
    return file;
}

} // namespace

TEST_F(SampleTemplates, LookLikeTheirPictures) {
    // Without this floor an empty folder would give the loop nothing to do, and the test would
    // pass.
    ASSERT_GE(ids().size(), 60);
    for (const QString& id : ids()) {
        SCOPED_TRACE(id.toStdString());
        const auto project = opened(id);
        EXPECT_FALSE(project->loadError());
        EXPECT_TRUE(project->unloadedItems().empty());
        const QImage preview = UIImage::fromFile(files(u"previews/%1.webp"_s.arg(id)))->cgImage()->pixels();
        // A preview of 300 by 400 has its page painted at 600 by 800 and then smoothly scaled
        // down. That scaling ignores the aspect ratio, so both pictures have exactly the same size
        // when they are compared.
        const QSizeF size = preview.size() * 2;
        const QImage page = waitFor(paintedPage(project->model(0), {size.width(), size.height()}))->pixels();
        EXPECT_LT(difference(page.scaled(preview.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation), preview), 4);
    }
}

TEST_F(SampleTemplates, BeginAProjectThatIsCalledInWords) {
    EXPECT_EQ(opened(u"zavtraki"_s)->name, u"Breakfasts");
}

TEST_F(SampleTemplates, TakeAnyPhotoIntoTheirFrames) {
    int frames = 0;
    for (const QString& id : ids()) {
        const auto page = opened(id)->model(0);
        for (const auto& element : page->previewModels.get()) {
            const auto frame = as<Sticker>(element->item.get());
            if (!frame || frame->kind() != StickerKind::photo) continue;
            ++frames;
            element->regenerateImage(nullptr, false); // as the canvas shows it
            // normFrame is in shares of the page, so the page's own ratio has to come in: on a
            // 9:16 page (0.5625) a frame of 0.8 by 0.45 is 0.8 * 0.5625 / 0.45 = 1, a square. It
            // is taken before any photo is replaced, so both photos are held to the same frame.
            const double ratio = element->normFrame->width() * page->aspectRatio() / element->normFrame->height();
            for (const QSize& size : {QSize(200, 500), QSize(500, 200)}) {
                ASSERT_TRUE(replacePhoto(*element, {photo(size)}));
                // The item is asked for again through the element, not through frame, so the check
                // sees what the element holds after the replacement.
                EXPECT_NEAR(aspectRatio(as<Sticker>(element->item.get())->editedImage()), ratio, ratio * 0.03)
                    << id.toStdString();
            }
        }
    }
    EXPECT_GE(frames, 30);
}
