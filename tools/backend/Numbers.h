#pragma once

#include <QHash>
#include <QList>
#include <QString>

// How often each project was downloaded and made a favourite, and what was searched for: data/numbers.tsv. Whatever
// the statistics tell is added up from these lines.
class Numbers {
public:
    struct Line {
        QString what; // "downloads", "favorites" or "searches"
        QString of;   // the id of a project, or the words
        QString language;
        QString platform;
        QList<qint64> days; // today comes first
    };

    // So many days, the last of which was so many days ago.
    struct Days {
        qint64 count = 0;
        qint64 ago = 0;
    };

    explicit Numbers(const QByteArray& table);

    // By what the line is of. An empty text stands for all platforms or languages.
    QHash<QString, qint64> sums(const QString& what, const Days& days, const QString& platform,
                                const QString& language) const;

    // One more, just now. Without a language it counts where the same was counted before.
    void add(const QString& what, const QString& of, const QString& platform, const QString& language = {});

    QList<Line> lines;
};
