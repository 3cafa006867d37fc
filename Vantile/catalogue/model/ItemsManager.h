#pragma once

#include "Vantile/catalogue/model/Items.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/Subject.h"
#include "platform/foundation/Task.h"

#include <QUrl>

#include <functional>
#include <optional>

class ItemsProto;

// No item or member of a pack has this id.
class ItemManagerError : public Error {
public:
    explicit ItemManagerError(const QString& id);

    const QString id;
};

// Owns the catalogue: what the program ships, what was downloaded and the person's own fonts. Main loop only.
class ItemsManager final : public Object {
public:
    static const Ref<ItemsManager>& shared();
    // For tests: reads everything anew, from where the folders and settings now are.
    static void replaceShared(Ref<ItemsManager> manager);

    // The lists are complete when it is made; the server is asked for news afterwards.
    ItemsManager();

    Ref<ItemsProto> itemsProto;
    Published<Ref<Items>> items;
    // What the lists hold has changed.
    const Subject<void> itemsUpdated;
    // Tells the person why a download does not start.
    std::function<void(const Error&)> showError;
    // Of the catalogue's files, once a server has answered.
    std::optional<QUrl> baseURL;

    // The listed item, or with a second id the member of that pack. Throws an ItemManagerError.
    Ref<ItemModel> item(const QString& id, const std::optional<QString>& packItemID = std::nullopt) const;

    // Starts to download the preview files, or all of them because a person wants the item: they hear of failures.
    void downloadItem(const Ref<ItemModel>& item, bool initial, bool noFallback = false);
    // Whether it was one of the person's own, which is then forgotten.
    bool removeItem(const QString& id, bool includingInitial);

    // How many fonts the file has brought. None when it is no font or cannot be kept; nothing has changed then.
    int importCustomFont(const QUrl& file);
    // A folder with a font and its description, as project files carry them.
    bool importCustomItemFolder(const QUrl& folder);

    // Takes over the description that was last downloaded, if there is one.
    void initializeRemote(bool keepExisting);
    void downloadRemoteCatalogue();
    void processNewRemoteItems();
    void prefetchItems();

protected:
    void didInit() override;

private:
    void downloadResources(const Ref<ItemModel>& item, bool initial, bool noFallback);
    void downloadFiles(const Ref<ItemModel>& item, bool initial);
    static Task<> findServerFor(Ref<ItemsManager> self, Ref<ItemModel> item);
    void tell(const Error& error) const;
    void fallBackToServer(const Ref<ItemModel>& item, bool initial);
    QUrl remoteURL(const QString& folder, const QString& path) const;
    bool install(const QUrl& preparedFolder, const QString& id);
};
