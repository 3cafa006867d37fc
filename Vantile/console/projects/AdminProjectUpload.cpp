/*
 * Sends new projects and changes to the backend, one file after the other. Each file is prepared,
 * transferred and completed in turn, and the replies are gathered in one outcome. The details
 * travel with the first file; without a file they go out as a plain update. A creation with two
 * files has to wait for the first to be worked on, since only its result names the project. An
 * update takes platforms away last, once the new files are known to have arrived.
 */
#include "Vantile/console/projects/AdminProjectUpload.h"

#include "Vantile/backend/AdminAPIProvider.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/URL.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using Fields = AdminProjectsAPI::Fields;
using Selections = std::vector<AdminPlatformUploadSelection>;

// Looking every 3 for at most 1800 makes no more than about 600 looks at an upload. The limit
// holds for each upload by itself, not for all of them together.
constexpr double pauseBetweenLooks = 3, longestWork = 30 * 60;

Error failure(const QString& message) {
    return {u"AdminProjectUpload"_s, 0, message};
}

Error failure(const char* message, const QString& uploadId) {
    return failure(format(localized(QString::fromLatin1(message)), {uploadId}));
}

Value listOf(const std::vector<qint64>& numbers) {
    std::vector<Value> entries(numbers.begin(), numbers.end());
    return Value::list(entries);
}

// The type and the three flags are sent each time, but texts and tags only if there are any. An
// author of nothing but spaces is trimmed to nothing and left out.
Fields fieldsOf(const AdminProjectCreation& creation) {
    const AdminUploadMetadataInput& metadata = creation.metadata;
    Fields fields{{u"projectType"_s, rawValue(creation.projectType)},
                  {u"paid"_s, metadata.paid},
                  {u"published"_s, metadata.published},
                  {u"test"_s, metadata.test}};
    if (const QString author = metadata.author.trimmed(); !author.isEmpty()) fields[u"author"_s] = author;
    if (const QString link = metadata.authorUrl.trimmed(); !link.isEmpty()) fields[u"authorUrl"_s] = link;
    if (!metadata.tags.empty()) fields[u"tags"_s] = listOf(metadata.tags);
    return fields;
}

// The file for iOS comes first, whatever was chosen first.
Selections inOrder(Selections selections) {
    // The order decides which file carries the details, and in a creation which one brings the
    // project into being.
    std::ranges::sort(selections, {}, &AdminPlatformUploadSelection::platform);
    return selections;
}

// The fields are taken by value, since what describes the file is added to them here.
Task<V2UploadEnqueuedResponse> upload(AdminPlatformUploadSelection selection, const char* kind, Fields fields) {
    const QUrl file = selection.fileURL;
    // The size is read before the first request, so a file that has gone fails before the backend
    // has prepared anything for it.
    const auto size = FileManager::fileSize(file);
    if (!size) throw failure(format(localized("admin.projects.upload.error.fileGone"), {lastPathComponent(file)}));
    fields[u"kind"_s] = kind;
    fields[u"targetPlatform"_s] = rawValue(selection.platform);
    fields[u"originalName"_s] = lastPathComponent(file);
    fields[u"size"_s] = *size;
    fields[u"mimeType"_s] = "application/octet-stream";
    // Each step needs the answer of the one before: the prepared upload says how the file is to be
    // sent, and its id and the etag of the transfer complete it.
    const V2PreparedUploadResponse prepared = co_await adminProjects().prepareUpload(fields);
    const auto etag = co_await adminProjects().uploadFile(file, prepared);
    co_return co_await adminProjects().completeUpload(prepared.uploadId, etag);
}

void add(const V2UploadEnqueuedResponse& reply, AdminProjectUploadOutcome& outcome) {
    outcome.uploadIds.push_back(reply.uploadId);
    // One reply that is not enqueued settles it for the whole outcome: true, false, true gives
    // false.
    outcome.enqueued = outcome.enqueued && reply.enqueued;
}

// Further files of a project. What was said about it has gone with the first one.
Task<> uploadRest(Selections selections, QString projectId, AdminProjectUploadOutcome& outcome) {
    // Starts at 1 because the caller has already sent the first file with the details. With a
    // single file nothing happens here.
    for (std::size_t i = 1; i < selections.size(); ++i)
        add(co_await upload(selections[i], "project-update", {{u"targetProjectId"_s, projectId}}), outcome);
}

// Until the backend has done its work.
Task<V2UploadDetails> finished(QString uploadId) {
    const double end = Clock::current().mediaTime() + longestWork;
    // The first look comes at once, so work that is already done costs no pause. A status that is
    // neither success nor failure means another round.
    while (Clock::current().mediaTime() < end) {
        const V2UploadDetails details = co_await adminProjects().uploadDetails(uploadId);
        if (details.status == V2UploadStatus::succeeded) co_return details;
        if (details.status == V2UploadStatus::failed)
            throw failure(details.error ? details.error->message : u"Upload %1 failed."_s.arg(uploadId));
        co_await Task<>::sleep(pauseBetweenLooks);
    }
    // Only the waiting ends here; the upload itself is not called off.
    throw failure("admin.projects.upload.error.timeout", uploadId);
}

