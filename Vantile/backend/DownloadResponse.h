#pragma once

#include "platform/foundation/Error.h"
#include "platform/foundation/Object.h"

#include <functional>
#include <optional>

enum class DownloadState { none, downloaded, failed };

// A download under way or over. It is known by its identity: who asks for the same again gets the same response, and
// takes its handlers over. They are called on the main loop. A failed download stays so; the next one starts afresh.
class DownloadResponse : public Object {
public:
    using Completion = std::function<void(const std::optional<Error>& error)>;

    explicit DownloadResponse(const QString& identity)
        : identity(identity) {}

    const QString identity;
    DownloadState downloadState() const { return state; }

    std::function<void(int percentage)> downloadingProgressHandler;
    // Called at once for what is downloaded already.
    Ref<DownloadResponse> onCompletion(Completion handler);

protected:
    void report(double fraction);
    void finish(const std::optional<Error>& error);

private:
    DownloadState state = DownloadState::none;
    Completion completionHandler;
};
