/*
 * Runs two flows that do not share results: the proposals shown before a search, and the search
 * itself. refreshDiscover() fetches tags, feed and galleries, shapes them into items and then asks
 * for the size of each collection. Each search first calls clear(), then gives load() a function
 * that fetches a page from an offset, so every page of one search comes from the same source.
 */
#include "Vantile/templates/SearchViewModel.h"

#include "Vantile/backend/AdminCredentials.h"
#include "Vantile/backend/SearchModel.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/templates/FormatFilterOption.h"
#include "platform/foundation/Locale.h"

#include <set>

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 limit = 20;
constexpr double typingPause = 0.5;
constexpr qint64 tagsAskedFor = 40, galleriesAskedFor = 12;
constexpr std::size_t mostTags = 30, mostCollections = 10, mostPreviews = 4;
// With more than these from the feed, galleries are not needed.
constexpr std::size_t fewCollections = 7;

// Unlike a missing entry alone, a blank translation is passed over too: blank "de" text with
// "Cats" under "en" gives "Cats". The fallback is used when both fail, and may itself be empty.
QString localizedTitle(const std::map<QString, QString>& translations, const QString& fallback) {
    for (const QString& language : {Locale::current().languageCodeOrDefault(), u"en"_s}) {
        const auto found = translations.find(language);
        if (found != translations.end() && !found->second.trimmed().isEmpty()) return found->second;
    }
    return fallback;
}

std::vector<PopularTagItem> makeTagItems(const std::vector<TagModel>& tags) {
    std::vector<PopularTagItem> items;
    std::set<QString> titles;
    for (const TagModel& tag : tags) {
        const QString title = localizedTitle(tag.translationsMap, tag.name.value_or(QString()));
        // The limit counts accepted items, not tags looked at. Of 40 tags asked for, ten can be
        // dropped and 30 still remain.
        if (items.size() == mostTags) break;
        // Titles are compared in lower case, so "Cats" and "cats" give one item, and the first
        // wins. Format names are left out, since the suggestions offer formats separately.
        if (title.isEmpty() || isFormatLabel(title) || !titles.insert(title.toLower()).second) continue;
        items.push_back({tag.id, tag.identifier, title, title, tag.colorBackground});
    }
    return items;
}

void addCollection(std::vector<PopularCollectionItem>& items, const GalleryModel& gallery) {
    const QString title = localizedTitle(gallery.translationsMap, gallery.name);
    std::vector<TemplateProject> previews = gallery.previewProjects.value_or(std::vector<TemplateProject>());
    if (title.isEmpty() || previews.empty()) return;
    previews.resize(std::min(previews.size(), mostPreviews));
    // A first estimate until refreshCollectionCounts() runs. Six previews are cut to four, and
    // with 25 project ids the count is 25; without ids it is 4.
    const std::size_t count = std::max(previews.size(), gallery.projectIds ? gallery.projectIds->size() : 0);
    items.push_back({gallery.id, gallery.id, title, title, qint64(count), std::move(previews)});
}

std::vector<PopularCollectionItem> makeCollectionItems(const std::vector<TemplateSection>& sections,
                                                       const std::vector<GalleryModel>& galleries) {
    std::vector<PopularCollectionItem> items;
    for (const TemplateSection& section : sections) {
        if (const auto* gallery = std::get_if<GalleryModel>(&section.content)) addCollection(items, *gallery);
    }
    // Eight galleries from the feed are enough on their own; with seven or fewer, the fetched ones
    // are added after them. Feed galleries come first, so they are the last to go when the list is
    // cut.
    if (items.size() > fewCollections) return items;
    for (const GalleryModel& gallery : galleries) {
        // Looks through the items added so far, so a gallery already taken from the feed does not
        // appear twice.
        if (std::ranges::find(items, gallery.id, &PopularCollectionItem::id) == items.end())
            addCollection(items, gallery);
    }
    return items;
}

} // namespace

SearchViewModel::SearchViewModel(Ref<TemplatesNetworkManager> networkManager)
    : networkManager(std::move(networkManager)) {}

