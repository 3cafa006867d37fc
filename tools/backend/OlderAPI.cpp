/*
 * Maps older paths onto the newer calls: it builds a Call from the request, runs what Calls::find
 * gives for its path and sends back just the data of the result. The paths are tried from top to
 * bottom, and what matches none gets 404.
 */
#include "tools/backend/OlderAPI.h"

#include "tools/backend/Call.h"

#include <QJsonDocument>

using namespace Qt::StringLiterals;

namespace {

HttpReply json(const QJsonDocument& content) {
    return {.body = content.toJson(QJsonDocument::Compact)};
}

} // namespace

HttpReply answerOlderAPI(const HttpRequest& request, Records& records) {
    const QJsonObject search = QJsonDocument::fromJson(request.body).object();
    const auto listOf = [&](const char* path, const QJsonObject& body) {
        Call call{QString::fromLatin1(path), body, request.headers, records};
        // Calls::find has to know the path, since its result is used at once. Data that is no list
        // goes out as an empty one.
        return json(QJsonDocument((*Calls::find(call.path))(call).data.toArray()));
    };
    const auto number = [&](const QString& name) { return request.query.queryItemValue(name).toInt(); };

    if (request.path == u"/api/feed/lastupdate/")
        return json(QJsonDocument(QJsonObject{{u"lastUpdated"_s, u"2026-05-08T06:13:20.000Z"_s}}));
    if (request.path == u"/api/feed/")
        return listOf("feed/get", {{u"offset"_s, number(u"offset"_s)}, {u"limit"_s, number(u"limit"_s)}});
    if (request.path == u"/api/tags") return listOf("tags/search", search);
    if (request.path == u"/api/projects/search") {
        const QJsonObject options = search[u"filterOptions"].toObject();
        QJsonObject body = search;
        // Only the filter is rebuilt, with filterTags now called tags; the other members go along
        // as they came, and a missing list becomes an empty one.
        body[u"filter"] = QJsonObject{{u"tags"_s, options[u"filterTags"].toArray()},
                                      {u"combineTags"_s, options[u"combineTags"].toArray()},
                                      {u"projectIds"_s, options[u"projectIds"].toArray()}};
        return listOf("projects/search", body);
    }
    // This exact path has to be tested before the prefix below, which matches it too.
    if (request.path == u"/api/projects/") {
        // A form with the file and what the person has said about themselves.
        const qsizetype start = request.body.indexOf("\r\n\r\n", request.body.indexOf("name=\"projectObj\""));
        // With the blank line at 200 and the next boundary at 254, the JSON is the 50 bytes from
        // 204 on.
        const QByteArray said = request.body.mid(start + 4, request.body.indexOf("\r\n--", start + 4) - start - 4);
        Call call{u"projects/offer"_s, QJsonDocument::fromJson(said).object(), request.headers, records};
        return json(QJsonDocument((*Calls::find(call.path))(call).data.toObject()));
    }
    // Uses of a template.
    if (request.path.startsWith(u"/api/projects/")) return json(QJsonDocument(QJsonObject()));
    return {.status = 404};
}
