#include "platform/foundation/Value.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstring>
#include <memory>
#include <vector>

// The shared content: this head, and right behind it the bytes of a text, the entries of a list or the members of an
// object.
struct Value::Node {
    std::atomic<int> owners{1};
    std::size_t size = 0;

    template <class Entry>
    Entry* begin() {
        return reinterpret_cast<Entry*>(this + 1);
    }

    template <class Entry>
    static Node* holding(std::size_t size) {
        static_assert(alignof(Entry) <= alignof(Node));
        auto* node = new (::operator new(sizeof(Node) + size * sizeof(Entry))) Node;
        node->size = size;
        return node;
    }

    template <class Entry>
    static Node* taking(std::span<Entry> entries) {
        Node* node = holding<Entry>(entries.size());
        std::uninitialized_move(entries.begin(), entries.end(), node->begin<Entry>());
        return node;
    }
};

namespace {

std::size_t fingerprint(std::string_view text) {
    std::size_t sum = text.size() * 0x9E3779B97F4A7C15u;
    for (const char each : text.substr(0, 24))
        sum = (sum ^ static_cast<unsigned char>(each)) * 0x100000001B3u;
    return sum ^ (sum >> 29);
}

bool isAllDifferent(std::span<const Value::Member> members) {
    std::uint64_t seen = 0;
    for (const auto& [key, value] : members) {
        const std::uint64_t bit = std::uint64_t(1) << (fingerprint(key.utf8()) & 63);
        if (seen & bit) return false;
        seen |= bit;
    }
    return true;
}

// Moves the members that count to the front and returns them.
std::span<Value::Member> withoutRepeatedKeys(std::span<Value::Member> members) {
    if (isAllDifferent(members)) return members;
    std::vector<std::pair<std::string_view, std::size_t>> order;
    order.reserve(members.size());
    for (std::size_t i = 0; i < members.size(); ++i)
        order.emplace_back(members[i].key.utf8(), i);
    std::sort(order.begin(), order.end());

    std::vector<std::size_t> outdated;
    for (std::size_t i = 1; i < order.size(); ++i) {
        if (order[i - 1].first == order[i].first) outdated.push_back(order[i - 1].second);
    }
    if (outdated.empty()) return members;
    std::sort(outdated.begin(), outdated.end());
    std::size_t kept = 0;
    for (std::size_t i = 0; i < members.size(); ++i) {
        if (!std::binary_search(outdated.begin(), outdated.end(), i)) std::swap(members[kept++], members[i]);
    }
    return members.first(kept);
}

} // namespace

Value::Value(Kind kind, std::string_view bytes)
    : Value(kind, Node::holding<char>(bytes.size())) {
    std::copy(bytes.begin(), bytes.end(), content.node->begin<char>());
}

Value::Value(const QString& text) {
    const bool isASCII = std::all_of(text.cbegin(), text.cend(), [](QChar sign) { return sign.unicode() < 0x80; });
    if (!isASCII) {
        const QByteArray utf8 = text.toUtf8();
        *this = Value(std::string_view(utf8.data(), std::size_t(utf8.size())));
        return;
    }
    content.node = Node::holding<char>(std::size_t(text.size()));
    kind_ = Kind::text;
    std::transform(text.cbegin(), text.cend(), content.node->begin<char>(), [](QChar sign) { return sign.toLatin1(); });
}

Value Value::list(std::span<Value> entries) {
    return Value(Kind::list, Node::taking(entries));
}

Value Value::object(std::span<Member> members) {
    return Value(Kind::object, Node::taking(withoutRepeatedKeys(members)));
}

void Value::retain() const noexcept {
    if (isShared()) content.node->owners.fetch_add(1, std::memory_order_relaxed);
}

void Value::release() noexcept {
    Node* node = content.node;
    if (node->owners.fetch_sub(1, std::memory_order_acq_rel) != 1) return;
    if (kind_ == Kind::list) std::destroy_n(node->begin<Value>(), node->size);
    if (kind_ == Kind::object) std::destroy_n(node->begin<Member>(), node->size);
    node->~Node();
    ::operator delete(node);
}

std::string_view Value::raw() const {
    return {content.node->begin<char>(), content.node->size};
}

std::optional<bool> Value::boolean() const {
    if (kind_ != Kind::boolean) return std::nullopt;
    return content.boolean;
}

std::optional<qint64> Value::integer() const {
    if (kind_ == Kind::integer) return content.integer;
    constexpr double limit = 9223372036854775808.0;
    if (kind_ != Kind::real || !(content.real >= -limit && content.real < limit)) return std::nullopt;
    if (std::trunc(content.real) != content.real) return std::nullopt;
    return static_cast<qint64>(content.real);
}

std::optional<double> Value::real() const {
    if (kind_ == Kind::real) return content.real;
    if (kind_ == Kind::integer) return static_cast<double>(content.integer);
    return std::nullopt;
}

std::optional<Date> Value::date() const {
    if (kind_ != Kind::date) return std::nullopt;
    return Date{content.real};
}

std::optional<QString> Value::text() const {
    if (kind_ != Kind::text) return std::nullopt;
    return QString::fromUtf8(raw().data(), qsizetype(raw().size()));
}

std::optional<QByteArray> Value::bytes() const {
    if (kind_ != Kind::bytes) return std::nullopt;
    return QByteArray(raw().data(), qsizetype(raw().size()));
}

std::string_view Value::utf8() const {
    return kind_ == Kind::text ? raw() : std::string_view();
}

std::span<const Value> Value::entries() const {
    if (kind_ != Kind::list) return {};
    return {content.node->begin<Value>(), content.node->size};
}

std::span<const Value::Member> Value::members() const {
    if (kind_ != Kind::object) return {};
    return {content.node->begin<Member>(), content.node->size};
}

const Value& Value::operator[](std::string_view key) const {
    static const Value none;
    for (const Member& member : members()) {
        if (member.key.utf8() == key) return member.value;
    }
    return none;
}

bool Value::operator==(const Value& other) const {
    const auto isNumber = [](const Value& value) { return value.kind_ == Kind::integer || value.kind_ == Kind::real; };
    if (isNumber(*this) && isNumber(other)) {
        if (kind_ == other.kind_)
            return kind_ == Kind::integer ? content.integer == other.content.integer
                                          : content.real == other.content.real;
        return integer() && integer() == other.integer();
    }
    if (kind_ != other.kind_) return false;
    if (isShared() && content.node == other.content.node) return true;
    switch (kind_) {
    case Kind::boolean:
        return content.boolean == other.content.boolean;
    case Kind::date:
        return content.real == other.content.real;
    case Kind::text:
    case Kind::bytes:
        return raw() == other.raw();
    case Kind::list:
        return std::ranges::equal(entries(), other.entries());
    case Kind::object:
        break;
    default:
        return true;
    }
    const auto mine = members();
    const auto theirs = other.members();
    if (mine.size() != theirs.size()) return false;
    for (std::size_t i = 0; i < mine.size(); ++i) {
        const auto isSame = [&](const Member& member) { return member.key == mine[i].key; };
        // Nearly always both have the same order.
        const auto found = isSame(theirs[i]) ? theirs.begin() + i : std::find_if(theirs.begin(), theirs.end(), isSame);
        if (found == theirs.end() || !(found->value == mine[i].value)) return false;
    }
    return true;
}

const Value& KeyCache::text(std::string_view utf8) {
    Value& place = known[fingerprint(utf8) & 255];
    if (place.isNull() || place.utf8() != utf8) place = Value(utf8);
    return place;
}
