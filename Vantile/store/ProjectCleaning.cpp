#include "Vantile/store/ProjectCleaning.h"

#include "Vantile/store/ProjectRecord.h"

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

bool isPicture(const QString& name) {
    const QString extension = name.section(u'.', -1);
    return QStringList{"webp", "heic", "png", "jpg", "jpeg"}.contains(extension) &&
           name != QStringView(u"thumbnail.png");
}

bool isUnused(const QString& name, const Texts& used) {
    // A save that was cut off may leave its draft.
    if (name.startsWith("project.plist.")) return true;
    if (!isPicture(name)) return false;
    const QString thumbnailStart = "pageThumb-";
    const bool isThumbnail = name.startsWith(thumbnailStart);
    const QString namedBy = isThumbnail ? name.chopped(4).sliced(thumbnailStart.size()) : name;
    return !used.contains(namedBy.toStdString());
}

} // namespace

void removeUnusedFiles(const QUrl& projectFolder, const std::vector<QString>& files, const Value& pages) {
    const Value stored = readJSON(FileManager::read(projectRecordURL(projectFolder)));
    Texts used;
    collect(stored, used);
    collect(pages, used);
    for (const QString& name : files) {
        const QUrl file = appendingPathComponent(projectFolder, name);
        if (isUnused(name, used) && FileManager::fileExists(file)) FileManager::removeItem(file);
    }
}
