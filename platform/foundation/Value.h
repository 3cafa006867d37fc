#pragma once

#include "platform/foundation/Date.h"

#include <QByteArray>
#include <QString>

#include <concepts>
#include <cstddef>
#include <optional>
#include <span>
#include <string_view>
#include <utility>

// What a JSON text or a property list says: an immutable tree. Copies share it, so a part that was not understood is
// kept and written back at no cost. Whole numbers and fractions are kept apart; members keep the order in which they
// were read.
class Value {
public:
    enum class Kind : unsigned char { null, boolean, integer, real, date, text, bytes, list, object };
    struct Member;

    Value() = default;
    Value(std::same_as<bool> auto flag)
        : kind_(Kind::boolean) {
        content.boolean = flag;
    }
    Value(int number)
        : Value(qint64(number)) {}
    Value(qint64 number)
        : kind_(Kind::integer) {
        content.integer = number;
    }
    Value(double number)
        : kind_(Kind::real) {
        content.real = number;
    }
    Value(Date date)
        : kind_(Kind::date) {
        content.real = date.timeIntervalSinceReferenceDate;
    }
    Value(const QString& text);
    Value(std::string_view utf8)
        : Value(Kind::text, utf8) {}
    Value(const char* utf8)
        : Value(std::string_view(utf8)) {}
    Value(const QByteArray& bytes)
        : Value(Kind::bytes, std::string_view(bytes.data(), std::size_t(bytes.size()))) {}

    // These take the entries out of the place where they were gathered. Of members with one key the last one counts.
    static Value list(std::span<Value> entries);
    static Value object(std::span<Member> members);

    Value(const Value& other) noexcept
        : content(other.content)
        , kind_(other.kind_) {
        retain();
    }
    Value(Value&& other) noexcept
        : content(other.content)
        , kind_(std::exchange(other.kind_, Kind::null)) {}
    Value& operator=(Value other) noexcept {
        std::swap(content, other.content);
        std::swap(kind_, other.kind_);
        return *this;
    }
    ~Value() {
        if (isShared()) release();
    }

    Kind kind() const { return kind_; }
    bool isNull() const { return kind_ == Kind::null; }

    // The content, if it is of the asked kind. A number without a fraction is also an integer; any number is a real.
    std::optional<bool> boolean() const;
    std::optional<qint64> integer() const;
    std::optional<double> real() const;
    std::optional<Date> date() const;
    std::optional<QString> text() const;
    std::optional<QByteArray> bytes() const;

    // Empty for every other kind.
    std::string_view utf8() const;
    std::span<const Value> entries() const;
    std::span<const Member> members() const;

    // The member of an object; null where there is none.
    const Value& operator[](std::string_view key) const;

    // By content: 1 equals 1.0, and the order of members does not count.
    bool operator==(const Value& other) const;

private:
    struct Node;

    Value(Kind kind, std::string_view content);
    Value(Kind kind, Node* node)
        : kind_(kind) {
        content.node = node;
    }

    bool isShared() const { return kind_ >= Kind::text; }
    void retain() const noexcept;
    void release() noexcept;
    std::string_view raw() const;

    union {
        bool boolean;
        qint64 integer;
        double real;
        Node* node;
    } content{.integer = 0};
    Kind kind_ = Kind::null;
};

struct Value::Member {
    Value key;
    Value value;
};

// Any JSON value, where a record says nothing about the form.
using JSONValue = Value;

// Texts that occur again and again, as keys do, are made once and shared.
class KeyCache {
public:
    const Value& text(std::string_view utf8);

private:
    Value known[256];
};
