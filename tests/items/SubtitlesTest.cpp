/*
 * Checks how timed words become rows and pages of subtitles, and how subtitles are stored, copied
 * and made from recognised speech. Most tests build Subtitles from a table of words;
 * resolveBreakModes() then settles each word's breakMode from the chosen mode, the pause before it
 * and the length of the row. rows() and makeSubtitlesPages() group the words by these modes, and
 * laidOut() or timed() turns the outcome into a short string to compare.
 */
#include "Vantile/subtitles/model/Subtitles.h"

#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/subtitles/model/SubtitlesRow.h"
#include "Vantile/subtitles/model/Transcription.h"
#include "platform/foundation/Coder.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

using enum SubtitleSegmentBreakMode;

namespace {

// One word of a test, with its times in seconds. chosen is what the person picked; auto_ leaves
// the break to the pause and the length.
struct Word {
    const char* text;
    double start;
    double end;
    SubtitleSegmentBreakMode chosen = auto_;
    bool supersize = false;
};

Ref<Subtitles> subtitles(const std::vector<Word>& words) {
    const auto subtitles = make<Subtitles>();
    for (const Word& word : words) {
        // The segment takes a start and a duration, hence the subtraction. The noBreak given here
        // is only a beginning, which resolveBreakModes() replaces where needed.
        const auto segment = make<SubtitleSegment>(word.text, word.start, word.end - word.start, noBreak);
        segment->customBreakMode = word.chosen;
        segment->supersize = word.supersize;
        subtitles->segments.push_back(segment);
    }
    // Comes after the loop, since a break depends on the words before it and on the choices set
    // above.
    subtitles->resolveBreakModes();
    return subtitles;
}

// "ab|cd/ef": a bar between the segments of a row, "/" between rows, "//" between pages; "*" marks an enlarged row.
QString laidOut(const std::vector<Ref<SubtitlesRow>>& rows, int maxRows) {
    QStringList pages;
    for (const auto& page : makeSubtitlesPages(rows, maxRows)) {
        QStringList lines;
        for (const auto& row : page->subtitleRows) {
            QStringList words;
            for (const auto& segment : row->segments)
                words.push_back(segment->substring);
            lines.push_back(words.join('|') + (row->supersize ? "*" : ""));
        }
        pages.push_back(lines.join('/'));
    }
    return pages.join("//");
}

// "ab 1-2, cd 2-3"
QString timed(const Ref<Subtitles>& subtitles) {
    // Four significant digits hide the rounding of sums: 0.30000000000000004 is written as 0.3.
    QStringList words;
    for (const auto& segment : subtitles->segments)
        words.push_back(u"%1 %2-%3"_s.arg(segment->substring)
                            .arg(segment->timestamp, 0, 'g', 4)
                            .arg(segment->endTimestamp, 0, 'g', 4));
    return words.join(", ");
}

} // namespace

TEST(Subtitles, breakWhereTheSpeakerPausesOrTheRowIsFull) {
    // Length counts the spaces between words: 10 + 1 + 9 = 20 characters fit in a row, and " x"
    // would make 22, so x begins the next one. The chosen noBreak gives a row of 21 and is still
    // obeyed.
    const struct {
        std::vector<Word> words;
        const char* expected;
    } cases[] = {
        {{{"Hello", 0, 0.5}, {"world", 0.52, 0.9}}, "Hello|world"},
        {{{"Hello", 0, 0.5}, {"world", 0.56, 0.9}}, "Hello/world"},
        {{{"Hello", 0, 0.5}, {"world", 1.5, 1.9}}, "Hello/world"},
        {{{"Hello", 0, 0.5}, {"world", 1.6, 1.9}}, "Hello//world"},
        // 0.05 and 1 s after the word, like the first ones at other places of the film, but rounded to a little more.
        {{{"Hello", 1, 2.01}, {"world", 2.06, 2.5}}, "Hello|world"},
        {{{"Hello", 1, 1.14}, {"world", 2.14, 2.5}}, "Hello/world"},
        {{{"0123456789", 0, 1}, {"012345678", 1, 2}, {"x", 2, 3}}, "0123456789|012345678/x"},
        // An emoji counts as one character, of however many units it is made.
        {{{"0123456789", 0, 1}, {"01234567👩‍👧", 1, 2}, {"x", 2, 3}}, "0123456789|01234567👩‍👧/x"},
        // What the person has chosen goes before the length, and a choice to go on joins without a space.
        {{{"0123456789", 0, 1}, {"0123456789x", 1, 2, noBreak}, {"b", 2, 3, breakLine}, {"c", 3, 4, breakPage}},
         "0123456789|0123456789x/b//c"},
        {{{"a", 0, 1}, {"BIG", 1, 2, noBreak, true}, {"b", 2, 3, noBreak}}, "a//BIG*//b"},
        {{{"a", 0, 1}, {"END", 1, 2, auto_, true}}, "a//END*"},
        {{}, ""},
    };
    // Two rows fit on a page here. An enlarged word gets a page of its own, even where it and the
    // word after it were told not to break. No words give no rows and so an empty string.
    for (const auto& [words, expected] : cases)
        EXPECT_EQ(laidOut(subtitles(words)->rows(), 2), QString(expected));
}

