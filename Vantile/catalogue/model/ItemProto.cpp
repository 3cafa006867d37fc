#include "Vantile/catalogue/model/ItemProto.h"

#include "Vantile/catalogue/model/ResourceLocations.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/NSBundleResourceRequest.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/foundation/RawValue.h"

#include <QStringList>

using namespace Qt::StringLiterals;

namespace {

Ref<NSBundleResourceRequest> request(const QString& tag, double priority) {
    const auto request = make<NSBundleResourceRequest>(std::set{tag}, Bundle(catalogueResourcesURL().toLocalFile()));
    request->loadingPriority = priority;
    return request;
}

} // namespace

ItemProto::ItemProto(const QString& id, qint64 version, ItemType type, ResourceDirectoryStatus status)
    : id(id)
    , version(version)
    , type(type)
    , status(status) {}

Ref<ItemProto> ItemProto::fromEntry(const QString& entry, ItemType type) {
    const QStringList pieces = entry.split(u'|', Qt::SkipEmptyParts);
    const auto id = pieces.isEmpty() ? std::nullopt : plainFileName(pieces[0]);
    if (!id) return nullptr;
    bool isNumber = false;
    const qint64 version = pieces.value(1).toLongLong(&isNumber);
    return make<ItemProto>(*id, isNumber ? version : 1, type, ResourceDirectoryStatus::remote);
}

void ItemProto::makeResourceRequests() {
    const bool isInitial = status == ResourceDirectoryStatus::onDemandInitial;
    if (!isInitial && status != ResourceDirectoryStatus::onDemand) return;
    initialRequest = request(id + u"_initial"_s, isInitial ? 0.7 : 0.5);
    filesRequest = request(id, 0.8);
}

QUrl ItemProto::directoryURL() const {
    const bool isApart = status == ResourceDirectoryStatus::builtIn && type != ItemType::text;
    return isApart ? appendingPathComponent(catalogueResourcesURL(), id + u"_initial"_s) : resourcesDirectoryURL();
}

QUrl ItemProto::resourcesDirectoryURL() const {
    const bool isShipped = status == ResourceDirectoryStatus::builtIn;
    return appendingPathComponent(isShipped ? catalogueResourcesURL() : downloadedItemsURL(), id);
}

QUrl ItemProto::plistURL() const {
    const bool isApart = status == ResourceDirectoryStatus::builtIn && type != ItemType::text;
    return appendingPathComponent(isApart ? catalogueResourcesURL() : resourcesDirectoryURL(), id + u".plist"_s);
}

QString ItemProto::description() const {
    return id + u'|' + QString::number(version) + u' ' + rawValue(type) + u" - "_s + rawValue(status);
}
