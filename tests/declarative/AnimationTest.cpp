/*
 * Checks animated changes of declarative views by stopping at chosen moments and measuring what is
 * on screen. Tests write to a shared observable Model, inside or outside withAnimation, let time
 * pass with wait, and compare the place with the one computed for that moment. Positions come from
 * the presentation layer, which holds the values on their way rather than the final ones; fading
 * and outlines are read from pixels. Most movements are linear over one second, so the expected
 * numbers are simple fractions of the distance.
 */
#include "tests/declarative/Screen.h"

using namespace Qt::StringLiterals;

namespace {

// Shared by tests that give the fields different meanings: other is a change without influence on
// the movement in one, and an offset, a tab index or a caption elsewhere.
struct Model : ObservableObject {
    Published<double> x = 0;
    Published<double> size = 40;
    Published<int> other = 0;
    Published<bool> isOpen = false;
};

class Stage : public Screen {
public:
    using Screen::Screen;

    // As it is seen at this moment.
    CGRect seen(const char* name) {
        // The layer itself would already report the end of a movement; its presentation tells
        // where the view is drawn now.
        const Ref<UIView> view = find(QString::fromUtf8(name));
        return view->layer()->presentation().value().frame();
    }
    double left(const char* name) { return seen(name).minX(); }
};

View box(const char* name) {
    return View(UIColor(1, 0, 0)).accessibilityLabel(QString::fromUtf8(name));
}

} // namespace

TEST(Animation, ChangesMoveFromWhatIsSeen) {
    const auto model = make<Model>();
    Stage stage(live([model] {
        return VStack(TopLeading, 0,
                      {box("moving").frame(40, 40).offset(model->x, 0), box("still").frame(model->size, 20)})
            .frame({.maxWidth = 390, .maxHeight = 844}, TopLeading);
    }));
    EXPECT_EQ(stage.left("moving"), 0);
    withAnimation(Animation::linear(1), [&] { model->x = 100; });
    // Nothing may have moved yet, since no time has passed since the block.
    EXPECT_EQ(stage.left("moving"), 0);
    stage.wait(0.5);
    EXPECT_NEAR(stage.left("moving"), 50, 2);
    // Another change on the way: from here on, and at once for what was written before the block.
    model->size = 60;
    // Starts from the 50 that is seen, not from the 100 that was aimed at: half a second later it
    // is at 25.
    withAnimation(Animation::linear(1), [&] { model->x = 0; });
    // The size was written outside the block, so it has to arrive at once, although the animated
    // change follows directly.
    EXPECT_EQ(stage.seen("still").width(), 60);
    EXPECT_NEAR(stage.left("moving"), 50, 2);
    stage.wait(0.5);
    EXPECT_NEAR(stage.left("moving"), 25, 2);
    // What has nothing to do with it lets it go on.
    model->other = 1;
    stage.wait(0.25);
    // The second movement has run 0.75 of its second: 50 * (1 - 0.75) = 12.5. Had the unrelated
    // change started it anew, the value would differ.
    EXPECT_NEAR(stage.left("moving"), 12.5, 2);
    // Without an animation it jumps.
    model->x = 30;
    // Zero seconds, yet needed: it lets the pending change be applied.
    stage.wait(0);
    EXPECT_EQ(stage.left("moving"), 30);
}

