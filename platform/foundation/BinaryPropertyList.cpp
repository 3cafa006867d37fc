/*
 * Reads a binary property list into a Value and writes one back. The reader starts at the trailer,
 * which leads to the offset table, and from the top object follows references recursively, keeping
 * what it has read so that shared objects are decoded once. The writer works in two passes: it
 * numbers the whole tree first, because the width of a reference depends on the number of objects,
 * then writes objects, offsets and trailer. Input that fails a check ends in a DecodingError.
 */
#include "platform/foundation/BinaryPropertyList.h"

#include "platform/foundation/DecodingError.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <string>
#include <unordered_map>
#include <vector>

using namespace Qt::StringLiterals;

namespace {

constexpr std::string_view signature = "bplist00";
constexpr std::string_view referenceKey = "CF$UID";
constexpr qint64 highestReference = 0xFFFFFFFF;
constexpr int deepestNesting = 512;

[[noreturn]] void damaged() {
    throw DecodingError(DecodingError::Kind::dataCorrupted, {}, {}, u"The binary property list is damaged."_s);
}

// A table of objects that refer to each other by number, and a trailer that tells where the table
// stands.
class BinaryReader {
public:
    explicit BinaryReader(QByteArrayView data)
        : data(data) {}

    // Sets the sizes and the table that the other methods rely on, so it has to run first. The
    // count must fit between table and trailer, which keeps a damaged one from making resize ask
    // for vast memory: with 10 bytes there and offsets of 2, at most 5 objects pass.
    Value document() {
        constexpr std::size_t trailerSize = 32;
        if (size() < 8 + trailerSize) damaged();
        const std::size_t trailer = size() - trailerSize;
        offsetSize = number(trailer + 6, 1);
        referenceSize = number(trailer + 7, 1);
        const std::uint64_t count = number(trailer + 8, 8);
        const std::uint64_t top = number(trailer + 16, 8);
        table = number(trailer + 24, 8);
        const auto isSize = [](std::size_t bytes) { return bytes >= 1 && bytes <= 8; };
        if (!isSize(offsetSize) || !isSize(referenceSize) || table > trailer || count > (trailer - table) / offsetSize)
            damaged();
        objects.resize(count);
        return object(top).value;
    }

private:
    struct Object {
        enum class State { unread, beingRead, read } state = State::unread;
        Value value;
        // How many values there would be without sharing. A few bytes can describe a tree that no memory holds.
        std::size_t spread = 1;
    };
    // An object counts itself and its parts. If each list holds the one before it twice, starting
    // from a single text, the counts run 1, 3, 7 and so on; the 24th list stands at 33,554,431 and
    // the 25th is refused, though the file has only 26 objects.
    static constexpr std::size_t widestSpread = 50'000'000;

    std::size_t size() const { return std::size_t(data.size()); }

    // The first byte is the highest: 01 2C gives 300. Testing the start first keeps size() - at
    // from wrapping below zero.
    std::uint64_t number(std::size_t at, std::size_t bytes) const {
        if (at > size() || bytes > size() - at) damaged();
        std::uint64_t value = 0;
        for (std::size_t i = 0; i < bytes; ++i)
            value = value << 8 | static_cast<unsigned char>(data[qsizetype(at + i)]);
        return value;
    }

    const char* bytes(std::size_t at, std::size_t count, std::size_t width = 1) const {
        // Divides instead of multiplying, as count * width could overflow and slip past the check.
        if (at > size() || count > (size() - at) / width) damaged();
        return data.data() + at;
    }

    // Decodes an object on first use and afterwards hands out the stored one. Meeting one that is
    // still being read means that it contains itself, which would never end; the depth limit keeps
    // long chains from exhausting the call stack.
    const Object& object(std::uint64_t reference) {
        if (reference >= objects.size()) damaged();
        Object& object = objects[reference];
        if (object.state == Object::State::read) return object;
        if (object.state == Object::State::beingRead || ++depth > deepestNesting) damaged();
        object.state = Object::State::beingRead;
        object.value = read(number(table + reference * offsetSize, offsetSize), object.spread);
        object.state = Object::State::read;
        --depth;
        return object;
    }

