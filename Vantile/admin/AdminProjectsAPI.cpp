/*
 * Lists, reads, changes, schedules and deletes projects through the admin calls. Calls on a single
 * project share `AdminIdRequest` where the id is enough and have their own type where a date or
 * platform comes along. Replies are unwrapped with `dataOf`, except that `list` keeps the meta
 * part and a deletion gives no data. Nothing is stored here between calls, so a caller that shows
 * a project has to take its new state from a reply or fetch it again.
 */
#include "Vantile/admin/AdminProjectsAPI.h"

using namespace Qt::StringLiterals;

void AdminProjectsAPI::AdminListRequest::fields(Coder& c) {
    c.optional("published", published);
    c.optional("scheduleState", scheduleState);
    c.optional("scheduledFrom", scheduledFrom);
    c.optional("scheduledTo", scheduledTo);
    c.optional("sort", sort);
    c.optional("projectType", projectType);
    c.optional("platform", platform);
    // The limit is required, unlike the filters, so the caller must choose one: it starts at 0.
    c.required("limit", limit);
    c.optional("offset", offset);
}

void AdminProjectsAPI::ScheduleRequest::fields(Coder& c) {
    c.required("id", id);
    c.required("scheduledAt", scheduledAt);
}

void AdminProjectsAPI::RemovePlatformRequest::fields(Coder& c) {
    c.required("id", id);
    c.required("platform", platform);
}

void AdminProjectsAPI::ReindexRequest::fields(Coder& c) {
    c.required("ids", ids);
    c.optional("payloadOnly", payloadOnly);
}

auto AdminProjectsAPI::list(const AdminListRequest& request) const -> Task<DataAndMeta<Projects>> {
    return client.postAsAdmin<Projects>(u"admin/projects/list"_s, request);
}

Task<V2Project> AdminProjectsAPI::get(const QString& id) const {
    return dataOf(client.postAsAdmin<V2Project>(u"admin/projects/get"_s, AdminIdRequest{id}));
}

Task<V2ProjectUpdatedResponse> AdminProjectsAPI::update(const Fields& fields) const {
    // Nothing is compared here, unlike the updates of feeds and galleries: the map goes out as the
    // caller made it.
    return dataOf(client.postAsAdmin<V2ProjectUpdatedResponse>(u"admin/projects/update"_s, fields));
}

Task<JSONValue> AdminProjectsAPI::publishNow(const QString& id) const {
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/projects/publishNow"_s, AdminIdRequest{id}));
}

Task<JSONValue> AdminProjectsAPI::schedule(const QString& id, Date scheduledAt) const {
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/projects/schedule"_s, ScheduleRequest{id, scheduledAt}));
}

Task<JSONValue> AdminProjectsAPI::unschedule(const QString& id) const {
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/projects/unschedule"_s, AdminIdRequest{id}));
}

Task<> AdminProjectsAPI::delete_(const QString& id) const {
    return sendDeletion(client, u"admin/projects/delete"_s, id);
}

Task<V2Project> AdminProjectsAPI::removePlatform(const QString& id, V2ProjectPlatform platform) const {
    return dataOf(
        client.postAsAdmin<V2Project>(u"admin/projects/removePlatform"_s, RemovePlatformRequest{id, platform}));
}

Task<JSONValue> AdminProjectsAPI::reindex(const std::vector<QString>& ids, std::optional<bool> payloadOnly) const {
    // `payloadOnly` stays empty if the caller gave none, which is kept apart from false.
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/projects/reindex"_s, ReindexRequest{ids, payloadOnly}));
}
