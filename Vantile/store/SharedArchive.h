#pragma once

#include "platform/foundation/Task.h"

#include <QUrl>

class Project;

// Writes the project file that others get. Whoever it is handed to may read it later, so it stays for a day.
Task<QUrl> archiveToShare(Ref<Project> project);

// Takes away the project files of former days, also those that came with templates.
void removeOldArchives();
