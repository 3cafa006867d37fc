#include "Vantile/admin/V2Upload.h"

#include "platform/foundation/Coder.h"

void V2UploadDetails::fields(Coder& c) {
    c.required("uploadId", id);
    c.required("status", status);
    c.optional("sourceType", sourceType);
    c.optional("readyForProcessingAt", readyForProcessingAt);
    c.optional("project", project);
    c.optional("result", result);
    c.optional("error", error);
    c.required("attempts", attempts);
    c.optional("createdAt", createdAt);
    c.optional("updatedAt", updatedAt);
    c.optional("processingStartedAt", processingStartedAt);
    c.optional("processingFinishedAt", processingFinishedAt);
    c.required("file", file);
}

void V2UploadFileInfo::fields(Coder& c) {
    c.required("originalName", originalName);
    c.optional("mimeType", mimeType);
    c.optional("size", size);
}

void V2UploadResultInfo::fields(Coder& c) {
    c.required("projectId", projectId);
    c.optional("imageUrl", imageUrl);
    c.optional("previewUrl", previewUrl);
    c.optional("projectUrl", projectUrl);
}

void V2UploadErrorInfo::fields(Coder& c) {
    c.required("message", message);
    c.optional("stack", stack);
}

void V2PreparedUploadResponse::fields(Coder& c) {
    c.required("uploadId", uploadId);
    c.required("status", status);
    c.required("uploadMethod", uploadMethod);
    c.required("uploadUrl", uploadUrl);
    c.optional("uploadHeaders", uploadHeaders);
    c.optional("expiresAt", expiresAt);
}

void V2UploadEnqueuedResponse::fields(Coder& c) {
    c.required("uploadId", uploadId);
    c.required("status", status);
    c.required("enqueued", enqueued);
}

void V2ProjectUpdatedResponse::fields(Coder& c) {
    c.required("updated", updated);
    c.optional("imageUrl", imageUrl);
    c.optional("previewUrl", previewUrl);
    c.optional("availablePlatforms", availablePlatforms);
}
