// Signing in to the admin console, and who may.

#include "tools/backend/Call.h"

#include <QUuid>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Good for the whole console. The other keys are those of the users.
constexpr auto globalKey = "local";

// Works on a copy, so the stored record keeps its key while the answer goes out without it.
QJsonObject withoutKey(QJsonObject user) {
    user.remove(u"key");
    return user;
}

// Has the shape of a stored user with counts of zero, so that callers need no case for an unknown
// id. Nothing is stored here.
QJsonObject stranger(const QString& id) {
    return {{u"userId"_s, id},
            {u"knownUser"_s, false},
            {u"stats"_s, QJsonObject{{u"downloadsCount"_s, 0}, {u"favoritesCount"_s, 0}, {u"totalSignals"_s, 0}}}};
}

// The user whom the body names. Who is new here becomes one when the record is changed.
QJsonObject userOf(const Call& call) {
    const QString id = call.body[u"userId"].toString();
    for (const auto& user : call.records[u"users"_s]) {
        if (user[u"userId"] == id) return user.toObject();
    }
    return stranger(id);
}

// Replaces the record with the same userId or puts a new one first. The functions above hand out
// copies, so a change is lost unless it passes through here.
void store(Call& call, const QJsonObject& user) {
    QJsonArray& users = call.records[u"users"_s];
    const auto place = std::find_if(users.begin(), users.end(),
                                    [&](const QJsonValue& each) { return each[u"userId"] == user[u"userId"]; });
    if (place == users.end()) {
        users.prepend(user);
    } else {
        *place = user;
    }
}

Answer session(Call& call) {
    const QString key = QString::fromUtf8(call.headers[QByteArray("admin-key")]);
    // Compared before the users are looked at, so this key works without any record or user id.
    if (key == QLatin1String(globalKey))
        return {QJsonObject{{u"isAdmin"_s, true},
                            {u"role"_s, u"superadmin"_s},
                            {u"authType"_s, u"global"_s},
                            {u"canManageAccess"_s, true}}};
    for (const auto& user : call.records[u"users"_s]) {
        const QJsonValue access = user[u"access"];
        // Key, active state and the user id in the header must all fit. A key sent with somebody
        // else's id is turned down like an unknown one.
        if (user[u"key"] != key || access[u"status"] != u"active"_s ||
            user[u"userId"] != QString::fromUtf8(call.headers[QByteArray("admin-user-id")]))
            continue;
        return {QJsonObject{{u"isAdmin"_s, true},
                            {u"role"_s, access[u"role"]},
                            {u"authType"_s, u"grant"_s},
                            {u"userId"_s, user[u"userId"]},
                            {u"keyVersion"_s, access[u"keyVersion"]},
                            {u"canManageAccess"_s, access[u"role"] == u"superadmin"_s}}};
    }
    throw Refusal{401, u"UNAUTHORIZED"_s, u"Nobody has this key."_s};
}

Answer search(Call& call) {
    QJsonArray found;
    for (const auto& user : call.records[u"users"_s]) {
        // An empty query is contained in each id and so lists all users.
        if (user[u"userId"].toString().contains(call.body[u"query"].toString(), Qt::CaseInsensitive))
            found.append(withoutKey(user.toObject()));
    }
    return page(call, found);
}

Answer giveKey(Call& call) {
    QJsonObject user = userOf(call);
    // "vk_" and 20 of the 32 hexadecimal digits of a fresh UUID.
    const QString key = u"vk_"_s + QUuid::createUuid().toString(QUuid::Id128).left(20);
    QJsonObject access = user.value(u"access").toObject();
    // Only a first grant sets role and createdAt. A user who had access before, even if revoked,
    // keeps both.
    if (access.isEmpty()) access = {{u"role"_s, u"admin"_s}, {u"createdAt"_s, now()}};
    access[u"status"] = u"active"_s;
    // A missing version reads as 0, so the first key is version 1. Revoking leaves the number
    // alone: after a revoked version 2 comes 3.
    access[u"keyVersion"] = access.value(u"keyVersion").toInteger() + 1;
    access[u"keyFingerprint"] = key.right(4);
    access[u"updatedAt"] = now();
    access.remove(u"revokedAt");
    user[u"access"] = access;
    // A user holds one key at a time, so writing the new one is what ends the old one.
    user[u"key"] = key;
    store(call, user);
    // The key leaves only as plainKey, since withoutKey() takes it out of the user.
    return {QJsonObject{{u"user"_s, withoutKey(user)},
                        {u"plainKey"_s, key},
                        {u"loginLink"_s, u"orvane.stories://admin-login?userid="_s + user[u"userId"].toString()}}};
}

Answer revoke(Call& call) {
    QJsonObject user = userOf(call);
    QJsonObject access = user.value(u"access").toObject();
    // Also met by an unknown id, as a stranger has no access. Thus revoking never adds a user.
    if (access.isEmpty()) throw Refusal{404, u"not_found"_s, u"This user has no access."_s};
    access[u"status"] = u"revoked"_s;
    stamp(access, {"updatedAt", "revokedAt"});
    user[u"access"] = access;
    // With the key gone from the record, session() cannot match it any more, whatever the status
    // says.
    user.remove(u"key");
    store(call, user);
    return {QJsonObject{{u"user"_s, user}, {u"revoked"_s, true}}};
}

const Calls access{
    {"admin/session/validate", session},
    {"admin/session/status", session},
    {"admin/access/users/search", search},
    {"admin/access/users/get", [](Call& call) { return Answer{withoutKey(userOf(call))}; }},
    {"admin/access/grant", giveKey},
    {"admin/access/rotate", giveKey},
    {"admin/access/revoke", revoke},
};

} // namespace
