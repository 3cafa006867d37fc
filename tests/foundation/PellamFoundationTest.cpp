/*
 * Checks three small helpers: a value held within a range, a list without repeats, and a time as
 * text. Each is given its edge cases, such as NaN.
 */
#include "PellamFoundation/Clamping.h"
#include "PellamFoundation/TimeText.h"
#include "PellamFoundation/Uniqued.h"

namespace {

TEST(Clamping, KeepsTheValueInItsRange) {
    Clamping<double> progress(1, {0, 1});
    for (const auto& [written, read] : {std::pair(0.5, 0.5), {1.5, 1.0}, {-0.2, 0.0}, {std::nan(""), 0.0}}) {
        progress = written;
        EXPECT_EQ(progress, read) << written;
    }
    // Later writes are pulled into the range, but a starting value outside it ends the program.
    EXPECT_DEATH(Clamping<int>(2, {0, 1}), "outside");
}

TEST(Uniqued, KeepsTheFirstOfEach) {
    EXPECT_EQ(uniqued(std::vector<QString>{"b", "a", "b", "c", "a"}), (std::vector<QString>{"b", "a", "c"}));
    // The function supplies the key to compare: 1 is the first odd and 2 the first even number, so
    // 3 and 4 are repeats.
    EXPECT_EQ(uniqued(std::vector{1, 2, 3, 4}, [](int each) { return each % 2 == 0; }), (std::vector{1, 2}));
}

TEST(TimeText, ShowsHundredthsAndLetsMinutesGrow) {
    // Hundredths are cut off, since rounding 59.999 would show 60 seconds. Yet 1.15 lies slightly
    // below its decimal value as a double and must not become 1.14. 4509.5 seconds are 75 minutes
    // and 9.5 seconds.
    const std::pair<double, const char*> times[] = {{0, "00:00.00 s"},      {1.15, "00:01.15 s"},
                                                    {59.999, "00:59.99 s"}, {4509.5, "75:09.50 s"},
                                                    {-1, "00:00.00 s"},     {std::nan(""), "00:00.00 s"}};
    for (const auto& [seconds, text] : times)
        EXPECT_EQ(timeText(seconds), text);
}

} // namespace
