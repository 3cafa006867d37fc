#pragma once

#include "platform/foundation/Comparable.h"
#include "platform/foundation/Object.h"
#include "platform/foundation/Subject.h"

// What Published and Observed members have in common, whatever their type.
class AnyProperty {
public:
    AnyProperty(const AnyProperty&) = delete;
    AnyProperty& operator=(const AnyProperty&) = delete;

    // For those who only need to know that there is a new value.
    Token onChange(std::function<void()> function) const;
    // For those who show the value: called when another one has been stored. Values that cannot be compared always
    // count as another.
    Token afterChange(std::function<void()> function) const;

protected:
    using Reaction = std::function<void(const void* old)>;

    AnyProperty() noexcept;
    ~AnyProperty() = default;

    // Without listeners a write is no more than a store.
    bool hasListeners() const noexcept;

    // `swap` changes the new value for the stored one, and says whether those who show it need to know.
    void sendThenStore(void* value, const std::function<bool()>& swap);
    void react(const void* old) const;
    void sendLatest(const void* value) const;
    bool isShown() const noexcept;
    void tellThoseWhoShowIt() const;

    Channel& channel() const;
    void setReaction(Reaction reaction) const;
    Ref<Object> keepOwner() const { return object; }
    Weak<Object> owner() const;

private:
    struct Listeners;
    const std::shared_ptr<Listeners>& listeners() const;

    Object* const object;
    Lazy<Listeners> madeListeners;
};

// Is told which properties the running thread reads during its life.
class PropertyReads {
public:
    PropertyReads() noexcept
        : outer(std::exchange(current, this)) {}
    PropertyReads(const PropertyReads&) = delete;
    PropertyReads& operator=(const PropertyReads&) = delete;
    virtual ~PropertyReads() { current = outer; }

    virtual void add(const AnyProperty& property) = 0;

    inline static thread_local constinit PropertyReads* current = nullptr;

private:
    PropertyReads* const outer;
};

// The readers' side of a watched member.
template <class T>
class Property : public AnyProperty {
public:
    const T& get() const {
        if (PropertyReads::current) [[unlikely]]
            PropertyReads::current->add(*this);
        return value;
    }
    operator const T&() const { return get(); }
    decltype(auto) operator->() const {
        if constexpr (requires(const T& held) { held.operator->(); }) {
            return get();
        } else {
            return &get();
        }
    }
    explicit operator bool() const
        requires(std::is_class_v<T> && std::constructible_from<bool, const T&>)
    {
        return static_cast<bool>(get());
    }
    template <class Other>
        requires(!std::derived_from<Other, AnyProperty>)
    friend bool operator==(const Property& property, const Other& other) {
        return property.get() == other;
    }
    friend bool operator==(const Property& property, const Property& other) { return property.get() == other.get(); }

    // The function hears the current value at once, then every new one.
    template <class Function>
    Token sink(Function function) const {
        return subscribe(receiver<T>(std::move(function)));
    }

    Publisher<T> publisher() const {
        return Publisher<T>([this, owner = owner()](Channel::Receive next) {
            const auto alive = owner.lock();
            return alive ? subscribe(std::move(next)) : Token();
        });
    }

    // The owner's own reaction to a new value, which gets the old one. It may write again.
    template <class Function>
    void didSet(Function reaction) {
        setReaction(receiver<T>(std::move(reaction)));
    }

protected:
    Property() = default;
    explicit Property(T initial)
        : value(std::move(initial)) {}
    ~Property() = default;

    T value{};

private:
    // The first value is a copy, since the subscriber may write the property.
    Token subscribe(Channel::Receive next) const {
        std::optional<T> current;
        const auto receiver = channel().add(std::move(next), [&](const void* underWay) {
            current.emplace(underWay ? *static_cast<const T*>(underWay) : value);
        });
        receiver->receive(&*current);
        return Token(receiver);
    }
};

// What may be written to a property of type T.
template <class Value, class T>
concept Assignable = std::convertible_to<Value, T> && !std::derived_from<std::remove_cvref_t<Value>, AnyProperty>;
