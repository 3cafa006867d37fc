#include "Vantile/items/ProjectFile.h"

#include "platform/foundation/FileManager.h"
#include "platform/foundation/PlainFileName.h"

using namespace Qt::StringLiterals;

std::optional<QUrl> projectFile(const std::optional<QUrl>& folder, const QString& name) {
    const auto plain = plainFileName(name);
    if (!folder || !plain) return std::nullopt;
    return appendingPathComponent(*folder, *plain);
}

QUrl pageThumbnailFile(const QUrl& projectFolder, const QString& pageID) {
    return appendingPathComponent(projectFolder, u"pageThumb-%1.png"_s.arg(pageID));
}
