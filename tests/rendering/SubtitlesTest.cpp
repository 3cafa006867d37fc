/*
 * Turns a small table of spoken words into subtitles, puts them in an element and looks at them in
 * two ways: seen() draws the view on the canvas, exported() draws the element as in a film. Tests
 * compare the two, count pixels of a few telling colours, or read the frames that the layout
 * leaves in the subtitles data. Tests that change words or times hand the subtitles to the element
 * again. Those that read frames take a picture first, so that the layout is up to date.
 */
#include "Vantile/subtitles/model/Subtitles.h"

#include "Vantile/document/SubtitlesData.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/items/SubtitleStyleManager.h"
#include "Vantile/subtitles/pictures/PreviewSubtitlesView.h"
#include "Vantile/subtitles/pictures/SubtitlesLayout.h"
#include "tests/rendering/Elements.h"
#include "tests/rendering/Lettering.h"
#include "tests/support/Sheet.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

using Effect = SubtitlesAnimationEffect;

// Far enough apart for amount() to tell them from each other. Paper is not quite white: its blue
// is 229.5 of 255, so pure white does not count as paper.
const UIColor paper(1, 1, 0.9), spoken(1, 0, 0), marked(0, 0, 1);

// Two pages of two rows.
const struct {
    const char* text;
    double start;
} speech[]{{"Evenings", 2}, {"shine", 2.5}, {"over", 3},    {"the", 3.4}, {"quiet", 3.8}, {"water", 4.2},
           {"until", 4.6},  {"stars", 5},   {"begin", 5.5}, {"to", 5.9},  {"appear", 6.2}};
// The last word has no next one to end it, so it lasts from 6.2 until here.
constexpr double end = 6.8;
constexpr double scale = 2;

class SubtitlesPictures : public Lettering {
protected:
    // The base class has set up the catalogue by now, which font() needs.
    SubtitlesPictures() { use("Montserrat-ExtraBold"); }

    void use(const char* fontID) {
        subtitles = make<Subtitles>();
        for (std::size_t i = 0; i < std::size(speech); ++i) {
            // A word lasts until the next one starts, so there are no gaps: "Evenings" goes from 2
            // to 2.5.
            const double next = i + 1 < std::size(speech) ? speech[i + 1].start : end;
            subtitles->segments.push_back(make<SubtitleSegment>(QString::fromLatin1(speech[i].text), speech[i].start,
                                                                next - speech[i].start,
                                                                SubtitleSegmentBreakMode::auto_));
        }
        subtitles->videoDuration = 8;
        // The segments leave their breaks open, and this settles them. A test that moves words
        // apart has to call it again.
        subtitles->resolveBreakModes();
        subtitles->style = make<SubtitleStyleInfo>(u"Test"_s, Gradient(paper), Gradient(marked), true, Gradient(spoken),
                                                   false, Gradient(UIColor::black()));
        const auto settings = make<ItemAdditionalInfo>();
        settings->subtitles = subtitles;
        // On the canvas of 200 × 240 points this is a box of 192 × 60, from 90 to 150 in height,
        // so its middle is the middle of the canvas.
        element = make<EditorPreviewModel>(font(fontID), settings, CATransform3D(), CGRect(0.02, 0.375, 0.96, 0.25));
        view = make<PreviewSubtitlesView>(element);
    }

    QImage seen(double time) const { return onCanvas(std::vector<Ref<PreviewRenderView>>{view}, scale, time); }

    // How many pixels have the colour, but for the noise of mixing.
    static int amount(const QImage& picture, const UIColor& color) {
        int found = 0;
        const auto isNear = [](int one, double other) { return std::abs(one - 255 * other) < 6; };
        for (int y = 0; y < picture.height(); ++y) {
            for (int x = 0; x < picture.width(); ++x) {
                const QColor pixel = picture.pixelColor(x, y);
                found += isNear(pixel.red(), color.red()) && isNear(pixel.green(), color.green()) &&
                         isNear(pixel.blue(), color.blue());
            }
        }
        return found;
    }

