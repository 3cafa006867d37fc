/*
 * Turns JSON text into a Value and a Value into JSON text. Reader moves one pointer, `at`, over
 * the bytes and descends recursively: next() chooses by the first byte, and list() and object()
 * call next() again for their parts. A fault throws a DecodingError; in damaged text the error is
 * caught by the innermost open list or object, which keeps the parts it had read before. Writer
 * walks a Value in the same recursive way and gathers the text in one string. Both sides use
 * endOfPlainRun() to pass quickly over text that needs no escape.
 */
#include "platform/foundation/JSON.h"

#include "platform/foundation/DamagedJSON.h"
#include "platform/foundation/DecodingError.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>
#include <cstring>
#include <string>
#include <vector>

using namespace Qt::StringLiterals;

namespace {

// Lists and objects are read by recursion, so this bounds the stack that a text can claim: 512
// levels are read, and the 513th opening bracket fails.
constexpr int deepestNesting = 512;

bool isDigit(char sign) {
    return sign >= '0' && sign <= '9';
}

// Whether one of eight bytes ends a run of plain characters: a quote, a backslash or a control character. Bytes of 0x80
// and above belong to the run.
bool holdsSpecial(std::uint64_t bytes) {
    constexpr std::uint64_t ones = 0x0101010101010101u;
    constexpr std::uint64_t highs = ones * 0x80;
    // Subtracting 1 from a zero byte borrows and sets its high bit, and `~word` drops bytes whose
    // high bit was set before. XOR with a repeated sign makes the bytes equal to that sign zero:
    // 0x22 ^ 0x22 = 0, 0 - 1 = 0xFF, and the high bit remains. The last term does the same for
    // bytes below 0x20. A borrow may also mark the byte above a real hit, so the result tells
    // whether there is a hit, not where.
    const auto hasZero = [](std::uint64_t word) { return (word - ones) & ~word & highs; };
    return hasZero(bytes ^ (ones * '"')) | hasZero(bytes ^ (ones * '\\')) | ((bytes - ones * 0x20) & ~bytes & highs);
}

// Skips eight bytes at a time while eight are left, then goes byte by byte to find the exact place
// or to finish the rest. Returns `end` when nothing special follows.
const char* endOfPlainRun(const char* at, const char* end) {
    for (std::uint64_t bytes; end - at >= 8; at += 8) {
        std::memcpy(&bytes, at, 8);
        if (holdsSpecial(bytes)) break;
    }
    // Without the cast, a byte such as 0xC3 would be negative where char is signed and would pass
    // for a control character.
    while (at != end && *at != '"' && *at != '\\' && static_cast<unsigned char>(*at) >= 0x20)
        ++at;
    return at;
}

class Reader {
public:
    explicit Reader(QByteArrayView text, bool endsAtFault = false)
        : begin(text.data())
        , at(begin)
        , end(begin + text.size())
        , endsAtFault(endsAtFault) {}

    Value document() {
        if (QByteArrayView(at, end).startsWith("\xEF\xBB\xBF")) at += 3;
        Value value = next();
        skipSpace();
        if (at != end) fail("unexpected text after the value");
        return value;
    }

    // Reads the first value as far as it is sound and does not look at what follows it. When not
    // even a part of a value can be read, the result is a null Value.
    Value start() {
        Value value;
        isSound([&] { value = next(); });
        return value;
    }

private:
    [[noreturn]] void fail(const char* reason) const {
        throw DecodingError(
            DecodingError::Kind::dataCorrupted, {}, {},
            u"The given data was not valid JSON: %1 at byte %2."_s.arg(QLatin1String(reason)).arg(at - begin));
    }

    // Whether the part could be read. If not, nothing follows it.
    bool isSound(const auto& readPart) {
        // In strict reading the error passes straight through to the caller. Otherwise moving `at`
        // to the end makes the next accept() fail in each enclosing list and object, so they close
        // one after the other with what they hold: `[1,{"a":2,"b":` becomes `[1,{"a":2}]`.
        if (!endsAtFault) {
            readPart();
            return true;
        }
        try {
            readPart();
            return true;
        } catch (const DecodingError&) {
            at = end;
            return false;
        }
    }

    void close(char sign, const char* otherwise) {
        if (accept(sign)) return;
        if (!endsAtFault) fail(otherwise);
        at = end;
    }

