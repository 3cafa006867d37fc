#include "platform/foundation/Channel.h"

#include <algorithm>

// One walk along the line, as it stands at the start. Meanwhile nobody's place changes.
class Channel::Round {
public:
    explicit Round(Channel& channel)
        : channel(channel) {
        const std::lock_guard guard(channel.lock);
        count = channel.line.size();
        number = ++channel.rounds;
        ++channel.sending;
    }
    Round(const Round&) = delete;
    Round& operator=(const Round&) = delete;
    ~Round() {
        const std::lock_guard guard(channel.lock);
        --channel.sending;
        channel.sweep();
    }

    bool isLatest() const {
        const std::lock_guard guard(channel.lock);
        return number == channel.rounds;
    }

    // Calls the next receiver that is still there. Nothing is locked meanwhile.
    bool callNext(const void* value) {
        while (index < count) {
            const auto receiver = next();
            if (!receiver || receiver->isCancelled()) continue;
            receiver->receive(value);
            return true;
        }
        return false;
    }

private:
    std::shared_ptr<Receiver> next() {
        const std::lock_guard guard(channel.lock);
        return channel.line[index++].lock();
    }

    Channel& channel;
    std::size_t index = 0;
    std::size_t count = 0;
    int number = 0;
};

std::shared_ptr<Channel::Receiver> Channel::add(Receive receive, const Look& look) {
    auto receiver = std::make_shared<Receiver>(std::move(receive));
    const std::lock_guard guard(lock);
    if (line.size() == line.capacity()) sweep();
    line.push_back(receiver);
    if (look) look(underWay.empty() ? nullptr : underWay.back());
    return receiver;
}

void Channel::send(const void* value) {
    Round round(*this);
    while (round.callNext(value)) {
    }
}

void Channel::sendLatest(const void* value) {
    Round round(*this);
    while (round.isLatest() && round.callNext(value)) {
    }
}

void Channel::sendThenStore(const void* value, const std::function<void()>& store) {
    const auto end = [&] { underWay.erase(std::ranges::find(underWay, value)); };
    {
        const std::lock_guard guard(lock);
        underWay.push_back(value);
    }
    try {
        send(value);
    } catch (...) {
        const std::lock_guard guard(lock);
        end();
        throw;
    }
    const std::lock_guard guard(lock);
    end();
    store();
}

// Those that were cancelled leave the line, unless somebody is walking along it.
void Channel::sweep() {
    if (sending == 0) std::erase_if(line, [](const auto& receiver) { return receiver.expired(); });
}
