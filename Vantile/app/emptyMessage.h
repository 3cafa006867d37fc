#pragma once

#include "platform/foundation/Object.h"

class UILabel;
class UIStackView;

// In the middle of a screen that has nothing to show: a sign, a few words, and a line that helps.
Ref<UIStackView> emptyMessage(const char* symbol, const char* title, const Ref<UILabel>& hint);