    Ref<Subtitles> subtitles;
    Ref<EditorPreviewModel> element;
    Ref<PreviewSubtitlesView> view;
};

} // namespace

TEST_F(SubtitlesPictures, LookInFilmsAsOnTheCanvasInEachEffect) {
    const QImage empty = onCanvas(std::vector<Ref<PreviewRenderView>>(), scale);
    std::vector<Named> pictures;
    // Effect() only tells rawTexts which type is meant. The values are counted from 0, so an
    // effect that is added there is tested as well.
    for (std::size_t i = 0; i < rawTexts(Effect()).size(); ++i) {
        const auto effect = Effect(i);
        subtitles->style->animationEffect = effect;
        const QString name = rawValue(effect);
        // One moment in the first, second, fifth, eighth and last word, so that both pages are
        // seen.
        for (const double time : {2.05, 2.6, 3.85, 5.05, 6.5}) {
            const QImage canvas = seen(time), film = exported(element, scale, time);
            EXPECT_LT(difference(canvas, film), 0.001) << name.toStdString() << " at " << time;
            // Without this, two pictures with no words at all would pass as equal.
            EXPECT_GT(difference(canvas, empty), 0) << name.toStdString() << " at " << time;
            const int height = canvas.height() / 2;
            // The middle half of the canvas, 60 to 180 points from the top, has the whole box in
            // it.
            pictures.push_back({u"%1 %2"_s.arg(name).arg(time), canvas.copy(0, height / 2, canvas.width(), height)});
        }
        // Before the first word at 2, and after the film's 8 seconds.
        EXPECT_EQ(difference(seen(0.5), empty), 0) << name.toStdString();
        EXPECT_EQ(difference(seen(8.5), empty), 0) << name.toStdString();
    }
    sheet("subtitle-effects", 5, pictures);
}

// With letters that are pictures, shadow and glass.
TEST_F(SubtitlesPictures, LookInFilmsAsOnTheCanvasInEachStyle) {
    std::vector<Ref<SubtitleStyleInfo>> styles = SubtitleStyleManager::shared()->styles;
    for (const char* id : {"Chalk", "Jelly"}) {
        // A copy, as the name and the font are changed next and the styles in the list are the
        // shared ones.
        styles.push_back(styles.front()->copy());
        styles.back()->name = QString::fromLatin1(id);
        styles.back()->font = font(id);
    }
    std::vector<Named> pictures;
    for (const auto& style : styles) {
        subtitles->style = style;
        // The element has a case, a shadow, a glass and a font of its own beside those in the
        // style. They are brought in line here, so that each style is seen with its full look.
        const auto settings = element->additionalInfo.get();
        settings->textCase = style->textCase;
        settings->shadowEnabled = style->shadowEnabled;
        settings->shadowColor = style->shadowColor;
        settings->shadowOpacity = style->shadowOpacity;
        settings->shadowOffset = style->shadowOffset;
        settings->shadowRadius = style->shadowRadius;
        settings->glassinessInfo = style->glassinessInfo;
        element->item = Ref<ItemIdentifiable>(style->font.get());
        const QImage canvas = seen(3.85);
        EXPECT_LT(difference(canvas, exported(element, scale, 3.85)), 0.003) << style->name->toStdString();
        pictures.push_back({style->name, canvas.copy(0, canvas.height() / 4, canvas.width(), canvas.height() / 2)});
    }
    sheet("subtitle-styles", 4, pictures);
}

TEST_F(SubtitlesPictures, LookInFilmsAsOnTheCanvasWhenTheyAreHalfClear) {
    const auto settings = element->additionalInfo.get();
    settings->shadowColor = Gradient(UIColor::black());
    settings->shadowEnabled = true;
    // If letters and shadow are made clear one by one, the shadow shows through the letters; if
    // they are made clear together, it does not. Canvas and film have to do the same.
    settings->alpha = 0.5;
    EXPECT_LT(difference(seen(3.85), exported(element, scale, 3.85)), 0.001);
}

