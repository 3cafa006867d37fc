#pragma once

#include <QString>

#include <functional>

// The first run: pages that show what can be made here, until the main screen takes their place. There are several ways
// to tell it; `Vantile/launch/OnboardingVariants.cpp` names them. A page knows nothing of the others of its kind but
// the next one, and says how far the person has come.

// Whoever shows the first page begins the run. What is told from now on bears the name of the variant.
void beginOnboarding(const QString& variant, std::function<void()> showMainScreen);

// Each step is told once in a run. The first is 1.
void reportOnboardingStep(int number);

// The last page has been read. The main screen comes with the next turn of the main loop, however often this is called.
void finishOnboarding();
// The same for who has seen enough.
void leaveOnboarding();
