#pragma once

#include "Vantile/catalogue/model/ItemType.h"
#include "platform/foundation/Object.h"

#include <QString>
#include <QUrl>

class NSBundleResourceRequest;

// Where the files of an entry come from.
enum class ResourceDirectoryStatus { builtIn, onDemandInitial, onDemand, remote, custom };
constexpr auto rawTexts(ResourceDirectoryStatus) {
    return std::array{"builtIn", "onDemandInitial", "onDemand", "remote", "custom"};
}

// One entry of the catalogue's description. The item that is made from it shares it, so both learn when files turn out
// to be missing and have to come from elsewhere.
class ItemProto final : public Object {
public:
    ItemProto(const QString& id, qint64 version, ItemType type, ResourceDirectoryStatus status);
    // From "id" or "id|version". Nothing when the id cannot name a folder.
    static Ref<ItemProto> fromEntry(const QString& entry, ItemType type);

    QString id;
    qint64 version;
    ItemType type;
    ResourceDirectoryStatus status;
    Ref<NSBundleResourceRequest> initialRequest; // of the preview files
    Ref<NSBundleResourceRequest> filesRequest;

    // Only for entries on demand.
    void makeResourceRequests();

    // The folder of the description and the preview files.
    QUrl directoryURL() const;
    // The folder of all other files.
    QUrl resourcesDirectoryURL() const;
    // The item's own description.
    QUrl plistURL() const;

    QString description() const;
};
