#pragma once

#include <atomic>
#include <memory>
#include <tuple>
#include <utility>
#include <vector>

// What a token stands for. It ends with its token, or a little later, when it is being used at that moment.
class Subscription {
public:
    void cancel() noexcept { cancelled.store(true, std::memory_order_release); }
    bool isCancelled() const noexcept { return cancelled.load(std::memory_order_acquire); }

protected:
    ~Subscription() = default;

private:
    std::atomic<bool> cancelled = false;
};

// Keeps a subscription going. Dropping it cancels, also while the subscription is being served.
class [[nodiscard]] Token {
public:
    Token() = default;
    explicit Token(std::shared_ptr<Subscription> subscription)
        : subscription(std::move(subscription)) {}
    Token(Token&& other) noexcept = default;
    Token& operator=(Token&& other) noexcept {
        Token(std::move(other)).subscription.swap(subscription);
        return *this;
    }
    ~Token() { cancel(); }

    void cancel() {
        if (const auto ended = std::exchange(subscription, nullptr)) ended->cancel();
    }

private:
    std::shared_ptr<Subscription> subscription;
};

class Tokens {
public:
    void add(Token token) { tokens.push_back(std::move(token)); }

    // A subscription may clear the set that holds it, and add its successor.
    void clear() { std::exchange(tokens, {}).clear(); }

private:
    std::vector<Token> tokens;
};

// Keeps several things going as one subscription.
template <class... Part>
class JoinedSubscription final : public Subscription {
public:
    explicit JoinedSubscription(Part... parts)
        : parts(std::move(parts)...) {}

private:
    std::tuple<Part...> parts;
};

template <class... Part>
Token joined(Part... parts) {
    return Token(std::make_shared<JoinedSubscription<Part...>>(std::move(parts)...));
}
