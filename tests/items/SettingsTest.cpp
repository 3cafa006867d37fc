// The settings of elements and groups: what is stored, what is copied, and how elements move in a film.

#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/FilterInfo.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/NoiseInfo.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "platform/foundation/Coder.h"
#include "platform/layers/CALayer.h"
#include "platform/layers/LayerValues.h"
#include "tests/support/WholeCopy.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Checks that the settings of elements survive storage and copying, and that their times and
// effects turn into the right layer animations. Most tests take the settings from changedSettings
// or a newly made object, pass them through JSON or a copy method, and compare both sides key by
// key with differences. That comparison sees only what Coder writes, so derivedFlags and single
// fields are checked apart from it. The last two tests run no clock: they apply animations to a
// LayerValues at chosen times. leastItem holds the two keys without which an item cannot be read.
const QByteArray leastItem = R"({"currentText":"","isLocked":false})";

template <class Info>
Ref<Info> read(const QByteArray& json) {
    return decodeJSON<Ref<Info>>(json);
}

// The members follow a comma, so the argument must not be empty. isModelsLinked is put in for
// every caller, because a bare {} is refused as a group.
Ref<GroupAdditionalInfo> group(const QByteArray& members) {
    return read<GroupAdditionalInfo>(R"({"isModelsLinked":true,)" + members + "}");
}

// The timescale of 1000 keeps times in thousandths, so seconds(2) is 2000/1000.
CMTime seconds(double seconds) {
    return CMTime::fromSeconds(seconds, 1000);
}

// Nothing is as it was made.
Ref<ItemAdditionalInfo> changedSettings() {
    auto info = make<ItemAdditionalInfo>();
    info->alpha = 0.5;
    info->shadowEnabled = true;
    info->shadowColor = Gradient(UIColor(1, 0, 0));
    info->shadowOpacity = 0.25;
    info->shadowOffset = CGSize{1, 2};
    info->shadowRadius = 3;
    info->isRounded = true;
    info->cornerRadius = 0.2;
    // The mask is an object of its own, so a test can tell a copy that shares it from one that
    // makes another with the same content.
    info->mask = make<Sticker>();
    info->maskTransform = CATransform3D::translation(4, 5, 0);
    info->maskIsInverted = true;
    info->maskIsHidden = true;
    info->timeInitialized = true;
    info->startTime = seconds(2);
    info->endTime = seconds(5);
    info->playedBefore = 1;
    info->animationIn = AnimationEffect::fadeIn;
    info->animationInDuration = 1;
    info->animationOut = AnimationEffect::slideLeftOut;
    info->animationOutDuration = 2;
    info->animationLoop = AnimationEffect::spin;
    info->glassinessInfo = make<GlassinessInfo>(GlassinessInfo::MaterialType::materialLight, 0.7);
    info->outlineEnabled = true;
    info->outlineSize = 0.1;
    info->outlineColor = Gradient(UIColor(0, 1, 0));
    info->textBackgroundInfo = TextBackgroundInfo{Gradient(UIColor::white()), 0.1, 0.3};
    // In capitals the ß becomes SS, so six letters grow to seven. A conversion letter by letter
    // would not pass.
    info->currentText = u"Straße"_s;
    info->automaticFontSize = false;
    info->fontSize = 2;
    info->textCase = TextCase::uppercase;
    info->attributes = std::vector{ItemTextAttributes{{1, 2}, Gradient(UIColor(0, 0, 1))}};
    info->isLocked = true;
    info->isHidden = true;
    // This colour is not written, so differences cannot name it. The tests that expect it to be
    // gone after reading or copying look at the field itself.
    info->subtitlesAccentColor = UIColor::black();
    info->blurInfo = make<BlurInfo>(BlurInfo::BlurType::box, 0.1);
    info->noiseInfo = make<NoiseInfo>(NoiseInfo::NoiseType::dither, 0.2);
    info->filterInfo = make<FilterInfo>(FilterInfo::FilterType::sepia, 0.3);
    info->pathInfo = make<PathInfo>(PathInfo::PathType::heart, 0.4);
    info->compositionFilter = make<CompositionFilterInfo>(CompositionFilterInfo::CompositionType::multiplyBlendMode);
    return info;
}