TEST(Animation, AValueBringsItsOwn) {
    const auto model = make<Model>();
    Stage stage(live([model] {
        const double x = model->x;
        const auto row = [x, model](const char* name, double delay) {
            // The animation is tied to x. The offset also depends on other, but a change of that
            // alone has to jump.
            return box(name).frame(40, 40).offset(x + model->other, 0).animation(Animation::linear(1).after(delay), x);
        };
        return VStack(Leading, 0, {row("first", 0), row("second", 0.5), box("plain").frame(40, 40).offset(x, 0)})
            .frame(390, 844, TopLeading);
    }));
    model->x = 100;
    // The first row has run 0.75 of its second and is at 75. The second waited for 0.5, has run
    // 0.25 and is at 25.
    stage.wait(0.75);
    EXPECT_NEAR(stage.left("first"), 75, 2);
    EXPECT_NEAR(stage.left("second"), 25, 2);
    EXPECT_EQ(stage.left("plain"), 100);
    // The delayed row ends 1.5 seconds after the change, so both are at rest before the next one.
    stage.wait(1);
    model->other = 50;
    stage.wait(0);
    // 100 from x and 50 from other, reached without any time passing.
    EXPECT_EQ(stage.left("first"), 150);
}

TEST(Animation, ViewsComeAndGo) {
    const auto model = make<Model>();
    int taps = 0;
    Stage stage(live([model, &taps] {
        return VStack(Top, 0,
                      {box("above").frame(100, 100),
                       when(model->isOpen,
                            [&taps] {
                                // The first view has no transition of its own and fades; the
                                // second slides in from the leading side.
                                return Group(
                                    {box("faded").frame(100, 100).onTapGesture([&taps] { ++taps; }),
                                     Text(u"sliding"_s).frame(100, 100).transition(Transition::move(Leading))});
                            })})
            .frame(390, 844, TopLeading);
    }));
    withAnimation(Animation::linear(1), [&] { model->isOpen = true; });
    stage.wait(0.5);
    // The upper box takes the first 100 points, so this is the middle of the fading one.
    const CGPoint middle{50, 150};
    const auto red = [&] { return qRed(stage.picture(1).pixel(int(middle.x), int(middle.y))); };
    const int half = red();
    stage.wait(1);
    const int whole = red();
    // Halfway through the fade about half of the full red is expected.
    EXPECT_NEAR(half, whole / 2, 20);
    withAnimation(Animation::linear(1), [&] { model->isOpen = false; });
    // A view on its way out is still drawn but no longer counts as shown.
    EXPECT_FALSE(stage.shows("sliding"));
    stage.wait(0.5);
    EXPECT_GT(red(), whole / 4);
    EXPECT_LT(red(), whole * 3 / 4);
    // Hits the place of the fading view, which must not take taps any more.
    stage.tap(middle);
    EXPECT_EQ(taps, 0);
    // With the half second before, 1.1 seconds have passed, so the view is gone and the red with
    // it.
    stage.wait(0.6);
    EXPECT_LT(red(), 40);
}

TEST(Animation, AMarkSlidesFromOneTabToTheOther) {
    const auto model = make<Model>();
    Stage stage(live([model] {
        const auto tab = [model](int index) {
            // The overlay exists under the chosen tab alone. A change of tab removes one mark and
            // inserts another, and the shared origin lets the new one start where the old one was.
            return View(UIColor::gray(0.2))
                .frame(100, 40)
                .overlay(when(model->other == index,
                              [] { return box("mark").frame(40, 4).transition({.origin = Identity(1)}).id(7); }),
                         Bottom);
        };
        return HStack(0, {tab(0), tab(1), tab(2)}).frame(390, 844, TopLeading);
    }));
    const auto middle = [&] {
        const Ref<UIView> mark = stage.find("mark");
        // The movement is applied to the view around the mark, so that is the one to measure.
        const Ref<UIView> moving(mark->superview());
        return moving->layer()->presentation()->frame().midX();
    };
    EXPECT_EQ(middle(), 50);
    withAnimation(Animation::linear(1), [&] { model->other = 2; });
    stage.wait(0.5);
    // Tabs are 100 wide, with middles at 50, 150 and 250. Halfway from the first to the third is
    // 50 + 200 / 2 = 150.
    EXPECT_NEAR(middle(), 150, 3);
    stage.wait(0.6);
    EXPECT_EQ(middle(), 250);
}

