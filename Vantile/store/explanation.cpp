#include "Vantile/store/explanation.h"

#include "platform/foundation/Localized.h"
#include "platform/media/AVError.h"

#include <cerrno>

bool isDiskFull(const Error& error) {
    const bool isOfSystem = QStringList{"FileError", "ZipError", "NSPOSIXErrorDomain"}.contains(error.domain());
    const int code = error.code();
    return code == AVError::diskFull || (isOfSystem && (code == ENOSPC || code == EDQUOT || code == EFBIG));
}

QString explanation(const Error& error) {
    return isDiskFull(error)
               ? localized(QStringLiteral("Your device ran out of storage while saving. Free up space and try again."))
               : error.localizedDescription();
}