// The order of the flags does not matter, as each test expects them all off or all on. Their
// number does: whoever adds a flag here must also change the 11 in those tests.
std::vector<bool> derivedFlags(const ItemAdditionalInfo& info) {
    return {info.alphaIsEnabled,         info.roundingIsEnabled,
            info.maskIsEnabled,          info.animationIsEnabled,
            info.blurIsEnabled,          info.noiseIsEnabled,
            info.filterIsEnabled,        info.pathIsEnabled,
            info.glassinessIsEnabled,    info.compositionFilterIsEnabled,
            info.textBackgroundIsEnabled};
}

// Keys whose values differ.
std::vector<std::string> differences(const ItemAdditionalInfo& one, const ItemAdditionalInfo& other) {
    // Values are compared as JSON text, so a nested object counts as one key however much of it
    // differs. Only the members of the first argument are walked: a key that the second alone has
    // is not reported. The result keeps the order in which the members are written, and the list
    // in copiesDifferInWhatTheyTake depends on that.
    const Value a = Coder::write(one), b = Coder::write(other);
    std::vector<std::string> keys;
    for (const auto& [key, value] : a.members()) {
        if (writeJSON(value) != writeJSON(b[key.utf8()])) keys.push_back(key.text()->toStdString());
    }
    return keys;
}

using Keys = std::vector<std::string>;

} // namespace

TEST(Settings, readOldAndDamagedFiles) {
    const auto plain = read<ItemAdditionalInfo>(leastItem);
    // Without its key the shadow colour is read as black, which is not the colour a newly made
    // object has. Every other written key must read as it was made.
    EXPECT_EQ(differences(*make<ItemAdditionalInfo>(), *plain), Keys{"shadowColor"});
    EXPECT_EQ(plain->shadowColor, Gradient(UIColor::black()));
    EXPECT_EQ(derivedFlags(*plain), std::vector<bool>(11));

    // A rounded group without a stored radius gets 0.125, while a stored 0 stays 0. Reading must
    // therefore tell a missing key from a zero.
    EXPECT_EQ(group(R"("isRounded":true)")->cornerRadius, 0.125);
    EXPECT_TRUE(group(R"("isRounded":true)")->roundingIsEnabled);
    EXPECT_EQ(group(R"("isRounded":true,"cornerRadius":0)")->cornerRadius, 0);
    EXPECT_TRUE(group(R"("alpha":0.5)")->alphaIsEnabled);
    // A value of the wrong type costs only its own setting: the 7 is no effect, but the loop
    // beside it still counts as an animation. The broken mask and start time in the next check do
    // not stop the reading either.
    EXPECT_TRUE(group(R"("animationLoop":"spin","animationIn":7)")->animationIsEnabled);
    EXPECT_FALSE(group(R"("mask":"none","startTime":{"value":"x"})")->maskIsEnabled);
    EXPECT_TRUE(group(R"("isExpanded":3)")->isExpanded);

    // The case goes in as bare JSON, and finalText shows what became of it. 1 turns Hi into HI; 5
    // leaves the text alone and does not make the reading fail.
    const auto text = [](const char* textCase) {
        return read<ItemAdditionalInfo>(QByteArray(R"({"currentText":"Hi","isLocked":false,"textCase":)") + textCase +
                                        "}")
            ->finalText.get();
    };
    EXPECT_EQ(text("1"), "HI");
    EXPECT_EQ(text("5"), "Hi");

    // These fail because the JSON is no object, because one of the two needed keys is absent, or
    // because isLocked is a number where a boolean is needed.
    for (const char* json :
         {"[]", R"({"currentText":""})", R"({"isLocked":false})", R"({"currentText":"","isLocked":1})"})
        EXPECT_THROW(read<ItemAdditionalInfo>(json), DecodingError) << json;
    EXPECT_THROW(read<GroupAdditionalInfo>("{}"), DecodingError);
}

TEST(Settings, writeAllThatTheyRead) {
    const auto info = changedSettings();
    const QByteArray json = encodeJSON(info);
    const auto again = read<ItemAdditionalInfo>(json);
    // Writing what was read must give the same bytes, so a value changed by reading shows up here
    // even if it was read without an error.
    EXPECT_EQ(encodeJSON(again), json);
    EXPECT_EQ(differences(*info, *again), Keys());
    EXPECT_EQ(derivedFlags(*again), std::vector<bool>(11, true));
    // The text in capitals is worked out anew from currentText and textCase after reading.
    EXPECT_EQ(again->finalText, "STRASSE");
    EXPECT_EQ(again->subtitlesAccentColor, std::nullopt);
    // A key that is no longer written would be missing on both sides of the comparisons above and
    // go unnoticed. The lower bound catches that, and still lets new keys be added.
    EXPECT_GE(Coder::write(*info).members().size(), 39U);
    const QByteArray plain = encodeJSON(make<ItemAdditionalInfo>());
    // Empty settings are written as null, not left out.
    for (const char* key : {R"("mask":null)", R"("subtitles":null)", R"("calendar":null)"})
        EXPECT_TRUE(plain.contains(key)) << key;
}

