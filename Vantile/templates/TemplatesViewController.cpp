/*
 * Shows the feed as table rows, starting with those stored on disk. checkFeed() finds the backend
 * and compares its feed status with the stored stamp; when that is stale it sets invalidateCache,
 * so that the next first page replaces the rows. Further pages are asked for when the last row
 * comes into view, and pass through loadMore(), loadPage() and add(), which appends them and saves
 * the feed. loadMore() refuses while isUpdating is set. The open functions set or clear
 * selectedCell before show(), because the transition reads it.
 */
#include "Vantile/templates/TemplatesViewController.h"

#include "Vantile/app/AnalyticsProvider.h"
#include "Vantile/app/PresentProjectAnimator.h"
#include "Vantile/backend/ServerChecker.h"
#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/HorizontalScrollCell.h"
#include "Vantile/templates/HorizontalTagsScrollCell.h"
#include "Vantile/templates/TemplatesFullscreenViewController.h"
#include "Vantile/templates/TemplatesNetwork.h"
#include "Vantile/templates/templatesErrorMessage.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/URL.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIBarButtonItem.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UINavigationBar.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UINavigationItem.h"

using namespace Qt::StringLiterals;

namespace {

// Rows asked for in one request. The next offset counts the rows received, not multiples of this.
constexpr qint64 limit = 12;
constexpr double tagsHeight = 120, templatesHeight = 258;
const QString scrollCell = u"HorizontalScrollCell"_s, tagsCell = u"HorizontalTagsScrollCell"_s;

// An empty feed is older than any other.
Ref<FeedModel> storedFeed() {
    const auto feed = make<FeedModel>();
    try {
        // A file that does not exist yet is no error and leaves the feed empty without a message.
        if (FileManager::fileExists(templatesCacheURL()))
            return decodeJSON<Ref<FeedModel>>(FileManager::read(templatesCacheURL()));
    } catch (const Error& error) {
        // A damaged file counts as none: the empty feed is returned and the screen still opens.
        print(u"The stored templates cannot be read: "_s + error.localizedDescription());
    }
    return feed;
}

// Null for a row of any other kind. The pointer leads into the row itself, so it must not outlive
// it.
const Ref<OldTemplatesTagHorizontalModel>* tagsOf(const BaseModel& row) {
    return std::get_if<Ref<OldTemplatesTagHorizontalModel>>(&row.content);
}

} // namespace

// The stored feed is read here, before the view exists, so the table has its rows from the first
// time it asks.
TemplatesViewController::TemplatesViewController(OpenTemplateProject openProject)
    : openProject(std::move(openProject))
    , feedModel(storedFeed()) {}

TemplatesViewController::~TemplatesViewController() = default;

void TemplatesViewController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::black());
    tableView = make<UITableView>(view()->bounds());
    tableView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    tableView->registerCell<HorizontalScrollCell>(scrollCell);
    tableView->registerCell<HorizontalTagsScrollCell>(tagsCell);
    tableView->allowsSelection = false;
    tableView->dataSource = this;
    tableView->delegate = this;
    view()->addSubview(tableView);

    setTitle(localized("projects.templates_title"));
    if (const auto stack = navigationController()) stack->navigationBar()->setIsBlack(true);
    // The navigation item of this screen keeps the button, so the action holds the screen weakly;
    // a Ref would close a cycle.
    const auto goBack = make<UIBarButtonItem>(UIImage::named("backIcon"), UIBarButtonItem::Style::plain,
                                              weakly(this, [](TemplatesViewController& self) { self.dismiss(true); }));
    goBack->accessibilityLabel = u"Back"_s;
    navigationItem().setLeftBarButtonItem(goBack);
    Task<>::start([self = Ref(this)] { return self->checkFeed(); });
}

void TemplatesViewController::viewWillAppear(bool) {
    tableView->reloadData();
}

bool TemplatesViewController::keyPressed(const UIKey& key) {
    if (key.code != UIKey::Code::escape) return UIViewController::keyPressed(key);
    dismiss(true);
    return true;
}

// Loading

