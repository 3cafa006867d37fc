/*
 * Builds the card on the running of the service: tiles with totals, the state of the services,
 * failed uploads, queues, failed tasks and links to the screens that deal with them. Everything is
 * drawn from one summary response, and only the repair buttons act, through the shared actions
 * model. The lists are cut to a few rows, while the tiles show totals. A list with nothing to show
 * leaves out its caption too.
 */
#include "Vantile/console/feed/AdminFeedConfigsView.h"
#include "Vantile/console/numbers/AdminStatsParts.h"
#include "Vantile/console/projects/AdminUploadsView.h"
#include "Vantile/console/promotions/AdminPromotionsView.h"
#include "Vantile/console/reviews/AdminReviewsView.h"
#include "Vantile/console/statistics/AdminStatsSections.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/NumberTexts.h"

#include <algorithm>
#include <numeric>

using namespace Qt::StringLiterals;

namespace {

using Ops = AdminStatsAPI::OpsSummaryResponse;
using Actions = Ref<AdminStatsActionsViewModel>;

// Limits for the rows only; the numbers in the tiles don't depend on them.
constexpr std::size_t mostUploads = 3, mostTasks = 4, mostQueues = 4;

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

// Takes the rows by value, because it puts the caption in front of them and then moves them on.
// Without rows nothing is drawn, so callers needn't check for an empty list.
View column(const char* title, Views rows) {
    return when(!rows.empty(), [&] {
        rows.insert(rows.begin(), statsCaption(title));
        return VStack(Leading, 8, std::move(rows));
    });
}

// A chip has its own colour when the service is up and is gray when not. What counts as up
// differs: Qdrant and OpenAI must be both configured and ready, so Qdrant configured but not ready
// is gray, whereas for CLIP being configured is enough.
View services(const Ops::Services& services) {
    const std::tuple<const char*, bool, UIColor> all[] = {
        {"Mongo", services.mongodbReady, AdminColor::green()},
        {"Redis", services.redisReady, AdminColor::teal()},
        {"BullMQ", services.bullmqEnabled, AdminColor::blue()},
        {"CLIP", services.clipConfigured, AdminColor::orange()},
        {"Qdrant", services.qdrantConfigured && services.qdrantReady, AdminColor::purple()},
        {"OpenAI", services.openaiConfigured && services.openaiReady, AdminColor::pink()},
    };
    Views chips;
    for (const auto& [name, isUp, tint] : all)
        chips.push_back(StatusChip(QString::fromLatin1(name), isUp ? tint : AdminColor::gray()));
    // The chips go in as a single row, so they stand side by side under the caption.
    return column("admin.stats.workspace.ops.services", {ChipRow(std::move(chips))});
}

// What went wrong, why, and the way to mend it.
View failureRow(const View& title, const QString& reason, const View& kind, const View& repair) {
    // Shared by uploads and tasks. Either of the views on the right may be empty: uploads pass no
    // kind, and a failure that can't be repaired from here passes no button.
    return HStack(Top, 10,
                  {VStack(Leading, 3,
                          {title.font(UIFont::system(15, UIFontWeight::medium)),
                           Text(reason).font(Caption).foreground(quiet()).lineLimit(2)}),
                   Spacer(), VStack(Trailing, 4, {kind, repair.fixedSize()})})
        .padding(10)
        .background(RoundedRectangle(14).fill(UIColor::gray(1, 0.04)));
}

View repairButton(const char* title, const Actions& actions, const Action& repair) {
    // All repair buttons look at the same flag, so while one repair runs the others are disabled
    // as well.
    return statsButton(title, repair).disabled(actions->isPerforming);
}

View failedUploads(const Ops::Uploads& uploads, const Actions& actions) {
    Views rows;
    for (const Ops::Uploads::RecentItem& item : uploads.recent) {
        // The recent uploads are of mixed status, so the limit counts the rows made and not the
        // items seen. With failed, done, failed, failed, failed, the rows are the first, third and
        // fourth item.
        if (item.status != V2UploadStatus::failed || rows.size() == mostUploads) continue;
        // Without an upload id there is nothing to retry, and the row only informs.
        const View retry = when(item.uploadId.has_value(), [&] {
            // The id is copied into the action, which may run long after the reference to the item
            // has gone.
            return repairButton("button.retry", actions,
                                [actions, id = *item.uploadId] { return actions->retryUpload(id); });
        });
        const QString reason =
            item.errorMessage.value_or(localized("admin.stats.workspace.ops.uploadFailureNoPayload"));
        // Named after the project it was meant for, or by the item's own id if there is none.
        const View name = Text(item.targetProjectId.value_or(item.id())).lineLimit(1);
        rows.push_back(failureRow(name, reason, {}, retry).id(item.id()));
    }
    return column("admin.stats.workspace.ops.failedUploads", std::move(rows));
}

View taskFailures(const Ops::BackgroundTasks& tasks, const Actions& actions) {
    Views rows;
    for (const AdminStatsAPI::BackgroundTaskItem& item : tasks.recentFailures) {
        // Every entry here is a failure and gives a row, so the loop can stop at the limit.
        if (rows.size() == mostTasks) break;
        const QString id = item.entityId;
        // Stays empty unless the task was about a project, which can be indexed again, or an
        // upload, which can be retried. Failures of other entity types are shown without a button.
        View repair;
        if (item.entityType == u"project")
            repair =
                repairButton("admin.stats.action.reindex", actions, [actions, id] { return actions->reindex(id); });
        if (item.entityType == u"upload")
            repair = repairButton("button.retry", actions, [actions, id] { return actions->retryUpload(id); });
        const View kind = Text(item.entityType).font(Caption2).foreground(quiet());
        // The entity id takes the place of the reason when the task carries no error.
        rows.push_back(
            failureRow(Text(item.taskType), item.error ? item.error->message : id, kind, repair).id(item.id()));
    }
    return column("admin.stats.workspace.ops.recentTaskFailures", std::move(rows));
}

View queues(const std::vector<AdminStatsAPI::QueueStatsResponse::Item>& items) {
    Views rows;
    // Stops at the shorter of the two: 2 queues give 2 rows, 9 give 4.
    for (std::size_t i = 0; i < std::min(items.size(), mostQueues); ++i) {
        const auto& queue = items[i];
        // The numbers fill the localized text in this order: waiting, active, failed. Translations
        // have to follow it.
        const QString summary =
            format(localized("admin.stats.workspace.ops.queueSummary"),
                   {compactText(queue.waiting), compactText(queue.active), compactText(queue.failed)});
        rows.push_back(HStack(10, {Text(queue.name).font(UIFont::system(15, UIFontWeight::medium)), Spacer(),
                                   Text(summary).font(Caption).foreground(quiet())}));
    }
    return column("admin.stats.workspace.ops.queues", std::move(rows));
}

// Where the problems are dealt with.
View jumpTo() {
    // These links need no data, so this column is there even when nothing has failed.
    return column("admin.stats.workspace.ops.jumpTo",
                  {statsLinks({NavigationLink("admin.modules.uploads", [] { return AdminUploadsView(); }),
                               NavigationLink("admin.modules.reviews", [] { return AdminReviewsView(); }),
                               NavigationLink("admin.modules.feedConfigs", [] { return AdminFeedConfigsView(); }),
                               NavigationLink("admin.modules.promotions", [] { return AdminPromotionsView(); })})});
}

} // namespace

