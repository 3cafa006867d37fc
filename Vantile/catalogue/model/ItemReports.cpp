#include "Vantile/catalogue/model/ItemReports.h"

#include "PellamFoundation/Setting.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/URLSession.h"

#include <QUrl>

using namespace Qt::StringLiterals;

namespace {

QString name(ItemType type) {
    switch (type) {
    case ItemType::staticImage:
        return u"staticFont"_s;
    case ItemType::animatedImage:
        return u"animatedFont"_s;
    case ItemType::text:
        return u"textFont"_s;
    case ItemType::sticker:
        return u"sticker"_s;
    case ItemType::animatedSticker:
        return u"animatedSticker"_s;
    case ItemType::background:
        return u"background"_s;
    }
    return {};
}

QString likeName(int status) {
    return status == 1 ? u"like"_s : status == 2 ? u"dislike"_s : u"none"_s;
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
    request.headers.set(u"key"_s, key);
    URLSession::shared()->dataTask(
        request, DispatchQueue::global(),
        [completion = std::move(completion)](const URLReply& reply, const std::optional<URLError>& error) {
            if (error) print("What people use could not be reported: " + error->localizedDescription());
            if (completion) completion(!error && reply.response.status == 200);
        });
}

HTTPHeaders headersFor(const QString& itemID, ItemType type) {
    HTTPHeaders headers;
    headers.set(u"fontName"_s, itemID);
    headers.set(u"type"_s, name(type));
    return headers;
}

} // namespace

void sendItemUsageCount(const QString& itemID, ItemType type, ReportCompletion completion) {
    send("POST", "/updateCount", headersFor(itemID, type), std::move(completion));
}

void sendItemLikeStatus(const QString& itemID, int likeStatus, ItemType type, ReportCompletion completion) {
    reportEvent(u"LikeOrDislike"_s, {{likeName(likeStatus).toUtf8(), itemID}});
    HTTPHeaders headers = headersFor(itemID, type);
    headers.set(u"likeOrDislike"_s, likeName(likeStatus));
    send("PUT", "/likes/update", std::move(headers), std::move(completion));
}
