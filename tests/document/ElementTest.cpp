/*
 * Checks how an element reports its changes, is copied, names its fonts and is read from stored
 * data. It holds an item and settings, and a write to either fires isModified, while
 * previousStableVersion shows the state before. Writes between editing and finished count as one
 * step. The last test alters a written photo through stored() and reads it back.
 */
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "platform/foundation/Coder.h"
#include "tests/document/Pages.h"
#include "tests/support/TestClock.h"

using namespace Qt::StringLiterals;

namespace {

using enum EditorPreviewModelState;

TEST(Element, ReportsEachChangeOnceWithWhatWasBefore) {
    const TestClock clock;
    const auto element = makePhoto({0, 0, 1, 1});
    std::vector<double> before;
    const auto token = element->isModified.sink(
        [&] { before.push_back(element->previousStableVersion->additionalInfo->shadowRadius); });
    // Kept across restore() below: the 0.1 read through it there shows that restore() fills this
    // settings object and does not put another in its place.
    ItemAdditionalInfo& settings = *element->additionalInfo.get();

    settings.shadowRadius = 0.9;
    EXPECT_EQ(before, (std::vector{5.0}));
    EXPECT_FALSE(element->previousStableVersion);

    // One step, however much changes in it.
    element->modelChangeState = editing;
    for (const double radius : {0.8, 0.7, 0.6})
        settings.shadowRadius = radius;
    element->modelChangeState = updated;
    // Until finished, a snapshot still gives the 0.9 from before the step, and currentVersion()
    // the 0.6 written last.
    as<ImageItem>(element->item.get())->contentMode = UIViewContentMode::scaleToFill;
    EXPECT_EQ(element->makeSnapshot()->additionalInfo->shadowRadius, 0.9);
    EXPECT_EQ(element->currentVersion()->additionalInfo->shadowRadius, 0.6);
    EXPECT_EQ(before.size(), 1u);
    element->modelChangeState = finished;
    EXPECT_EQ(before, (std::vector{5.0, 0.9}));

    // There is no open step to close here, and restore() reports nothing either, so the count
    // stays at 2.
    element->modelChangeState = finished;
    const auto other = makePhoto({0.5, 0.5, 0.1, 0.1}, u"moon.heic"_s);
    other->additionalInfo->shadowRadius = 0.1;
    element->restore(other, true);
    EXPECT_EQ(before.size(), 2u);
    EXPECT_EQ(element->modelChangeState, none);
    EXPECT_EQ(settings.shadowRadius, 0.1);
    EXPECT_EQ(as<ImageItem>(element->item.get())->imageName, u"moon.heic");

    // The new item is watched as the old one was.
    as<ImageItem>(element->item.get())->contentMode = UIViewContentMode::scaleToFill;
    EXPECT_EQ(before.size(), 3u);
}

TEST(Element, CopiesAreIndependentButForFilms) {
    const auto photo = makePhoto({0, 0, 1, 1});
    const auto copy = photo->copy();
    EXPECT_EQ(*copy, *photo);
    // Equality leaves undoID out, since equal copies differ in it.
    EXPECT_NE(copy->undoID, photo->undoID);
    EXPECT_NE(copy->item, photo->item);
    copy->additionalInfo->alpha = 0.5;
    EXPECT_EQ(photo->additionalInfo->alpha, 1);

    const auto film = make<EditorPreviewModel>(make<VideoItem>("evening.mov"), make<ItemAdditionalInfo>(),
                                               CATransform3D(), CGRect(0, 0, 1, 1));
    // A film's item is shared with its copy and its snapshot, so a write to it would show in them
    // all.
    EXPECT_EQ(film->copy()->item, film->item);
    EXPECT_EQ(film->makeSnapshot()->item, film->item);
}

TEST(Element, NamesEveryFontThatItNeeds) {
    const auto font = [](const char* id) { return make<TextFontModel>(QString::fromUtf8(id)); };
    const auto settings = make<ItemAdditionalInfo>();
    const Gradient white(UIColor::white());
    const auto style = make<SubtitleStyleInfo>(QString(), white, white, false, white, false, white);
    style->font = make<Font>(font("subtitles"));
    settings->subtitles = make<Subtitles>();
    settings->subtitles->style = style;
    settings->attributes = std::vector{ItemTextAttributes{{0, 1}, font("one word")}};
    const auto element =
        make<EditorPreviewModel>(make<Font>(font("text")), settings, CATransform3D(), CGRect(0, 0, 1, 1));
    std::set<QString> fonts;
    // The set drops order and repeats, so only a font left out or added shows.
    for (const auto& item : element->resourceItems())
        fonts.insert(item->identifier());
    EXPECT_EQ(fonts, (std::set<QString>{"text", "subtitles", "one word"}));
}

// Appends the members of the change to those of a stored photo. A changed key then stands twice,
// and the cases below need the later one to count, as with the null normalizedFrame. Without the
// id, each reading has to make its own.
Value stored(const char* change) {
    const Value whole = Coder::write(*makePhoto({0.1, 0.2, 0.3, 0.4}));
    const Value changes = readJSON(change);
    std::vector<Value::Member> members(whole.members().begin(), whole.members().end());
    std::erase_if(members, [](const auto& member) { return member.key.utf8() == "id"; });
    for (const auto& member : changes.members())
        members.push_back(member);
    return Value::object(members);
}

TEST(Element, OldFilesSayWhereItIsInPoints) {
    // In the second case the box of 200 by 100 around (150, 150) begins at (50, 100); divided by
    // the canvas of 300 by 600 this gives 1/6 and 1/6, with a size of 2/3 by 1/6. Without a
    // position the bounds count for nothing, and a frame in the middle is taken.
    const struct {
        const char* change;
        CGRect expected;
    } cases[] = {
        {R"({})", {0.1, 0.2, 0.3, 0.4}},
        {R"({"normalizedFrame": null, "bounds": [[0, 0], [200, 100]], "position": [150, 150]})",
         {50 / 300.0, 100 / 600.0, 200 / 300.0, 100 / 600.0}},
        {R"({"normalizedFrame": null, "bounds": [[0, 0], [200, 100]]})", {0.3, 0.3, 0.4, 0.4}},
    };
    for (const auto& [change, expected] : cases) {
        const auto element = Coder::read<Ref<EditorPreviewModel>>(stored(change));
        element->deriveLegacyFrame({300, 600});
        const CGRect& frame = element->normFrame;
        EXPECT_NEAR(distance(frame.origin, expected.origin), 0, 1e-12) << change;
        EXPECT_NEAR(frame.width() - expected.width(), 0, 1e-12) << change;
        EXPECT_NEAR(frame.height() - expected.height(), 0, 1e-12) << change;
        const Value again = Coder::write(*element);
        EXPECT_TRUE(again["bounds"].isNull() && again["position"].isNull());
    }
    EXPECT_NE(Coder::read<Ref<EditorPreviewModel>>(stored("{}"))->id,
              Coder::read<Ref<EditorPreviewModel>>(stored("{}"))->id);
    // A type that does not fit the photo's other members, or settings that are no object, must
    // fail and not yield a half-filled element.
    for (const char* broken : {R"({"itemType": "none"})", R"({"itemType": "video"})", R"({"additionalInfo": 1})"})
        EXPECT_THROW(Coder::read<Ref<EditorPreviewModel>>(stored(broken)), DecodingError) << broken;
}

} // namespace