View opsCard(const AdminStatsContext& s, const Ops& summary) {
    const auto tile = [](const char* title, double count, const UIColor& tint) {
        return metricTile(title, compactText(count), tint);
    };
    // Adds up all queues, also those beyond the four that get a row. The start value is 0.0
    // because accumulate sums in the type of its start value, and a plain 0 would make that int.
    const double waiting = std::accumulate(summary.queues.items.begin(), summary.queues.items.end(), 0.0,
                                           [](double sum, const auto& queue) { return sum + queue.waiting; });
    // Columns without rows drop out by themselves, so the list of parts is the same for each
    // summary.
    return statsCard(
        {statsSectionHeader("admin.stats.workspace.ops.title", "admin.stats.workspace.ops.subtitle"),
         tileGrid({tile("admin.stats.workspace.ops.uploadsFailed", summary.uploads.failed, AdminColor::red()),
                   tile("admin.stats.workspace.ops.tasksFailed", summary.backgroundTasks.failed, AdminColor::orange()),
                   tile("admin.stats.workspace.ops.unansweredReviews", summary.reviews.unanswered, AdminColor::blue()),
                   tile("admin.modules.feedConfigs", summary.feedConfigs.active, AdminColor::green()),
                   tile("admin.stats.workspace.ops.promoConflicts", summary.promotions.conflicts, AdminColor::pink()),
                   tile("admin.stats.workspace.ops.queueWaiting", waiting, AdminColor::teal())},
                  3),
         services(summary.services), failedUploads(summary.uploads, s->actions), queues(summary.queues.items),
         taskFailures(summary.backgroundTasks, s->actions), jumpTo()});
}
