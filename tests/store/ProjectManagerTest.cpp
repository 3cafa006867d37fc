/*
 * Tests the store of projects from outside: ids and names, folders, scratch projects, deletion,
 * and project files that are exported and imported. The manager, the documents folder and the user
 * defaults are shared by all steps of a test. The usual course is to change something, wait for
 * the saving, call `restart` and compare what is read again. Some tests write records or archives
 * by hand, to stand for other programs, newer versions or damaged data. Others act while a task is
 * still under way.
 */
#include "PhotoEditorKit/model/EditState.h"
#include "Vantile/catalogue/model/FavoritesManager.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/PhotoEdits.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/store/ProjectFolder.h"
#include "Vantile/store/ProjectManagerError.h"
#include "Vantile/store/SharedFiles.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/JSON.h"
#include "platform/foundation/ZipArchive.h"
#include "tests/store/Store.h"
#include "tests/support/SourceTree.h"

#include <QDateTime>
#include <QFile>

#include <minizip/zip.h>
#include <sys/stat.h>
#include <sys/time.h>

namespace {

const QString today = "09052026";

class ProjectManagerTest : public StoreTest {
protected:
    // Lists the projects of this one folder in their order, not those of the folders in it. The
    // default is worked out at each call, so after a restart it is the new root.
    static QStringList listed(const Ref<ProjectFolder>& folder = manager().rootFolder()) {
        QStringList ids;
        for (const auto& project : folder->projects.get())
            ids.push_back(project->id);
        return ids;
    }
    static Ref<Project> savedProject(const Ref<ProjectFolder>& folder = nullptr) {
        const auto project = manager().createProject(folder);
        waitFor(project->save());
        return project;
    }
    static QUrl document(const QString& name) { return appendingPathComponent(FileManager::documentDirectory(), name); }
};

} // namespace

TEST_F(ProjectManagerTest, projectsAreNamedByTheirDay) {
    const auto first = savedProject();
    EXPECT_EQ(first->id, today);
    EXPECT_EQ(savedProject()->id, today + "-1");
    // A plain file takes up the name too, so the next project skips "-2" and becomes "-3".
    FileManager::write("", projectFolder(today + "-2"));
    EXPECT_EQ(savedProject()->id, today + "-3");

    waitFor(manager().duplicateProject(first));
    waitFor(manager().duplicateProject(project(today + "Copy")));
    const auto scratch = manager().createTempProject();
    waitFor(scratch->save());
    // The scratch project's own id is no day. Its copy takes the next free id of today, where "-2"
    // is held by the file, and adds "Copy": "09052026-4Copy".
    waitFor(manager().duplicateProject(scratch));
    const QStringList all{today, today + "-1", today + "-3", today + "-4Copy", today + "Copy", today + "Copy-1"};
    EXPECT_EQ(projectIDs(), all);
    EXPECT_EQ(record(today + "Copy")["id"].text(), today + "Copy");
    EXPECT_EQ(record(today + "Copy")["name"].text(), today + " copy");
    EXPECT_EQ(record(today + "Copy-1")["name"].text(), today + " copy 2") << "not a copy of a copy";

    // The same list has to come from the disk, and the scratch project has to be found as such and
    // not among the others.
    restart();
    EXPECT_EQ(projectIDs(), all);
    EXPECT_EQ(manager().tempProject->id, "tempProject");
    EXPECT_EQ(manager().tempProject->name, scratch->name);
}

