/*
 * Checks the rows of the layer list against the tree of the page. A minimized copy of the root
 * group gives the rows and turns a drag or a key press into a position, which page->moveItem()
 * then applies to the page itself. The tests drive this round trip and compare the new list with
 * rows worked out separately. Groups have generated ids, so the fixture maps them to names to make
 * rows readable.
 */
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "platform/foundation/UndoManager.h"
#include "tests/document/Pages.h"
#include "tests/support/TestClock.h"

#include <algorithm>
#include <set>

using namespace Qt::StringLiterals;

namespace {

// "a [b c] d [] (e) f": two elements in a group, an empty group, a folded one.
class LayerList : public testing::Test {
protected:
    // New entries go in at the front, so the page is built from the last row to the first. The
    // undo manager comes last, which leaves the building itself out of what can be undone.
    LayerList() {
        const auto element = [](const char* name) {
            const auto model = makePhoto({0.2, 0.3, 0.3, 0.1});
            model->id = QString::fromUtf8(name);
            return model;
        };
        const auto group = [&](const char* name, const std::vector<Ref<EditorPreviewModel>>& models) {
            const auto added = addGroup(*page, QString::fromUtf8(name), {});
            for (const auto& model : models)
                page->addModel(model, added);
            names[added->id] = QString::fromUtf8(name);
            return added;
        };
        page->addModel(element("f"));
        group("folded", {element("e")})->additionalInfo->isExpanded = false;
        group("empty", {});
        page->addModel(element("d"));
        group("open", {element("c"), element("b")});
        page->addModel(element("a"));
        page->setBackdropModel(element("backdrop"));
        page->setBackground(element("background"));
        page->undoManager = make<UndoManager>();
    }

    Ref<EditorGroupModel> list() const { return page->rootGroup->minimizedCopy(CMTime::zero, false); }
    QString text(const std::vector<QString>& rows) const {
        QStringList words;
        for (const QString& row : rows)
            words += names.contains(row) ? names.at(row) : row;
        return words.join(u' ');
    }

