/*
 * Checks that a project of several pages survives being saved, reopened, changed, undone and
 * cleaned up. A typical test builds a project in memory, saves it, edits the stored record as a
 * tree of values, restarts and compares what is then read or written with that tree. The project
 * folder is the state that both halves of such a test share, so a save has to be waited for before
 * the record or the files are looked at. Old, newer, damaged and extreme records are made by
 * replacing parts of a sound one, which keeps them in step with the current format.
 */
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/CollageInfo.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/store/ProjectPage.h"
#include "Vantile/store/ProjectRecord.h"
#include "Vantile/store/StoredPage.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "platform/foundation/DecodingError.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/JSON.h"
#include "platform/foundation/UndoManager.h"
#include "platform/graphics/UIImage.h"
#include "tests/store/Store.h"

#include <QCoreApplication>

namespace {

class ProjectTest : public StoreTest {
protected:
    // With as many pages, each a photo and a text.
    static Ref<Project> savedProject(int pageCount) {
        const auto project = manager().createProject();
        for (int page = 0; page < pageCount; ++page) {
            // A new project already has its first page, so savedProject(3) adds only two. The page
            // added last stays the current one, which later tests count on.
            if (page > 0) project->addPage();
            const QString name = QString("photo%1.png").arg(page);
            addPicture(*project, name);
            // Both elements of a page use the same file, photo0.png on the first page, photo1.png
            // on the second. Tests rely on these names and on two elements per page.
            project->currentModel->addModel(element(make<ImageItem>(name)));
            project->currentModel->addModel(element(make<ImageItem>(name), QString("text %1").arg(page)));
        }
        // Callers read the record and the folder right away, so the files must be complete before
        // this returns.
        waitFor(project->save());
        return project;
    }

    // Takes the ids from the stored record and not from the project in memory, so it tells what
    // was really written. Each page must have its id as text, since the result is dereferenced
    // unchecked.
    static QStringList pageIDs(const QString& id) {
        QStringList ids;
        const Value stored = record(id);
        for (const Value& page : stored["models"].entries())
            ids.push_back(*page["pageID"].text());
        return ids;
    }
};

// The same value with the number at that place, counted through the whole tree, replaced.
Value replacingNumber(const Value& value, const Value& number, int place, int& count) {
    // Goes on counting after the replaced number, so that count ends as the total. In [5, {"a":
    // 6}] with place 1, the 5 is number 0 and stays, the 6 is number 1 and is replaced, and count
    // ends at 2. The caller has to set count to 0 before each walk.
    if (value.kind() == Value::Kind::integer || value.kind() == Value::Kind::real)
        return count++ == place ? number : value;
    if (value.kind() == Value::Kind::list) {
        std::vector<Value> entries;
        for (const Value& entry : value.entries())
            entries.push_back(replacingNumber(entry, number, place, count));
        return Value::list(entries);
    }
    // Texts and other plain values are neither counted nor changed.
    if (value.kind() != Value::Kind::object) return value;
    // Members keep their keys and their order, so a place means the same number in each walk
    // through the same tree.
    std::vector<Value::Member> members;
    for (const auto& [key, member] : value.members())
        members.push_back({key, replacingNumber(member, number, place, count)});
    return Value::object(members);
}

} // namespace

TEST_F(ProjectTest, isTheSameAfterItWasReopened) {
    const QString id = savedProject(3)->id;
    settle(id);
    // Holds names and contents, so a file that is added, lost or written differently by the second
    // save would show.
    const auto files = filesIn(projectFolder(id));

    restart();
    const auto reopened = project(id);
    for (const auto& page : reopened->models())
        EXPECT_EQ(page->previewModels->size(), 2);
    EXPECT_FALSE(reopened->loadError());
    waitFor(reopened->save());
    EXPECT_EQ(filesIn(projectFolder(id)), files);
}

