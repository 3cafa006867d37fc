// The catalogue's description and the lists that are made from it.

#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/ItemsProto.h"
#include "Vantile/catalogue/model/ItemsTags.h"
#include "Vantile/catalogue/model/PackModel.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "animated-image/ZqImage.h"
#include "gradients/Gradient.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Locale.h"
#include "platform/graphics/UIFont.h"
#include "tests/catalogue/Catalogue.h"

using namespace Qt::StringLiterals;

using Ids = std::vector<QString>;

// Checks the way from a line of the description to a usable item: an entry gives an id and a
// version, the ids give lists of items, and tags, names and language decide what is found and
// shown. The tests of the lists put their files in place first and make the ItemsManager
// afterwards, since it turns them into lists. The fixture for versions then hands those lists a
// second description and looks at what stays. Tests of a single model decode or build it directly,
// without a manager.
TEST(ItemProto, ReadsIdAndVersion) {
    struct Case {
        QString entry;
        QString id;
        qint64 version;
    };
    // Empty parts between the bars are passed over, so "a||7" still gives 7, and only the first
    // version counts, so "a|7|9" gives 7 as well. A missing or unreadable version becomes 1.
    for (const auto& [entry, id, version] : {Case{u"a|7"_s, u"a"_s, 7},
                                             {u"a"_s, u"a"_s, 1},
                                             {u"a|new"_s, u"a"_s, 1},
                                             {u"a||7"_s, u"a"_s, 7},
                                             {u"a|7|9"_s, u"a"_s, 7}}) {
        const auto proto = ItemProto::fromEntry(entry, ItemType::text);
        ASSERT_TRUE(proto) << entry.toStdString();
        EXPECT_EQ(proto->id, id);
        EXPECT_EQ(proto->version, version) << entry.toStdString();
    }
    // An entry without an id gives nothing, and neither does an id that leads upwards as a path.
    // Ids become parts of file paths, as in neon/A.webp.
    for (const QString& entry : {u""_s, u"|"_s, u"../a"_s, u"..|3"_s})
        EXPECT_FALSE(ItemProto::fromEntry(entry, ItemType::text)) << entry.toStdString();
}

// What everybody gets with the program.
TEST(ShippedCatalogue, IsWholeAndUsable) {
    // Declared before the manager, so it is destroyed after it.
    const TemporaryHome home;
    const auto manager = make<ItemsManager>();
    const auto& items = manager->items.get();
    EXPECT_TRUE(items->absentItems.empty());
    EXPECT_GE(items->textFonts.size(), 30U);
    // The size check below takes the first font, so an empty list has to end the test here. 7600
    // pixels make 38 rows.
    ASSERT_FALSE(items->staticFonts.empty());
    // Ten letters a row, 200 pixels each.
    EXPECT_EQ(UIImage::fromFile(items->staticFonts[0]->lettersImageURL()->toLocalFile())->size(), CGSize(2000, 7600));
    EXPECT_EQ(items->itemsMap.size(), manager->itemsProto->itemsMap.size());
    for (const auto& [id, item] : items->itemsMap) {
        EXPECT_TRUE(item->isDownloaded) << id.toStdString();
        EXPECT_EQ(item->proto->status, ResourceDirectoryStatus::builtIn) << id.toStdString();
        if (item->itemType() != ItemType::text) EXPECT_TRUE(item->previewImage()) << id.toStdString();
        // For an item that is no pack the cast gives null, and the loop runs over an empty vector.
        const auto pack = as<PackModel>(item);
        for (const auto& member : pack ? pack->members() : std::vector<Ref<ItemModel>>())
            EXPECT_TRUE(member->image(std::nullopt)) << member->itemKey().toStdString();
    }
    int withRussianLetters = 0;
    for (const auto& font : items->textFonts) {
        ASSERT_TRUE(font->fontName) << font->id.toStdString();
        const auto face = UIFont::named(*font->fontName, 20);
        ASSERT_TRUE(face) << font->id.toStdString();
        EXPECT_TRUE(face->hasGlyphs(u"Qq"_s)) << font->id.toStdString();
        // Adds 1 for a font that has both letters and 0 otherwise. Latin letters are demanded of
        // every font, Russian ones only of 30.
        withRussianLetters += face->hasGlyphs(u"Жж"_s);
    }
    EXPECT_GE(withRussianLetters, 30);
    // Other parts of the program ask for these by name.
    for (const QString& id : {u"Roboto"_s, u"Inter"_s, u"Forum-Regular"_s, u"Comforter"_s, u"Bebas Neue"_s,
                              u"Yeseva one"_s, u"Autograph"_s})
        EXPECT_TRUE(as<TextFontModel>(manager->item(id))) << id.toStdString();
    // A vector of sticker packs does not convert to a vector of the base type that filter takes,
    // so the items are copied over.
    const std::vector<Ref<ItemModel>> packs(items->stickers.begin(), items->stickers.end());
    // filter is not handed a manager, so this one becomes the shared one for the search. An ASSERT
    // between here and the reset below would leave the test early and keep this manager installed
    // for the next one.
    ItemsManager::replaceShared(manager);
    for (const auto& tag : items->tags->stickerTags)
        EXPECT_FALSE(ItemModel::filter(packs, tag->en, true).empty()) << tag->id->toStdString();
    ItemsManager::replaceShared(nullptr);
}