// Red is the word that is being spoken, blue one that is marked.
TEST_F(SubtitlesPictures, ShowWordsAtTheirTimesInTheirColours) {
    // This is "stars", spoken from 5 to 5.5 on the second page.
    subtitles->segments[7]->emphasize = true;
    subtitles->style->animationEffect = Effect::twoLines;
    // A hundred pixels are asked for, so that a few stray ones at the edges of letters do not
    // count as a word.
    const auto has = [&](double time, const UIColor& color) { return amount(seen(time), color) > 100; };
    for (const double time : {2.2, 4.8, 6.5}) {
        EXPECT_TRUE(has(time, spoken)) << time;
        EXPECT_TRUE(has(time, paper)) << time;
    }
    EXPECT_FALSE(has(2.2, marked)) << "on the next page";
    EXPECT_TRUE(has(4.8, marked));
    // The colour of the spoken word goes before that of a marked one.
    EXPECT_FALSE(has(5.2, marked)) << "spoken now";
    subtitles->style->highlightActiveWord = false;
    EXPECT_FALSE(has(4.8, spoken));
    // With the highlight off, the marked word keeps its blue even while it is spoken.
    EXPECT_TRUE(has(5.2, marked));

    // One after the other.
    subtitles->style->animationEffect = Effect::word;
    subtitles->style->highlightActiveWord = true;
    subtitles->style->highlightBackgroundActiveWord = true;
    // "quiet" starts at 3.8. At 3.7996 it has to be there already, just as it looks at 4, and not
    // the word before it.
    EXPECT_EQ(difference(seen(speech[4].start - 0.0004), seen(4)), 0) << "from its very beginning";
    subtitles->style->highlightBackgroundActiveWord = false;
    EXPECT_TRUE(has(2.2, spoken));
    // One word at a time is shown and that one is spoken, so nothing is left in the colour of the
    // others.
    EXPECT_FALSE(has(2.2, paper));
    // As they come, each in its place.
    subtitles->style->animationEffect = Effect::words;
    // At 2.7 one word has been said and is back in the colour of paper, at 3.3 there are two.
    // Words that are still to come must not be there yet.
    const int early = amount(seen(2.7), paper), late = amount(seen(3.3), paper);
    EXPECT_GT(early, 0);
    EXPECT_GT(late, early);
}

TEST_F(SubtitlesPictures, FollowTheirWordsFontAndCase) {
    const QImage before = seen(2.2);
    const auto& images = element->subtitlesData()->subtitleImages;
    // Holding the picture itself lets the test see later whether the same object is still in use
    // or an equal one was drawn anew.
    const Ref<UIImage> kept = images.at({u"shine"_s});
    // Takes a picture before and after the change at the same moment, 2.2, when the first word is
    // spoken. What differs then comes from the change and not from time.
    const auto change = [&](const char* what, auto function) {
        const QImage old = seen(2.2);
        function();
        EXPECT_GT(difference(seen(2.2), old), 0.005) << what;
    };
    change("word", [&] {
        subtitles->segments[0]->substring = u"Mornings"_s;
        element->additionalInfo->subtitles = subtitles;
    });
    EXPECT_EQ(images.at({u"shine"_s}), kept) << "only what is new is drawn";
    EXPECT_FALSE(images.contains({u"Evenings"_s}));
    // With no value given, the view chooses the next case itself, which is uppercase here. The
    // alignment below works the same way and comes to the right.
    change("case", [&] { view->updateTextCase(std::nullopt); });
    EXPECT_EQ(subtitles->style->textCase, TextCase::uppercase);
    change("alignment", [&] { view->updateAlignment(std::nullopt); });
    EXPECT_EQ(subtitles->style->font->alignment, NSTextAlignment::right);
    change("font", [&] { element->item = font("Lobster"); });
    change("words", [&] {
        // The second argument hands over the subtitles so far, so that just the words are
        // replaced.
        element->additionalInfo->subtitles = make<Subtitles>(
            std::vector{make<SubtitleSegment>(u"Night"_s, 2, 1, SubtitleSegmentBreakMode::auto_)}, *subtitles);
    });
    // Pictures of words that are no longer said are dropped, and "Night" is the one that remains.
    EXPECT_EQ(images.size(), 1U);
}

