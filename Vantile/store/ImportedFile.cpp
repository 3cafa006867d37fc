#include "Vantile/store/ImportedFile.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "Vantile/store/ProjectRecord.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/JSON.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UserDefaults.h"

#include <QCryptographicHash>
#include <QFile>
#include <QFileInfo>

namespace {

constexpr auto key = "importedFiles";

QByteArray digestOfFile(const QUrl& url) {
    QFile file(url.toLocalFile());
    QCryptographicHash hash(QCryptographicHash::Sha256);
    if (!QFileInfo(file).isFile() || !file.open(QFile::ReadOnly) || !hash.addData(&file)) return {};
    return hash.result().toHex();
}

QByteArray digestOfPages(const QUrl& projectFolder) {
    QCryptographicHash hash(QCryptographicHash::Sha256);
    for (const Value& page : readProjectPages(projectFolder)) {
        // Where the page lies on the screen changes with the screen.
        for (const auto& [name, value] : page.members())
            if (name.utf8() != "editorFrame") hash.addData(writeJSON(value));
    }
    return hash.result().toHex();
}

std::vector<ImportedFile> all() {
    return UserDefaults::standard().codable<std::vector<ImportedFile>>(key).value_or(std::vector<ImportedFile>());
}

} // namespace

void ImportedFile::fields(Coder& c) {
    c.required("project", project);
    c.required("file", file);
    c.required("pages", pages);
}

void ImportedFile::remember(const QUrl& file, const QUrl& projectFolder) {
    auto known = all();
    std::erase_if(known, [&](const ImportedFile& other) {
        return other.project == projectFolder.fileName() ||
               !FileManager::fileExists(appendingPathComponent(ProjectManager::projectsDirectory(), other.project));
    });
    known.push_back({projectFolder.fileName(), digestOfFile(file), digestOfPages(projectFolder)});
    UserDefaults::standard().setCodable(known, key);
}

std::vector<ImportedFile> ImportedFile::sameAs(const QUrl& file) {
    auto known = all();
    const QByteArray digest = known.empty() ? QByteArray() : digestOfFile(file);
    std::erase_if(known, [&](const ImportedFile& other) { return digest.isEmpty() || other.file != digest; });
    return known;
}

bool ImportedFile::isUnchanged(const QUrl& projectFolder) const {
    return digestOfPages(projectFolder) == pages;
}

Task<Ref<Project>> unchangedImport(QUrl file) {
    const Ref<ProjectManager> manager = ProjectManager::shared();
    // The file may have started the program.
    while (!manager->isLoaded)
        co_await Task<>::sleep(0.02);
    for (const ImportedFile& import : co_await onPool([=] { return ImportedFile::sameAs(file); })) {
        const auto found = manager->allProjects->find(import.project);
        if (found == manager->allProjects->end()) continue;
        const Ref<Project> project = found->second;
        try {
            // The last change may not be on the disk yet.
            if (!project->madeModels().empty()) co_await project->save();
            if (co_await onPool([=, folder = project->url()] { return import.isUnchanged(folder); })) co_return project;
        } catch (const Error& error) {
            print("A project that came from a file cannot be compared with it: " + error.localizedDescription());
        }
    }
    co_return nullptr;
}
