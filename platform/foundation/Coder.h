#pragma once

#include "platform/foundation/DecodingError.h"
#include "platform/foundation/JSON.h"
#include "platform/foundation/Object.h"
#include "platform/foundation/PropertyList.h"
#include "platform/foundation/RawValue.h"
#include "platform/foundation/Value.h"

#include <QByteArray>
#include <QString>

#include <concepts>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

class QUrl;
template <class T>
class Published;

namespace coding {

// What a member holds: the value of a Published one.
template <class T>
struct Held {
    using Type = T;
};
template <class T>
struct Held<Published<T>> {
    using Type = T;
};

} // namespace coding

// Reads and writes records. A record lists its members once, and the list serves both ways:
//
//     void V2Tag::fields(Coder& c) {
//         c.required("_id", id);
//         c.optional("title", title);
//         c.lenient("isActive", isActive);
//     }
//
//     auto tag = decodeJSON<V2Tag>(bytes);  // throws a DecodingError that names the place
//     QByteArray text = encodeJSON(tag);
//
// A member may be a flag, a number, a QString, QByteArray, QUrl or Date, an enumeration (see RawValue.h), a raw Value,
// another record, and a list, set, text-keyed map, std::optional or Ref of all these; it may be Published. A subclass
// calls its base's `fields` first: both share one object. While writing, `fields` must leave the record as it is.
//
// A type of another library gets its form from a free function beside it: `fields(Coder&, T&)` for an object with keys,
// `code(Coder&, T&)` for anything else.
//
//     void code(Coder& c, CGPoint& point) { c.tuple(point.x, point.y); }
//     void code(Coder& c, Tint& tint) {
//         QString name = c.isWriting() ? tint.name() : QString();
//         c.value(name);
//         if (c.isReading()) tint = Tint(name);
//     }
//
// The same helps where the content decides about the class:
//
//     void code(Coder& c, Ref<Effect>& effect) {
//         if (c.isReading()) effect = makeEffect(c.source()["kind"].text());
//         c.value(*effect);
//     }
class Coder {
public:
    // How dates travel: in JSON as seconds since 2001 or, to and from the backend, as ISO 8601 texts. Property lists
    // have nodes of their own for dates, and then also for bytes, which are Base64 texts elsewhere.
    enum class Dates { seconds, iso8601, nodes };

    template <class T>
    static T read(const Value& value, Dates dates = Dates::seconds);
    template <class T>
    static Value write(const T& record, Dates dates = Dates::seconds);

    Coder(const Coder&) = delete;
    Coder& operator=(const Coder&) = delete;

    // The members of a record.
    //
    //                     read: key missing, null | wrong type | written when empty
    // required            error                   | error      | null
    // optional            as made                 | error      | no key
    // nullable            as made                 | error      | null
    // lenient             as made, or `fallback`  | the same   | no key
    // lenientNullable     as made                 | as made    | null
    //
    // "As made": with the value that the record's own initialiser gives; a std::optional or Ref is then empty. Only
    // these two are ever "empty": zeros, empty texts and empty lists are always written.
    template <class T>
    void required(std::string_view key, T& member);
    template <class T>
    void optional(std::string_view key, T& member);
    template <class T>
    void nullable(std::string_view key, T& member);
    template <class T>
    void lenient(std::string_view key, T& member);
    template <class T>
    void lenient(std::string_view key, T& member, const typename coding::Held<T>::Type& fallback);
    template <class T>
    void lenientNullable(std::string_view key, T& member);

    // An enumeration whose cases carry values: {"loaded":{"_0":…}}. Later calls mean the members of that inner object.
    //
    //     if (c.chosen(state) == State::loaded) c.required("_0", response);
    template <TextEnumeration E>
    E chosen(E& which);

    // A list of fixed length, each part with its own type.
    template <class... Parts>
    void tuple(Parts&... parts);

    // What stands at this very place, without a key.
    void value(bool& flag);
    void value(double& number);
    void value(QString& text);
    void value(QByteArray& bytes);
    void value(QUrl& url);
    void value(Date& date);
    void value(Value& raw);
    template <class T>
    void value(T& other);

    bool isReading() const { return source_ != nullptr; }
    bool isWriting() const { return source_ == nullptr; }

    Dates dates() const;

    // What is being read: for forms that the above does not cover.
    const Value& source() const { return *source_; }
    // To be thrown for content that makes no sense, here or at a key.
    DecodingError corrupted(const QString& explanation, std::string_view key = {}) const;

private:
    struct Work;
    using Code = void (*)(Coder&, void*);
    template <class T>
    static void codeAs(Coder& coder, void* target);

    static void read(const Value& value, void* target, Code code, Dates dates);
    static Value write(const void* record, Code code, Dates dates);

    Coder(Work& work, const Value* source)
        : work(work)
        , source_(source) {}
    Coder(const Coder& parent, std::string_view key, std::size_t index, const Value* source)
        : work(parent.work)
        , parent(&parent)
        , key(key)
        , index(index)
        , source_(source) {}

    void object(void* target, Code fields, const std::type_info& type);
    void member(std::string_view key, void* target, Code code);
    bool readLeniently(std::string_view key, void* target, Code code);
    bool holds(std::string_view key);
    const Value* find(std::string_view key);

    template <class Entry>
        requires(!std::same_as<Entry, bool>)
    void list(std::vector<Entry>& list);
    template <class List>
    void list(List& list);
    void codeEntries(void* first, std::size_t count, std::size_t size, Code code);
    template <class Map>
    void map(Map& map);
    std::span<const Value> entriesToRead(std::size_t atLeast = 0) const;
    std::span<const Value::Member> membersToRead() const;
    void readPart(std::string_view key, std::size_t index, const Value& from, void* target, Code code) const;
    Value writtenPart(const void* part, Code code) const;

    qint64 integer(qint64 number, qint64 lowest, qint64 highest);
    std::size_t oneOf(std::span<const char* const> texts, std::size_t which, const std::type_info& type);
    std::size_t chooseCase(std::span<const char* const> names, std::size_t which, const std::type_info& type);

    QStringList path() const;
    DecodingError mismatch(const QString& expected) const;
    DecodingError unknownCase(const QString& rawValue, const std::type_info& type) const;

    Work& work;
    const Coder* const parent = nullptr;
    const std::string_view key;
    const std::size_t index = 0;
    std::string_view chosenCase;
    const Value* source_;
    std::size_t nextMember = 0;
    Value result;
};

template <class T>
T decodeJSON(QByteArrayView text, Coder::Dates dates = Coder::Dates::seconds);
template <class T>
QByteArray encodeJSON(const T& record, JSONStyle style = JSONStyle::compact,
                      Coder::Dates dates = Coder::Dates::seconds);

template <class T>
T decodePropertyList(QByteArrayView data);
template <class T>
QByteArray encodePropertyList(const T& record, PropertyListForm form = PropertyListForm::xml);

// Whether both would be written alike: equality for records that are objects. Plain structs default their own `==`.
template <class T>
bool hasSameFields(const T& one, const T& other);

#include "platform/foundation/CoderTemplates.h"