TEST(Subtitles, SentencesBeginAPageAndClausesARow) {
    const auto said = subtitles({{"We", 0, 0.2},
                                 {"are", 0.2, 0.4},
                                 {"here,", 0.4, 0.6},
                                 {"on", 0.6, 0.8},
                                 {"\u201cthe", 0.8, 1},
                                 {"beach.\u201d", 1, 1.2},
                                 {"Yes,", 1.2, 1.4},
                                 {"come!", 1.4, 1.6}});
    // The words follow each other without a gap, so no break comes from a pause. The row up to
    // “the is 20 characters long, so by length a new one would begin at beach.”; the result has no
    // break there, as the sense now decides. The closing quote after the full stop doesn't hide
    // the end of the sentence.
    said->breakBySense();
    QStringList seen;
    for (const auto& segment : said->segments)
        seen.append((segment->breakMode == breakPage   ? "//"
                     : segment->breakMode == breakLine ? "/"
                                                       : "") +
                    segment->substring);
    EXPECT_EQ(seen.join(' '), "We are here, /on \u201cthe beach.\u201d //Yes, come!");
}

// The gap left by a removed word is not taken for a short pause: "our" and "pond" stay in one row
// across 0.5 s, while 1.5 s without "long" starts a page. A break chosen on the removed word
// passes to the next one, and of two breaks the page wins over the row.
TEST(Subtitles, keepTheirLinesAndPagesWithoutAWord) {
    const struct {
        std::vector<Word> words;
        // Index into the segments. 0 and the last index are among the cases: the word that becomes
        // first begins without a break, and a break on a removed last word is gone.
        std::size_t removed;
        const char* expected;
    } cases[] = {
        {{{"our", 0, 0.5}, {"old", 0.5, 1}, {"pond", 1, 1.5}}, 1, "our|pond"},
        {{{"our", 0, 0.5}, {"long", 0.5, 2}, {"pond", 2, 2.5}}, 1, "our//pond"},
        {{{"Yes.", 0, 0.5}, {"Um", 0.5, 1, breakPage}, {"we", 1, 1.5}, {"do.", 1.5, 2}}, 1, "Yes.//we|do."},
        {{{"Yes,", 0, 0.5}, {"um", 0.5, 1, breakLine}, {"we", 1, 1.5}, {"do.", 1.5, 2}}, 1, "Yes,/we|do."},
        {{{"Plants need", 0, 2, breakPage}, {"Give them", 4, 6, breakPage}, {"water", 6, 8, breakLine}},
         1,
         "Plants need//water"},
        {{{"a", 0, 1}, {"BIG", 1, 1.5, auto_, true}, {"b", 1.5, 2}}, 1, "a/b"},
        {{{"um", 0, 1}, {"a", 1, 2}, {"b", 2, 3, breakPage}}, 0, "a//b"},
        {{{"a", 0, 1}, {"um", 1, 2, breakPage}}, 1, "a"},
    };
    for (const auto& [words, removed, expected] : cases) {
        const auto said = subtitles(words);
        // rows() follows without another resolveBreakModes(), so remove() itself has to leave the
        // modes settled.
        said->remove(*said->segments[removed]);
        EXPECT_EQ(laidOut(said->rows(), 2), QString(expected));
    }
}

