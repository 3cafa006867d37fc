#pragma once

#include "platform/foundation/Object.h"

#include <functional>
#include <vector>

class EditorModel;
class UIButton;

// The round buttons between the clips of a page. Each shows how one clip gives way to the next. Those that are there
// stay, and so do the keys on them.
void fitChips(std::vector<Ref<UIButton>>& chips, const EditorModel& page, const std::function<void(int joint)>& tapped);
// The one whose transition is being chosen has a ring.
void markChip(UIButton& chip, bool isMarked);
