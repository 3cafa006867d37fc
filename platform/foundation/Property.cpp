#include "platform/foundation/Property.h"

struct AnyProperty::Listeners {
    Channel channel;
    Reaction reaction;
    // Those who show the value.
    Lazy<Channel> views;
};

AnyProperty::AnyProperty() noexcept
    : object([this] {
        const Construction* construction = Construction::around(this);
        return construction ? construction->object : nullptr;
    }()) {}

Token AnyProperty::onChange(std::function<void()> function) const {
    return Token(channel().add([function = std::move(function)](const void*) { function(); }));
}

Token AnyProperty::afterChange(std::function<void()> function) const {
    return Token(listeners()->views.get(std::make_shared<Channel>)->add([function = std::move(function)](const void*) {
        function();
    }));
}

bool AnyProperty::hasListeners() const noexcept {
    if (madeListeners.isMade()) return true;
    const Subject<void>* willChange = object ? object->willChange() : nullptr;
    return willChange && willChange->hasListeners();
}

// A listener may drop the last reference to the owner, whose memory is needed to the end of each of these.
void AnyProperty::sendThenStore(void* value, const std::function<bool()>& swap) {
    const Ref<Object> alive(object);
    if (const Subject<void>* willChange = object ? object->willChange() : nullptr) willChange->send();
    if (const auto made = madeListeners.peek()) {
        bool isNews = false;
        made->channel.sendThenStore(value, [&] { isNews = swap(); });
        if (made->reaction) made->reaction(value);
        if (isNews) tellThoseWhoShowIt();
    } else {
        swap();
    }
}

void AnyProperty::react(const void* old) const {
    const auto made = madeListeners.peek();
    if (made && made->reaction) made->reaction(old);
}

void AnyProperty::sendLatest(const void* value) const {
    const auto made = madeListeners.peek();
    if (made) made->channel.sendLatest(value);
}

bool AnyProperty::isShown() const noexcept {
    const auto made = madeListeners.peek();
    return made && made->views.isMade();
}

void AnyProperty::tellThoseWhoShowIt() const {
    if (const auto made = madeListeners.peek()) {
        if (const auto views = made->views.peek()) views->send(nullptr);
    }
}

Channel& AnyProperty::channel() const {
    return listeners()->channel;
}
void AnyProperty::setReaction(Reaction reaction) const {
    listeners()->reaction = std::move(reaction);
}

Weak<Object> AnyProperty::owner() const {
    if (!object) qFatal("Only a member of an object that `make` made has a publisher");
    return object;
}

const std::shared_ptr<AnyProperty::Listeners>& AnyProperty::listeners() const {
    return madeListeners.get(std::make_shared<Listeners>);
}
