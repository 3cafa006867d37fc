#include "platform/foundation/DispatchQueue.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/MainLoop.h"
#include "platform/foundation/Semaphore.h"

#include <QtGlobal>

#include <array>
#include <atomic>
#include <mutex>
#include <utility>
#include <vector>

using Block = std::function<void()>;

struct DispatchWorkItem::Work {
    explicit Work(Block block)
        : block(std::move(block)) {}

    // The block goes to whoever comes first: the run or the cancellation.
    Block take() { return isTaken.exchange(true) ? nullptr : std::exchange(block, nullptr); }

    std::atomic<bool> isTaken = false;
    Block block;
};

DispatchWorkItem::DispatchWorkItem(Block block)
    : work(std::make_shared<Work>(std::move(block))) {}

void DispatchWorkItem::run() const {
    if (const Block block = work ? work->take() : nullptr) block();
}

void DispatchWorkItem::cancel() const {
    if (work) work->take();
}

// Where the blocks of a queue line up.
class DispatchQueue::Line : public std::enable_shared_from_this<Line> {
public:
    virtual ~Line() = default;
    virtual void add(Block block) = 0;
    virtual void runAndWait(const Block& work) {
        Semaphore done(0);
        add([&] {
            work();
            done.signal();
        });
        done.wait();
    }
};

namespace {

class MainLine final : public DispatchQueue::Line {
public:
    void add(Block block) override { MainLoop::post(std::move(block)); }
    void runAndWait(const Block& work) override {
        if (MainLoop::isCurrent()) qFatal("The main queue would wait for itself");
        Line::runAndWait(work);
    }
};

class GlobalLine final : public DispatchQueue::Line {
public:
    explicit GlobalLine(QualityOfService quality)
        : quality(quality) {}
    void add(Block block) override { ThreadPool::run(quality, std::move(block)); }
    void runAndWait(const Block& work) override { work(); }

private:
    const QualityOfService quality;
};

class SerialLine final : public DispatchQueue::Line {
public:
    SerialLine(const char* label, QualityOfService quality)
        : label(label)
        , quality(quality) {}

    void add(Block block) override {
        {
            const std::lock_guard guard(lock);
            waiting.push_back(std::move(block));
            if (std::exchange(isBusy, true)) return;
        }
        runWaitingOnPool();
    }

    // An idle queue is lent to the calling thread, which is faster than changing threads.
    void runAndWait(const Block& work) override {
        if (running == this) qFatal("The queue \"%s\" would wait for itself", label);
        if (!borrow()) return Line::runAndWait(work);
        run(work);
        goOn();
    }

private:
    bool borrow() {
        const std::lock_guard guard(lock);
        return !std::exchange(isBusy, true);
    }

    void run(const Block& block) const {
        const auto* outer = std::exchange(running, this);
        block();
        running = outer;
    }

    void runWaitingOnPool() {
        ThreadPool::run(quality, [self = shared_from_this(), this] {
            std::vector<Block> blocks;
            {
                const std::lock_guard guard(lock);
                blocks.swap(waiting);
            }
            for (auto& block : blocks)
                run(std::exchange(block, nullptr));
            goOn();
        });
    }

    // Through the pool again, so that a busy queue leaves room for the others.
    void goOn() {
        {
            const std::lock_guard guard(lock);
            isBusy = !waiting.empty();
            if (!isBusy) return;
        }
        runWaitingOnPool();
    }

    static thread_local const SerialLine* running;

    const char* const label;
    const QualityOfService quality;
    std::mutex lock;
    std::vector<Block> waiting;
    bool isBusy = false;
};

thread_local const SerialLine* SerialLine::running = nullptr;

} // namespace

DispatchQueue::DispatchQueue(const char* label, QualityOfService quality)
    : name(label)
    , quality(quality) {}
DispatchQueue::DispatchQueue(const char* label, std::shared_ptr<Line> line)
    : name(label)
    , ownLine(std::move(line)) {}
DispatchQueue::DispatchQueue(const DispatchQueue& other)
    : name(other.name)
    , quality(other.quality)
    , ownLine(other.line()) {}
DispatchQueue::~DispatchQueue() = default;

const DispatchQueue& DispatchQueue::main() {
    static const DispatchQueue& queue = *new DispatchQueue("main", std::make_shared<MainLine>());
    return queue;
}

const DispatchQueue& DispatchQueue::global(QualityOfService quality) {
    static const auto& queues = *[] {
        auto* all = new std::array<const DispatchQueue*, 5>;
        for (std::size_t index = 0; index < all->size(); ++index) {
            (*all)[index] =
                new DispatchQueue("global", std::make_shared<GlobalLine>(static_cast<QualityOfService>(index)));
        }
        return all;
    }();
    return *queues.at(static_cast<std::size_t>(quality));
}

const std::shared_ptr<DispatchQueue::Line>& DispatchQueue::line() const {
    return ownLine.get([this] { return std::make_shared<SerialLine>(name, quality); });
}

void DispatchQueue::async(Block block) const {
    line()->add(std::move(block));
}

DispatchWorkItem DispatchQueue::asyncAfter(double seconds, Block block) const {
    const DispatchWorkItem item(std::move(block));
    Clock& clock = Clock::current();
    clock.schedule(clock.mediaTime() + seconds, [item, line = line()] { line->add([item] { item.run(); }); });
    return item;
}

void DispatchQueue::runAndWait(const Block& work) const {
    line()->runAndWait(work);
}
