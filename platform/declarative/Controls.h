#pragma once

#include "platform/declarative/View.h"
#include "platform/declarative/Words.h"
#include "platform/foundation/Date.h"

// Values to be set, behind their names.
View Slider(const Binding<double>& value, double from = 0, double to = 1);
View Stepper(const Words& title, const Binding<double>& value, double from, double to, double step = 1);
View Stepper(const Words& title, const Binding<int>& value, int from, int to, int step = 1);
enum class DateParts { day, dayAndTime };
View DatePicker(const Words& title, const Binding<Date>& date, DateParts parts = DateParts::day);
// A well that opens the colour picker.
View ColorPicker(const Words& title, const Binding<UIColor>& color, bool supportsOpacity = true);
// A field that grows with its text, from so many lines to so many.
View GrowingField(const Words& placeholder, const Binding<QString>& text, int fewestLines, int mostLines);
// Many lines.
View TextArea(const Binding<QString>& text, double minimumHeight = 120);

// Something takes a moment; or how much of it is done, 0…1.
View ProgressView();
View ProgressView(const Words& title);
View ProgressView(double progress);

// A name and what it stands for. A text takes one line, if `.lineLimit(…)` does not give it more.
View LabeledContent(const Words& title, const View& value);
View LabeledContent(const Words& title, const QString& value);
// Shows more when a person asks for it.
View DisclosureGroup(const Words& title, Views contents);