TEST_F(ProjectManagerTest, aScratchProjectStaysWhenTheNextIsBegun) {
    manager().createTempProject();
    // Beginning again with an untouched scratch project leaves none behind; with a used one, as
    // below, it becomes an ordinary project.
    const auto old = manager().createTempProject();
    EXPECT_TRUE(projectIDs().isEmpty()) << "nothing was done with the first";
    addPicture(*old, "old.png");
    old->currentModel->addModel(element(make<ImageItem>("old.png")));
    waitFor(old->save());

    const auto next = manager().createTempProject();
    // The scratch folder is used again, so it has to be empty, while the old project has moved on
    // to an id of its own.
    EXPECT_TRUE(filesIn(next->url()).empty());
    EXPECT_EQ(listed(), QStringList{today});
    // An edit that comes late must not get into the new one.
    waitFor(old->save());
    EXPECT_TRUE(filesIn(next->url()).empty());
    manager().deleteProject(next->url());
    EXPECT_EQ(manager().tempProject, nullptr);

    project(today)->finishSaving();
    restart();
    // Once it is an ordinary project, it is named by its day, and its picture is found in the new
    // place.
    EXPECT_EQ(project(today)->name, today);
    const auto kept = project(today)->model(0)->previewModels->front();
    EXPECT_TRUE(as<ImageItem>(kept->item.get())->image());
}

TEST_F(ProjectManagerTest, whatIsGoneLeavesNoTrace) {
    // As after a program that was killed in a new, empty project.
    manager().rootFolder()->addFolder("Trips");
    const auto begun = manager().createProject(manager().rootFolder()->folders->front());
    // A folder without a record, but with a file in it. An empty one is cleared away at the start;
    // this one may hold something of value and stays.
    FileManager::createDirectory(projectFolder("with something"));
    FileManager::write("x", appendingPathComponent(projectFolder("with something"), "photo.webp"));
    restart();
    EXPECT_FALSE(FileManager::fileExists(begun->url()));
    EXPECT_TRUE(FileManager::fileExists(projectFolder("with something")));

    // "other" belongs to no project here. Deleting takes out the id of the deleted project and
    // leaves the rest alone.
    FavoritesManager::setFavoriteProjectNames({"other", savedProject()->id});
    manager().deleteProject(project(today)->url());
    EXPECT_EQ(FavoritesManager::favoriteProjectNames(), std::vector<QString>{"other"});
    // The id is free again and is given out anew. If the folder "Trips" still held it from before,
    // the new project would turn up there as well.
    EXPECT_EQ(savedProject()->id, today);
    EXPECT_EQ(listed(manager().rootFolder()->folders->front()), QStringList()) << "the next of its name is elsewhere";
}

TEST_F(ProjectManagerTest, whatCannotBeDeletedStaysInSight) {
    const auto doomed = savedProject();
    const QUrl temporary = FileManager::temporaryDirectory();
    // Without the temporary directory the deletion fails. The error is returned, and the project
    // stays listed and can still be saved.
    FileManager::removeItem(temporary);
    EXPECT_TRUE(manager().deleteProject(doomed->url()));
    EXPECT_EQ(listed(), QStringList{today});
    doomed->name = "Wind";
    waitFor(doomed->save());
    EXPECT_EQ(record(today)["name"].text(), "Wind") << "work goes on";

    FileManager::createDirectory(temporary);
    // With the directory back, the same call returns no error.
    EXPECT_FALSE(manager().deleteProject(doomed->url()));
    EXPECT_EQ(listed(), QStringList());
}

// The projects of the one are listed outside meanwhile.
TEST_F(ProjectManagerTest, aFolderThatCannotBeReadCostsNoOther) {
    for (const char* name : {"Work", "Holidays", "Shop"})
        manager().rootFolder()->addFolder(name);
    // The second folder, "Holidays", is the one made unreadable below.
    const auto inside = savedProject(manager().rootFolder()->folders->at(1));
    // Reads the stored bytes anew at each call, so it can be used before and after the restart.
    const auto stored = [] { return *UserDefaults::standard().object("rootFolder").bytes(); };
    // The name turns from a text into an object, as a newer version might write it. The search has
    // to match the stored bytes exactly, blanks included.
    const QByteArray newer = stored().replace(R"("name":"Holidays")", R"("name":{"en":"Holidays"})");
    UserDefaults::standard().set(newer, "rootFolder");
    restart();
    // The two readable folders remain, and the project of the third appears in the root. The entry
    // that couldn't be read is still in what is stored, so it isn't lost to a version that knows
    // it.
    EXPECT_EQ(manager().rootFolder()->folders->size(), 2);
    EXPECT_EQ(listed(), QStringList{inside->id});
    EXPECT_TRUE(stored().contains(R"("name":{"en":"Holidays"})"));

    // Now the whole record is unusable. It is kept under a second key, and the projects are listed
    // from the disk.
    UserDefaults::standard().set(QByteArray("{}"), "rootFolder");
    restart();
    EXPECT_EQ(UserDefaults::standard().object("rootFolder_unreadable").bytes(), "{}");
    EXPECT_EQ(listed(), QStringList{inside->id});
}

