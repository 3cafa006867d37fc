#include "platform/foundation/keepUnreadable.h"

#include "platform/foundation/Logging.h"
#include "platform/foundation/UserDefaults.h"

void keepUnreadable(const QString& key) {
    UserDefaults& defaults = UserDefaults::standard();
    const Value stored = defaults.object(key);
    if (stored.isNull()) return;
    defaults.set(stored, key + QStringLiteral("_unreadable"));
    print(QStringLiteral("The setting %1 cannot be read and begins anew. What it held is kept beside it.").arg(key));
}
