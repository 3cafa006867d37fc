#include "Vantile/imports/unreadableFile.h"

#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

Error unreadableFile(bool isVideo, const QString& name) {
    if (!name.isEmpty()) {
        const QString text = localized(isVideo ? QStringLiteral("editor.unreadable_named_video")
                                               : QStringLiteral("editor.unreadable_named_picture"));
        return {QStringLiteral("editor"), 1, format(text, {name})};
    }
    return {
        QStringLiteral("editor"), 1,
        localized(isVideo ? QStringLiteral("editor.unreadable_video") : QStringLiteral("editor.unreadable_picture"))};
}