TEST(Subtitles, fillPagesWithAsManyRowsAsTheEffectShows) {
    const auto shown = subtitles({{"a", 0, 1}, {"b", 1, 2, breakLine}, {"c", 2, 3, breakPage}, {"\n", 3, 4, noBreak}});
    EXPECT_EQ(laidOut(shown->rows(), 1), "a//b//c|\n");
    EXPECT_EQ(laidOut(shown->rows(), 2), "a/b//c|\n");
    // Without a limit even the page break before "c" gives no more than a new row.
    EXPECT_EQ(laidOut(shown->rows(), unlimitedRows), "a/b/c|\n");
    EXPECT_EQ(laidOut(shown->rowsPerSegment(), 2), "a/b//c/\n");
    // The single row leaves out the line feed but still ends at 4, where the line feed ends, and
    // not at 3 with "c".
    EXPECT_EQ(laidOut(shown->singleRow(), 1), "a|b|c");
    EXPECT_EQ(shown->singleRow().front()->endTimestamp, 4);
}

TEST(Subtitles, wordsThatOverlapShareTheirTime) {
    // a overlaps b and b overlaps c, so the three form one chain from 0 to 4, although a and c
    // don't touch. Each gets 4/3. d begins just when c ends and keeps its time.
    const auto shared = subtitles({{"a", 0, 2}, {"b", 1, 3}, {"c", 2.5, 4}, {"d", 4, 5}})->segments;
    // The list holds Refs, so the new times show in the segments of this copy.
    spreadOverlappingSegments(shared);
    const double expected[][2] = {{0, 4 / 3.0}, {4 / 3.0, 8 / 3.0}, {8 / 3.0, 4}, {4, 5}};
    for (std::size_t i = 0; i < shared.size(); ++i) {
        EXPECT_DOUBLE_EQ(shared[i]->timestamp, expected[i][0]);
        EXPECT_DOUBLE_EQ(shared[i]->endTimestamp, expected[i][1]);
    }
    // The overlap comes from rounding alone. Taken for a real one, it would give both words half
    // of 0 to 1, with the border at 0.5.
    const double rounded = 0.1 + 0.2; // a little more than 0.3
    const auto close = subtitles({{"a", 0, rounded}, {"b", 0.3, 1}});
    spreadOverlappingSegments(close->segments);
    EXPECT_EQ(timed(close), "a 0-0.3, b 0.3-1") << "these only follow each other";
}

TEST(Subtitles, findSegmentsByPlaceAndTime) {
    const auto all = subtitles({{"ab", 1, 2}, {"cd", 2, 3}});
    // The text is "ab cd". Offsets 0 to 2 belong to "ab", with its end, and 3 to 5 to "cd", where
    // 5 is the end of the text; 6 lies beyond it.
    for (int offset = 0; offset <= 6; ++offset) {
        const auto place = all->segmentAtUTF16Offset(offset);
        ASSERT_EQ(place.has_value(), offset < 6);
        if (!place) break;
        EXPECT_EQ(place->segment, all->segments[offset < 3 ? 0 : 1]);
        EXPECT_EQ(place->range, all->utf16Range(*place->segment));
    }
    EXPECT_EQ(all->segmentBefore(0.5), nullptr);
    EXPECT_EQ(all->segmentBefore(1.5), all->segments[0]);
    EXPECT_EQ(all->segmentBefore(2.5), nullptr);
    EXPECT_EQ(all->segmentBefore(3.5), all->segments[1]);
}

// An unknown break mode, a number for a flag and an unreadable style don't stop the reading; they
// give way to auto, false and the style NONE.
TEST(Subtitles, areStoredWithoutWhatFollowsFromTheRest) {
    const QByteArray old = R"({"final":true,"segments":[
        {"id":"1","substring":"Hello","timestamp":0,"endTimestamp":0.5},
        {"id":"2","substring":"world","timestamp":2,"endTimestamp":2.5,"customBreakMode":"sideways","oversize":3}
        ],"videoDuration":4,"style":"none at all"})";
    const auto read = decodeJSON<Ref<Subtitles>>(old);
    // The JSON holds no breakMode, so reading has to work it out: the pause from 0.5 to 2 is
    // longer than 1 s and starts a page.
    EXPECT_EQ(laidOut(read->rows(), 2), "Hello//world");
    EXPECT_EQ(read->style->name, "NONE");
    EXPECT_TRUE(read->style->highlightActiveWord);

    const Value written = readJSON(encodeJSON(read));
    EXPECT_EQ(writeJSON(written["segments"].entries()[1]),
              R"({"id":"2","substring":"world","timestamp":2,"endTimestamp":2.5,"customBreakMode":"auto",)"
              R"("oversize":false,"emphasize":false})");
    EXPECT_EQ(Coder::write(Coder::read<Ref<Subtitles>>(written)), written);

    // These members can't be done without, not even the timestamp inside a segment. The
    // replacement heeds case, so endTimestamp stays as it is.
    for (const char* key : {"final", "segments", "videoDuration", "timestamp"})
        EXPECT_THROW(decodeJSON<Ref<Subtitles>>(QByteArray(old).replace(key, "other")), DecodingError) << key;
}

