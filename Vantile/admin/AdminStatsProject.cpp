/*
 * Maps the request and response for a single project's detail onto their keys and posts the
 * request. The response is split into sections, and each section lists its own keys, so a change
 * to one stays within its fields method. The request instead spreads its period among its own
 * keys. Galleries, feed configurations, promotions and uploads may come without an identifier, and
 * their id methods then derive one from required members, ending in a time from secondsText. Those
 * substitutes serve to tell items apart in a list and are not identifiers the server knows.
 */
#include "Vantile/admin/AdminStatsProject.h"

using namespace Qt::StringLiterals;

void AdminStatsAPI::ProjectDetailRequest::fields(Coder& c) {
    c.required("projectId", projectId);
    // Passing the same Coder on puts timeRange and dateRange beside projectId instead of under a
    // period key. The request thus has seven keys: projectId, these two and the four optional ones
    // below. A key added here must not repeat a name used by Period.
    period.fields(c);
    // Stated separately because this request has no Filter, which is where the ranked lists get
    // their offset from.
    c.optional("tzOffsetMinutes", tzOffsetMinutes);
    c.optional("platform", platform);
    c.optional("recentActivityDays", recentActivityDays);
    c.optional("relatedLimit", relatedLimit);
}

void AdminStatsAPI::ProjectDetailResponse::fields(Coder& c) {
    c.required("generatedAt", generatedAt);
    c.required("appliedFilters", appliedFilters);
    c.required("project", project);
    c.required("summary", summary);
    c.required("series", series);
    c.required("breakdowns", breakdowns);
    c.required("quality", quality);
    c.required("relations", relations);
    c.required("operations", operations);
}

void AdminStatsAPI::ProjectDetailResponse::AppliedFilters::fields(Coder& c) {
    c.required("projectId", projectId);
    c.required("timeRange", timeRange);
    // Required here though optional in the request, so the response tells which value was applied
    // even when the caller left it out.
    c.required("recentActivityDays", recentActivityDays);
    c.required("relatedLimit", relatedLimit);
}

void AdminStatsAPI::ProjectDetailResponse::Summary::fields(Coder& c) {
    c.required("downloadsInRange", downloadsInRange);
    c.required("favoritesInRange", favoritesInRange);
    c.required("downloadsAllTime", downloadsAllTime);
    c.required("favoritesAllTime", favoritesAllTime);
    c.required("activeDays", activeDays);
    c.required("averageDailyDownloads", averageDailyDownloads);
    c.required("averageDailyFavorites", averageDailyFavorites);
}

void AdminStatsAPI::ProjectDetailResponse::Breakdowns::fields(Coder& c) {
    c.required("languages", languages);
    c.required("tags", tags);
}

void AdminStatsAPI::ProjectDetailResponse::Breakdowns::LanguageItem::fields(Coder& c) {
    c.required("lang", lang);
    c.required("downloads", downloads);
    c.required("favorites", favorites);
}

void AdminStatsAPI::ProjectDetailResponse::Breakdowns::TagItem::fields(Coder& c) {
    // Just the number is certain; name, emoji and hidden can be absent, so a label needs a
    // fallback such as tagId.
    c.required("tagId", tagId);
    c.optional("name", name);
    c.optional("emoji", emoji);
    c.optional("hidden", hidden);
}

void AdminStatsAPI::ProjectDetailResponse::Quality::fields(Coder& c) {
    c.required("hasPreview", hasPreview);
    c.required("hasAuthor", hasAuthor);
    c.required("isPublished", isPublished);
    c.required("hasScheduledAt", hasScheduledAt);
    c.required("isOverdueScheduled", isOverdueScheduled);
    c.required("flags", flags);
}

void AdminStatsAPI::ProjectDetailResponse::Relations::fields(Coder& c) {
    // The counts have keys of their own and are not taken from the lists, so a count may differ
    // from the length of the list beside it.
    c.required("counts", counts);
    c.required("galleries", galleries);
    c.required("feedConfigs", feedConfigs);
    c.required("promotions", promotions);
}

void AdminStatsAPI::ProjectDetailResponse::Relations::Counts::fields(Coder& c) {
    c.required("galleries", galleries);
    c.required("feedConfigs", feedConfigs);
    c.required("promotions", promotions);
}

