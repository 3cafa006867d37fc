#pragma once

#include <QImage>
#include <QString>

#include <vector>

// Pictures side by side with their names, on a checkered ground so that holes and rims show; written to build/pictures.
struct Named {
    QString name;
    QImage picture;
};
void sheet(const char* file, int columns, const std::vector<Named>& pictures);
