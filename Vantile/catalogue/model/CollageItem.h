#pragma once

#include <QString>

#include <vector>

class Coder;

// An outline as SVG path data, which the collage scales to its canvas.
struct CollageOutline {
    QString svgPath;

    void fields(Coder& c);
    bool operator==(const CollageOutline&) const = default;
};

// How a collage is divided: a cell for each photo or film, and the lines between them.
struct CollageItem {
    qint64 id = 0;
    std::vector<CollageOutline> placeholders;
    std::vector<CollageOutline> dividers;

    void fields(Coder& c);
    bool operator==(const CollageItem&) const = default;
};
