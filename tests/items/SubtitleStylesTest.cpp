/*
 * Checks the shipped subtitle styles and the person's own through SubtitleStyleManager,
 * UserDefaults and the JSON coder. A change is made with one manager, then read back from a second
 * one made by store(), so that what is in memory and what was stored are both compared. Two tests
 * go past the manager to the stored bytes themselves. The shipped styles are also drawn side by
 * side on one sheet for the eye.
 */
#include "Vantile/items/Font.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/items/SubtitleStyleManager.h"
#include "platform/foundation/Coder.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/TextLayout.h"
#include "platform/graphics/UIImage.h"
#include "tests/support/Sheet.h"
#include "tests/support/TemporaryHome.h"

#include <QRegularExpression>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// The entry of UserDefaults that the manager writes. The tests read and replace its bytes
// directly, so it has to be the very key the manager uses.
const QString key = u"store_subtitleStylesKey"_s;

// A few words, one of them emphasised and one being spoken, on a picture.
QImage sample(const SubtitleStyleInfo& style) {
    // A copy, because the words are drawn into it and the named picture has to keep its pixels.
    QImage picture = UIImage::named(u"blendmodeImage"_s)->cgImage()->pixels().copy();
    NSAttributedString text;
    const auto add = [&](const char* word, const Gradient& color, const UIColor& background = UIColor::clear()) {
        TextAttributes look = style.font->textAttributes(26);
        look.foregroundColor = color.color;
        look.backgroundColor = background;
        // shadowColor is dereferenced, so it has to be set wherever the shadow is on. Its opacity
        // is a separate number and goes in as alpha.
        if (style.shadowEnabled) {
            look.shadow = NSShadow{.offset = style.shadowOffset,
                                   .blurRadius = style.shadowRadius,
                                   .color = style.shadowColor->color.withAlphaComponent(style.shadowOpacity)};
        }
        // The text attributes carry no letter case, so the text itself is changed before it is
        // appended.
        text.append(NSAttributedString(cased(QString::fromLatin1(word), style.textCase), look));
    };
    add("Evenings ", style.baseColor);
    add("shine ", style.emphasisColor);
    // Colour and background of the spoken word hang on two separate flags; with both off it looks
    // like its neighbours.
    add("over", style.highlightActiveWord ? style.activeWordColor : style.baseColor,
        style.highlightBackgroundActiveWord ? style.activeWordBackgroundColor->color : UIColor::clear());
    add(" water", style.baseColor);
    CGContext context(picture);
    TextLayout(text, {.width = 208}).draw(context, {10, 70});
    return picture;
}

class SubtitleStyles : public testing::Test {
protected:
    // As after a new start of the program.
    static Ref<SubtitleStyleManager> store() { return make<SubtitleStyleManager>(); }

    // Keeps the order of the list, so that a test also sees where a new style was put.
    static std::vector<QString> ownNames(const SubtitleStyleManager& manager) {
        std::vector<QString> names;
        for (const auto& style : manager.styles.get()) {
            if (!manager.isBuiltin(*style)) names.push_back(style->name);
        }
        return names;
    }

    // One blue stands for each gradient, so a colour that a test changes to red can't be mistaken
    // for one left alone.
    static Ref<SubtitleStyleInfo> style(const char* name) {
        const Gradient color(UIColor(0.25, 0.5, 1));
        return make<SubtitleStyleInfo>(QString::fromLatin1(name), color, color, true, color, false, color);
    }

    // Made before the test's body and destroyed after it, so the managers of the body live within
    // this home.
    const TemporaryHome home;
};

using Names = std::vector<QString>;

} // namespace

TEST_F(SubtitleStyles, theProgramShipsSomeThatDiffer) {
    // auto copies the list, as only a temporary holds the manager.
    const auto styles = store()->styles.get();
    ASSERT_GE(styles.size(), 10U);
    // Sets drop duplicates: the sizes compared at the end are equal only if no two styles share a
    // name or a font.
    std::set<QString> names, fonts;
    std::vector<Named> pictures;
    for (const auto& style : styles) {
        names.insert(style->name);
        fonts.insert(style->font->fontID);
        EXPECT_TRUE(style->font->itemModel()) << style->name->toStdString();
        pictures.push_back({style->name, sample(*style)});
    }
    sheet("subtitle-styles", 6, pictures);
    EXPECT_EQ(names.size(), styles.size());
    EXPECT_EQ(fonts.size(), styles.size());
}

