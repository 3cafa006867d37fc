#include "platform/foundation/PropertyList.h"

#include "platform/foundation/BinaryPropertyList.h"
#include "platform/foundation/DecodingError.h"

#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <charconv>
#include <cmath>
#include <vector>

using namespace Qt::StringLiterals;

namespace {

constexpr int deepestNesting = 512;

[[noreturn]] void fail(const QString& reason) {
    throw DecodingError(DecodingError::Kind::dataCorrupted, {}, {},
                        u"The given data was not a valid property list: %1."_s.arg(reason));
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
        fail(
            u"%1 in line %2"_s.arg(xml.hasError() ? xml.errorString() : u"unexpected element"_s).arg(xml.lineNumber()));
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
        if (++depth > deepestNesting) fail(u"too many nested lists and dictionaries"_s);
    }
    void leave() {
        if (xml.hasError()) unexpected();
        --depth;
    }

    QXmlStreamReader xml;
    KeyCache keys;
    int depth = 0;
};

class XMLWriter {
public:
    QByteArray document(const Value& value) {
        xml.setAutoFormatting(true);
        xml.setAutoFormattingIndent(-1);
        xml.writeStartDocument();
        xml.writeStartElement(u"plist"_s);
        xml.writeAttribute(u"version"_s, u"1.0"_s);
        write(value);
        xml.writeEndDocument();
        return std::move(out);
    }

private:
    void write(const Value& value) {
        switch (value.kind()) {
        case Value::Kind::null:
            element("string", QLatin1String(nullText));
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
            xml.writeStartElement(u"array"_s);
            for (const Value& entry : value.entries())
                write(entry);
            xml.writeEndElement();
            break;
        case Value::Kind::object:
            xml.writeStartElement(u"dict"_s);
            for (const auto& [key, content] : value.members()) {
                element("key", *key.text());
                write(content);
            }
            xml.writeEndElement();
            break;
        }
    }

    static QString digits(double number) {
        char digits[32];
        return QString::fromLatin1(digits, std::to_chars(digits, std::end(digits), number).ptr - digits);
    }

    void element(const char* name, const QString& text) { xml.writeTextElement(QLatin1String(name), text); }

    QByteArray out;
    QXmlStreamWriter xml{&out};
};

} // namespace

Value readPropertyList(QByteArrayView data) {
    return isBinaryPropertyList(data) ? readBinaryPropertyList(data) : XMLReader(data).document();
}

QByteArray writePropertyList(const Value& value, PropertyListForm form) {
    refuseNonFinite(value);
    return form == PropertyListForm::binary ? writeBinaryPropertyList(value) : XMLWriter().document(value);
}
