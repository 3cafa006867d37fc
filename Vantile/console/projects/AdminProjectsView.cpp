/*
 * Builds the console screen that shows either the projects or the uploads, with filters, a search
 * field and the sheet for a new project. The state holds a view model for each list, and feedMode
 * picks the one that is drawn, refreshed and searched. Handlers at the end of body tie changes of
 * filters, text and sheet to reloads and to the methods of the state. The search narrows the rows
 * already loaded, so seek has to fetch the remaining pages behind it. An outcome of the sheet is
 * parked in the state and acted on after the sheet closes.
 */
#include "Vantile/console/projects/AdminProjectsView.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/AdminTitles.h"
#include "Vantile/console/projects/AdminProjectDetailView.h"
#include "Vantile/console/projects/AdminProjectUploadSheet.h"
#include "Vantile/console/projects/AdminUploadsView.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using State = AdminProjectsView::State;

// The type of the row decides which overload found calls, so another kind of list needs its own. A
// project without a type adds an empty string.
QStringList soughtIn(const V2Project& project) {
    return wordsOf(project) << (project.projectType ? title(*project.projectType) : QString());
}

// Status and kind are compared by their raw values, whereas the type of a project is compared by
// its localized title.
QStringList soughtIn(const AdminProjectsAPI::UploadsListItem& upload) {
    return {upload.id, rawValue(upload.status), upload.kind ? rawValue(*upload.kind) : QString(),
            upload.file ? upload.file->originalName : QString()};
}

// An item stays if at least one of its texts contains the wanted one, so a phrase has to lie
// within a single text. The items come by value, which leaves the list of the model whole.
template <class Item>
std::vector<Item> found(std::vector<Item> items, const QString& wanted) {
    if (wanted.isEmpty()) return items;
    std::erase_if(items, [&](const Item& item) {
        return std::ranges::none_of(soughtIn(item), [&](const QString& word) { return containsLoosely(word, wanted); });
    });
    return items;
}

// The other list, by a menu of one entry.
FilterTile feedTile(const Ref<State>& s) {
    struct Feed {
        const char* title;
        QString symbol;
        AdminProjectsFeedMode mode;
    };
    const Feed projects{"admin.projects.listSection", u"rectangle.stack"_s, AdminProjectsFeedMode::projects};
    const Feed uploads{"admin.uploads.listSection", u"tray.full"_s, AdminProjectsFeedMode::uploads};
    const bool showsUploads = s->showsUploads();
    // The two swap roles: while uploads are shown, the tile bears their title and its menu offers
    // the projects, and the other way round.
    const Feed now = showsUploads ? uploads : projects, other = showsUploads ? projects : uploads;
    // Projects count as the normal state, so the tile lights up only for uploads. The menu copies
    // what it needs, because it is opened after this function has returned.
    return {
        .name = "admin.projects.filtersSection",
        .symbol = now.symbol,
        .isLit = showsUploads,
        .menu = [s,
                 other] { return Views{Button(other.title, other.symbol, [s, other] { s->feedMode = other.mode; })}; },
        .value = localized(QString::fromLatin1(now.title))};
}

// The tiles write straight into the published filters of the model and, for the type of project,
// into the store that the console shares. The reload that follows comes from the handlers in body.
View projectFilters(const Ref<State>& s) {
    const Ref<AdminProjectsViewModel>& model = s->projects;
    // fetch drops the published filter as soon as a schedule is chosen. The tile is disabled for
    // that case and a note tells why.
    const bool isAnySchedule = model->scheduleFilter == AdminScheduleStateFilter::all;
    FilterTile published = filterTile("admin.projects.filter.published", model->publishedFilter,
                                      adminOptions<AdminPublishedFilter>(), AdminPublishedFilter::all);
    published.isEnabled = isAnySchedule;
    return AdminFiltersSection(
        "admin.projects.filtersSection",
        {feedTile(s), projectTypeTile(AdminContextStore::shared()->selectedProjectType),
         platformTile(model->platformFilter), published,
         filterTile("admin.projects.filter.schedule", model->scheduleFilter, adminOptions<AdminScheduleStateFilter>(),
                    AdminScheduleStateFilter::all),
         filterTile("admin.projects.filter.sort", model->sortOption, adminOptions<AdminProjectSortOption>(),
                    AdminProjectSortOption::updatedAtDesc)},
        when(!isAnySchedule, [] { return Note("admin.projects.filter.publishedIgnoredWithSchedule"); }));
}

