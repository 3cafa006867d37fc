/*
 * Looks up texts in the program's table and then in the toolkit's table `kit`.
 */
#include "platform/foundation/Localized.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/StringTable.h"

using namespace Qt::StringLiterals;

QString localized(const QString& key) {
    const QString text = Bundle::main().localizedString(key);
    // A lookup that returns the key itself counts as a miss.
    return text == key ? localizedModule(key) : text;
}

QString localizedCount(const QString& key, std::int64_t count) {
    // Without an entry the key serves as the format.
    return format(StringTable::of(Bundle::main(), {}).text(key, count).value_or(key), {count});
}

QString localizedModule(const QString& key) {
    return Bundle::main().localizedString(key, u"kit"_s).replace(QLatin1String("%%"), QLatin1String("%"));
}
