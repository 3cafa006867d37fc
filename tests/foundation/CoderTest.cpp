#include "platform/foundation/Coder.h"

#include "platform/foundation/DecodingError.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/TolerantList.h"

#include <cmath>
#include <map>
#include <set>

namespace {

enum class Sort { date, name };
constexpr auto rawTexts(Sort) {
    return std::array{"date", "name"};
}

enum class Quality { low = 1, high = 4 };
constexpr auto allCases(Quality) {
    return std::array{Quality::low, Quality::high};
}

struct Point {
    double x = 0, y = 0;
    bool operator==(const Point&) const = default;
};
void code(Coder& c, Point& point) {
    c.tuple(point.x, point.y);
}

struct Tag {
    QString id;
    std::optional<QString> title;
    std::optional<QString> note;
    int rank = 7;
    bool isActive = true;
    double weight = 0;
    std::optional<int> limit;
    bool operator==(const Tag&) const = default;

    void fields(Coder& c) {
        c.required("_id", id);
        c.optional("title", title);
        c.nullable("note", note);
        c.optional("rank", rank);
        c.lenient("isActive", isActive);
        c.lenient("weight", weight, 0.5);
        c.lenientNullable("limit", limit);
    }
};

struct Shape : ObservableObject {
    Published<QString> name;
    Published<std::optional<double>> angle;
    virtual void fields(Coder& c) {
        c.required("name", name);
        c.optional("angle", angle);
    }
};
struct Circle : Shape {
    Published<double> radius = 1;
    void fields(Coder& c) override {
        Shape::fields(c);
        c.lenient("radius", radius);
    }
};

struct Shapes {
    std::vector<Ref<Shape>> shapes;
    void fields(Coder& c) { c.required("shapes", shapes); }
};
void code(Coder& c, Ref<Shape>& shape) {
    if (c.isReading()) {
        const auto name = c.source()["name"].text();
        if (!name) throw c.corrupted("A shape needs a name", "name");
        shape = name == "circle" ? make<Circle>() : make<Shape>();
    }
    c.value(*shape);
}

struct Loading {
    enum class State { loading, loaded, failed };
    friend constexpr auto rawTexts(State) { return std::array{"loading", "loaded", "failed"}; }

    State state = State::loading;
    std::vector<Tag> tags;
    bool operator==(const Loading&) const = default;

    void fields(Coder& c) {
        if (c.chosen(state) == State::loaded) c.required("_0", tags);
    }
};

struct Everything {
    bool flag = true;
    int small = -1;
    qint64 large = qint64(1) << 62;
    double number = 0.1;
    float narrow = 0.1f;
    QString text = "Ж\"\n";
    QByteArray bytes = QByteArray("\0\xff", 2);
    QUrl url = QUrl("https://example.com/a%2Fb?c=%C3%A9");
    Date date{762'514'200};
    Sort sort = Sort::name;
    Quality quality = Quality::high;
    Value raw = readJSON(R"({"free":[1,null]})");
    Point point{1.5, -2};
    std::vector<Tag> tags{{.id = "a"}, {"b", "B", "note", 1, false, 2, 3}};
    std::vector<bool> flags{true, false};
    std::set<QString> words{"x", "y"};
    std::map<QString, std::vector<Point>> paths{{"p", {{1, 2}}}, {"ж", {}}};
    std::optional<std::vector<std::optional<int>>> holes{{1, std::nullopt}};
    Loading loading{Loading::State::loaded, {{.id = "c"}}};
    bool operator==(const Everything&) const = default;