    void skipSpace() {
        while (at != end && (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t'))
            ++at;
    }

    bool accept(char sign) {
        skipSpace();
        if (at == end || *at != sign) return false;
        ++at;
        return true;
    }

    Value next() {
        skipSpace();
        if (at == end) fail("unexpected end");
        switch (*at) {
        case '{':
            return object();
        case '[':
            return list();
        case '"':
            return Value(string());
        case 't':
            return word("true", Value(true));
        case 'f':
            return word("false", Value(false));
        case 'n':
            return word("null", Value());
        default:
            return number();
        }
    }

    // Compares only as many bytes as the word has. In `truex` the word is accepted here and the
    // `x` is refused by whoever reads on.
    Value word(std::string_view expected, Value value) {
        if (std::string_view(at, std::size_t(end - at)).substr(0, expected.size()) != expected) fail("unknown word");
        at += expected.size();
        return value;
    }

    Value list() {
        enter();
        // `entries` serves as one stack for nested lists. In `[1,[2,3],4]` the inner list starts
        // at index 1, above the 1 of the outer one; it takes its part from there and cuts the
        // stack back to 1 before the outer list pushes it as an entry.
        const std::size_t first = entries.size();
        if (!accept(']')) {
            // After a comma another value must come, so `[1,]` fails in next() at the bracket.
            do {
                Value entry;
                if (!isSound([&] { entry = next(); })) break;
                entries.push_back(std::move(entry));
            } while (accept(','));
            close(']', "expected ',' or ']'");
        }
        Value made = Value::list(std::span(entries).subspan(first));
        entries.resize(first);
        --depth;
        return made;
    }

    Value object() {
        enter();
        const std::size_t first = members.size();
        if (!accept('}')) {
            do {
                Value key, value;
                // Key, colon and value count as one part: when one of them is faulty in damaged
                // text, the whole member is dropped and no key is left without its value.
                const bool isWhole = isSound([&] {
                    skipSpace();
                    if (at == end || *at != '"') fail("expected a key");
                    // The key has to be taken over before next() runs, because reading a text
                    // value calls string() again and ends the life of this view.
                    key = keys.text(string());
                    if (!accept(':')) fail("expected ':'");
                    value = next();
                });
                if (!isWhole) break;
                members.push_back({std::move(key), std::move(value)});
            } while (accept(','));
            close('}', "expected ',' or '}'");
        }
        Value made = Value::object(std::span(members).subspan(first));
        members.resize(first);
        --depth;
        return made;
    }

    void enter() {
        if (++depth > deepestNesting) fail("too many nested lists and objects");
        // Steps over the opening bracket, which next() has looked at but not consumed.
        ++at;
    }

    // The text between quotes; valid until the next call.
    std::string_view string() {
        const char* start = ++at;
        at = endOfPlainRun(at, end);
        std::string_view text(start, std::size_t(at - start));
        // Text without escapes is returned as a view of the input, with no copy. From the first
        // backslash on, the plain runs and the decoded characters are joined in `unescaped`, and
        // the view points there instead.
        if (at != end && *at == '\\') {
            unescaped.assign(text);
            while (at != end && *at == '\\') {
                ++at;
                escape();
                start = at;
                at = endOfPlainRun(at, end);
                unescaped.append(start, at);
            }
            text = unescaped;
        }
        if (at == end) fail("unexpected end of a text");
        if (*at != '"') fail("control character in a text");
        if (!QUtf8StringView(text.data(), qsizetype(text.size())).isValidUtf8())
            fail("invalid UTF-8 in the text that ends");
        ++at;
        return text;
    }

    void escape() {
        // The two strings belong together by position: `n` is at index 5 of the first, and the
        // line feed is at index 5 of the second.
        static constexpr std::string_view signs = "\"\\/bfnrt";
        static constexpr std::string_view meanings = "\"\\/\b\f\n\r\t";
        if (at == end) fail("unexpected end of a text");
        const char sign = *at++;
        if (sign == 'u') {
            appendUTF8(escapedCharacter());
            return;
        }
        const std::size_t which = signs.find(sign);
        if (which == std::string_view::npos) fail("unknown escape");
        unescaped += meanings[which];
    }

    char32_t escapedCharacter() {
        const char32_t unit = fourDigits();
        if (unit < 0xD800 || unit > 0xDFFF) return unit;
        // Half a pair, as careless cutting of a text leaves it, costs this one character and not the whole document.
        constexpr char32_t replacement = 0xFFFD;
        if (unit > 0xDBFF || end - at < 2 || at[0] != '\\' || at[1] != 'u') return replacement;
        const char* const afterFirst = at;
        at += 2;
        const char32_t second = fourDigits();
        if (second >= 0xDC00 && second <= 0xDFFF) return 0x10000 + ((unit - 0xD800) << 10) + (second - 0xDC00);
        at = afterFirst;
        return replacement;
    }

    char32_t fourDigits() {
        unsigned unit = 0;
        // from_chars stops at the first sign that is no hexadecimal digit, so the end pointer
        // proves that four were there: `12G4` stops after two.
        if (end - at < 4 || std::from_chars(at, at + 4, unit, 16).ptr != at + 4)
            fail("expected four hexadecimal digits");
        at += 4;
        return unit;
    }

    // The first byte tells the length and holds the top bits; each byte after it holds six more.
    // 0x20AC becomes E2 82 AC.
    void appendUTF8(char32_t sign) {
        const auto tail = [&](int shift) { unescaped += static_cast<char>(0x80 | (sign >> shift & 0x3F)); };
        if (sign < 0x80) {
            unescaped += static_cast<char>(sign);
        } else if (sign < 0x800) {
            unescaped += static_cast<char>(0xC0 | sign >> 6);
            tail(0);
        } else if (sign < 0x10000) {
            unescaped += static_cast<char>(0xE0 | sign >> 12);
            tail(6);
            tail(0);
        } else {
            unescaped += static_cast<char>(0xF0 | sign >> 18);
            tail(12);
            tail(6);
            tail(0);
        }
    }

    // Also receives whatever next() did not recognise; digits() then refuses it. Whole numbers
    // that fit become a qint64, the others a double.
    Value number() {
        const char* const start = at;
        if (*at == '-') ++at;
        const char* const whole = at;
        digits();
        // Whole digits that run up to the end of damaged text may have lost some: 12 could have
        // been 123, so the number is dropped.
        if (endsAtFault && at == end) fail("unexpected end of a number");
        if (*whole == '0' && at - whole > 1) fail("leading zero in the number that ends");
        const bool isWhole = at == end || (*at != '.' && *at != 'e' && *at != 'E');
        if (isWhole) {
            qint64 integer = 0;
            // An integer has no negative zero, so `-0` goes on to the double below and keeps its
            // sign. An integer beyond the range of qint64, such as 9223372036854775808, goes there
            // too.
            const bool isNegativeZero = integerIsNegativeZero(start);
            if (!isNegativeZero && std::from_chars(start, at, integer).ec == std::errc()) return integer;
        } else {
            if (*at == '.') {
                ++at;
                digits();
            }
            if (at != end && (*at == 'e' || *at == 'E')) {
                ++at;
                if (at != end && (*at == '+' || *at == '-')) ++at;
                digits();
            }
        }
        double real = 0;
        if (std::from_chars(start, at, real).ec != std::errc()) {
            // Too near to zero is zero; too far from it is no number.
            const std::string_view text(start, std::size_t(at - start));
            const std::size_t exponent = text.find_first_of("eE");
            // from_chars reports both extremes with the same error. The sign of the exponent tells
            // them apart, so 1e-400 becomes 0 and 1e400 fails; without an exponent a leading 0
            // means tiny. A digit was demanded after the `e`, so index `exponent + 1` exists.
            const bool isTiny = exponent == std::string_view::npos ? *whole == '0' : text[exponent + 1] == '-';
            if (!isTiny) fail("number too large for a double, which ends");
            real = 0;
        }
        return real;
    }

    bool integerIsNegativeZero(const char* start) const {
        return at - start == 2 && start[0] == '-' && start[1] == '0';
    }

    // Demands at least one digit, which is why `-`, `1.` and `1e` fail.
    void digits() {
        if (at == end || !isDigit(*at)) fail("unexpected character");
        while (at != end && isDigit(*at))
            ++at;
    }

    // Must stay declared before `at` and `end`, which are initialised from it.
    const char* const begin;
    const char* at;
    const char* const end;
    const bool endsAtFault;
    int depth = 0;
    // Lists and objects gather here, inner ones above outer ones, until their size is known.
    std::vector<Value> entries;
    std::vector<Value::Member> members;
    KeyCache keys;
    std::string unescaped;
};

class Writer {
public:
    explicit Writer(JSONStyle style)
        : style(style) {}

    void write(const Value& value) {
        switch (value.kind()) {
        case Value::Kind::null:
            out += "null";
            break;
        case Value::Kind::boolean:
            out += *value.boolean() ? "true" : "false";
            break;
        case Value::Kind::integer:
            append(*value.integer());
            break;
        case Value::Kind::real:
            append(*value.real());
            break;
        case Value::Kind::text:
            append(value.utf8());
            break;
        case Value::Kind::list:
            enclosed('[', ']', value.entries(), [&](const Value& entry) { write(entry); });
            break;
        case Value::Kind::object:
            object(value.members());
            break;
        case Value::Kind::date:
        case Value::Kind::bytes:
            throw EncodingError({}, u"JSON has no form of its own for dates and bytes."_s);
        }
    }

    QByteArray text() const { return QByteArray::fromStdString(out); }

private:
    void object(std::span<const Value::Member> members) {
        const auto write = [&](const Value::Member* member) {
            append(member->key.utf8());
            out += isPretty() ? " : " : ":";
            this->write(member->value);
        };
        if (style != JSONStyle::prettySorted) {
            enclosed('{', '}', members, [&](const Value::Member& member) { write(&member); });
            return;
        }
        // Sorts pointers, which leaves the members themselves in place. Keys are compared by their
        // UTF-8 bytes and not by the rules of a language, so the order is the same on every
        // desktop: `Z` comes before `a`.
        std::vector<const Value::Member*> sorted;
        for (const auto& member : members)
            sorted.push_back(&member);
        std::ranges::sort(sorted, {}, [](const Value::Member* member) { return member->key.utf8(); });
        enclosed('{', '}', sorted, write);
    }

    void enclosed(char opening, char closing, const auto& parts, const auto& write) {
        out += opening;
        ++depth;
        bool isFirst = true;
        for (const auto& part : parts) {
            if (!std::exchange(isFirst, false)) out += ',';
            breakLine();
            write(part);
        }
        --depth;
        // `isFirst` is still true when there were no parts, so an empty list stays `[]` on one
        // line. The depth has gone down by then, which puts the closing bracket under the start of
        // the opening line.
        if (!isFirst) breakLine();
        out += closing;
    }

    bool isPretty() const { return style != JSONStyle::compact; }

    void breakLine() {
        if (!isPretty()) return;
        out += '\n';
        out.append(std::size_t(depth) * 2, ' ');
    }

    template <class Number>
    void append(Number number) {
        // Room enough: the longest qint64 takes 20 characters and the shortest exact form of a
        // double at most 24. A real 1.0 is written as `1` and so is read back as an integer.
        char digits[32];
        out.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
    }

    void append(std::string_view text) {
        out += '"';
        const char* at = text.data();
        const char* const end = at + text.size();
        while (true) {
            const char* const special = endOfPlainRun(at, end);
            out.append(at, special);
            if (special == end) break;
            escape(*special);
            at = special + 1;
        }
        out += '"';
    }

    void escape(char sign) {
        static constexpr char hexadecimal[] = "0123456789abcdef";
        out += '\\';
        switch (sign) {
        case '"':
        case '\\':
            out += sign;
            break;
        case '\n':
            out += 'n';
            break;
        case '\r':
            out += 'r';
            break;
        case '\t':
            out += 't';
            break;
        default:
            out += "u00";
            out += hexadecimal[sign >> 4];
            out += hexadecimal[sign & 15];
        }
    }

    std::string out;
    const JSONStyle style;
    int depth = 0;
};

} // namespace

Value readJSON(QByteArrayView text) {
    return Reader(text).document();
}

Value readDamagedJSON(QByteArrayView text) {
    return Reader(text, true).start();
}

QByteArray writeJSON(const Value& value, JSONStyle style) {
    // Has to come first, as to_chars would write `nan` or `inf`, which JSON does not know.
    refuseNonFinite(value);
    Writer writer(style);
    writer.write(value);
    return writer.text();
}
