/*
 * Writes gallery requests as JSON and sends them to the admin gallery calls. What a gallery shows
 * is described once, in `Selection`, and both saving and previewing put it into their own bodies,
 * so a preview can be asked for with the same choice that is saved later. `preview` hands on the
 * reply with its meta part; the other calls unwrap the data or, for deletion, drop it.
 */
#include "Vantile/admin/AdminGalleriesAPI.h"

using namespace Qt::StringLiterals;

void AdminGalleriesAPI::Selection::fields(Coder& c) {
    c.optional("filterTags", filterTags);
    c.optional("combineTags", combineTags);
    c.optional("projectIds", projectIds);
    c.optional("projectSort", projectSort);
    c.optional("filterMode", filterMode);
    c.optional("vectorQuery", vectorQuery);
    c.optional("similarityThreshold", similarityThreshold);
    c.optional("timeFilter", timeFilter);
    c.optional("dateRange", dateRange);
    c.optional("favorite", favorite);
    c.optional("test", test);
}

void AdminGalleriesAPI::UpsertRequest::fields(Coder& c) {
    c.optional("id", id);
    c.optional("projectType", projectType);
    c.optional("name", name);
    c.optional("translations", translations);
    c.optional("emoji", emoji);
    c.optional("pin", pin);
    c.optional("published", published);
    c.optional("author", author);
    c.optional("authorUrl", authorUrl);
    // Called directly and not as a member named "selection", so its members lie beside "name" and
    // "pin"; none of them may share a name with those above.
    selection.fields(c);
}

void AdminGalleriesAPI::PreviewRequest::fields(Coder& c) {
    c.required("projectType", projectType);
    selection.fields(c);
    c.required("limit", limit);
    c.optional("offset", offset);
}

Task<JSONValue> AdminGalleriesAPI::create(const UpsertRequest& request) const {
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/galleries/create"_s, request));
}

Task<JSONValue> AdminGalleriesAPI::update(const UpsertRequest& request,
                                          const std::optional<UpsertRequest>& before) const {
    // With a former `pin` of true and a present one of false, the body holds "pin": false and the
    // id. `translations` counts as one member, so a single new text sends the whole map.
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/galleries/update"_s, changesSince(before, request)));
}

Task<> AdminGalleriesAPI::delete_(const QString& id) const {
    return sendDeletion(client, u"admin/galleries/delete"_s, id);
}

auto AdminGalleriesAPI::preview(const PreviewRequest& request) const -> Task<DataAndMeta<std::vector<V2Project>>> {
    return client.postAsAdmin<std::vector<V2Project>>(u"admin/galleries/preview"_s, request);
}

Task<JSONValue> AdminGalleriesAPI::autoTranslate(const AutoTranslateRequest& request) const {
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/galleries/autoTranslate"_s, request));
}

Task<JSONValue> AdminGalleriesAPI::retranslate(const BatchRequest& request) const {
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/galleries/retranslate"_s, request));
}

Task<JSONValue> AdminGalleriesAPI::reembed(const BatchRequest& request) const {
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/galleries/reembed"_s, request));
}