TEST_F(ProjectTest, pagesThatNobodyLooksAtStayAsTheyAre) {
    const QString id = savedProject(3)->id;
    // Such as a newer version may write them.
    const Value stored = record(id);
    std::vector<Value> pages;
    for (const Value& page : stored["models"].entries())
        pages.push_back(with(page, {{"newerMember", 1.5}}));
    // Each page now has a member that this program does not know. It can only survive if pages are
    // written back as they were read.
    const Value newer = with(stored, {{"models", Value::list(pages)}});
    writeRecord(id, newer);

    restart();
    // Changes the project but none of its pages. The whole record is compared, so nothing but the
    // name may differ.
    project(id)->name = QString("Renamed");
    waitFor(project(id)->save());
    EXPECT_EQ(record(id), with(newer, {{"name", "Renamed"}}));

    restart();
    project(id)->loadModels();
    // Removing the middle page makes the former page 2 the entry at index 1, hence the uneven
    // indices below. Both pages that are left must equal their stored form, although loadModels()
    // has been called.
    project(id)->removePage(1);
    EXPECT_EQ(project(id)->allItems().size(), 1);
    waitFor(project(id)->save());
    const auto written = record(id)["models"];
    ASSERT_EQ(written.entries().size(), 2);
    EXPECT_EQ(written.entries()[0], newer["models"].entries()[0]) << "a look changes nothing";
    EXPECT_EQ(written.entries()[1], newer["models"].entries()[2]);
}

// Whoever gets the project may have to fetch it.
TEST_F(ProjectTest, theMaskOfAFolderIsAmongWhatIsNeeded) {
    const auto project = manager().createProject();
    const Ref<StickerPackModel> pack = ItemsManager::shared()->items->stickers.front();
    const auto folder = make<EditorGroupModel>(u"Harbour"_s, make<GroupAdditionalInfo>());
    // The folder has no elements, so its mask is the only way to find the pack. What is listed is
    // the pack as a whole, not the single sticker.
    folder->additionalInfo->mask = make<Sticker>(pack->stickers.front());
    project->currentModel->addGroup(folder, 0);
    EXPECT_EQ(project->allItems(), std::vector<Ref<ItemModel>>{pack});
    waitFor(project->save());
    // Built straight from the record, so that the pack must also be found in pages that come from
    // the file and not from the models made above.
    const auto stored = make<Project>(project->id, readProjectRecord(project->url()));
    EXPECT_EQ(stored->allItems(), std::vector<Ref<ItemModel>>{pack});
}

TEST_F(ProjectTest, whatANewerVersionAddsOutlivesChanges) {
    const auto made = manager().createProject();
    for (const char* text : {"first", "second"})
        made->currentModel->addModel(element(make<Font>(), text));
    addPicture(*made, "newer.png");
    waitFor(made->save());
    const QString id = made->id;
    const Value stored = record(id), page = stored["models"].entries()[0];
    std::vector<Value> elements;
    for (const Value& each : page["previewModels"].entries())
        elements.push_back(with(each, {{"glow", each["id"]}}));
    // Only an unknown member names newer.png. Cleaning must keep the file all the same, or the
    // newer version would lose its picture.
    std::vector<Value> pages{with(page, {{"previewModels", Value::list(elements)}, {"newerLayer", "newer.png"}})};
    writeRecord(id, with(stored, {{"models", Value::list(pages)}, {"newerList", 7}}));

    restart();
    const Ref<EditorModel> model = project(id)->model(0);
    // Taken before the front element is removed. It is the one that must be left, with its new
    // alpha and its old unknown member together in one entry.
    const Ref<EditorPreviewModel> changed = model->previewModels->back();
    model->removeModel(model->previewModels->front());
    changed->additionalInfo->alpha = 0.5;
    waitFor(project(id)->save());
    waitFor(project(id)->removeUnusedFiles());
    const Value now = record(id), nowPage = now["models"].entries()[0];
    EXPECT_EQ(now["newerList"], 7);
    EXPECT_EQ(nowPage["newerLayer"], "newer.png");
    EXPECT_TRUE(filesIn(projectFolder(id)).contains("newer.png"));
    ASSERT_EQ(nowPage["previewModels"].entries().size(), 1);
    const Value left = nowPage["previewModels"].entries()[0];
    EXPECT_EQ(left["glow"].text(), changed->id);
    EXPECT_EQ(left["additionalInfo"]["alpha"], 0.5);
}

