#include "platform/foundation/MainLoop.h"

#include <QCoreApplication>
#include <QEvent>
#include <QObject>
#include <QThread>

#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace {

using Block = std::function<void()>;

const std::thread::id mainThread = std::this_thread::get_id();

int turnDepth = 0;
std::vector<Block> endings;

// Posted blocks, and the object that Qt wakes for them.
class Mailbox final : public QObject {
public:
    static Mailbox& shared() {
        static Mailbox& only = *new Mailbox;
        return only;
    }

    void post(Block block) {
        {
            const std::lock_guard guard(lock);
            blocks.push_back(std::move(block));
            if (std::exchange(isWoken, true)) return;
        }
        QCoreApplication::postEvent(this, new QEvent(QEvent::User));
    }

    // Blocks that come in meanwhile wait for the next event, so that input gets its turn between them.
    bool runWaiting() {
        std::size_t count = 0;
        {
            const std::lock_guard guard(lock);
            count = blocks.size();
        }
        for (std::size_t index = 0; index < count; ++index) {
            // Taken one by one: a block may run an event loop of its own, which goes on with the next.
            Block block;
            {
                const std::lock_guard guard(lock);
                if (blocks.empty()) break;
                block = std::move(blocks.front());
                blocks.pop_front();
            }
            const MainLoop::Turn turn;
            std::exchange(block, nullptr)();
        }
        return count > 0;
    }

protected:
    bool event(QEvent* event) override {
        if (event->type() != QEvent::User) return QObject::event(event);
        {
            const std::lock_guard guard(lock);
            isWoken = blocks.size() > 1;
            if (isWoken) QCoreApplication::postEvent(this, new QEvent(QEvent::User));
        }
        runWaiting();
        return true;
    }

private:
    Mailbox() {
        if (!MainLoop::isCurrent()) moveToThread(QCoreApplication::instance()->thread());
    }

    std::mutex lock;
    std::deque<Block> blocks;
    bool isWoken = false;
};

} // namespace

bool MainLoop::isCurrent() noexcept {
    return std::this_thread::get_id() == mainThread;
}

void MainLoop::post(Block block) {
    Mailbox::shared().post(std::move(block));
}

void MainLoop::atEndOfTurn(Block hook) {
    if (turnDepth > 0) {
        endings.push_back(std::move(hook));
    } else {
        post(std::move(hook));
    }
}

MainLoop::Turn::Turn() noexcept {
    ++turnDepth;
}

MainLoop::Turn::~Turn() {
    // A turn within a turn is a part of it.
    while (turnDepth == 1 && !endings.empty()) {
        for (const auto& hook : std::exchange(endings, {}))
            hook();
    }
    --turnDepth;
}

bool MainLoop::runPosted() {
    return Mailbox::shared().runWaiting();
}
