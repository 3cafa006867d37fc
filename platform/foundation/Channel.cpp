#include "platform/foundation/Channel.h"

#include <algorithm>

namespace {

template <class Function>
struct AtEnd {
    explicit AtEnd(Function function)
        : function(std::move(function)) {}
    AtEnd(const AtEnd&) = delete;
    AtEnd& operator=(const AtEnd&) = delete;
    ~AtEnd() { function(); }
    Function function;
};

} // namespace

std::shared_ptr<Channel::Receiver> Channel::add(Receive receive, const Look& look) {
    auto receiver = std::make_shared<Receiver>(std::move(receive));
    const std::lock_guard guard(lock);
    if (line.size() == line.capacity()) sweep();
    line.push_back(receiver);
    if (look) look(underWay.empty() ? nullptr : underWay.back());
    return receiver;
}

void Channel::send(const void* value) {
    std::size_t count = 0;
    {
        const std::lock_guard guard(lock);
        count = line.size();
        ++sending;
    }
    const AtEnd end([this] {
        const std::lock_guard guard(lock);
        --sending;
        sweep();
    });
    for (std::size_t index = 0; index < count; ++index) {
        const auto receiver = at(index);
        if (receiver && !receiver->isCancelled()) receiver->receive(value);
    }
}

void Channel::sendThenStore(const void* value, const std::function<void()>& store) {
    {
        const std::lock_guard guard(lock);
        underWay.push_back(value);
    }
    bool isSent = false;
    const AtEnd end([&] {
        const std::lock_guard guard(lock);
        underWay.erase(std::ranges::find(underWay, value));
        if (isSent) store();
    });
    send(value);
    isSent = true;
}

std::shared_ptr<Channel::Receiver> Channel::at(std::size_t index) {
    const std::lock_guard guard(lock);
    return line[index].lock();
}

// Those that were cancelled leave the line, unless somebody is walking along it.
void Channel::sweep() {
    if (sending == 0) std::erase_if(line, [](const auto& receiver) { return receiver.expired(); });
}