// Some of it was worked out from the rest, such as places from the size of the canvas at that time.
TEST_F(ProjectTest, whatAnOldVersionStoredIsTheSameAfterChanges) {
    const auto made = manager().createProject();
    const Ref<EditorModel> first = made->currentModel;
    first->setBackground(element(make<VideoItem>("film.mov")));
    first->addModel(element(make<Font>(), "title"));
    const auto word = make<SubtitleSegment>("word", 0, 1, SubtitleSegmentBreakMode::auto_);
    first->setSubtitles(make<Subtitles>(std::vector{word}, 3));
    // The canvas for which the old record has its places in points: 300 wide and 600 high.
    first->editorFrame = CGRect(0, 0, 300, 600);
    waitFor(made->save());
    const QString id = made->id;
    const Value stored = record(id), page = stored["models"].entries()[0];
    const auto elements = page["previewModels"].entries();
    const Value points = readJSON(R"({"bounds": [[0, 0], [200, 100]], "position": [150, 150]})");
    // Takes away the normalized frame and leaves bounds and position in points, so the frame must
    // be worked out on reading: a width of 200 on a canvas of 300 gives 2/3.
    const Value title = with(
        elements[0], {{"normalizedFrame", Value()}, {"bounds", points["bounds"]}, {"position", points["position"]}});
    const Value &settings = elements[1]["additionalInfo"], &subtitles = settings["subtitles"];
    const Value oldSubtitles = with(subtitles, {{"style", with(subtitles["style"], {{"name", "NONE"}})}});
    const Value words = with(elements[1], {{"additionalInfo", with(settings, {{"subtitles", oldSubtitles}})}});
    const Value film = with(page["backgroundPreview"], {{"normalizedFrame", Coder::write(CGRect(0, 0, 0.5, 0.5))}});

    // Stores a page with these elements and this background, restarts, and returns the page as it
    // is read from that record.
    const auto open = [&](std::vector<Value> old, const Value& background) {
        std::vector<Value> pages{with(page, {{"previewModels", Value::list(old)}, {"backgroundPreview", background}})};
        writeRecord(id, with(stored, {{"models", Value::list(pages)}}));
        restart();
        return project(id)->model(0);
    };
    const auto reopened = [&] {
        // Twice the canvas of before. A frame worked out from points again after the save would
        // now be 200 / 600 = 1/3 wide instead of 2/3, so equality proves that the worked out value
        // itself was stored.
        project(id)->model(0)->editorFrame = CGRect(0, 0, 600, 1200);
        waitFor(project(id)->save());
        restart();
        return project(id)->model(0);
    };
    const Value& whole = page["backgroundPreview"];
    const CGRect frame = open({title, elements[1]}, whole)->previewModels->front()->normFrame;
    EXPECT_NEAR(frame.width(), 200 / 300.0, 1e-9);
    EXPECT_EQ(reopened()->previewModels->front()->normFrame, frame);

    const auto style = [](const EditorModel& page) { return page.subtitlesModel()->additionalInfo->subtitles->style; };
    // The stored style has the name NONE. A colour set on it must still be there after saving, not
    // be replaced by whatever reading makes of that name.
    style(*open({elements[0], words}, whole))->baseColor = Gradient(UIColor::black());
    EXPECT_EQ(style(*reopened())->baseColor, Gradient(UIColor::black()));

    const auto opened = open({elements[0], elements[1]}, film);
    EXPECT_EQ(opened->clipPlacement(0).frame, CGRect(0, 0, 0.5, 0.5));
    // The new clip fills the page. Had the save kept the old background entry, the half sized
    // frame would be back after reopening.
    opened->replaceClip(0, make<VideoItem>("other.mov"));
    EXPECT_EQ(reopened()->clipPlacement(0).frame, CGRect(0, 0, 1, 1));

    // A folder as large as the page, which is fitted to its element.
    const auto list = [](const Value& entry) {
        std::vector<Value> entries{entry};
        return Value::list(entries);
    };
    const Value root = page["rootGroup"];
    // The folder is a copy of the root group with another id, and it takes over the first element.
    // Both "groups" and "previewTree" of the root must mention it: one holds the folder, the other
    // its id.
    const Value folder = with(root, {{"id", "folder"}, {"previewTree", list(elements[0]["id"])}});
    const Value tree = with(root, {{"groups", list(folder)}, {"previewTree", list("folder")}});
    writeRecord(id, with(stored, {{"models", list(with(page, {{"rootGroup", tree}}))}}));
    restart();
    const auto inFolder = project(id)->model(0);
    const auto& group = inFolder->rootGroup->groups->front();
    group->normFrame = group->normFrame->offsetBy(0.1, 0);
    // Taken before reopened(), which changes the canvas and restarts. The shift by 0.1 has to
    // reach the element through its folder and last through the save.
    const CGRect place = inFolder->previewModels->front()->globalFrame();
    EXPECT_EQ(reopened()->previewModels->front()->globalFrame(), place);
}

