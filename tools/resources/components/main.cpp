// Writes the ready-made texts that come with the program, and those of the local backend:
// make-components resources/components tools/backend/data

#include "PellamFoundation/HexColors.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/export/PageExport.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/store/Project.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/draw.h"
#include "platform/ui/UIView.h"
#include "tools/resources/components/TextElement.h"
#include "tools/resources/components/looks.h"
#include "tools/resources/templates/makerMain.h"

#include <QDir>
#include <QPainter>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

// A gradient wins over the colour: when the line has one, `line.color` is not read at all.
Ref<EditorPreviewModel> element(const Line& line, const QString& words) {
    const auto model = as<FontModel>(ItemsManager::shared()->item(QString::fromLatin1(line.font)));
    const Gradient color = line.gradient ? Gradient(*line.gradient, UIColor::white()) : Gradient(rgb(line.color));
    const auto font = make<Font>(model, color, NSTextAlignment::center, 0, line.letterSpacing);
    return textElement(words, font, line.effects, line.turn);
}

// All lines in the middle of the page, as one folder.
void write(const Look& look, const QString& language, EditorModel& page) {
    // Any language but "ru" gets the English words.
    const auto wordsOf = [&](const Line& line) {
        return QString::fromUtf8(language == u"ru" ? line.russian : line.english);
    };
    // The folder takes its name from the first line, so a look needs at least one line: `front()`
    // of an empty vector is undefined.
    const auto folder = make<EditorGroupModel>(wordsOf(look.lines.front()).trimmed(), make<GroupAdditionalInfo>());
    folder->id = QString::fromLatin1(look.id);
    page.addGroup(folder, 0);
    // Both are counted in widths of the page, downwards. They carry the place of one line over to
    // the next, so the order of `look.lines` decides what stands above what.
    double bottom = 0.7, heightAbove = 0;
    for (const Line& line : look.lines) {
        const auto model = element(line, wordsOf(line));
        // The number is the count of models on the page so far, so it has to be read before this
        // one is added.
        model->id = u"%1-%2"_s.arg(folder->id).arg(page.previewModels->size());
        const QImage picture = model->baseImage->cgImage()->pixels();
        const QRectF ink = inkOf(picture);
        // `scale` turns pixels of the picture into widths of the page: ink 300 pixels wide and a
        // width of 0.6 give 0.002. With 0.2 as the height above, a gap of -0.25 moves the line up
        // by 0.05, while 0.035 moves it down by just that. The first line has no height above it,
        // so a gap below 0 leaves it at 0.7.
        const double scale = line.width / ink.width(), top = bottom + (line.gap < 0 ? heightAbove : 1) * line.gap;
        // The picture may be larger than its ink, so the frame is shifted until the ink, not the
        // picture, stands in the middle and begins at `top`.
        const CGRect frame(0.5 + line.aside - ink.center().x() * scale, top - ink.top() * scale,
                           picture.width() * scale, picture.height() * scale);
        heightAbove = ink.height() * scale;
        bottom = top + heightAbove;
        const double ratio = page.aspectRatio();
        // Up to here heights were in widths of the page; the ratio makes them parts of its height.
        // On a page of 9 to 16 it is 0.5625, and 0.7 becomes about 0.39.
        model->normFrame = CGRect(frame.minX(), frame.minY() * ratio, frame.width(), frame.height() * ratio);
        page.addModel(model);
        page.moveItem(model->id, {.groupID = folder->id});
    }
}

