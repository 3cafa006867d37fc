/*
 * Turns feed configs and their requests into JSON members and back, and sends them to the admin
 * calls of the backend. The `fields` methods name the members for `Coder`, which uses the same
 * list for reading and writing; two helpers treat types whose text may be unknown. The calls
 * unwrap the reply with `dataOf`, except the deletion, which goes through `sendDeletion`.
 */
#include "Vantile/admin/AdminFeedConfigsAPI.h"

using namespace Qt::StringLiterals;

namespace {

// Rows of tags used to have another name.
void layoutType(Coder& c, AdminFeedConfigsAPI::ContentType& type) {
    // Set beforehand for writing; when reading, `required` replaces it with the text found.
    QString name = rawValue(type);
    c.required("type", name);
    if (c.isWriting()) return;
    // An old "tagsHorizontal" is read as `tag` and so goes out as "tag" when the config is written
    // again.
    const auto known = fromRawValue<AdminFeedConfigsAPI::ContentType>(name == u"tagsHorizontal" ? u"tag"_s : name);
    // Unlike an unknown project type, this stops the reading, since `type` has no value for none.
    if (!known) throw c.corrupted(u"Unsupported feed config layout type: "_s + name, "type");
    type = *known;
}

// A type that this version does not know is none.
void knownProjectType(Coder& c, std::optional<V2ProjectType>& type) {
    std::optional<QString> name;
    if (type) name = rawValue(*type);
    c.optional("projectType", name);
    if (c.isReading()) type = fromRawValue<V2ProjectType>(name.value_or(QString()));
}

} // namespace

void AdminFeedConfigsAPI::ContentConfig::fields(Coder& c) {
    c.optional("id", id);
    c.optional("ids", ids);
}

void AdminFeedConfigsAPI::ContentLayoutItem::fields(Coder& c) {
    c.required("id", id);
    layoutType(c, type);
    c.optional("config", config);
}

void AdminFeedConfigsAPI::FeedConfig::fields(Coder& c) {
    // The record's key is "_id" here but "id" in `UpdateRequest`, so the two are not
    // interchangeable as JSON.
    c.required("_id", id);
    c.required("name", name);
    c.required("lang", lang);
    knownProjectType(c, projectType);
    c.optional("isActive", isActive);
    c.optional("main", main);
    c.optional("test", test);
    c.optional("contentLayout", contentLayout);
    c.optional("createdAt", createdAt);
    c.optional("updatedAt", updatedAt);
}

void AdminFeedConfigsAPI::CreateRequest::fields(Coder& c) {
    c.required("name", name);
    c.required("lang", lang);
    c.required("projectType", projectType);
    c.required("isActive", isActive);
    c.required("main", main);
    c.required("test", test);
    c.required("contentLayout", contentLayout);
}

void AdminFeedConfigsAPI::UpdateRequest::fields(Coder& c) {
    c.required("id", id);
    c.optional("name", name);
    c.optional("lang", lang);
    c.optional("projectType", projectType);
    c.optional("isActive", isActive);
    c.optional("main", main);
    c.optional("test", test);
    c.optional("contentLayout", contentLayout);
}

auto AdminFeedConfigsAPI::getAll() const -> Task<std::vector<FeedConfig>> {
    return dataOf(client.postAsAdmin<std::vector<FeedConfig>>(u"admin/feed/configs/getAll"_s, EmptyBody()));
}

Task<JSONValue> AdminFeedConfigsAPI::create(const CreateRequest& request) const {
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/feed/configs/create"_s, request));
}

Task<JSONValue> AdminFeedConfigsAPI::update(const UpdateRequest& request,
                                            const std::optional<UpdateRequest>& before) const {
    // `changesSince` compares whole members: one altered item in `contentLayout` sends the
    // complete list.
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/feed/configs/update"_s, changesSince(before, request)));
}

Task<> AdminFeedConfigsAPI::delete_(const QString& id) const {
    return sendDeletion(client, u"admin/feed/configs/delete"_s, id);
}
