// What the admin console does with projects and their uploads.

#include "tools/backend/Call.h"

#include <QUuid>

#include <algorithm>
#include <map>

using namespace Qt::StringLiterals;

namespace {

// Projects that are not published lie in a list of their own, which the catalogue does not show; font pairs and the
// like in another one.
const QStringList lists{u"drafts"_s, u"components"_s, u"projects"_s};

// Returns the list itself, not a copy, so callers can change it. An id that is in none of the
// lists yields the published projects, and it is then up to placeOf() to deal with the missing id.
QJsonArray& listWith(Call& call, const QString& id) {
    for (const QString& name : lists) {
        QJsonArray& list = call.records[name];
        if (std::ranges::any_of(list, [&](const QJsonValue& each) { return each[u"_id"] == id; })) return list;
    }
    return call.records[u"projects"_s];
}

// Hands out a copy. Changes count only once they go through store(), which also picks the list.
QJsonObject project(Call& call) {
    const QString id = call.body[u"id"].toString();
    const QJsonArray& list = listWith(call, id);
    return list[placeOf(list, id)].toObject();
}

void removeFrom(QJsonArray& list, const QJsonValue& id) {
    // Runs from the end, because removeAt() moves the later entries down and a forward loop would
    // skip one.
    for (qsizetype i = list.size() - 1; i >= 0; --i) {
        if (list[i][u"_id"] == id) list.removeAt(i);
    }
}

// Puts the project, changed or new, into the list that it belongs to.
QJsonObject store(Call& call, QJsonObject project) {
    // Taken out of all three lists first, since a change of "published" or "projectType" may move
    // the project. Without this it would lie in two lists at once.
    for (const QString& name : lists)
        removeFrom(call.records[name], project.value(u"_id"));
    const bool isPublished = project.value(u"published").toBool();
    // A published project has no date to wait for and keeps its first publishedAt through later
    // edits. Taking it back to the drafts drops that date, so publishing again sets a new one.
    if (isPublished) {
        project.remove(u"scheduledAt");
        if (!project.contains(u"publishedAt")) project[u"publishedAt"] = now();
    } else {
        project.remove(u"publishedAt");
    }
    project[u"updatedAt"] = now();
    // A project without a type counts as a template. Unpublished ones go to the drafts whatever
    // their type is.
    const bool isTemplate = project.value(u"projectType").toString(u"template"_s) == u"template";
    call.records[!isPublished ? u"drafts"_s : isTemplate ? u"projects"_s : u"components"_s].prepend(project);
    return project;
}

Answer list(Call& call) {
    const QJsonObject& body = call.body;
    const QString state = body[u"scheduleState"].toString(u"all"_s);
    // "updatedAtDesc", "scheduledAtAsc" …
    const QString sort = body[u"sort"].toString(u"updatedAtDesc"_s);
    // Cuts behind "At": "scheduledAtAsc" gives "scheduledAt", the member to sort by. The search
    // minds the case, so the "at" in "updated" does not match.
    const QString key = sort.left(sort.indexOf(u"At") + 2);

    // Keeps projects of the same date side by side. Dates are compared as text, which works as
    // long as their text order is their order in time.
    std::multimap<QString, QJsonObject> found; // by date
    for (const QString& name : lists) {
        for (const auto& each : call.records[name]) {
            const QString scheduled = each[u"scheduledAt"].toString();
            // "unscheduled" wants no date, and states other than "all" want one. "due" asks in the
            // next condition that the date has also come.
            const bool hasState = state == u"all" || (state == u"unscheduled") == scheduled.isEmpty();
            if (hasState && (state != u"due" || scheduled <= now()) &&
                (!body.contains(u"published") || body[u"published"].toBool() == each[u"published"].toBool()) &&
                (!body.contains(u"projectType") || body[u"projectType"] == each[u"projectType"]) &&
                (!body.contains(u"platform") || each[u"availablePlatforms"].toArray().contains(body[u"platform"])))
                found.emplace(each[key].toString(each[u"createdAt"].toString()), shown(each.toObject()));
        }
    }
    QJsonArray projects;
    // The map runs from old to new. Appending keeps that order and prepending turns it round, for
    // equal dates too.
    for (const auto& [_, project] : found)
        sort.endsWith(u"Asc") ? projects.append(project) : projects.prepend(project);
    return page(call, projects);
}

Answer update(Call& call) {
    QJsonObject changed = project(call);
    // A null removes the member, a value replaces it, and what is not named stays. "id" only says
    // which project is meant, as records carry "_id".
    for (auto each = call.body.begin(); each != call.body.end(); ++each) {
        if (each.value().isNull()) {
            changed.remove(each.key());
        } else if (each.key() != u"id") {
            changed[each.key()] = each.value();
        }
    }
    // The answer is read from the stored project, which may have moved to another list if
    // "published" was among the changes.
    const QJsonObject stored = store(call, changed);
    return {QJsonObject{{u"updated"_s, true},
                        {u"imageUrl"_s, stored[u"imageUrl"]},
                        {u"previewUrl"_s, stored[u"previewUrl"]},
                        {u"availablePlatforms"_s, stored[u"availablePlatforms"]}}};
}

Answer publish(Call& call) {
    QJsonObject changed = project(call);
    changed[u"published"] = true;
    return {shown(store(call, changed))};
}

// At noon, a date of 11:00 publishes at once and store() drops the date again. A date of 13:00
// puts the project among the drafts, even if it was published before, and it loses its
// publishedAt.
Answer schedule(Call& call) {
    QJsonObject changed = project(call);
    // A moment that is over has come.
    changed[u"published"] = call.body[u"scheduledAt"].toString() <= now();
    changed[u"scheduledAt"] = call.body[u"scheduledAt"];
    return {shown(store(call, changed))};
}

Answer unschedule(Call& call) {
    QJsonObject changed = project(call);
    changed.remove(u"scheduledAt");
    return {shown(store(call, changed))};
}

Answer remove(Call& call) {
    const QString id = call.body[u"id"].toString();
    QJsonArray& list = listWith(call, id);
    list.removeAt(placeOf(list, id));
    return {};
}

Answer removePlatform(Call& call) {
    QJsonObject changed = project(call);
    QJsonArray platforms;
    for (const auto& platform : changed.value(u"availablePlatforms").toArray()) {
        if (platform != call.body[u"platform"]) platforms.append(platform);
    }
    changed[u"availablePlatforms"] = platforms;
    return {shown(store(call, changed))};
}

// Changes only the copy it was given, and the caller puts it back. Each start counts as an
// attempt.
QJsonObject begun(QJsonObject upload) {
    upload[u"status"] = u"processing"_s;
    upload[u"attempts"] = upload.value(u"attempts").toInteger() + 1;
    stamp(upload, {"processingStartedAt", "updatedAt"});
    return upload;
}

// Makes the project. One that is new borrows its pictures.
QJsonObject finished(Call& call, QJsonObject upload) {
    const QJsonObject fields = upload.value(u"project").toObject();
    // A form with a targetProjectId brings a file for an existing project. Otherwise the upload's
    // own id becomes that of the project.
    const bool isNew = !fields.contains(u"targetProjectId");
    const QJsonValue id = isNew ? upload.value(u"_id") : fields[u"targetProjectId"];
    // project() finds its record by the "id" in the body, so it needs a call that carries this
    // one.
    Call target = call.with({{u"id"_s, id}});
    const QJsonArray& others = call.records[u"projects"_s];
    // The count of uploads picks the project to borrow from, so that neighbours differ: with 3
    // projects, upload 7 takes the one at index 1 and upload 8 the one at index 2.
    QJsonObject changed =
        isNew ? others[call.records[u"uploads"_s].size() % others.size()].toObject() : project(target);
    // Only what the form names is taken over. The rest stays as it was borrowed or stored.
    for (const char* key : {"projectType", "paid", "published", "test", "author", "authorUrl", "tags"}) {
        if (fields.contains(QLatin1String(key))) changed[QLatin1String(key)] = fields[QLatin1String(key)];
    }
    changed[u"_id"] = id;
    if (isNew) {
        stamp(changed, {"createdAt"});
        changed[u"availablePlatforms"] = QJsonArray{fields[u"targetPlatform"].toString(u"ios"_s)};
        // A borrowed date has to go, because store() sets one only where none is present.
        changed.remove(u"publishedAt");
    }
    const QString platform = fields[u"targetPlatform"].toString(u"ios"_s);
    // A new project starts without files, as the borrowed ones belong to another. An existing one
    // keeps those of its other platforms.
    QJsonObject files = isNew ? QJsonObject() : changed.value(u"projectFiles").toObject();
    files[platform] =
        QJsonObject{{u"url"_s, changed[u"projectUrl"]}, {u"originalName"_s, upload.value(u"file")[u"originalName"]}};
    changed[u"projectFiles"] = files;
    // Stored before the upload is marked as done, since the result needs the picture's address
    // from the stored project.
    const QJsonObject made = store(call, changed);

    upload[u"status"] = u"succeeded"_s;
    upload[u"result"] = QJsonObject{{u"projectId"_s, id}, {u"imageUrl"_s, made[u"imageUrl"]}};
    stamp(upload, {"processingFinishedAt", "updatedAt"});
    return upload;
}

// Each look takes an upload a step further.
Answer uploadDetails(Call& call) {
    QJsonArray& uploads = call.records[u"uploads"_s];
    const qsizetype place = placeOf(uploads, call.body[u"uploadId"].toString());
    // Copied before the step is made, so the answer shows the state from before it. One look
    // returns "pending" and starts the work, the next returns "processing" and finishes it, and
    // the third returns "succeeded". An upload without readyForProcessingAt stays pending however
    // often it is looked at.
    const QJsonObject upload = uploads[place].toObject();
    if (upload[u"status"] == u"processing"_s) {
        uploads[place] = finished(call, upload);
    } else if (upload[u"status"] == u"pending"_s && upload.contains(u"readyForProcessingAt")) {
        uploads[place] = begun(upload);
    }
    QJsonObject details = upload;
    details[u"uploadId"] = upload[u"_id"];
    details.remove(u"_id");
    details.remove(u"kind");
    return {details};
}

Answer listUploads(Call& call) {
    QJsonArray rows;
    for (const auto& upload : call.records[u"uploads"_s]) {
        if (call.body.contains(u"status") && call.body[u"status"] != upload[u"status"]) continue;
        // The platform stands in the form that was sent with the upload, not in the upload itself.
        if (call.body.contains(u"platform") && call.body[u"platform"] != upload[u"project"][u"targetPlatform"])
            continue;
        QJsonObject row;
        for (const char* key : {"_id", "kind", "status", "createdAt", "updatedAt", "file"})
            row[QLatin1String(key)] = upload[QLatin1String(key)];
        rows.append(row);
    }
    return page(call, rows);
}

Answer prepareUpload(Call& call) {
    const QString id = QUuid::createUuid().toString(QUuid::Id128).left(24);
    const QString kind = call.body[u"kind"].toString(u"project-create"_s);
    QJsonObject file;
    for (const char* key : {"originalName", "mimeType", "size"})
        file[QLatin1String(key)] = call.body[QLatin1String(key)];
    // The whole form is kept under "project", from where finished() later takes its fields. There
    // is no readyForProcessingAt yet, so nothing moves until makeReady() has run.
    call.records[u"uploads"_s].prepend(QJsonObject{{u"_id"_s, id},
                                                   {u"kind"_s, kind},
                                                   {u"status"_s, u"pending"_s},
                                                   {u"sourceType"_s, u"disk-staging"_s},
                                                   {u"project"_s, call.body},
                                                   {u"attempts"_s, 0},
                                                   {u"createdAt"_s, now()},
                                                   {u"updatedAt"_s, now()},
                                                   {u"file"_s, file}});
    // The address to send the file to is built from the Host header, that is, from the name under
    // which the client reached this server.
    return {QJsonObject{
        {u"uploadId"_s, id},
        {u"status"_s, u"pending"_s},
        {u"uploadMethod"_s, u"PUT"_s},
        {u"uploadUrl"_s, u"http://"_s + QString::fromUtf8(call.headers[QByteArray("host")]) + u"/uploads/"_s + id},
        {u"uploadHeaders"_s, QJsonObject{{u"Content-Type"_s, u"application/octet-stream"_s}}},
        {u"expiresAt"_s, currentTime().addSecs(3600).toString(Qt::ISODate)}}};
}

void makeReady(Call& call, const QJsonValue& id) {
    QJsonArray& uploads = call.records[u"uploads"_s];
    const qsizetype place = placeOf(uploads, id.toString());
    QJsonObject upload = uploads[place].toObject();
    // Serves a first upload and a repeated one alike. The new date is what uploadDetails() waits
    // for, and an error from an earlier try is cleared.
    upload[u"status"] = u"pending"_s;
    stamp(upload, {"readyForProcessingAt", "updatedAt"});
    upload.remove(u"error");
    uploads[place] = upload;
}

Answer completeUpload(Call& call) {
    makeReady(call, call.body[u"uploadId"]);
    return {QJsonObject{{u"uploadId"_s, call.body[u"uploadId"]}, {u"status"_s, u"pending"_s}, {u"enqueued"_s, true}}};
}

// What has failed about the project or upload is as if it had just begun.
bool beginAgain(Call& call, const QJsonValue& entityId) {
    bool hasFailed = false;
    // Going through the array yields references to its entries even with a plain `auto`, so the
    // assignment at the end of the loop changes the stored task.
    for (auto each : call.records[u"tasks"_s]) {
        QJsonObject task = each.toObject();
        if (task[u"entityId"] != entityId || task[u"status"] != u"failed"_s) continue;
        hasFailed = true;
        task[u"status"] = u"pending"_s;
        task.remove(u"error");
        task.remove(u"finishedAt");
        stamp(task, {"updatedAt"});
        each = task;
    }
    return hasFailed;
}

Answer reindex(Call& call) {
    const QJsonArray ids = call.body[u"ids"].toArray();
    for (const auto& id : ids) {
        // Failed tasks of the project are revived. Only if there are none does it get a new one.
        if (beginAgain(call, id)) continue;
        QJsonObject task{{u"taskId"_s, u"task-"_s + QUuid::createUuid().toString(QUuid::Id128).left(8)},
                         {u"taskType"_s, u"project-embed"_s},
                         {u"entityType"_s, u"project"_s},
                         {u"entityId"_s, id},
                         {u"queue"_s, u"embeddings"_s},
                         {u"status"_s, u"pending"_s},
                         {u"attempts"_s, 0}};
        stamp(task, {"createdAt", "updatedAt"});
        call.records[u"tasks"_s].prepend(task);
    }
    return {QJsonObject{{u"processed"_s, ids.size()}}};
}

// A design that somebody has offered waits among the projects until an editor publishes it.
Answer takeOffer(Call& call) {
    // The form names neither a target project nor a platform, so finished() makes a new project,
    // for "ios". Being unpublished, it goes to the drafts.
    Call form = call.with({{u"projectType"_s, u"template"_s},
                           {u"published"_s, false},
                           {u"author"_s, call.body[u"author"]},
                           {u"authorUrl"_s, call.body[u"authorUrl"]},
                           {u"originalName"_s, u"Offered.pellamproj"_s}});
    const QString id = prepareUpload(form).data[u"uploadId"].toString();
    QJsonArray& uploads = call.records[u"uploads"_s];
    // Does in one go what otherwise takes completeUpload() and several looks by uploadDetails(),
    // as nobody watches this upload.
    const QJsonObject upload = begun(uploads[placeOf(uploads, id)].toObject());
    const QJsonObject done = finished(call, upload);
    call.records[u"uploads"_s][placeOf(call.records[u"uploads"_s], id)] = done;
    // A new project has the id of its upload, so the one serves as the other here.
    return {QJsonObject{{u"projectId"_s, id}}};
}

Answer retryUploads(Call& call) {
    const QJsonArray ids = call.body[u"uploadIds"].toArray();
    // Both the upload and the failed tasks that name it have to be reset.
    for (const auto& id : ids) {
        makeReady(call, id);
        beginAgain(call, id);
    }
    return {QJsonObject{{u"retried"_s, ids.size()}}};
}

const Calls calls{
    {"admin/projects/list", list},
    {"admin/projects/get", [](Call& call) { return Answer{shown(project(call))}; }},
    {"admin/projects/update", update},
    {"admin/projects/publishNow", publish},
    {"admin/projects/schedule", schedule},
    {"admin/projects/unschedule", unschedule},
    {"admin/projects/delete", remove},
    {"admin/projects/removePlatform", removePlatform},
    {"admin/projects/reindex", reindex},

    {"projects/offer", takeOffer},
    {"admin/projects/uploads/list", listUploads},
    {"admin/projects/uploads/get", uploadDetails},
    {"admin/projects/uploads/prepare", prepareUpload},
    {"admin/projects/uploads/complete", completeUpload},
    {"admin/projects/uploads/retry", retryUploads},
};

} // namespace

void publishDue(Call& call) {
    // Set on the first call and then kept. Drafts whose date was over by then stay drafts. Only
    // dates between this moment and now lead to publishing.
    static const QString start = now();
    // A copy, because store() takes projects out of the drafts while this loop runs.
    const QJsonArray drafts = call.records[u"drafts"_s];
    for (const auto& draft : drafts) {
        const QString day = draft[u"scheduledAt"].toString();
        if (day.isEmpty() || day < start || day > now()) continue;
        QJsonObject project = draft.toObject();
        project[u"published"] = true;
        // Drops scheduledAt and moves the project out of the drafts, so the next call does not
        // meet it again.
        store(call, project);
    }
}
