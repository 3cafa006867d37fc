#pragma once

#include "Vantile/backend/DownloadResponse.h"

#include <QUrl>

#include <vector>

// Downloads sets of files. A file that is in its place is whole: a broken download never gets there.
namespace DownloadManager {

struct Entity {
    QUrl link;
    QUrl fileURL;
};

struct RequestObject {
    QString identity;
    std::vector<Entity> downloadingList; // an empty one succeeds
};

// Main loop only. The progress is the average of all files.
Ref<DownloadResponse> download(const RequestObject& request);

// The next request of this identity starts anew, though the last one has ended well.
void forget(const QString& identity);

} // namespace DownloadManager
