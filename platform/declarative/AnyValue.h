/*
 * Makes values of different types comparable through one type. `AnyValue` hides a value behind a
 * virtual `equals`, and its copies share the one held value, which is const. `Identity` keeps a
 * number, a text or an address in a variant and offers equality, order and a hash, as sorted and
 * hashed containers need them.
 */
#pragma once

#include "platform/foundation/Property.h"

#include <QHashFunctions>
#include <QString>

#include <compare>
#include <concepts>
#include <cstdint>
#include <memory>
#include <utility>
#include <variant>

// Any value that can be compared: what `onChange` and the keys of tasks watch.
class AnyValue {
public:
    // Properties are kept out of this constructor and go to the next one, which stores the value
    // they have at that moment. Later changes of the property do not reach it.
    template <std::equality_comparable T>
        requires(!std::derived_from<T, AnyProperty>)
    explicit AnyValue(T value)
        : AnyValue(std::unique_ptr<const Held>(new HeldValue<T>(std::move(value)))) {}
    template <class T>
    explicit AnyValue(const Property<T>& property)
        : AnyValue(property.get()) {}

    // Copies are equal without a look at the value, even for a NaN. Two that were made separately
    // from NaN differ.
    bool operator==(const AnyValue& other) const { return held == other.held || held->equals(*other.held); }

private:
    struct Held {
        virtual ~Held() = default;
        virtual bool equals(const Held& other) const = 0;
    };
    template <class T>
    struct HeldValue final : Held {
        explicit HeldValue(T value)
            : value(std::move(value)) {}
        bool equals(const Held& other) const override {
            // Another type means unequal, even if the numbers match: 1 as an int is not 1.0 as a
            // double.
            const auto* same = dynamic_cast<const HeldValue*>(&other);
            return same && same->value == value;
        }
        const T value;
    };

    explicit AnyValue(std::unique_ptr<const Held> held)
        : held(std::move(held)) {}

    std::shared_ptr<const Held> held;
};

// What tells the entries of a list apart: a number, a text or an object.
class Identity {
public:
    // Numbers and enums share one kind, so an enum with the value 2 equals the number 2.
    template <class T>
        requires(std::integral<T> || std::is_enum_v<T>)
    Identity(T number)
        : value(std::int64_t(number)) {}
    Identity(const QString& text)
        : value(text) {}
    // Only an address is stored: two objects with the same contents differ, and the object is not
    // kept alive.
    template <class T>
    Identity(const Ref<T>& object)
        : value(static_cast<const void*>(lifeOf(object.get()))) {}

    // Of several with the same identity in one list: 0, 1, …
    int repetition = 0;

    bool operator==(const Identity&) const = default;
    // A variant compares the kind first, so numbers come before texts and texts before objects.
    // The repetition only decides between equal values.
    bool operator<(const Identity& other) const {
        return value == other.value ? repetition < other.repetition : value < other.value;
    }
    // Takes in the repetition because equality does, which keeps repeated entries apart in a hash
    // table, too.
    friend std::size_t qHash(const Identity& id, std::size_t seed = 0) {
        return std::visit([&](const auto& value) { return qHashMulti(seed, value, id.repetition); }, id.value);
    }

private:
    std::variant<std::int64_t, QString, const void*> value;
};
