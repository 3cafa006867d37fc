/*
 * Measures how long it takes to put up a screen of forty rows and then to change one of them.
 * TagsScreen reads the published vector and builds a TagRow for each Tag, so writing to the vector
 * is what sets an update going. The program then runs the two other measurements, and its exit
 * code is benchResult(), asked for last.
 */
#include "bench/declarative/CalendarStyles.h"
#include "bench/declarative/Reports.h"
#include "bench/support/Bench.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/MainLoop.h"
#include "platform/ui/UIWindow.h"

#include <QCoreApplication>

#include <cstdio>

using namespace Qt::StringLiterals;

namespace {

struct Tag {
    int id;
    QString name;
    int uses;
    bool operator==(const Tag&) const = default;
};

struct Tags : ObservableObject {
    Published<std::vector<Tag>> all;
};

// One HStack with a symbol, two texts and a spacer: these are the five nodes a row counts for.
struct TagRow {
    Tag tag;
    bool operator==(const TagRow&) const = default;
    View body() const {
        return HStack(8, {Symbol(u"tag"_s), Text(tag.name).lineLimit(1), Spacer(),
                          Text(QString::number(tag.uses)).font(Caption)});
    }
};

struct TagsScreen {
    Ref<Tags> tags;
    View body() const {
        return VStack(Leading, 4, {ForEach(tags->all.get(), [](const Tag& tag) { return TagRow{tag}; })});
    }
};

// 40 rows of five nodes each are 200 in sight.
void oneRowOfMany() {
    const auto tags = make<Tags>();
    std::vector<Tag> all;
    for (int i = 0; i < 40; ++i)
        all.push_back({i, u"A tag with the number %1"_s.arg(i), i * 37});
    tags->all = all;

    const auto window = make<UIWindow>();
    const double building = milliseconds([&] {
        // The turn ends with the lambda, so what its end sets off is inside the measured time.
        const MainLoop::Turn turn;
        window->setRootViewController(make<UIHostingController>(TagsScreen{tags}));
    });
    // Lives outside the lambda, so each run writes another number and the new Tag never equals the
    // one before.
    int round = 0;
    const double updating = milliseconds(
        [&] {
            const MainLoop::Turn turn;
            tags->all.modify([&](std::vector<Tag>& changed) { changed[20].name = QString::number(++round); });
        },
        30);
    std::printf("building a screen of 200 nodes %.2f ms, changing one row %.3f ms\n", building, updating);
    report("changing one row / building the screen", updating / building, 0.1, "x");
}

} // namespace

int main(int count, char** arguments) {
    const QCoreApplication application(count, arguments);
    oneRowOfMany();
    calendarStyles();
    reports();
    return benchResult();
}
