/*
 * Checks how a Backdrop is saved by the names of its pack and picture, and which image it shows
 * for its picture, gradient and tint. The catalogue is emptied halfway through one test to see
 * that a saved backdrop keeps its names when the picture can no longer be found.
 */
#include "Vantile/items/Backdrop.h"

#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "animated-image/ZqImage.h"
#include "platform/foundation/Coder.h"
#include "platform/graphics/CGImage.h"
#include "tests/items/TestCatalogue.h"
#include "tests/support/KeptPictures.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

class Backdrops : public testing::Test {
protected:
    // Has to stand before the picture below, since members are initialised in order and the lookup
    // needs the catalogue to be filled.
    TestCatalogue catalogue;
    const Ref<BackgroundModel> lined = as<BackgroundModel>(ItemsManager::shared()->item(u"papers"_s, u"lined.png"_s));
};

TEST_F(Backdrops, outliveTheirCatalogue) {
    const auto backdrop = make<Backdrop>(lined);
    const QByteArray text = encodeJSON(backdrop);
    EXPECT_EQ(text, R"({"packID":"papers","backgroundID":"lined.png","gradient":null,"tintColor":null})");
    EXPECT_EQ(decodeJSON<Ref<Backdrop>>(text)->background.get(), lined);

    catalogue.clear();
    // The names survive although the picture is gone, and every copy writes them again, so saving
    // a page does not lose which backdrop it had.
    const auto orphan = decodeJSON<Ref<Backdrop>>(text);
    EXPECT_TRUE(orphan->loadError);
    EXPECT_FALSE(orphan->tintedImage());
    EXPECT_FALSE(orphan->thumbnailImage());
    for (const auto& each : {backdrop, orphan, orphan->copy(), as<Backdrop>(orphan->snapshot())})
        EXPECT_EQ(encodeJSON(each), text);

    // This works with the catalogue empty and without a pack. A null gradient is accepted, but a
    // missing one is an error.
    const auto alone = decodeJSON<Ref<Backdrop>>(R"({"backgroundID":"color","gradient":null,"tintColor":null})");
    EXPECT_EQ(alone->itemModel()->id, u"color");
    EXPECT_THROW(decodeJSON<Ref<Backdrop>>(R"({"backgroundID":"color","tintColor":null})"), DecodingError);
}

TEST_F(Backdrops, showTheirGradientInPlaceOfThePicture) {
    const auto size = [](const Ref<UIImage>& image) { return image->size(); };
    const auto backdrop = make<Backdrop>(lined);
    EXPECT_EQ(size(backdrop->tintedImage()), (CGSize{90, 160}));
    EXPECT_EQ(size(backdrop->thumbnailImage()), (CGSize{45, 80}));

    backdrop->gradient = Gradient(GradientType::nightFade, {});
    const auto whole = backdrop->tintedImage();
    EXPECT_EQ(size(whole), (CGSize{1080, 1920}));
    keep("backdrop-gradient", whole->cgImage()->pixels());
    // A fifth of the gradient's size, while the picture above was only halved.
    EXPECT_EQ(size(backdrop->thumbnailImage()), (CGSize{216, 384}));

    Gradient blue(UIColor(0, 0, 1));
    // With normal blending an opaque blue covers everything below, so the pixel must be pure blue
    // whether a picture or a gradient lies under it.
    blue.blendMode = CGBlendMode::normal;
    const auto corner = [](const Ref<UIImage>& image) { return image->cgImage()->pixels().pixelColor(5, 5); };
    backdrop->tintColor = blue;
    EXPECT_EQ(corner(backdrop->tintedImage()), QColor(Qt::blue));
    EXPECT_EQ(corner(backdrop->thumbnailImage()), QColor(Qt::blue));
    // With false the result is the untinted gradient, although the backdrop still has its blue
    // tint.
    EXPECT_EQ(corner(backdrop->tintedImage(blue, false)), corner(whole));
}
