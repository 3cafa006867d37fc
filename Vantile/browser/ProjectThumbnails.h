#pragma once

#include "platform/foundation/Object.h"

#include <functional>

class Project;
class UIImage;

// Hands over a small form of the project's picture: at once if it was shown a moment ago, else when it has been read.
// A project without one gets it, and `show` hears of nothing before that.
void loadProjectThumbnail(const Ref<Project>& project, std::function<void(const Ref<UIImage>&)> show);