TEST(Settings, keepPartsOfATextWhoseFontIsMissing) {
    const Gradient blue(UIColor(0, 0, 1));
    // Taken as start and length, the three ranges cover Hello without a gap: H, e and llo. The
    // middle run names a font that is not there.
    const QByteArray runs = R"([{"value":"Roboto","range":[0,1]},{"value":"Lost","range":[1,1]},{"value":)" +
                            encodeJSON(blue) + R"(,"range":[2,3]}])";
    const auto info = read<ItemAdditionalInfo>(R"({"currentText":"Hello","isLocked":false,"attributes":)" + runs + "}");
    ASSERT_EQ(info->attributes->size(), 3U);
    EXPECT_TRUE(std::holds_alternative<Ref<TextFontModel>>(info->attributes->front().value));
    EXPECT_EQ(std::get<Gradient>(info->attributes->back().value), blue);
    // The run with the missing font must come back under its own name and in its place, so that
    // storing the text again loses nothing. The bytes are compared, so the order of value and
    // range counts too.
    EXPECT_EQ(encodeJSON(info->attributes.get()), runs);
}

TEST(Settings, tellTheNewValueWhileTheOldOneStands) {
    const auto info = make<ItemAdditionalInfo>();
    std::vector<double> heard;
    int announced = 0;
    // The sink is called once on subscribing, which gives the first pair, 1 and 1. Setting 0.5
    // calls it before the value is stored: next is 0.5 while alpha still reads 1, which gives the
    // second pair.
    const Token values = info->alpha.sink([&](double next) {
        heard.push_back(next);
        heard.push_back(info->alpha);
    });
    // Only the first announcement is checked for the old value, because the later ones come when
    // alpha may already have changed. Unlike the sink on alpha, this one is not called on
    // subscribing.
    const Token changes = info->objectWillChange.sink([&] { EXPECT_TRUE(announced++ > 0 || info->alpha == 1); });
    info->alpha = 0.5;
    EXPECT_EQ(heard, (std::vector<double>{1, 1, 0.5, 1}));
    EXPECT_EQ(announced, 2); // the opacity, and that there is one
    // The opacity was already enabled, so only the value itself is announced and the count rises
    // by one, from 2 to 3.
    info->alpha = 0.6;
    EXPECT_EQ(announced, 3);
}

TEST(Settings, copiesDifferInWhatTheyTake) {
    const auto info = changedSettings(), plain = make<ItemAdditionalInfo>();

    const auto copy = info->copy(false);
    EXPECT_EQ(differences(*info, *copy), Keys());
    EXPECT_EQ(derivedFlags(*copy), std::vector<bool>(11, true));
    // The content is equal but the objects are not, so changing the mask or blur of the copy
    // leaves the first element as it was.
    EXPECT_NE(copy->mask, info->mask);
    EXPECT_NE(copy->blurInfo, info->blurInfo);
    EXPECT_EQ(copy->subtitlesAccentColor, std::nullopt);

    const auto restored = make<ItemAdditionalInfo>();
    restored->copySettings(*info);
    EXPECT_EQ(differences(*info, *restored), Keys());
    // Unlike copy, copySettings hands over the very same mask object.
    EXPECT_EQ(restored->mask, info->mask);

    const auto styled = make<ItemAdditionalInfo>();
    styled->copyStyle(*info, true);
    // What belongs to the element and not to its style: its text, lock, visibility, mask and
    // times. The names stand in the order in which they are written, since the lists are compared
    // in order.
    const Keys own{"currentText",  "isLocked",        "isHidden",  "mask",    "maskTransform", "maskIsInverted",
                   "maskIsHidden", "timeInitialized", "startTime", "endTime", "playedBefore"};
    EXPECT_EQ(differences(*info, *styled), own);
    // Each key changed from the plain settings must be either taken with the style or named in
    // own. The counts add up only if none falls between.
    EXPECT_EQ(differences(*info, *plain).size(), differences(*styled, *plain).size() + own.size());

    const auto folder = make<GroupAdditionalInfo>();
    folder->isExpanded = false;
    folder->isRounded = true;
    folder->cornerRadius = 0.2;
    folder->mask = info->mask;
    const auto duplicate = folder->copy();
    // A duplicated group stays rounded but loses its radius, so rounding no longer counts as
    // enabled. The mask is shared. copySettings, called below, brings the radius over as well.
    EXPECT_EQ(duplicate->cornerRadius, 0);
    EXPECT_TRUE(duplicate->isRounded && !duplicate->isExpanded && !duplicate->roundingIsEnabled);
    EXPECT_EQ(duplicate->mask, folder->mask);
    duplicate->copySettings(*folder);
    EXPECT_EQ(encodeJSON(duplicate), encodeJSON(folder));
}