Task<> removePlatforms(QString projectId, std::set<V2ProjectPlatform> platforms) {
    // By name: Android first.
    for (auto platform = platforms.rbegin(); platform != platforms.rend(); ++platform)
        co_await adminProjects().removePlatform(projectId, *platform);
}

} // namespace

AdminProjectsAPI adminProjects() {
    return {AdminAPIProvider::shared().makeClient()};
}

// What the project leaves open counts as false, published included, although a blank input starts
// with published set to true.
AdminUploadMetadataInput metadataOf(const V2Project& project) {
    return {.tags = project.tags.value_or(std::vector<qint64>()),
            .paid = project.paid.value_or(false),
            .published = project.published.value_or(false),
            .test = project.test.value_or(false),
            .author = project.author.value_or(QString()),
            .authorUrl = project.authorUrl.value_or(QString())};
}

// What is there, less the removals, plus the chosen files. With iOS there and marked for removal
// and a file chosen for Android, Android is left. The difference needs both sides sorted, which
// sets are.
std::set<V2ProjectPlatform> AdminProjectUpdate::remainingPlatforms() const {
    std::set<V2ProjectPlatform> remaining;
    std::ranges::set_difference(currentPlatforms, removals, std::inserter(remaining, remaining.end()));
    for (const auto& selection : selections)
        remaining.insert(selection.platform);
    return remaining;
}

Fields AdminProjectUpdate::changedFields() const {
    Fields fields;
    // Only members that differ get into the fields. Texts are compared trimmed, so a space added
    // at the end is no change.
    const auto compare = [&](const QString& key, const auto& before, const auto& now) {
        if (before != now) fields[key] = now;
    };
    compare(u"projectType"_s, rawValue(initialProjectType), rawValue(projectType));
    compare(u"paid"_s, initialMetadata.paid, metadata.paid);
    compare(u"published"_s, initialMetadata.published, metadata.published);
    compare(u"test"_s, initialMetadata.test, metadata.test);
    compare(u"author"_s, initialMetadata.author.trimmed(), metadata.author.trimmed());
    compare(u"authorUrl"_s, initialMetadata.authorUrl.trimmed(), metadata.authorUrl.trimmed());
    // A text that is gone is null, not an empty one.
    for (auto& [key, value] : fields) {
        // An author who was wiped out differs from before and stands here as an empty text, which
        // becomes null.
        if (value == Value(QString())) value = {};
    }
    // Tags are added after that loop, so a list that was emptied goes out as an empty list. The
    // order counts: 1, 2 and 2, 1 are different.
    if (initialMetadata.tags != metadata.tags) fields[u"tags"_s] = listOf(metadata.tags);
    return fields;
}

// Needs at least one file, as the first is taken unasked; the sheet's canSubmit sees to that.
Task<AdminProjectUploadOutcome> sendToCatalogue(AdminProjectCreation creation) {
    const Selections selections = inOrder(creation.selections);
    AdminProjectUploadOutcome outcome;
    add(co_await upload(selections.front(), "project-create", fieldsOf(creation)), outcome);
    if (selections.size() == 1) co_return outcome;

    // The others need the project's id, which it gets when the first file is worked on.
    const QString first = outcome.uploadIds.front();
    // A file that is not in the queue may not be worked on, and waiting for it could use up the
    // whole time limit.
    if (!outcome.enqueued) throw failure("admin.projects.upload.error.deferredBlocked", first);
    const V2UploadDetails details = co_await finished(first);
    // An upload can succeed without a result, and then there is no id to send the other files to.
    if (!details.result) throw failure("admin.projects.upload.error.missingProjectId", first);
    co_await uploadRest(selections, details.result->projectId, outcome);
    co_return outcome;
}

Task<AdminProjectUploadOutcome> sendToCatalogue(AdminProjectUpdate update) {
    // Tested before anything is sent, so a refused update leaves the project as it was.
    if (update.remainingPlatforms().empty()) throw failure(localized("admin.projects.upload.keepAtLeastOnePlatform"));
    const Selections selections = inOrder(update.selections);
    Fields changes = update.changedFields();
    AdminProjectUploadOutcome outcome;
    if (!selections.empty()) {
        // The details ride along with the first file, so no separate update is sent when there are
        // files.
        changes[u"targetProjectId"_s] = update.projectId;
        add(co_await upload(selections.front(), "project-update", changes), outcome);
        co_await uploadRest(selections, update.projectId, outcome);
        // Without removals nothing depends on the uploads being worked on, so their ids are handed
        // back to be watched.
        if (update.removals.empty()) co_return outcome;
        // The last file must not go before the new one is there.
        if (!outcome.enqueued) throw failure("admin.projects.upload.error.deferredBlocked", outcome.uploadIds.back());
        for (const QString& uploadId : outcome.uploadIds)
            co_await finished(uploadId);
    } else if (!changes.empty()) {
        changes[u"id"_s] = update.projectId;
        co_await adminProjects().update(changes);
    }
    // By now each new file has been waited for. The empty outcome tells the caller that there is
    // no upload left to watch.
    co_await removePlatforms(update.projectId, update.removals);
    co_return AdminProjectUploadOutcome();
}
