#pragma once

#include "Vantile/catalogue/model/ItemType.h"
#include "platform/foundation/Object.h"

#include <QString>
#include <QUrl>

#include <functional>
#include <optional>
#include <vector>

using namespace Qt::StringLiterals;

class Coder;
class ItemProto;
class ZqImage;
struct Gradient;

// A file of an item: where it lies here, and its path below the catalogue's address.
struct ItemFile {
    QUrl url;
    QString remotePath;
};

// An entry of the catalogue: a font, a pack of stickers or backgrounds, or a member of a pack. Where its files lie is
// told by `proto`; an item without one has none.
class ItemModel : public Object {
public:
    // Complete as it is: nothing to download.
    explicit ItemModel(const QString& id = {});

    QString id;
    QString fontDescription;
    QString name; // Russian
    QString nameEn;
    QString abcColorText = u"white"_s;
    QString abcColorEdit = u"mostlyBlack"_s;
    bool onlyRussian = false;
    std::optional<QString> authorName;
    std::optional<QString> authorURL;
    bool blendmodeAvailable = true;
    Ref<ItemProto> proto;

    // The item's description. A tint in it is kept as the person's, unless there is one.
    virtual void fields(Coder& c);

    // The name by which lists and favourites know the item: the members of a pack share its id.
    virtual QString itemKey() const { return id; }
    virtual ItemType itemType() const { return ItemType::staticImage; }
    virtual bool defaultBlendModeAvailable() const { return true; }
    QString localizedName() const;
    // For logs: id, version, status.
    QString versionDescription() const;
    bool operator==(const ItemModel& other) const { return itemKey() == other.itemKey(); }

    // Pictures. A member of a pack has one of its own, everything else a promotional one.
    virtual Ref<ZqImage> previewImage() const;
    virtual Ref<ZqImage> image(const std::optional<Gradient>& tintColor) const;
    virtual Ref<ZqImage> thumbnail(const std::optional<Gradient>& tintColor) const;

    // What the person has chosen for the item. The members of a pack have their pack's.
    std::optional<Gradient> tintColor() const;
    void saveTintColor(const std::optional<Gradient>& tintColor);
    // 1: liked, 2: disliked, 0: neither.
    int likeStatus() const;

    // Downloads. The catalogue's manager keeps these up to date.
    bool isDownloadable = false;
    bool isInitialDownloading = false;
    bool isDownloading = false;
    int currentDownloadingProgress = 0; // 0 to 100
    std::function<void()> progressUpdateHandler;
    std::function<void()> downloadingStateUpdateHandler;
    bool isInitialyDownloaded = false;
    bool isDownloaded = false;
    virtual void refreshDownloadState();

    // Files. None without a `proto`.
    std::optional<QUrl> resourcesDirectoryURL() const;
    std::optional<QUrl> plistFileURL() const;
    virtual QString promoImageName() const { return {}; }
    virtual std::optional<QUrl> promoImageURL() const;
    std::optional<QUrl> backImageURL() const;

    virtual std::vector<ItemFile> initialFileList() const; // what lists show
    virtual std::vector<ItemFile> fullFileList() const;
    virtual std::vector<QUrl> cachedFileURLs() const { return {}; } // made from the others
    std::vector<QString> missingInitialFiles() const;
    std::vector<QString> missingFullFiles() const;
    std::vector<QUrl> fullFileURLs() const;
    std::vector<QUrl> allFileURLs() const;
    // Shipped files stay.
    void removeFiles(bool includingInitial);

    // The items that match a text: by name or tag, in part or, for filters, exactly.
    static std::vector<Ref<ItemModel>> filter(const std::vector<Ref<ItemModel>>& items,
                                              const std::optional<QString>& text, bool exact);

protected:
    std::optional<QUrl> initialFileURL(const QString& name) const;
    std::optional<QUrl> resourceURL(const QString& name) const;
    Ref<ZqImage> tintedPromoImage() const;
};
