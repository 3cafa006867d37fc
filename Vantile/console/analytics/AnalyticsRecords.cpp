/*
 * Turns a project's relations and operations into the contents of two cards: count tiles first,
 * then a titled group of rows for each kind of record. addGroup leaves out a kind without records,
 * so the tiles may stand alone. The row functions choose texts and chips, mostly by falling back
 * from the most telling value to a plainer one. Rows of uploads and tasks also get the actions
 * view model, which their retry and reindex buttons call.
 */
#include "Vantile/console/AdminTitles.h"
#include "Vantile/console/analytics/AnalyticsSections.h"
#include "Vantile/console/numbers/AdminStatsParts.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Format.h"

using namespace Qt::StringLiterals;

namespace {

using Relations = ProjectNumbers::Relations;
using Operations = ProjectNumbers::Operations;
using Task = AdminStatsAPI::BackgroundTaskItem;
using Actions = Ref<AdminStatsActionsViewModel>;

// Without arguments the translation is returned as it is and never read as a format, so a percent
// sign in it does no harm.
QString text(const char* key, const std::vector<FormatArgument>& arguments = {}) {
    const QString translated = localized(QString::fromUtf8(key));
    return arguments.empty() ? translated : format(translated, arguments);
}

View chip(const char* key, const UIColor& color) {
    return StatusChip(text(key), color);
}

View countTile(const char* title, qint64 count, const UIColor& tint) {
    return metricTile(title, QString::number(count), tint);
}

// The records under their title, or nothing.
template <class Record>
void addGroup(Views& contents, const char* title, const std::vector<Record>& records, auto row) {
    // Leaves before the caption is made, so no title stands over an empty list. The row argument
    // may be a plain function or a lambda that brings the actions along.
    if (records.empty()) return;
    Views rows{statsCaption(title)};
    for (const Record& record : records)
        rows.push_back(row(record));
    contents.push_back(VStack(Leading, 8, std::move(rows)));
}

// The first chip is always there and tells published from draft; pinned and test appear only when
// set.
View galleryRow(const Relations::GalleryItem& gallery) {
    Views chips{gallery.published ? chip("admin.projects.published", AdminColor::green())
                                  : chip("admin.projectAnalytics.relations.gallery.draft", AdminColor::gray())};
    if (gallery.pin) chips.push_back(chip("admin.projectAnalytics.relations.gallery.pinned", AdminColor::yellow()));
    if (gallery.test) chips.push_back(chip("admin.projects.upload.test", AdminColor::pink()));
    // An absent mode and an empty one are the same here, so no chip without words appears. The
    // mode itself is shown untranslated.
    if (const QString mode = gallery.filterMode.value_or(QString()); !mode.isEmpty())
        chips.push_back(StatusChip(mode, AdminColor::blue()));
    return analyticsListRow(withEmoji(gallery.emoji, gallery.name),
                            text("admin.projectAnalytics.section.surfaces.galleryDetail",
                                 {gallery.projectIdsCount, gallery.filterTagsCount}),
                            std::move(chips));
}

// Two chips are always there, one for active or not, one for main or secondary. The number in the
// detail is the length of the list of matched galleries, so three ids give 3.
View feedConfigRow(const Relations::FeedConfigItem& feed) {
    Views chips{feed.isActive ? chip("admin.feedConfigs.row.active", AdminColor::green())
                              : chip("admin.feedConfigs.row.inactive", AdminColor::gray()),
                feed.main ? chip("admin.feedConfigs.row.main", AdminColor::blue())
                          : chip("admin.projectAnalytics.relations.feedConfig.secondary", AdminColor::gray())};
    if (feed.test) chips.push_back(chip("admin.feedConfigs.row.test", AdminColor::pink()));
    return analyticsListRow(feed.name,
                            text("admin.projectAnalytics.section.surfaces.feedConfigDetail",
                                 {feed.lang.toUpper(), qint64(feed.matchedGalleryIds.size())}),
                            std::move(chips));
}

// Takes the first period it can find: the first of the date ranges, then the single start and end,
// then the name, then a fixed text. Further ranges are not shown. Start and end count only
// together: with a start alone and no ranges, the name is used.
QString promotionPeriodText(const Relations::PromotionItem& promotion) {
    const auto period = [](Date from, Date to) {
        return dateText(from, DateStyle::Medium) + u" — "_s + dateText(to, DateStyle::Medium);
    };
    if (promotion.dateRanges && !promotion.dateRanges->empty())
        return period(promotion.dateRanges->front().startDate, promotion.dateRanges->front().endDate);
    if (promotion.startDate && promotion.endDate) return period(*promotion.startDate, *promotion.endDate);
    return promotion.name.value_or(text("admin.projectAnalytics.relations.promotion.fallback"));
}

View promotionRow(const Relations::PromotionItem& promotion) {
    Views chips{promotion.isActive ? chip("admin.promotions.row.active", AdminColor::green())
                                   : chip("admin.promotions.row.inactive", AdminColor::gray()),
                StatusChip(text("admin.projectAnalytics.relations.promotion.position", {promotion.position}),
                           AdminColor::orange())};
    if (const QString source = promotion.sourceType.value_or(QString()); !source.isEmpty())
        chips.push_back(StatusChip(source, AdminColor::purple()));
    // The gallery's id stands in when its name is absent.
    return analyticsListRow(promotion.galleryName.value_or(promotion.galleryId), promotionPeriodText(promotion),
                            std::move(chips));
}

// Of uploads and of tasks, whose words are the backend's own.
View statusChip(const QString& status) {
    // A status found here gets its colour and a translation, so a new entry also needs a text
    // under "admin.projectAnalytics.status.". An unknown status is shown in gray as it came,
    // rather than under a key that may have no text.
    const std::map<QString, UIColor> colors{{u"pending"_s, AdminColor::orange()},
                                            {u"processing"_s, AdminColor::blue()},
                                            {u"failed"_s, AdminColor::red()},
                                            {u"succeeded"_s, AdminColor::green()}};
    const auto known = colors.find(status);
    if (known == colors.end()) return StatusChip(status, AdminColor::gray());
    return StatusChip(localized(u"admin.projectAnalytics.status."_s + status), known->second);
}

// Only these two types are looked up in the translations. Others are shown as they came.
QString entityTypeTitle(const QString& type) {
    return type == "project"_L1 || type == "upload"_L1 ? localized(u"admin.projectAnalytics.entity."_s + type) : type;
}

// The button stands below the row at its trailing edge. It is disabled while the view model is
// performing, so no second action starts from here in the meantime.
View withAction(const View& row, const Actions& actions, const char* title, const Action& action) {
    return VStack(Trailing, 8, {row, statsButton(title, action).disabled(actions->isPerforming)});
}

// The closure copies the reference and the id, because the button is pressed long after the row's
// record has gone out of scope.
View withRetry(const View& row, const Actions& actions, const QString& uploadId) {
    return withAction(row, actions, "admin.projectAnalytics.action.retryUpload",
                      [actions, uploadId] { return actions->retryUpload(uploadId); });
}

// The error comes first, then the resulting project, then the time of the last update. An upload
// with both an error message and a result shows the message only. Empty strings count as absent.
QString uploadDetailText(const Operations::UploadItem& upload) {
    if (const QString error = upload.errorMessage.value_or(QString()); !error.isEmpty()) return error;
    if (const QString result = upload.resultProjectId.value_or(QString()); !result.isEmpty())
        return text("admin.projectAnalytics.operations.resultProject", {result});
    return text("admin.projectAnalytics.header.updated", {dateTimeText(upload.updatedAt, DateStyle::Medium)});
}

View uploadRow(const Operations::UploadItem& upload, const Actions& actions) {
    const QString kind = upload.kind ? rawValue(*upload.kind) : text("admin.projectAnalytics.operations.uploadDefault");
    const View row = analyticsListRow(
        upload.originalName, uploadDetailText(upload),
        {statusChip(rawValue(upload.status)), StatusChip(kind, AdminColor::blue()),
         StatusChip(text("admin.projectAnalytics.operations.attempt", {upload.attempts}), AdminColor::gray())});
    // A retry needs both the failed status and an id to send. A failed upload without an id gets
    // the bare row.
    return upload.status == V2UploadStatus::failed && upload.uploadId ? withRetry(row, actions, *upload.uploadId) : row;
}

// The entity type picks the button: an upload can be retried, a project reindexed, and anything
// else has no button. The entity id is passed on as the id of the upload or the project, so it is
// only used after the type has been checked.
View backgroundTaskRow(const Task& task, const Actions& actions) {
    const QString entity = entityTypeTitle(task.entityType);
    const View row = analyticsListRow(
        task.taskType,
        task.error ? task.error->message
                   : text("admin.projectAnalytics.section.ops.taskDetail", {entity, task.entityId}),
        {statusChip(task.status), StatusChip(entity, AdminColor::blue()), StatusChip(task.queue, AdminColor::gray())});
    if (task.entityType == "upload"_L1) return withRetry(row, actions, task.entityId);
    if (task.entityType != "project"_L1) return row;
    return withAction(row, actions, "admin.projectAnalytics.action.reindexProject",
                      [actions, id = task.entityId] { return actions->reindex(id); });
}

} // namespace

