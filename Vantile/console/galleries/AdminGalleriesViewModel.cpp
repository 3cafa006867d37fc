/*
 * Turns what the console asks about galleries into backend calls, each through a newly made
 * client. Reading goes through the public search and lookup, changes through the admin API.
 * Creating and updating meet in save, which validates first and then lets perform run the request
 * with its success text. Actions on the selection hand performForSelected a function that takes
 * the ids.
 */
#include "Vantile/console/galleries/AdminGalleriesViewModel.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/GalleriesAPI.h"

namespace {

constexpr qint64 pageLength = 50;

AdminGalleriesAPI adminGalleries() {
    return {AdminAPIProvider::shared().makeClient()};
}

} // namespace

auto AdminGalleriesViewModel::fetch(qint64 offset) const -> Task<Page> {
    return GalleriesAPI{AdminAPIProvider::shared().makeClient()}.search(
        {.query = trimmedNonEmpty(query.get()),
         .lang = Locale::current().languageCodeOrDefault(),
         .projectType = AdminContextStore::shared()->selectedProjectType,
         .published = publishedOnly,
         .test = testOnly,
         .limit = pageLength,
         .offset = offset});
}

Task<std::vector<V2Gallery>> AdminGalleriesViewModel::look(std::vector<QString> ids) const {
    return GalleriesAPI{AdminAPIProvider::shared().makeClient()}.getByIds(ids);
}

Task<bool> AdminGalleriesViewModel::save(std::optional<V2Gallery> gallery, AdminGalleryEditorPayload payload) {
    // Holds the model until the coroutine ends, since the screen may let go of it while a request
    // is awaited.
    const Ref alive(this);
    errorMessage = statusMessage = std::nullopt;
    if (const auto problem = validationKey(payload)) {
        errorMessage = localized(*problem);
        co_return false;
    }
    const AdminGalleriesAPI api = adminGalleries();
    if (!gallery)
        co_return co_await perform(api.create(makeUpsertRequest({}, {}, payload)),
                                   localized("admin.galleries.action.createSuccess"));
    const AdminGalleryEditorPayload before = AdminGalleryEditorPayload::of(*gallery);
    const auto request = makeUpsertRequest(gallery->id, before.projectType, payload);
    // Tells the gallery as it was before the edit. makeUpsertRequest blanks the fields of the
    // unused mode, so the next lines put the stored ones back. With stored tags 4 and 9 beside a
    // vector query, the request says an empty list while this one says 4 and 9, and the emptying
    // shows as a change.
    auto known = makeUpsertRequest(gallery->id, before.projectType, before);
    // What the other mode has left there is emptied.
    known.selection.filterMode = rawValue(gallery->filterMode.value_or(before.filterMode));
    known.selection.filterTags = before.filterTags;
    known.selection.combineTags = before.combineTags;
    known.selection.projectIds = before.projectIds;
    // What belonged to the old type's projects is not spoken of.
    if (before.projectType != payload.projectType) {
        // The request leaves these three unset when the type changes, so both sides have to be
        // silent about them.
        known.selection.filterTags = known.selection.combineTags = std::nullopt;
        known.selection.projectIds = std::nullopt;
    }
    co_return co_await perform(gallery->id, api.update(request, known),
                               localized("admin.galleries.action.updateSuccess"));
}

Task<> AdminGalleriesViewModel::autoTranslate(QString id, QString sourceText, bool overwrite) {
    co_await perform(
        id,
        adminGalleries().autoTranslate({.id = id, .sourceText = trimmedNonEmpty(sourceText), .overwrite = overwrite}),
        localized("admin.galleries.action.autoTranslateSuccess"));
}

Task<bool> AdminGalleriesViewModel::delete_(QString id) {
    co_return co_await perform(adminGalleries().delete_(id), localized("admin.galleries.action.deleteSuccess"));
}

Task<> AdminGalleriesViewModel::reembedSelected() {
    return performForSelected([](const std::vector<QString>& ids) { return adminGalleries().reembed({.ids = ids}); },
                              "admin.galleries.action.reembedSuccess");
}

Task<> AdminGalleriesViewModel::retranslateSelected(bool overwrite) {
    return performForSelected(
        [overwrite](const std::vector<QString>& ids) {
            return adminGalleries().retranslate({.ids = ids, .overwrite = overwrite});
        },
        "admin.galleries.action.retranslateSuccess");
}
