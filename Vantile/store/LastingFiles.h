#pragma once

#include <QDateTime>

#include <map>
#include <utility>

class QUrl;

// The files of a project's folder that would outlast a power cut. The project must not name others: what was copied or
// moved there may have nothing but a name on the disk for half a minute.
class LastingFiles {
public:
    // Returns when all files are among them. Those that were the last time cost nothing.
    void update(const QUrl& projectFolder);

private:
    using Version = std::pair<qint64, QDateTime>; // size and last change
    std::map<QString, Version> known;
    bool isListed = false; // the folder itself
};
