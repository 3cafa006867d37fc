/*
 * Builds the section for work on several records: a line with their number, then the actions, all
 * disabled while the number is zero.
 */
#include "Vantile/console/AdminSelection.h"

using namespace Qt::StringLiterals;

View AdminBatchSection(const char* title, const char* countText, std::size_t count, const Views& actions) {
    const QString text = format(localized(QString::fromLatin1(countText)), {QString::number(count)});
    Views rows{Text(text).foreground(UIColor::named(u"secondaryLabel"_s))};
    for (const View& action : actions)
        rows.push_back(action.disabled(count == 0));
    return Section(title, std::move(rows));
}
