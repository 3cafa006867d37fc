#pragma once

#include <QString>

#include <functional>

// Notices that many screens give in the same words. They appear above whatever a person sees.
namespace ErrorAlert {
void showNoInternet();
void showError();
} // namespace ErrorAlert

// Says what a person has to allow, and leads to the settings if the program has some. `cancelAction` hears that they
// went on without it.
void showNeedPermissonAlert(const QString& message, std::function<void(bool)> cancelAction = {});
