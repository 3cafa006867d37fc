#pragma once

#include "platform/foundation/Task.h"

#include <QUrl>

// Fetches a project file and returns where it lies in the documents folder. Only a ZIP archive is kept; anything else
// is a NetworkError. `progress` is told on the main loop which fraction has come.
Task<QUrl> downloadTemplate(QUrl url, std::function<void(double)> progress);
