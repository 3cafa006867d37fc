/*
 * Checks how a sticker is stored, found again in the catalogue, compared and drawn. A sticker made
 * from a model is written as ids; decoding looks these up through the shared ItemsManager, and a
 * failed search leaves a loadError on the sticker instead of stopping the reading. The tests
 * therefore empty or refill the catalogue between writing and reading, and that order matters.
 * Stickers with a picture of their own keep it as a file in the project folder that the fixture
 * makes. The last test draws several kinds of sticker in each form and hands the pictures to
 * sheet.
 */
#include "Vantile/items/Sticker.h"

#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "animated-image/ZqImage.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "tests/items/TestCatalogue.h"
#include "tests/support/Sheet.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

Ref<UIImage> image(const QImage& picture) {
    return make<UIImage>(make<CGImage>(picture));
}

QImage pixels(const Ref<UIImage>& image) {
    // A missing image gives an empty picture of width 0, so the sheet can measure a result before
    // it checks that there is one.
    return image ? image->cgImage()->pixels() : QImage();
}

// Looks in the shared manager, so it must be called while the catalogue is still filled.
Ref<StickerModel> modelOf(const QString& name) {
    return as<StickerModel>(ItemsManager::shared()->item(u"hearts"_s, name));
}

// Stands for a kind without a pack.
Ref<StickerModel> bare(const char* id) {
    return make<StickerModel>(QString::fromLatin1(id), QString::fromLatin1(id));
}

} // namespace

// GoogleTest makes a new fixture for every test. The members are built in the order they stand,
// the catalogue before the project folder.
class Stickers : public testing::Test {
protected:
    TestCatalogue catalogue;
    const QUrl project = [] {
        const QUrl folder = appendingPathComponent(FileManager::documentDirectory(), u"project"_s);
        FileManager::createDirectory(folder);
        return folder;
    }();

    // The file is written before the sticker that names it is made. Its name comes from the kind
    // alone, so a second call with the same kind in one test writes to the same file.
    Ref<Sticker> withPicture(const char* kind, const QImage& picture) {
        const QString name = QString::fromLatin1(kind) + u".png"_s;
        FileManager::write(pngData(image(picture)), appendingPathComponent(project, name));
        return make<Sticker>(bare(kind), name, std::nullopt, 1000, 1, project);
    }
};

TEST_F(Stickers, areStoredWithTheIdsOfTheirPack) {
    const auto sticker = make<Sticker>(modelOf(u"heart.png"_s));
    const QByteArray text = encodeJSON(sticker);
    // The whole text is compared, so the order of the keys and the nulls for empty values are part
    // of the format.
    EXPECT_EQ(text, R"({"packID":"hearts","stickerID":"heart.png","assetID":null,"symbolID":null,"imageName":null,)"
                    R"("serializedImageData":null,"tintColor":null,"repeatCount":1000,"animationSpeed":1,)"
                    R"("contentMode":4,"transformation":null,"cropInfo":null})");
    const auto read = decodeJSON<Ref<Sticker>>(text);
    EXPECT_EQ(read->sticker.get(), sticker->sticker.get());
    // The pack appears the way Swift prints an optional: Optional("hearts") when there is one, nil
    // when there is none.
    EXPECT_EQ(read->identifier(), u"Optional(\"hearts\"):heart.png");
    EXPECT_FALSE(read->loadError);

    // Renaming a key to x makes it missing. imageName and tintColor must be present even though
    // they hold null here.
    for (const char* key : {"packID", "stickerID", "imageName", "tintColor", "repeatCount", "animationSpeed"})
        EXPECT_THROW(decodeJSON<Ref<Sticker>>(QByteArray(text).replace(key, "x")), DecodingError) << key;
    // A stored sticker may have no pack at all; its own id is then enough to read it.
    const auto old =
        decodeJSON<Ref<Sticker>>(QByteArray(text).replace("\"hearts\"", "null").replace("heart.png", "photoSticker)"));
    EXPECT_EQ(old->stickerID, u"photoSticker");
    EXPECT_EQ(old->identifier(), u"nil:photoSticker");
}

