#pragma once

#include "platform/declarative/View.h"
#include "platform/declarative/Words.h"

// A line to be written. What is typed goes into the binding at once; `.onSubmit(…)` hears of the Return key and
// `.focused(…)` ties the focus to a value. In a list the name stays at the left of what is written, and an error stands
// below it.
View TextField(const Words& name, const Binding<QString>& text, const std::optional<QString>& error = {});
// The same with dots for letters.
View SecureField(const Words& name, const Binding<QString>& text, const std::optional<QString>& error = {});

// A field for what is sought, with a magnifier. `submit` hears of the Return key.
View SearchField(const Binding<QString>& text, const Words& prompt, const Action& submit = {});
