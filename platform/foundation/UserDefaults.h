#pragma once

#include "platform/foundation/Coder.h"
#include "platform/foundation/Error.h"

#include <QString>
#include <QUrl>

#include <concepts>
#include <functional>
#include <memory>
#include <optional>

// Settings by key, kept in one file. A read sees every write at once, on any thread; the file follows when a burst of
// writes has ended.
class UserDefaults {
public:
    // Always the same ones, so that they can be kept.
    static UserDefaults& standard();
    // For tests: puts `defaults` in place of the standard ones and returns those it replaces. None stands for the file.
    static UserDefaults* replaceStandard(UserDefaults* defaults) noexcept;

    // In memory only.
    UserDefaults();
    explicit UserDefaults(const QUrl& file);
    // Those that the function names at the moment.
    explicit UserDefaults(std::function<UserDefaults&()> present);
    ~UserDefaults();

    // Null for a missing key. Its typed reads, as in `object(key).text()`, give none for a value of another type.
    Value object(const QString& key) const;

    // Flags and numbers turn into each other; everything else is 0 or false.
    bool bool_(const QString& key) const;
    qint64 integer(const QString& key) const;
    double double_(const QString& key) const;

    // Null removes the key.
    void set(const Value& value, const QString& key);
    void removeObject(const QString& key) { set(Value(), key); }

    // Lists and maps.
    template <class T>
    std::optional<T> value(const QString& key) const;
    template <class T>
        requires(!std::convertible_to<T, Value>)
    void set(const T& values, const QString& key) {
        set(Coder::write(values, Coder::Dates::nodes), key);
    }

    // Records, which are kept as the bytes of their JSON text. What cannot be read is none, what cannot be written
    // leaves the old value.
    template <class T>
    std::optional<T> codable(const QString& key) const;
    template <class T>
    void setCodable(const T& record, const QString& key);

    // Writes the file now if anything has changed.
    void synchronize();

private:
    class Store;
    Store& current() const;

    const std::shared_ptr<Store> store;
    const std::function<UserDefaults&()> present;
};

template <class T>
std::optional<T> UserDefaults::value(const QString& key) const {
    const Value stored = object(key);
    if (stored.isNull()) return std::nullopt;
    try {
        return Coder::read<T>(stored, Coder::Dates::nodes);
    } catch (const Error&) {
        return std::nullopt;
    }
}

template <class T>
std::optional<T> UserDefaults::codable(const QString& key) const {
    const auto text = object(key).bytes();
    if (!text) return std::nullopt;
    try {
        return decodeJSON<T>(*text);
    } catch (const Error&) {
        return std::nullopt;
    }
}

template <class T>
void UserDefaults::setCodable(const T& record, const QString& key) {
    try {
        set(encodeJSON(record), key);
    } catch (const Error&) {
    }
}