void AdminStatsAPI::ProjectDetailResponse::Relations::GalleryItem::fields(Coder& c) {
    c.optional("galleryId", galleryId);
    c.required("name", name);
    c.optional("emoji", emoji);
    c.required("published", published);
    c.required("pin", pin);
    c.required("test", test);
    c.optional("filterMode", filterMode);
    c.required("projectIdsCount", projectIdsCount);
    c.required("filterTagsCount", filterTagsCount);
    c.required("updatedAt", updatedAt);
}

// A gallery called "Summer" without galleryId becomes "Summer-" plus the text of its update time.
// Renaming or updating it changes that id, so do not store it as a lasting reference.
QString AdminStatsAPI::ProjectDetailResponse::Relations::GalleryItem::id() const {
    return galleryId.value_or(name + u'-' + secondsText(updatedAt));
}

void AdminStatsAPI::ProjectDetailResponse::Relations::FeedConfigItem::fields(Coder& c) {
    c.optional("feedConfigId", feedConfigId);
    c.required("name", name);
    c.required("lang", lang);
    c.required("isActive", isActive);
    c.required("main", main);
    c.required("test", test);
    c.required("matchedGalleryIds", matchedGalleryIds);
    c.required("updatedAt", updatedAt);
}

// Includes the language so that configurations sharing a name and an update time but serving
// different languages stay distinct.
QString AdminStatsAPI::ProjectDetailResponse::Relations::FeedConfigItem::id() const {
    return feedConfigId.value_or(name + u'-' + lang + u'-' + secondsText(updatedAt));
}

void AdminStatsAPI::ProjectDetailResponse::Relations::PromotionItem::fields(Coder& c) {
    c.optional("promotionId", promotionId);
    c.required("galleryId", galleryId);
    c.optional("galleryName", galleryName);
    c.required("position", position);
    c.optional("priority", priority);
    c.required("isActive", isActive);
    c.optional("sourceType", sourceType);
    c.optional("holidayKey", holidayKey);
    c.optional("name", name);
    c.optional("startDate", startDate);
    c.optional("endDate", endDate);
    // Absent ranges and an empty list are different values in the C++ member, so keep the optional
    // when passing them along.
    c.optional("dateRanges", dateRanges);
    c.required("updatedAt", updatedAt);
}

// Built from the gallery rather than the name, because name is optional on a promotion. With
// galleryId "g7" and position 2 the text starts "g7-2-" and ends with the update time.
// QString::number writes the position in decimal, without grouping characters.
QString AdminStatsAPI::ProjectDetailResponse::Relations::PromotionItem::id() const {
    return promotionId.value_or(galleryId + u'-' + QString::number(position) + u'-' + secondsText(updatedAt));
}

void AdminStatsAPI::ProjectDetailResponse::Operations::fields(Coder& c) {
    c.required("counts", counts);
    c.required("uploads", uploads);
    c.required("backgroundTasks", backgroundTasks);
}

void AdminStatsAPI::ProjectDetailResponse::Operations::Counts::fields(Coder& c) {
    c.required("uploads", uploads);
    c.required("backgroundTasks", backgroundTasks);
}

void AdminStatsAPI::ProjectDetailResponse::Operations::UploadItem::fields(Coder& c) {
    c.optional("uploadId", uploadId);
    // Optional here, while the operations summary requires it for its recent uploads.
    c.optional("kind", kind);
    c.required("status", status);
    c.required("attempts", attempts);
    c.required("originalName", originalName);
    c.required("createdAt", createdAt);
    c.required("updatedAt", updatedAt);
    c.optional("processingStartedAt", processingStartedAt);
    c.optional("processingFinishedAt", processingFinishedAt);
    c.optional("targetProjectId", targetProjectId);
    c.optional("resultProjectId", resultProjectId);
    c.optional("errorMessage", errorMessage);
}

// Uses originalName where the summary's counterpart uses kind, since kind may be missing here. Two
// uploads of the same file stay apart as long as their creation times differ. The fallback is
// composed even if uploadId is set, because value_or takes a finished argument.
QString AdminStatsAPI::ProjectDetailResponse::Operations::UploadItem::id() const {
    return uploadId.value_or(originalName + u'-' + secondsText(createdAt));
}

// The project is chosen by projectId in the request, not by the path, which is the same for every
// project.
auto AdminStatsAPI::projectDetail(const ProjectDetailRequest& request) const -> Task<ProjectDetailResponse> {
    return dataOf(client.postAsAdmin<ProjectDetailResponse>(u"admin/stats/projects/detail"_s, request));
}
