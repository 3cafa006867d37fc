#pragma once

#include "platform/declarative/View.h"
#include "platform/foundation/Date.h"

#include <utility>
#include <vector>

struct ChartLine {
    QString name;
    UIColor color;
    std::vector<std::pair<Date, double>> points;
    // Tinted below, down to zero, with straight edges.
    bool isArea = false;
};
// Curves over days, from zero on. The names stand above them where there are several that have one.
View LineChart(std::vector<ChartLine> lines, double height = 220);

struct ChartBar {
    QString name;
    double value;
    // In place of the short number behind its end.
    QString text = {};
};
// The first at the top. An axis below tells the values, too.
struct BarChartStyle {
    UIColor color{0x5A / 255.0, 0xA9 / 255.0, 1};
    bool hasAxis = false;
};
View BarChart(std::vector<ChartBar> bars, const BarChartStyle& style = {});

// A round number near `value` / `count`: 1, 2 or 5 with zeros.
double chartStep(double value, int count);
