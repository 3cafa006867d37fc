/*
 * Checks that saving, copying, importing and deleting a project can be broken off at each change
 * of the disk. It goes in two steps. A second run of this same program, started with a filter,
 * does the work in forked children, one copy of the start folder for each change. The test itself
 * then opens the folders left behind, which it finds again by their names, and compares what is in
 * them. Descriptions as text, such as "09052026: a.png b.png", stand for the whole content.
 */
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ImageItem.h"
#include "platform/foundation/FileManager.h"
#include "tests/store/DyingProcess.h"
#include "tests/store/Store.h"

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>

// The program may be killed at any moment, or the power cut: whatever it was doing to a project, afterwards there is
// the old one or the new one, and every project can be opened.

namespace {

const QString one = "09052026";

class Killed : public StoreTest {
protected:
    // What a person would see: the pictures of each project's pages.
    static QStringList contents() {
        QStringList all;
        for (const auto& [id, project] : manager().allProjects.get()) {
            QStringList pictures{id + ':'};
            for (const auto& page : project->models()) {
                for (const auto& element : page->previewModels.get()) {
                    const auto photo = as<ImageItem>(element->item.get());
                    // A picture whose file is missing or broken shows up as "lost", which no
                    // expected result contains.
                    pictures.push_back(photo->image() ? photo->imageName : "lost");
                }
            }
            // A load error replaces the whole entry, even if some of the pages could be read.
            all.push_back(project->loadError() ? id + ": unreadable" : pictures.join(' '));
        }
        return all;
    }
};

// What is done to a project with one picture, "a.png".
struct Work : StoreTest {
    // The fixture is created by hand in `run`, not by the test framework. This empty body makes
    // the class complete, since it is pure in the base.
    void TestBody() override {}

    static void save(const Ref<Project>& project) {
        // What stands before `beginToDie` is preparation and isn't counted, so the first death
        // falls into the saving itself.
        project->currentModel->addModel(element(make<ImageItem>("b.png")));
        beginToDie();
        waitFor(project->save());
    }
    // A picture comes from elsewhere.
    static void add(const Ref<Project>& project) {
        // "b.png" already lies in the project's folder and serves as the source. The copying is
        // counted here, as it is part of the work.
        const QUrl given = appendingPathComponent(project->url(), "b.png");
        beginToDie();
        FileManager::copyItem(given, appendingPathComponent(project->url(), "c.png"));
        project->currentModel->addModel(element(make<ImageItem>("c.png")));
        waitFor(project->save());
    }
    static void duplicate(const Ref<Project>& project) {
        beginToDie();
        waitFor(manager().duplicateProject(project));
    }
    // The given project plays no part: the archive was put into the documents before the home was
    // copied.
    static void import(const Ref<Project>&) {
        beginToDie();
        waitFor(manager().importProject(appendingPathComponent(FileManager::documentDirectory(), "a.pellamproj")));
    }
    static void remove(const Ref<Project>& project) {
        beginToDie();
        manager().deleteProject(project->url());
    }

    static void run(void (*work)(const Ref<Project>&), const QString& home) {
        // The fixture has to be there first, and only then does the root move to the copied home;
        // the restart makes the manager read that one.
        const Work surroundings;
        FileManager::useRoot(home);
        restart();
        project(one)->loadModels();
        work(project(one));
    }
};

// The results are what `contents` gives once the work is finished. The import gets "-1" because
// the id in the archive is taken; after deleting, nothing is left.
const struct {
    const char* name;
    void (*work)(const Ref<Project>&);
    QStringList result;
} cases[] = {
    {"save", Work::save, {one + ": a.png b.png"}},
    {"add", Work::add, {one + ": a.png c.png"}},
    {"duplicate", Work::duplicate, {one + ": a.png", one + "Copy: a.png"}},
    {"import", Work::import, {one + ": a.png", one + "-1: a.png"}},
    {"remove", Work::remove, {}},
};

constexpr auto homesVariable = "DYING_HOMES";

// Both runs of the program build the names here, for example "save killed 1", so they agree
// without exchanging a list.
QString homeName(const char* work, Death death, int change) {
    return QString("%1 %2 %3").arg(work, death == Death::killed ? "killed" : "without power").arg(change);
}

} // namespace

// In a process of its own, which has no threads: does each work again and again, every time in a new copy of the home
// "start", until it gets through.
TEST(Dying, DISABLED_atEveryChange) {
    const QDir homes(qEnvironmentVariable(homesVariable));
    for (const auto& [name, work, result] : cases) {
        for (const Death death : {Death::killed, Death::powerCut}) {
            bool isAlive = false;
            // The number of changes isn't known beforehand. Death moves one change on each time,
            // until the work ends before its turn comes; that last home holds the finished result.
            for (int change = 1; !isAlive; ++change) {
                const QString home = homes.filePath(homeName(name, death, change));
                FileManager::copyItem(QUrl::fromLocalFile(homes.filePath("start")), QUrl::fromLocalFile(home));
                isAlive = !diesAtChange(change, death, [&] { Work::run(work, home); });
            }
        }
    }
}

TEST_F(Killed, leavesTheOldProjectOrTheNewOne) {
    const QTemporaryDir homes;
    const QString formerRoot = QFileInfo(FileManager::documentDirectory().toLocalFile()).path();
    FileManager::useRoot(homes.filePath("start"));
    const auto project = manager().createProject();
    // Both pictures are in the folder, but the page shows just the first; `Work::save` adds the
    // second.
    for (const char* name : {"a.png", "b.png"})
        addPicture(*project, name);
    project->currentModel->addModel(element(make<ImageItem>("a.png")));
    waitFor(project->save());
    waitFor(project->exportArchive(appendingPathComponent(FileManager::documentDirectory(), "a.pellamproj")));

    qputenv(homesVariable, homes.path().toUtf8());
    // Forking needs a process without threads, and this one may have some by now. The path leads
    // to the running program itself.
    ASSERT_EQ(QProcess::execute("/proc/self/exe", {"--gtest_also_run_disabled_tests", "--gtest_filter=Dying.*"}), 0);

    for (const auto& [name, work, result] : cases) {
        for (const Death death : {Death::killed, Death::powerCut}) {
            int change = 1;
            QStringList found;
            // Goes on until a home is missing. With homes 1 to 5, `change` ends at 6 and `found`
            // holds what is in home 5, where the work got through.
            for (QString home; QDir(home = homes.filePath(homeName(name, death, change))).exists(); ++change) {
                FileManager::useRoot(home);
                restart();
                found = contents();
                EXPECT_TRUE(found == result || found == QStringList{one + ": a.png"})
                    << homeName(name, death, change).toStdString() << " left " << found.join("; ").toStdString();
            }
            // More than 3 means at least three homes, so at least two deaths on the way.
            EXPECT_GT(change, 3) << name;
            EXPECT_EQ(found, result) << name;
        }
    }
    FileManager::useRoot(formerRoot);
}
