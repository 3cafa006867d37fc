#include "platform/foundation/MemoryCache.h"

namespace {

QString keptOf(MemoryCache<int>& cache, const QString& keys) {
    QString kept;
    for (const QChar key : keys) {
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
        {"room for all", 10, 100, QStringLiteral("abcd")},
        {"count", 2, 100, QStringLiteral("ad")},
        {"cost", 10, 50, QStringLiteral("ad")},
        {"one costs more than all may", 10, 39, QStringLiteral("")},
    };
    for (const auto& expected : cases) {
        MemoryCache<int> cache(expected.count, expected.cost);
        cache.setObject(QStringLiteral("a"), 1, 10);
        cache.setObject(QStringLiteral("b"), 2, 10);
        EXPECT_EQ(cache.object(QStringLiteral("a")), 1);
        cache.setObject(QStringLiteral("c"), 3, 10);
        cache.object(QStringLiteral("a"));
        cache.setObject(QStringLiteral("d"), 4, 10);
        cache.setObject(QStringLiteral("d"), 5, 40);
        EXPECT_EQ(keptOf(cache, QStringLiteral("abcd")), expected.kept) << expected.name;
    }
}

} // namespace
