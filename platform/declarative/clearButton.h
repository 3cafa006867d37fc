#pragma once

#include "platform/declarative/Binding.h"
#include "platform/declarative/View.h"

// The field, and beside it a button that empties it as long as there is a text.
View clearButton(const View& field, const Binding<QString>& text);
