#pragma once

#include "platform/foundation/Object.h"

#include <QUrl>

#include <functional>
#include <vector>

class UIViewController;

// The computer's sheet for these files. Afterwards it says what has become of them.
Ref<UIViewController> makeShareSheet(const std::vector<QUrl>& files, std::function<void(bool completed)> finished = {});

// Where no program shows folders, it says where this one is.
void showFolder(const QUrl& folder);
