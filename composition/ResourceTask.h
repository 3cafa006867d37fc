/*
 * Wraps a callback that stops a load; cancelling without one does nothing, and each further call
 * runs it again.
 */
#pragma once

#include "platform/foundation/Object.h"

// Media that are being loaded.
class ResourceTask final : public Object {
public:
    explicit ResourceTask(std::function<void()> cancel = {})
        : cancelHandler(std::move(cancel)) {}

    void cancel() const {
        if (cancelHandler) cancelHandler();
    }

private:
    const std::function<void()> cancelHandler;
};
