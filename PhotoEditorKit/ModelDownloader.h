#pragma once

#include "platform/foundation/Error.h"
#include "platform/foundation/Token.h"

#include <functional>
#include <optional>

class NSBundleResourceRequest;

// Sees to it that the eraser's model is on this computer. All answers come on the main queue.
class ModelDownloader final : public Object {
public:
    bool isReady() const { return request != nullptr; }
    void checkAvailable(std::function<void(bool isAvailable)> completion);
    // Tells how much has come, from 0 to 1.
    void download(std::function<void(double)> tell, std::function<void(const std::optional<Error>&)> completion);

private:
    // Keeps the model here.
    Ref<NSBundleResourceRequest> request;
    Token progress;
};
