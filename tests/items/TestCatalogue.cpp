/*
 * Gives tests a small catalogue in the shared ItemsManager. The constructor puts a new manager in
 * place, writes the pictures into the folders of downloaded items, and then registers items
 * decoded from JSON as a real catalogue would describe them. The destructor takes the manager away
 * again, so one catalogue should live at a time.
 */
#include "tests/items/TestCatalogue.h"

#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/ItemProto.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/ResourceLocations.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"

#include <QPainter>
#include <QPainterPath>

namespace {

// Item has to be the class that goes with type. description holds just the members special to that
// class, without braces; id goes into the JSON unescaped and so must not contain quotes.
template <class Item>
void add(const QString& id, ItemType type, QByteArray description) {
    description = R"({"id":")" + id.toUtf8() + R"(","name":"","nameEn":"",)" + description + "}";
    const auto item = decodeJSON<Ref<Item>>(description);
    // The proto is not part of the JSON and is set by hand.
    item->proto = make<ItemProto>(id, 1, type, ResourceDirectoryStatus::remote);
    ItemsManager::shared()->items.get()->itemsMap[id] = item;
    // Last, when the item has its proto and stands in the map.
    item->refreshDownloadState();
}

// Makes the folder on the way, so the file can be written at once. It is called more than once for
// an item, so the folder may exist already.
QUrl place(const QString& item, const QString& file) {
    const QUrl folder = appendingPathComponent(downloadedItemsURL(), item);
    FileManager::createDirectory(folder);
    return appendingPathComponent(folder, file);
}

void write(const QImage& picture, const QUrl& file) {
    FileManager::write(pngData(make<CGImage>(picture)), file);
}

} // namespace

TestCatalogue::TestCatalogue() {
    // Before anything else, since add() puts its items into the shared manager.
    ItemsManager::replaceShared(make<ItemsManager>());
    write(heart(Qt::red), place("hearts", "heart.png"));
    // Two frames of different sizes, 60 and 80 square, each shown for 0.5.
    ZqImageEncoder beat(ZqImageType::webp);
    for (const int size : {60, 80})
        beat.addImage(make<UIImage>(make<CGImage>(heart(Qt::red, size, size))), 0.5);
    beat.encodeToFile(place("hearts", "beat.webp").toLocalFile());
    QImage lined(90, 160, QImage::Format_RGB32);
    lined.fill(Qt::white);
    // Eight lines, at 10, 30 and so on to 150. The painter is a temporary and has finished before
    // the picture is written.
    for (int y = 10; y < 160; y += 20)
        QPainter(&lined).fillRect(0, y, 90, 2, Qt::gray);
    write(lined, place("papers", "lined.png"));
    // The thumbnail is half as large and lies beside the picture, with "thumb_" before the same
    // name.
    write(lined.scaled(45, 80), place("papers", "thumb_lined.png"));

    add<StickerPackModel>("hearts", ItemType::sticker, R"("stickers":["heart.png","beat.webp"],"stickerPreviews":[])");
    add<BackgroundPackModel>("papers", ItemType::background, R"("backgrounds":["lined.png"])");
    add<TextFontModel>("Sans", ItemType::text, R"("fontFileName":"Sans.ttf","lineSpacing":0,"lineHeightMultiple":1.2)");
    add<ImageFontModel>("Bricks", ItemType::staticImage, R"("lineSpacing":10,"kerning":3)");
}

TestCatalogue::~TestCatalogue() {
    // Runs before home is destroyed, so the manager is given up while its folders are still there.
    ItemsManager::replaceShared(nullptr);
}

void TestCatalogue::clear() {
    // Takes the items out of the map and leaves their files on disk.
    ItemsManager::shared()->items.get()->itemsMap.clear();
}

QImage heart(const QColor& color, int width, int height) {
    QImage image(width, height, QImage::Format_ARGB32_Premultiplied);
    // A new QImage has undefined pixels, so it is cleared before drawing.
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    // The path is drawn on a field of 100 × 100: with a width of 120 its tip at (50, 95) lands on
    // (60, 95).
    painter.scale(width / 100.0, height / 100.0);
    QPainterPath path({50, 95});
    path.cubicTo(-40, 35, 20, -25, 50, 25);
    path.cubicTo(80, -25, 140, 35, 50, 95);
    painter.fillPath(path, color);
    return image;
}