TEST_F(ProjectTest, whatCannotBeReadIsNeverTouched) {
    const QString id = savedProject(2)->id;
    // A file that no page uses. Cleaning would normally remove it, but what is in use cannot be
    // known while part of the record is unreadable.
    FileManager::write("unused", appendingPathComponent(projectFolder(id), "unused.png"));
    const Value sound = record(id);
    const Value& first = sound["models"].entries()[0];
    const Value damaged = with(first, {{"canvasType", "canvasOfTomorrow"}});
    const auto pages = [](std::vector<Value> pages) { return Value::list(pages); };

    // In turn: pages that are no list, a single page that cannot be read, a good page before a bad
    // one, a number in place of a page, and a text cut off 100 bytes before its end.
    const QByteArray cases[] = {
        writeJSON(with(sound, {{"models", "none"}})),
        writeJSON(with(sound, {{"models", pages({damaged})}})),
        writeJSON(with(sound, {{"models", pages({first, damaged})}})),
        writeJSON(with(sound, {{"models", pages({first, 7})}})),
        writeJSON(sound).chopped(100),
    };
    for (const QByteArray& content : cases) {
        FileManager::write(content, appendingPathComponent(projectFolder(id), "project.plist"));
        // Taken after the damage and before opening, so that opening, saving and cleaning are all
        // covered by the comparison below.
        const auto files = filesIn(projectFolder(id));
        restart();
        const auto damagedProject = project(id);
        const std::size_t count = damagedProject->models().size();
        EXPECT_TRUE(damagedProject->loadError());
        EXPECT_NE(damagedProject->currentModel, nullptr);
        EXPECT_FALSE(damagedProject->isEmpty());

        // Gives the save something to write. It must fail with an Error and leave the damaged file
        // alone, since writing would replace the parts that could not be read.
        damagedProject->addPage();
        EXPECT_THROW(waitFor(damagedProject->save()), Error);
        waitFor(damagedProject->removeUnusedFiles());
        EXPECT_EQ(filesIn(projectFolder(id)), files);

        // Holding on to the former model keeps its address from being used again, so the
        // comparison after forgetChanges() cannot mistake a new model for it.
        const Ref<EditorModel> changed = damagedProject->currentModel;
        damagedProject->forgetChanges();
        EXPECT_EQ(damagedProject->models().size(), count) << "as in the file";
        EXPECT_NE(damagedProject->currentModel, changed);
        EXPECT_TRUE(damagedProject->loadError());
    }
}

TEST_F(ProjectTest, oldProjectsHaveOnePage) {
    const QString id = savedProject(1)->id;
    const Value stored = record(id);
    const Value page = stored["models"].entries()[0];
    // Turns the record into the old form, where a single page stands under "model" and there is no
    // list. Saving must write the list with the same page id.
    writeRecord(id, with(stored, {{"models", Value()}, {"model", page}}));
    restart();
    EXPECT_EQ(project(id)->models().size(), 1);
    EXPECT_FALSE(project(id)->loadError());
    waitFor(project(id)->save());
    EXPECT_EQ(pageIDs(id), QStringList{*page["pageID"].text()});
}

TEST_F(ProjectTest, aFailedSaveIsAnError) {
    const auto project = savedProject(1);
    FileManager::removeItem(project->url());
    // A plain file now stands where the folder was, so nothing can be written inside it.
    FileManager::write("in the way", project->url());
    EXPECT_THROW(waitFor(project->save()), Error);
}

TEST_F(ProjectTest, theEndOfTheProgramWaitsForTheLastSave) {
    const auto project = savedProject(1);
    project->name = QString(5'000'000, 'x'); // takes a while to write
    Task<>::start([project]() -> Task<> {
        // Quitting comes before the save, so the loop is told to end while there is still work to
        // do. If exec() returned too early, the record would not have the long name yet.
        QCoreApplication::quit();
        co_await project->save();
    });
    QCoreApplication::exec();
    EXPECT_EQ(record(project->id)["name"].utf8().size(), 5'000'000);
}

