/*
 * Checks how the base of all items looks up its entry, keeps the reason when that fails, and
 * stores its folder. Fickle replaces the lookup with one that can be switched.
 */
#include "Vantile/catalogue/model/ItemModel.h"
#include "Vantile/items/ItemIdentifiable.h"
#include "platform/foundation/Coder.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// A kind whose entry comes and goes.
class Fickle : public ItemIdentifiable {
public:
    int looks = 0;
    bool isThere = false;

protected:
    void findModel() override {
        ++looks;
        if (!isThere) throw Error(u"test"_s, 1, u"gone"_s);
    }
};

} // namespace

TEST(Items, keepWhyTheirEntryWasNotFound) {
    const auto item = decodeJSON<Ref<Fickle>>("{}");
    // Decoding looks once and keeps the error, so a project opens even without its entry;
    // resolveModel passes the same error on.
    EXPECT_EQ(item->looks, 1);
    ASSERT_TRUE(item->loadError);
    EXPECT_EQ(item->loadError->localizedDescription(), u"gone");
    EXPECT_THROW(item->resolveModel(), Error);
    item->isThere = true;
    item->resolveModel();
    // A lookup that succeeds has to clear the old error.
    EXPECT_FALSE(item->loadError);
}

TEST(Items, ofNoKindHaveOnlyTheirFolder) {
    const auto item = decodeJSON<Ref<ItemIdentifiable>>(R"({"projectURL":"file:///a/"})");
    EXPECT_EQ(item->projectURL, QUrl(u"file:///a/"_s));
    EXPECT_EQ(item->itemModel()->id, u"empty");
    EXPECT_EQ(encodeJSON(make<ItemIdentifiable>()), "{}");
    EXPECT_THROW(decodeJSON<Ref<ItemIdentifiable>>(R"({"projectURL":3})"), DecodingError);
}