    void fields(Coder& c) {
        c.required("flag", flag);
        c.required("small", small);
        c.required("large", large);
        c.required("number", number);
        c.required("narrow", narrow);
        c.required("text", text);
        c.required("bytes", bytes);
        c.required("url", url);
        c.required("date", date);
        c.required("sort", sort);
        c.required("quality", quality);
        c.required("raw", raw);
        c.required("point", point);
        c.required("tags", tags);
        c.required("flags", flags);
        c.required("words", words);
        c.required("paths", paths);
        c.optional("holes", holes);
        c.required("loading", loading);
    }
};

template <class T>
QString errorOf(const char* text) {
    try {
        decodeJSON<T>(text);
    } catch (const DecodingError& error) {
        return error.localizedDescription();
    }
    return "none";
}

TEST(Coder, BringsEveryFormThereAndBack) {
    const Everything all;
    EXPECT_EQ(decodeJSON<Everything>(encodeJSON(all)), all);
    EXPECT_EQ(decodeJSON<Everything>(encodeJSON(all, JSONStyle::pretty, Coder::Dates::iso8601), Coder::Dates::iso8601),
              all);
    EXPECT_EQ(decodePropertyList<Everything>(encodePropertyList(all)), all);
    EXPECT_EQ(decodePropertyList<Everything>(encodePropertyList(all, PropertyListForm::binary)), all);
    EXPECT_TRUE(hasSameFields(all, Everything()));

    const Value written = Coder::write(all);
    struct {
        const char* key;
        const char* text;
    } const forms[] = {
        {"bytes", R"("AP8=")"},
        {"url", R"("https://example.com/a%2Fb?c=%C3%A9")"},
        {"date", "762514200"},
        {"sort", R"("name")"},
        {"quality", "4"},
        {"point", "[1.5,-2]"},
        {"words", R"(["x","y"])"},
        {"paths", R"({"p":[[1,2]],"ж":[]})"},
        {"holes", "[1,null]"},
        {"loading", R"({"loaded":{"_0":[{"_id":"c","note":null,"rank":7,"isActive":true,"weight":0,"limit":null}]}})"},
    };
    for (const auto& [key, text] : forms)
        EXPECT_EQ(writeJSON(written[key]), text) << key;
    EXPECT_EQ(Coder::write(all, Coder::Dates::iso8601)["date"], "2025-03-01T09:30:00Z");
}

TEST(Coder, MembersMayBeMissingOrWrongAsFarAsTheirKindAllows) {
    const Tag plain{"a", {}, {}, 7, true, 0.5, {}};
    struct {
        const char* text;
        std::optional<Tag> tag;
    } const cases[] = {
        {R"({"_id":"a"})", plain},
        {R"({"_id":"a","title":null,"note":null,"rank":null,"isActive":null,"weight":null,"limit":null,"more":1})",
         plain},
        {R"({"_id":"a","isActive":"yes","weight":"heavy","limit":7.5})", plain},
        {R"({"limit":3,"weight":2,"isActive":false,"rank":1,"note":"n","title":"t","_id":"b"})",
         Tag{"b", "t", "n", 1, false, 2, 3}},
        {R"({"_ID":"a"})", {}},
        {R"({"_id":null})", {}},
        {R"({"_id":7})", {}},
        {R"({"_id":"a","title":7})", {}},
        {R"({"_id":"a","note":[]})", {}},
        {R"({"_id":"a","rank":"1"})", {}},
        {R"(["a"])", {}},
    };
    for (const auto& [text, tag] : cases) {
        if (tag) {
            EXPECT_EQ(decodeJSON<Tag>(text), *tag) << text;
        } else {
            EXPECT_THROW(decodeJSON<Tag>(text), DecodingError) << text;
        }
    }
    EXPECT_EQ(encodeJSON(plain), R"({"_id":"a","note":null,"rank":7,"isActive":true,"weight":0.5,"limit":null})");
}

template <class T>
bool reads(const char* text) {
    return errorOf<T>(text) == "none";
}

TEST(Coder, TypesAreStrict) {
    EXPECT_TRUE(reads<int>("7.0") && reads<double>("7") && reads<qint64>("9223372036854775807"));
    EXPECT_FALSE(reads<int>("7.5") || reads<int>("\"7\"") || reads<int>("true") || reads<int>("2147483648"));
    EXPECT_FALSE(reads<qint64>("9223372036854775808") || reads<unsigned>("-1") || reads<quint8>("256"));
    EXPECT_FALSE(reads<bool>("1") || reads<bool>("\"true\"") || reads<double>("\"1\"") || reads<QString>("1"));
    EXPECT_FALSE(reads<QByteArray>("\"?\"") || reads<QUrl>("\"\"") || reads<Point>("[1]") || reads<Quality>("2"));
    EXPECT_FALSE(reads<Sort>("\"Name\"") || reads<Sort>("1") || reads<std::vector<int>>("{}") ||
                 reads<Date>("\"now\""));
}

TEST(Coder, ErrorsNameTheKindAndThePlace) {
    using Reply = std::map<QString, std::vector<Tag>>;
    struct {
        const char* text;
        const char* start;
    } const cases[] = {
        {R"({"data":[{"_id":7}]})", "Type mismatch for String at data.Index 0._id: "},
        {R"({"data":[{"_id":null}]})", "Missing value for String at data.Index 0._id: "},
        {R"({"data":[null]})", "Missing value for Tag at data.Index 0: "},
        {R"({"data":[{}]})", "Missing key '_id' at data.Index 0._id: "},
        {R"({"data":[{"_id":"a","rank":0.5}]})", "Data corrupted at data.Index 0.rank: "},
        {"[]", "Type mismatch for Dictionary<String, Any> at <root>: "},
        {"[", "Data corrupted at <root>: "},
    };
    for (const auto& [text, start] : cases) {
        EXPECT_TRUE(errorOf<Reply>(text).startsWith(start)) << errorOf<Reply>(text).toStdString();
    }
    try {
        decodeJSON<std::vector<Date>>(R"(["2025-03-01"])", Coder::Dates::iso8601);
        FAIL();
    } catch (const DecodingError& error) {
        EXPECT_EQ(error.debugDescription(), "Expected ISO8601 date, got '2025-03-01'");
    }
}

TEST(Coder, AnEnumerationWithValuesHasExactlyOneOfItsKeys) {
    EXPECT_EQ(decodeJSON<Loading>(R"({"failed":{},"other":1})"), (Loading{Loading::State::failed, {}}));
    EXPECT_TRUE(errorOf<Loading>("{}").endsWith("Invalid number of keys found, expected one."));
    EXPECT_TRUE(errorOf<Loading>(R"({"failed":{},"loading":{}})").startsWith("Type mismatch for State at <root>: "));
    EXPECT_TRUE(errorOf<Loading>(R"({"loaded":{"_0":7}})").startsWith("Type mismatch for Array<Any> at loaded._0: "));
}

TEST(Coder, SubclassesShareOneObjectWithTheirBase) {
    const char* text = R"({"shapes":[{"name":"circle","angle":0.5,"radius":2},{"name":"line"}]})";
    const auto read = decodeJSON<Shapes>(text);
    EXPECT_EQ(as<Circle>(read.shapes[0])->radius.get(), 2);
    EXPECT_EQ(encodeJSON(read), text);
    EXPECT_EQ(errorOf<Shapes>(R"({"shapes":[{}]})"), "Data corrupted at shapes.Index 0.name: A shape needs a name");

    const auto circle = decodeJSON<Ref<Circle>>(R"({"name":"sun","radius":"?"})");
    EXPECT_EQ(encodeJSON(circle), R"({"name":"sun","radius":1})");
    EXPECT_THROW(decodeJSON<Ref<Circle>>("null"), DecodingError);
}

TEST(Coder, WhatWasNotUnderstoodIsWrittenBackAsItWas) {
    const QByteArray text = R"([{"_id":"a"},{"_id":[1,1.5,{"deep":"x"}]},7,{"_id":"b"}])";
    auto list = decodeJSON<TolerantList<Tag>>(text);
    ASSERT_EQ(list.entries.size(), 2u);
    const Value written = Coder::write(list);
    ASSERT_EQ(written.entries().size(), 4u);
    EXPECT_EQ(written.entries()[1], readJSON(text).entries()[1]);
    EXPECT_EQ(written.entries()[2], 7);

    list.entries.clear();
    EXPECT_EQ(encodeJSON(list), R"([{"_id":[1,1.5,{"deep":"x"}]},7])");
}

TEST(Coder, ANumberThatIsNotFiniteIsNeverWritten) {
    Everything all;
    all.paths["p"][0].y = INFINITY;
    EXPECT_THROW(encodeJSON(all), EncodingError);
    EXPECT_THROW(encodePropertyList(all, PropertyListForm::binary), EncodingError);
}

} // namespace
