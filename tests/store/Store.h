#pragma once

#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "platform/foundation/Value.h"
#include "tests/support/TemporaryHome.h"
#include "tests/support/WaitFor.h"

#include <gtest/gtest.h>

#include <map>

class EditorPreviewModel;
class ItemIdentifiable;

// Every file below a folder, by its path there. Folders end in "/".
std::map<QString, QByteArray> filesIn(const QUrl& folder);

// A project manager in a home of its own.
class StoreTest : public testing::Test {
protected:
    StoreTest();
    ~StoreTest() override;

    static ProjectManager& manager() { return *ProjectManager::shared(); }
    // As if the program had ended and begun again; returns when the projects are read.
    static void restart();
    // Opens all pages of a project and saves it. Reading rounds a new page's time and links its elements.
    static void settle(const QString& id);
    static QStringList projectIDs();
    static Ref<Project> project(const QString& id) { return manager().allProjects->at(id); }
    static QUrl projectFolder(const QString& id);

    // The file of a project as it lies on the disk.
    static Value record(const QString& id);
    static void writeRecord(const QString& id, const Value& record);

    // A picture in the project's folder, in one colour.
    static void addPicture(const Project& project, const QString& name);
    static Ref<EditorPreviewModel> element(const Ref<ItemIdentifiable>& item, const QString& text = {});

    const TemporaryHome home;
    TestClock clock;
};

// The same object with some members replaced.
Value with(const Value& object, const std::vector<Value::Member>& changes);
