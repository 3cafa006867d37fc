/*
 * Checks how VideoItem and Drawing are written as JSON, read back and copied, and how long a
 * trimmed video is. Most comparisons are made on the JSON text, where a member that was left out,
 * lost or changed shows at once. The two classes differ in sharing: a video is its own snapshot,
 * while a drawing's is looked at as an object with the same id.
 */
#include "Vantile/items/Drawing.h"
#include "Vantile/items/VideoItem.h"
#include "platform/foundation/Coder.h"
#include "platform/media/AVAsset.h"
#include "tests/support/SourceTree.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(Videos, leaveOutWhatIsUsual) {
    const auto video = make<VideoItem>(u"a.mov"_s);
    video->trimStartSeconds = 1.5;
    // Has no transition to belong to yet, so it must not appear in the JSON. Further down, with a
    // ripple set, it does.
    video->transitionAfterDuration = 2;
    EXPECT_EQ(encodeJSON(video),
              R"({"id":"videoItem","assetID":null,"videoName":"a.mov","collageInfo":null,"trimStartSeconds":1.5})");

    video->isPhoto = true;
    video->speed = 0.5;
    video->keepPitch = false;
    video->speedCurve = {{0, 1}, {1, 2}};
    video->speedCurvePresetID = u"custom"_s;
    video->trimDurationSeconds = 3;
    video->transitionAfter = ClipTransitionType::ripple;
    video->transitionAfterDuration = 0.5;
    video->placementNormFrame = CGRect(0.25, 0, 0.5, 1);
    video->placementTransform = CATransform3D::scale(2, 2, 1);
    const QByteArray text = encodeJSON(video);
    // The frame is written as origin and size, [[x, y], [width, height]].
    EXPECT_TRUE(text.contains(R"("transitionAfterType":"ripple","transitionAfterDuration":0.5,"placementNormFrame":)"
                              R"([[0.25,0],[0.5,1]])"));
    EXPECT_EQ(encodeJSON(decodeJSON<Ref<VideoItem>>(text)), text);

    const auto copy = video->copy(), other = video->copy();
    EXPECT_TRUE(copy->id.startsWith(u"videoItem-"));
    EXPECT_NE(copy->id, other->id);
    // The new id is the one difference from the source, so with it set back the texts have to be
    // equal.
    copy->id = video->id;
    EXPECT_EQ(encodeJSON(copy), text);
}

// Each optional member here has a wrong type, an unknown name or too few parts. They are dropped
// one by one and the rest is read; without a videoName there is no video at all.
TEST(Videos, readWhatCanBeRead) {
    const auto video = decodeJSON<Ref<VideoItem>>(
        R"({"id":"v","videoName":"a.mov","speed":"fast","keepPitch":3,"transitionAfterType":"explode",)"
        R"("transitionAfterDuration":null,"trimStartSeconds":"x","placementNormFrame":[1],"speedCurve":[{}]})");
    EXPECT_EQ(encodeJSON(video), R"({"id":"v","assetID":null,"videoName":"a.mov","collageInfo":null})");
    EXPECT_THROW(decodeJSON<Ref<VideoItem>>(R"({"id":"v"})"), DecodingError);
}

TEST(Videos, areAsLongAsTheirTrimsLeave) {
    const auto video = make<VideoItem>(u"evening.mov"_s);
    EXPECT_EQ(video->trimmedDuration().seconds(), 0) << "no folder yet";
    video->projectURL = QUrl::fromLocalFile(inSourceTree(u"resources/clips"_s));
    // The asset is made once and then handed out again.
    EXPECT_EQ(video->asset(), video->asset());
    struct Case {
        std::optional<double> start, duration;
        double expected;
    };
    // The clip lasts 6 s, and the result is the shorter of the wanted duration and what is left
    // after the start: from 2.5 that is 3.5, even if 30 is asked for. A start past the end leaves
    // 0, one below 0 counts as 0, and a duration of 0 counts as none. Naming Case once gives the
    // whole list its type.
    for (const auto& [start, duration, expected] :
         {Case{{}, {}, 6}, {2.5, {}, 3.5}, {2.5, 3, 3}, {2.5, 30, 3.5}, {12, {}, 0}, {-4, {}, 6}, {{}, 0, 6}}) {
        video->trimStartSeconds = start;
        video->trimDurationSeconds = duration;
        EXPECT_EQ(video->trimmedDuration(), CMTime::fromSeconds(expected, 1000))
            << start.value_or(0) << duration.value_or(0);
    }
}

// Unlike copy(), these two return the same object, so a change made through one element is seen by
// the others.
TEST(Videos, areSharedByElements) {
    const auto video = make<VideoItem>(u"a.mov"_s);
    EXPECT_EQ(video->duplicate(), video);
    EXPECT_EQ(video->snapshot(), video);
}

TEST(DrawingItems, keepTheirStrokes) {
    const PKDrawing strokes({{{PKInkType::pen, UIColor(1, 0, 0)}, {{{1, 2}, 3}, {{4, 5}, 6}}}});
    // The comma in the pattern makes it match the id's value and not the member called "drawing",
    // which is followed by a colon.
    const auto drawing =
        decodeJSON<Ref<Drawing>>(encodeJSON(make<Drawing>(strokes)).replace("\"drawing\",", "\"mine\","));
    EXPECT_EQ(drawing->id, u"mine");
    EXPECT_EQ(drawing->drawing.get(), strokes);

    const auto copy = drawing->copy();
    // A copy goes back to the usual id, whereas the snapshot below keeps "mine".
    EXPECT_EQ(copy->id, u"drawing");
    // Emptying the copy must leave the strokes of the source alone.
    copy->drawing = PKDrawing();
    EXPECT_EQ(drawing->drawing.get(), strokes);
    EXPECT_EQ(as<Drawing>(drawing->snapshot())->id, u"mine");
    EXPECT_THROW(decodeJSON<Ref<Drawing>>(R"({"id":"drawing"})"), DecodingError);
}
