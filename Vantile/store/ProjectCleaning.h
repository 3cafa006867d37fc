#pragma once

#include <QString>

#include <vector>

class QUrl;
class Value;

// Removes the pictures among these files of a project's folder that are named neither by its file nor by `pages`, which
// may be newer. Pictures that came after `pages` were taken must not be among them.
void removeUnusedFiles(const QUrl& projectFolder, const std::vector<QString>& files, const Value& pages);
