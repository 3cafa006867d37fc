/*
 * Checks that identifiers are upper-case version 4 UUIDs, differ over a thousand draws and depend
 * on the seed of the random number generator.
 */
#include "platform/foundation/UUID.h"

#include "platform/foundation/Random.h"

#include <QRegularExpression>

#include <set>

using namespace Qt::StringLiterals;

namespace {

TEST(UUID, IsUniqueWellFormedAndRepeatsForTheSameSeed) {
    const QRegularExpression form(u"^[0-9A-F]{8}-[0-9A-F]{4}-4[0-9A-F]{3}-[89AB][0-9A-F]{3}-[0-9A-F]{12}$"_s);
    std::set<QString> all;
    for (int index = 0; index < 1000; ++index) {
        const QString text = uuidString();
        EXPECT_TRUE(form.match(text).hasMatch()) << text.toStdString();
        all.insert(text);
    }
    EXPECT_EQ(all.size(), 1000u);

    SystemRandomNumberGenerator::seed(7);
    const QString first = uuidString();
    EXPECT_NE(uuidString(), first);
    // Seeding with 7 again restarts the sequence, so the first text returns although another was
    // drawn since.
    SystemRandomNumberGenerator::seed(7);
    EXPECT_EQ(uuidString(), first);
}

} // namespace
