#include "Vantile/catalogue/model/BackgroundPackModel.h"

#include "Vantile/catalogue/model/ItemProto.h"
#include "Vantile/catalogue/model/MembersOfPacks.h"
#include "Vantile/catalogue/model/PictureExport.h"
#include "animated-image/ZqImage.h"
#include "platform/foundation/Coder.h"

using namespace Qt::StringLiterals;

BackgroundModel::BackgroundModel(const QString& id, const QString& backgroundId)
    : ItemModel(id)
    , backgroundId(backgroundId) {}

QString BackgroundModel::itemKey() const {
    return id + u'/' + backgroundId;
}

std::optional<QUrl> BackgroundModel::fileURL() const {
    return resourceURL(backgroundId);
}

std::optional<QUrl> BackgroundModel::thumbnailURL() const {
    return resourceURL(u"thumb_"_s + backgroundId);
}

Ref<ZqImage> BackgroundModel::image(const std::optional<Gradient>& tintColor) const {
    const auto url = fileURL();
    return url ? ZqImage::fromFile(url->toLocalFile(), tintColor) : nullptr;
}

Ref<ZqImage> BackgroundModel::thumbnail(const std::optional<Gradient>& tintColor) const {
    const auto url = thumbnailURL();
    if (!url) return nullptr;
    const auto owner = pack.lock();
    const auto tint = tintColor || !owner ? tintColor : owner->tintColor();
    return ZqImage::fromFile(url->toLocalFile(), tint);
}

std::optional<QUrl> BackgroundModel::exportedFileURL() const {
    return exportPicture(fileURL(), tintColor(), u"background_export.png"_s);
}

void BackgroundPackModel::fields(Coder& c) {
    c.required("backgrounds", backgroundNames);
    ItemModel::fields(c);
    if (!c.isReading()) return;

    checkFileNames(c, "backgrounds", backgroundNames);
    backgrounds.clear();
    for (const QString& file : backgroundNames) {
        backgrounds.push_back(make<BackgroundModel>(id, file));
        backgrounds.back()->pack = this;
    }
}

std::vector<Ref<ItemModel>> BackgroundPackModel::members() const {
    return {backgrounds.begin(), backgrounds.end()};
}

Ref<ItemModel> BackgroundPackModel::member(const QString& file) const {
    const auto found = std::ranges::find(backgrounds, file, &BackgroundModel::backgroundId);
    return found == backgrounds.end() ? nullptr : Ref<ItemModel>(*found);
}

void BackgroundPackModel::refreshDownloadState() {
    refreshPack(*this, backgrounds);
}

std::vector<ItemFile> BackgroundPackModel::initialFileList() const {
    std::vector<ItemFile> files;
    for (const auto& background : backgrounds) {
        if (const auto url = background->thumbnailURL())
            files.push_back({*url, id + u"/thumb_"_s + background->backgroundId});
    }
    return files;
}

std::vector<ItemFile> BackgroundPackModel::fullFileList() const {
    std::vector<ItemFile> files;
    for (const auto& background : backgrounds) {
        if (const auto url = background->fileURL()) files.push_back({*url, id + u'/' + background->backgroundId});
    }
    return files;
}

std::vector<QUrl> BackgroundPackModel::cachedFileURLs() const {
    std::vector<QUrl> urls;
    for (const auto& background : backgrounds) {
        if (const auto url = background->thumbnailURL()) urls.push_back(*url);
    }
    return urls;
}
