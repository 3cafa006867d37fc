#include "platform/foundation/Format.h"

#include "platform/foundation/NumberTexts.h"

namespace {

struct Case {
    const char* text;
    std::vector<FormatArgument> arguments;
    const char* result;
};

void expectAll(const std::vector<Case>& cases) {
    for (const auto& [text, arguments, result] : cases) {
        EXPECT_EQ(format(text, arguments), QString::fromUtf8(result)) << text;
    }
}

TEST(Format, FillsWhatFitsAndNeverReadsWhatIsNotThere) {
    const LocaleOverride english("en_US");
    expectAll({
        {"Pages: %d of %lld", {3, 12}, "Pages: 3 of 12"},
        {"%2$@ by %1$@", {"Ann", "Sea"}, "Sea by Ann"},
        {"%@ and %@", {"a", "b", "c"}, "a and b"},
        {"50%% of %u", {8u}, "50% of 8"},
        {"100%%", {}, "100%"},
        {"nothing to fill", {1}, "nothing to fill"},
        {"100% sure", {}, "100% sure"},
        {"a lone %", {1}, "a lone %"},
        // Arguments that are missing or of another kind.
        {"Hello %@", {}, "Hello %@"},
        {"%2$@", {"only"}, "%2$@"},
        {"%s", {"text"}, "text"},
        {"%d pages", {"many"}, "many pages"},
        {"%@ of %05.1f", {7, 2.5}, "7 of 2.5"},
        {"%*d", {4, 2}, "4"},
        {"%99999999999999999999$@", {"a"}, "a"},
        // Sizes and signs.
        {"%05d|%-5d|%+d|% d|%.3d", {-42, 42, 42, 42, 7}, "-0042|42   |+42| 42|007"},
        {"%5.2f|%+.0f%%|%g|%e", {3.14159, 12.4, 0.0001, 1500.0}, " 3.14|+12%|0.0001|1.500000e+03"},
        {"%x %X %o %c %.1a", {255, 255, 8, 65, -0.5}, "ff FF 10 A -0x1.0p-1"},
        {"%d %u",
         {std::numeric_limits<std::int64_t>::min(), std::numeric_limits<std::uint64_t>::max()},
         "-9223372036854775808 18446744073709551615"},
    });
    EXPECT_LT(format("%999999999d", {1}).size(), 1000);
}

TEST(Format, WritesNumbersAsTheLocaleDoes) {
    const LocaleOverride russian("ru_RU");
    expectAll({{"%6.2f км", {1234.5}, "1234,50 км"}, {"%5.2f", {2.5}, " 2,50"}, {"%5.2f", {"два"}, "два"}});
    EXPECT_EQ(format("%.1f", {0.5}, Locale("en")), "0.5");
    EXPECT_EQ(format("%d", {2025}, Locale("ar_EG")), QString::fromUtf8("٢٠٢٥"));
}

TEST(NumberTexts, AreTheSameEverywhereWhereDataNeedsThem) {
    const LocaleOverride russian("ru_RU");
    EXPECT_EQ(fixed(0.125, 2), "0.12");
    EXPECT_EQ(fixed(-3, 1), "-3.0");
    EXPECT_EQ(fixed(12.6, 0, Sign::Always), "+13");
    EXPECT_EQ(fixed(-12.6, 0, Sign::Always), "-13");
    EXPECT_EQ(shortest(86400), "86400.0");
    EXPECT_EQ(shortest(0.35), "0.35");
    EXPECT_EQ(shortest(1e-7), "0.0000001");

    EXPECT_EQ(numberFromText(u"0.35"), 0.35);
    EXPECT_EQ(numberFromText(u"1e3"), 1000);
    for (const char* text : {"", " 1", "1 ", "0,35", "1x", "١", "nan", "-inf", "1e999"}) {
        EXPECT_EQ(numberFromText(QString::fromUtf8(text)), std::nullopt) << text;
    }
}

TEST(NumberTexts, SpeakThePersonsLanguage) {
    const auto all = [] {
        return QStringList{wholeNumberText(-1234.5),
                           wholeNumberText(-0.4),
                           decimalText(12345.67, 1),
                           percentText(0.125),
                           compactText(12345),
                           compactText(0, Sign::Always),
                           compactText(-1500000, Sign::Always),
                           durationText(300),
                           durationText(3725.9),
                           fileSizeText(999),
                           fileSizeText(999999),
                           fileSizeText(1550000)}
            .join(u'|');
    };
    {
        const LocaleOverride english("en_US");
        EXPECT_EQ(all(), "-1234|0|12,345.7|12%|12K|+0|-2M|05:00|62:05|999 bytes|1 MB|1.6 MB");
    }
    const LocaleOverride russian("ru_RU");
    EXPECT_EQ(all().replace(QChar(0xA0), u' '),
              QString::fromUtf8("-1234|0|12 345,7|12 %|12 тыс.|+0|-2 млн|05:00|62:05|999 байт|1 МБ|1,6 МБ"));
}

} // namespace