TEST_F(SubtitleStyles, keepsThePersonsOwn) {
    auto manager = store();
    const auto first = manager->styles->front();
    manager->addStyle(style("a"));
    manager->addStyle(style("b"));
    EXPECT_EQ(ownNames(*manager), (Names{"b", "a"}));
    // New styles go to the front: after "a" and then "b", the style that was first stands at index
    // 2.
    EXPECT_EQ(manager->styles.get()[2], first);
    EXPECT_EQ(ownNames(*store()), (Names{"b", "a"}));

    // Of a changed one the name and the colours are kept, whether it is new or from an earlier run.
    const Gradient red(UIColor(1, 0, 0));
    // The first round changes the style added in this run, the second the same style as the new
    // manager read it.
    for (const char* name : {"new", "from the store"}) {
        const auto a = manager->styles.get()[1];
        a->name = QString::fromLatin1(name);
        a->emphasisColor = red;
        // Turned round instead of set, so that each round stores a value other than the last one.
        a->highlightActiveWord = !a->highlightActiveWord;
        // The radius is not among what is kept: 50 goes in, but both the list after saving and the
        // next manager have 5.
        a->shadowRadius = 50;
        manager->saveChanges(*a);
        EXPECT_EQ(manager->styles.get()[1]->shadowRadius, 5) << "the list is as it will be after a new start";
        manager = store();
        const auto stored = manager->styles.get()[1];
        EXPECT_EQ(stored->name, a->name);
        EXPECT_EQ(stored->emphasisColor, red);
        EXPECT_EQ(stored->highlightActiveWord, a->highlightActiveWord);
        EXPECT_EQ(stored->shadowRadius, 5);
    }

    const auto before = UserDefaults::standard().object(key).bytes();
    // The person's styles stand in front, so the last is a shipped one, and deleting it must not
    // touch the store.
    manager->deleteStyle(*manager->styles->back());
    EXPECT_EQ(UserDefaults::standard().object(key).bytes(), before);
    manager->deleteStyle(*manager->styles->front());
    EXPECT_EQ(ownNames(*manager), Names{"from the store"});
    EXPECT_EQ(ownNames(*store()), Names{"from the store"});
}

TEST_F(SubtitleStyles, leaveDamagedOnesInTheStore) {
    store()->addStyle(style("good"));
    QByteArray stored = *UserDefaults::standard().object(key).bytes();
    // The stored bytes are an array, so position 1 is just behind its bracket. The record put
    // there has nothing but a name and can't be read as a style.
    UserDefaults::standard().set(Value(stored.insert(1, R"({"name":"from the future"},)")), key);
    const auto manager = store();
    EXPECT_EQ(ownNames(*manager), Names{"good"});
    manager->addStyle(style("new"));
    // Adding writes the list anew, and the unreadable record has to go along into it.
    EXPECT_TRUE(UserDefaults::standard().object(key).bytes()->contains("from the future"));
    EXPECT_EQ(ownNames(*store()), (Names{"new", "good"}));
}

TEST_F(SubtitleStyles, readOldFormsAndCopyWithNewIds) {
    const auto made = style("Mine");
    made->animationEffect = SubtitlesAnimationEffect::lyrics_extended;
    made->textCase = TextCase::lowercase;
    made->glassinessInfo = make<GlassinessInfo>(GlassinessInfo::MaterialType::materialLight, 0.2);
    const QByteArray json = encodeJSON(made);
    for (const auto& other : {made->copy(), decodeJSON<Ref<SubtitleStyleInfo>>(json)}) {
        // Equal text with unequal ids shows that the id is not part of the JSON.
        EXPECT_EQ(encodeJSON(other), json);
        EXPECT_NE(other->id, made->id);
        EXPECT_NE(other->font, made->font);
        EXPECT_NE(other->glassinessInfo, made->glassinessInfo);
    }

    // Cuts out a member together with the comma before it, so it can't be the first one. The value
    // may be a word in quotes, a number without a sign or a flat array of whole numbers; with
    // another value the member would stay.
    const auto without = [&](const char* member) {
        return QByteArray(
            QString::fromUtf8(json)
                .remove(QRegularExpression(u",\"%1\":(\"\\w*\"|[\\d.]+|\\[[\\d,]*\\])"_s.arg(QLatin1String(member))))
                .toUtf8());
    };
    // A missing offset is filled in, whereas a missing effect makes the whole style unreadable.
    EXPECT_EQ(decodeJSON<Ref<SubtitleStyleInfo>>(without("shadowOffset"))->shadowOffset, (CGSize{10, 10}));
    EXPECT_THROW(decodeJSON<Ref<SubtitleStyleInfo>>(without("animationEffect")), DecodingError);
}
