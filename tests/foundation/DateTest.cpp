#include "platform/foundation/Date.h"

namespace {

TEST(Date, ReadsTheBackendsFormsAndNoOthers) {
    struct {
        const char* text;
        std::optional<double> seconds;
    } const cases[] = {
        {"2001-01-01T00:00:00Z", 0},
        {"2025-03-01T09:30:00Z", 762'514'200},
        {"2025-03-01T12:30:00+03:00", 762'514'200},
        {"2025-03-01T04:00:00-05:30", 762'514'200},
        {"2025-03-01T09:30:00.250Z", 762'514'200.25},
        {"2024-02-29T00:00:00.5+00:00", 730'857'600.5},
        {"1969-12-31T23:59:59Z", -978'307'201},
        {"2025-03-01", {}},
        {"2025-03-01 09:30:00Z", {}},
        {"2025-03-01T09:30:00", {}},
        {"2025-03-01T09:30Z", {}},
        {"2025-03-01T09:30:00.Z", {}},
        {"2025-03-01T09:30:00+0300", {}},
        {"2025-03-01T09:30:00Zulu", {}},
        {"2025-02-29T00:00:00Z", {}},
        {"2025-03-01T24:00:00Z", {}},
        {"+025-03-01T00:00:00Z", {}},
        {"", {}},
    };
    for (const auto& [text, seconds] : cases) {
        const auto date = dateFromISO8601(QString(text));
        EXPECT_EQ(date ? std::optional(date->timeIntervalSinceReferenceDate) : std::nullopt, seconds) << text;
    }
}

TEST(Date, WritesWholeSecondsInUTCWithTheFractionCut) {
    EXPECT_EQ(iso8601Text({762'514'200}), "2025-03-01T09:30:00Z");
    EXPECT_EQ(iso8601Text({762'514'200.9}), "2025-03-01T09:30:00Z");
    EXPECT_EQ(iso8601Text({-978'307'200.5}), "1969-12-31T23:59:59Z");
    EXPECT_EQ(iso8601Text({1e300}), "9999-12-31T23:59:59Z");
    EXPECT_EQ(iso8601Text({-1e300}), "0000-01-01T00:00:00Z");
}

} // namespace
