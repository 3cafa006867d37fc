#pragma once

#include <QString>
#include <QUrl>

#include <optional>

// The file of that name in a project's folder. Names come out of project files, which strangers may have made: nothing
// for one that leads anywhere else, and nothing as long as there is no folder.
std::optional<QUrl> projectFile(const std::optional<QUrl>& folder, const QString& name);

// The picture of a page.
QUrl pageThumbnailFile(const QUrl& projectFolder, const QString& pageID);
