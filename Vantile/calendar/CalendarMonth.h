#pragma once

#include <QStringList>

#include <vector>

// The days of a month in weeks, with those of the months around it that fill the first and the last week.
struct CalendarMonth {
    struct Day {
        int number;
        bool isOutside; // of another month
        bool isWeekend;
    };

    // As many weeks as it takes, or more. What is no month counts as the nearest one.
    CalendarMonth(int year, int month, bool startsMonday, int fewestWeeks = 0);

    static constexpr int daysInWeek = 7;
    int weeks() const { return int(days.size()) / daysInWeek; }

    std::vector<Day> days;
};

// "March", also in languages that write it small in a sentence.
QString monthTitle(int month);
// Of seven names that begin with Sunday.
QStringList inOrder(QStringList weekdays, bool startsMonday);
