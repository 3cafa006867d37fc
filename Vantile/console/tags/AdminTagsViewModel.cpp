/*
 * Turns what the tag screens ask for into calls of the admin and tag services. Reading goes
 * through fetch for pages and look for single ids, both bound to the console's project type and
 * the current language. Changes go through perform or performForSelected together with the text or
 * key for success. Creating and updating share save, which checks the name before anything is
 * sent.
 */
#include "Vantile/console/tags/AdminTagsViewModel.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/admin/AdminTagsAPI.h"
#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/TagsAPI.h"
#include "Vantile/console/AdminFilters.h"

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 pageLength = 50;

AdminTagsAPI adminTags() {
    return {AdminAPIProvider::shared().makeClient()};
}

// Blank texts become absent values and an empty map of translations is left out, while hidden is
// sent either way. Updating passes both the old and the new tag through here, so a field that was
// merely blank compares equal on both sides.
AdminTagsAPI::UpsertRequest requestOf(const AdminTagEditorPayload& payload) {
    AdminTagsAPI::UpsertRequest request{.name = trimmedNonEmpty(payload.name),
                                        .emoji = trimmedNonEmpty(payload.emoji),
                                        .colorText = trimmedNonEmpty(payload.colorText),
                                        .colorBackground = trimmedNonEmpty(payload.colorBackground),
                                        .hidden = payload.hidden};
    if (!payload.translations.empty()) request.translations = payload.translations;
    return request;
}

} // namespace

QString title(AdminTagHiddenFilter filter) {
    using enum AdminTagHiddenFilter;
    return localized(textOf(filter, {{all, "admin.tags.filter.hiddenAll"},
                                     {visible, "admin.tags.filter.hiddenVisible"},
                                     {hidden, "admin.tags.filter.hiddenHidden"}}));
}

QString symbol(AdminTagHiddenFilter filter) {
    using enum AdminTagHiddenFilter;
    return textOf(filter, {{all, "line.3.horizontal.decrease.circle"}, {visible, "eye"}, {hidden, "eye.slash"}});
}

AdminTagEditorPayload AdminTagEditorPayload::of(const V2Tag& tag) {
    // The English translation stands in when the tag has no name of its own: no name and "Cats"
    // under en open the form with "Cats". A name that is present but empty is kept.
    const auto english = tag.translationsMap.find(u"en"_s);
    const QString otherwise = english == tag.translationsMap.end() ? QString() : english->second;
    return {.name = tag.name.value_or(otherwise),
            .emoji = tag.emoji.value_or(QString()),
            .colorText = tag.colorText.value_or(QString()),
            .colorBackground = tag.colorBackground.value_or(QString()),
            .hidden = tag.hidden.value_or(false),
            .translations = tag.translationsMap};
}

auto AdminTagsViewModel::fetch(qint64 offset) const -> Task<Page> {
    // Three choices become an optional flag: all sends none, visible sends false and hidden sends
    // true.
    const bool isAny = hiddenFilter == AdminTagHiddenFilter::all;
    return TagsAPI{AdminAPIProvider::shared().makeClient()}.search(
        {.query = trimmedNonEmpty(query.get()),
         .hidden = isAny ? std::nullopt : std::optional(hiddenFilter == AdminTagHiddenFilter::hidden),
         .projectType = AdminContextStore::shared()->selectedProjectType,
         .limit = pageLength,
         .offset = offset,
         .lang = Locale::current().languageCodeOrDefault()});
}

// Uses the same language and project type as fetch, so that a tag looked up by id fits among the
// rows of the list.
Task<std::vector<V2Tag>> AdminTagsViewModel::look(std::vector<QString> ids) const {
    return TagsAPI{AdminAPIProvider::shared().makeClient()}.getByIds(ids, Locale::current().languageCodeOrDefault(),
                                                                     AdminContextStore::shared()->selectedProjectType);
}

Task<bool> AdminTagsViewModel::save(std::optional<V2Tag> tag, AdminTagEditorPayload payload) {
    // The coroutine touches members after it has waited, so it holds its own reference to the
    // model.
    const Ref alive(this);
    errorMessage = statusMessage = std::nullopt;
    // The form makes the same check on the name, but save can be called without it. Nothing is
    // sent on failure, and false tells the caller so.
    if (!trimmedNonEmpty(payload.name)) {
        errorMessage = localized("admin.tags.validation.nameRequired");
        co_return false;
    }
    auto request = requestOf(payload);
    if (tag) {
        // The id is set on the new request alone. The second one describes the tag as it was when
        // editing began, not as the list may show it by now.
        request.id = tag->id;
        co_return co_await perform(tag->id, adminTags().update(request, requestOf(AdminTagEditorPayload::of(*tag))),
                                   localized("admin.tags.action.updateSuccess"));
    }
    // The project type is set only for a new tag; an update doesn't send a type taken from the
    // console's present choice.
    request.projectType = AdminContextStore::shared()->selectedProjectType;
    co_return co_await perform(adminTags().create(request), localized("admin.tags.action.createSuccess"));
}

Task<> AdminTagsViewModel::autoTranslate(QString tagId, QString sourceText, bool overwrite) {
    co_await perform(
        tagId,
        adminTags().autoTranslate({.id = tagId, .sourceText = trimmedNonEmpty(sourceText), .overwrite = overwrite}),
        localized("admin.tags.action.autoTranslateSuccess"));
}

Task<bool> AdminTagsViewModel::delete_(QString tagId) {
    co_return co_await perform(adminTags().delete_(tagId), localized("admin.tags.action.deleteSuccess"));
}

Task<> AdminTagsViewModel::retranslate(bool overwrite) {
    // The flag is captured by value because this function returns its task at once, and the ids
    // may be asked for later.
    return performForSelected(
        [overwrite](const std::vector<QString>& ids) {
            return adminTags().retranslate({.ids = ids, .overwrite = overwrite});
        },
        "admin.tags.action.retranslateSuccess");
}
