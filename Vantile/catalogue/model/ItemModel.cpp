#include "Vantile/catalogue/model/ItemModel.h"

#include "PellamFoundation/HexColors.h"
#include "Vantile/catalogue/model/ItemProto.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/ItemsTags.h"
#include "Vantile/catalogue/model/RenderedItemImageCache.h"
#include "Vantile/catalogue/model/ResourceLocations.h"
#include "animated-image/ZqImage.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/foundation/Text.h"
#include "platform/foundation/UserDefaults.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

QString tintKey(const QString& id) {
    return id + u"_tintColor"_s;
}

// "#RRGGBB" or "#RRGGBBAA"
std::optional<UIColor> colorFromText(const QString& text) {
    static const QRegularExpression form(u"^#([0-9a-fA-F]{6}|[0-9a-fA-F]{8})$"_s);
    const auto digits = form.match(text).captured(1);
    if (digits.isEmpty()) return std::nullopt;
    const auto number = std::uint32_t(digits.toULong(nullptr, 16));
    return digits.size() == 6 ? rgb(number) : rgba(number);
}

std::vector<QString> missing(const std::vector<ItemFile>& files) {
    std::vector<QString> paths;
    for (const auto& [url, remotePath] : files) {
        if (!FileManager::fileExists(url)) paths.push_back(remotePath);
    }
    return paths;
}

bool isComplete(const std::vector<ItemFile>& files) {
    return std::ranges::all_of(files, [](const ItemFile& file) { return FileManager::fileExists(file.url); });
}

} // namespace

ItemModel::ItemModel(const QString& id)
    : id(id) {}

void ItemModel::fields(Coder& c) {
    c.required("id", id);
    if (c.isReading() && !plainFileName(id)) throw c.corrupted(u"The id of an item has to be a file name."_s, "id");
    c.lenient("description", fontDescription);
    c.required("name", name);
    c.required("nameEn", nameEn);
    c.lenient("abcColorText", abcColorText);
    c.lenient("abcColorEdit", abcColorEdit);
    c.lenient("onlyRussian", onlyRussian);
    c.lenientNullable("authorName", authorName);
    c.lenientNullable("authorURL", authorURL);
    c.lenient("blendMode", blendmodeAvailable, defaultBlendModeAvailable());
    if (c.isWriting()) return;

    QString tint;
    c.lenient("tintColor", tint);
    const auto color = colorFromText(tint);
    if (color && UserDefaults::standard().object(tintKey(id)).isNull()) saveTintColor(Gradient(*color));
    isDownloadable = true;
}

QString ItemModel::localizedName() const {
    return isRussianLanguage() ? name : nameEn;
}

QString ItemModel::versionDescription() const {
    return u"%1 %2 %3"_s.arg(id).arg(proto ? proto->version : 0).arg(proto ? rawValue(proto->status) : u"nil"_s);
}

Ref<ZqImage> ItemModel::previewImage() const {
    const auto url = promoImageURL();
    return url ? ZqImage::fromFile(url->toLocalFile()) : nullptr;
}

Ref<ZqImage> ItemModel::tintedPromoImage() const {
    const auto url = promoImageURL();
    return url ? ZqImage::fromFile(url->toLocalFile(), tintColor()) : nullptr;
}

Ref<ZqImage> ItemModel::image(const std::optional<Gradient>&) const {
    return previewImage();
}

Ref<ZqImage> ItemModel::thumbnail(const std::optional<Gradient>&) const {
    return previewImage();
}

std::optional<Gradient> ItemModel::tintColor() const {
    const auto stored = UserDefaults::standard().object(tintKey(id)).bytes();
    if (!stored) return std::nullopt;
    try {
        return decodeJSON<Gradient>(*stored);
    } catch (const Error& error) {
        print(u"The colour of %1 cannot be read: %2"_s.arg(id, error.localizedDescription()));
        return std::nullopt;
    }
}

void ItemModel::saveTintColor(const std::optional<Gradient>& tintColor) {
    renderedItemImageCache().removeObject(id);
    // The members of a pack are shown in its colour.
    renderedItemImageCache().removeObjectsWithPrefix(id + u'/');
    Value stored;
    try {
        if (tintColor) stored = encodeJSON(*tintColor);
    } catch (const Error& error) {
        print(u"The colour of %1 is not kept: %2"_s.arg(id, error.localizedDescription()));
    }
    UserDefaults::standard().set(stored, tintKey(id));
}

