#include "Vantile/launch/OnboardingVariants.h"

#include "Vantile/onboarding/FluentOnboardingViewController.h"
#include "Vantile/onboarding/NewFeatureVideo.h"
#include "Vantile/onboarding/Onboarding.h"
#include "Vantile/onboarding/OnboardingVideoPages.h"
#include "Vantile/onboarding/OnboardingViewController.h"
#include "Vantile/onboarding/ProjectOnboardingView.h"
#include "Vantile/onboarding/TovikOnboarding.h"
#include "Vantile/onboarding/TutorialsManager.h"
#include "Vantile/onboarding/flow/PellamFlowNavigator.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/ui/UINavigationController.h"

#include <map>

using namespace Qt::StringLiterals;

namespace {

template <class Page>
Ref<UIViewController> stackOf() {
    return make<UINavigationController>(make<Page>());
}

template <class Page>
Ref<UIViewController> alone() {
    return make<Page>();
}

Ref<UIViewController> projectPages() {
    return make<UIHostingController>(ProjectOnboardingView{finishOnboarding});
}

// As for a feature that has just come.
Ref<UIViewController> newFeature() {
    const auto& tutorials = TutorialsManager::shared()->tutorials;
    if (tutorials.empty()) return make<NewFeatureVideo>(NewFeatureVideo::Feature());
    const auto& newest = tutorials.front();
    return make<NewFeatureVideo>(NewFeatureVideo::Feature{newest->id, newest->localizedTitle(), {}});
}

// The greeting was its first page.
Ref<UIViewController> classicPages() {
    reportOnboardingStep(1);
    return stackOf<Onboarding3_SecondScreen>();
}

// A flow counts its own steps.
template <Ref<PellamFlowNavigator> (*makeFlow)(std::function<void()>, std::function<void(int)>)>
Ref<UIViewController> flow() {
    return makeFlow(finishOnboarding, reportOnboardingStep);
}

const QString classic = u"ClassicOnboarding"_s;

const std::map<QString, Ref<UIViewController> (*)()> variants{
    {classic, classicPages},
    {"ProjectOnboarding", projectPages},
    {"TovikOnboarding", stackOf<TovikOnboarding_1>},
    {"PellamValueOnboarding", flow<PellamFlowNavigator::makeV1Flow>},
    {"PellamTrialOnboarding", flow<PellamFlowNavigator::makeV4Flow>},
    {"PellamMotionOnboarding", flow<PellamFlowNavigator::makeMotionFlow>},
    // These come only when somebody asks for them by name.
    {"OnboardingViewController", alone<OnboardingViewController>},
    {"FluentOnboarding", alone<FluentOnboardingViewController>},
    {"NewFeatureVideo", newFeature},
};

} // namespace

bool beginsWithoutGreeting(const QString& variant) {
    return variant != classic && variants.contains(variant);
}

Ref<UIViewController> makeOnboarding(const QString& variant) {
    const auto known = variants.find(variant);
    return known == variants.end() ? classicPages() : known->second();
}
