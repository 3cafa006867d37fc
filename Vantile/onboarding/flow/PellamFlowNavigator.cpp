/*
 * Builds the onboarding flows as lists of steps and leads through them on a navigation stack. A
 * step makes its page from the action that its button runs, and that action comes back to advance
 * with the step's own index. From there the next page is pushed or, after the last, the flow is
 * finished. The index in each host tells a press on the top page from a late one, and the furthest
 * index reached keeps a step from being reported again after a way back.
 */
#include "Vantile/onboarding/flow/PellamFlowNavigator.h"

#include "Vantile/onboarding/Reminders.h"
#include "Vantile/onboarding/flow/BgRemoveScreen.h"
#include "Vantile/onboarding/flow/MotionCollageScene.h"
#include "Vantile/onboarding/flow/MotionScenes.h"
#include "Vantile/onboarding/flow/MotionSubtitlesScene.h"
#include "Vantile/onboarding/flow/PellamOnboardingTemplates.h"
#include "Vantile/onboarding/flow/PictureScreens.h"
#include "Vantile/onboarding/flow/ReviewsScreen.h"
#include "Vantile/onboarding/flow/TemplateWalls.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/Locale.h"

using namespace Qt::StringLiterals;

namespace {

using Step = PellamFlowNavigator::Step;

template <class Page>
Step page() {
    return {[](const Action& next) { return View(Page{next}); }};
}

// One of several that show how far the person has come.
template <class Page>
Step scene(int idx, int total) {
    // The numbers are copied into the closure, because it runs only when the page is made, long
    // after this call has returned.
    return {[=](const Action& next) { return View(Page{idx, total, next}); }};
}

Step reviews(const char* cta) {
    // Only the pointer is kept, so the key must live as long as the flow does. String literals do.
    return {[=](const Action& next) { return View(ReviewsScreen{cta, next}); }};
}

Step fonts(const char* title, const char* accent, const char* sub) {
    return {[=](const Action& next) {
        // Asked when the page is built, not when the flow is put together. The prefix test takes a
        // plain "ru" as well as a longer code such as "ru-RU".
        const bool isRussian = Locale::current().languageCodeOrDefault().startsWith(u"ru");
        return View(
            FullShotScreen{isRussian ? u"AppFonts"_s : u"AppFontsEN"_s, title, accent, sub, "pellam.cta.next", next});
    }};
}

// Both flows end alike.
std::vector<Step> withEnd(std::vector<Step> steps) {
    // The 1 and 2 of 2 below count just this pair of scenes, not the steps of the whole flow.
    steps.push_back(page<TemplatesScreen>());
    steps.push_back(scene<MotionSubtitlesScene>(1, 2));
    steps.push_back(scene<MotionCollageScene>(2, 2));
    steps.push_back(reviews("pellam.reviews.cta"));
    return steps;
}

Ref<PellamFlowNavigator> flow(std::vector<Step> steps, std::function<void()> onFinish,
                              std::function<void(int)> onStep) {
    // Every factory ends here, so the templates are asked for before the first page is up and have
    // the earlier pages' time to arrive. The call only starts a task and doesn't hold up the flow.
    PellamOnboardingTemplates::shared()->preloadIfNeeded();
    return make<PellamFlowNavigator>(std::move(steps), std::move(onFinish), std::move(onStep));
}

} // namespace

class PellamFlowNavigator::StepHost final : public UIHostingController {
public:
    StepHost(const View& page, std::size_t stepIndex)
        : UIHostingController(page)
        , stepIndex(stepIndex) {}

    // The page's place in the steps, by which advance recognises the page that was pressed.
    const std::size_t stepIndex;
};

Ref<PellamFlowNavigator> PellamFlowNavigator::makeV1Flow(std::function<void()> onFinish,
                                                         std::function<void(int)> onStep) {
    const Step cutOut{[](const Action& next) {
                          return View(BgRemoveScreen{.idx = 1,
                                                     .total = 4,
                                                     .title = "pellam.v1.bg.title",
                                                     .sub = "pellam.v1.bg.sub",
                                                     .tryTitle = "pellam.v1.bg.try",
                                                     .onNext = next});
                      },
                      promptForPushPermission};
    // Three steps and the four of the common end make seven, so onStep counts from 1 to 7.
    return flow(
        withEnd({page<V1Hero>(), fonts("pellam.v1.fonts.title", "pellam.v1.fonts.title.accent", "pellam.v1.fonts.sub"),
                 cutOut}),
        std::move(onFinish), std::move(onStep));
}

