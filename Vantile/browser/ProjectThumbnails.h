#pragma once

#include "platform/foundation/Object.h"

#include <functional>

class Project;
class UIImage;

// Hands over a small form of the project's picture: at once if it was shown a moment ago, else when it has been read.
// Nothing if there is none.
void loadProjectThumbnail(const Project& project, std::function<void(const Ref<UIImage>&)> show);