TEST_F(ProjectTest, pagesComeGoAndMove) {
    const auto project = savedProject(3);
    const auto pages = project->models();
    // Describes the state in one line: each page by its index in the original list, or n if it is
    // new, then the current page and the number of pages. "201 0 3" means that the last page has
    // moved to the front and is the current one.
    const auto order = [&] {
        QString order;
        for (const auto& page : project->models()) {
            const auto known = std::ranges::find(pages, page);
            order += known == pages.end() ? QChar('n') : QChar('0' + int(known - pages.begin()));
        }
        return order + QString(" %1 %2").arg(project->currentPage).arg(project->numberOfPages);
    };
    EXPECT_EQ(order(), "012 2 3");
    project->movePage(2, 0);
    EXPECT_EQ(order(), "201 0 3");
    project->movePage(0, 2);
    EXPECT_EQ(order(), "012 2 3");
    // Places outside the list, here 3 of 3 pages and -1, change nothing.
    project->movePage(0, 3);
    project->movePage(-1, 0);
    EXPECT_EQ(order(), "012 2 3");
    // The current page stays the same page, so its index falls from 2 to 1.
    project->removePage(0);
    EXPECT_EQ(order(), "12 1 2");
    EXPECT_EQ(project->currentModel, pages[2]);
    // This time the current page itself goes, and the one before it takes its place.
    project->removePage(1);
    EXPECT_EQ(order(), "1 0 1");
    // The last page left cannot be removed.
    project->removePage(0);
    EXPECT_EQ(order(), "1 0 1");

    project->currentModel->setCanvasType(CanvasType::canvas1x1, {100, 100});
    // The copy comes right after its source and becomes current. It has both elements but an id of
    // its own, since files such as the page's thumbnail are named after it.
    project->duplicateCurrentPage();
    EXPECT_EQ(order(), "1n 1 2");
    EXPECT_EQ(project->currentModel->previewModels->size(), 2);
    EXPECT_NE(project->currentModel->pageID, pages[1]->pageID);
    // An added page is empty but takes over the canvas type of the page before it.
    project->addPage();
    EXPECT_EQ(order(), "1nn 2 3");
    EXPECT_TRUE(project->currentModel->isEmpty());
    EXPECT_EQ(project->currentModel->canvasType, CanvasType::canvas1x1);

    while (project->numberOfPages < 50) {
        EXPECT_TRUE(project->canAddPage());
        project->addPage();
    }
    EXPECT_FALSE(project->canAddPage());
}

TEST_F(ProjectTest, aFolderThatIsGoneComesBackWithThePages) {
    const auto made = savedProject(2);
    // Removed behind the project's back, so the next save has to make the folder again and write
    // both pages, although neither has changed. After deleteProject() the same call must leave the
    // folder gone.
    FileManager::removeItem(made->url());
    waitFor(made->save());
    EXPECT_EQ(record(made->id)["models"].entries().size(), 2);
    manager().deleteProject(made->url());
    waitFor(made->save());
    EXPECT_FALSE(FileManager::fileExists(made->url())) << "it was deleted on purpose";
}

TEST_F(ProjectTest, whatIsDoneToPagesIsTakenBackStepByStep) {
    const QString id = savedProject(3)->id;
    restart();
    // The qualified name is needed because the new variable already hides the method project()
    // within its own initializer.
    const auto project = StoreTest::project(id);
    const auto history = make<UndoManager>();
    project->loadModels();
    project->setUndoManager(history);
    const auto pages = project->models();
    for (const auto& page : pages)
        EXPECT_EQ(page->undoManager, history) << "also of those that have never been shown";
    int changes = 0;
    const Token listening = project->currentModel->isModified.sink([&](bool) { ++changes; });
    project->movePage(0, 2);
    EXPECT_GT(changes, 0) << "or nothing would save it";
    const std::vector moved{pages[1], pages[2], pages[0]};
    EXPECT_EQ(project->models(), moved);
    // Ends the undo step of the move. Without it the move and the removal could be taken back
    // together, and the first undo would not stop at the moved order.
    history->closeGroup();
    project->removePage(1);
    history->undo();
    EXPECT_EQ(project->models(), moved);
    history->undo();
    EXPECT_EQ(project->models(), pages);
    EXPECT_FALSE(history->canUndo());
    history->redo();
    EXPECT_EQ(project->models(), moved);

    // The page is added after the first one and not at the end. Undo must therefore also bring the
    // current page back to 0.
    project->currentPage = 0;
    project->addPage();
    const auto added = project->currentModel.get();
    history->undo();
    EXPECT_EQ(project->models(), moved);
    EXPECT_EQ(project->currentPage, 0) << "where it was added";
    history->redo();
    EXPECT_EQ(project->currentModel, added);
}