TEST(Settings, copiesForgetNone) {
    const auto item = changedSettings(), itemCopy = make<ItemAdditionalInfo>();
    const auto word = make<SubtitleSegment>(u"one"_s, 0, 1, SubtitleSegmentBreakMode::auto_);
    // changedSettings leaves subtitles and calendar empty, so they are filled here; otherwise a
    // copy that forgot them would look whole.
    item->subtitles = make<Subtitles>(std::vector{word}, 3);
    item->calendar = make<CalendarInfo>(3, 2025);
    itemCopy->copySettings(*item);
    expectWholeCopy(*item, *itemCopy);

    const auto group = make<GroupAdditionalInfo>(), groupCopy = make<GroupAdditionalInfo>();
    // The call names the base class because the source is an item, not a group. The two fields set
    // next are not among what changedSettings fills.
    group->BaseAdditionalInfo::copySettings(*item);
    group->isModelsLinked = false;
    group->isExpanded = false;
    groupCopy->copySettings(*group);
    expectWholeCopy(*group, *groupCopy);

    const Gradient blue(UIColor(0, 0, 1));
    const auto style = make<SubtitleStyleInfo>(u"Mine"_s, blue, blue, true, blue, true, blue);
    style->animationEffect = SubtitlesAnimationEffect::lyrics;
    style->shadowEnabled = true;
    style->shadowColor = blue;
    style->shadowOpacity = 0.25;
    style->shadowOffset = CGSize{1, 2};
    style->shadowRadius = 3;
    style->textCase = TextCase::uppercase;
    style->glassinessInfo = make<GlassinessInfo>(GlassinessInfo::MaterialType::materialLight, 0.7);
    expectWholeCopy(*style, *style->copy());
}

TEST(Settings, styleOfSubtitlesGoesWithoutTheirWords) {
    const auto with = [](const char* word) {
        auto info = make<ItemAdditionalInfo>();
        const auto segment = make<SubtitleSegment>(QString::fromLatin1(word), 0, 1, SubtitleSegmentBreakMode::auto_);
        info->subtitles = make<Subtitles>(std::vector{segment}, 3);
        return info;
    };
    const auto info = with("one"), other = with("two");
    other->subtitles->style->name = u"Mine"_s;
    info->copyStyle(*other, true);
    EXPECT_EQ(info->subtitles->style->name, "Mine");
    // The style must be an object of its own, or a later change to the subtitles of one element
    // would show in the other. The words stay those of the receiver.
    EXPECT_NE(info->subtitles->style, other->subtitles->style);
    EXPECT_EQ(info->subtitles->segments.front()->substring, "one");
}

TEST(Settings, aPastedStyleMakesNoCalendarAndTakesNoneAway) {
    const auto month = make<ItemAdditionalInfo>(), photo = make<ItemAdditionalInfo>();
    const auto calendar = make<CalendarInfo>(3, 2025);
    month->calendar = calendar;
    // A style pasted from a month gives a photo no calendar, and one pasted from a plain element
    // leaves the month the calendar object it had.
    photo->copyStyle(*month, false);
    EXPECT_FALSE(photo->calendar.get());
    month->copyStyle(*make<ItemAdditionalInfo>(), false);
    EXPECT_EQ(month->calendar.get(), calendar);
}