TEST_F(ProjectManagerTest, foldersKeepTheirProjects) {
    const auto root = manager().rootFolder();
    root->addFolder("  Trips\n");
    // Blanks and line ends around a name are cut off before it is compared, so the next "Trips" is
    // refused. Another case counts as another name.
    EXPECT_EQ(root->folders->front()->name, "Trips");
    EXPECT_THROW(root->addFolder("Trips"), ProjectManagerError);
    root->addFolder("trips");
    const auto trips = root->folders->front();
    trips->addFolder("Sea");

    const auto a = savedProject(), b = savedProject(trips), c = savedProject(trips->folders->front());
    // An id without a project, put in front on purpose: after the restart it must be gone from the
    // list without disturbing its neighbour.
    trips->projectNames.modify([](auto& names) { names.insert(names.begin(), "gone"); });
    manager().saveRootFolder();
    // The search goes down into inner folders: the project is in "Sea", which is in "Trips".
    EXPECT_EQ(root->folderContaining(c->id), trips->folders->front());

    restart();
    const auto read = manager().rootFolder();
    ASSERT_EQ(read->folders->size(), 2);
    EXPECT_EQ(listed(), QStringList{a->id});
    EXPECT_EQ(listed(read->folders->front()), QStringList{b->id});
    waitFor(manager().duplicateProject(project(b->id)));
    // A copy is listed in the folder of its original, not in the root.
    EXPECT_EQ(listed(read->folders->front()).size(), 2);

    // Renaming allows folders of one name: only the given one goes, and all that is in it stays.
    read->folders->back()->name = QString("Trips");
    manager().deleteFolder(read->folders->back());
    EXPECT_EQ(read->folders->size(), 1);
    manager().deleteFolder(read->folders->front());
    EXPECT_TRUE(read->folders->empty());
    // The project of the root, the one in "Trips", its copy and the one in "Sea": deleting a
    // folder moves up what is in it, inner folders' projects included.
    EXPECT_EQ(listed().size(), 4);

    manager().deleteProject(project(b->id)->url());
    EXPECT_FALSE(listed().contains(b->id));
    EXPECT_FALSE(FileManager::fileExists(projectFolder(b->id)));
}