// The catalogue names sun in version 3, and update() brings the second description. The catalogue
// is the first member, so it is made before the items and destroyed after them.
class Versions : public testing::Test {
protected:
    // The lists know version 3; then a description with another version comes.
    void update(qint64 version, bool keepExisting) {
        catalogue.addStickerPack(u"sun"_s);
        // The manager is only a temporary here; the Ref keeps the lists alive without it.
        items = make<ItemsManager>()->items.get();
        former = items->stickers.at(0);
        // It is no longer shipped, so the newer one has to come from the server.
        items->update(*decodePropertyList<Ref<ItemsProto>>(
                          description({{u"stickerNames"_s, {u"sun|"_s + QString::number(version)}}})),
                      keepExisting, nullptr);
    }

    const Catalogue catalogue{{{u"stickerNames"_s, {u"sun|3"_s}}}};
    Ref<Items> items;
    Ref<StickerPackModel> former;
};

TEST_F(Versions, TheSameKeepsTheObject) {
    update(3, false);
    EXPECT_EQ(items->stickers, std::vector{former});
    EXPECT_TRUE(items->absentItems.empty());
}

// sun|2 meets the known version 3, and the higher one stays.
TEST_F(Versions, AnOlderOneIsNoNews) {
    update(2, false);
    ASSERT_EQ(items->stickers.size(), 1U);
    EXPECT_EQ(items->stickers[0]->proto->version, 3);
}

// With keepExisting the list still holds the former pack, and version 4 is only noted in
// absentItems.
TEST_F(Versions, AtTheStartTheOldOneStaysUntilTheNewerIsHere) {
    update(4, true);
    EXPECT_EQ(items->stickers, std::vector{former});
    ASSERT_EQ(items->absentItems.size(), 1U);
    EXPECT_EQ(items->absentItems[0].type, u"stickers"_s);
}

