/*
 * Drives the undo manager through a small page of numbers and compares the page after each step
 * back or forth. An edit registers its inverse, and that inverse is itself an edit, so running it
 * during an undo registers what redo needs. Edits gather in an open step until a turn of the main
 * loop ends, the group is closed or an undo comes. The tests cover random edits, targets that are
 * gone, abandoned steps and held keys.
 */
#include "platform/foundation/UndoManager.h"

#include "platform/foundation/HeldKey.h"
#include "platform/foundation/MainLoop.h"

#include <random>

namespace {

// A small page whose edits each register their inverse, as restoring does.
struct Page : Object {
    explicit Page(Ref<UndoManager> undoManager)
        : undoManager(std::move(undoManager)) {}

    void set(std::size_t index, int value) {
        // The former value is captured before the assignment overwrites it. An index out of range
        // makes at() throw before anything is registered.
        undoManager->registerUndo(this, [index, former = elements.at(index)](Page& page) { page.set(index, former); });
        elements[index] = value;
    }
    void insert(std::size_t index, int value) {
        undoManager->registerUndo(this, [index](Page& page) { page.remove(index); });
        elements.insert(elements.begin() + static_cast<std::ptrdiff_t>(index), value);
    }
    void remove(std::size_t index) {
        undoManager->registerUndo(this,
                                  [index, former = elements.at(index)](Page& page) { page.insert(index, former); });
        elements.erase(elements.begin() + static_cast<std::ptrdiff_t>(index));
    }

    Ref<UndoManager> undoManager;
    std::vector<int> elements;
};

TEST(UndoManager, TakesTwoHundredRandomEditsBackAndForth) {
    const auto manager = make<UndoManager>();
    const auto page = make<Page>(manager);
    std::mt19937 random(5);
    // The limit must not be zero, as it divides; hence the edits below test for an empty page
    // first.
    const auto below = [&](std::size_t limit) { return static_cast<std::size_t>(random() % limit); };

    std::vector<std::vector<int>> states{page->elements};
    for (int edit = 0; edit < 200;) {
        {
            // One turn makes one step, however many of its one to five edits it holds. The scope
            // must end before the state is recorded.
            const MainLoop::Turn turn;
            for (std::size_t count = 1 + below(5); count > 0; --count, ++edit) {
                const std::size_t size = page->elements.size();
                if (size == 0 || below(2) == 0) {
                    page->insert(below(size + 1), edit);
                } else if (below(2) == 0) {
                    page->remove(below(size));
                } else {
                    page->set(below(size), edit);
                }
            }
        }
        states.push_back(page->elements);
    }
    // The second round shows that steps rebuilt by redo can be undone just like the original ones.
    for (int round = 0; round < 2; ++round) {
        for (std::size_t step = states.size() - 1; step > 0; --step) {
            manager->undo();
            ASSERT_EQ(page->elements, states[step - 1]);
        }
        EXPECT_FALSE(manager->canUndo());
        for (std::size_t step = 1; step < states.size(); ++step) {
            manager->redo();
            ASSERT_EQ(page->elements, states[step]);
        }
        EXPECT_FALSE(manager->canRedo());
    }
    manager->undo();
    EXPECT_TRUE(manager->canRedo());
    page->insert(0, -1);
    EXPECT_FALSE(manager->canRedo());
    // The step is still open: undoing closes it.
    manager->undo();
    EXPECT_EQ(page->elements, states[states.size() - 2]);
    manager->removeAllActions();
    EXPECT_FALSE(manager->canUndo() || manager->canRedo());
}

TEST(UndoManager, SkipsTargetsThatAreGoneAndLeavesNoEmptyStep) {
    const auto manager = make<UndoManager>();
    const auto page = make<Page>(manager);
    auto gone = make<Page>(manager);
    page->insert(0, 1);
    gone->insert(0, 1);
    manager->closeGroup();
    // This step holds nothing but an action of the page about to go. Undoing it uses the step up,
    // changes nothing and leaves no redo; the next undo then reaches the first step and skips its
    // dead half.
    gone->insert(0, 2);
    gone = nullptr;
    manager->undo();
    EXPECT_FALSE(manager->canRedo());
    manager->undo();
    EXPECT_TRUE(page->elements.empty());
    EXPECT_TRUE(manager->canRedo());
    EXPECT_FALSE(manager->canUndo());
}

TEST(UndoManager, WhatIsAbandonedLeavesAllStepsAsTheyWere) {
    const auto manager = make<UndoManager>();
    const auto page = make<Page>(manager);
    page->elements = {0};
    for (const int value : {1, 2}) {
        page->set(0, value);
        manager->closeGroup();
    }
    manager->undo();
    // Here the page holds 1, and redo would bring 2. The long step sets 3 and hides that redo;
    // abandoning it must restore both the 1 and the redo, and leave the undo to 0 in place.
    manager->beginLongStep();
    page->set(0, 3);
    EXPECT_FALSE(manager->canRedo());
    manager->abandonLongStep();
    EXPECT_EQ(page->elements.front(), 1);
    manager->redo();
    EXPECT_EQ(page->elements.front(), 2);
    manager->undo();
    manager->undo();
    EXPECT_EQ(page->elements.front(), 0);
}

TEST(UndoManager, TakesAHeldKeyBackAtOnce) {
    const auto manager = make<UndoManager>();
    const auto page = make<Page>(manager);
    page->elements = {0};
    // Repeats join the step before them even though each pass closes the group: the steps are 0 to
    // 1 and 1 to 4. One undo therefore goes from 4 straight to 1, and one redo returns to 4. The
    // key stays in scope until the group is closed.
    for (const auto& [value, repeats] : {std::pair(1, false), {2, false}, {3, true}, {4, true}}) {
        const HeldKey key(repeats);
        page->set(0, value);
        manager->closeGroup();
    }
    for (const int expected : {1, 0}) {
        manager->undo();
        EXPECT_EQ(page->elements.front(), expected);
    }
    for (const int expected : {1, 4}) {
        manager->redo();
        EXPECT_EQ(page->elements.front(), expected);
    }
}

} // namespace
