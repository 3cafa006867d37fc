/*
 * Builds the error for a photo or film that cannot be shown, from one of four localized texts.
 */
#include "Vantile/imports/unreadableFile.h"

#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

Error unreadableFile(bool isVideo, const QString& name) {
    if (!name.isEmpty()) {
        const QString text =
            localized(isVideo ? u"editor.unreadable_named_video"_s : u"editor.unreadable_named_picture"_s);
        // The name goes in after the translation, so each language can place it where it belongs.
        return {u"editor"_s, 1, format(text, {name})};
    }
    return {u"editor"_s, 1, localized(isVideo ? u"editor.unreadable_video"_s : u"editor.unreadable_picture"_s)};
}
