#include "tools/backend/Backend.h"

#include "tools/backend/Call.h"
#include "tools/backend/OlderAPI.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

namespace {

HttpReply json(const QJsonObject& content, int status = 200) {
    return {.status = status, .body = QJsonDocument(content).toJson(QJsonDocument::Compact)};
}

HttpReply refusal(int status, const QString& code, const QString& message) {
    return json({{u"success"_s, false}, {u"error"_s, QJsonObject{{u"code"_s, code}, {u"message"_s, message}}}}, status);
}

HttpReply webPage(int status) {
    return {
        .status = status, .type = "text/html", .body = "<!doctype html><title>Sorry</title><p>Something went wrong."};
}

bool needsAdmin(const QString& path) {
    return (path.startsWith(u"admin/") && path != u"admin/session/validate") || path.startsWith(u"promotions/");
}

HttpReply inTrouble(const QString& kind, HttpReply reply) {
    if (kind == u"stall") reply.isSent = false;
    if (kind == u"cut") reply.cutAfter = reply.body.size() / 2;
    if (kind == u"empty") reply.body.clear();
    if (kind == u"html") return webPage(200);
    if (kind == u"fail") return webPage(500);
    if (kind == u"refuse") return refusal(403, u"forbidden"_s, u"Not for you today."_s);
    return reply;
}

QByteArray typeOf(const QString& suffix) {
    static const QMap<QString, QByteArray> types{{u"webp"_s, "image/webp"},
                                                 {u"png"_s, "image/png"},
                                                 {u"jpg"_s, "image/jpeg"},
                                                 {u"pellamproj"_s, "application/zip"}};
    return types.value(suffix, "application/octet-stream");
}

} // namespace

HttpReply Backend::answer(const HttpRequest& request) {
    // Sets or ends a trouble while the server runs: /trouble?stall=feed/get, /trouble?fail, /trouble
    if (request.path == u"/trouble") {
        troubles.clear();
        for (const auto& [kind, path] : request.query.queryItems())
            troubles.append({kind, path});
        return json({{u"success"_s, true}});
    }

    const QString prefix = u"/api/v2/"_s;
    const bool isCall = request.path.startsWith(prefix);
    const QString path = request.path.mid(isCall ? prefix.size() : 1);
    const HttpReply reply = isCall                     ? call(request, path)
                            : path.startsWith(u"api/") ? answerOlderAPI(request, records)
                                                       : file(path);
    for (const Trouble& trouble : std::as_const(troubles)) {
        if (trouble.path.isEmpty() || trouble.path == path) return inTrouble(trouble.kind, reply);
    }
    return reply;
}

HttpReply Backend::call(const HttpRequest& request, const QString& path) {
    if (path.isEmpty()) return json({{u"success"_s, true}}); // somebody asks whether anybody is there
    if (request.headers["api-key"] != apiKey)
        return refusal(401, u"unauthorized"_s, u"The API key is missing or wrong."_s);
    if (needsAdmin(path) && request.headers["admin-key"].isEmpty())
        return refusal(401, u"unauthorized"_s, u"The admin key is missing."_s);

    Call call{path, QJsonDocument::fromJson(request.body).object(), request.headers, records};
    Answer answer;
    try {
        if (const auto* handler = Calls::find(path)) {
            answer = (*handler)(call);
        } else {
            QFile file(QDir(records.folder).filePath(path + u".json"_s));
            if (path.contains(u"..") || !file.open(QIODevice::ReadOnly))
                return refusal(404, u"not_found"_s, u"There is no call "_s + path);
            const QJsonDocument content = QJsonDocument::fromJson(file.readAll());
            answer = content.isArray() ? page(call, content.array()) : Answer{content.object()};
        }
    } catch (const Refusal& reason) {
        return refusal(reason.status, reason.code, reason.message);
    }
    QJsonObject envelope{{u"success"_s, true}};
    if (!answer.data.isUndefined()) envelope[u"data"] = answer.data;
    if (!answer.meta.isEmpty()) envelope[u"meta"] = answer.meta;
    return json(envelope);
}

HttpReply Backend::file(const QString& path) const {
    QFile file(QDir(records.folder + u"/files"_s).filePath(path));
    if (path.contains(u"..") || !QFileInfo(file).isFile() || !file.open(QIODevice::ReadOnly)) return webPage(404);
    return {.type = typeOf(QFileInfo(file).suffix()), .body = file.readAll()};
}
