#pragma once

#include "platform/foundation/Lazy.h"
#include "platform/foundation/ThreadPool.h"

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>

// A delayed block that can still be called off, from any thread. Dropping the item changes nothing.
class DispatchWorkItem {
public:
    DispatchWorkItem() = default;
    explicit DispatchWorkItem(std::function<void()> block);

    void run() const;
    void cancel() const;

private:
    struct Work;
    std::shared_ptr<Work> work;
};

// Runs blocks later, never inline. A serial queue runs one at a time in the order of posting and costs a few bytes
// until its first block; a copy is the same queue. The global queues run their blocks side by side.
class DispatchQueue {
public:
    explicit DispatchQueue(const char* label, QualityOfService quality = QualityOfService::default_);
    DispatchQueue(const DispatchQueue& other);
    DispatchQueue& operator=(const DispatchQueue&) = delete;
    ~DispatchQueue();

    static const DispatchQueue& main();
    static const DispatchQueue& global(QualityOfService quality = QualityOfService::default_);

    void async(std::function<void()> block) const;
    DispatchWorkItem asyncAfter(double seconds, std::function<void()> block) const;

    // Runs `work` when its turn has come, and returns its result or throws its exception.
    template <class Function>
    std::invoke_result_t<Function&> sync(Function&& work) const;

    class Line;

private:
    DispatchQueue(const char* label, std::shared_ptr<Line> line);
    const std::shared_ptr<Line>& line() const;
    void runAndWait(const std::function<void()>& work) const;

    const char* name;
    QualityOfService quality = QualityOfService::default_;
    Lazy<Line> ownLine;
};

template <class Function>
std::invoke_result_t<Function&> DispatchQueue::sync(Function&& work) const {
    using Result = std::invoke_result_t<Function&>;
    std::exception_ptr error;
    const auto run = [&](const auto& body) {
        runAndWait([&] {
            try {
                body();
            } catch (...) {
                error = std::current_exception();
            }
        });
        if (error) std::rethrow_exception(error);
    };
    if constexpr (std::is_void_v<Result>) {
        run([&] { work(); });
    } else {
        std::optional<Result> result;
        run([&] { result.emplace(work()); });
        return *std::move(result);
    }
}
