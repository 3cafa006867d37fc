#pragma once

#include "platform/foundation/Object.h"

class CGImage;
class QString;
class QUrl;
struct ExportResult;

// What an earlier export has left there is gone.
QUrl newExportFile(const QString& name, const QUrl& folder);

// Throws what people can be told: that the disk is full, or a ShareError.
void writePNG(const Ref<CGImage>& image, const QUrl& url);

// For a task that has written a file: throws it away when the task is cancelled.
void keepUnlessCancelled(const QUrl& file);

// Calls them what a person would: "Garden.png", or "Garden-1.png" and so on. Those of the export before are gone.
void nameFiles(ExportResult& result, const QString& name);
