#include "Vantile/store/explanation.h"

#include "platform/foundation/Localized.h"
#include "platform/foundation/Logging.h"
#include "platform/media/AVError.h"

#include <cerrno>

using namespace Qt::StringLiterals;

namespace {

bool isOfSystem(const Error& error) {
    return QStringList{"FileError", "ZipError", "NSPOSIXErrorDomain"}.contains(error.domain());
}

} // namespace

bool isDiskFull(const Error& error) {
    const int code = error.code();
    return code == AVError::diskFull || (isOfSystem(error) && (code == ENOSPC || code == EDQUOT || code == EFBIG));
}

QString explanation(const Error& error) {
    if (isDiskFull(error))
        return localized("Your device ran out of storage while saving. Free up space and try again.");
    // These two speak to people, in their language. All others speak to the log, with paths.
    if (QStringList{"editor", "URLError"}.contains(error.domain())) return error.localizedDescription();
    print(u"A person was told of this: "_s + error.localizedDescription());
    if (error.domain() == QLatin1String("DamagedSettings")) return localized(u"error.damaged_settings"_s);
    const int code = error.code();
    const bool isForbidden = isOfSystem(error) && (code == EACCES || code == EPERM || code == EROFS);
    return localized(isForbidden ? u"error.forbidden"_s : u"errors.error"_s);
}
