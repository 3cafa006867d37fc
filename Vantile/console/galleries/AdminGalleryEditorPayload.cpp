/*
 * Translates between a stored gallery, the payload that the editor changes and the requests that
 * go to the server. Payload::of fills every gap with a default so that the form has a value to
 * show, and the two request makers turn blanks back into unset or emptied fields. Both start from
 * selectionOf and then add the lists and the query in their own way, because saving has to clear
 * old values and previewing has none to clear. The rule in effectiveFilterMode decides the mode
 * for the editor and the detail screen alike.
 */
#include "Vantile/console/galleries/AdminGalleryEditorPayload.h"

#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/console/AdminFilters.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

using Payload = AdminGalleryEditorPayload;
using Selection = AdminGalleriesAPI::Selection;

// In seconds, 604800, as addingTimeInterval takes them.
constexpr double week = 7 * 24 * 60 * 60;

template <class List>
std::optional<List> unlessEmpty(const List& list) {
    return list.empty() ? std::nullopt : std::optional(list);
}

// What saving and previewing tell alike.
Selection selectionOf(const Payload& payload) {
    // The tag lists, project ids and vector query stay out on purpose: each caller has to set
    // them, or they go unset.
    Selection selection{.projectSort = payload.projectSort,
                        .filterMode = rawValue(payload.filterMode),
                        .similarityThreshold = payload.similarityThreshold,
                        .timeFilter = payload.timeFilter,
                        .favorite = payload.favorite,
                        .test = payload.test};
    // Dates are kept in the payload under any filter but leave it only under custom.
    if (payload.timeFilter == V2TimeFilter::custom) {
        // The two dates may be picked in either order: from 20 May and to 3 May becomes 3 May to
        // 20 May. The pair refers to the payload's own fields, which outlive this block.
        const auto [from, to] = std::minmax(payload.dateFrom, payload.dateTo);
        selection.dateRange = AdminGalleriesAPI::DateRange{from, to};
    }
    return selection;
}

} // namespace

QString title(V2GalleryFilterMode mode) {
    using enum V2GalleryFilterMode;
    return localized(textOf(
        mode, {{tags, "admin.galleries.editor.filterModeTags"}, {vector, "admin.galleries.editor.filterModeVector"}}));
}

QString title(V2SortType sort) {
    using enum V2SortType;
    return localized(textOf(sort, {{popular, "admin.galleries.editor.sortPopular"},
                                   {newest, "admin.galleries.editor.sortNewest"},
                                   {favorites, "admin.galleries.editor.sortFavorites"},
                                   {vector, "admin.galleries.editor.sortVector"}}));
}

QString title(V2TimeFilter filter) {
    using enum V2TimeFilter;
    return localized(textOf(filter, {{all, "admin.galleries.editor.timeAll"},
                                     {today, "admin.galleries.editor.timeToday"},
                                     {week, "admin.galleries.editor.timeWeek"},
                                     {month, "admin.galleries.editor.timeMonth"},
                                     {month3, "admin.galleries.editor.timeMonth3"},
                                     {month6, "admin.galleries.editor.timeMonth6"},
                                     {year, "admin.galleries.editor.timeYear"},
                                     {custom, "admin.galleries.editor.timeCustom"}}));
}

// A written description wins over the stored mode. Stored tags with the query "red cars" gives
// vector; with a query of blanks the stored mode holds, and with no stored mode either it is tags.
V2GalleryFilterMode effectiveFilterMode(const V2Gallery& gallery) {
    const bool isDescribed = trimmedNonEmpty(gallery.vectorQuery).has_value();
    return isDescribed ? V2GalleryFilterMode::vector : gallery.filterMode.value_or(V2GalleryFilterMode::tags);
}

// In vector mode nothing but the query counts, so tags kept from the other mode do not help. In
// tags mode one list, a time filter other than all, or favorite alone is enough. Sorting and the
// test flag choose nothing and are left out.
bool Payload::hasRule() const {
    if (filterMode == V2GalleryFilterMode::vector) return trimmedNonEmpty(vectorQuery).has_value();
    return !filterTags.empty() || !combineTags.empty() || !projectIds.empty() || timeFilter != V2TimeFilter::all ||
           favorite;
}

Payload Payload::empty(V2ProjectType projectType) {
    // Read once for both dates, so that they lie exactly a week apart.
    const Date now = Clock::current().now();
    return {.projectType = projectType, .dateFrom = now.addingTimeInterval(-week), .dateTo = now};
}

