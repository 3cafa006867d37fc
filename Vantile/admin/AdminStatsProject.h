/*
 * Holds what is asked and answered about one project, as value types nested in AdminStatsAPI.
 * ProjectDetailRequest carries the project, the period and optional limits; ProjectDetailResponse
 * returns the project with its figures, relations and recent operations, each in a struct of its
 * own. It borrows BackgroundTaskItem from the operations types and a date range from
 * PromotionsAPI, so those headers must come first. Members have initial values or are empty by
 * default, but such a response is a blank to be filled and says nothing about a real project.
 */
#pragma once

#include "Vantile/admin/AdminStatsOperations.h"
#include "Vantile/admin/AdminStatsSummaries.h"
#include "Vantile/admin/PromotionsAPI.h"

// All about one project.

struct AdminStatsAPI::ProjectDetailRequest {
    // Starts empty and is sent as a required key, so set it before calling projectDetail.
    QString projectId;
    Period period;
    // Unset and zero are different here: nullopt gives no offset, while 0 states an offset of zero
    // minutes.
    std::optional<qint64> tzOffsetMinutes;
    std::optional<V2ProjectPlatform> platform;
    std::optional<qint64> recentActivityDays;
    std::optional<qint64> relatedLimit;

    void fields(Coder& c);
    // Two requests are equal when project, period and options agree, with an unset option
    // differing from a set one. That makes equality usable to tell whether a detail already loaded
    // still answers the current choice.
    bool operator==(const ProjectDetailRequest&) const = default;
};

struct AdminStatsAPI::ProjectDetailResponse {
    // Reports the project, range and limits used for the answer. The time zone offset comes back
    // inside timeRange, while the platform from the request is not repeated, so a caller that
    // needs it must keep the request.
    struct AppliedFilters {
        QString projectId;
        TimeRangePayload timeRange;
        qint64 recentActivityDays = 0;
        qint64 relatedLimit = 0;
        void fields(Coder& c);
        bool operator==(const AppliedFilters&) const = default;
    };
    struct Summary {
        double downloadsInRange = 0;
        double favoritesInRange = 0;
        double downloadsAllTime = 0;
        double favoritesAllTime = 0;
        // A whole number of days, unlike the download and favorite figures, so convert it
        // deliberately when mixing the two.
        qint64 activeDays = 0;
        // Delivered with the response, not computed from the totals here. Changing
        // downloadsInRange or activeDays on a copy leaves this value as it was.
        double averageDailyDownloads = 0;
        double averageDailyFavorites = 0;
        void fields(Coder& c);
        bool operator==(const Summary&) const = default;
    };
    struct Breakdowns {
        struct LanguageItem {
            QString lang;
            double downloads = 0;
            double favorites = 0;
            void fields(Coder& c);
            bool operator==(const LanguageItem&) const = default;
        };
        // Three states are possible for hidden: true, false and unknown. Testing the optional
        // itself answers whether a value is present, not whether the tag is hidden.
        struct TagItem {
            qint64 tagId = 0;
            std::optional<QString> name;
            std::optional<QString> emoji;
            std::optional<bool> hidden;
            void fields(Coder& c);
            bool operator==(const TagItem&) const = default;
        };

