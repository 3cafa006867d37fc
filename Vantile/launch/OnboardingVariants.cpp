#include "Vantile/launch/OnboardingVariants.h"

#include "Vantile/onboarding/Onboarding.h"
#include "Vantile/onboarding/OnboardingVideoPages.h"
#include "platform/ui/UINavigationController.h"

#include <map>

namespace {

template <class Page>
Ref<UIViewController> stackOf() {
    return make<UINavigationController>(make<Page>());
}

// Flows count their own steps: they get `reportOnboardingStep` and `finishOnboarding`.
const std::map<QString, Ref<UIViewController> (*)()> variants{};

} // namespace

Ref<UIViewController> makeOnboarding(const QString& variant) {
    const auto known = variants.find(variant);
    if (known != variants.end()) return known->second();
    // The greeting was its first page.
    reportOnboardingStep(1);
    return stackOf<Onboarding3_SecondScreen>();
}