TEST(Settings, knowWhetherAPictureOfTheTextStillFits) {
    const auto info = changedSettings();
    // Each change is made to a fresh copy, so the checks do not build on one another and info
    // stays as it was.
    const auto stillFits = [&](auto change) {
        const auto other = info->copy(false);
        change(*other);
        return info->isSameText(*other);
    };
    // Shadow, outline, blur and lock may change without the text needing a new picture. The path,
    // the background and the range of a coloured run, checked below, may not: moving the path from
    // 0.4 to 0.5 is enough.
    EXPECT_TRUE(stillFits([](auto& other) {
        other.shadowEnabled = false;
        other.outlineEnabled = false;
        other.blurInfo = make<BlurInfo>();
        other.isLocked = false;
    }));
    EXPECT_FALSE(stillFits([](auto& other) { other.pathInfo = make<PathInfo>(PathInfo::PathType::heart, 0.5); }));
    EXPECT_FALSE(stillFits([](auto& other) { other.textBackgroundInfo = TextBackgroundInfo(); }));
    EXPECT_FALSE(stillFits(
        [](auto& other) { other.attributes = std::vector{ItemTextAttributes{{1, 3}, Gradient(UIColor(0, 0, 1))}}; }));
}

TEST(Settings, moveAnElementInAFilm) {
    const CGRect frame{0, 0, 100, 50};
    const auto info = make<GroupAdditionalInfo>();
    info->timeInitialized = true;
    info->startTime = seconds(2);
    info->endTime = seconds(5);
    info->animationIn = AnimationEffect::slideLeftIn;
    info->animationOut = AnimationEffect::slideUpOut;
    info->animationOutDuration = 1;
    info->animationLoop = AnimationEffect::vibration;

    // Motion and gate go on separate layers, so the list of keys below holds the motion alone and
    // the opacity is judged without it.
    const auto moving = make<CALayer>(), gate = make<CALayer>();
    moving->setFrame(frame);
    info->addExportAnimations(*moving, frame);
    info->addExportOpacityGate(*gate);
    // The order counts, as each animation works on the values left by those before it. The
    // vibration takes two loop animations, and entry and exit come after them.
    EXPECT_EQ(moving->animationKeys(), (std::vector<QString>{"exportAnimationLoop0", "exportAnimationLoop1",
                                                             "exportAnimationIn", "exportAnimationOut"}));

    // The values start at the middle of the 100 by 50 frame, where the element rests, and pass
    // through the animations in the order of their keys.
    const auto at = [](const CALayer& layer, double time) {
        LayerValues values;
        values.position = {50, 25};
        for (const QString& key : layer.animationKeys())
            layer.animation(key)->apply(time, values);
        return values;
    };
    // The gate is open from 2 to 5 seconds and stays shut long after. The times lie 0.01 beside
    // the edges, so nothing is fixed for the exact moments 2 and 5.
    const std::pair<double, double> opacities[]{{0, 0}, {1.99, 0}, {2.01, 1}, {4.99, 1}, {5.01, 0}, {400, 0}};
    for (const auto& [time, opacity] : opacities)
        EXPECT_EQ(at(*gate, time).opacity, opacity) << time;

    // It enters from the left, trembles while it stays, and leaves downwards.
    EXPECT_NEAR(at(*moving, 2).position.x, -50, 1e-6);
    EXPECT_NEAR(at(*moving, 2.96).position.x, 47.5, 1e-6);
    // The exit lasts one second and ends at 5, so at 4.999 it is all but over: y has gone from 25
    // by nearly the frame's height of 50. The tolerance makes up for the last millisecond.
    EXPECT_NEAR(at(*moving, 4.999).position.y, 75, 0.1);

    // What stays to the end of the film only enters.
    const auto endless = make<CALayer>();
    // The flag and both times are put back together, so that no end is left from which an exit or
    // a gate could be made.
    info->timeInitialized = false;
    info->startTime = info->endTime = CMTime::zero;
    info->addExportAnimations(*endless, frame);
    info->addExportOpacityGate(*endless);
    EXPECT_EQ(endless->animation("exportAnimationOut"), nullptr);
    EXPECT_EQ(endless->animation("exportOpacityGate"), nullptr);
}

TEST(Settings, hideAnElementOutsideItsTime) {
    const auto info = make<GroupAdditionalInfo>();
    // The group is made anew on each call, so the same lambda shows the effect of the times set
    // further down.
    const auto opacity = [&](double time) {
        LayerValues values;
        info->makeAnimationGroup({}, true)->apply(time, values);
        return values.opacity;
    };
    EXPECT_EQ(opacity(0), 1);
    info->timeInitialized = true;
    info->startTime = seconds(2);
    info->endTime = seconds(5);
    EXPECT_EQ((std::vector{opacity(1), opacity(3), opacity(6)}), (std::vector<double>{0, 1, 0}));
    // With false as its second argument the group stays empty, although the times are still set.
    EXPECT_TRUE(info->makeAnimationGroup({}, false)->animations.empty());
}
