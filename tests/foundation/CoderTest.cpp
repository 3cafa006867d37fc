#include "platform/foundation/Coder.h"

#include "platform/foundation/DecodingError.h"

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

struct Tag {
    QString id;
    std::optional<QString> title;
    bool isActive = true;
    bool operator==(const Tag&) const = default;
    void fields(Coder& c) {
        c.required("_id", id);
        c.optional("title", title);
        c.lenient("isActive", isActive);
    }
};

struct Everything {
    bool flag = false;
    int small = 0;
    qint64 large = 0;
    double number = 0;
    QString text;
    QByteArray bytes;
    QUrl url;
    Date date;
    Sort sort = Sort::date;
    Quality quality = Quality::low;
    Value raw;
    Tag tag;
    std::vector<Tag> tags;
    std::vector<bool> flags;
    std::set<QString> set;
    std::map<QString, std::vector<int>> map;
    std::optional<std::vector<double>> list;
    bool operator==(const Everything&) const = default;

    void fields(Coder& c) {
        c.required("flag", flag);
        c.required("small", small);
        c.required("large", large);
        c.required("number", number);
        c.required("text", text);
        c.required("bytes", bytes);
        c.required("url", url);
        c.required("date", date);
        c.required("sort", sort);
        c.required("quality", quality);
        c.required("raw", raw);
        c.required("tag", tag);
        c.required("tags", tags);
        c.required("flags", flags);
        c.required("set", set);
        c.required("map", map);
        c.optional("list", list);
    }
};

TEST(Coder, BringsEveryFormThereAndBack) {
    const auto tag = decodeJSON<Tag>(R"({"_id":"a","isActive":7})");
    EXPECT_EQ(tag, (Tag{"a", std::nullopt, true}));
    EXPECT_EQ(encodeJSON(tag), R"({"_id":"a","isActive":true})");
    Everything all;
    all.text = "ü";
    all.url = QUrl("http://a.b/%20c");
    all.tags = {tag, tag};
    all.flags = {true, false};
    all.map["x"] = {1, 2};
    const auto text = encodeJSON(all);
    EXPECT_EQ(decodeJSON<Everything>(text), all);
    EXPECT_EQ(decodePropertyList<Everything>(encodePropertyList(all)), all);
}

} // namespace
