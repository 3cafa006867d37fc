/*
 * Sends the admin commands for tags. Creating and updating share one body type, whose fields
 * method names the keys. An update goes through changesSince first and a deletion through
 * sendDeletion, while the others post their request as it is. Apart from the deletion, the
 * commands give back the data of the answer as a JSONValue.
 */
#include "Vantile/admin/AdminTagsAPI.h"

using namespace Qt::StringLiterals;

void AdminTagsAPI::UpsertRequest::fields(Coder& c) {
    c.optional("id", id);
    c.optional("projectType", projectType);
    c.optional("name", name);
    c.optional("translations", translations);
    c.optional("emoji", emoji);
    c.optional("colorText", colorText);
    c.optional("colorBackground", colorBackground);
    c.optional("hidden", hidden);
}

Task<JSONValue> AdminTagsAPI::create(const UpsertRequest& request) const {
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/tags/create"_s, request));
}

Task<JSONValue> AdminTagsAPI::update(const UpsertRequest& request, const std::optional<UpsertRequest>& before) const {
    // With an empty before there is no earlier state to compare with.
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/tags/update"_s, changesSince(before, request)));
}

Task<> AdminTagsAPI::delete_(const QString& id) const {
    return sendDeletion(client, u"admin/tags/delete"_s, id);
}

Task<JSONValue> AdminTagsAPI::autoTranslate(const AutoTranslateRequest& request) const {
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/tags/autoTranslate"_s, request));
}

Task<JSONValue> AdminTagsAPI::retranslate(const BatchRequest& request) const {
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/tags/retranslate"_s, request));
}