    // The high half of the first byte is the kind, the low half a detail, such as the exponent of
    // a number's width or a count. The spread arrives as 1, and only lists and dictionaries add to
    // it.
    Value read(std::size_t at, std::size_t& spread) {
        const auto mark = static_cast<unsigned>(number(at++, 1));
        const unsigned kind = mark >> 4;
        const unsigned detail = mark & 15;
        switch (kind) {
        case 0x0:
            if (detail == 8 || detail == 9) return detail == 9;
            return {};
        case 0x1:
            return integer(at, std::size_t(1) << detail);
        case 0x2:
            return real(at, std::size_t(1) << detail);
        case 0x3:
            return Date{*real(at, 8).real()};
        case 0x8: {
            // The index takes detail + 1 bytes, so 0x83 means four. It becomes an object with the
            // one key that keyedReference() looks for when writing.
            const std::uint64_t index = number(at, detail + 1);
            if (index > highestReference) damaged();
            Value::Member reference[] = {{referenceKey, qint64(index)}};
            return Value::object(reference);
        }
        default:
            break;
        }

        std::size_t count = detail;
        // 15 means that the count follows as an integer of its own: 5F 10 14 starts a text of 20
        // bytes, as 10 gives a width of 1 and 14 is the count.
        if (detail == 15) {
            const std::size_t width = std::size_t(1) << (number(at++, 1) & 15);
            if (width > 8) damaged();
            count = number(at, width);
            at += width;
        }
        switch (kind) {
        case 0x4:
            return QByteArray(bytes(at, count), qsizetype(count));
        case 0x5:
            return textOrNull(QString::fromLatin1(bytes(at, count), qsizetype(count)));
        case 0x6:
            return textOrNull(utf16(bytes(at, count, 2), count));
        case 0xA:
        case 0xC:
            return list(at, count, spread);
        case 0xD:
            return dictionary(at, count, spread);
        default:
            damaged();
        }
    }

    Value integer(std::size_t at, std::size_t width) const {
        // Numbers of 16 bytes hold what does not fit a signed 64-bit one.
        if (width == 16) return static_cast<double>(number(at + 8, 8));
        if (width > 8) damaged();
        // Shorter widths come out unsigned, so one byte FF is 255, while eight of them give -1.
        return static_cast<qint64>(number(at, width));
    }

    Value real(std::size_t at, std::size_t width) const {
        if (width != 4 && width != 8) damaged();
        const double real = width == 8 ? std::bit_cast<double>(number(at, 8))
                                       : double(std::bit_cast<float>(static_cast<std::uint32_t>(number(at, 4))));
        if (!std::isfinite(real)) damaged();
        return real;
    }

    static QString utf16(const char* bytes, std::size_t count) {
        QString text(qsizetype(count), Qt::Uninitialized);
        for (QChar& sign : text) {
            sign = QChar(static_cast<unsigned char>(bytes[0]) << 8 | static_cast<unsigned char>(bytes[1]));
            bytes += 2;
        }
        return text;
    }

    const Value& referred(std::size_t at, std::size_t& spread) {
        const Object& part = object(number(at, referenceSize));
        spread += part.spread;
        if (spread > widestSpread) damaged();
        return part.value;
    }

    Value list(std::size_t at, std::size_t count, std::size_t& spread) {
        // Called only for its check: a count that the data cannot hold must fail before reserve
        // asks for the memory.
        bytes(at, count, referenceSize);
        std::vector<Value> entries;
        entries.reserve(count);
        for (std::size_t i = 0; i < count; ++i)
            entries.push_back(referred(at + i * referenceSize, spread));
        return Value::list(entries);
    }

    Value dictionary(std::size_t at, std::size_t count, std::size_t& spread) {
        bytes(at, count, referenceSize * 2);
        std::vector<Value::Member> members;
        members.reserve(count);
        for (std::size_t i = 0; i < count; ++i) {
            const Value key = referred(at + i * referenceSize, spread);
            if (key.kind() != Value::Kind::text) damaged();
            // The keys stand together before the values: with 3 members and references of one
            // byte, keys lie at 0 to 2 and values at 3 to 5.
            members.push_back({key, referred(at + (count + i) * referenceSize, spread)});
        }
        return Value::object(members);
    }

    const QByteArrayView data;
    std::size_t offsetSize = 0;
    std::size_t referenceSize = 0;
    std::size_t table = 0;
    std::vector<Object> objects;
    int depth = 0;
};

class BinaryWriter {
public:
    std::string document(const Value& value) {
        add(value);
        referenceSize = bytesFor(objects.size());
        out = signature;
        std::vector<std::size_t> offsets;
        for (const Object& object : objects) {
            offsets.push_back(out.size());
            write(object);
        }
        const std::size_t table = out.size();
        // The table comes after all objects, so its own offset is the largest and decides the
        // width.
        const std::size_t offsetSize = bytesFor(table);
        for (const std::size_t offset : offsets)
            number(offset, offsetSize);
        // Six zero bytes, two sizes and three numbers of eight bytes make the 32 that the reader
        // expects. The top object is 0 because add() numbers a value before its parts.
        out.append(6, '\0');
        number(offsetSize, 1);
        number(referenceSize, 1);
        number(objects.size(), 8);
        number(0, 8);
        number(table, 8);
        return std::move(out);
    }

private:
    struct Object {
        Value value;
        std::vector<std::size_t> references;
    };

    static std::size_t bytesFor(std::size_t largest) { return largest < 0x100 ? 1 : largest < 0x10000 ? 2 : 4; }

    // Both add() and write() ask this and must agree: a value taken for a reference gets no places
    // for its key and number. With a number outside 0 to highestReference it is written as an
    // ordinary dictionary.
    static std::optional<qint64> keyedReference(const Value& value) {
        const auto members = value.members();
        if (members.size() != 1 || members[0].key.utf8() != referenceKey) return std::nullopt;
        const auto number = members[0].value.integer();
        return number && *number >= 0 && *number <= highestReference ? number : std::nullopt;
    }