Task<> SearchViewModel::loadDiscover() {
    if (!didLoadDiscover || AdminCredentials::current().key) co_await refreshDiscover();
}

Task<> SearchViewModel::refreshDiscover() {
    // A second call during a run returns at once, without waiting for the first to end.
    if (isLoadingDiscover) co_return;
    // Set before the first wait. A cancelled run takes it back, so loadDiscover() tries again;
    // after another Error it stays set, and without an admin key only a direct refreshDiscover()
    // asks anew.
    didLoadDiscover = true;
    isLoadingDiscover = true;
    const QString language = Locale::current().languageCodeOrDefault();
    try {
        // The lists are replaced only after all three answers are in, so a failure of one leaves
        // the earlier proposals standing.
        const auto [tags, sections, galleries] =
            co_await all(networkManager->fetchTags(tagsAskedFor, language), networkManager->fetchFeed(),
                         networkManager->fetchGalleries(galleriesAskedFor, language));
        // Published before the counts are fetched, so tags need not wait for a request per
        // collection.
        popularTags = makeTagItems(tags);
        auto collections = co_await refreshCollectionCounts(makeCollectionItems(sections, galleries));
        // The minimum keeps resize() from filling a short list up with empty items.
        collections.resize(std::min(collections.size(), mostCollections));
        popularCollections = std::move(collections);
    } catch (const Error& error) {
        // Tags that are known anyway take their place. Whoever only left the screen for a moment gets the real ones.
        didLoadDiscover = !isCancellation(error);
    }
    isLoadingDiscover = false;
}

Task<> SearchViewModel::search(QString query) {
    // Comes before the check for blank text, so that emptying the field also removes the old
    // results.
    clear();
    const QString words = query.trimmed();
    if (words.isEmpty()) co_return;
    // Only this search passes a pause, since the others start from a single choice and not from
    // typing.
    co_await load(
        [manager = networkManager, words](qint64 offset) { return manager->semanticSearch(words, limit, offset); },
        typingPause);
}

Task<> SearchViewModel::searchGallery(QString galleryId) {
    return searchSource(galleryId, {});
}

Task<> SearchViewModel::searchTag(qint64 tagIdentifier) {
    return searchSource({}, tagIdentifier);
}

Task<> SearchViewModel::searchSource(std::optional<QString> galleryId, std::optional<qint64> tagIdentifier) {
    clear();
    // Captures copies, because load() may call the function for later pages after this task and
    // its parameters are gone.
    co_await load([=, manager = networkManager](qint64 offset) {
        return manager->fetchProjects(galleryId, tagIdentifier, offset, limit);
    });
}

Task<> SearchViewModel::searchFormats(std::vector<int> ids) {
    clear();
    const auto ratio = aspectRatioOptions(ids);
    // If the formats give no ratio, the list stays empty and nothing is requested.
    if (!ratio) co_return;
    co_await load([ratio, manager = networkManager](qint64 offset) {
        return manager->searchProjects(formatSearchModel(ratio, offset, limit));
    });
}

// The feed only tells of a part of each gallery.
Task<std::vector<PopularCollectionItem>>
SearchViewModel::refreshCollectionCounts(std::vector<PopularCollectionItem> items) {
    // Collections are asked about one after another, each with its own try, so one failed request
    // leaves only that item's count unchanged.
    for (PopularCollectionItem& item : items) {
        try {
            // One project is enough here, as only the total in the answer's meta is wanted.
            const auto found = co_await ProjectsAPI{networkManager->currentClient()}.searchBySource({
                .galleryId = item.galleryId,
                .projectType = networkManager->configStore->currentProjectType,
                .limit = 1,
                .offset = 0,
            });
            const qint64 total =
                found.meta ? found.meta->total.value_or(qint64(found.data.size())) : qint64(found.data.size());
            // A total of 57 replaces the estimate; zero leaves it as it was.
            if (total > 0) item.itemCount = total;
        } catch (const Error&) {
            // Then it is known as the feed has it.
        }
    }
    co_return items;
}
