/*
 * Holds the data that the operations summary sends and receives, as plain value types nested in
 * AdminStatsAPI. A caller fills OpsSummaryRequest and gets back OpsSummaryResponse, which groups
 * the figures by area and embeds the queue and background task types defined ahead of it. That
 * order matters, because a member held by value needs a complete type. The nested types must
 * already be declared in AdminStatsAPI, since C++ allows an out-of-class definition only for a
 * member the class has announced.
 */
#pragma once

#include "Vantile/admin/AdminStatsAPI.h"
#include "Vantile/admin/V2Upload.h"

// How the backend itself is doing.

struct AdminStatsAPI::BackgroundTaskErrorInfo {
    QString message;
    std::optional<QString> stack;

    void fields(Coder& c);
    bool operator==(const BackgroundTaskErrorInfo&) const = default;
};

// Defined outside the summary because the project detail lists the same kind of task. A new member
// here therefore reaches both responses, and it also needs a line in fields.
struct AdminStatsAPI::BackgroundTaskItem {
    std::optional<QString> taskId;
    QString taskType;
    QString entityType;
    QString entityId;
    QString queue;
    std::optional<QString> jobId;
    QString status;
    qint64 attempts = 0;
    std::optional<Date> startedAt;
    std::optional<Date> finishedAt;
    std::optional<BackgroundTaskErrorInfo> error;
    std::optional<Date> createdAt;
    // Also feeds the fallback id, so a task without taskId changes identity when this value
    // changes.
    std::optional<Date> updatedAt;

    QString id() const;
    void fields(Coder& c);
    bool operator==(const BackgroundTaskItem&) const = default;
};

// Embedded in the summary as queues, where it brings its own generatedAt. That one is optional,
// while the summary's is required, so the two times must not be taken for one another.
struct AdminStatsAPI::QueueStatsResponse {
    struct Item {
        QString name;
        bool paused = false;
        // Counts are doubles, so a share such as 1 failed of 4 gives 0.25 without a cast, where
        // integer division would give 0. Whole numbers stay exact up to 9007199254740992. Guard
        // against a zero total before dividing.
        double waiting = 0;
        double active = 0;
        double delayed = 0;
        double failed = 0;
        double completed = 0;
        double prioritized = 0;
        std::optional<QString> error;
        void fields(Coder& c);
        bool operator==(const Item&) const = default;
    };

    std::optional<Date> generatedAt;
    bool enabled = false;
    std::vector<Item> items;

    void fields(Coder& c);
    bool operator==(const QueueStatsResponse&) const = default;
};

// Has no operator==, unlike the response types, so two requests cannot be compared as they stand.
struct AdminStatsAPI::OpsSummaryRequest {
    std::optional<V2ProjectType> projectType;
    std::optional<V2ProjectPlatform> platform;
    std::optional<qint64> recentDays;
    std::optional<qint64> limit;

    void fields(Coder& c);
};

struct AdminStatsAPI::OpsSummaryResponse {
    struct Scope {
        // The underscore is there because template is a C++ keyword. The initial value keeps the
        // enum from being indeterminate before it is filled in.
        V2ProjectType projectType = V2ProjectType::template_;
        qint64 recentDays = 0;
        void fields(Coder& c);
        bool operator==(const Scope&) const = default;
    };
    // Configured and ready are separate answers for qdrant and openai, so both flags need reading.
    // For mongodb and redis there is just a ready flag, and for clip just a configured one. The
    // false defaults mean that an unfilled value reads as not available.
    struct Services {
        bool mongodbReady = false;
        bool redisReady = false;
        bool bullmqEnabled = false;
        bool clipConfigured = false;
        bool qdrantConfigured = false;
        bool qdrantReady = false;
        bool openaiConfigured = false;
        bool openaiReady = false;
        void fields(Coder& c);
        bool operator==(const Services&) const = default;
    };
    struct Uploads {
        struct Latency {
            double average = 0;
            double p50 = 0;
            double p95 = 0;
            void fields(Coder& c);
            bool operator==(const Latency&) const = default;
        };
        struct RecentItem {
            std::optional<QString> uploadId;
            // These enum defaults are starting values, not findings: a freshly constructed item
            // already looks like a pending project creation.
            V2UploadKind kind = V2UploadKind::projectCreate;
            V2UploadStatus status = V2UploadStatus::pending;
            qint64 attempts = 0;
            Date createdAt;
            Date updatedAt;
            std::optional<Date> processingStartedAt;
            std::optional<Date> processingFinishedAt;
            std::optional<QString> targetProjectId;
            std::optional<QString> errorMessage;
            // Independent of errorMessage and status as far as the type goes, so code that shows
            // an outcome has to test each optional it uses.
            std::optional<V2UploadResultInfo> result;
            QString id() const;
            void fields(Coder& c);
            bool operator==(const RecentItem&) const = default;
        };

        double total = 0;
        double pending = 0;
        double processing = 0;
        double failed = 0;
        double succeeded = 0;
        double recentFailed = 0;
        Latency latencyMs;
        std::vector<RecentItem> recent;
        void fields(Coder& c);
        bool operator==(const Uploads&) const = default;
    };
    struct Reviews {
        double total = 0;
        double unanswered = 0;
        double withAi = 0;
        double drafts = 0;
        double sendQueued = 0;
        double sendFailed = 0;
        void fields(Coder& c);
        bool operator==(const Reviews&) const = default;
    };
    struct FeedConfigs {
        double total = 0;
        double active = 0;
        double main = 0;
        double test = 0;
        void fields(Coder& c);
        bool operator==(const FeedConfigs&) const = default;
    };
    struct Promotions {
        double total = 0;
        double activeNow = 0;
        double upcoming7d = 0;
        double conflicts = 0;
        void fields(Coder& c);
        bool operator==(const Promotions&) const = default;
    };
    struct BackgroundTasks {
        struct TaskTypeItem {
            QString taskType;
            double total = 0;
            double pending = 0;
            double processing = 0;
            double failed = 0;
            double succeeded = 0;
            void fields(Coder& c);
            bool operator==(const TaskTypeItem&) const = default;
        };

        double total = 0;
        double pending = 0;
        double processing = 0;
        double failed = 0;
        double succeeded = 0;
        std::vector<TaskTypeItem> byTaskType;
        // Full task records rather than counts, so the length of this list need not match failed.
        std::vector<BackgroundTaskItem> recentFailures;
        void fields(Coder& c);
        bool operator==(const BackgroundTasks&) const = default;
    };

    Date generatedAt;
    Scope scope;
    Services services;
    Uploads uploads;
    BackgroundTasks backgroundTasks;
    QueueStatsResponse queues;
    Reviews reviews;
    FeedConfigs feedConfigs;
    Promotions promotions;

    void fields(Coder& c);
    // Compares member by member, generatedAt included. Two summaries with identical figures taken
    // at different times are therefore unequal, which matters if equality decides whether a view
    // is refreshed.
    bool operator==(const OpsSummaryResponse&) const = default;
};