// The texts alone, in the middle of a cell.
Task<QImage> preview(Ref<EditorModel> page, QSize size) {
    // The part of the cell that the ink fills in its tighter direction. Ink of 600 × 300 in a cell
    // of 336 × 336 gives min(0.56, 1.12) × 0.78, about 0.437, and so becomes about 262 × 131.
    constexpr double filled = 0.78;
    const CGSize whole{1080, 1920};
    const PageExport made = co_await exportView(page, whole, PageExport::Purpose::still);
    QImage picture(int(whole.width), int(whole.height), QImage::Format_ARGB32_Premultiplied);
    draw(snapshot(*made.view->layer()), 0, picture, 1, CGRect({}, whole));
    const QRectF ink = inkOf(picture);
    const double scale = filled * std::min(size.width() / ink.width(), size.height() / ink.height());
    QImage cell(size, QImage::Format_ARGB32_Premultiplied);
    cell.fill(Qt::transparent);
    QPainter painter(&cell);
    painter.translate(size.width() / 2.0, size.height() / 2.0);
    // With the light around them.
    const double around = 100;
    // The margin is the same on all sides, so the ink stays in the middle of the part. Where the
    // part reaches beyond the picture, `copy` fills it with transparent pixels, which keeps this
    // true for ink near an edge.
    const QRect part = ink.adjusted(-around, -around, around, around).toAlignedRect();
    const QImage small = picture.copy(part).scaled((QSizeF(part.size()) * scale).toSize(), Qt::IgnoreAspectRatio,
                                                   Qt::SmoothTransformation);
    painter.drawImage(QPointF(-small.width() / 2.0, -small.height() / 2.0), small);
    co_return cell;
}

// The arguments are taken by value because the coroutine is suspended several times and must not
// depend on objects of its caller.
Task<V2Project> writeComponent(Look look, V2ProjectType type, QString language, QDir target) {
    // Deletes its folder when it goes out of scope, so it has to live until the archive has been
    // exported.
    const QTemporaryDir workplace;
    const QString id = QString::fromLatin1(look.id);
    const auto project = make<Project>(id, Date(), QUrl::fromLocalFile(workplace.path()));
    FileManager::createDirectory(project->url());
    const Ref<EditorModel> page = project->currentModel;
    write(look, language, *page);
    const QSize size = type == V2ProjectType::fontPair ? QSize(522, 294) : QSize(336, 336);
    const QImage picture = co_await preview(page, size);

    V2Project record{.id = id};
    // The addresses in the record are relative, and `place` puts the files at the same paths below
    // `target`. Folder and record can therefore move together.
    record.imageUrl = record.previewUrl = u"images/%1.webp"_s.arg(id);
    record.projectUrl = u"projects/%1.pellamproj"_s.arg(id);
    record.width = size.width();
    record.height = size.height();
    record.projectType = type;
    record.published = true;
    // Makes the folder for the file and removes what an earlier run left there, so that a second
    // run starts from a free path.
    const auto place = [&](const QString& name) {
        target.mkpath(QFileInfo(name).path());
        target.remove(name);
        return QUrl::fromLocalFile(target.filePath(name));
    };
    const auto image = make<UIImage>(make<CGImage>(picture));
    FileManager::write(ZqImageEncoder::encodeImage(image, ZqImageType::webp, 0.8), place(*record.imageUrl));
    co_await project->save();
    co_await project->exportArchive(place(*record.projectUrl));
    co_return record;
}

// Takes one look after the other. Both languages of the shipped looks get a folder and a list of
// their own, while the served ones are written in English only and have their list beside the
// folder of their files.
Task<> makeAll(QStringList arguments) {
    const QString shipped = QDir(arguments[1]).absolutePath(), backend = QDir(arguments[2]).absolutePath();
    struct Part {
        QString language, files, list;
        // Points to a member of `Looks`, so that one loop serves both `shipped` and `served`.
        std::vector<Look> Looks::* looks;
    };
    for (const Part& part : {Part{u"en"_s, shipped + u"/en"_s, shipped + u"/en/projects.json"_s, &Looks::shipped},
                             Part{u"ru"_s, shipped + u"/ru"_s, shipped + u"/ru/projects.json"_s, &Looks::shipped},
                             Part{u"en"_s, backend + u"/files"_s, backend + u"/components.json"_s, &Looks::served}}) {
        // Begins empty for each part, and the list is written once all looks of that part are
        // done, in the order of `allLooks()`.
        std::vector<V2Project> records;
        for (const Looks& looks : allLooks()) {
            for (const Look& look : looks.*part.looks)
                records.push_back(co_await writeComponent(look, looks.type, part.language, QDir(part.files)));
        }
        FileManager::write(encodeJSON(records, JSONStyle::pretty), QUrl::fromLocalFile(part.list));
    }
}

} // namespace

int main(int argc, char** argv) {
    return makerMain(argc, argv, 3, makeAll);
}
