/*
 * Feeds short texts to the JSON reader and writer and compares what comes back. Most checks run
 * over tables: accepted texts go through `readJSON` and `writeJSON`, refused ones must throw
 * `DecodingError`, and cut-off ones go to `readDamagedJSON`, which returns what it could read. The
 * remaining tests cover repeated keys, equality, layout and the error for a number that has no
 * JSON form.
 */
#include "platform/foundation/JSON.h"

#include "platform/foundation/DamagedJSON.h"
#include "platform/foundation/DecodingError.h"

#include <cmath>

namespace {

TEST(JSON, ReadsEveryFormAndWritesItBack) {
    struct {
        const char* text;
        const char* written;
    } const cases[] = {
        {" true ", "true"},
        {"null", "null"},
        {"\xEF\xBB\xBF[ ]", "[]"},
        {"{ }", "{}"},
        {"9223372036854775807", "9223372036854775807"},
        {"-9223372036854775808", "-9223372036854775808"},
        {"9223372036854775808", "9223372036854775808"},
        {"-0", "-0"},
        {"0.1", "0.1"},
        {"7.0", "7"},
        {"1e2", "100"},
        {"1E-400", "0"},
        {"1.7976931348623157e308", "1.7976931348623157e+308"},
        {R"("\u0416\ud83d\ude00\/\n\u0001\"\\")", "\"Ж😀/\\n\\u0001\\\"\\\\\""},
        {R"("\ud83d!\ude00\ud83d\u0041")", "\"\uFFFD!\uFFFD\uFFFDA\""},
        {R"({"b":1,"a":[{"x":null},2.5],"b":{"c":"three"}})", R"({"a":[{"x":null},2.5],"b":{"c":"three"}})"},
    };
    for (const auto& [text, written] : cases)
        EXPECT_EQ(writeJSON(readJSON(text)), written) << text;
}

TEST(JSON, RefusesWhatIsNotJSON) {
    const char* const cases[] = {
        "",         " ",       "tru",        "True",        "nan",      "01",           "-",
        "1.",       ".5",      "+1",         "1e",          "1e999",    "[1,]",         "[1 2]",
        "[",        "{\"a\"}", "{\"a\":1,}", "{a:1}",       "'a'",      "1 1",          "\"abc",
        "\"a\nb\"", "\"\\x\"", "\"\\",       "\"\\u12g4\"", "\"\xff\"", "\"\xC0\xAF\"", "\"\xED\xA0\x80\"",
        "{\"a\":}",
    };
    for (const char* text : cases)
        EXPECT_THROW(readJSON(text), DecodingError) << text;
    EXPECT_NO_THROW(readJSON(QByteArray(500, '[') + QByteArray(500, ']')));
    // Nesting this deep has to end in an exception and not in an exhausted stack; 500 levels must
    // still be readable.
    EXPECT_THROW(readJSON(QByteArray(1'000'000, '[')), DecodingError);
}

TEST(JSON, OfADamagedTextTheStartIsRead) {
    struct {
        const char* text;
        // Reading stops at the first fault, and open containers are closed there. An unfinished
        // value goes together with its key. The `2` at the end of `{"a":[1,2` is dropped because
        // more digits might have followed, whereas the `3` in `[3 4]` is complete and stays.
        const char* start;
    } const cases[] = {
        {R"({"a":[1,{"b":"c"}],"d":true})", R"({"a":[1,{"b":"c"}],"d":true})"},
        {R"({"a":[1,{"b":"c"}],"d":tr)", R"({"a":[1,{"b":"c"}]})"},
        {R"({"a":[1,{"b":"c)", R"({"a":[1,{}]})"},
        {R"({"a":[1,2)", R"({"a":[1]})"},
        {R"([[1,2],[3 4],[5]])", R"([[1,2],[3]])"},
        {R"({"a)", "{}"},
        {"[[[", "[[[]]]"},
        {"", "null"},
    };
    for (const auto& [text, start] : cases)
        EXPECT_EQ(writeJSON(readDamagedJSON(text)), start) << text;
    EXPECT_EQ(readDamagedJSON(QByteArrayView("\0\0", 2)), Value());
}

TEST(JSON, OfRepeatedKeysTheLastCountsAlsoInLargeObjects) {
    QByteArray text = "{";
    // The last 10,000 rounds repeat `k0` to `k9999`, so `k7` gets 7 and later 50,007, while
    // `k49999` is written once. With `last` that makes 50,001 members.
    for (int i = 0; i < 60'000; ++i)
        text += "\"k" + QByteArray::number(i % 50'000) + "\":" + QByteArray::number(i) + ",";
    const Value value = readJSON(text + "\"last\":true}");
    EXPECT_EQ(value.members().size(), 50'001u);
    EXPECT_EQ(value["k7"], Value(50'007));
    EXPECT_EQ(value["k49999"], Value(49'999));
}

TEST(JSON, ComparesByContentAndNotByForm) {
    EXPECT_EQ(readJSON(R"({"a":1,"b":[2.0]})"), readJSON(R"({"b":[2],"a":1.0})"));
    EXPECT_NE(readJSON(R"({"a":null})"), readJSON(R"({"b":null})"));
    EXPECT_NE(readJSON("1"), readJSON("true"));
    // As doubles these two would be the same.
    EXPECT_NE(readJSON("9007199254740993"), readJSON("9007199254740992.0"));
}

TEST(JSON, PrettyTextCanHaveItsKeysSorted) {
    const Value value = readJSON(R"({"b":[1,{}],"a":[]})");
    EXPECT_EQ(writeJSON(value, JSONStyle::pretty), "{\n  \"b\" : [\n    1,\n    {}\n  ],\n  \"a\" : []\n}");
    EXPECT_EQ(writeJSON(value, JSONStyle::prettySorted), "{\n  \"a\" : [],\n  \"b\" : [\n    1,\n    {}\n  ]\n}");
}

TEST(JSON, ANumberThatIsNotFiniteFailsTheWholeTextAndIsNamed) {
    // The error has to give the path to the number: member `points`, then index 1, where the NAN
    // stands.
    Value entries[] = {1.0, NAN};
    Value::Member members[] = {{"points", Value::list(entries)}};
    try {
        writeJSON(Value::object(members));
        FAIL();
    } catch (const EncodingError& error) {
        EXPECT_TRUE(error.localizedDescription().contains("points.Index 1"));
    }
}

} // namespace
