#include "Vantile/imports/unreadableFile.h"

#include "platform/foundation/Localized.h"

Error unreadableFile(bool isVideo) {
    return {
        QStringLiteral("editor"), 1,
        localized(isVideo ? QStringLiteral("editor.unreadable_video") : QStringLiteral("editor.unreadable_picture"))};
}
