/*
 * Hands each preview to a queue of its own and remembers its target URL until the work is done, so
 * a repeated request meanwhile is ignored.
 */
#include "Vantile/catalogue/model/StickerConverter.h"

#include "Vantile/catalogue/model/StickerModel.h"
#include "platform/foundation/OperationQueue.h"

#include <mutex>
#include <set>

void StickerConverter::makePreview(const Ref<StickerModel>& sticker) {
    static const auto& queue = *new OperationQueue(1, QualityOfService::utility);
    static std::mutex lock;
    static auto& pending = *new std::set<QUrl>();

    const auto preview = sticker->thumbnailURL();
    if (!preview) return;
    {
        const std::lock_guard guard(lock);
        if (!pending.insert(*preview).second) return;
    }
    queue.addOperation([sticker, preview = *preview] {
        sticker->writeAnimatedWebP(preview, {192, 192}, false);
        // Locked only after the slow writing, so that callers need not wait for it.
        const std::lock_guard guard(lock);
        pending.erase(preview);
    });
}