View uploadFilters(const Ref<State>& s) {
    return AdminFiltersSection("admin.projects.filtersSection", {feedTile(s), platformTile(s->uploads->platformFilter),
                                                                 uploadStatusTile(s->uploads->statusFilter)});
}

// One of the two lists with the bar that floats over its end.
template <class Item, class Row>
View feed(const Ref<State>& s, const Ref<AdminPages<Item>>& model, const char* title, const char* emptyText,
          const View& filters, Row row) {
    // Trimmed, so that a search of nothing but spaces counts as none.
    const QString wanted = s->searchText->trimmed();
    const bool isSearching = !wanted.isEmpty();
    const std::vector<Item> items = found(model->items.get(), wanted);
    Paging paging = model->paging(isSearching ? "admin.projects.search.empty" : emptyText);
    // During a search seek brings the further pages, so the list must not ask for them itself. It
    // counts as loading while seek is at work, or while a load runs and nothing matches yet, since
    // matches may still come.
    if (isSearching) {
        paging.loadMore = {};
        paging.isLoading = s->isSeeking || (items.empty() && model->isLoading);
    }
    const View list = List({filters, Section(SectionTitle(title, model->countText()), {PagedRows(items, paging, row)})})
                          .scrollProxy(s->scroll);
    // Below this line front() needs at least one item; an empty list also gets no bar.
    if (items.empty()) return list;
    // The target is the first row that matches the search, which need not be the first one loaded.
    const auto toTop = [s, first = items.front().id] { s->scroll.scrollTo(first, Top, true); };
    const Action more = !isSearching && model->hasMore ? Action([model] { return model->loadMore(); }) : Action();
    return list.safeAreaInset(Bottom, AdminFeedQuickActionsBar(toTop, more, model->isLoadingMore));
}

// The item type is spelled out because it cannot be deduced from a Ref to a derived view model. A
// project row also gets the model, so that it works on the same one as the list.
View list(const Ref<State>& s) {
    if (s->showsUploads())
        return feed<AdminProjectsAPI::UploadsListItem>(s, s->uploads, "admin.uploads.listSection",
                                                       "admin.uploads.empty", uploadFilters(s), AdminUploadRowView);
    return feed<V2Project>(
        s, s->projects, "admin.projects.listSection", "admin.projects.empty", projectFilters(s),
        [model = s->projects](const V2Project& project) { return AdminProjectRowView(project, model); });
}

} // namespace

// Runs when the screen appears and when a view below reports a changed record. The projects are
// reloaded even while uploads are shown; alive keeps the state until both loads have ended.
Task<> State::appear() {
    const Ref alive(this);
    std::vector<Task<>> loads;
    loads.push_back(projects->reload());
    // Whoever comes back from an upload may have seen it end.
    if (showsUploads()) loads.push_back(uploads->reload());
    co_await all(std::move(loads));
}

Task<> State::refresh() {
    return showsUploads() ? uploads->load(true) : projects->load(true);
}

// Called on each switch of the list. It loads only if uploads are now shown and none are there, so
// an empty result is asked for again at the next switch.
Task<> State::loadUploadsOnce() {
    const Ref alive(this);
    if (showsUploads() && uploads->items->empty()) co_await uploads->load(true);
}