TEST_F(ProjectManagerTest, projectsOfOtherWritersAreListed) {
    // The name contains what looks like the start of the page list. A reader that just searches
    // the text for it would stop in the middle of the name.
    const QByteArray head = R"("id":"x","name":"a \"models\": [","createdDate":1,"modificationDate":2.5)";
    // The list of pages stands before the head, after it behind 10,000 blanks, inside another
    // object, or after a name of more than 5000 letters. All of these are valid JSON.
    const std::pair<const char*, QByteArray> files[] = {
        {"after", "{\"models\":[{\"name\":\"page\"}]," + head + '}'},
        {"before", " {\n" + head + ",\n\"models\" : [" + QByteArray(10'000, ' ') + "]}"},
        {"between", "{\"more\":{\"models\":1}," + head + ",\"model\":{}}"},
        {"long", '{' + QByteArray(head).replace("a ", QByteArray(5000, 'a') + ' ') + ",\"models\":[]}"},
    };
    for (const auto& [id, content] : files) {
        FileManager::createDirectory(projectFolder(id));
        FileManager::write(content, appendingPathComponent(projectFolder(id), "project.plist"));
    }
    restart();
    EXPECT_EQ(projectIDs(), (QStringList{"after", "before", "between", "long"}));
    for (const auto& [id, content] : files) {
        // Only the end is compared, because the name in "long" has thousands of letters before it.
        EXPECT_TRUE(project(id)->name->endsWith("a \"models\": [")) << id;
        EXPECT_EQ(project(id)->modificationDate, Date{2.5}) << id;
    }
}

TEST_F(ProjectManagerTest, projectsThatNoFolderListsAreNotLost) {
    const QString id = savedProject()->id;
    // Takes away the list of folders but not the project on the disk, which must then be listed in
    // the root.
    UserDefaults::standard().removeObject("rootFolder");
    restart();
    EXPECT_EQ(listed(), QStringList{id});
}

TEST_F(ProjectManagerTest, aProjectElsewhereMayBearTheNameOfAListedOne) {
    const auto project = savedProject();
    // The last part of the path is the same as that of the listed project. Deleting has to go by
    // the whole path, or the wrong one would vanish from the list.
    const QUrl elsewhere = appendingPathComponent(FileManager::temporaryDirectory(), project->id);
    FileManager::copyItem(project->url(), elsewhere);
    manager().deleteProject(elsewhere);
    EXPECT_FALSE(FileManager::fileExists(elsewhere));
    EXPECT_EQ(listed(), QStringList{project->id});
}

TEST_F(ProjectManagerTest, readingTheProjectsKeepsWhatWasMadeMeanwhile) {
    const QString stored = savedProject()->id;
    // The next call of `manager()` makes a new one, which hasn't read the stored projects yet. A
    // project is created in just that gap.
    ProjectManager::replaceShared(nullptr);
    const auto made = manager().createProject();
    ASSERT_TRUE(runUntil([&] { return manager().allProjects->size() == 2; }));
    // The very same object: reading must not put a second one in its place, or edits would go into
    // one that is no longer listed.
    EXPECT_EQ(project(made->id), made);
    EXPECT_TRUE(manager().allProjects->contains(stored));
}

TEST_F(ProjectManagerTest, aFolderNamesItsProjectWhateverItsFileSays) {
    const auto one = savedProject();
    // The record in the copied folder still bears the id of the first project. If saving went by
    // that id, it would overwrite the first one.
    FileManager::copyItem(one->url(), projectFolder("left by a failed copy"));
    restart();
    const auto copy = project("left by a failed copy");
    copy->name = QString("Copy");
    waitFor(copy->save());
    EXPECT_EQ(record(one->id)["name"].text(), one->id);
    // Saving also puts the id in the record right, so it now agrees with the folder.
    EXPECT_EQ(record(copy->id)["id"].text(), copy->id);
}

TEST_F(ProjectManagerTest, projectFilesTakeMediaAndFontsAlong) {
    ASSERT_TRUE(ItemsManager::shared()->importCustomFont(
        QUrl::fromLocalFile(inSourceTree("resources/fonts/Caveat-Medium.ttf"))));
    const Ref<TextFontModel> font = ItemsManager::shared()->items->textFonts.front();
    ASSERT_TRUE(font->isCustom);
    auto source = manager().createProject();
    addPicture(*source, "photo.png");
    source->currentModel->addModel(element(make<ImageItem>("photo.png")));
    source->currentModel->addModel(element(make<Font>(font), "Handwriting"));
    source->addPage();
    // The font is used on two pages, so the file has to carry it for both.
    source->currentModel->addModel(element(make<Font>(font), "More of it"));
    waitFor(source->save());
    settle(source->id);
    source = project(source->id);
    waitFor(source->exportArchive(document("a.pellamproj")));
    // An existing file is not overwritten; exporting to it again is an error.
    EXPECT_THROW(waitFor(source->exportArchive(document("a.pellamproj"))), Error);

    // All that is compared later is read into memory now, because in the temporary homes the paths
    // lead elsewhere.
    const QByteArray file = FileManager::read(document("a.pellamproj"));
    const auto files = filesIn(source->url());
    const Value pages = record(source->id)["models"];

    // The second time from where it was imported: the font must go on travelling.
    QByteArray travelling = file;
    for (int journey = 0; journey < 2; ++journey) {
        // Each journey gets an empty home, which lasts until the end of the loop's body. The next
        // line but one makes sure that the font really isn't known there.
        const TemporaryHome elsewhere;
        restart();
        EXPECT_THROW(ItemsManager::shared()->item(font->id), ItemManagerError);
        FileManager::write(travelling, document("received.pellamproj"));
        const auto imported = waitFor(manager().importProject(document("received.pellamproj")));
        EXPECT_EQ(listed(), QStringList{imported->id});
        EXPECT_EQ(record(imported->id)["models"], pages);
        EXPECT_TRUE(imported->unloadedItems().empty());
        for (const auto& [name, content] : files) {
            // The record is left out, since the id in it may differ; its pages have been compared
            // above.
            if (name != "project.plist") EXPECT_EQ(filesIn(imported->url()).at(name), content) << name.toStdString();
        }
        waitFor(imported->exportArchive(document("again.pellamproj")));
        // The second journey starts from this export, so it shows that an imported font is passed
        // on just like one added by hand.
        travelling = FileManager::read(document("again.pellamproj"));
    }
    // The temporary homes are gone, so the manager has to read the former one again.
    restart();
}

TEST_F(ProjectManagerTest, aProjectStaysInSightWhoseFolderIsDeletedWhileItComes) {
    const auto source = manager().createProject();
    waitFor(source->save());
    waitFor(source->exportArchive(document("a.pellamproj")));
    manager().rootFolder()->addFolder("Trips");
    const auto trips = manager().rootFolder()->folders->front();
    // The task is kept and not waited for, so the folder is deleted while the import is on its
    // way.
    auto coming = manager().importProject(document("a.pellamproj"), trips);
    manager().deleteFolder(trips);
    const auto imported = waitFor(std::move(coming));
    // Any folder will do, as long as one lists the project; otherwise it would be on the disk but
    // out of sight.
    EXPECT_TRUE(manager().rootFolder()->folderContaining(imported->id));
}

// The ids of a day are used again.
TEST_F(ProjectManagerTest, whatIsBegunInThePlaceOfADeletedImportStays) {
    const auto source = manager().createProject();
    waitFor(source->save());
    waitFor(source->exportArchive(document("a.pellamproj")));
    bool hasEnded = false;
    // Started without waiting, so the test can step in between. An error is expected once the
    // project has been deleted, and it ends the task like a success does.
    Task<>::start([&]() -> Task<> {
        try {
            co_await manager().importProject(document("a.pellamproj"));
        } catch (const Error&) {
            // It is gone.
        }
        hasEnded = true;
    });
    ASSERT_TRUE(runUntil([] { return manager().allProjects->size() == 2; }));
    // The project is listed before the import is over. Were it over already, the rest would test
    // nothing.
    ASSERT_FALSE(hasEnded);
    // The ids are in order, and "09052026-1" comes after "09052026", so the last one is the
    // import.
    const Ref<Project> imported = manager().allProjects->rbegin()->second;
    manager().deleteProject(imported->url());
    const auto next = manager().createProject();
    ASSERT_EQ(next->id, imported->id);
    // The import ends only now, when another project bears its id. Whatever it tidies up must not
    // touch that one.
    ASSERT_TRUE(runUntil([&] { return hasEnded; }));
    EXPECT_FALSE(next->isGone());
    EXPECT_TRUE(manager().allProjects->contains(next->id));
}

TEST_F(ProjectManagerTest, aFontThatWasDeletedIsNotFetchedButAskedAbout) {
    ASSERT_TRUE(ItemsManager::shared()->importCustomFont(
        QUrl::fromLocalFile(inSourceTree("resources/fonts/Caveat-Medium.ttf"))));
    const Ref<TextFontModel> font = ItemsManager::shared()->items->textFonts.front();
    const auto project = manager().createProject();
    project->currentModel->addModel(element(make<Font>(font), "Handwriting"));
    EXPECT_TRUE(project->unloadedItems().empty());
    ItemsManager::shared()->removeItem(font->id, false);
    // The deleted font isn't among the items to be fetched, but it does count as not loaded.
    EXPECT_TRUE(project->missingItems().empty());
    EXPECT_EQ(project->unloadedItems().size(), 1u);
}

TEST_F(ProjectManagerTest, theCopyOfACutoutBringsItsGroundAlong) {
    const auto source = manager().createProject();
    addPicture(*source, "cutout.png");
    addPicture(*source, "photo.png");
    const auto sticker = Sticker::withPicture(StickerKind::photo, "cutout.png", source->url());
    // The third name has no file, which shows below that such a name is dropped from the copy.
    sticker->cutoutSource = CutoutSource{"cutout.png", "photo.png", "lost.png"};
    const auto original = element(sticker);
    source->currentModel->addModel(original);
    // Once into the same project and once into another, where the files have to be copied along.
    for (const auto& target : {source, manager().createProject()}) {
        const auto copy = original->copy();
        copy->id = "copy";
        target->currentModel->addModel(copy);
        const auto ground = as<Sticker>(copy->item.get())->sourceOfCutout();
        ASSERT_TRUE(ground);
        // The first name is now that of the copy's own picture, the second is kept, and the lost
        // one is empty.
        EXPECT_EQ(*ground, (CutoutSource{*as<Sticker>(copy->item.get())->pictureName(), "photo.png", {}}));
        EXPECT_TRUE(FileManager::fileExists(appendingPathComponent(target->url(), "photo.png")));
    }
}

TEST_F(ProjectManagerTest, projectFilesForOthersStayForADay) {
    const auto shared = savedProject();
    const auto makeOlder = [](const QUrl& url, double hours) {
        // Goes by the program's clock and not the system's, which may differ in a test.
        const double written = Clock::current().now().timeIntervalSince1970() - hours * 3600;
        // `utimes` takes two times, the last access and the last change; both are set back.
        const timeval time{.tv_sec = time_t(written), .tv_usec = 0}, times[]{time, time};
        ASSERT_EQ(utimes(url.toLocalFile().toUtf8(), times), 0);
    };
    shared->name = "Summer / Garden";
    const QUrl file = waitFor(archiveToShare(shared)), ofTemplate = document("template_1_wind.pellamproj");
    // A slash would split the path, so it is replaced in the file name.
    EXPECT_EQ(file.fileName(), "Summer - Garden.pellamproj");
    EXPECT_NE(waitFor(archiveToShare(shared)), file) << "what somebody else has is never written again";
    FileManager::write("x", ofTemplate);
    // The shared file lies in a folder of its own, and it is that folder's age which counts.
    const QUrl folder = file.adjusted(QUrl::RemoveFilename | QUrl::StripTrailingSlash);
    makeOlder(folder, 23);
    makeOlder(ofTemplate, 25);
    // Sharing again clears away what is older than a day: the template with 25 hours goes, the
    // folder with 23 stays.
    waitFor(archiveToShare(savedProject()));
    EXPECT_TRUE(FileManager::fileExists(file)) << "another program may still be reading it";
    EXPECT_FALSE(FileManager::fileExists(ofTemplate));
    makeOlder(folder, 25);
    restart();
    // A restart clears up as well, but not at once, so the test waits for it.
    EXPECT_TRUE(runUntil([&] { return !FileManager::fileExists(file); }));
}

TEST_F(ProjectManagerTest, editedPhotosTravelInTheFormThatAllUnderstand) {
    const auto source = manager().createProject();
    addPicture(*source, "photo.png");
    const auto photo = make<ImageItem>("photo.png");
    photo->projectURL = source->url();
    // A whole PNG inside the edits, large enough that it is kept in a file beside them.
    const EditState edits{.bakedBasePNG = FileManager::read(appendingPathComponent(source->url(), "photo.png"))};
    setPhotoEdits(*photo, encodeJSON(edits));
    source->currentModel->addModel(element(photo));
    waitFor(source->save());
    // The name of that file; it must be in the project's folder after saving.
    const QString beside = photoEditFiles(photo->photoEditState).at(0);
    EXPECT_TRUE(filesIn(source->url()).contains(beside));
    waitFor(source->exportArchive(document("a.pellamproj")));

    const auto imported = waitFor(manager().importProject(document("a.pellamproj")));
    imported->loadModels();
    const auto same = as<ImageItem>(imported->currentModel->previewModels->front()->item.get());
    // With the file's content put back in, the edits must equal the original ones byte for byte.
    EXPECT_EQ(withPhotoEditFiles(*same->photoEditState.get(), same->projectURL), encodeJSON(edits));
    EXPECT_NE(photoEditFiles(same->photoEditState).at(0), beside) << "it came as text";
    EXPECT_LT(same->photoEditState.get()->size(), 300) << "and is a file again, which saves don't write";
}

TEST_F(ProjectManagerTest, aProjectFileHoldsOnlyWhatItsPagesUse) {
    const auto source = manager().createProject();
    for (const char* name : {"shown.png", "removed.png"})
        addPicture(*source, name);
    // Single letters in place of real media: what is kept or left out shows by the names. "notes"
    // is no picture or film and stays, though no page uses it.
    for (const char* name : {"film.mov", "removed.mov", "removed.gif", "notes"})
        FileManager::write("x", appendingPathComponent(source->url(), name));
    source->currentModel->addModel(element(make<ImageItem>("shown.png")));
    source->currentModel->addModel(element(make<ImageItem>("film.mov")));
    const auto removed = element(make<ImageItem>("removed.png"));
    source->currentModel->addModel(removed);
    // Added and removed again: no page shows the picture any more, but its file is still needed
    // for undo.
    source->currentModel->removeModel(removed);
    waitFor(source->save());
    waitFor(source->exportArchive(document("a.pellamproj")));
    EXPECT_TRUE(filesIn(source->url()).contains("removed.png")) << "undo may bring it back";

    const auto names = [](const QUrl& folder) {
        QStringList names;
        for (const auto& [name, content] : filesIn(folder))
            names.push_back(name);
        return names;
    };
    // In alphabetical order, as the files are listed; the three "removed" ones are missing.
    const QStringList used{"film.mov", "notes", "project.plist", "shown.png"};
    EXPECT_EQ(names(waitFor(manager().importProject(document("a.pellamproj")))->url()), used);
    // The same choice of files as in the export, this time in the source project itself.
    waitFor(source->removeUnusedFiles());
    EXPECT_EQ(names(source->url()), used);
}

TEST_F(ProjectManagerTest, aProjectFileMayHoldWhatOnlyANewerVersionKnows) {
    const auto source = manager().createProject();
    addPicture(*source, "photo.png");
    source->currentModel->addModel(element(make<ImageItem>("photo.png")));
    source->currentModel->addModel(element(make<ImageItem>("photo.png")));
    waitFor(source->save());
    const Value sound = record(source->id);
    const Value& page = sound["models"].entries()[0];
    std::vector<Value> elements(page["previewModels"].entries().begin(), page["previewModels"].entries().end());
    // Of the two pictures on the page, the first becomes a type that nobody here knows, while the
    // second stays readable.
    elements[0] = with(elements[0], {{"itemType", "hologram"}});
    std::vector<Value> pages{with(page, {{"previewModels", Value::list(elements)}})};
    writeRecord(source->id, with(sound, {{"models", Value::list(pages)}}));
    const QByteArray written = FileManager::read(appendingPathComponent(source->url(), "project.plist"));
    waitFor(source->exportArchive(document("a.pellamproj")));

    const auto imported = waitFor(manager().importProject(document("a.pellamproj")));
    EXPECT_TRUE(imported->loadError());
    // The readable element is shown in spite of the error.
    EXPECT_EQ(imported->currentModel->previewModels->size(), 1);
    EXPECT_EQ(listed(), (QStringList{source->id, imported->id}));
    // The record has to arrive unchanged, or the unknown element would be lost for the version
    // that can read it.
    EXPECT_EQ(FileManager::read(appendingPathComponent(imported->url(), "project.plist")), written);
}

TEST_F(ProjectManagerTest, aProjectFileMayStartTheProgram) {
    const auto source = savedProject();
    waitFor(source->exportArchive(document("a.pellamproj")));
    // The import is the first thing the new manager is asked for, before it has read what is
    // stored. The reading must neither replace the imported project nor list it twice.
    ProjectManager::replaceShared(nullptr);
    const auto imported = waitFor(manager().importProject(document("a.pellamproj")));
    ASSERT_TRUE(runUntil([&] { return manager().allProjects->size() == 2; }));
    EXPECT_EQ(project(imported->id), imported);
    EXPECT_EQ(listed().count(imported->id), 1);
    EXPECT_EQ(listed().size(), 2);
}

TEST_F(ProjectManagerTest, hostileProjectFilesAreRefused) {
    const auto model = savedProject();
    const QByteArray sound = FileManager::read(appendingPathComponent(model->url(), "project.plist"));
    // One file in the archive. The mode is that of Unix, so an entry can also pose as a link.
    struct Entry {
        const char* name;
        QByteArray content;
        mode_t mode = S_IFREG | 0644;
        int repeated = 1; // of the content
    };
    // Apart from the first three, each case holds the sound record with one thing wrong in it or
    // beside it. The last one unpacks to 300 times 1 MiB of zeros, which take up little space when
    // compressed.
    const std::pair<const char*, std::vector<Entry>> cases[] = {
        {"no record", {{"thumbnail.png", "x"}}},
        {"record is a folder", {{"project.plist/a", "x"}}},
        {"no JSON", {{"project.plist", "bplist00"}}},
        {"no pages in the list", {{"project.plist", QByteArray(sound).replace("\"models\":[", "\"models\":[7,")}}},
        {"number without end",
         {{"project.plist", QByteArray(sound).replace("\"createdDate\":", "\"createdDate\":1e999")}}},
        {"too many brackets",
         {{"project.plist", QByteArray(sound).replace("\"models\":", "\"models\":" + QByteArray(1'000'000, '['))}}},
        {"no font", {{"project.plist", sound}, {"Font/Font.plist", "<plist/>"}}},
        {"leads out", {{"project.plist", sound}, {"../../escaped.png", "x"}}},
        {"link", {{"project.plist", sound}, {"photo.png", "/etc/passwd", S_IFLNK | 0777}}},
        {"much out of little",
         {{"project.plist", sound}, {"photo.png", QByteArray(1 << 20, '\0'), S_IFREG | 0644, 300}}},
    };
    // The whole documents folder, so that a file left behind by a refused import, or one placed
    // outside its project, is noticed.
    const auto before = filesIn(FileManager::documentDirectory());
    for (const auto& [name, entries] : cases) {
        const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), "hostile.pellamproj");
        const zipFile archive = zipOpen64(file.toLocalFile().toUtf8(), APPEND_STATUS_CREATE);
        for (const Entry& entry : entries) {
            zip_fileinfo info{};
            // In a ZIP file the upper 16 bits of these attributes hold the Unix mode, provided
            // that the entry names Unix as its origin, which the 3 in `3 << 8 | 20` does.
            info.external_fa = uLong(entry.mode) << 16;
            zipOpenNewFileInZip4_64(archive, entry.name, &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, 1, 0,
                                    -MAX_WBITS, DEF_MEM_LEVEL, Z_DEFAULT_STRATEGY, nullptr, 0, 3 << 8 | 20, 0, 1);
            for (int time = 0; time < entry.repeated; ++time)
                zipWriteInFileInZip(archive, entry.content.data(), unsigned(entry.content.size()));
            zipCloseFileInZip(archive);
        }
        zipClose(archive, nullptr);
        EXPECT_THROW(waitFor(manager().importProject(file)), Error) << name;
        EXPECT_EQ(filesIn(FileManager::documentDirectory()), before) << name;
        EXPECT_EQ(projectIDs(), QStringList{model->id}) << name;
        EXPECT_TRUE(runUntil([] {
            // Just the archive itself is left. What was unpacked may be cleared away a little
            // later, hence the waiting.
            return FileManager::namesInDirectory(FileManager::temporaryDirectory()).size() == 1;
        })) << name;
        // The next case writes a file of the same name and counts the files again.
        FileManager::removeItem(file);
    }
}
