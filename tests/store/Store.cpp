/*
 * Lets tests start, drop and start again the shared project store inside one process, and look at
 * its files without going through it. A restart replaces both shared managers and waits until the
 * projects are read, so later checks see what was saved. The other helpers read or write project
 * records, pictures and elements for such checks.
 */
#include "tests/store/Store.h"

#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/ItemIdentifiable.h"
#include "Vantile/store/ProjectFolder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/JSON.h"

#include <QImage>

std::map<QString, QByteArray> filesIn(const QUrl& folder) {
    std::map<QString, QByteArray> files;
    for (const QString& name : FileManager::namesInDirectory(folder)) {
        const QUrl url = appendingPathComponent(folder, name);
        if (!QFileInfo(url.toLocalFile()).isDir()) {
            files[name] = FileManager::read(url);
            continue;
        }
        // Naming the key is enough to insert it with empty content, so even an empty folder shows
        // when two results are compared.
        files[name + '/'];
        for (const auto& [inner, content] : filesIn(url))
            files[name + '/' + inner] = content;
    }
    return files;
}

StoreTest::StoreTest() {
    restart();
}

// This body runs before the members are destroyed, so the managers go while the temporary home
// still exists.
StoreTest::~StoreTest() {
    ProjectManager::replaceShared(nullptr);
    ItemsManager::replaceShared(nullptr);
}

void StoreTest::restart() {
    ProjectManager::replaceShared(nullptr);
    ItemsManager::replaceShared(nullptr);
    // Reading the projects ends with a new list, even if there are none.
    int lists = 0;
    const Token token = manager().allProjects.sink([&] { ++lists; });
    // The first call brings the list held at subscription; only the second one tells that reading
    // is over.
    if (!runUntil([&] { return lists > 1; })) throw std::runtime_error("The projects are never read");
}

void StoreTest::settle(const QString& id) {
    restart();
    // The result is dropped: the call is made for its effect on the pages, which the save then
    // writes.
    project(id)->models();
    waitFor(project(id)->save());
}

QStringList StoreTest::projectIDs() {
    QStringList ids;
    for (const auto& [id, project] : manager().allProjects.get())
        ids.push_back(id);
    return ids;
}

QUrl StoreTest::projectFolder(const QString& id) {
    return appendingPathComponent(ProjectManager::projectsDirectory(), id);
}

Value StoreTest::record(const QString& id) {
    return readJSON(FileManager::read(appendingPathComponent(projectFolder(id), "project.plist")));
}

void StoreTest::writeRecord(const QString& id, const Value& record) {
    FileManager::createDirectory(projectFolder(id));
    FileManager::write(writeJSON(record), appendingPathComponent(projectFolder(id), "project.plist"));
}

void StoreTest::addPicture(const Project& project, const QString& name) {
    QImage picture(40, 30, QImage::Format_ARGB32_Premultiplied);
    // The hue depends on the name alone: a hash of 725 gives 725 % 360 = 5.
    picture.fill(QColor::fromHsv(int(qHash(name) % 360), 200, 200));
    if (!picture.save(appendingPathComponent(project.url(), name).toLocalFile(), "PNG"))
        throw std::runtime_error("No picture");
}

Ref<EditorPreviewModel> StoreTest::element(const Ref<ItemIdentifiable>& item, const QString& text) {
    const auto settings = make<ItemAdditionalInfo>();
    settings->currentText = text;
    return make<EditorPreviewModel>(item, settings, CATransform3D(), CGRect(0.2, 0.2, 0.5, 0.25));
}

Value with(const Value& object, const std::vector<Value::Member>& changes) {
    std::vector<Value::Member> members(object.members().begin(), object.members().end());
    for (const auto& change : changes) {
        // A changed member moves to the end: a=3 on {a:1, b:2} gives {b:2, a:3}. A key that was
        // absent is simply added.
        std::erase_if(members, [&](const auto& member) { return member.key == change.key; });
        members.push_back(change);
    }
    return Value::object(members);
}