TEST(Subtitles, copiesHaveWordsAndStyleOfTheirOwn) {
    const auto source = make<Subtitles>(subtitles({{"a", 0, 1}, {"b", 1, 2, breakPage}})->segments, 7);
    source->final = false;
    const auto copy = source->copy();
    EXPECT_FALSE(copy->final);
    // Changes go to the copy and the source is checked, which would show a segment or style shared
    // by both.
    copy->segments[0]->substring = QString("other");
    copy->style->name = QString("other");
    EXPECT_EQ(laidOut(source->rows(), 2), "a//b");
    EXPECT_NE(source->style->name, "other");
    EXPECT_EQ(copy->videoDuration, 7);
    EXPECT_EQ(copy->segments[1]->breakMode, breakPage);
}

TEST(Subtitles, areMadeOfWhatTheServiceHeard) {
    const auto reply = decodeJSON<SubtitlesApiResponse>(R"({"type":"openai","new":1,"response":{"language":"en",
        "task":"transcribe","duration":1,"text":"Hi there","words":[{"start":0,"end":0.4,"word":"Hi"},
        {"start":0.4,"end":0.4,"word":" there\n"}]}})");
    // The second word begins and ends at 0.4, so it takes half the time of the one before: 0 to
    // 0.4 is split at 0.2. The 7 becomes the video's duration, whatever the reply says of its own.
    const auto subtitles = makeSubtitles(*reply.response, 7);
    EXPECT_EQ(timed(subtitles), "Hi 0-0.2, there 0.2-0.4") << "words without a length begin earlier";
    EXPECT_TRUE(subtitles->final);
    EXPECT_EQ(subtitles->videoDuration, 7);

    // A reply may come without a response, but one that is there has to be complete.
    EXPECT_FALSE(decodeJSON<SubtitlesApiResponse>(R"({"type":"openai"})").response);
    EXPECT_THROW(decodeJSON<SubtitlesApiResponse>(R"({"type":"openai","response":{"language":"en"}})"), DecodingError);
    const auto allowance = decodeJSON<SubtitlesAvailableApiResponse>(R"({"remaining_total_use_count":3})");
    EXPECT_EQ(allowance.remainingTotalUseCount, 3);
    EXPECT_FALSE(allowance.type);
}

TEST(Subtitles, areMadeOfWhatThisComputerHeard) {
    // The words of the second part have no times, so they share the span from its start at 2 to
    // the next part at 4, 0.5 s each. The last part has no words and only marks that end. One
    // unfinished part makes the whole not final.
    const std::vector<SpeechResult> parts{{{{"one", 0.5, 0.25}, {"two", 1, 0.5}}, 0, true},
                                          {{{"a", 0, 0}, {"b", 0, 0}, {"c", 0, 0}, {"d", 0, 0}}, 2, false},
                                          {{}, 4, true}};
    const auto subtitles = makeSubtitles(parts, 5);
    EXPECT_EQ(timed(subtitles), "one 0.5-0.75, two 1-1.5, a 2-2.5, b 2.5-3, c 3-3.5, d 3.5-4")
        << "unfinished parts have their words evenly";
    EXPECT_FALSE(subtitles->final);

    // "two" has no length and begins 0.1 s earlier, for which there is room after "one" ends at 1.
    const std::vector<RecognizedText> texts{{" one ", 0.5, 1}, {"two", 2, 2}, {"three", 2, 2.05}};
    EXPECT_EQ(timed(makeSubtitles(texts, 5)), "one 0.5-1, two 1.9-2, three 2-2.05");
}
