#pragma once

#include "platform/foundation/Date.h"
#include "platform/foundation/Value.h"

#include <QString>

#include <optional>
#include <vector>

class Coder;
class QUrl;

// What the file of a project says about it, apart from the pages.
struct ProjectRecord {
    QString id;
    QString name;
    Date createdDate;
    Date modificationDate;

    void fields(Coder& c);
};

// The file in a project's folder. It is JSON, in spite of its name.
QUrl projectRecordURL(const QUrl& projectFolder);

// Reads no more of the file than the part before the pages, which come last in all files that we write.
ProjectRecord readProjectRecord(const QUrl& projectFolder);

// The pages as they are stored, also those of old projects, which had just one. `others` gets the members that we don't
// know.
std::vector<Value> readProjectPages(const QUrl& projectFolder, std::vector<Value::Member>* others = nullptr);
// Of a file that is damaged or cut off. The last one may lack some of its parts.
std::vector<Value> readPagesBeforeFault(const QUrl& projectFolder);

// Without `pages`, those that the file has stay as they are, and so does all else in it.
void writeProject(const QUrl& projectFolder, const ProjectRecord& record, const std::optional<Value>& pages,
                  const std::vector<Value::Member>& others);