// The tiles show the counts that came with the relations, not the lengths of the lists below.
// Nothing here makes the two agree, so a tile may say 12 above five rows.
Views surfacesSection(const Relations& relations) {
    const Relations::Counts& counts = relations.counts;
    Views contents{statsSectionHeader("admin.projectAnalytics.section.surfaces.title",
                                      "admin.projectAnalytics.section.surfaces.subtitle"),
                   tileGrid({countTile("admin.modules.galleries", counts.galleries, AdminColor::purple()),
                             countTile("admin.modules.feedConfigs", counts.feedConfigs, AdminColor::green()),
                             countTile("admin.modules.promotions", counts.promotions, AdminColor::orange())},
                            3)};
    addGroup(contents, "admin.modules.galleries", relations.galleries, galleryRow);
    addGroup(contents, "admin.modules.feedConfigs", relations.feedConfigs, feedConfigRow);
    addGroup(contents, "admin.modules.promotions", relations.promotions, promotionRow);
    return contents;
}

Views operationsSection(const Operations& operations, const Actions& actions) {
    const Operations::Counts& counts = operations.counts;
    Views contents{
        statsSectionHeader("admin.projectAnalytics.section.ops.title", "admin.projectAnalytics.section.ops.subtitle"),
        tileGrid(
            {countTile("admin.modules.uploads", counts.uploads, AdminColor::blue()),
             countTile("admin.projectAnalytics.section.ops.tasks", counts.backgroundTasks, AdminColor::orange())})};
    // Capturing by reference is enough here, as addGroup calls the lambda before it returns. The
    // closures that outlive this call make their own copies in withRetry and backgroundTaskRow.
    addGroup(contents, "admin.modules.uploads", operations.uploads,
             [&](const auto& upload) { return uploadRow(upload, actions); });
    addGroup(contents, "admin.projectAnalytics.section.ops.backgroundTasks", operations.backgroundTasks,
             [&](const auto& task) { return backgroundTaskRow(task, actions); });
    return contents;
}