TEST_F(ProjectTest, whatComesFromATemplateBringsItsPhotosAlong) {
    const auto source = manager().createProject(), project = manager().createProject();
    addPicture(*source, "photo.png");
    const auto group = make<EditorGroupModel>("group", make<GroupAdditionalInfo>());
    source->currentModel->addGroup(group, 0);
    const auto photo = element(make<ImageItem>("photo.png"));
    // The photo and its mask refer to the same file by separate ways, and both have to work in the
    // project that takes the template.
    photo->additionalInfo->mask = make<Sticker>(make<StickerModel>("photoSticker", "photoSticker"), "photo.png");
    source->currentModel->addModel(photo, group);
    project->currentModel->addTemplateGroup(source->currentModel);
    // With the source folder gone, the pictures can no longer be fetched from there.
    manager().deleteProject(source->url());
    ASSERT_EQ(project->currentModel->previewModels->size(), 1u);
    const auto& copy = *project->currentModel->previewModels->front();
    EXPECT_TRUE(as<ImageItem>(copy.item.get())->image());
    EXPECT_TRUE(copy.additionalInfo->mask->image());
    EXPECT_FALSE(copy.additionalInfo->mask->serializedImageData) << "in each save and undo step";
}

TEST_F(ProjectTest, newPagesTakeOverBackgroundAndBackdrop) {
    const auto project = savedProject(1);
    const auto source = project->currentModel.get();
    source->setBackground(element(make<ImageItem>("photo0.png")));
    source->setBackdropModel(element(make<ImageItem>("photo0.png")));
    project->addPage();
    const auto& page = *project->currentModel.get();
    ASSERT_TRUE(page.backgroundModel && page.backdropModel);
    // The items must be copies. If both pages shared one, a change to the background of one page
    // would show on the other.
    EXPECT_NE(page.backgroundModel->item, source->backgroundModel->item);
    EXPECT_NE(page.backdropModel->item, source->backdropModel->item);
    ASSERT_NE(page.backgroundPhoto, nullptr);
    EXPECT_EQ(page.backgroundPhoto->size(), (CGSize{40, 30}));
}

TEST_F(ProjectTest, cleaningRemovesWhatNoPageShows) {
    const auto project = savedProject(2);
    // The mask and the two collage pictures are put to use below, and the old ones never are.
    // thumbnail.png stays although no page names it.
    for (const char* name : {"mask.png", "cell.jpg", "cover.webp", "old.png", "old.jpeg", "thumbnail.png"})
        addPicture(*project, name);
    FileManager::write("film", appendingPathComponent(project->url(), "old.mov"));
    FileManager::write("{", appendingPathComponent(project->url(), "project.plist.IFINFU"));

    auto& page = *project->currentModel.get();
    const auto masked = element(make<ImageItem>("photo1.png"));
    const auto mask = make<Sticker>();
    mask->stickerID = "photoSticker";
    mask->imageName = QString("mask.png");
    masked->additionalInfo->mask = mask;
    page.addModel(masked);
    // Collages of clips that are not the first one.
    for (const char* name : {"cover.webp", "cell.jpg"}) {
        const auto clip = make<VideoItem>("film.mov");
        clip->collageInfo = make<CollageInfo>();
        const auto cell = make<CollageInfoItem>();
        cell->fileName = name;
        clip->collageInfo->items = {cell};
        page.videoClips.push_back(clip);
    }
    // Marks a picture as unsaved on both pages, so that the save writes a thumbnail file for each.
    // The one of the first page must go after that page is removed, together with photo0.png.
    for (const auto& each : project->models()) {
        each->pageThumbnail = UIImage::fromFile(appendingPathComponent(project->url(), "old.png").toLocalFile());
        each->pageThumbnailDirty = true;
    }
    waitFor(project->save());
    const QString removedPage = project->models()[0]->pageID;
    project->removePage(0);
    waitFor(project->save());
    // The project is opened again meanwhile and gets a picture.
    masked->applyImage(page.pageThumbnail);
    // Cleaning lets go of the element's picture, which sends null here. The file is thus added in
    // the middle of the cleaning and must survive, although no page uses it.
    const Token token = masked->realtimeFinalImage.sink([&](const Ref<UIImage>& next) {
        if (!next) addPicture(*project, "new.png");
    });
    waitFor(project->removeUnusedFiles());

    std::set<QString> left;
    for (const auto& [name, content] : filesIn(project->url()))
        left.insert(name);
    EXPECT_EQ(left, (std::set<QString>{"cell.jpg", "cover.webp", "mask.png", "new.png", "photo1.png", "project.plist",
                                       "thumbnail.png", "pageThumb-" + page.pageID + ".png"}));
}

