// Writes the templates of the local backend, or only those with the given ids:
// make-templates <folder of photos> tools/backend/data/files [id…]

#include "Vantile/document/EditorModel.h"
#include "Vantile/export/renderSceneImage.h"
#include "Vantile/store/Project.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "tools/resources/templates/Template.h"
#include "tools/resources/templates/drawnProject.h"
#include "tools/resources/templates/makerMain.h"

#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

// In pixels, of the shorter side.
constexpr int pictureSide = 540, previewSide = 270, thumbnailSide = 180, pageThumbnailSide = 100;

// Expanding makes the shorter side exactly as asked and lets the longer one exceed it: a 270 by
// 480 picture at 180 becomes 180 by 320.
Ref<UIImage> shrunk(const QImage& picture, int shorterSide) {
    const QImage small =
        picture.scaled(shorterSide, shorterSide, Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation);
    return make<UIImage>(make<CGImage>(small));
}

// Takes its parameters by value, because a coroutine keeps copies of those in its frame, while
// references could dangle across a co_await.
Task<> write(Template each, QDir photos, QDir target) {
    // Its folder holds the project and is removed when this coroutine ends, so the archive must be
    // written before that.
    const QTemporaryDir workplace;
    const QString id = QString::fromLatin1(each.id);
    const auto project = drawnProject(id, workplace.path(), each.shape, photos, each.draw);
    const Ref<EditorModel> model = project->currentModel;

    // Painted once at the model's render size; the thumbnails and both webp files are scaled from
    // this picture.
    const QImage picture = (co_await paintedPage(model, model->renderSize()))->pixels();
    model->pageThumbnail = shrunk(picture, pageThumbnailSide);
    model->pageThumbnailDirty = true;
    FileManager::write(pngData(shrunk(picture, thumbnailSide)),
                       appendingPathComponent(project->url(), "thumbnail.png"));
    // Makes the subfolder and removes the file of an earlier run, so a repeated run starts afresh
    // for each name.
    const auto place = [&](const QString& name) {
        target.mkpath(QFileInfo(name).path());
        target.remove(name);
        return QUrl::fromLocalFile(target.filePath(name));
    };
    const auto encoded = [&](int side, double quality) {
        return ZqImageEncoder::encodeImage(shrunk(picture, side), ZqImageType::webp, quality);
    };
    FileManager::write(encoded(pictureSide, 0.85), place(u"images/%1.webp"_s.arg(id)));
    FileManager::write(encoded(previewSide, 0.8), place(u"previews/%1.webp"_s.arg(id)));
    co_await project->save();
    co_await project->exportArchive(place(u"projects/%1.pellamproj"_s.arg(id)));
}

// arguments holds the program's name, the photos and the target at 0 to 2, so ids start at 3. With
// no ids the list is empty and all templates are written, one after another.
Task<> writeAll(QStringList arguments) {
    const QStringList wanted = arguments.mid(3);
    for (const Template& each : allTemplates()) {
        if (wanted.isEmpty() || wanted.contains(QLatin1StringView(each.id)))
            co_await write(each, QDir(arguments[1]), QDir(arguments[2]));
    }
}

} // namespace

int main(int argc, char** argv) {
    return makerMain(argc, argv, 3, writeAll);
}