Payload Payload::of(const V2Gallery& gallery) {
    // Starting from the empty payload leaves a usable date range where the gallery has none. The
    // fallback type is the same as in the editor's existingProjectType, and the two have to agree.
    Payload payload = empty(gallery.projectType.value_or(V2ProjectType::template_));
    payload.name = gallery.name;
    payload.emoji = gallery.emoji.value_or(QString());
    payload.translations = gallery.translationsMap;
    payload.filterMode = effectiveFilterMode(gallery);
    payload.filterTags = gallery.filterTags.value_or(std::vector<qint64>());
    payload.combineTags = gallery.combineTags.value_or(std::vector<qint64>());
    payload.projectIds = gallery.projectIds.value_or(std::vector<QString>());
    // Two fallbacks in a row: a missing sort becomes an empty text, and a text that names no known
    // sort becomes popular. The time filter below goes the same way and ends at all.
    payload.projectSort =
        fromRawValue<V2SortType>(gallery.projectSort.value_or(QString())).value_or(V2SortType::popular);
    payload.vectorQuery = gallery.vectorQuery.value_or(QString());
    payload.similarityThreshold = gallery.similarityThreshold;
    payload.pin = gallery.pin.value_or(false);
    payload.published = gallery.published;
    payload.test = gallery.test.value_or(false);
    payload.timeFilter = fromRawValue<V2TimeFilter>(gallery.timeFilter.value_or(QString())).value_or(V2TimeFilter::all);
    // With fewer than two dates the last week from empty stays.
    if (gallery.timeCustomFilter && gallery.timeCustomFilter->size() >= 2) {
        payload.dateFrom = gallery.timeCustomFilter->at(0);
        payload.dateTo = gallery.timeCustomFilter->at(1);
    }
    payload.favorite = gallery.favorite.value_or(false);
    payload.author = gallery.author.value_or(QString());
    payload.authorUrl = gallery.authorUrl.value_or(QString());
    return payload;
}

// Tells the first problem found, in the order name, query, threshold; no value means that the
// payload may be sent.
std::optional<QString> validationKey(const Payload& payload) {
    if (!trimmedNonEmpty(payload.name)) return u"admin.galleries.validation.nameRequired"_s;
    if (payload.filterMode == V2GalleryFilterMode::vector && !trimmedNonEmpty(payload.vectorQuery))
        return u"admin.galleries.validation.vectorQueryRequired"_s;
    // An absent threshold counts as 0 and passes.
    const double threshold = payload.similarityThreshold.value_or(0);
    // Written as a negated range so that NaN is refused too, since its comparisons are false. 0
    // and 1 are allowed, 1.2 is not.
    if (!(threshold >= 0 && threshold <= 1)) return u"admin.galleries.validation.similarityRange"_s;
    return std::nullopt;
}

// For the three lists, unset and empty differ: an empty list clears what is stored, an unset one
// says nothing about it. With the same type, tags mode sends the lists as typed and vector mode
// sends them empty. With another type they stay unset. A new gallery has no existing type, so it
// counts as unchanged and its lists are sent.
AdminGalleriesAPI::UpsertRequest makeUpsertRequest(const std::optional<QString>& id,
                                                   std::optional<V2ProjectType> existingProjectType,
                                                   const Payload& payload) {
    const bool isVector = payload.filterMode == V2GalleryFilterMode::vector,
               isOtherType = existingProjectType && *existingProjectType != payload.projectType;
    Selection selection = selectionOf(payload);
    // What the other mode needs is emptied on the server.
    selection.vectorQuery = isVector ? payload.vectorQuery.trimmed() : u""_s;
    // A threshold means something beside a vector query only, so tags mode leaves it out even if
    // one was typed.
    if (!isVector) selection.similarityThreshold = std::nullopt;
    if (!isOtherType) {
        selection.filterTags = isVector ? std::vector<qint64>() : payload.filterTags;
        selection.combineTags = isVector ? std::vector<qint64>() : payload.combineTags;
        selection.projectIds = isVector ? std::vector<QString>() : payload.projectIds;
    }
    // The type goes along for a new gallery or a changed one. An id with the same type leaves it
    // unset.
    return {.id = id,
            .projectType = id && !isOtherType ? std::nullopt : std::optional(payload.projectType),
            .name = payload.name.trimmed(),
            .translations = unlessEmpty(payload.translations),
            .emoji = trimmedNonEmpty(payload.emoji),
            .pin = payload.pin,
            .published = payload.published,
            .author = trimmedNonEmpty(payload.author),
            .authorUrl = trimmedNonEmpty(payload.authorUrl),
            .selection = selection};
}

// Blank fields are left unset rather than sent empty, as a preview changes no stored gallery. The
// filter mode is not looked at here: lists and query go along whenever they are filled, beside the
// mode itself.
AdminGalleriesAPI::PreviewRequest makePreviewRequest(const Payload& payload, qint64 limit, qint64 offset) {
    Selection selection = selectionOf(payload);
    selection.filterTags = unlessEmpty(payload.filterTags);
    selection.combineTags = unlessEmpty(payload.combineTags);
    selection.projectIds = unlessEmpty(payload.projectIds);
    selection.vectorQuery = trimmedNonEmpty(payload.vectorQuery);
    return {.projectType = payload.projectType, .selection = selection, .limit = limit, .offset = offset};
}
