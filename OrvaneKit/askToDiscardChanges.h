#pragma once

#include <QString>

#include <functional>

class UIViewController;

// Before a screen goes with what a person has done there. The advice tells how to keep it, where no button says so.
void askToDiscardChanges(UIViewController& screen, std::function<void()> discard, const QString& advice = {});