Task<> TemplatesViewController::checkFeed() {
    const Ref<ServerChecker> checker = ServerChecker::shared();
    co_await checker->resolveBaseAPIURL();
    co_await checker->resolveBaseURL();
    // Now the pictures can be had.
    tableView->reloadData();
    // Read only after both awaits above, which look for the addresses.
    const auto address = checker->baseAPIURL.get();
    if (!address) co_return showProblem(localized("template.error.serverUnreachable"));
    TemplatesNetwork::shared()->baseURLString = absoluteString(*address);
    // From here on scrolling may load pages. Before this the network object has not been given its
    // address, and loadMore() refuses.
    hasAddress = true;
    try {
        const auto status = co_await TemplatesNetwork::shared()->fetchFeedStatus();
        if (!isStale(*status)) co_return;
        // Kept for add(), which stamps the feed with this date once new rows have arrived.
        feedStatus = status;
        invalidateCache = true;
        isAllDataDisplayed = false;
        // The flags above must be set first: loadMore() refuses while isAllDataDisplayed is set,
        // and loadPage() reads invalidateCache as it starts. If a page is already under way, this
        // call does nothing and loadPage() starts over when that page arrives.
        loadMore();
    } catch (const Error& error) {
        print(u"Error fetching feed status: "_s + error.localizedDescription());
        showProblem(templatesErrorMessage(error));
    }
}

// Rows in another language are old whatever their date. In the same language only a later date
// counts, so equal dates keep the stored rows.
bool TemplatesViewController::isStale(const FeedStatusModel& status) const {
    const auto& [lang, date] = feedModel->lastUpdate;
    return lang != templatesLanguage() || status.lastUpdated.wrappedValue > date;
}

void TemplatesViewController::loadMore() {
    if (!hasAddress || isAllDataDisplayed || isUpdating) return;
    isUpdating = true;
    Task<>::start([self = Ref(this)] { return self->loadPage(); });
}

Task<> TemplatesViewController::loadPage() {
    // Remembered before the wait, since checkFeed() can set invalidateCache while the request
    // runs.
    const bool isFirst = invalidateCache;
    try {
        // With 24 rows in the feed the next page begins at offset 24; a feed to be replaced begins
        // again at 0.
        const qint64 offset = isFirst ? 0 : qint64(feedModel->templateModels.size());
        const auto page = co_await TemplatesNetwork::shared()->fetchFeed(offset, limit);
        // Cleared before the lines below, as loadMore() would otherwise refuse to fetch the first
        // page of the newer feed.
        isUpdating = false;
        // A page of a feed that has turned out to be old meanwhile.
        if (isFirst != invalidateCache) co_return loadMore();
        add(page);
    } catch (const Error& error) {
        print(u"Error fetching templates: "_s + error.localizedDescription());
        if (!isFirst) isUpdating = false;
        showProblem(templatesErrorMessage(error));
    }
}

void TemplatesViewController::add(const std::vector<BaseModel>& page) {
    // While no newer feed has been found there is no status, and the stored stamp stays as it is.
    if (feedStatus) feedModel->lastUpdate = {templatesLanguage(), feedStatus->lastUpdated.wrappedValue};
    // Only an empty page ends the feed. If 12 rows are followed by 5, one more request goes out at
    // offset 17, and its empty answer stops the loading.
    isAllDataDisplayed = page.empty();
    auto& rows = feedModel->templateModels;
    // The flag is cleared before the table reloads, so a page requested from then on is appended
    // and does not replace the rows again.
    if (std::exchange(invalidateCache, false)) {
        rows = page;
        tableView->reloadData();
    } else {
        tableView->performBatchUpdates([&] {
            std::vector<IndexPath> added;
            // The places are worked out before the rows are inserted, while size() is still the
            // old count: 24 rows and a page of 12 give places 24 to 35.
            for (std::size_t i = 0; i < page.size(); ++i)
                added.emplace_back(int(rows.size() + i));
            // The model grows inside the same batch as the table, so that numberOfRows() agrees
            // with the inserted items.
            rows.insert(rows.end(), page.begin(), page.end());
            tableView->insertItems(added, ListView::ItemAnimation::bottom);
        });
    }
    saveFeed();
}

// Writes the whole feed with its stamp. A failure is only logged, and the rows in memory stay in
// use.
void TemplatesViewController::saveFeed() const {
    try {
        FileManager::write(encodeJSON(*feedModel), templatesCacheURL());
    } catch (const Error& error) {
        print(u"The templates are not kept for the next time: "_s + error.localizedDescription());
    }
}

// Rows already on screen are worth more than a notice, so with them this does nothing. Otherwise
// the notice covers the whole view, and its action runs checkFeed() from the start, looking for
// the addresses again.
void TemplatesViewController::showProblem(const QString& message) {
    if (!feedModel->templateModels.empty()) return;
    const Action retry = weakly(this, [](TemplatesViewController& self) {
        std::exchange(self.problem, nullptr)->view()->removeFromSuperview();
        // A failed first page leaves this flag set, and loadMore() would refuse the new attempt.
        self.isUpdating = false;
        Task<>::start([screen = Ref(&self)] { return screen->checkFeed(); });
    });
    // A later problem replaces the notice of an earlier one, so they do not pile up.
    if (problem) problem->view()->removeFromSuperview();
    problem = make<UIHostingController>(onBlack(CatalogueNotice{.message = message, .action = retry}));
    problem->view()->setFrame(view()->bounds());
    problem->view()->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    view()->addSubview(problem->view());
}

