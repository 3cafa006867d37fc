/*
 * Turns one HTTP request into one reply. Requests that seem to come from a web page are refused
 * first, then the control paths for troubles, renewing and the call log are served, and the rest
 * goes by its path and method to a catalogue call, subtitles, an upload, the older API or a stored
 * file. Code further down reports failure by throwing a Refusal, which becomes an error envelope
 * here. A trouble set for the path is applied last, to the finished reply. Calls work on one
 * shared Records object, so a change made by one is there for the next.
 */
#include "tools/backend/Backend.h"

#include "tools/backend/Call.h"
#include "tools/backend/OlderAPI.h"
#include "tools/backend/subtitles.h"

#include <QJsonDocument>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

HttpReply json(const QJsonObject& content, int status = 200) {
    return {.status = status, .body = QJsonDocument(content).toJson(QJsonDocument::Compact)};
}

HttpReply refusal(const Refusal& reason) {
    const QJsonObject error{{u"code"_s, reason.code}, {u"message"_s, reason.message}};
    return json({{u"success"_s, false}, {u"error"_s, error}}, reason.status);
}

HttpReply webPage(int status) {
    return {
        .status = status, .type = "text/html", .body = "<!doctype html><title>Sorry</title><p>Something went wrong."};
}

bool needsAdmin(const QString& path) {
    // The feed asks promotions/list through its handler and not over HTTP, so it gets the
    // promotions without passing this check.
    return (path.startsWith(u"admin/") && path != u"admin/session/validate") || path.startsWith(u"promotions/");
}

// Whatever never arrives, or is refused, changes nothing.
bool isCarriedOut(const QString& trouble) {
    // A client that repeats a call after one of these three makes the change twice: a repeated
    // create leaves two records with different ids.
    return trouble.isEmpty() || trouble == u"slow" || trouble == u"cut" || trouble == u"empty";
}

HttpReply inTrouble(const QString& kind, HttpReply reply) {
    if (kind == u"stall") reply.isSent = false;
    if (kind == u"slow") reply.delay = 1000;
    // The division drops the remainder, so a body of 101 bytes is cut after 50.
    if (kind == u"cut") reply.cutAfter = reply.body.size() / 2;
    if (kind == u"empty") reply.body.clear();
    if (kind == u"html") return webPage(200);
    if (kind == u"fail") return webPage(500);
    if (kind == u"refuse") return refusal({403, u"forbidden"_s, u"Not for you today."_s});
    return reply;
}

QByteArray typeOf(const QString& path) {
    if (path.endsWith(u".webp")) return "image/webp";
    return path.endsWith(u".pellamproj") ? "application/zip" : "application/octet-stream";
}

// In the files, "$projectId" stands for that member of the request, and "@slow-sunday" for the project of that id.
QJsonValue filledIn(const QJsonValue& value, const Call& call) {
    if (value.isArray()) {
        QJsonArray list = value.toArray();
        // An entry is a reference into the array, although it is declared without &, so assigning
        // to it changes the list. The same holds for the members of an object below.
        for (auto entry : list)
            entry = filledIn(entry, call);
        return list;
    }
    if (value.isObject()) {
        QJsonObject object = value.toObject();
        for (auto member : object)
            member = filledIn(member, call);
        return object;
    }
    if (!value.isString()) return value;
    // The replacement comes before the test for "@", so the two can be combined: with the
    // projectId "p1", "@$projectId" becomes "@p1" and then the whole project p1. An id that no
    // project has ends the call with a 404.
    const QString text = value.toString().replace(u"$projectId"_s, call.body[u"projectId"].toString());
    if (!text.startsWith(u'@')) return text;
    const QJsonArray& projects = call.records[u"projects"_s];
    return shown(projects[placeOf(projects, text.mid(1))].toObject());
}

Answer answerFromFile(const Call& call) {
    const auto content = call.records.file(call.path + u".json"_s);
    if (!content) throw Refusal{404, u"not_found"_s, u"There is no call "_s + call.path};
    const QJsonDocument document = QJsonDocument::fromJson(*content);
    if (document.isArray()) return page(call, filledIn(document.array(), call).toArray());
    return {filledIn(document.object(), call)};
}

// Pages that somebody reads in a browser, which would speak for the person at this computer.
bool isFromPage(const HttpRequest& request) {
    // The port is dropped, so "localhost:8080" counts as "localhost". A foreign name that resolves
    // to this computer is still refused, because the name is compared and not the address.
    const QByteArray host = request.headers["host"].split(':').first();
    return request.headers.contains("origin") || request.headers["sec-fetch-site"] == "cross-site" ||
           (!host.isEmpty() && host != "localhost" && host != "127.0.0.1");
}

} // namespace

