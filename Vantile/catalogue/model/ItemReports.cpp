#include "Vantile/catalogue/model/ItemReports.h"

#include "PellamFoundation/Setting.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/URLSession.h"

#include <QUrl>

namespace {

QString name(ItemType type) {
    switch (type) {
    case ItemType::staticImage:
        return QStringLiteral("staticFont");
    case ItemType::animatedImage:
        return QStringLiteral("animatedFont");
    case ItemType::text:
        return QStringLiteral("textFont");
    case ItemType::sticker:
        return QStringLiteral("sticker");
    case ItemType::animatedSticker:
        return QStringLiteral("animatedSticker");
    case ItemType::background:
        return QStringLiteral("background");
    }
    return {};
}

QString likeName(int status) {
    return status == 1 ? QStringLiteral("like") : status == 2 ? QStringLiteral("dislike") : QStringLiteral("none");
}

void send(const char* method, const char* path, HTTPHeaders headers, ReportCompletion completion) {
    const QString address = setting("VANTILE_REPORTS"), key = setting("VANTILE_REPORTS_KEY");
    if (address.isEmpty() || key.isEmpty()) {
        if (completion) completion(false);
        return;
    }
    URLRequest request(QUrl(address + QLatin1String(path)));
    request.method = QLatin1String(method);
    request.headers = std::move(headers);
    request.headers.set(QStringLiteral("key"), key);
    URLSession::shared()->dataTask(
        request, DispatchQueue::global(),
        [completion = std::move(completion)](const URLReply& reply, const std::optional<URLError>& error) {
            if (error) print("What people use could not be reported: " + error->localizedDescription());
            if (completion) completion(!error && reply.response.status == 200);
        });
}

HTTPHeaders headersFor(const QString& itemID, ItemType type) {
    HTTPHeaders headers;
    headers.set(QStringLiteral("fontName"), itemID);
    headers.set(QStringLiteral("type"), name(type));
    return headers;
}

} // namespace

void sendItemUsageCount(const QString& itemID, ItemType type, ReportCompletion completion) {
    send("POST", "/updateCount", headersFor(itemID, type), std::move(completion));
}

void sendItemLikeStatus(const QString& itemID, int likeStatus, ItemType type, ReportCompletion completion) {
    reportEvent(QStringLiteral("LikeOrDislike"), {{likeName(likeStatus).toUtf8(), itemID}});
    HTTPHeaders headers = headersFor(itemID, type);
    headers.set(QStringLiteral("likeOrDislike"), likeName(likeStatus));
    send("PUT", "/likes/update", std::move(headers), std::move(completion));
}
