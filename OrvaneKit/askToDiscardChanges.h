#pragma once

#include <functional>

class UIViewController;

// Before a screen goes with what a person has done there.
void askToDiscardChanges(UIViewController& screen, std::function<void()> discard);
