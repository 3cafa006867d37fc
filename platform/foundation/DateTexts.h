#pragma once

#include <QStringList>

struct Date;

// All texts are for the person in front of the screen: in their language and time zone.

enum class DateStyle { Short, Medium };

QString dateText(Date date, DateStyle style);     // "3/1/25", "Mar 1, 2025"
QString dateTimeText(Date date, DateStyle style); // "3/1/25, 9:30 AM", "Mar 1, 2025, 9:30 AM"
QString dayAndMonthText(Date date);               // "Mar 1"
QString monthAndYearText(Date date);              // "March 2025"
// Letters as in "dd MMM, y".
QString dateText(Date date, const QString& pattern);

// Where the person lives; others write "9:30 PM".
bool countsHoursTo24();

// "2025-03-01" in every language.
QString dayKey(Date date);

QStringList monthNames();            // "January" …
QStringList shortWeekdayNames();     // "Sun" …, whatever the first day of the week
QStringList veryShortWeekdayNames(); // "S" …