TEST(Animation, AppearingStartsAnEndlessMovement) {
    struct Line {
        struct State : ObservableObject {
            Published<bool> isDown = false;
            Published<int> other = 0;
        };
        Ref<Model> model;
        View body(const Ref<State>& s) const {
            return box("line")
                .frame(100, 2)
                .offset(0, s->isDown ? 200 : 0)
                .overlay(Text(QString::number(model->other)))
                .frame(390, 844, TopLeading)
                .onAppear([s] { withAnimation(Animation::linear(1).repeatForever(), [s] { s->isDown = true; }); });
        }
    };
    const auto model = make<Model>();
    Stage stage(Line{model});
    stage.wait(0.5);
    EXPECT_NEAR(stage.seen("line").minY(), 100, 5);
    stage.wait(1);
    // Both moments give 100: 0.5 seconds on the way down and 1.5 on the way back up.
    EXPECT_NEAR(stage.seen("line").minY(), 100, 5);
    model->other = 10;
    stage.wait(0.25);
    // At 1.75 seconds the way back is three quarters done: 200 * 0.25 = 50. A movement that
    // started over from the top would be at 150, and one restarted by the new caption elsewhere.
    EXPECT_NEAR(stage.seen("line").minY(), 50, 5);
    EXPECT_TRUE(stage.shows("10"));
}

TEST(Animation, SpringsSwingOrCreep) {
    const auto model = make<Model>();
    Stage stage(live([model] { return box("weight").frame(40, 40).offset(model->x, 0).frame(390, 844, TopLeading); }));
    double farthest = 0;
    withAnimation(Animation::spring(0.4, 0.5), [&] { model->x = 100; });
    // Samples one second in steps of a frame, because the highest point of the swing lies
    // somewhere between start and rest.
    for (int i = 0; i < 60; ++i) {
        stage.wait(1 / 60.0);
        farthest = std::max(farthest, stage.left("weight"));
    }
    // With a damping of 0.5 a spring overshoots by exp(-pi * 0.5 / sqrt(0.75)), about 16 percent,
    // so 100 turns into 116.
    EXPECT_NEAR(farthest, 116, 3);
    stage.wait(1);
    EXPECT_EQ(stage.left("weight"), 100);
    // A damping above 1 does not swing. It creeps: still more than 20 away after 0.2 seconds,
    // under 5 after 0.6.
    withAnimation(Animation::spring(0.4, 1.5), [&] { model->x = 0; });
    stage.wait(0.2);
    const double slow = stage.left("weight");
    EXPECT_GT(slow, 20);
    stage.wait(0.4);
    EXPECT_LT(stage.left("weight"), 5);
}

TEST(Animation, AnOutlineRunsThroughTheNumbersBetween) {
    const auto model = make<Model>();
    Stage stage(live([model] {
        // The number is handed to the outline as a value of its own, so the closure can be asked
        // for a path at every value between 0 and 1.
        return Shape(model->x,
                     [](const CGRect& rect, double part) {
                         CGPath slice;
                         slice.move({rect.midX(), rect.midY()});
                         // The slice starts on the right and grows downwards first. At half it
                         // fills the lower half of the circle, so (100, 150) is red and (100, 50)
                         // is not yet.
                         slice.addArc({rect.midX(), rect.midY()}, rect.width() / 2, 0, part * 6.28, true);
                         slice.closeSubpath();
                         return slice;
                     })
            .fill(UIColor(1, 0, 0))
            .frame(200, 200)
            .frame(390, 844, TopLeading);
    }));
    const auto isRed = [&](int x, int y) { return qRed(stage.picture(1).pixel(x, y)) > 200; };
    withAnimation(Animation::linear(1), [&] { model->x = 1; });
    stage.wait(0.5);
    EXPECT_TRUE(isRed(100, 150));
    EXPECT_FALSE(isRed(100, 50));
    stage.wait(0.6);
    EXPECT_TRUE(isRed(100, 50));
}