TEST_F(SubtitlesPictures, TakeOverTheLookOfAText) {
    const auto settings = text(u"Sea"_s);
    settings->glassinessInfo = make<GlassinessInfo>(GlassinessInfo::MaterialType::materialDark);
    settings->textCase = TextCase::uppercase;
    const auto other = make<EditorPreviewModel>(font("Lobster"), settings, CATransform3D(), CGRect(0, 0, 1, 0.2));
    // Copies the look and not the words, which stay those of the speech.
    element->applyStyle(other);
    const QImage glass = seen(3.85);
    EXPECT_LT(difference(glass, exported(element, scale, 3.85)), 0.001);
    // The look is applied a second time with other glass, and the dark glass from the first time
    // must not stay.
    settings->glassinessInfo = make<GlassinessInfo>();
    element->applyStyle(other);
    EXPECT_GT(difference(glass, seen(3.85)), 0.005);
    // The look has to arrive in the style of the subtitles, where case and font are read here, and
    // not just in the element.
    EXPECT_EQ(subtitles->style->textCase, TextCase::uppercase);
    EXPECT_EQ(subtitles->style->font->fontID, u"Lobster");
}

TEST_F(SubtitlesPictures, AreThereFromTheFirstPictureOn) {
    for (const auto& segment : subtitles->segments) {
        // A segment keeps its start and its end, and both have to move. The first word now goes
        // from 0 to 0.5.
        segment->timestamp -= speech[0].start;
        segment->endTimestamp -= speech[0].start;
    }
    element->additionalInfo->subtitles = subtitles;
    for (const Effect effect : {Effect::none, Effect::word}) {
        subtitles->style->animationEffect = effect;
        // At 0 an effect has had no time to bring the word in, yet the word has to be there.
        EXPECT_GT(amount(seen(0), spoken), 0) << int(effect);
        EXPECT_GT(amount(exported(element, scale, 0), spoken), 0) << int(effect);
    }
}

// What was said would stay over the next clips, in which nobody speaks, and what comes later would be too early.
TEST_F(SubtitlesPictures, BeginAnewAfterALongSilence) {
    const QImage empty = onCanvas(std::vector<Ref<PreviewRenderView>>(), scale);
    // Moves the second page, which begins with the seventh word. With 20 seconds "until" starts at
    // 24.6 and not at 4.6. The breaks depend on the gaps, so they are settled again before the
    // element gets the subtitles.
    const auto pause = [&](double seconds) {
        for (std::size_t i = 6; i < subtitles->segments.size(); ++i) {
            subtitles->segments[i]->timestamp += seconds;
            subtitles->segments[i]->endTimestamp += seconds;
        }
        subtitles->resolveBreakModes();
        element->additionalInfo->subtitles = subtitles;
    };
    for (std::size_t i = 0; i < rawTexts(Effect()).size(); ++i) {
        subtitles->style->animationEffect = Effect(i);
        pause(20);
        // At 4.5 the first page is still being spoken, 15 lies in the silence, and 26 is in the
        // second page, which now ends at 26.8.
        EXPECT_GT(difference(seen(4.5), empty), 0) << i;
        EXPECT_EQ(difference(seen(15), empty), 0) << i;
        EXPECT_GT(difference(seen(26), empty), 0) << i;
        // The segments themselves were moved, so they have to go back before the next effect is
        // tried.
        pause(-20);
    }
    subtitles->style->animationEffect = Effect::line;
    // The gap now reaches from 4.6 to 6.1. At 5.9 nobody speaks, but the words stay, unlike in the
    // long silence.
    pause(1.5);
    EXPECT_GT(amount(seen(5.9), paper), 0) << "only takes a breath";

    // Measured while the words still belong together, to be compared with the same moment once
    // they belong to two clips.
    const int bothRows = amount(seen(6.9), paper);
    for (std::size_t i = 0; i < subtitles->segments.size(); ++i)
        subtitles->segments[i]->clipID = i < 6 ? u"one"_s : u"other"_s;
    subtitles->segments[6]->customBreakMode = SubtitleSegmentBreakMode::breakPage;
    // Moves nothing, but settles the breaks again and hands the subtitles over.
    pause(0);
    EXPECT_GT(amount(seen(5.9), paper), 0);
    EXPECT_LT(amount(seen(6.9), paper), bothRows / 2) << "another clip speaks";
}

