// Writes the pictures of the first run, or only those with the given names:
// make-first-days <folder of photos> tools/backend/data/files/images resources/images [name…]

#include "PellamFoundation/Images.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/export/renderSceneImage.h"
#include "Vantile/store/Project.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "platform/vision/SubjectMask.h"
#include "tools/resources/first-days/FirstPicture.h"
#include "tools/resources/templates/drawnProject.h"
#include "tools/resources/templates/makerMain.h"

#include <QPainter>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

// The best ones come first, in rows of three.
constexpr const char* wall[]{"make-a-wish",    "open-9-21",       "live-tonight",   "slow-sunday",   "friday",
                             "ishchu-dom",     "happy-hour",      "knizhnyj-klub",  "ride-with-us",  "save-the-date",
                             "made-it",        "muzyka-na-holme", "vecher-vinila",  "new-album",     "chaj-ili-kofe",
                             "back-on-monday", "whos-there",      "happy-birthday", "day-three",     "ugadaj-film",
                             "new-in",         "zavtraki",        "two-truths",     "sing-it-badly", "dobryj-vecher",
                             "ask-me",         "we-open",         "vzyat-s-soboj",  "coming-soon"};

// Ends the whole program when no mask is found, so callers get a cut-out or nothing at all.
Ref<CGImage> subject(const Ref<CGImage>& photo) {
    const auto mask = subjectMask(photo);
    if (!mask) qFatal("Nothing stands out");
    return cutOut(photo, mask);
}

// Photos, subjects and templates side by side.
void gather(const QDir& photos, const QDir& templates, const QDir& all) {
    // The links need absolute paths, as a relative one would be looked up from the folder that
    // holds the link.
    for (const QFileInfo& photo : photos.entryInfoList({u"*.jpg"_s}))
        QFile::link(photo.absoluteFilePath(), all.filePath(photo.fileName()));
    // Only the name changes, the content stays WebP. "friday.webp" becomes "template-friday.jpg",
    // so pages can ask for it by name like a photo.
    for (const QFileInfo& picture : templates.entryInfoList({u"*.webp"_s}))
        QFile::link(picture.absoluteFilePath(), all.filePath(u"template-%1.jpg"_s.arg(picture.completeBaseName())));
    // With what has to be rubbed out by hand.
    constexpr std::pair<const char*, QRect> subjects[]{{"dog", {0, 370, 66, 142}}, {"airballoon", {}}};
    // Reads the photos through the links made above, so it has to come after them. The empty
    // rectangle of the balloon rubs out nothing.
    for (const auto& [each, rest] : subjects) {
        const QString name = QLatin1StringView(each) + u".jpg"_s;
        QImage cut = subject(UIImage::fromFile(all.filePath(name))->cgImage())->pixels();
        QPainter painter(&cut);
        // Clear wipes the pixels whatever the colour. In the usual mode a transparent fill would
        // leave them as they were.
        painter.setCompositionMode(QPainter::CompositionMode_Clear);
        painter.fillRect(rest, Qt::transparent);
        painter.end();
        // PNG data under a .jpg name: the cut-out needs its transparency, which JPEG can't hold,
        // and the name keeps to the pattern of the other photos.
        FileManager::write(pngData(make<UIImage>(make<CGImage>(cut))),
                           QUrl::fromLocalFile(all.filePath(u"cut-"_s + name)));
    }
}

// The radius is in pixels of the picture. The brush needs no shift here, as the shape starts at
// the origin, just like the picture in the brush.
QImage withCorners(const QImage& picture, double radius) {
    QImage rounded(picture.size(), QImage::Format_ARGB32_Premultiplied);
    rounded.fill(Qt::transparent);
    QPainter painter(&rounded);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(picture);
    painter.drawRoundedRect(rounded.rect(), radius, radius);
    return rounded;
}

void write(const QImage& picture, const QDir& target, const QString& name) {
    // The name decides the format: "photo1_1" becomes a JPEG, while "TovikOnboarding_1" becomes
    // WebP, which keeps transparent corners. Renaming a picture can therefore change its file
    // type.
    const bool isPhoto = name.startsWith(u"photo");
    const auto type = isPhoto ? ZqImageType::jpeg : ZqImageType::webp;
    const QByteArray bytes = ZqImageEncoder::encodeImage(make<UIImage>(make<CGImage>(picture)), type, 0.8);
    FileManager::write(bytes, QUrl::fromLocalFile(target.filePath(name + (isPhoto ? u".jpeg"_s : u".webp"_s))));
}

// Draws one picture as a project in a temporary folder. The folder is removed when the coroutine
// ends; the project is declared after it and so goes first.
Task<QImage> painted(FirstPicture each, QDir photos) {
    const QTemporaryDir workplace;
    const auto project = drawnProject(each.name, workplace.path(), each.shape, photos, each.draw);
    const Ref<EditorModel> page = project->currentModel;
    const QImage picture = (co_await paintedPage(page, page->renderSize()))->pixels();
    // No scaling and no corners in this case, just the rendered page cut down to what is drawn on
    // it.
    if (each.width == 0) co_return picture.copy(inkOf(picture));
    const QImage small = picture.scaledToWidth(each.width, Qt::SmoothTransformation);
    // Corners are given for a page 270 wide, so they grow with the picture: 20 at a width of 684
    // makes about 51 pixels.
    co_return each.corner > 0 ? withCorners(small, each.corner * each.width / 270) : small;
}

Task<> writeAll(QStringList arguments) {
    const QTemporaryDir photos;
    const QDir templates(arguments[2]), target(arguments[3]);
    gather(QDir(arguments[1]), templates, QDir(photos.path()));
    // Names from the fifth argument on; with none, everything is written. They have to match
    // exactly, including case.
    const QStringList wanted = arguments.mid(4);
    const auto isWanted = [&](const QString& name) { return wanted.isEmpty() || wanted.contains(name); };

    std::vector<FirstPicture> all = pagePictures();
    for (const FirstPicture& each : photoPictures())
        all.push_back(each);
    for (const FirstPicture& each : all) {
        if (!isWanted(each.name)) continue;
        const QImage picture = co_await painted(each, QDir(photos.path()));
        write(picture, target, each.name);
        // These two are also written with their background removed. The cut versions have no entry
        // of their own: asking for "Before2" writes "After2" as well, but asking for "After2"
        // alone writes neither.
        const auto cutName = each.name == u"Before2"   ? u"After2"_s
                             : each.name == u"V5BgBag" ? u"V5BgBagCut"_s
                                                       : QString();
        if (!cutName.isEmpty()) write(subject(make<CGImage>(picture))->pixels(), target, cutName);
    }
    for (int i = 0; i < int(std::size(wall)); ++i) {
        // The place in the list gives the number, with two digits: the first is Tpl01, the last
        // Tpl29. Moving a name in the list renames the files after it.
        const QString name = u"Tpl%1"_s.arg(i + 1, 2, 10, QChar(u'0'));
        if (!isWanted(name)) continue;
        const auto picture = UIImage::fromFile(templates.filePath(QLatin1StringView(wall[i]) + u".webp"_s));
        write(picture->cgImage()->pixels().scaledToWidth(320, Qt::SmoothTransformation), target, name);
    }
}

} // namespace

int main(int argc, char** argv) {
    return makerMain(argc, argv, 4, writeAll);
}
