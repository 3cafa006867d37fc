/*
 * Keeps a tab-separated table of daily counts in memory: the constructor reads it, sums adds up a
 * stretch of days, and add raises today's count.
 */
#include "tools/backend/Numbers.h"

#include <algorithm>
#include <numeric>

using namespace Qt::StringLiterals;

Numbers::Numbers(const QByteArray& table) {
    const QList<QByteArray> rows = table.split('\n').mid(1); // below the head
    for (const QByteArray& row : rows) {
        const QStringList cells = QString::fromUtf8(row).split(u'\t');
        // The empty row after a last line break drops out here, and every line that is kept has at
        // least one day, which add relies on.
        if (cells.size() < 5) continue;
        Line line{cells[0], cells[1], cells[2], cells[3], {}};
        for (qsizetype i = 4; i < cells.size(); ++i)
            line.days.append(cells[i].toLongLong());
        lines.append(line);
    }
}

QHash<QString, qint64> Numbers::sums(const QString& what, const Days& days, const QString& platform,
                                     const QString& language) const {
    QHash<QString, qint64> sums;
    for (const Line& line : lines) {
        if (line.what != what || (!platform.isEmpty() && platform != line.platform) ||
            (!language.isEmpty() && language != line.language))
            continue;
        // Both ends stop at the days there are: of 5, 3, 2 with ago 1 and count 7, it adds 3 and
        // 2.
        const auto begin = line.days.begin() + std::min<qint64>(days.ago, line.days.size());
        const auto end = line.days.begin() + std::min<qint64>(days.ago + days.count, line.days.size());
        sums[line.of] += std::accumulate(begin, end, qint64(0));
    }
    return sums;
}

void Numbers::add(const QString& what, const QString& of, const QString& platform, const QString& language) {
    auto line = std::ranges::find_if(lines, [&](const Line& each) {
        return each.what == what && each.of == of && each.platform == platform &&
               (language.isEmpty() || each.language == language);
    });
    // A new line starts at 0 and becomes 1 below. In a line the language stands before the
    // platform, unlike in the parameters.
    if (line == lines.end())
        line = lines.insert(lines.end(), {what, of, language.isEmpty() ? u"en"_s : language, platform, {0}});
    ++line->days.first();
}
