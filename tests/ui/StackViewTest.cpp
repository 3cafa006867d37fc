/*
 * Checks the frames that a stack view gives to its views and the size it asks for itself. Boxes
 * with pinned sizes go into a stack, the stack is laid out, and the resulting frames or sizes are
 * compared with numbers worked out by hand. Layout has to be asked for before frames are read,
 * since changing a property is not enough to move the views. A last test checks that a label's
 * measured width and height agree.
 */
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIStackView.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

using Stack = UIStackView;

// A size of zero or less leaves that side without a pin, so the stack is free to choose it.
Ref<UIView> box(double width, double height) {
    const auto view = make<UIView>();
    if (width > 0) view->pin(Anchor::width, width);
    if (height > 0) view->pin(Anchor::height, height);
    return view;
}

std::vector<CGRect> frames(const Stack& stack) {
    std::vector<CGRect> result;
    for (const auto& view : stack.arrangedSubviews()) {
        // Hidden views are left out, so the expected lists are shorter than the list of arranged
        // views when one is hidden.
        if (!view->isHidden()) result.push_back(view->frame());
    }
    return result;
}

} // namespace

// Stands outside the unnamed namespace so that googletest can find it by the argument's type and
// print four numbers when a comparison fails.
std::ostream& operator<<(std::ostream& out, const CGRect& rect) {
    return out << rect.minX() << ' ' << rect.minY() << ' ' << rect.width() << ' ' << rect.height();
}

TEST(StackViewTest, viewsShareTheRoom) {
    struct Case {
        const char* name;
        std::function<void(Stack&)> change;
        std::vector<CGRect> expected;
    };
    // Two gaps of 10 leave 280 of the 300 points. The last view gets 280 - 50 - 20 = 210, or the
    // stretched first one 280 - 20 - 30 = 230. Equal parts are 93.33 wide, with their edges
    // rounded to half points: the middle one runs from 103.5 to 196.5, so it is 93 wide and its
    // neighbours 93.5.
    const Case cases[] = {
        {"the last one fills", [](Stack&) {}, {{0, 0, 50, 100}, {60, 0, 20, 100}, {90, 0, 210, 100}}},
        {"one takes the rest",
         [](Stack& stack) { stack.setStretchedSubview(stack.arrangedSubviews()[0]); },
         {{0, 0, 230, 100}, {240, 0, 20, 100}, {270, 0, 30, 100}}},
        {"equal parts",
         [](Stack& stack) { stack.setDistribution(Stack::Distribution::fillEqually); },
         {{0, 0, 93.5, 100}, {103.5, 0, 93, 100}, {206.5, 0, 93.5, 100}}},
        {"hidden ones take no room",
         [](Stack& stack) { stack.arrangedSubviews()[1]->setHidden(true); },
         {{0, 0, 50, 100}, {60, 0, 240, 100}}},
        {"margins, a gap of its own, and the middle",
         [](Stack& stack) {
             // The margins leave 260 by 80. With gaps of 0 and 10 the last view gets 260 - 50 - 20
             // - 10 = 180, and a height of 40 is centred at y 10 + 20 = 30.
             stack.setLayoutMargins({10, 20, 10, 20});
             stack.setCustomSpacing(0, *stack.arrangedSubviews()[0]);
             stack.setAlignment(Stack::Alignment::center);
         },
         {{20, 30, 50, 40}, {70, 30, 20, 40}, {100, 30, 180, 40}}},
        {"a column",
         [](Stack& stack) {
             // Two heights of 40 and two gaps of 10 use up all 100 points, so the last view is
             // left with a height of 0. Trailing puts the right edges at 300.
             stack.setAxis(Stack::Axis::vertical);
             stack.setAlignment(Stack::Alignment::trailing);
         },
         {{250, 0, 50, 40}, {280, 50, 20, 40}, {270, 100, 30, 0}}},
    };
    for (const Case& each : cases) {
        const auto stack = make<Stack>(std::vector{box(50, 40), box(20, 40), box(30, 40)});
        stack->setFrame({0, 0, 300, 100});
        stack->setSpacing(10);
        each.change(*stack);
        stack->layoutIfNeeded();
        EXPECT_EQ(frames(*stack), each.expected) << each.name;
    }
}

// A row of cells in a scroll view is as wide as what it shows, and whoever is pinned to it follows.
TEST(StackViewTest, growsWithItsViews) {
    const auto page = make<UIView>(CGRect(0, 0, 390, 100));
    const auto label = make<UILabel>();
    const auto row = make<Stack>(std::vector<Ref<UIView>>{box(60, 60), box(60, 60), label});
    page->addSubview(row);
    // Only its corner is pinned, so the row's width has to come from its views.
    row->pin(Anchor::left);
    row->pin(Anchor::top);
    const auto width = [&] {
        page->layoutIfNeeded();
        return row->frame().width();
    };
    EXPECT_EQ(width(), 120);
    label->setText(u"More"_s);
    EXPECT_EQ(width(), 120 + label->intrinsicContentSize().width);
    row->arrangedSubviews()[0]->setHidden(true);
    label->setHidden(true);
    EXPECT_EQ(width(), 60);
    // The first pin of a box is its width, as box() pins that first. The row must notice a change
    // made to the pin itself.
    row->arrangedSubviews()[1]->pins()[0]->setConstant(80);
    EXPECT_EQ(width(), 80);
    row->arrangedSubviews()[1]->removeFromSuperview();
    // Leaving the superview also takes the view off the arranged list. The two that remain are
    // both hidden, hence the width of 0.
    EXPECT_EQ(row->arrangedSubviews().size(), 2u);
    EXPECT_EQ(width(), 0);
}

TEST(StackViewTest, aColumnInARowAsksForTheWidthOfItsViews) {
    const auto column = make<Stack>(std::vector{box(50, 20), box(80, 20)});
    column->setAxis(Stack::Axis::vertical);
    // Across its axis a column asks for the widest view, max(50, 80), and along it for the sum, 20
    // + 20.
    EXPECT_EQ(column->intrinsicContentSize(), (CGSize{80, 40}));
    const auto row = make<Stack>(std::vector<Ref<UIView>>{column, box(44, 44)});
    // Otherwise the last view, the box, would take the spare room; now the column gets 300 - 44 =
    // 256.
    row->setStretchedSubview(column);
    row->setFrame({0, 0, 300, 44});
    row->layoutIfNeeded();
    EXPECT_EQ(frames(*row), (std::vector<CGRect>{{0, 0, 256, 44}, {256, 0, 44, 44}}));
}

TEST(StackViewTest, aLabelHasRoomForItsOwnText) {
    const auto label = make<UILabel>();
    label->setFont(UIFont::system(17, UIFont::Weight::semibold));
    label->setNumberOfLines(0);
    for (int number = 0; number < 200; ++number) {
        label->setText(QString::number(number));
        const CGSize size = label->intrinsicContentSize();
        // Given exactly the width it asked for, the text must still fit in the same number of
        // lines. A width rounded down a little would wrap it and raise the height; many numbers
        // are tried because their widths differ.
        EXPECT_EQ(label->intrinsicHeight(size.width), size.height) << number;
    }
}
