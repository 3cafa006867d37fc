/*
 * Checks that a snapshot of an item holds the whole state of its source and that neither follows
 * the other afterwards. Each kind of item gets telling values in the test and goes to
 * expectALifeOfItsOwn, which sets the shared properties, takes two snapshots, then resets one
 * snapshot and the source in turn and compares their states as text. The catalogue has to be set
 * up before the items, since their models are looked up in the shared ItemsManager.
 */
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/CollageInfo.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/Sticker.h"
#include "platform/foundation/Coder.h"
#include "tests/items/TestCatalogue.h"
#include "tests/support/WholeCopy.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

const Gradient blue(UIColor(0, 0, 1));

template <class Model>
Ref<Model> shipped(const QString& id, const std::optional<QString>& member = {}) {
    return as<Model>(ItemsManager::shared()->item(id, member));
}

// Reads a record into an object that is there already.
template <class Item>
struct Again {
    // Static because Coder::read makes the Again object itself, so a target cannot be handed to
    // it. It must be set before the read.
    inline static Ref<Item> item;
    void fields(Coder& c) { item->fields(c); }
};

template <class Item>
void makePlain(const Ref<Item>& item) {
    Again<Item>::item = item;
    // The values of a fresh item are read over the old ones through the item's own fields(), so
    // the object and those who listen to it stay the same.
    Coder::read<Again<Item>>(Coder::write(*make<Item>()));
    Again<Item>::item = nullptr;
}

// All that can be seen of an item from outside.
template <class Item>
std::string stateOf(const Ref<Item>& item) {
    const QByteArray folder = item->projectURL ? " in " + item->projectURL->toEncoded() : QByteArray();
    return (encodeJSON(item) + folder + (item->tintIsEnabled ? " tinted" : "") +
            (item->cropIsEnabled ? " cropped" : "") + (item->loadError ? " lost" : ""))
        .toStdString();
}

template <class Item>
void change(const Ref<Item>& item) {
    if constexpr (requires { item->tintColor; }) {
        item->tintColor = blue;
        // The flag is never set here; it has to follow from the colour.
        EXPECT_TRUE(item->tintIsEnabled);
    }
    if constexpr (std::derived_from<Item, TransformableItem>) {
        item->contentMode = UIViewContentMode::scaleAspectFill;
        item->transformation = CropTransformation();
        item->cropInfo = CropInfo();
        item->photoEditState = "{}";
        item->cutoutSource = CutoutSource{*item->pictureName(), u"photo.png"_s, u"original.png"_s};
        EXPECT_TRUE(item->cropIsEnabled);
    }
    item->projectURL = QUrl(u"file:///project/"_s);
}

// A snapshot has all that its source has; then each of the two goes on alone, and its flags follow its own values.
template <class Item>
void expectALifeOfItsOwn(const Ref<Item>& item) {
    SCOPED_TRACE(item->className().toStdString());
    change(item);
    const std::string before = stateOf(item);
    // One snapshot is reset to see that the source stays; the other is left alone until the source
    // itself has been reset.
    const auto copy = as<Item>(item->snapshot()), other = as<Item>(item->snapshot());
    expectWholeCopy(*item, *copy);
    EXPECT_EQ(stateOf(copy), before);

    int heard = 0, heardOfCopy = 0;
    const Token changes = item->objectWillChange.sink([&] { ++heard; });
    const Token changesOfCopy = copy->objectWillChange.sink([&] { ++heardOfCopy; });
    makePlain(copy);
    EXPECT_EQ(stateOf(item), before);
    // The flags must fall with the values they are derived from, even when these arrive by
    // decoding.
    EXPECT_FALSE(copy->tintIsEnabled || copy->cropIsEnabled);
    // If a snapshot took over the publisher of its source, listeners of the source would hear of
    // the copy's reset.
    EXPECT_EQ(heard, 0);
    EXPECT_GT(heardOfCopy, 0);

    makePlain(item);
    EXPECT_FALSE(item->tintIsEnabled || item->cropIsEnabled);
    EXPECT_EQ(stateOf(other), before);
}

} // namespace

TEST(Copies, haveAllThatTheirSourceHasAndALifeOfTheirOwn) {
    const TestCatalogue catalogue;

    const auto sticker = make<Sticker>(shipped<StickerModel>(u"hearts"_s, u"heart.png"_s), u"own.png"_s);
    sticker->assetID = u"asset"_s;
    sticker->symbolID = SymbolStickerID{u"star"_s};
    sticker->serializedImageData = "bytes";
    sticker->repeatCount = 3;
    sticker->animationSpeed = 2;
    expectALifeOfItsOwn(sticker);

    const auto photo = make<ImageItem>(u"photo.png"_s);
    photo->id = u"mine"_s;
    photo->assetID = u"asset"_s;
    photo->collageInfo = make<CollageInfo>();
    expectALifeOfItsOwn(photo);

    expectALifeOfItsOwn(make<Backdrop>(shipped<BackgroundModel>(u"papers"_s, u"lined.png"_s), blue));
    expectALifeOfItsOwn(make<Font>(shipped<FontModel>(u"Sans"_s), std::nullopt, NSTextAlignment::left, 7, 8));

    const auto drawing = make<Drawing>(PKDrawing({PKStroke()}));
    drawing->id = u"mine"_s;
    expectALifeOfItsOwn(drawing);
}