    // Gives the value and all that it holds a place in the table. Equal texts, above all keys, share one.
    std::size_t add(const Value& value) {
        const std::size_t place = objects.size();
        if (value.kind() == Value::Kind::text) {
            const auto [known, isNew] = texts.try_emplace(value.utf8(), place);
            if (!isNew) return known->second;
        }
        objects.push_back({value, {}});
        // Collected apart and stored by index at the end, since the recursive calls grow objects
        // and may move its elements.
        std::vector<std::size_t> references;
        for (const Value& entry : value.entries())
            references.push_back(add(entry));
        if (!keyedReference(value)) {
            // Keys first, then values, as the reader expects; references() puts the numbers out in
            // this order.
            for (const auto& member : value.members())
                references.push_back(add(member.key));
            for (const auto& member : value.members())
                references.push_back(add(member.value));
        }
        objects[place].references = std::move(references);
        return place;
    }

    void write(const Object& object) {
        const Value& value = object.value;
        switch (value.kind()) {
        case Value::Kind::null:
            text(nullText);
            break;
        case Value::Kind::boolean:
            out += *value.boolean() ? '\x09' : '\x08';
            break;
        case Value::Kind::integer:
            integer(*value.integer());
            break;
        case Value::Kind::real:
            real(0x23, *value.real());
            break;
        case Value::Kind::date:
            real(0x33, value.date()->timeIntervalSinceReferenceDate);
            break;
        case Value::Kind::text:
            text(value.utf8());
            break;
        case Value::Kind::bytes: {
            const QByteArray bytes = *value.bytes();
            mark(0x4, std::size_t(bytes.size()));
            out.append(bytes.data(), std::size_t(bytes.size()));
            break;
        }
        case Value::Kind::list:
            references(0xA, object.references.size(), object);
            break;
        case Value::Kind::object:
            if (const auto reference = keyedReference(value)) {
                out += '\x83';
                number(static_cast<std::uint64_t>(*reference), 4);
            } else {
                references(0xD, object.references.size() / 2, object);
            }
            break;
        }
    }

    void references(unsigned kind, std::size_t count, const Object& object) {
        mark(kind, count);
        for (const std::size_t reference : object.references)
            number(reference, referenceSize);
    }

    // Plain ASCII takes one byte a sign. A single other sign turns the whole text into UTF-16,
    // where the count is in units, not bytes: é alone is 61 00 E9.
    void text(std::string_view utf8) {
        if (std::ranges::all_of(utf8, [](char sign) { return static_cast<unsigned char>(sign) < 0x80; })) {
            mark(0x5, utf8.size());
            out += utf8;
            return;
        }
        const QString text = QString::fromUtf8(utf8);
        mark(0x6, std::size_t(text.size()));
        for (const QChar sign : text)
            number(sign.unicode(), 2);
    }

    // Up to 14 the count fits the low half; from 15 on that half is 15 and an integer follows, so
    // 20 bytes of data start with 4F 10 14.
    void mark(unsigned kind, std::size_t count) {
        out += static_cast<char>(kind << 4 | std::min<std::size_t>(count, 15));
        if (count >= 15) integer(qint64(count));
    }

    void integer(qint64 value) {
        // Negative numbers always take eight bytes; shorter ones are read without a sign.
        const auto bits = static_cast<std::uint64_t>(value);
        // The width is two to this power: 300 needs two bytes and becomes 11 01 2C, while the bits
        // of -1 are the largest number and take eight.
        const unsigned power = bits < 0x100 ? 0 : bits < 0x10000 ? 1 : bits < 0x100000000 ? 2 : 3;
        out += static_cast<char>(0x10 | power);
        number(bits, std::size_t(1) << power);
    }

    void real(char mark, double value) {
        out += mark;
        number(std::bit_cast<std::uint64_t>(value), 8);
    }

    void number(std::uint64_t value, std::size_t bytes) {
        while (bytes-- > 0)
            out += static_cast<char>(value >> (bytes * 8));
    }

    std::string out;
    std::size_t referenceSize = 1;
    std::vector<Object> objects;
    // The keys are views that own no text, so the texts must stay alive while the writer works.
    std::unordered_map<std::string_view, std::size_t> texts;
};

} // namespace

Value textOrNull(const QString& text) {
    Value value(text);
    return value.utf8() == nullText ? Value() : value;
}

bool isBinaryPropertyList(QByteArrayView data) {
    return data.startsWith(QByteArrayView(signature.data(), qsizetype(signature.size())));
}

Value readBinaryPropertyList(QByteArrayView data) {
    return BinaryReader(data).document();
}

QByteArray writeBinaryPropertyList(const Value& value) {
    return QByteArray::fromStdString(BinaryWriter().document(value));
}
