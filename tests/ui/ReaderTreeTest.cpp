/*
 * Checks what a screen reader is given for a small screen, and that its actions reach the views.
 * The fixture puts a button, a text field and a row of segments into a window and builds a reader
 * tree over it. The tests refresh that tree, compare the names it holds as one line of text, act
 * through an element and then look at the view or the tree again.
 */
#include "platform/ui/ReaderTree.h"

#include "platform/ui/ReaderText.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UISegmentedControl.h"
#include "platform/ui/UITextField.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

class ReaderTreeTest : public testing::Test {
protected:
    ReaderTreeTest() {
        screen.window().setRootViewController(controller);
        // The views are added from the bottom up, at 300, 200 and 100, so the expected “Go, Title,
        // Day, Night” follows their places and not the order of adding.
        const auto add = [this](const Ref<UIView>& view, double y) {
            view->setFrame({20, y, 200, 44});
            controller->view()->addSubview(view);
        };
        field->setAccessibilityLabel(u"Title"_s);
        add(row, 300);
        add(field, 200);
        add(button, 100);
    }
    // Whatever there is, in the order of reading, with a star at what is chosen.
    QString told() {
        tree.screenChanged();
        tree.answer();
        QStringList names;
        list(*tree.root(), names);
        return names.join(u", "_s);
    }
    // Refreshes first, so that the element is looked up in a tree that matches the present screen.
    ReaderElement& of(const UIView& view) {
        told();
        return *tree.of(view);
    }
    void press(ReaderElement& element) {
        element.doAction(QAccessibleActionInterface::pressAction());
        screen.wait(0.5);
    }

    ScreenDriver screen;
    const Ref<UIViewController> controller = make<UIViewController>();
    const Ref<UIButton> button = make<UIButton>(UIButtonConfiguration::plain(), u"Go"_s);
    const Ref<UITextField> field = make<UITextField>();
    const Ref<UISegmentedControl> row = make<UISegmentedControl>(QStringList{u"Day"_s, u"Night"_s});
    // Declared after screen, whose window it takes, and so destroyed before it.
    ReaderTree tree{nullptr, screen.window(), [](const CGRect& rect) {
                        return QRectF(rect.minX(), rect.minY(), rect.width(), rect.height()).toRect();
                    }};

private:
    // An element without a name is skipped, yet what lies below it is still visited; so Day and
    // Night are listed without an entry for their row.
    static void list(const ReaderElement& element, QStringList& names) {
        for (const ReaderElement* each : element.below) {
            if (!each->name.isEmpty()) names << each->name + QString::fromLatin1(each->state().selected ? "*" : "");
            list(*each, names);
        }
    }
};

} // namespace

TEST_F(ReaderTreeTest, thingsAreToldLineByLineAndChosenByName) {
    row->setSelectedSegmentIndex(0);
    EXPECT_EQ(told(), u"Go, Title, Day*, Night"_s);
    int changes = 0;
    row->on(UIControlEvents::valueChanged, [&] { ++changes; });
    press(*of(*row).below[1]);
    EXPECT_EQ(told(), u"Go, Title, Day, Night*"_s);
    EXPECT_EQ(changes, 1);
}

TEST_F(ReaderTreeTest, textsAreWrittenAndReadWithTheirCaret) {
    auto& text = dynamic_cast<ReaderText&>(of(*field));
    text.insertText(0, u"Good morning"_s);
    EXPECT_EQ(field->text(), u"Good morning"_s);
    EXPECT_EQ(text.cursorPosition(), 12);
    // Characters 5 to 12 are “morning”, which makes “Good night”; without 0 to 5, “night” is left,
    // and its five characters turn into five bullets below.
    text.replaceText(5, 12, u"night"_s);
    text.deleteText(0, 5);
    EXPECT_EQ(text.text(0, -1), u"night"_s);
    EXPECT_EQ(tree.focused(), &text);
    field->setSecureTextEntry(true);
    EXPECT_EQ(text.text(0, -1), QString(5, QChar(0x2022)));
}

TEST_F(ReaderTreeTest, anAlertHidesWhatLiesBehind) {
    const auto alert = make<UIAlertController>(u"Leave?"_s, QString(), UIAlertController::Style::alert);
    bool hasLeft = false;
    alert->addAction(
        make<UIAlertAction>(u"Yes"_s, UIAlertAction::Style::default_, [&](UIAlertAction&) { hasLeft = true; }));
    controller->present(alert, true);
    screen.wait(1);
    EXPECT_FALSE(told().contains(u"Go")) << told().toStdString();
    EXPECT_EQ(tree.root()->below.back()->name, u"Leave?"_s);
    press(of(*screen.find(u"Yes"_s)));
    screen.wait(1);
    EXPECT_TRUE(hasLeft);
    EXPECT_TRUE(told().startsWith(u"Go"));
}