Ref<PellamFlowNavigator> PellamFlowNavigator::makeV4Flow(std::function<void()> onFinish,
                                                         std::function<void(int)> onStep) {
    const Step cutOut{[](const Action& next) {
                          return View(BgRemoveScreen{.idx = 3,
                                                     .total = 5,
                                                     .title = "pellam.v4.bg.title",
                                                     .sub = "pellam.v4.bg.sub",
                                                     .tryTitle = "pellam.bg.try",
                                                     .onNext = next,
                                                     .kicker = "pellam.v4.bg.kicker",
                                                     .titleAccent = "pellam.v4.bg.title.accent",
                                                     .foot = "pellam.v4.bg.foot"});
                      },
                      promptForPushPermission};
    return flow(
        withEnd({page<V4Hero>(), page<V4Value>(),
                 fonts("pellam.v4.fonts.title", "pellam.v4.fonts.title.accent", "pellam.v4.fonts.sub"), cutOut}),
        std::move(onFinish), std::move(onStep));
}

Ref<PellamFlowNavigator> PellamFlowNavigator::makeMotionFlow(std::function<void()> onFinish,
                                                             std::function<void(int)> onStep) {
    Step cutOut = scene<MotionBgScene>(2, 5);
    // scene() leaves the hook empty, so it is set here, before the step is copied into the list.
    cutOut.onAdvance = promptForPushPermission;
    return flow({page<MotionWelcome>(), page<MotionHero>(), scene<MotionTextScene>(1, 5), cutOut,
                 scene<MotionTemplateScene>(3, 5), scene<MotionSubtitlesScene>(4, 5), scene<MotionCollageScene>(5, 5),
                 page<MotionExportScene>(), reviews("pellam.cta.next")},
                std::move(onFinish), std::move(onStep));
}

PellamFlowNavigator::PellamFlowNavigator(std::vector<Step> steps, std::function<void()> onFinish,
                                         std::function<void(int)> onStep)
    : steps(std::move(steps))
    , onFinish(std::move(onFinish))
    , onStep(std::move(onStep)) {}

void PellamFlowNavigator::viewDidLoad() {
    UINavigationController::viewDidLoad();
    setNavigationBarHidden(true, false);
    // A flow without steps is finished at once, with no page and no report. onFinish is called
    // unchecked here and in advance, so it must hold a function; onStep may be empty.
    if (steps.empty()) return onFinish();
    setViewControllers({makeHost(0)}, false);
    if (onStep) onStep(1);
}

Ref<PellamFlowNavigator::StepHost> PellamFlowNavigator::makeHost(std::size_t index) {
    // The navigator owns the host, and the host's page holds this action. A strong reference back
    // to the navigator would close a circle and keep them all alive.
    const auto host = make<StepHost>(
        steps[index].build(weakly(this, [index](PellamFlowNavigator& self) { self.advance(index); })), index);
    host->view()->setBackgroundColor(UIColor());
    return host;
}

void PellamFlowNavigator::advance(std::size_t from) {
    // A second press while the next page moves in is none.
    const auto* top = dynamic_cast<const StepHost*>(topViewController().get());
    // After a press on step 0 the top host has index 1, so another press from step 0 no longer
    // matches. A top controller that isn't a StepHost also ends the call.
    if (!top || top->stepIndex != from) return;
    // Must come before maxReached is raised, or the test would fail on the first pass too. For
    // step 2, the first press finds 2 >= 2 and runs the hook; after a way back, 2 >= 3 is false.
    if (from >= maxReached && steps[from].onAdvance) steps[from].onAdvance();
    const std::size_t next = from + 1;
    if (next >= steps.size()) return onFinish();
    pushViewController(makeHost(next), true);
    // Going on again after a way back builds and pushes a new page, but the step has been told
    // already.
    if (maxReached >= next) return;
    maxReached = next;
    if (onStep) onStep(int(next) + 1);
}
