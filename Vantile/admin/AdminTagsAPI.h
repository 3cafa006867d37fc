/*
 * Declares the admin commands for tags and the body that create and update share.
 */
#pragma once

#include "Vantile/admin/AdminRequests.h"
#include "Vantile/backend/V2Project.h"

#include <map>

struct AdminTagsAPI {
    using AutoTranslateRequest = AdminAutoTranslateRequest;
    using BatchRequest = AdminBatchRequest;

    // Also serves as the earlier state in update. Fill both from the same tag, or a field that
    // differs by mistake counts as a change.
    struct UpsertRequest {
        std::optional<QString> id;
        std::optional<V2ProjectType> projectType;
        std::optional<QString> name;
        std::optional<std::map<QString, QString>> translations;
        std::optional<QString> emoji;
        std::optional<QString> colorText;
        std::optional<QString> colorBackground;
        std::optional<bool> hidden;
        void fields(Coder& c);
    };

    APIClient client;

    Task<JSONValue> create(const UpsertRequest& request) const;
    // As it was before: only what is different goes out.
    Task<JSONValue> update(const UpsertRequest& request, const std::optional<UpsertRequest>& before = {}) const;
    // delete is a C++ keyword, hence the underscore.
    Task<> delete_(const QString& id) const;
    Task<JSONValue> autoTranslate(const AutoTranslateRequest& request) const;
    Task<JSONValue> retranslate(const BatchRequest& request) const;
};
