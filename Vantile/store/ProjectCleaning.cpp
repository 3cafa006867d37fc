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

} // namespace

void removeUnusedPictures(const QUrl& projectFolder, const Value& pages) {
    const Value stored = readJSON(FileManager::read(projectRecordURL(projectFolder)));
    Texts used;
    collect(stored, used);
    collect(pages, used);

    const QString thumbnailStart = "pageThumb-";
    for (const QString& name : FileManager::namesInDirectory(projectFolder)) {
        if (!isPicture(name)) continue;
        const bool isThumbnail = name.startsWith(thumbnailStart);
        const QString namedBy = isThumbnail ? name.chopped(4).sliced(thumbnailStart.size()) : name;
        if (!used.contains(namedBy.toStdString())) FileManager::removeItem(appendingPathComponent(projectFolder, name));
    }
}
