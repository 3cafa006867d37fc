#include "tests/onboarding/FirstRun.h"

using namespace Qt::StringLiterals;

namespace {

// The pages up to the cutting out of a photo differ; the rest is common to both flows.
struct Flow {
    const char* variant;
    const char* name;
    int stepsBefore;
};

} // namespace

class PictureFlows : public FirstRun, public testing::WithParamInterface<Flow> {
protected:
    void next(const char* button = "Next") {
        screen.tap(button);
        screen.wait(0.6);
    }
    void save(const char* page) { screen.save((QString::fromLatin1(GetParam().name) + page).toLatin1().constData()); }
};

TEST_P(PictureFlows, leadFromAPhotoToTheMainScreen) {
    const auto& [variant, name, stepsBefore] = GetParam();
    begin(variant);
    save("-hero");
    EXPECT_EQ(told(), (QStringList{"Onboarding", "onboarding_step_1"}));
    screen.doubleTap("Start");
    screen.wait(0.6);
    EXPECT_EQ(told(), QStringList{"onboarding_step_2"});
    save("-2");
    for (int step = 3; step <= stepsBefore; ++step) {
        next();
        save("-3");
    }
    next();
    told();

    save("-photo");
    EXPECT_TRUE(screen.shows("Before"));
    screen.touchDown("Cut it out");
    screen.touchUp();
    screen.wait(0.4);
    save("-scan");
    screen.wait(1);
    EXPECT_TRUE(screen.shows("After"));
    save("-cut");
    next();
    EXPECT_EQ(told().size(), 1);
    screen.tap("Not now");
    save("-templates");

    // Back and on again tells nothing anew.
    screen.drag({2, 400}, {300, 0});
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("After"));
    next();
    EXPECT_EQ(told(), QStringList());

    next();
    screen.wait(1.5);
    save("-captions");
    next();
    screen.wait(0.35);
    save("-collage-begin");
    screen.wait(1.5);
    save("-collage");
    next();
    save("-reviews");
    EXPECT_EQ(told().size(), 3);
    screen.doubleTap("Open Vantile");
    expectMainScreen();
}

INSTANTIATE_TEST_SUITE_P(Flows, PictureFlows,
                         testing::Values(Flow{"PellamValueOnboarding", "flow1", 2},
                                         Flow{"PellamTrialOnboarding", "flow4", 3}),
                         [](const auto& test) { return std::string(test.param.name); });

TEST_F(FirstRun, theMotionFlowPlaysByItself) {
    begin("PellamMotionOnboarding");
    screen.save("motion-1-begin");
    screen.wait(2.5);
    screen.save("motion-1");
    EXPECT_EQ(told(), (QStringList{"Onboarding", "onboarding_step_1"}));
    const auto next = [this](const char* button = "Next") {
        screen.tap(button);
        screen.wait(0.6);
        EXPECT_EQ(told().size(), 1);
    };
    next("Start");
    screen.save("motion-2");
    const QString phrase = screen.text();
    screen.wait(1.6);
    EXPECT_NE(screen.text(), phrase);
    screen.save("motion-2-later");

    next("Start");
    for (int i = 0; i < 5; ++i) {
        screen.wait(i == 0 ? 3 : 5.5);
        screen.save(qPrintable(u"motion-3-%1"_s.arg(i)));
    }

    next();
    screen.save("motion-4-photo");
    screen.touchDown("Cut it out");
    screen.touchUp();
    screen.wait(0.5);
    screen.save("motion-4-scan");
    EXPECT_TRUE(screen.shows("Before"));
    screen.wait(2.3);
    EXPECT_TRUE(screen.shows("After"));
    screen.save("motion-4-trace");
    screen.wait(1);
    screen.save("motion-4-cut");
    next();
    screen.tap("Not now");
    screen.save("motion-5");
    next();
    next();
    next();
    screen.wait(0.5);
    screen.save("motion-8-count");
    screen.wait(3);
    screen.save("motion-8-fonts");
    next("Start");
    screen.tap("Next");
    expectMainScreen();
}
