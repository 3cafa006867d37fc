#include "tests/catalogue/Catalogue.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIFont.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

namespace {

Value names(const std::vector<QString>& texts) {
    return Coder::write(texts);
}

QByteArray propertyList(std::vector<Value::Member> members) {
    return writePropertyList(Value::object(members));
}

} // namespace

Catalogue::Catalogue(const Entries& entries) {
    UIFont::system(10); // the fonts are looked for once, and not here
    Bundle::useAsMain(folder.path());
    write(u"allItemTags.plist"_s, propertyList({}));
    describe(entries);
}

Catalogue::~Catalogue() {
    ItemsManager::replaceShared(nullptr);
    Bundle::useAsMain({});
}

void Catalogue::describe(const Entries& entries) const {
    for (const QString& file : {u"allVersionedItemsiOS.plist"_s, u"localItems.plist"_s})
        write(file, description(entries));
}

void Catalogue::write(const QString& path, const QByteArray& content) const {
    const QUrl file = QUrl::fromLocalFile(folder.path() + u"/catalogue/"_s + path);
    FileManager::createDirectory(file.adjusted(QUrl::RemoveFilename));
    FileManager::write(content, file);
}

void Catalogue::addStickerPack(const QString& id, const std::vector<QString>& stickers) const {
    write(id + u".plist"_s, stickerPack(id, stickers));
    write(id + u"_initial/"_s + id + u"Promo.webp"_s, picture(3, 1));
    write(id + u"_initial/"_s + id + u"Back.jpg"_s, picture(2, 1));
    for (const QString& sticker : stickers)
        write(id + u'/' + sticker, picture(100, 50));
}

QByteArray description(const Catalogue::Entries& entries) {
    std::vector<Value::Member> lists;
    for (const char* list : {"staticFontNames", "animatedFontNames", "textFontNames", "stickerNames",
                             "animatedStickerNames", "backgroundNames"}) {
        const auto found = entries.find(QLatin1String(list));
        lists.push_back({list, found == entries.end() ? names({}) : names(found->second)});
    }
    return propertyList(lists);
}

QByteArray stickerPack(const QString& id, const std::vector<QString>& stickers) {
    return propertyList({{"id", id},
                         {"name", u"Солнце "_s + id},
                         {"nameEn", u"Sun "_s + id},
                         {"stickers", names(stickers)},
                         {"stickerPreviews", Coder::write(std::vector<qint64>{0})}});
}

QByteArray picture(int width, int height) {
    return pngData(UIGraphicsImageRenderer({double(width), double(height)}, 1).image([&](CGContext& context) {
        context.fill({0, 0, width / 2.0, double(height)}, UIColor(1, 0, 0, 1));
    }));
}
