#include "platform/foundation/keepUnreadable.h"

#include "platform/foundation/Logging.h"
#include "platform/foundation/UserDefaults.h"

using namespace Qt::StringLiterals;

void keepUnreadable(const QString& key) {
    UserDefaults& defaults = UserDefaults::standard();
    const Value stored = defaults.object(key);
    if (stored.isNull()) return;
    defaults.set(stored, key + u"_unreadable"_s);
    print(u"The setting %1 cannot be read and begins anew. What it held is kept beside it."_s.arg(key));
}
