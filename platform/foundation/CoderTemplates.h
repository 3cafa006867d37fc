#pragma once

// The thin half of Coder.h: finds the form of each type and hands on to plain functions.

#include <algorithm>
#include <limits>
#include <memory>

namespace coding {

template <class T>
inline constexpr bool isOptional = false;
template <class T>
inline constexpr bool isOptional<std::optional<T>> = true;
template <class T>
inline constexpr bool isRef = false;
template <class T>
inline constexpr bool isRef<Ref<T>> = true;
template <class T>
inline constexpr bool isPublished = false;
template <class T>
inline constexpr bool isPublished<Published<T>> = true;
template <class T>
inline constexpr bool canBeEmpty = isOptional<typename Held<T>::Type> || isRef<typename Held<T>::Type>;

} // namespace coding

template <class T>
void Coder::codeAs(Coder& coder, void* target) {
    coder.value(*static_cast<T*>(target));
}

template <class T>
void Coder::value(T& other) {
    // Nothing is assigned while writing: other threads may read the same record.
    if constexpr (requires { other.fields(*this); }) {
        object(&other, [](Coder& coder, void* record) { static_cast<T*>(record)->fields(coder); }, typeid(T));
    } else if constexpr (requires { fields(*this, other); }) {
        object(&other, [](Coder& coder, void* record) { fields(coder, *static_cast<T*>(record)); }, typeid(T));
    } else if constexpr (requires { code(*this, other); }) {
        code(*this, other);
    } else if constexpr (TextEnumeration<T>) {
        const std::size_t which = oneOf(rawTextsOf<T>, static_cast<std::size_t>(other), typeid(T));
        if (isReading()) other = static_cast<T>(which);
    } else if constexpr (NumberEnumeration<T>) {
        auto number = static_cast<std::underlying_type_t<T>>(other);
        value(number);
        if (!fromRawValue<T>(number)) throw unknownCase(QString::number(number), typeid(T));
        if (isReading()) other = static_cast<T>(number);
    } else if constexpr (std::integral<T>) {
        using Limits = std::numeric_limits<T>;
        constexpr qint64 highest = std::cmp_less(Limits::max(), std::numeric_limits<qint64>::max())
                                       ? qint64(Limits::max())
                                       : std::numeric_limits<qint64>::max();
        const qint64 number = integer(static_cast<qint64>(other), qint64(Limits::min()), highest);
        if (isReading()) other = static_cast<T>(number);
    } else if constexpr (std::floating_point<T>) {
        double number = other;
        value(number);
        if (isReading()) other = static_cast<T>(number);
    } else if constexpr (coding::isPublished<T>) {
        auto held = other.get();
        value(held);
        if (isReading()) other = std::move(held);
    } else if constexpr (coding::isOptional<T>) {
        if (isReading()) {
            other.reset();
            if (!source_->isNull()) value(other.emplace());
        } else if (other) {
            value(*other);
        }
    } else if constexpr (coding::isRef<T>) {
        using Object = std::remove_reference_t<decltype(*other)>;
        if (isReading()) other = make<Object>();
        if (other) value(*other);
    } else if constexpr (requires { typename T::mapped_type; }) {
        map(other);
    } else if constexpr (requires {
                             typename T::value_type;
                             other.insert(other.end(), typename T::value_type());
                         }) {
        list(other);
    } else {
        static_assert(!sizeof(T),
                      "Give the type its members with fields(Coder&), or a function code(Coder&, T&) beside it");
    }
}

template <class Entry>
    requires(!std::same_as<Entry, bool>)
void Coder::list(std::vector<Entry>& list) {
    // Made at its full size, so that the compiler need not learn how to move entries about.
    if (isReading()) std::vector<Entry>(entriesToRead().size()).swap(list);
    codeEntries(list.data(), list.size(), sizeof(Entry), codeAs<Entry>);
}

