/*
 * Checks reading and writing of property lists in the XML and the binary form. One document exists
 * in both forms, and `expected` builds the value that either must give. Other tests write values
 * and read them back, and the last ones pass broken or hostile structures, which must end in
 * `DecodingError` and not in endless work or an exhausted stack.
 */
#include "platform/foundation/PropertyList.h"

#include "platform/foundation/DecodingError.h"
#include "platform/foundation/JSON.h"

namespace {

// The same content in both forms, as other programs write it.
const char* const xmlText = R"(<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist>
<plist version="1.0">
<dict>
  <key>name</key> <string>&#201;lan &amp; more</string>
  <key>n</key> <integer>-5</integer>
  <key>r</key> <real>0.1</real>
  <key>t</key> <true/>
  <key>d</key> <date>2025-03-01T09:30:00Z</date>
  <key>b</key> <data>
    AP8=
  </data>
  <key>list</key>
  <array> <integer>1</integer> <integer>300</integer> <integer>70000</integer> <integer>5000000000</integer> <string/> </array>
  <key>none</key> <string>$null</string>
</dict>
</plist>)";

// Must stay in step with `xmlText` and `expected`. `RefusesDamagedData` also cuts it at every
// length.
const QByteArray binaryData = QByteArray::fromBase64(
    "YnBsaXN0MDDYAQIDBAUGBwgJCgsMDQ4PFVRuYW1lUW5RclF0UWRRYlRsaXN0VG5vbmVrAMkAbABhAG4AIAAmACAAbQBvAHIAZRP/////////+y"
    "M/uZmZmZmZmgkzQca5hYwAAABCAP+lEBESExQQAREBLBIAARFwEwAAAAEqBfIAUFUkbnVsbAgZHiAiJCYoLTJJUltcZWhucHN4gYIAAAAAAAAB"
    "AQAAAAAAAAAWAAAAAAAAAAAAAAAAAAAAiA==");

Value expected() {
    // The integers need 1, 2, 4 and 8 bytes, one for each width.
    Value list[] = {1, 300, 70'000, qint64(5'000'000'000), ""};
    // The date counts seconds from the start of 2001 in UTC: 8825 days and 9.5 hours make
    // 762,514,200. The bytes are given with their length because the first one is zero. The text
    // `$null` is read as an empty value.
    Value::Member members[] = {
        {"name", "Élan & more"},
        {"n", -5},
        {"r", 0.1},
        {"t", true},
        {"d", Date{762'514'200}},
        {"b", QByteArray("\0\xff", 2)},
        {"list", Value::list(list)},
        {"none", Value()},
    };
    return Value::object(members);
}

TEST(PropertyList, ReadsBothForms) {
    EXPECT_EQ(readPropertyList(xmlText), expected());
    EXPECT_EQ(readPropertyList(binaryData), expected());
}

TEST(PropertyList, BringsEveryKindThereAndBack) {
    Value::Member reference[] = {{"CF$UID", 300}};
    // Holds the edges: the smallest 64-bit integer, spaces and line breaks around text, and the
    // same content twice. The dictionary with `CF$UID` has to come back as a dictionary from both
    // forms.
    Value list[] = {expected(), Value::object(reference), qint64(-1) << 63, 1e300, "  two\n lines ", expected()};
    const Value value = Value::list(list);
    EXPECT_EQ(readPropertyList(writePropertyList(value)), value);
    EXPECT_EQ(readPropertyList(writePropertyList(value, PropertyListForm::binary)), value);

    // Tried in the binary form alone, which stores the date as a floating-point number; dates in
    // XML have whole seconds.
    const Value fraction = Date{0.1 + 762'514'200};
    EXPECT_EQ(readPropertyList(writePropertyList(fraction, PropertyListForm::binary)), fraction);
}

TEST(PropertyList, RefusesDamagedData) {
    const QByteArray cases[] = {
        "",
        "<plist><dict><key>a</key></dict></plist>",
        "<plist><dict><string>a</string><true/></dict></plist>",
        "<plist><integer>1x</integer></plist>",
        "<plist><real>nan</real></plist>",
        "<plist><true/><true/></plist>",
        "<plist><array><true/></plist>",
        "<html/>",
        QByteArray("<plist>") + QByteArray("<array>").repeated(100'000),
    };
    for (const QByteArray& data : cases)
        EXPECT_THROW(readPropertyList(data), DecodingError) << data.left(60).data();
    // Every shorter beginning must be refused, since the binary form is read from the trailer at
    // its end.
    for (qsizetype size = 0; size < binaryData.size(); ++size) {
        EXPECT_THROW(readPropertyList(binaryData.first(size)), DecodingError) << size;
    }
}

TEST(PropertyList, RefusesABinaryFormThatHoldsItselfOrUnfoldsWithoutEnd) {
    // Builds a binary list from objects of equal length, `size` bytes each. After the 8 bytes of
    // the header come the objects, then one byte per object with its offset, then the trailer of
    // 32 bytes: widths of offsets and references, the count, object 0 as the root, and the
    // position of the offset table. Offsets and references are single bytes, so the content must
    // stay small.
    const auto document = [](const QByteArray& objects, int size) {
        const int count = int(objects.size()) / size;
        QByteArray data = "bplist00" + objects;
        for (int i = 0; i < count; ++i)
            data += char(8 + i * size);
        return data + QByteArray(6, '\0') + "\1\1" + QByteArray(7, '\0') + char(count) + QByteArray(8, '\0') +
               QByteArray(7, '\0') + char(8 + objects.size());
    };
    // A list with one element, which refers to object 0 and so to the list itself.
    EXPECT_THROW(readPropertyList(document(QByteArray("\xA1\0", 2), 2)), DecodingError);

    // Forty lists, each of which holds the next one twice.
    QByteArray doubling;
    // Nothing here is circular, but unfolding doubles the work at each of 39 steps, up to 2^39
    // empty lists. The closing empty list is padded to 3 bytes to fit `document`.
    for (char next = 1; next < 40; ++next)
        doubling += QByteArray("\xA2") + next + next;
    EXPECT_THROW(readPropertyList(document(doubling + QByteArray("\xA0\0\0", 3), 3)), DecodingError);
}

} // namespace