TEST_F(Stickers, outliveTheirCatalogue) {
    const auto sticker = make<Sticker>(modelOf(u"heart.png"_s), std::nullopt, Gradient(UIColor(0, 0, 1)));
    const QByteArray text = encodeJSON(sticker);
    catalogue.clear();
    // The model does not keep its pack alive, yet the pack's id must still be written once the
    // pack is gone.
    EXPECT_TRUE(sticker->sticker->pack.isGone());
    EXPECT_EQ(encodeJSON(sticker), text) << "the pack is gone";

    // Decoding does not throw when the pack is missing. The sticker has no model and no image, and
    // its aspect ratio falls back to 1.
    const auto orphan = decodeJSON<Ref<Sticker>>(text);
    EXPECT_TRUE(orphan->loadError);
    EXPECT_FALSE(orphan->itemModel());
    EXPECT_FALSE(orphan->tintedImage());
    EXPECT_EQ(orphan->aspectRatio(), 1);
    // Copies and snapshots of a sticker without a model keep its ids and its error, so storing
    // them again loses nothing. They even equal the sticker that still has its model.
    for (const auto& each : {orphan, orphan->copy(), as<Sticker>(orphan->snapshot())}) {
        EXPECT_EQ(encodeJSON(each), text);
        EXPECT_TRUE(each->loadError);
        EXPECT_TRUE(*each == *sticker);
    }
    EXPECT_THROW(orphan->resolveModel(), ItemManagerError);
}

TEST_F(Stickers, areFoundWhenTheCatalogueIsThereAgain) {
    const QByteArray text = encodeJSON(make<Sticker>(modelOf(u"heart.png"_s)));
    // The map is taken before the catalogue is cleared, so that it can be put back afterwards.
    const auto items = ItemsManager::shared()->items.get()->itemsMap;
    catalogue.clear();
    const auto sticker = decodeJSON<Ref<Sticker>>(text);
    ItemsManager::shared()->items.get()->itemsMap = items;
    // The search is not repeated by itself: resolveModel has to be called once the items are back,
    // and it then removes the earlier error.
    sticker->resolveModel();
    EXPECT_FALSE(sticker->loadError);
    EXPECT_TRUE(sticker->tintedImage());
}

TEST_F(Stickers, withAHostileIdHaveNoModel) {
    const QByteArray text = encodeJSON(make<Sticker>(bare("photoSticker"))).replace("photoSticker", "../../x");
    const auto sticker = decodeJSON<Ref<Sticker>>(text);
    // An id made of path steps finds no model, but is written back just as it was read.
    EXPECT_FALSE(sticker->sticker.get());
    EXPECT_EQ(encodeJSON(sticker), text);
}

TEST_F(Stickers, bringTheirPictureIntoTheProject) {
    const auto sticker = make<Sticker>(bare("photoSticker"));
    EXPECT_EQ(sticker->aspectRatio(), 1);
    const QByteArray bytes = pngData(image(heart(Qt::green)));
    const auto inlined = make<Sticker>(bare("photoSticker"));
    inlined->serializedImageData = bytes;
    // The ratio comes from the inlined bytes, as there is no file yet. Without any picture, as
    // above, it is 1.
    EXPECT_EQ(inlined->aspectRatio(), 1.2);

    inlined->storeInlineImage();
    // Without a project URL the bytes must stay where they are, since they are the only copy of
    // the picture.
    EXPECT_EQ(inlined->serializedImageData, bytes) << "there is no place for it yet";
    inlined->projectURL = project;
    inlined->imageName = u"own.webp"_s;
    inlined->storeInlineImage();
    // Once the file is written the inlined bytes are dropped. The file gets exactly those bytes
    // under the name already set, although they are PNG data and the name ends in webp.
    EXPECT_FALSE(inlined->serializedImageData);
    EXPECT_EQ(FileManager::read(*inlined->imageURL()), bytes);
    EXPECT_EQ(inlined->fileNames(), std::vector<QString>{"own.webp"});
    // The thumbnail keeps the ratio of 1.2: 230 / 1.2 is 191.7, rounded to 192.
    EXPECT_EQ(inlined->thumbnailImage()->size(), (CGSize{230, 192}));
}