        std::vector<LanguageItem> languages;
        std::vector<TagItem> tags;
        void fields(Coder& c);
        bool operator==(const Breakdowns&) const = default;
    };
    struct Quality {
        bool hasPreview = false;
        bool hasAuthor = false;
        bool isPublished = false;
        bool hasScheduledAt = false;
        bool isOverdueScheduled = false;
        // Plain strings beside the booleans, and nothing in this type keeps the two in agreement.
        std::vector<QString> flags;
        void fields(Coder& c);
        bool operator==(const Quality&) const = default;
    };
    struct Relations {
        // Integers here, where the operations summary uses doubles, so dividing one count by
        // another drops the fraction: 1 / 4 gives 0.
        struct Counts {
            qint64 galleries = 0;
            qint64 feedConfigs = 0;
            qint64 promotions = 0;
            void fields(Coder& c);
            bool operator==(const Counts&) const = default;
        };
        struct GalleryItem {
            std::optional<QString> galleryId;
            QString name;
            std::optional<QString> emoji;
            bool published = false;
            bool pin = false;
            bool test = false;
            std::optional<QString> filterMode;
            qint64 projectIdsCount = 0;
            qint64 filterTagsCount = 0;
            // Part of the fallback id and hence required; an optional date would need a
            // substitute, as background tasks have.
            Date updatedAt;
            QString id() const;
            void fields(Coder& c);
            bool operator==(const GalleryItem&) const = default;
        };
        struct FeedConfigItem {
            std::optional<QString> feedConfigId;
            QString name;
            QString lang;
            bool isActive = false;
            bool main = false;
            bool test = false;
            // Gallery ids are referenced as text, while a gallery's own galleryId is optional, so
            // a lookup among galleries can come up empty.
            std::vector<QString> matchedGalleryIds;
            Date updatedAt;
            QString id() const;
            void fields(Coder& c);
            bool operator==(const FeedConfigItem&) const = default;
        };
        struct PromotionItem {
            std::optional<QString> promotionId;
            QString galleryId;
            std::optional<QString> galleryName;
            qint64 position = 0;
            // Distinct from position, which is required. When sorting by priority, decide where
            // promotions without one belong.
            std::optional<qint64> priority;
            bool isActive = false;
            std::optional<QString> sourceType;
            std::optional<QString> holidayKey;
            std::optional<QString> name;
            std::optional<Date> startDate;
            std::optional<Date> endDate;
            // Can accompany startDate and endDate or be missing; the type does not make the two
            // forms exclusive.
            std::optional<std::vector<PromotionsAPI::DateRange>> dateRanges;
            Date updatedAt;
            QString id() const;
            void fields(Coder& c);
            bool operator==(const PromotionItem&) const = default;
        };

        Counts counts;
        std::vector<GalleryItem> galleries;
        std::vector<FeedConfigItem> feedConfigs;
        std::vector<PromotionItem> promotions;
        void fields(Coder& c);
        bool operator==(const Relations&) const = default;
    };
    struct Operations {
        // A second Counts, separate from the one in Relations. Unqualified, the name means
        // whichever belongs to the enclosing struct.
        struct Counts {
            qint64 uploads = 0;
            qint64 backgroundTasks = 0;
            void fields(Coder& c);
            bool operator==(const Counts&) const = default;
        };
        struct UploadItem {
            std::optional<QString> uploadId;
            std::optional<V2UploadKind> kind;
            V2UploadStatus status = V2UploadStatus::pending;
            qint64 attempts = 0;
            QString originalName;
            Date createdAt;
            Date updatedAt;
            std::optional<Date> processingStartedAt;
            std::optional<Date> processingFinishedAt;
            std::optional<QString> targetProjectId;
            // Kept apart from targetProjectId, and both are optional, so an upload may name
            // neither, one or both projects.
            std::optional<QString> resultProjectId;
            std::optional<QString> errorMessage;
            QString id() const;
            void fields(Coder& c);
            bool operator==(const UploadItem&) const = default;
        };

        Counts counts;
        std::vector<UploadItem> uploads;
        std::vector<BackgroundTaskItem> backgroundTasks;
        void fields(Coder& c);
        bool operator==(const Operations&) const = default;
    };

    Date generatedAt;
    AppliedFilters appliedFilters;
    V2Project project;
    Summary summary;
    // Shares its type with the overview response, so a change to that series changes this response
    // too.
    OverviewResponse::Series series;
    Breakdowns breakdowns;
    Quality quality;
    Relations relations;
    Operations operations;

    void fields(Coder& c);
    bool operator==(const ProjectDetailResponse&) const = default;
};
