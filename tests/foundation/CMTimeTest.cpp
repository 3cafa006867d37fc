#include "platform/foundation/CMTime.h"

#include "platform/foundation/Coder.h"
#include "platform/foundation/DecodingError.h"

#include <cmath>

namespace {

TEST(CMTime, AddsAndComparesExactlyAcrossScales) {
    const CMTime frame(1001, 30'000);
    CMTime sum = CMTime::zero;
    for (int i = 0; i < 30'000; ++i)
        sum = sum + frame;
    EXPECT_EQ(sum, CMTime(1001, 1));
    EXPECT_EQ(CMTime(1, 3) + CMTime(1, 6), CMTime(1, 2));
    EXPECT_EQ(CMTime(1, 2) - CMTime(3, 4), CMTime(-1, 4));
    EXPECT_LT(CMTime(333'333'333, 1'000'000'000), CMTime(1, 3));
    // No common multiple fits: the finer scale, to the nearest unit.
    EXPECT_EQ(CMTime(1, 1'000'000'007) + CMTime(1, 3), CMTime(333'333'337, 1'000'000'007));
    EXPECT_EQ(CMTime::fromSeconds(1.0 / 3, 600) * 3, CMTime(1, 1));
    EXPECT_EQ(CMTime(1, 1) * 0.25, CMTime(1, 4));
}

TEST(CMTime, WhatIsNoTimeStaysNone) {
    const CMTime huge(std::numeric_limits<qint64>::max(), 1);
    const CMTime lowest(std::numeric_limits<qint64>::min(), 600);
    EXPECT_TRUE((huge + huge).isPositiveInfinity());
    EXPECT_TRUE((lowest - huge).isNumeric() && (CMTime::zero - lowest).isNumeric());
    EXPECT_TRUE((CMTime::positiveInfinity + CMTime::zero).isPositiveInfinity());
    EXPECT_FALSE((CMTime::invalid + CMTime::zero).isValid() || (CMTime(5, -1) * 2).isValid());
    EXPECT_FALSE(CMTime::fromSeconds(NAN, 600).isValid() || CMTime::fromSeconds(1, 0).isValid());
    EXPECT_TRUE(std::isnan(CMTime::invalid.seconds()));
    EXPECT_LT(huge, CMTime::positiveInfinity);
}

TEST(CMTime, IsStoredAsItsTwoNumbers) {
    EXPECT_EQ(encodeJSON(CMTime(1001, 30'000)), R"({"value":1001,"timescale":30000})");
    const auto time = decodeJSON<CMTime>(R"({"value":1001,"timescale":30000})");
    EXPECT_EQ(time.value, 1001);
    EXPECT_EQ(time.timescale, 30'000);
    EXPECT_FALSE(decodeJSON<CMTime>(R"({"value":5,"timescale":0})").isValid());
    EXPECT_THROW(decodeJSON<CMTime>(R"({"value":5})"), DecodingError);
}

TEST(CMTimeRange, EndsBeforeItsEnd) {
    const CMTimeRange range{CMTime(1, 1), CMTime(2, 1)};
    EXPECT_TRUE(range.contains(CMTime(1, 1)) && range.contains(CMTime(2999, 1000)));
    EXPECT_FALSE(range.contains(CMTime(3, 1)) || range.contains(CMTime::invalid));
    EXPECT_TRUE(range.contains(CMTimeRange{CMTime(2, 1), CMTime(1, 1)}));
    EXPECT_FALSE(range.contains(CMTimeRange{CMTime(2, 1), CMTime(2, 1)}));
    EXPECT_EQ(range.intersection({CMTime(5, 2), CMTime(9, 1)}), (CMTimeRange{CMTime(5, 2), CMTime(1, 2)}));
    EXPECT_EQ(range.intersection({CMTime(3, 1), CMTime(9, 1)}), CMTimeRange());
}

} // namespace