template <class List>
void Coder::list(List& list) {
    using Entry = typename List::value_type;
    if (isWriting()) {
        std::vector<Value> entries;
        for (const Entry& entry : list)
            entries.push_back(writtenPart(&entry, codeAs<Entry>));
        result = Value::list(entries);
        return;
    }
    list.clear();
    std::size_t index = 0;
    for (const Value& from : entriesToRead()) {
        Entry entry{};
        readPart({}, index++, from, &entry, codeAs<Entry>);
        list.insert(list.end(), std::move(entry));
    }
}

template <class Map>
void Coder::map(Map& map) {
    using Content = typename Map::mapped_type;
    if (isReading()) {
        map.clear();
        for (const auto& [key, from] : membersToRead()) {
            Content content{};
            readPart(key.utf8(), 0, from, &content, codeAs<Content>);
            map.insert_or_assign(*key.text(), std::move(content));
        }
        return;
    }
    std::vector<Value::Member> members;
    members.reserve(map.size());
    for (const auto& [key, content] : map)
        members.push_back({key, writtenPart(&content, codeAs<Content>)});
    result = Value::object(members);
}

template <class... Parts>
void Coder::tuple(Parts&... parts) {
    if (isReading()) {
        const Value* from = entriesToRead(sizeof...(parts)).data();
        std::size_t index = 0;
        ((readPart({}, index, from[index], &parts, codeAs<Parts>), ++index), ...);
    } else {
        Value entries[] = {writtenPart(&parts, codeAs<Parts>)...};
        result = Value::list(entries);
    }
}

template <TextEnumeration E>
E Coder::chosen(E& which) {
    const std::size_t found = chooseCase(rawTextsOf<E>, static_cast<std::size_t>(which), typeid(E));
    if (isReading()) which = static_cast<E>(found);
    return which;
}

template <class T>
void Coder::required(std::string_view key, T& member) {
    this->member(key, &member, codeAs<T>);
}

template <class T>
void Coder::nullable(std::string_view key, T& member) {
    static_assert(coding::canBeEmpty<T>);
    if (isWriting() || holds(key)) {
        this->member(key, &member, codeAs<T>);
    } else if constexpr (coding::isOptional<T>) {
        member.reset();
    } else {
        member = typename coding::Held<T>::Type();
    }
}

template <class T>
void Coder::optional(std::string_view key, T& member) {
    if constexpr (coding::canBeEmpty<T>) {
        if (isReading() || member) nullable(key, member);
    } else if (isWriting() || holds(key)) {
        this->member(key, &member, codeAs<T>);
    }
}

template <class T>
void Coder::lenientNullable(std::string_view key, T& member) {
    if (isWriting()) return nullable(key, member);
    lenient(key, member);
}

template <class T>
void Coder::lenient(std::string_view key, T& member) {
    using Held = typename coding::Held<T>::Type;
    lenient(key, member, coding::canBeEmpty<T> ? Held() : Held(member));
}

template <class T>
void Coder::lenient(std::string_view key, T& member, const typename coding::Held<T>::Type& fallback) {
    using Held = typename coding::Held<T>::Type;
    if (isWriting()) return optional(key, member);
    Held read{};
    member = readLeniently(key, &read, codeAs<Held>) ? std::move(read) : fallback;
}

template <class T>
T Coder::read(const Value& value, Dates dates) {
    T record{};
    read(value, &record, codeAs<T>, dates);
    return record;
}

template <class T>
Value Coder::write(const T& record, Dates dates) {
    return write(&record, codeAs<T>, dates);
}

template <class T>
T decodeJSON(QByteArrayView text, Coder::Dates dates) {
    return Coder::read<T>(readJSON(text), dates);
}

template <class T>
QByteArray encodeJSON(const T& record, JSONStyle style, Coder::Dates dates) {
    return writeJSON(Coder::write(record, dates), style);
}

template <class T>
T decodePropertyList(QByteArrayView data) {
    return Coder::read<T>(readPropertyList(data), Coder::Dates::nodes);
}

template <class T>
QByteArray encodePropertyList(const T& record, PropertyListForm form) {
    return writePropertyList(Coder::write(record, Coder::Dates::nodes), form);
}

template <class T>
bool hasSameFields(const T& one, const T& other) {
    return Coder::write(one, Coder::Dates::nodes) == Coder::write(other, Coder::Dates::nodes);
}