TEST_F(ProjectTest, picturesOfPagesGoOnceTheyAreWritten) {
    const auto project = savedProject(2);
    addPicture(*project, "page.png");
    const auto pages = project->models();
    for (const auto& page : pages) {
        page->pageThumbnail = UIImage::fromFile(appendingPathComponent(project->url(), "page.png").toLocalFile());
        page->pageThumbnailDirty = true;
    }
    waitFor(project->save());
    // The second picture counts as changed again, so its file may be out of date and the one in
    // memory must not be dropped. The first can be read back from its file.
    pages[1]->pageThumbnailDirty = true;
    waitFor(project->removeUnusedFiles());
    EXPECT_FALSE(pages[0]->pageThumbnail);
    EXPECT_TRUE(pages[1]->pageThumbnail) << "the latest one is not saved";
    // Setting an undo manager stands for opening the project. The dropped picture is then loaded
    // from its file, and must not count as changed, as it is already stored.
    project->setUndoManager(make<UndoManager>());
    EXPECT_TRUE(runUntil([&] { return bool(pages[0]->pageThumbnail); })) << "the project is opened again";
    EXPECT_FALSE(pages[0]->pageThumbnailDirty);
}

TEST_F(ProjectTest, picturesOfPagesAreWrittenBeforeTheProgramEnds) {
    const auto project = savedProject(2);
    addPicture(*project, "page.png");
    const auto page = project->models()[1];
    page->pageThumbnail = UIImage::fromFile(appendingPathComponent(project->url(), "page.png").toLocalFile());
    page->pageThumbnailDirty = true;
    // Nothing is waited for here, so the picture must be in its file by the time the call returns.
    EXPECT_FALSE(project->saveAtOnce());
    EXPECT_TRUE(FileManager::fileExists(*page->pageThumbnailURL()));
}

TEST_F(ProjectTest, onlyPagesNearbyKeepTheirPictures) {
    const auto project = savedProject(5);
    const auto pages = project->models();
    // One sign per page, x if all of its elements have their base image and - if one lacks it.
    const auto havePictures = [&] {
        std::string which;
        for (const auto& page : pages)
            which +=
                std::ranges::all_of(page->previewModels.get(), [](const auto& each) { return bool(each->baseImage); })
                    ? 'x'
                    : '-';
        return which;
    };
    // Pictures are kept for the current page and its direct neighbours. Going from 0 to 3 to 1
    // checks that pages both gain and lose them, also at the edge of the list.
    for (const auto& [page, expected] : {std::pair(0, "xx---"), {3, "--xxx"}, {1, "xxx--"}}) {
        project->currentPage = page;
        // The one in sight is made by its views.
        for (const auto& element : pages[std::size_t(page)]->previewModels.get())
            element->regenerateImage(nullptr, false);
        EXPECT_TRUE(runUntil([&] {
            // The work depends on the time of the test's own clock, which has to be moved on in
            // each round.
            clock.advance(0.1);
            return havePictures() == expected;
        })) << havePictures()
            << " " << expected;
    }

    // Undo reaches pages that have let go of theirs.
    const auto far = pages[4]->previewModels.get()[0];
    const auto before = far->makeSnapshot();
    far->additionalInfo->alpha = 0.5;
    far->restore(before, true);
    EXPECT_EQ(far->additionalInfo->alpha, 1);
    far->regenerateImage(nullptr, false);
    EXPECT_TRUE(far->realtimeFinalImage.get());
}