int ItemModel::likeStatus() const {
    const qint64 stored = UserDefaults::standard().integer(id + u"_likeStatus"_s);
    return stored == 1 || stored == 2 ? int(stored) : 0;
}

void ItemModel::refreshDownloadState() {
    isInitialyDownloaded = !isDownloadable || isComplete(initialFileList());
    isDownloaded = !isDownloadable || (isInitialyDownloaded && isComplete(fullFileList()));
    if (const auto handler = downloadingStateUpdateHandler) handler();
}

std::optional<QUrl> ItemModel::resourcesDirectoryURL() const {
    return proto ? std::optional(proto->resourcesDirectoryURL()) : std::nullopt;
}

std::optional<QUrl> ItemModel::initialFileURL(const QString& file) const {
    return proto ? std::optional(appendingPathComponent(proto->directoryURL(), file)) : std::nullopt;
}

std::optional<QUrl> ItemModel::resourceURL(const QString& file) const {
    return proto ? std::optional(appendingPathComponent(proto->resourcesDirectoryURL(), file)) : std::nullopt;
}

std::optional<QUrl> ItemModel::plistFileURL() const {
    return initialFileURL(id + u".plist"_s);
}

std::optional<QUrl> ItemModel::promoImageURL() const {
    return initialFileURL(id + promoSuffix() + u"Promo.webp"_s);
}

std::optional<QUrl> ItemModel::backImageURL() const {
    return initialFileURL(id + u"Back.jpg"_s);
}

std::vector<ItemFile> ItemModel::initialFileList() const {
    if (!proto) return {};
    return {{*promoImageURL(), id + u'/' + promoImageName()}, {*backImageURL(), id + u'/' + id + u"Back.jpg"_s}};
}

std::vector<ItemFile> ItemModel::fullFileList() const {
    return {};
}

std::vector<QString> ItemModel::missingInitialFiles() const {
    return missing(initialFileList());
}

std::vector<QString> ItemModel::missingFullFiles() const {
    return missing(fullFileList());
}

std::vector<QUrl> ItemModel::fullFileURLs() const {
    std::vector<QUrl> urls = cachedFileURLs();
    for (const ItemFile& file : fullFileList())
        urls.push_back(file.url);
    return urls;
}

std::vector<QUrl> ItemModel::allFileURLs() const {
    std::vector<QUrl> urls = fullFileURLs();
    for (const ItemFile& file : initialFileList())
        urls.push_back(file.url);
    if (const auto url = plistFileURL()) urls.push_back(*url);
    return urls;
}

void ItemModel::removeFiles(bool includingInitial) {
    if (proto && proto->status == ResourceDirectoryStatus::builtIn) return;
    for (const QUrl& url : includingInitial ? allFileURLs() : fullFileURLs()) {
        try {
            if (FileManager::fileExists(url)) FileManager::removeItem(url);
        } catch (const Error&) {
            // What cannot be removed is found again by the state below.
        }
    }
    refreshDownloadState();
}

std::vector<Ref<ItemModel>> ItemModel::filter(const std::vector<Ref<ItemModel>>& items,
                                              const std::optional<QString>& text, bool exact) {
    const QString wanted = text.value_or(QString()).trimmed().toLower();
    if (wanted.isEmpty()) return items;
    const auto& catalogue = ItemsManager::shared()->items.get();
    const auto isNamedSo = [&](const QString& name) {
        return exact ? name.toLower() == wanted : containsLiterally(name.toLower(), wanted);
    };
    std::vector<Ref<ItemModel>> found;
    std::ranges::copy_if(items, std::back_inserter(found), [&](const Ref<ItemModel>& item) {
        if (isNamedSo(item->name) || isNamedSo(item->nameEn)) return true;
        const auto tags = catalogue->tags->allItems.find(item->id);
        return tags != catalogue->tags->allItems.end() && tags->second->matches(wanted, exact);
    });
    return found;
}
