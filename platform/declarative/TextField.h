#pragma once

#include "platform/declarative/View.h"

// A line to be written. What is typed goes into the binding at once; `.onSubmit(…)` hears of the Return key and
// `.focused(…)` ties the focus to a value.
View TextField(const char* placeholder, const Binding<QString>& text);
// The same with dots for letters.
View SecureField(const char* placeholder, const Binding<QString>& text);
