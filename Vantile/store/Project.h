#pragma once

#include "platform/foundation/Date.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/Task.h"
#include "platform/foundation/Value.h"

#include <QUrl>

#include <optional>
#include <vector>

class EditorModel;
class ItemIdentifiable;
class ItemModel;
class LastingFiles;
class ProjectPage;
class StoredPage;
class UndoManager;
struct ProjectRecord;

// A project is a folder: the file with its pages, and the pictures and films that they show. The file is read when
// something is first asked about the pages, and a page is made of it when that page is needed.
class Project final : public ObservableObject {
public:
    static constexpr int maximumPageCount = 50;

    // A new one with an empty page. Nothing is written. `folder` holds the project's own; without it the projects
    // directory does.
    Project(const QString& id, Date date, const std::optional<QUrl>& folder = {});
    // One that is stored. The folder's name is its id, whatever the record says.
    Project(const QString& id, const ProjectRecord& record, const std::optional<QUrl>& folder = {});
    ~Project() override;

    const QString id;
    Published<QString> name;
    Published<bool> isFavorite = false;
    const Date createdDate;
    Date modificationDate;
    const std::optional<QUrl> customProjectFolder;
    bool isTemplateProject = false; // opened from a downloaded template

    QUrl url() const;

    // Pages

    // Whoever opens the project begins at its first page, which lists show.
    void loadModels();
    // The same while the screen goes on. The page's photos are on their way then.
    Task<> prepare();
    // Before `model` is asked for a page with a large photo, which would hold up the screen.
    Task<> prepareModel(int page);
    // Why pages cannot be shown as they are: one of them or all. What can be read of them is there. From then on
    // nothing of the project is written or cleaned, so that its file stays as it is.
    const std::optional<Error>& loadError() const { return error; }
    // Reads the file anew when somebody next asks about the pages.
    void forgetChanges();

    Published<int> currentPage = 0;
    Published<int> numberOfPages = 1;
    // Nothing before `loadModels`.
    Published<Ref<EditorModel>> currentModel;
    // Nothing for a page that does not exist.
    Ref<EditorModel> model(int page);
    // All of them.
    std::vector<Ref<EditorModel>> models();
    // The pages that somebody has needed so far.
    std::vector<Ref<EditorModel>> madeModels() const;
    // Of these the current one and its neighbours, which keep their pictures. The others make them anew.
    std::vector<Ref<EditorModel>> nearbyModels() const;
    // Nobody would miss the project: it has a single page with nothing on it.
    bool isEmpty();

    // Whoever edits the project has one history for all of its pages, whether or not they have been shown.
    void setUndoManager(const Ref<UndoManager>& history);

    // Adding, removing and moving can be taken back like a change of a page.
    bool canAddPage() const { return numberOfPages < maximumPageCount; }
    // Behind the current page, with the same canvas, background and backdrop.
    void addPage();
    void duplicateCurrentPage();
    // The last page stays.
    void removePage(int page);
    void movePage(int from, int to);

    // Items of the catalogue that the pages use; packs in place of their members.
    std::vector<Ref<ItemModel>> allItems();
    // The items of the catalogue that have to be downloaded first.
    std::vector<Ref<ItemModel>> missingItems();
    // The items that the catalogue did not find.
    std::vector<Ref<ItemIdentifiable>> unloadedItems();

    // Files

    // Writes the project as it is at this moment; the work is done in the background, one save after the other.
    Task<> save();
    // The same for the end of the program: returns when it is done, or why it cannot be.
    std::optional<Error> saveAtOnce();
    // The following two take what was to be saved along. The target must not exist.
    Task<> copyFolder(QUrl target);
    // A project file with the fonts of the person's own that the project uses.
    Task<> exportArchive(QUrl target);
    // Removes the pictures that no page shows any more, and frees the memory of those that were shown.
    Task<> removeUnusedFiles();
    // Returns when everything that was to be written is.
    void finishSaving();
    // The folder is about to go: what is being saved gets done, and nothing else is written.
    void discard();
    // Whoever opened it now would work for nothing.
    bool isGone() const { return isDiscarded; }

private:
    void readPages();
    void needCurrentModel();
    void fail(const Error& reason);
    void putIn(const Ref<ProjectPage>& page, int place);
    void takeOut(const Ref<ProjectPage>& page);
    void updateCurrentModel();
    bool isNearby(int page) const;
    Task<> keepNearbyPictures();
    Task<> readAhead(int page);
    std::vector<Ref<ItemIdentifiable>> items();
    // With what they replace. Whoever drops either last has to take it apart: not the main thread.
    struct PagesToWrite {
        std::vector<Ref<StoredPage>> contents, former;
    };
    PagesToWrite pagesToWrite();
    void saveThumbnails();
    std::function<void()> writingAll();
    Task<> inBackground(std::function<void()> work);

    // Finding it makes the folders around it, for which each save has no time.
    Lazy<const QUrl> ownFolder;
    std::optional<std::vector<Ref<ProjectPage>>> pages;
    // Of the project's file, what only another version understands.
    std::vector<Value::Member> otherMembers;
    std::optional<Error> error;
    Ref<UndoManager> undoManager;
    const DispatchQueue writing{"Vantile.project.writing", QualityOfService::userInitiated};
    // Belongs to that queue.
    const std::shared_ptr<LastingFiles> lastingFiles;
    bool isDiscarded = false;
};
