#pragma once

#include "platform/foundation/Task.h"

#include <QByteArray>
#include <QString>

#include <vector>

class Coder;
class Project;
class QUrl;

// Which project came from which file, by their contents. So a file that is opened again shows its project, and makes
// no copy as long as the project is what it was. Its functions read whole files: they belong on the pool.
struct ImportedFile {
    QString project;        // its id
    QByteArray file, pages; // digests

    void fields(Coder& c);

    static void remember(const QUrl& file, const QUrl& projectFolder);
    // Newest last.
    static std::vector<ImportedFile> sameAs(const QUrl& file);
    bool isUnchanged(const QUrl& projectFolder) const;
};

// The project that the same file has given before, unless it was changed since.
Task<Ref<Project>> unchangedImport(QUrl file);