HttpReply Backend::answer(const HttpRequest& request) {
    // This stands before the control paths, so that a web page can't set troubles or read the call
    // log either.
    if (isFromPage(request)) return refusal({403, u"forbidden"_s, u"This is for programs of this computer."_s});

    // Sets or ends a trouble while the server runs: /trouble?stall=feed/get, /trouble?fail, /trouble
    if (request.path == u"/trouble") {
        // A request replaces the whole set and does not add to it, which is why the bare path ends
        // the troubles.
        troubles.clear();
        for (const auto& [kind, path] : request.query.queryItems())
            troubles.append({kind, path});
        return json({{u"success"_s, true}});
    }

    if (request.path == u"/renew") {
        records.least = request.query.queryItemValue(u"records"_s).toLongLong();
        records.forgetChanges();
        return json({{u"success"_s, true}});
    }

    // Lists what was asked since the last time: [{"path": "tags/search", "body": {…}}]
    if (request.path == u"/calls") return {.body = QJsonDocument(std::exchange(calls, {})).toJson()};

    const QString prefix = u"/api/v2/"_s;
    const bool isCall = request.path.startsWith(prefix);
    // "/api/v2/tags/search" becomes "tags/search", and "/subtitles" becomes "subtitles". Troubles
    // are compared with this short form, and the first that fits wins.
    const QString path = request.path.mid(isCall ? prefix.size() : 1);
    const auto trouble =
        std::ranges::find_if(troubles, [&](const Trouble& each) { return each.path.isEmpty() || each.path == path; });
    const QString kind = trouble == troubles.end() ? QString() : trouble->kind;
    HttpReply reply;
    try {
        // The order matters: subtitles are tested before the method, so a PUT below them still
        // reaches answerSubtitles.
        if (isCall) {
            reply = call(request, path, isCarriedOut(kind));
        } else if (path.startsWith(u"subtitles")) {
            reply = answerSubtitles(request, records);
        } else if (request.method == "PUT") {
            reply = {}; // an uploaded project, into which nobody looks
        } else {
            reply = path.startsWith(u"api/") ? answerOlderAPI(request, records) : file(path);
        }
    } catch (const Refusal& reason) {
        reply = refusal(reason);
    }
    // Refusals pass through here too, so a trouble also changes or replaces an error reply.
    return inTrouble(kind, reply);
}

HttpReply Backend::call(const HttpRequest& request, const QString& path, bool isCarriedOut) {
    // Answered before the key is checked, so this works without one.
    if (path.isEmpty()) return json({{u"success"_s, true}}); // somebody asks whether anybody is there
    if (request.headers["api-key"] != apiKey)
        throw Refusal{401, u"unauthorized"_s, u"The API key is missing or wrong."_s};
    if (needsAdmin(path)) letIn(request, path);

    Call call{path, QJsonDocument::fromJson(request.body).object(), request.headers, records};
    // Noted before the trouble is looked at, so a call that is not carried out is listed as well.
    // One refused for its keys has already left by an exception and is not.
    calls.append(QJsonObject{{u"path"_s, path}, {u"body"_s, call.body}});
    if (calls.size() > 1000) calls.removeFirst();
    // The empty reply is not what the client gets: inTrouble holds it back or puts another in its
    // place.
    if (!isCarriedOut) return {};
    // Must run before the handler, which would otherwise still see a project as unpublished though
    // its day has come.
    publishDue(call);
    const auto* handler = Calls::find(path);
    const Answer answer = handler ? (*handler)(call) : answerFromFile(call);
    QJsonObject envelope{{u"success"_s, true}};
    if (!answer.data.isUndefined()) envelope[u"data"] = answer.data;
    if (!answer.meta.isEmpty()) envelope[u"meta"] = answer.meta;
    return json(envelope);
}

// Only whoever has a key that works, and to the keys of others only a superadmin.
void Backend::letIn(const HttpRequest& request, const QString& path) {
    if (request.headers["admin-key"].isEmpty()) throw Refusal{401, u"unauthorized"_s, u"The admin key is missing."_s};
    Call question{u"admin/session/status"_s, {}, request.headers, records};
    // Runs the handler directly, so this question is neither noted in the list of calls nor let in
    // again, which would never end. The path must be in the table, as find gives null for others.
    const QJsonValue session = (*Calls::find(question.path))(question).data;
    if (path.startsWith(u"admin/access/") && !session[u"canManageAccess"].toBool())
        throw Refusal{403, u"FORBIDDEN"_s, u"Only a superadmin gives keys."_s};
}

HttpReply Backend::file(const QString& path) const {
    const auto content = records.file(u"files/"_s + path);
    return content ? HttpReply{.type = typeOf(path), .body = *content} : webPage(404);
}
