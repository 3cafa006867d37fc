#pragma once

#include "Vantile/backend/V2Project.h"

using ColorHSV = V2HSV;

// A template as the screens show it. Its addresses are paths for TemplatesURLResolver.
struct TemplateProject {
    QString id;
    QString imageUrl;
    QString previewUrl;
    QString projectUrl;
    bool paid = false;
    qint64 width = 0;
    qint64 height = 0;
    std::optional<QString> blurhash;
    std::optional<std::vector<ColorHSV>> keyColors;

    void fields(Coder& c);
};
