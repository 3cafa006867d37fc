#pragma once

#include "Vantile/admin/AdminRequests.h"
#include "Vantile/admin/V2Upload.h"

// The projects of the catalogue, and the uploads that they come from.
struct AdminProjectsAPI {
    struct AdminListRequest {
        std::optional<bool> published;
        std::optional<QString> scheduleState; // "all", "scheduled", "unscheduled", "due"
        std::optional<Date> scheduledFrom;
        std::optional<Date> scheduledTo;
        std::optional<QString> sort; // "updatedAtDesc", "scheduledAtAsc" …
        std::optional<V2ProjectType> projectType;
        std::optional<V2ProjectPlatform> platform;
        qint64 limit = 0;
        std::optional<qint64> offset;
        void fields(Coder& c);
    };
    struct ScheduleRequest {
        QString id;
        Date scheduledAt;
        void fields(Coder& c);
    };
    struct RemovePlatformRequest {
        QString id;
        V2ProjectPlatform platform = V2ProjectPlatform::ios;
        void fields(Coder& c);
    };
    struct ReindexRequest {
        std::vector<QString> ids;
        std::optional<bool> payloadOnly;
        void fields(Coder& c);
    };
    struct UploadsListRequest {
        std::optional<QString> status;
        std::optional<V2ProjectPlatform> platform;
        qint64 limit = 0;
        std::optional<qint64> offset;
        void fields(Coder& c);
    };
    struct UploadsGetRequest {
        QString uploadId;
        void fields(Coder& c);
    };
    struct UploadsRetryRequest {
        std::vector<QString> uploadIds;
        void fields(Coder& c);
    };
    struct UploadsListItem {
        QString id;
        std::optional<V2UploadKind> kind;
        V2UploadStatus status = V2UploadStatus::pending;
        std::optional<Date> createdAt;
        std::optional<Date> updatedAt;
        std::optional<V2UploadFileInfo> file;
        void fields(Coder& c);
        bool operator==(const UploadsListItem&) const = default;
    };

    // The members to change, or those of a new project.
    using Fields = std::map<QString, JSONValue>;

    APIClient client;

    using Projects = std::vector<V2Project>;
    Task<DataAndMeta<Projects>> list(const AdminListRequest& request) const;
    Task<V2Project> get(const QString& id) const;
    // `fields` names the project by its "id".
    Task<V2ProjectUpdatedResponse> update(const Fields& fields) const;
    Task<JSONValue> publishNow(const QString& id) const;
    Task<JSONValue> schedule(const QString& id, Date scheduledAt) const;
    Task<JSONValue> unschedule(const QString& id) const;
    Task<> delete_(const QString& id) const;
    Task<V2Project> removePlatform(const QString& id, V2ProjectPlatform platform) const;
    Task<JSONValue> reindex(const std::vector<QString>& ids, std::optional<bool> payloadOnly = {}) const;

    // An upload: prepared, sent, completed, and then worked on by the backend.
    Task<V2PreparedUploadResponse> prepareUpload(const Fields& fields) const;
    // Straight to the storage, without any of our keys. Returns the entity tag that it gives the file, if any.
    Task<std::optional<QString>> uploadFile(const QUrl& file, const V2PreparedUploadResponse& prepared) const;
    Task<V2UploadEnqueuedResponse> completeUpload(const QString& uploadId, const std::optional<QString>& etag) const;
    Task<V2UploadDetails> uploadDetails(const QString& uploadId) const;
    Task<DataAndMeta<std::vector<UploadsListItem>>> listUploads(const UploadsListRequest& request) const;
    Task<JSONValue> retryUploads(const std::vector<QString>& uploadIds) const;
};
