#pragma once

#include "platform/foundation/Task.h"

#include <QUrl>

class Project;

// What leaves the program. Whoever is handed a file may read it much later, as from the clipboard: it has a folder to
// itself, where nothing is written again, and stays for a day.
QUrl newSharedFolder();

// A name as people give them, as that of a file without its ending. Nothing when there is nothing left of it.
QString fileNameOf(const QString& title);

// Writes the project file that others get.
Task<QUrl> archiveToShare(Ref<Project> project);

// Takes away those of former days, also the project files that came with templates.
void removeOldSharedFiles();
