#include "platform/foundation/PropertyList.h"

#include "platform/foundation/DecodingError.h"

#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <bit>
#include <charconv>
#include <cmath>
#include <cstring>
#include <vector>

namespace {

constexpr int deepestNesting = 512;
constexpr std::string_view nullText = "$null";

[[noreturn]] void fail(const QString& reason) {
    throw DecodingError(DecodingError::Kind::dataCorrupted, {}, {},
                        QStringLiteral("The given data was not a valid property list: %1.").arg(reason));
}

Value textOrNull(const QString& text) {
    Value value(text);
    return value.utf8() == nullText ? Value() : value;
}

class XMLReader {
public:
    explicit XMLReader(QByteArrayView data)
        : xml(QByteArray::fromRawData(data.data(), data.size())) {}

    Value document() {
        if (!xml.readNextStartElement() || xml.name() != u"plist") unexpected();
        if (!xml.readNextStartElement()) unexpected();
        Value value = element();
        if (xml.readNextStartElement()) unexpected();
        return value;
    }

private:
    [[noreturn]] void unexpected() const {
        fail(QStringLiteral("%1 in line %2")
                 .arg(xml.hasError() ? xml.errorString() : QStringLiteral("unexpected element"))
                 .arg(xml.lineNumber()));
    }

    // Reads the element that has just begun, to its end.
    Value element() {
        const QStringView name = xml.name();
        if (name == u"dict") return object();
        if (name == u"array") return list();
        if (name == u"true" || name == u"false") {
            const bool flag = name == u"true";
            content();
            return flag;
        }
        if (name == u"string") return textOrNull(content());
        if (name == u"integer") return integer(content().trimmed().toUtf8());
        if (name == u"real") return real(content().trimmed().toUtf8());
        if (name == u"date") {
            const auto date = dateFromISO8601(content().trimmed());
            if (!date) unexpected();
            return *date;
        }
        if (name == u"data") return QByteArray::fromBase64(content().toUtf8());
        unexpected();
    }

    QString content() {
        QString text = xml.readElementText();
        if (xml.hasError()) unexpected();
        return text;
    }

    Value integer(const QByteArray& digits) const {
        qint64 number = 0;
        const auto read = std::from_chars(digits.begin(), digits.end(), number);
        // Beyond 64 bits the platform has unsigned numbers only; they come near enough as fractions.
        if (read.ec == std::errc::result_out_of_range) return real(digits);
        if (read.ec != std::errc() || read.ptr != digits.end()) unexpected();
        return number;
    }

    Value real(const QByteArray& digits) const {
        double number = 0;
        const auto read = std::from_chars(digits.begin(), digits.end(), number);
        if (read.ec != std::errc() || read.ptr != digits.end() || !std::isfinite(number)) unexpected();
        return number;
    }

    Value list() {
        enter();
        std::vector<Value> entries;
        while (xml.readNextStartElement())
            entries.push_back(element());
        leave();
        return Value::list(entries);
    }

    Value object() {
        enter();
        std::vector<Value::Member> members;
        while (xml.readNextStartElement()) {
            if (xml.name() != u"key") unexpected();
            Value key = keys.text(content().toStdString());
            if (!xml.readNextStartElement()) unexpected();
            members.push_back({std::move(key), element()});
        }
        leave();
        return Value::object(members);
    }

    void enter() {
        if (++depth > deepestNesting) fail(QStringLiteral("too many nested lists and dictionaries"));
    }
    void leave() {
        if (xml.hasError()) unexpected();
        --depth;
    }

    QXmlStreamReader xml;
    KeyCache keys;
    int depth = 0;
};

// The binary form: a table of objects that refer to each other by number, and a trailer that tells where the table
// stands.
class BinaryReader {
public:
    explicit BinaryReader(QByteArrayView data)
        : data(data) {}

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
    static constexpr std::size_t widestSpread = 50'000'000;

    [[noreturn]] static void damaged() { fail(QStringLiteral("damaged binary form")); }

    std::size_t size() const { return std::size_t(data.size()); }

    std::uint64_t number(std::size_t at, std::size_t bytes) const {
        if (at > size() || bytes > size() - at) damaged();
        std::uint64_t value = 0;
        for (std::size_t i = 0; i < bytes; ++i)
            value = value << 8 | static_cast<unsigned char>(data[qsizetype(at + i)]);
        return value;
    }

    const char* bytes(std::size_t at, std::size_t count, std::size_t width = 1) const {
        if (at > size() || count > (size() - at) / width) damaged();
        return data.data() + at;
    }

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
            return Date{std::bit_cast<double>(number(at, 8))};
        case 0x8: {
            Value::Member reference[] = {{"CF$UID", qint64(number(at, detail + 1))}};
            return Value::object(reference);
        }
        default:
            break;
        }

        std::size_t count = detail;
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

class XMLWriter {
public:
    QByteArray document(const Value& value) {
        xml.setAutoFormatting(true);
        xml.setAutoFormattingIndent(-1);
        xml.writeStartDocument();
        xml.writeStartElement(QStringLiteral("plist"));
        xml.writeAttribute(QStringLiteral("version"), QStringLiteral("1.0"));
        write(value);
        xml.writeEndDocument();
        return std::move(out);
    }

private:
    void write(const Value& value) {
        switch (value.kind()) {
        case Value::Kind::null:
            element("string", QLatin1String(nullText.data()));
            break;
        case Value::Kind::boolean:
            xml.writeEmptyElement(QLatin1String(*value.boolean() ? "true" : "false"));
            break;
        case Value::Kind::integer:
            element("integer", QString::number(*value.integer()));
            break;
        case Value::Kind::real:
            element("real", digits(*value.real()));
            break;
        case Value::Kind::date:
            element("date", iso8601Text(*value.date()));
            break;
        case Value::Kind::text:
            element("string", *value.text());
            break;
        case Value::Kind::bytes:
            element("data", QString::fromLatin1(value.bytes()->toBase64()));
            break;
        case Value::Kind::list:
            xml.writeStartElement(QStringLiteral("array"));
            for (const Value& entry : value.entries())
                write(entry);
            xml.writeEndElement();
            break;
        case Value::Kind::object:
            xml.writeStartElement(QStringLiteral("dict"));
            for (const auto& [key, content] : value.members()) {
                element("key", *key.text());
                write(content);
            }
            xml.writeEndElement();
            break;
        }
    }

    static QString digits(double number) {
        if (!std::isfinite(number)) throw EncodingError({}, QStringLiteral("A number is not finite."));
        char digits[32];
        return QString::fromLatin1(digits, std::to_chars(digits, std::end(digits), number).ptr - digits);
    }

    void element(const char* name, const QString& text) { xml.writeTextElement(QLatin1String(name), text); }

    QByteArray out;
    QXmlStreamWriter xml{&out};
};

} // namespace

Value readPropertyList(QByteArrayView data) {
    if (data.startsWith("bplist0")) return BinaryReader(data).document();
    return XMLReader(data).document();
}

QByteArray writePropertyList(const Value& value) {
    return XMLWriter().document(value);
}