TEST_F(Stickers, keepTheirPictureWhenTheNewOneCannotBeWritten) {
    const auto sticker = withPicture("photoSticker", heart(Qt::red));
    sticker->setEditedImage(image(heart(Qt::blue, 50, 50)));
    // An edited picture goes into a file with a new name, and the ratio follows its 50 by 50
    // pixels.
    EXPECT_TRUE(sticker->imageName->endsWith(u".heic"));
    EXPECT_EQ(sticker->aspectRatio(), 1);
    const QString name = *sticker->imageName.get();

    // The project URL now points at a picture file, and nothing can be written beneath a file. The
    // next call after that fails for another reason: its source does not exist. Both must leave
    // the name and the ratio of 1 alone, where the green heart would have given 1.2.
    sticker->projectURL = appendingPathComponent(project, u"photoSticker.png"_s);
    sticker->setEditedImage(image(heart(Qt::green)));
    sticker->replaceImage(appendingPathComponent(project, u"missing.png"_s), 1, false);
    EXPECT_EQ(*sticker->imageName.get(), name);
    EXPECT_EQ(sticker->aspectRatio(), 1);
}

TEST_F(Stickers, areEqualWhenTheyShowTheSame) {
    const auto heartSticker = make<Sticker>(modelOf(u"heart.png"_s));
    const auto tinted = make<Sticker>(modelOf(u"heart.png"_s), std::nullopt, Gradient(UIColor(1, 0, 0)));
    const auto photo = make<Sticker>(bare("photoSticker"), u"a"_s);
    const auto star = make<Sticker>(bare("symbolSticker")), bold = make<Sticker>(bare("symbolSticker"));
    star->symbolID = SymbolStickerID{u"star"_s, UIImageSymbolWeight::regular};
    bold->symbolID = SymbolStickerID{u"star"_s, UIImageSymbolWeight::bold};
    // The tint does not count for equality, but the model does. For photos the image name decides,
    // and for symbols the weight counts as well as the name.
    EXPECT_TRUE(*heartSticker == *tinted);
    EXPECT_FALSE(*heartSticker == *make<Sticker>(modelOf(u"beat.webp"_s)));
    EXPECT_TRUE(*photo == *photo->copy());
    EXPECT_FALSE(*photo == *make<Sticker>(bare("photoSticker")));
    EXPECT_FALSE(*star == *bold);
    EXPECT_FALSE(*star == *star->copy()) << "a copy is but a picture";
    // A snapshot keeps the symbol and so stays equal, unlike a copy.
    EXPECT_TRUE(*star == *as<Sticker>(star->snapshot()));
    EXPECT_FALSE(*star == *photo);
}

TEST_F(Stickers, sayWhetherTheyAreTintedAndCropped) {
    const auto sticker = make<Sticker>(modelOf(u"heart.png"_s), std::nullopt, Gradient(UIColor(1, 0, 0)));
    EXPECT_FALSE(sticker->tintIsEnabled) << "nobody chose the colour";
    // A colour given to the constructor does not switch the tint on, but one that is read from
    // storage or assigned later does.
    EXPECT_TRUE(decodeJSON<Ref<Sticker>>(encodeJSON(sticker))->tintIsEnabled);
    sticker->tintColor = Gradient(UIColor(0, 1, 0));
    EXPECT_TRUE(sticker->tintIsEnabled);
    // The copy keeps the tint switched off even though it was on, while the snapshot takes the
    // state over.
    EXPECT_FALSE(sticker->copy()->tintIsEnabled);
    EXPECT_TRUE(sticker->snapshot()->tintIsEnabled);
    sticker->cropInfo = CropInfo();
    EXPECT_TRUE(sticker->cropIsEnabled);
    EXPECT_TRUE(decodeJSON<Ref<Sticker>>(encodeJSON(sticker))->cropIsEnabled);
    sticker->cropInfo = std::nullopt;
    EXPECT_FALSE(sticker->cropIsEnabled);
}

