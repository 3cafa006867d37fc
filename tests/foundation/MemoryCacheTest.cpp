/*
 * Runs one fixed series of writes and reads against caches with different limits and checks which
 * keys survive. Reading counts as use, so the order of the calls decides what goes first.
 */
#include "platform/foundation/MemoryCache.h"

using namespace Qt::StringLiterals;

namespace {

QString keptOf(MemoryCache<int>& cache, const QString& keys) {
    QString kept;
    for (const QChar key : keys) {
        // This read changes the order of use as well, so call it after the steps under test.
        if (cache.object(key)) kept += key;
    }
    return kept;
}

TEST(MemoryCache, LetsTheLongestUnusedGoWhenThereAreTooManyOrTheyCostTooMuch) {
    const struct {
        const char* name;
        std::size_t count;
        std::int64_t cost;
        QString kept;
    } cases[] = {
        {"room for all", 10, 100, u"abcd"_s},
        {"count", 2, 100, u"ad"_s},
        {"cost", 10, 50, u"ad"_s},
        {"one costs more than all may", 10, 39, u""_s},
    };
    for (const auto& expected : cases) {
        MemoryCache<int> cache(expected.count, expected.cost);
        cache.setObject(u"a"_s, 1, 10);
        cache.setObject(u"b"_s, 2, 10);
        EXPECT_EQ(cache.object(u"a"_s), 1);
        cache.setObject(u"c"_s, 3, 10);
        cache.object(u"a"_s);
        cache.setObject(u"d"_s, 4, 10);
        // Raises the cost of `d` from 10 to 40. With a limit of 50 the sum would be 70, so `b` and
        // `c` go and `a`, read later, stays. With 39 even `d` alone is too much, and nothing
        // remains.
        cache.setObject(u"d"_s, 5, 40);
        EXPECT_EQ(keptOf(cache, u"abcd"_s), expected.kept) << expected.name;
    }
}

} // namespace
