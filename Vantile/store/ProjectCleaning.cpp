#include "Vantile/store/ProjectCleaning.h"

#include "Vantile/store/ProjectRecord.h"
#include "Vantile/store/thumbnailFileName.h"
#include "platform/foundation/FileManager.h"

#include <unordered_set>

namespace {

using Texts = std::unordered_set<std::string_view>;

// Every text of the pages that may be the name of a file. So no kind of element can be forgotten, nor one that only
// another version understands.
void collect(const Value& value, Texts& texts) {
    constexpr std::size_t longestFileName = 255;
    const std::string_view text = value.utf8();
    if (!text.empty() && text.size() <= longestFileName) texts.insert(text);
    for (const Value& entry : value.entries())
        collect(entry, texts);
    for (const auto& [key, member] : value.members())
        collect(member, texts);
}

bool isMedia(const QString& name) {
    static const QStringList extensions{"webp", "heic", "png", "jpg", "jpeg", "gif", "mov", "mp4", "m4v"};
    return extensions.contains(name.section(u'.', -1)) && name != thumbnailFileName();
}

bool isUnused(const QString& name, const Texts& used) {
    // A save that was cut off may leave its draft.
    if (name.startsWith("project.plist.")) return true;
    if (!isMedia(name)) return false;
    const QString thumbnailStart = "pageThumb-";
    const bool isThumbnail = name.startsWith(thumbnailStart);
    const QString namedBy = isThumbnail ? name.chopped(4).sliced(thumbnailStart.size()) : name;
    return !used.contains(namedBy.toStdString());
}

} // namespace

std::vector<QString> unusedFiles(const QUrl& projectFolder, const std::vector<QString>& files) {
    Texts used;
    const Value stored = readJSON(FileManager::read(projectRecordURL(projectFolder)));
    collect(stored, used);
    std::vector<QString> unused;
    std::ranges::copy_if(files, std::back_inserter(unused), [&](const QString& name) { return isUnused(name, used); });
    return unused;
}

void removeUnusedFiles(const QUrl& projectFolder, const std::vector<QString>& files, const Value& pages) {
    Texts used;
    collect(pages, used);
    for (const QString& name : unusedFiles(projectFolder, files)) {
        const QUrl file = appendingPathComponent(projectFolder, name);
        if (isUnused(name, used) && FileManager::fileExists(file)) FileManager::removeItem(file);
    }
}