TEST_F(Versions, AfterADownloadTheNewerOneTakesItsPlaceOnceItIsDescribed) {
    update(4, false);
    ASSERT_EQ(items->stickers.size(), 1U);
    EXPECT_EQ(items->stickers[0]->proto->version, 3);
    EXPECT_EQ(items->itemsMap.at(u"sun"_s), items->stickers[0]);
    ASSERT_EQ(items->absentItems.size(), 1U);

    // The absent item's proto tells where its description belongs. Only that file is written; the
    // new.png it names is not, and still version 4 is taken and nothing counts as absent.
    const QUrl place = items->absentItems[0].item->proto->plistURL();
    FileManager::createDirectory(place.adjusted(QUrl::RemoveFilename));
    FileManager::write(stickerPack(u"sun"_s, {u"new.png"_s}), place);
    items->update(*decodePropertyList<Ref<ItemsProto>>(description({{u"stickerNames"_s, {u"sun|4"_s}}})), false,
                  nullptr);
    ASSERT_EQ(items->stickers.size(), 1U);
    EXPECT_EQ(items->stickers[0]->proto->version, 4);
    EXPECT_TRUE(items->absentItems.empty());

    // One after that, and the server has nothing to say about it.
    items->update(*decodePropertyList<Ref<ItemsProto>>(description({{u"stickerNames"_s, {u"sun|5"_s}}})), false,
                  nullptr);
    ASSERT_EQ(items->stickers.size(), 1U);
    // Not the 4 that was in use until now: with no description for version 5, the list goes back
    // to the 3 that the catalogue itself names.
    EXPECT_EQ(items->stickers[0]->proto->version, 3);
}

// sun and moon are whole. Of the others, ../up has an id that leads upwards, thief names a sticker
// outside its folder, other holds the description of sun, and rus is for Russian only.
TEST(Items, ListsAreShownInTheirOrderAndOneBadItemCostsNoOther) {
    const Catalogue catalogue(
        {{u"stickerNames"_s, {u"sun"_s, u"thief"_s, u"../up"_s, u"moon"_s, u"other"_s, u"rus"_s}}});
    catalogue.addStickerPack(u"sun"_s);
    catalogue.addStickerPack(u"moon"_s);
    catalogue.addStickerPack(u"thief"_s);
    // Has to follow addStickerPack, so that this description is the one left on disk.
    catalogue.write(u"thief.plist"_s, stickerPack(u"thief"_s, {u"../../../settings"_s}));
    catalogue.addStickerPack(u"other"_s);
    catalogue.write(u"other.plist"_s, stickerPack(u"sun"_s, {u"a.png"_s}));
    catalogue.addStickerPack(u"rus"_s);
    catalogue.write(u"rus.plist"_s, stickerPack(u"rus"_s, {}).replace("<dict>", "<dict><key>onlyRussian</key><true/>"));
    for (const bool isRussian : {false, true}) {
        // Set before the manager is made, because the language already decides which packs get on
        // the list.
        const LocaleOverride person(isRussian ? u"ru_RU"_s : u"en_US"_s);
        const auto items = make<ItemsManager>()->items.get();
        EXPECT_EQ(idsOf(items->stickers),
                  isRussian ? (Ids{u"sun"_s, u"moon"_s, u"rus"_s}) : (Ids{u"sun"_s, u"moon"_s}));
        // Two in both languages, though rus is listed in only one of them: a pack hidden for its
        // language is not counted as absent.
        EXPECT_EQ(items->absentItems.size(), 2U);
        EXPECT_EQ(items->stickers[0]->stickers[0]->stickerId, u"sun.png"_s);
        EXPECT_EQ(items->stickers[0]->localizedName(), isRussian ? u"Солнце sun"_s : u"Sun sun"_s);
    }
}

// Both names stand in the catalogue and both folders lie in the documents. sun holds its own
// sun.plist and is taken away; projects holds something else and stays, so a matching name alone
// is not enough.
TEST(Items, AnOlderHomeHandsItsItemsOver) {
    const Catalogue catalogue({{u"stickerNames"_s, {u"sun"_s, u"projects"_s}}});
    const QUrl documents = FileManager::documentDirectory();
    for (const char* file : {"sun/sun.plist", "projects/mine/project.plist"}) {
        const QUrl url = appendingPathComponent(documents, QLatin1String(file));
        FileManager::createDirectory(url.adjusted(QUrl::RemoveFilename));
        FileManager::write("<plist/>", url);
    }
    // Made only for what its construction does to the folders.
    make<ItemsManager>();
    EXPECT_FALSE(FileManager::fileExists(appendingPathComponent(documents, u"sun"_s)));
    EXPECT_TRUE(FileManager::fileExists(appendingPathComponent(documents, u"projects/mine/project.plist"_s)));
}

