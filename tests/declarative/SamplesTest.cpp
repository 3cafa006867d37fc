/*
 * Drives the three sample screens as a hand would, with taps, typed text, keys, a fling and the
 * wheel, and checks the text that shows afterwards. Each test builds a Screen of its own. The
 * waits give loading, saving and movement time to end before the next step.
 */
#include "tests/declarative/Samples.h"

#include "tests/declarative/Screen.h"

TEST(Samples, AListWithDetailAndEditor) {
    Screen screen(SampleTags{});
    screen.wait(1);
    screen.save("sample-list");
    for (int i = 0; i < 3; ++i)
        screen.press(UIKey::Code::tab);
    screen.save("sample-list-keys");
    EXPECT_TRUE(screen.shows("Wind 1"));
    screen.tap("Rain 1");
    screen.wait(0.6);
    screen.save("sample-detail");
    screen.tap("Edit");
    screen.wait(0.6);
    screen.tap("Rain 1");
    screen.type(" and wind");
    screen.save("sample-editor");
    screen.tap("Save");
    // Saving takes half a second before the model gets the new name, so the wait has to be longer
    // than that.
    screen.wait(1.5);
    EXPECT_TRUE(screen.shows("Rain 1 and wind"));
    screen.tap("Back");
    screen.wait(0.6);
    // The list needs no reload for this, as the editor stored the name in the model they share.
    EXPECT_TRUE(screen.shows("Rain 1 and wind"));
}

TEST(Samples, CardsAreThrownAway) {
    Screen screen(SampleCards{});
    screen.wait(0.25);
    screen.save("sample-cards-arriving");
    screen.wait(1);
    screen.tap({195, 400});
    screen.wait(0.5);
    screen.save("sample-cards");
    screen.fling({195, 400}, {180, 20});
    screen.save("sample-cards-thrown");
    screen.wait(1);
    EXPECT_TRUE(screen.shows("First snow"));
}

TEST(Samples, AFormWithEveryField) {
    Screen screen(SampleForm{});
    screen.wait(0.2);
    screen.save("sample-form");
    screen.press(UIKey::Code::tab);
    screen.save("sample-form-keys");
    screen.tap("Month");
    screen.wait(0.4);
    screen.wheel({195, 600}, {0, 600});
    screen.wait(0.6);
    screen.save("sample-form-end");
    screen.tap("Check");
    screen.wait(0.6);
    EXPECT_TRUE(screen.shows("Everything is in order."));
}
