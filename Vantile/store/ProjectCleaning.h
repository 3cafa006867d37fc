#pragma once

#include <QString>

#include <vector>

class QUrl;
class Value;

// The pictures and films among these files of a project's folder that the project's file does not name, and the drafts
// of that file.
std::vector<QString> unusedFiles(const QUrl& projectFolder, const std::vector<QString>& files);

// Removes them, apart from those that `pages` name, which may be newer than the project's file. What came after `pages`
// were taken must not be among `files`.
void removeUnusedFiles(const QUrl& projectFolder, const std::vector<QString>& files, const Value& pages);
