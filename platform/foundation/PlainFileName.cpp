#include "platform/foundation/PlainFileName.h"

std::optional<QString> plainFileName(const QString& text) {
    const bool isPlain =
        !text.isEmpty() && text != u"." && text != u".." && !text.contains(u'/') && !text.contains(QChar::Null);
    return isPlain ? std::optional(text) : std::nullopt;
}
