#pragma once

class QUrl;
class Value;

// Removes the pictures in a project's folder that are named neither by its file nor by `pages`, which may be newer.
void removeUnusedFiles(const QUrl& projectFolder, const Value& pages);