TEST_F(SubtitlesPictures, StayUntilTheyCanBeRead) {
    for (const Effect effect : {Effect::words, Effect::line, Effect::creepingLine}) {
        subtitles->style->animationEffect = effect;
        // 6.65 is shortly before the end at 6.8. The last word must not have begun to leave by
        // then.
        EXPECT_GT(amount(seen(end - 0.15), spoken), 0) << "the last word, " << int(effect);
    }
    const auto say = [&](const QString& words, double duration) {
        const auto segment = make<SubtitleSegment>(words, 2, duration, SubtitleSegmentBreakMode::auto_);
        element->additionalInfo->subtitles = make<Subtitles>(std::vector{segment}, *subtitles);
    };
    say(u"Yes"_s, 0.2);
    // The word ends at 2.2 and is still seen at 3.5. It has the colour of paper, as it is no
    // longer being spoken.
    EXPECT_GT(amount(seen(3.5), paper), 0) << "a short answer";
    say(u"Water your plants every day"_s, 3);
    // The five words are a single segment from 2 to 5. At 4.8 its end has to be in view and still
    // count as spoken.
    EXPECT_GT(amount(seen(4.8), spoken), 0) << "the end of a written sentence";
}

TEST_F(SubtitlesPictures, LargeWordsFillTheWidthAtMost) {
    // The second segment goes on a line of its own below the tested one. The picture at 3 is from
    // the middle of the first, which lasts from 2 to 4.
    const auto speak = [&](const char* words, bool isLarge) {
        const auto segment = make<SubtitleSegment>(QString::fromLatin1(words), 2, 2, SubtitleSegmentBreakMode::auto_);
        segment->supersize = isLarge;
        std::vector segments{
            segment, make<SubtitleSegment>(u"while the others go home"_s, 4, 2, SubtitleSegmentBreakMode::breakLine)};
        const auto said = make<Subtitles>(segments, *subtitles);
        said->resolveBreakModes();
        element->additionalInfo->subtitles = said;
        return seen(3);
    };
    for (std::size_t i = 0; i < rawTexts(Effect()).size(); ++i) {
        subtitles->style->animationEffect = Effect(i);
        // Nothing is asked of creepingLine here.
        if (Effect(i) == Effect::creepingLine) continue;
        const QImage large = speak("stars", true);
        // Larger letters cover more pixels, so the same word has to have at least 1.8 times as
        // much red.
        EXPECT_GT(amount(large, spoken), 1.8 * amount(speak("stars", false), spoken)) << i;
        EXPECT_GT(amount(large.copy(0, 0, large.width(), large.height() / 2), spoken), amount(large, spoken) / 4)
            << i << ": in the middle, not at the foot of a wide page";
        const QImage wide = speak("shine over the quiet water", true);
        // Of 400 pixels this is 8, or 4 points, which is just the space between the box and the
        // side of the canvas. No letter may reach into it.
        const int edge = wide.width() / 50;
        EXPECT_EQ(amount(wide.copy(0, 0, edge, wide.height()), spoken), 0) << i;
        EXPECT_EQ(amount(wide.copy(wide.width() - edge, 0, edge, wide.height()), spoken), 0) << i;
    }
}

