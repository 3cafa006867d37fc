#include "tests/editor/EditorTest.h"

// The elements over a film, whose times a person changes.
class TimelineBarsTest : public EditorTest {
protected:
    double time() { return page().currentTime->seconds(); }
    void dragEnd(double way) {
        screen.drag("End", {way, 0}, 0.5);
        screen.wait(0.6);
    }

    static constexpr double second = 390.0 / 7;
};

TEST_F(TimelineBarsTest, anElementIsSeenAsLongAsItsBar) {
    newFilm(9);
    addText("guess who\nis home");
    endTyping();
    const auto& text = *elements()[0]->additionalInfo.get();
    const auto end = [&] { return text.endTime->seconds(); };
    ASSERT_NEAR(end(), 3, 0.01);
    ASSERT_NEAR(time(), 0, 0.01);

    // A finger that zooms may come down on an end.
    for (const int notches : {-6, 6}) {
        screen.pinch({260, 704}, notches);
        screen.wait(0.5);
        EXPECT_NEAR(text.startTime->seconds(), 0, 0.01);
        EXPECT_NEAR(end(), 3, 0.01);
    }

    // Its end is at the right side of the screen, and may go either way.
    dragEnd(-second);
    EXPECT_NEAR(end(), 2, 0.01);
    EXPECT_NEAR(time(), 2, 0.01) << "the end is in the middle now";
    screen.save("timeline-bars");
    dragEnd(1.5 * second);
    EXPECT_NEAR(end(), 3.5, 0.01);
    // Held at the side, it takes the timeline along to the end of the film.
    dragEnd(170);
    screen.touchDown("End");
    screen.moveTo({385, 704});
    screen.wait(3);
    screen.touchUp();
    screen.wait(0.6);
    EXPECT_NEAR(end(), 9, 0.01);
    screen.save("timeline-bars-end");

    screen.tap("Undo");
    screen.tap("Undo");
    screen.wait(0.6);
    EXPECT_NEAR(end(), 3.5, 0.01);
}