// Starts anew whenever the text, the list or a loading flag changes. Each call takes a number, and
// one that is no longer the newest stops. With seeks at 0, two letters typed within the pause make
// calls 1 and 2; when call 1 wakes, seeks is 2, so it loads nothing.
Task<> State::seek() {
    const Ref alive(this);
    const unsigned number = ++seeks;
    // Set before the pause, so that the list counts as loading at once. An emptied field clears it
    // here.
    isSeeking = !searchText->trimmed().isEmpty();
    const auto isWanted = [this, number] { return number == seeks && isSeeking; };
    constexpr double pauseInTyping = 0.25;
    if (isSeeking) co_await Task<>::sleepQuietly(pauseInTyping);
    if (isWanted()) co_await (showsUploads() ? uploads->loadRest(isWanted) : projects->loadRest(isWanted));
    // An older call must leave the flag alone, or it would end the sign of a search that still
    // runs.
    if (number == seeks) isSeeking = false;
}

// Runs when the sheet opens as well as when it closes; the opening is passed over.
Task<> State::createSheetChanged() {
    const Ref alive(this);
    if (showCreateUpload) co_return;
    // Taking the outcome out of the state makes sure it is handled once. A sheet closed without
    // one leaves nothing to do.
    const auto outcome = std::exchange(pendingCreateUploadOutcome, std::nullopt);
    if (!outcome) co_return;
    // With an upload to follow, the screen switches to the uploads, loads them and then opens its
    // details. Without one, only the projects are loaded again.
    if (const auto uploadId = outcome->focusUploadId()) {
        feedMode = AdminProjectsFeedMode::uploads;
        co_await uploads->load(true);
        uploadDetailTarget = uploadId;
    } else {
        co_await projects->load(true);
    }
}

View AdminProjectsView::body(const Ref<State>& s) const {
    const Ref<AdminProjectsViewModel> projects = s->projects;
    const Ref<AdminUploadsViewModel> uploads = s->uploads;
    const auto reloadProjects = [projects] { return projects->load(true); };
    const auto reloadUploads = [uploads] { return uploads->load(true); };
    const Ref<AdminContextStore>& context = AdminContextStore::shared();
    const View create = when(!s->showsUploads(), [&] {
        return AdminCreateToolbarButton("admin.projects.createUpload", [s] { s->showCreateUpload = true; });
    });
    // The type of project is read when the sheet is built, not when the body is. Completion merely
    // stores the outcome, and createSheetChanged picks it up.
    const auto sheet = [s] {
        return AdminProjectUploadSheet{
            .mode = AdminProjectUploadMode::create(AdminContextStore::shared()->selectedProjectType),
            .model = s->projects,
            .onCompleted = [s](const AdminProjectUploadOutcome& outcome) { s->pendingCreateUploadOutcome = outcome; }};
    };
    // The filter handlers pass no values along, because the models hold the filters themselves.
    return adminListChrome(list(s).environment(recordChanged, SharedAction([s] { return s->appear(); })),
                           localized(s->showsUploads() ? u"admin.modules.uploads"_s : u"admin.modules.projects"_s),
                           projects->isPerforming)
        .searchable(s->searchText, "admin.projects.search.placeholder")
        .toolbar(Trailing, {create})
        .sheet(s->showCreateUpload, sheet)
        .navigationDestination(s->uploadDetailTarget, [](const QString& id) { return AdminUploadDetailView{id}; })
        .refreshable([s] { return s->refresh(); })
        .task([s] { return s->appear(); })
        .onChange(s->feedMode, [s] { return s->loadUploadsOnce(); })
        .onChange(
            std::tuple(s->searchText.get(), s->feedMode.get(), projects->isLoading.get(), uploads->isLoading.get()),
            [s] { return s->seek(); })
        .onChange(context->selectedProjectType, reloadProjects)
        .onChange(projects->publishedFilter, reloadProjects)
        .onChange(projects->scheduleFilter, reloadProjects)
        .onChange(projects->sortOption, reloadProjects)
        .onChange(projects->platformFilter, reloadProjects)
        .onChange(uploads->statusFilter, reloadUploads)
        .onChange(uploads->platformFilter, reloadUploads)
        .onChange(s->showCreateUpload, [s] { return s->createSheetChanged(); })
        .alert("error.title", projects->errorMessage)
        .alert("error.title", uploads->errorMessage)
        .modifier(adminToast(projects->statusMessage))
        .alert("admin.warning.title", projects->warningMessage);
}
