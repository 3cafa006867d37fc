#include "platform/media/AVMutableComposition.h"
#include "tests/media/Clips.h"

namespace {

struct Piece {
    double from, length, sourceFrom, sourceLength;

    bool operator==(const Piece&) const = default;
};

void PrintTo(const Piece& piece, std::ostream* out) {
    *out << piece.sourceFrom << "+" << piece.sourceLength << " at " << piece.from << "+" << piece.length;
}

// A source of -1 is a gap.
std::vector<Piece> pieces(const AVAssetTrack& track) {
    std::vector<Piece> result;
    for (const AVCompositionTrackSegment& segment : track.segments()) {
        const auto& [source, target] = segment.timeMapping;
        result.push_back({target.start.seconds(), target.duration.seconds(),
                          segment.isEmpty() ? -1 : source.start.seconds(),
                          segment.isEmpty() ? -1 : source.duration.seconds()});
    }
    return result;
}

CMTimeRange range(double start, double duration) {
    return {CMTime::fromSeconds(start, 1000), CMTime::fromSeconds(duration, 1000)};
}
CMTime time(double seconds) {
    return CMTime::fromSeconds(seconds, 1000);
}

class Composition : public testing::Test {
protected:
    const Clips clips;
    const Ref<AVURLAsset> film = make<AVURLAsset>(clips.film("film.mov", 10, 1));
    const Ref<AVAssetTrack> source = videoTrack(*film);
    const Ref<AVMutableComposition> composition = make<AVMutableComposition>();
    const Ref<AVMutableCompositionTrack> track = composition->addMutableTrack(AVMediaType::video);
};

} // namespace

TEST_F(Composition, PiecesGoWhereTheyAreInserted) {
    track->insertTimeRange(range(1, 4), *source, CMTime::zero);
    track->insertTimeRange(range(5, 2), *source, time(4));
    EXPECT_EQ(pieces(*track), (std::vector<Piece>{{0, 4, 1, 4}, {4, 2, 5, 2}}));
    // In the middle of a piece: its rest is pushed away.
    track->insertTimeRange(range(8, 1), *source, time(1));
    EXPECT_EQ(pieces(*track), (std::vector<Piece>{{0, 1, 1, 1}, {1, 1, 8, 1}, {2, 3, 2, 3}, {5, 2, 5, 2}}));
    // Beyond the end, and longer than the source.
    track->insertTimeRange(range(9, 100), *source, time(8));
    EXPECT_EQ(pieces(*track).back(), (Piece{8, 1, 9, 1}));
    EXPECT_EQ(pieces(*track)[4], (Piece{7, 1, -1, -1}));
    EXPECT_EQ(composition->duration(), time(9));

    const std::vector<Piece> before = pieces(*track);
    EXPECT_THROW(track->insertTimeRange(range(11, 1), *source, CMTime::zero), Error);
    EXPECT_EQ(pieces(*track), before);
}

TEST_F(Composition, OnlyTheScaledRangeChangesItsPace) {
    track->insertTimeRange(range(0, 4), *source, CMTime::zero);
    track->insertTimeRange(range(6, 2), *source, time(4));
    track->scaleTimeRange(range(0, 4), time(2));
    EXPECT_EQ(pieces(*track), (std::vector<Piece>{{0, 2, 0, 4}, {2, 2, 6, 2}}));
    EXPECT_EQ(track->segments()[0].timeMapping.target, range(0, 2));
    // Part of a piece that is fast already.
    track->scaleTimeRange(range(1, 1), time(4));
    EXPECT_EQ(pieces(*track), (std::vector<Piece>{{0, 1, 0, 2}, {1, 4, 2, 2}, {5, 2, 6, 2}}));
}

TEST_F(Composition, WhatIsRemovedLeavesNoGap) {
    track->insertTimeRange(range(0, 6), *source, time(2));
    track->removeTimeRange(range(3, 2));
    EXPECT_EQ(pieces(*track), (std::vector<Piece>{{0, 2, -1, -1}, {2, 1, 0, 1}, {3, 3, 3, 3}}));
    track->removeTimeRange(range(6, 5));
    EXPECT_EQ(track->timeRange(), range(0, 6));
    // Replacing a piece in place keeps the later ones where they are.
    track->removeTimeRange(range(2, 1));
    track->insertTimeRange(range(9, 1), *source, time(2));
    EXPECT_EQ(pieces(*track), (std::vector<Piece>{{0, 2, -1, -1}, {2, 1, 9, 1}, {3, 3, 3, 3}}));
    track->removeTimeRange(range(2, 4));
    EXPECT_TRUE(track->segments().empty());
}

TEST_F(Composition, APieceOfACompositionIsAPieceOfItsFiles) {
    track->insertTimeRange(range(0, 4), *source, CMTime::zero);
    track->scaleTimeRange(range(0, 4), time(8));
    track->insertTimeRange(range(9, 1), *source, time(8));
    const auto copy = make<AVMutableComposition>()->addMutableTrack(AVMediaType::video);
    copy->insertTimeRange(range(6, 3), *track, time(1));
    EXPECT_EQ(pieces(*copy), (std::vector<Piece>{{0, 1, -1, -1}, {1, 2, 3, 1}, {3, 1, 9, 1}}));
}

TEST_F(Composition, TracksKeepTheirNumbers) {
    EXPECT_EQ(track->trackID(), 1);
    EXPECT_EQ(composition->addMutableTrack(AVMediaType::audio, 1001)->trackID(), 1001);
    EXPECT_EQ(composition->addMutableTrack(AVMediaType::audio, 1001)->trackID(), 2);
    EXPECT_EQ(composition->mutableTrack(1), track);
    EXPECT_EQ(composition->tracks(AVMediaType::audio).size(), 2u);
    composition->removeTrack(track);
    EXPECT_EQ(composition->track(1), nullptr);
}