// Each kind as it is, tinted, with a gradient, inverted, cropped, and its thumbnail.
TEST_F(Stickers, sheet) {
    const auto symbol = UIImage::system(u"star.fill"_s, {.pointSize = 90});
    struct Kind {
        const char* name;
        Ref<Sticker> sticker;
    };
    const Kind kinds[]{
        {"pack", make<Sticker>(modelOf(u"heart.png"_s))},
        {"moving", make<Sticker>(modelOf(u"beat.webp"_s))},
        {"symbol", withPicture("symbolSticker", symbol->cgImage(symbol->size(), 1)->pixels())},
        {"photo", withPicture("photoSticker", heart(QColor(240, 200, 120), 160, 90))},
    };
    std::vector<Named> pictures;
    for (const auto& [name, sticker] : kinds) {
        // ASSERT_TRUE needs a function that returns nothing, and on failure it leaves only this
        // lambda, not the test.
        const auto add = [&](const char* what, const Ref<UIImage>& image) {
            ASSERT_TRUE(image) << name << what;
            pictures.push_back({u"%1, %2"_s.arg(QLatin1String(name), QLatin1String(what)), pixels(image)});
        };
        const QImage plain = pixels(sticker->tintedImage());
        // Measured on the plain picture and used on the tinted one, so tinting must not change the
        // size.
        const QPoint middle(plain.width() / 2, plain.height() / 2);
        add("plain", sticker->tintedImage());
        Gradient blue(UIColor(0, 0.3, 1));
        // With the normal blend mode the tint covers the picture's own colours, so the middle can
        // be checked exactly: 0.3 * 255 is 76.5, rounded to 77. The corner must stay clear, as the
        // tint falls on the shape alone.
        blue.blendMode = CGBlendMode::normal;
        sticker->tintColor = blue;
        add("blue", sticker->tintedImage());
        EXPECT_EQ(pictures.back().picture.pixelColor(middle), QColor(0, 77, 255)) << name;
        EXPECT_EQ(pictures.back().picture.pixelColor(0, 0).alpha(), 0) << name;
        Gradient warm(GradientType::warmFlame, {});
        warm.blendMode = CGBlendMode::normal;
        add("warm", sticker->tintedImage(warm));
        add("inverted", sticker->invertedImage());
        // Inverting swaps shape and surroundings, so the middle is now clear and the corner solid.
        // The middle is taken from this picture's own size.
        EXPECT_EQ(pictures.back().picture.pixelColor(pictures.back().picture.rect().center()).alpha(), 0) << name;
        EXPECT_EQ(pictures.back().picture.pixelColor(0, 0).alpha(), 255) << name;
        const CGSize size = sticker->tintedImage()->size();
        // The view is as large as the picture, so the crop is measured in the picture's own units:
        // a width of 160 becomes 80.
        sticker->cropInfo = CropInfo{.cropSize = {size.width / 2, size.height}, .imageViewSize = size};
        add("cropped", sticker->editedImage());
        EXPECT_EQ(pictures.back().picture.width(), std::round(size.width / 2)) << name;
        add("thumbnail", sticker->thumbnailImage());
        // With false as second argument the full size comes back, although the crop is still set.
        EXPECT_EQ(sticker->tintedImage({}, false)->size(), size);
    }
    // Each kind adds six pictures in the same order, 24 in all, and the 6 has to agree with the
    // number of add calls.
    sheet("stickers", 6, pictures);
}