    TestClock clock;
    std::map<QString, QString> names;
    const Ref<EditorModel> page = make<EditorModel>();
};

TEST_F(LayerList, EveryRowLandsWhereTheListShowedIt) {
    const std::vector<QString> rows = list()->rows();
    ASSERT_EQ(text(rows), u"a open b c d empty folded f background backdrop");
    // Background and backdrop are the last two rows and stay there, so 8 of the 10 rows are
    // dragged, though all 10 serve as destinations.
    const int movable = int(rows.size()) - 2;

    std::set<std::pair<QString, QString>> results;
    for (int source = 0; source < movable; ++source) {
        for (int destination = 0; destination < int(rows.size()); ++destination) {
            for (const bool upward : {false, true}) {
                const QString moved = rows[std::size_t(source)];
                SCOPED_TRACE(text({moved}).toStdString() + " to row " + std::to_string(destination) +
                             (upward ? " upwards" : " downwards"));
                const auto before = list();
                // Both questions go to the same copy, taken before the move. Dragging a from row 0
                // to row 2 gives open b a c d: it lands inside the open group.
                const auto position = before->dropPosition(source, destination, upward);
                const int shown = before->row(position, moved);

                // The table moves the row; a folder then gathers its children.
                std::vector<QString> expected = rows;
                expected.erase(expected.begin() + source);
                expected.insert(expected.begin() + shown, moved);
                const auto folder = before->childGroup(moved);
                // The folder comes from the minimized copy, so a folded one brings no children
                // along: its e is in no row.
                if (folder) {
                    std::erase_if(expected, [&](const QString& row) { return folder->treeContains(row); });
                    expected.insert(std::ranges::find(expected, moved) + 1, folder->tree->begin(), folder->tree->end());
                } else {
                    // From below it goes into an empty folder, in front of which it would lie otherwise.
                    const bool goesIn =
                        upward && destination < source && text({rows[std::size_t(destination)]}) == u"empty";
                    // Rows 8 and 9 clamp to 7, the last place above the background. Among the
                    // elements only f lies below the empty group: dropped upwards on row 5 it is
                    // shown at 6, inside.
                    EXPECT_EQ(shown, std::min(destination, movable - 1) + goesIn);
                }

                page->moveItem(moved, position);
                EXPECT_EQ(text(list()->rows()), text(expected));
                if (source == destination) EXPECT_EQ(list()->rows(), rows);
                results.emplace(moved, page->rootGroup->description());
                clock.advance(0);
                page->undoManager->undo();
                ASSERT_EQ(list()->rows(), rows);
            }
        }
    }
    // Each element finds the end of the open group as well as the place after it, and the inside of the empty one.
    const auto placesOf = [&](const char* name) {
        return std::ranges::count(results, QString::fromUtf8(name), &std::pair<QString, QString>::first);
    };
    // Without a, the root has 5 entries and thus 6 places, the open group 3 and the empty one 1,
    // together 10; the same goes for f. Without b they are 7, 2 and 1. The folded group takes
    // nothing in.
    EXPECT_EQ(placesOf("a"), 10);
    EXPECT_EQ(placesOf("f"), 10);
    EXPECT_EQ(placesOf("b"), 10);
}

TEST_F(LayerList, AKeyCarriesARowThroughTheFoldersAndBack) {
    // Reads the page itself and not the list, so the e in the folded group shows as well.
    const auto shown = [&] {
        QStringList words;
        for (const QString& entry : page->rootGroup->previewTree) {
            const auto folder = page->rootGroup->childGroup(entry);
            words += folder ? u"(%1)"_s.arg(text(folder->tree)) : entry;
        }
        return words.join(u' ');
    };
    const auto go = [&](const QString& moved, bool isUp) {
        const auto position = list()->nextPosition(moved, isUp);
        if (position) page->moveItem(moved, *position);
        return position.has_value();
    };
    // The ten places in the order in which a passes them: it enters the open and the empty group
    // and skips over the folded one.
    QStringList wanted{u"a (b c) d () (e) f"_s, u"(a b c) d () (e) f"_s, u"(b a c) d () (e) f"_s,
                       u"(b c a) d () (e) f"_s, u"(b c) a d () (e) f"_s, u"(b c) d a () (e) f"_s,
                       u"(b c) d (a) (e) f"_s,  u"(b c) d () a (e) f"_s, u"(b c) d () (e) a f"_s,
                       u"(b c) d () (e) f a"_s};
    // At the last place nextPosition() gives nothing and the page stays as it is. Reversing the
    // list then lets the way up start from where the way down ended.
    for (const bool isUp : {false, true}) {
        for (const QString& each : wanted) {
            EXPECT_EQ(shown(), each);
            EXPECT_EQ(go(u"a"_s, isUp), each != wanted.back());
        }
        std::ranges::reverse(wanted);
    }
    const QString open = page->rootGroup->groups->back()->id;
    EXPECT_EQ(names[open], u"open");
    EXPECT_TRUE(go(open, false));
    EXPECT_TRUE(go(open, false));
    EXPECT_EQ(shown(), u"a d () (b c) (e) f") << "a folder goes past the others";
}

TEST_F(LayerList, LeavesOutWhatIsFoldedOrNotToBeSeen) {
    const auto at = [&](double seconds) {
        return text(page->rootGroup->minimizedCopy(CMTime::fromSeconds(seconds, 1000), true)->rows());
    };
    for (const auto& model : page->previewModels.get())
        model->additionalInfo->endTime = CMTime(2, 1);
    page->rootGroup->previewModel(u"a"_s)->additionalInfo->endTime = CMTime(9, 1);
    EXPECT_EQ(at(1), u"a open b c d empty folded f background backdrop");
    for (const auto& model : page->previewModels.get())
        model->additionalInfo->startTime = CMTime(1, 1000);
    EXPECT_EQ(at(0), at(1)) << "what begins with the film is there when it is played from the start";
    // After 5 seconds a is the only movable element still running. Groups whose elements have all
    // ended go with them, while the empty one, which had none to lose, stays.
    EXPECT_EQ(at(5), u"a empty background backdrop");

    const auto copy = list();
    EXPECT_EQ(copy->originalGroup, page->rootGroup.get());
    // The models in the copy keep pointing to the group of the page, not to the copy.
    EXPECT_EQ(copy->previewModels->front()->group, Weak<EditorGroupModel>(page->rootGroup.get()));
    EXPECT_EQ(copy->rowIndices(copy->rows()[1]), (std::vector{1, 2, 3}));
    EXPECT_EQ(copy->rowIndices(u"e"_s), std::nullopt);
}

} // namespace
