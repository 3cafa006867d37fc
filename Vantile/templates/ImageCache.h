#pragma once

#include "platform/foundation/Continuation.h"
#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"

#include <QUrl>

#include <map>

class UIImage;
class URLSession;
struct ResolvedURLSet;

// Where the catalogue's picture with this path is found. What cannot be resolved is its own address.
ResolvedURLSet imageAddresses(const QString& path);

// The pictures of the catalogue, in the memory that all pictures from outside share. A picture is known by its cache
// key, whichever of its addresses served it.
class ImageCache final : public Object {
public:
    static const Ref<ImageCache>& shared();
    explicit ImageCache(Ref<URLSession> session);

    // Nothing if it is not in memory.
    Ref<UIImage> image(const QString& key) const;

    // From memory, or from the first address that has a picture; nothing when none has. All who wait for a picture
    // share one download, which ends when the last of them is cancelled.
    Task<Ref<UIImage>> load(ResolvedURLSet addresses);

private:
    struct Download {
        TaskHandle task;
        int nextId = 0;
        std::map<int, Continuation<Ref<UIImage>>> waiters;
    };

    std::shared_ptr<Download> download(const ResolvedURLSet& addresses);
    void giveUp(const QString& key, const std::shared_ptr<Download>& download, int id);
    Task<> run(ResolvedURLSet addresses, std::shared_ptr<Download> download);
    Task<Ref<UIImage>> fetch(QUrl address);

    const Ref<URLSession> session;
    std::map<QString, std::shared_ptr<Download>> downloads; // by key
};