// An hour is as good as a minute.
TEST_F(SubtitlesPictures, AreThereInLongFilms) {
    for (const auto& segment : subtitles->segments) {
        // The whole speech moves by 50 minutes. The gaps between its words stay as they were, so
        // the breaks do not have to be settled again.
        segment->timestamp += 3000;
        segment->endTimestamp += 3000;
    }
    element->additionalInfo->subtitles = subtitles;
    for (const Effect effect : {Effect::twoLines, Effect::words, Effect::creepingLine}) {
        subtitles->style->animationEffect = effect;
        EXPECT_GT(amount(seen(3003.85), spoken), 0) << int(effect);
        // Nothing may be left at the time where the words stood before.
        EXPECT_EQ(amount(seen(3.85), spoken), 0) << int(effect);
    }
}

TEST_F(SubtitlesPictures, KeepToTheirBox) {
    const SubtitlesData& data = *element->subtitlesData();
    for (const char* id : {"Montserrat-ExtraBold", "Lobster"}) {
        element->item = font(id);
        for (const auto alignment : {NSTextAlignment::left, NSTextAlignment::center, NSTextAlignment::right}) {
            view->updateAlignment(alignment);
            // The picture itself is not needed. Taking it makes the layout catch up with the new
            // font and alignment before the frames are read.
            seen(0);
            ASSERT_EQ(data.subtitlePageFrames.size(), 2U);
            for (const auto& page : data.subtitlePages) {
                const CGRect frame = data.subtitlePageFrames.at(page->id);
                // The space left on either side inside the margins. It is 0 on the side that the
                // page is aligned to, and the same on both sides if it is centred.
                const double left = frame.minX() - subtitlesMargin;
                const double right = subtitlesBox.width - subtitlesMargin - frame.maxX();
                EXPECT_GE(std::min({left, right, frame.minY()}), -0.001);
                EXPECT_LE(frame.maxY(), subtitlesBox.height);
                EXPECT_NEAR(alignment == NSTextAlignment::left    ? left
                            : alignment == NSTextAlignment::right ? right
                                                                  : left - right,
                            0, 0.001);
                for (const auto& row : page->subtitleRows) {
                    // Where the word before ended: words in a row must not overlap, and the last
                    // one has to end where the row does, give or take 1.
                    double end = 0;
                    for (const auto& segment : row->segments) {
                        const CGRect word = data.subtitleFrames.at(segment->id);
                        EXPECT_GE(word.minX(), end);
                        end = word.maxX();
                    }
                    EXPECT_NEAR(end, data.subtitleRowFrames.at(row->id).width(), 1);
                }
            }
        }
    }
}

TEST_F(SubtitlesPictures, StandInTheOrderOfTheirLanguage) {
    // The second list has the places of the words in the first one, read from left to right. In
    // {4, 2, 3, 1, 0} the last word stands at the far left, while "New York" keeps its own order
    // inside a row that runs from the right. The last case begins with "New York" and still runs
    // from the right, so the first word alone does not decide.
    const struct {
        QStringList said;
        std::vector<int> fromLeft;
    } cases[]{
        {{u"we"_s, u"swim"_s, u"today"_s}, {0, 1, 2}},
        {{u"אנחנו"_s, u"שוחים"_s, u"היום"_s}, {2, 1, 0}},
        {{u"نحن"_s, u"في"_s, u"New"_s, u"York"_s, u"اليوم"_s}, {4, 2, 3, 1, 0}},
        {{u"she"_s, u"said"_s, u"שלום"_s, u"חברים"_s}, {0, 1, 3, 2}},
        {{u"New"_s, u"York"_s, u"היא"_s, u"עיר"_s, u"גדולה"_s}, {4, 3, 2, 0, 1}},
    };
    for (const auto& [said, fromLeft] : cases) {
        std::vector<Ref<SubtitleSegment>> words;
        // One word a second from 2 on, without breaks, so that they share a row and their places
        // can be compared.
        for (const QString& word : said)
            words.push_back(
                make<SubtitleSegment>(word, 2 + double(words.size()), 1, SubtitleSegmentBreakMode::noBreak));
        element->additionalInfo->subtitles = make<Subtitles>(words, *subtitles);
        seen(2.5);
        // Below 0, so that a first word at the very edge passes too. From then on it holds the
        // left side of the word before.
        double end = -1;
        for (const int place : fromLeft) {
            const CGRect word = element->subtitlesData()->subtitleFrames.at(words[std::size_t(place)]->id);
            EXPECT_GT(word.minX(), end) << said.join(u' ').toStdString();
            end = word.minX();
        }
    }
}