TEST_F(ProjectTest, hostileFilesStayInTheirFolder) {
    const auto bait = savedProject(1);
    const QString id = savedProject(3)->id;
    const auto untouched = filesIn(bait->url());
    // Leads from the project's own folder to a photo in the neighbouring one, whose files must be
    // the same at the end.
    const QString way = "../" + bait->id + "/photo0.png";

    const Value stored = record(id);
    std::vector<Value> pages(stored["models"].entries().begin(), stored["models"].entries().end());
    // A file outside as a page's picture and as an element's, pages that share their id, and forty groups, each within
    // the one before and listed there twice.
    Value group = with(pages[0]["rootGroup"], {{"id", "group"}});
    // Each group lists the one inside it twice. A walk that followed every mention would double at
    // each level, which makes 2^40, about a trillion, visits after forty levels.
    for (int depth = 0; depth < 40; ++depth) {
        std::vector<Value> groups{group}, tree{"group", "group"};
        group = with(group, {{"groups", Value::list(groups)}, {"previewTree", Value::list(tree)}});
    }
    pages[0] = with(pages[0], {{"pageID", "/../../" + way}, {"rootGroup", group}});
    // Two pages with one id would share a thumbnail file. All three ids must differ after reading,
    // so a repeated one has to be replaced.
    pages[1] = with(pages[1], {{"pageID", *pages[2]["pageID"].text()}});
    // Working on the text reaches every mention of photo1.png at once, wherever it stands in the
    // tree.
    const QByteArray text = writeJSON(with(stored, {{"models", Value::list(pages)}}))
                                .replace("photo1.png", way.toUtf8())
                                .replace("\"layerTransform\"", "\"unknown\":1e300,\"layerTransform\"");
    FileManager::write(text, appendingPathComponent(projectFolder(id), "project.plist"));

    restart();
    const auto hostile = project(id);
    std::set<QString> ids;
    for (const auto& page : hostile->models()) {
        ids.insert(page->pageID);
        page->pageThumbnailDirty = true; // without a picture: its file is removed
        for (const auto& element : page->previewModels.get()) {
            if (const auto photo = as<ImageItem>(element->item.get()); photo && photo->imageName == way)
                EXPECT_EQ(photo->image(), nullptr);
        }
    }
    EXPECT_EQ(ids.size(), 3);
    waitFor(hostile->save());
    waitFor(hostile->removeUnusedFiles());
    EXPECT_EQ(filesIn(projectFolder(bait->id)), untouched);
}

TEST_F(ProjectTest, numbersBeyondAllMeasureAreSurvived) {
    const auto project = savedProject(1);
    auto& page = *project->currentModel.get();
    // Film, subtitles and a calendar bring in more kinds of numbers than a photo and a text have.
    page.setBackground(element(make<VideoItem>("film.mov")));
    page.setSubtitles(
        make<Subtitles>(std::vector{make<SubtitleSegment>("word", 0.5, 0.5, SubtitleSegmentBreakMode::noBreak)}, 3));
    const auto calendar = element(make<Font>());
    calendar->additionalInfo->calendar = make<CalendarInfo>(5, 2026);
    page.addModel(calendar);
    const Value stored = Coder::write(project->currentModel.get());

    // One number after the other becomes each of these.
    for (const Value& extreme : {Value(0), Value(-1), Value(1e300), Value(qint64(9'000'000'000'000'000'000))}) {
        // Starts at 1 only to let the loop begin. The first walk puts the real total here, and
        // every later one counts anew from 0 and arrives at the same total, so each number has its
        // turn.
        int count = 1;
        for (int place = 0; place < count; ++place) {
            count = 0;
            const auto hostile = make<ProjectPage>("page", replacingNumber(stored, extreme, place, count));
            try {
                // Reads the page and then changes its canvas, so that the extreme number also goes
                // through the calculations of the layout. Writing it again follows below. Only an
                // Error is accepted as a refusal.
                hostile->model(project->url())->setCanvasType(CanvasType::canvas1x1, {});
                std::vector<Ref<StoredPage>> former;
                hostile->currentContent(true, former)->value();
            } catch (const Error&) {
                // Refused, for example since it no longer fits in an integer.
            }
        }
        // Guards against a test that passes because it found hardly any numbers to replace.
        EXPECT_GT(count, 100);
    }
}
