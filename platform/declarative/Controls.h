#pragma once

#include "platform/declarative/View.h"
#include "platform/foundation/Date.h"

// Values to be set. In a list each is a row with its name at the left.
View Slider(const Binding<double>& value, double from = 0, double to = 1);
View Stepper(const char* title, const Binding<double>& value, double from, double to, double step = 1);
enum class DateParts { day, dayAndTime };
View DatePicker(const char* title, const Binding<Date>& date, DateParts parts = DateParts::day);
// A well that opens the colour picker.
View ColorPicker(const char* title, const Binding<UIColor>& color, bool supportsOpacity = true);
// A field that grows with its text, from so many lines to so many.
View GrowingField(const char* placeholder, const Binding<QString>& text, int fewestLines, int mostLines);
// Many lines.
View TextArea(const Binding<QString>& text, double minimumHeight = 120);

// Something takes a moment; or how much of it is done, 0…1.
View ProgressView();
View ProgressView(const char* title);
View ProgressView(double progress);

// A name and what it stands for.
View LabeledContent(const char* title, const View& value);
View LabeledContent(const char* title, const QString& value);
// Shows more when a person asks for it.
View DisclosureGroup(const char* title, Views contents);