TEST_F(SubtitlesPictures, HaveSpacesWhereTheirLanguageHasThem) {
    const auto widthOf = [&](const QStringList& said) {
        std::vector<Ref<SubtitleSegment>> words;
        for (const QString& word : said)
            words.push_back(
                make<SubtitleSegment>(word, 2 + double(words.size()), 1, SubtitleSegmentBreakMode::noBreak));
        // The same long row stands below in each case, so that the widest row, and with it the
        // size of the letters, does not depend on the words that are measured.
        words.push_back(
            make<SubtitleSegment>(u"the longest row of them all"_s, 9, 1, SubtitleSegmentBreakMode::breakLine));
        element->additionalInfo->subtitles = make<Subtitles>(words, *subtitles);
        seen(2.5);
        const SubtitlesData& data = *element->subtitlesData();
        return data.subtitleRowFrames.at(data.subtitleRows.front()->id).width();
    };
    // Chinese is written without spaces, so two segments are as wide as one with the same signs.
    // English words need a gap between them.
    EXPECT_NEAR(widthOf({u"我们"_s, u"今天"_s}), widthOf({u"我们今天"_s}), 0.5);
    EXPECT_GT(widthOf({u"we"_s, u"swim"_s}), widthOf({u"weswim"_s}) + 2);
}

// Both clips are heard while one goes and the other one comes. Letters over letters could not be read.
TEST_F(SubtitlesPictures, OfTwoClipsTakeTurns) {
    for (std::size_t i = 6; i < subtitles->segments.size(); ++i) {
        // "until" now starts at 3.1, while the first clip goes on until 4.6, so for 1.5 seconds
        // both are speaking.
        subtitles->segments[i]->timestamp -= 1.5;
        subtitles->segments[i]->endTimestamp -= 1.5;
    }
    subtitles->segments[6]->customBreakMode = SubtitleSegmentBreakMode::breakPage;
    subtitles->resolveBreakModes();
    element->additionalInfo->subtitles = subtitles;
    std::vector<Named> pictures;
    for (std::size_t i = 0; i < rawTexts(Effect()).size(); ++i) {
        const auto effect = Effect(i);
        subtitles->style->animationEffect = effect;
        // From before the second clip begins until after the first one has ended.
        for (const double time : {2.6, 3.3, 3.7, 4.1, 4.5, 4.9}) {
            const QImage canvas = seen(time);
            const int height = canvas.height() / 2;
            pictures.push_back(
                {u"%1 %2"_s.arg(rawValue(effect)).arg(time), canvas.copy(0, height / 2, canvas.width(), height)});
        }
        std::size_t words = 0;
        double end = 0;
        for (const Ref<SubtitlesRow>& row : element->subtitlesData()->subtitleRows) {
            // A row may not start before the one ahead of it has ended, although the words in them
            // overlap in time.
            EXPECT_GE(row->startTimestamp, end) << int(effect);
            end = row->endTimestamp;
            // Taking turns must not squeeze a row until it merely flashes up.
            EXPECT_GT(end - row->startTimestamp, 0.29) << int(effect);
            words += row->segments.size();
        }
        // Nor may a word get lost on the way: the rows together still have all eleven.
        EXPECT_EQ(words, subtitles->segments.size()) << int(effect);
    }
    sheet("subtitles-in-turn", 6, pictures);
}
