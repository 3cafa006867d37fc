#include "PellamFoundation/Uniqued.h"
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/items/ItemIdentifiable.h"
#include "Vantile/items/PhotoEdits.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectCleaning.h"
#include "Vantile/store/ProjectPage.h"
#include "Vantile/store/ProjectRecord.h"
#include "platform/foundation/DecodingError.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/JSON.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UUID.h"
#include "platform/foundation/ZipArchive.h"

#include <QFileInfo>

// What a project uses of the catalogue, and how it travels with it.

namespace {

Ref<ItemModel> listedItem(const Ref<ItemModel>& item) {
    if (const auto sticker = as<StickerModel>(item)) return sticker->pack.lock();
    if (const auto background = as<BackgroundModel>(item)) return background->pack.lock();
    return item;
}

bool isMissing(const Ref<ItemModel>& item) {
    return item->isDownloadable && !item->isDownloaded;
}

// An own font cannot be fetched again. Its texts look for one that was added since, or lack theirs.
void noticeDeletion(ItemIdentifiable& item) {
    const auto font = as<TextFontModel>(item.itemModel());
    if (item.loadError || !font || !font->isCustom || !isMissing(font)) return;
    try {
        item.resolveModel();
    } catch (const Error& error) {
        item.loadError = error;
    }
}

// The folder also has what undo could bring back. Of a project that cannot be read nothing is left out.
std::vector<QString> filesOfPages(const QUrl& projectFolder) {
    auto files = FileManager::namesInDirectory(projectFolder);
    try {
        const auto unused = unusedFiles(projectFolder, files);
        std::erase_if(files, [&](const QString& name) { return std::ranges::find(unused, name) != unused.end(); });
    } catch (const Error& error) {
        print("All files of a project travel along: " + error.localizedDescription());
    }
    return files;
}

// For others the pictures of edited photos stand in the file of the project itself. Takes that file and those pictures
// out of the list then; nothing if there are none.
std::optional<QUrl> recordForOthers(const QUrl& projectFolder, std::vector<QString>& files) {
    const QUrl record = projectRecordURL(projectFolder);
    std::vector<QString> replaced;
    try {
        const Value whole = withPhotoEditFiles(readJSON(FileManager::read(record)), projectFolder, replaced);
        if (replaced.empty()) return std::nullopt;
        const QUrl copy = appendingPathComponent(FileManager::temporaryDirectory(), uuidString());
        FileManager::write(writeJSON(whole), copy);
        replaced.push_back(record.fileName());
        std::erase_if(files, [&](const QString& name) { return std::ranges::find(replaced, name) != replaced.end(); });
        return copy;
    } catch (const DecodingError&) {
        return std::nullopt;
    }
}

void writeArchive(const QUrl& projectFolder, const std::vector<QUrl>& fontFolders, const QUrl& target) {
    ZipArchive archive(target);
    const auto isFont = [&](const QString& name) {
        return std::ranges::any_of(fontFolders, [&](const QUrl& font) { return font.fileName() == name; });
    };
    auto files = filesOfPages(projectFolder);
    if (const auto record = recordForOthers(projectFolder, files))
        archive.add(projectRecordURL(projectFolder).fileName(), *record);
    for (const QString& name : files) {
        if (!isFont(name)) archive.add(name, appendingPathComponent(projectFolder, name));
    }
    for (const QUrl& font : fontFolders) {
        for (const QString& name : FileManager::namesInDirectory(font))
            archive.add(font.fileName() + '/' + name, appendingPathComponent(font, name));
    }
    archive.finish();
}

} // namespace

std::vector<Ref<ItemIdentifiable>> Project::items() {
    readPages();
    std::vector<Ref<ItemIdentifiable>> items;
    for (const auto& page : *pages)
        std::ranges::copy(page->resourceItems(), std::back_inserter(items));
    for (const auto& item : items)
        noticeDeletion(*item);
    return items;
}

std::vector<Ref<ItemModel>> Project::allItems() {
    std::vector<Ref<ItemModel>> used;
    for (const auto& item : items()) {
        if (item->loadError) continue;
        if (const auto listed = listedItem(item->itemModel())) used.push_back(listed);
    }
    return uniqued(used, [](const Ref<ItemModel>& item) { return item->itemKey(); });
}

std::vector<Ref<ItemModel>> Project::missingItems() {
    // Usually nothing is, and then the pages need not be gone through.
    const Ref<Items> catalogue = ItemsManager::shared()->items;
    if (std::ranges::none_of(catalogue->itemsMap, [](const auto& entry) { return isMissing(entry.second); })) return {};
    auto items = allItems();
    std::erase_if(items, [](const Ref<ItemModel>& item) { return !isMissing(item); });
    return items;
}

std::vector<Ref<ItemIdentifiable>> Project::unloadedItems() {
    auto unloaded = items();
    std::erase_if(unloaded, [](const auto& item) { return !item->loadError; });
    return unloaded;
}

Task<> Project::exportArchive(QUrl target) {
    const Ref<Project> self(this);
    std::vector<QUrl> fontFolders;
    for (const auto& item : allItems()) {
        const auto font = as<TextFontModel>(item);
        const auto description = font && font->isCustom ? font->plistFileURL() : std::nullopt;
        if (description) fontFolders.push_back(description->adjusted(QUrl::RemoveFilename | QUrl::StripTrailingSlash));
    }
    co_await inBackground([=, folder = url()] { writeArchive(folder, fontFolders, target); });
}
