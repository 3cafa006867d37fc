#pragma once

#include "Vantile/backend/V2Project.h"
#include "platform/foundation/Value.h"

#include <map>

// How a project gets into the catalogue: an upload is prepared, its file is sent, the backend turns it into a project.

enum class V2UploadStatus { pending, processing, failed, succeeded };
constexpr auto rawTexts(V2UploadStatus) {
    return std::array{"pending", "processing", "failed", "succeeded"};
}

enum class V2UploadKind { projectCreate, projectUpdate };
constexpr auto rawTexts(V2UploadKind) {
    return std::array{"project-create", "project-update"};
}

enum class V2UploadSourceType { diskStaging, objectStorageStaging };
constexpr auto rawTexts(V2UploadSourceType) {
    return std::array{"disk-staging", "object-storage-staging"};
}

struct V2UploadFileInfo {
    QString originalName;
    std::optional<QString> mimeType;
    std::optional<qint64> size;

    void fields(Coder& c);
    bool operator==(const V2UploadFileInfo&) const = default;
};

struct V2UploadResultInfo {
    QString projectId;
    std::optional<QString> imageUrl;
    std::optional<QString> previewUrl;
    std::optional<QString> projectUrl;

    void fields(Coder& c);
    bool operator==(const V2UploadResultInfo&) const = default;
};

struct V2UploadErrorInfo {
    QString message;
    std::optional<QString> stack;

    void fields(Coder& c);
    bool operator==(const V2UploadErrorInfo&) const = default;
};

struct V2UploadDetails {
    QString id;
    V2UploadStatus status = V2UploadStatus::pending;
    std::optional<V2UploadSourceType> sourceType;
    std::optional<Date> readyForProcessingAt;
    std::optional<std::map<QString, JSONValue>> project;
    std::optional<V2UploadResultInfo> result;
    std::optional<V2UploadErrorInfo> error;
    qint64 attempts = 0;
    std::optional<Date> createdAt;
    std::optional<Date> updatedAt;
    std::optional<Date> processingStartedAt;
    std::optional<Date> processingFinishedAt;
    V2UploadFileInfo file;

    void fields(Coder& c);
    bool operator==(const V2UploadDetails&) const = default;
};

struct V2PreparedUploadResponse {
    QString uploadId;
    V2UploadStatus status = V2UploadStatus::pending;
    QString uploadMethod;
    QString uploadUrl;
    std::optional<std::map<QString, QString>> uploadHeaders;
    std::optional<Date> expiresAt;

    void fields(Coder& c);
    bool operator==(const V2PreparedUploadResponse&) const = default;
};

struct V2UploadEnqueuedResponse {
    QString uploadId;
    V2UploadStatus status = V2UploadStatus::pending;
    bool enqueued = false;

    void fields(Coder& c);
    bool operator==(const V2UploadEnqueuedResponse&) const = default;
};

struct V2ProjectUpdatedResponse {
    bool updated = false;
    std::optional<QString> imageUrl;
    std::optional<QString> previewUrl;
    std::optional<std::vector<V2ProjectPlatform>> availablePlatforms;

    void fields(Coder& c);
    bool operator==(const V2ProjectUpdatedResponse&) const = default;
};