// Rows

int TemplatesViewController::numberOfRows(UITableView&, int) {
    return int(feedModel->templateModels.size());
}

double TemplatesViewController::heightForRow(UITableView&, IndexPath row) {
    return tagsOf(feedModel->templateModels[std::size_t(row.item)]) ? tagsHeight : templatesHeight;
}

Ref<UITableViewCell> TemplatesViewController::cellForRow(UITableView& table, IndexPath place) {
    // This reference is good only during the call, as add() may replace or move the rows. The
    // handlers below therefore capture copies of the row.
    const BaseModel& row = feedModel->templateModels[std::size_t(place.item)];
    if (const auto* tags = tagsOf(row)) {
        const auto cell = table.dequeueReusableCell<HorizontalTagsScrollCell>(tagsCell);
        // Cells are reused, so the handlers are set anew for each row; an old one would act for
        // the row shown before.
        cell->actionHandler = weakly(this, [](TemplatesViewController& self, const auto& tag) { self.openTag(tag); });
        cell->onChange = weakly(this, [](TemplatesViewController& self) { self.saveFeed(); });
        cell->configure(*tags);
        return cell;
    }
    const auto cell = table.dequeueReusableCell<HorizontalScrollCell>(scrollCell);
    // The cell owns this handler, so the handler holds the cell weakly to avoid a cycle.
    cell->actionHandler =
        weakly(this, [row, weak = Weak<HorizontalScrollCell>(cell)](TemplatesViewController& self, IndexPath item) {
            if (const auto shown = weak.lock())
                self.openTemplate(row, as<UICollectionViewCell>(shown->collectionView->cellForItem(item)), item.item);
        });
    cell->headerActionHandler = weakly(this, [row](TemplatesViewController& self) { self.openRow(row); });
    cell->configure(row);
    return cell;
}

void TemplatesViewController::willDisplayCell(UITableView&, UITableViewCell&, IndexPath row) {
    // With 12 rows this is true for item 11. loadMore() itself turns away calls that come too
    // early or too often.
    if (row.item + 1 == int(feedModel->templateModels.size())) loadMore();
}

// Viewers

void TemplatesViewController::openTag(const Ref<OldTemplatesTagModel>& tag) {
    AnalyticsProvider::reportEvent("Templates", "Show Tag", tag->displayTitle());
    const auto& rows = feedModel->templateModels;
    // A tag that is also a row of the feed opens as that row; otherwise the tag is wrapped in a
    // row of its own.
    const auto known = std::ranges::find_if(rows, [&](const BaseModel& row) { return row.id() == tag->_id; });
    selectedCell = nullptr;
    show(make<TemplatesFullscreenViewController>(known == rows.end() ? BaseModel{tag} : *known, std::nullopt,
                                                 openProject));
}

// `item` must be an index into the row's preview projects, since it is used unchecked.
void TemplatesViewController::openTemplate(const BaseModel& row, const Ref<UICollectionViewCell>& cell, int item) {
    AnalyticsProvider::reportEvent("Templates", "Show Project", row.previewProjects()[std::size_t(item)]->_id);
    selectedCell = cell;
    show(make<TemplatesFullscreenViewController>(row, item, openProject));
}

void TemplatesViewController::openRow(const BaseModel& row) {
    AnalyticsProvider::reportEvent("Templates", "Show All Projects", row.displayTitle());
    const auto viewer = make<TemplatesFullscreenViewController>(row, std::nullopt, openProject);
    viewer->isFullscreen = false;
    // No single preview was tapped, so a cell left from an earlier tap must not become the start
    // of the animation.
    selectedCell = nullptr;
    show(viewer);
}

void TemplatesViewController::show(const Ref<TemplatesFullscreenViewController>& viewer) {
    viewer->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    // Set before present(), so that animatorForPresenting() can be asked for this viewer.
    viewer->transitioningDelegate = this;
    present(viewer, true);
}

Ref<UIViewControllerAnimatedTransitioning> TemplatesViewController::animatorForPresenting(UIViewController&) {
    if (!selectedCell) return nullptr;
    // The tapped cell's bounds are converted to this view's coordinates, which gives the animation
    // its starting frame.
    return make<PresentProjectAnimator>(selectedCell->convertTo(view().get(), selectedCell->bounds()));
}
