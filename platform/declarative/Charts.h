#pragma once

#include "platform/declarative/View.h"
#include "platform/foundation/Date.h"

#include <utility>
#include <vector>

struct ChartLine {
    QString name;
    UIColor color;
    std::vector<std::pair<Date, double>> points;
    // Tinted down to zero, with straight edges.
    bool isArea = false;
};
// Curves over days, from zero on. The names stand above them where there are several.
View LineChart(std::vector<ChartLine> lines, double height = 220);

struct ChartBar {
    QString name;
    double value;
};
// The first at the top, with the value behind its end.
View BarChart(std::vector<ChartBar> bars);

// A round number near `value` / `count`: 1, 2 or 5 with zeros.
double chartStep(double value, int count);
