#pragma once

#include "platform/declarative/View.h"

// Finds templates by their colours.
struct TemplatesColorPickerView {
    View body() const;
};
