#pragma once

#include "Vantile/backend/APIClient.h"

// What several groups of admin calls have in common.

struct AdminIdRequest {
    QString id;

    void fields(Coder& c);
};

// Translates one name anew.
struct AdminAutoTranslateRequest {
    QString id;
    std::optional<QString> sourceText;
    bool overwrite = false;
    std::optional<std::vector<QString>> langs;

    void fields(Coder& c);
};

// The same work for many.
struct AdminBatchRequest {
    std::vector<QString> ids;
    std::optional<bool> overwrite;
    std::optional<std::vector<QString>> langs;

    void fields(Coder& c);
};

// The only calls whose reply may come without data.
Task<> sendDeletion(const APIClient& client, const QString& path, const QString& id);

// For replies that only say that it worked: there must be data, whatever it is.
Task<> confirmation(Task<DataAndMeta<JSONValue>> reply);