TEST(ItemsTags, WordsAndFilters) {
    const auto tags = decodePropertyList<Ref<ItemsTags>>(QByteArrayLiteral(R"(<plist><dict>
        <key>tagsLocalization</key><dict>
          <key>w01</key><dict><key>ru</key><string>Зима</string><key>en</key><string>Winter</string></dict>
          <key>w02</key><dict><key>en</key><string>Snow</string></dict></dict>
        <key>stickerNames</key><dict>
          <key>ice</key><dict><key>base</key><array><string>w01</string><string>Cold</string></array></dict>
          <key>odd</key><dict><key>base</key><string>w01</string><key>en</key><array><string>W02</string></array></dict></dict>
        <key>textFontNames</key><dict><key>broken</key><string>no tags</string></dict>
        <key>stickerTags</key><array><string>w02</string><string>w99</string><string>w01</string></array>
        </dict></plist>)"));
    // broken has a string where a dictionary belongs. That costs the whole of textFontNames, while
    // the other keys still decode.
    EXPECT_FALSE(tags->textFontNames);
    // w01 is a known id and gives its words in both languages; Cold is no id and stays a word
    // itself. All are kept in small letters.
    EXPECT_EQ(tags->allItems.at(u"ice"_s)->allTags, (std::set{u"зима"_s, u"winter"_s, u"cold"_s}));
    // base is a string and not an array here, so it adds nothing. W02 is not turned into Snow but
    // kept as a plain word.
    EXPECT_EQ(tags->allItems.at(u"odd"_s)->allTags, (std::set{u"w02"_s}));
    // w99 has no words and drops out; the other two keep their order.
    ASSERT_EQ(tags->stickerTags.size(), 2U);
    EXPECT_EQ(tags->stickerTags[0]->id, u"w02"_s);
    EXPECT_EQ(tags->stickerTags[1]->ru, u"Зима"_s);

    const auto& ice = tags->allItems.at(u"ice"_s);
    EXPECT_TRUE(ice->matches(u"ЗИМА"_s, true));
    EXPECT_TRUE(ice->matches(u"Win"_s, false));
    // An exact search wants the whole tag, and Win is only a part of winter.
    EXPECT_FALSE(ice->matches(u"Win"_s, true));
    EXPECT_THROW(decodePropertyList<Ref<ItemsTags>>("<plist><array/></plist>"), DecodingError);
}

TEST(ItemModel, IsFoundByNameTagAndKind) {
    const Catalogue catalogue({{u"stickerNames"_s, {u"sun"_s, u"moon"_s}}});
    catalogue.addStickerPack(u"sun"_s);
    catalogue.addStickerPack(u"moon"_s);
    // Written before shared() is called below, so that the manager can find Night for moon.
    catalogue.write(u"allItemTags.plist"_s, R"(<plist><dict><key>stickerNames</key><dict><key>moon</key><dict>
        <key>en</key><array><string>Night</string></array></dict></dict></dict></plist>)");
    const auto& packs = ItemsManager::shared()->items->stickers;
    const std::vector<Ref<ItemModel>> all(packs.begin(), packs.end());
    const auto found = [&](const QString& text, bool exact) { return idsOf(ItemModel::filter(all, text, exact)); };
    EXPECT_EQ(found({}, true).size(), 2U);
    EXPECT_EQ(found(u"NIG"_s, false), Ids{u"moon"_s});
    EXPECT_EQ(found(u"nig"_s, true), Ids{});
    // The pack's English name is "Sun sun", so even an exact search ignores capitals.
    EXPECT_EQ(found(u"Sun Sun"_s, true), Ids{u"sun"_s});
    // Neither a name nor a tag here, but the kind of both packs, whose stickers do not move.
    EXPECT_EQ(found(u"static"_s, true).size(), 2U);
}

TEST(ItemModel, TheTintOfThePersonOutlivesThatOfTheCatalogue) {
    const TemporaryHome home;
    // Every call decodes a new pack, so a tint saved on one reaches the next only through what is
    // stored outside the object.
    const auto read = [](const char* tint) {
        return decodePropertyList<Ref<StickerPackModel>>(
            stickerPack(u"sun"_s, {})
                .replace("<dict>", QByteArray("<dict><key>tintColor</key><string>") + tint + "</string>"));
    };
    // Too few digits, a word, and a digit that is not hexadecimal: the tint is left out, but the
    // pack still decodes.
    for (const char* none : {"#fff", "red", "#12345G"})
        EXPECT_FALSE(read(none)->tintColor()) << none;
    // The last two of the eight digits are the alpha: hexadecimal 80 is 128, and 128 / 255 is
    // about 0.502.
    EXPECT_NEAR(read("#FF000080")->tintColor()->color.alpha(), 128 / 255.0, 1e-6);
    read("#FF000080")->saveTintColor(Gradient(UIColor::white()));
    EXPECT_EQ(read("#FF000080")->tintColor(), Gradient(UIColor::white()));
    // Saving no tint removes the entry from the defaults.
    read("#FF000080")->saveTintColor(std::nullopt);
    EXPECT_EQ(UserDefaults::standard().object(u"sun_tintColor"_s), Value());
}

TEST(AnimatedImageFontModel, EachLetterHasAFile) {
    const TemporaryHome home;
    const auto font = make<AnimatedImageFontModel>(u"neon"_s);
    // Seven characters but six files, as the blank has none. Small letters get _low, which keeps
    // them apart from capitals even where file names ignore case. The slash cannot stand in a file
    // name and is spelt out.
    font->letters = u"Ab cйЁ/"_s;
    font->useLetterBack = true;
    // Without a proto the list is empty; once it is set, the paths begin with its id.
    EXPECT_TRUE(font->fullFileList().empty());
    font->proto = ItemProto::fromEntry(u"neon"_s, ItemType::animatedImage);
    std::vector<QString> paths;
    for (const ItemFile& file : font->fullFileList())
        paths.push_back(file.remotePath);
    EXPECT_EQ(paths, (Ids{u"neon/A.webp"_s, u"neon/b_low.webp"_s, u"neon/c_low.webp"_s, u"neon/ee_low.webp"_s,
                          u"neon/eo.webp"_s, u"neon/forwardslash.webp"_s}));
}

TEST(FontModel, DescriptionsComeBackAsTheyWereWritten) {
    const TemporaryHome home;
    const auto font = make<TextFontModel>(u"abc"_s);
    font->fontFileName = u"abc.ttf"_s;
    font->isCustom = true;
    const auto text = encodePropertyList(font);
    const auto again = decodePropertyList<Ref<TextFontModel>>(text);
    EXPECT_EQ(again->fontFileName, font->fontFileName);
    // This value and the next two were never set and come back as defaults.
    EXPECT_EQ(again->letterBackColor, std::nullopt);
    EXPECT_FALSE(again->blendmodeAvailable);
    EXPECT_EQ(again->lineHeightMultiple, 1);
    // These have to be there and in order.
    for (const char* key : {"lineSpacing", "fontFileName", "nameEn", "id"}) {
        // replace changes the array in place, so each key gets a fresh copy of the text. Once
        // renamed, the key is missing.
        EXPECT_THROW(decodePropertyList<Ref<TextFontModel>>(QByteArray(text).replace(key, "other")), DecodingError)
            << key;
    }
    // A font file name that leads upwards makes the whole decoding fail.
    EXPECT_THROW(decodePropertyList<Ref<TextFontModel>>(QByteArray(text).replace("abc.ttf", "../a.ttf")),
                 DecodingError);
}
