#pragma once

#include "Vantile/backend/APIClient.h"

#include <map>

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

// One piece of work for many records.
struct AdminBatchRequest {
    std::vector<QString> ids;
    std::optional<bool> overwrite;
    std::optional<std::vector<QString>> langs;

    void fields(Coder& c);
};

// What an update tells: the record's id, the members that are others than before, and null for those that have gone. So
// whoever changes something else of the record meanwhile keeps that. Without a former request it is everything.
using AdminChanges = std::map<QString, JSONValue>;
AdminChanges changesSince(const JSONValue& before, const JSONValue& now);
template <class Request>
AdminChanges changesSince(const std::optional<Request>& before, const Request& now) {
    constexpr auto dates = Coder::Dates::iso8601;
    return changesSince(before ? Coder::write(*before, dates) : JSONValue(), Coder::write(now, dates));
}

// The only calls whose reply may come without data.
Task<> sendDeletion(const APIClient& client, const QString& path, const QString& id);

// For replies that only say that it worked: there must be data, whatever it is.
Task<> confirmation(Task<DataAndMeta<JSONValue>> reply);
