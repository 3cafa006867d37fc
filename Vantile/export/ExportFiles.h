#pragma once

#include "platform/foundation/Object.h"

class CGImage;
class QString;
class QUrl;
struct ExportResult;

// For an export to write to, with that ending. Nobody else has the name.
QUrl newExportFile(const char* ending);

// Throws what people can be told: that the disk is full, or a ShareError.
void writePNG(const Ref<CGImage>& image, const QUrl& url);

// For a task that has written a file: throws it away when the task is cancelled.
void keepUnlessCancelled(const QUrl& file);

// Calls them what a person would: "Garden.png", or "Garden-1.png" and so on. They get a folder to themselves, which
// stays for a day: whoever copies or shares them takes their paths along.
void nameFiles(ExportResult& result, const QString& name);
