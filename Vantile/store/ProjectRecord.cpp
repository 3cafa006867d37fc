#include "Vantile/store/ProjectRecord.h"

#include "platform/foundation/DamagedJSON.h"
#include "platform/foundation/FileManager.h"

#include <QFile>

namespace {

// The record without its pages, if these begin within the given bytes.
std::optional<QByteArray> beforePages(const QByteArray& start) {
    int depth = 0;
    char previous = 0; // of those that make the structure
    qsizetype end = 0;
    for (qsizetype i = 0; i < start.size(); ++i) {
        const char character = start[i];
        if (character == '"') {
            const qsizetype begin = ++i;
            while (i < start.size() && start[i] != '"')
                i += start[i] == '\\' ? 2 : 1;
            if (i >= start.size()) return std::nullopt;
            const auto text = QByteArrayView(start).sliced(begin, i - begin);
            const bool isKey = depth == 1 && (previous == '{' || previous == ',');
            if (isKey && (text == "models" || text == "model")) return start.first(end) + '}';
            previous = '"';
        } else if (character == '{' || character == '[') {
            ++depth;
            if (depth == 1) end = i + 1;
            previous = character;
        } else if (character == '}' || character == ']') {
            --depth;
            previous = character;
        } else if (character == ',' || character == ':') {
            if (depth == 1 && character == ',') end = i;
            previous = character;
        }
    }
    return std::nullopt;
}

} // namespace

void ProjectRecord::fields(Coder& c) {
    c.required("id", id);
    c.required("name", name);
    c.required("createdDate", createdDate);
    c.required("modificationDate", modificationDate);
}

QUrl projectRecordURL(const QUrl& projectFolder) {
    return appendingPathComponent(projectFolder, "project.plist");
}

ProjectRecord readProjectRecord(const QUrl& projectFolder) {
    const QUrl url = projectRecordURL(projectFolder);
    QFile file(url.toLocalFile());
    if (file.open(QFile::ReadOnly | QFile::Unbuffered)) {
        constexpr qint64 enoughForLongNames = 4096;
        if (const auto record = beforePages(file.read(enoughForLongNames))) {
            try {
                return decodeJSON<ProjectRecord>(*record);
            } catch (const DecodingError&) {
                // Other writers have another order: what is missing may follow the pages.
            }
        }
    }
    return decodeJSON<ProjectRecord>(FileManager::read(url));
}

namespace {

std::vector<Value> pagesOf(const Value& record) {
    const Value& pages = record["models"];
    const Value& onlyPage = record["model"];
    if (pages.kind() == Value::Kind::list) return {pages.entries().begin(), pages.entries().end()};
    if (onlyPage.kind() == Value::Kind::object) return {onlyPage};
    if (pages.isNull() && onlyPage.isNull()) return {};
    throw DecodingError(DecodingError::Kind::typeMismatch, "Array", {"models"}, "The pages are not a list.");
}

} // namespace

std::vector<Value> readProjectPages(const QUrl& projectFolder, std::vector<Value::Member>* others) {
    const Value stored = readJSON(FileManager::read(projectRecordURL(projectFolder)));
    if (others) {
        const Value head = Coder::write(ProjectRecord());
        std::ranges::copy_if(stored.members(), std::back_inserter(*others), [&](const auto& member) {
            return head[member.key.utf8()].isNull() && member.key != "models" && member.key != "model";
        });
    }
    return pagesOf(stored);
}

std::vector<Value> readPagesBeforeFault(const QUrl& projectFolder) {
    try {
        return pagesOf(readDamagedJSON(FileManager::read(projectRecordURL(projectFolder))));
    } catch (const Error&) {
        return {};
    }
}

void writeProject(const QUrl& projectFolder, const ProjectRecord& record, const std::optional<Value>& pages,
                  const std::vector<Value::Member>& others) {
    const QUrl file = projectRecordURL(projectFolder);
    const Value head = Coder::write(record);
    std::vector<Value::Member> members(head.members().begin(), head.members().end());
    if (pages) {
        // They come last: whoever only wants to know about the project reads no further.
        std::ranges::copy(others, std::back_inserter(members));
        members.push_back({"models", *pages});
    } else {
        const Value stored = readJSON(FileManager::read(file));
        std::ranges::copy_if(stored.members(), std::back_inserter(members),
                             [&](const auto& member) { return head[member.key.utf8()].isNull(); });
    }
    FileManager::write(writeJSON(Value::object(members)), file);
    FileManager::synchronize(projectFolder, {});
}
