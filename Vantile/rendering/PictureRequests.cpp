#include "Vantile/rendering/PictureRequests.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/graphics/UIImage.h"

void PictureRequests::add(const OperationQueue& queue, const QString& key, std::function<Ref<UIImage>()> make,
                          Completion completion) {
    using Operation = Ref<AsynchronousBlockOperation>;
    Operation& latest = cachedOperations[key];
    if (latest) latest->cancel();
    latest = ::make<AsynchronousBlockOperation>(
        [this, key, make = std::move(make), completion = std::move(completion)](const Operation& operation) {
            const auto image = operation->isCancelled() ? nullptr : make();
            DispatchQueue::main().async([this, key, completion, operation, image] {
                const auto current = cachedOperations.find(key);
                if (current != cachedOperations.end() && current->second == operation) cachedOperations.erase(current);
                if (!operation->isCancelled()) completion(image);
                operation->finish();
            });
        });
    queue.addOperation(latest);
}
