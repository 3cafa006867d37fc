#pragma once

#include "platform/foundation/OperationQueue.h"

#include <QString>

#include <functional>
#include <map>

class UIImage;

// Pictures that lists ask for while they scroll: made in the background one after the other, and forgotten when the
// same cell asks for another one. For the main loop.
class PictureRequests {
public:
    using Completion = std::function<void(const Ref<UIImage>&)>;

    // The completion runs on the main loop, unless the request was cancelled. It may get no picture.
    void add(const OperationQueue& queue, const QString& key, std::function<Ref<UIImage>()> make,
             Completion completion);

private:
    std::map<QString, Ref<AsynchronousBlockOperation>> cachedOperations;
};
