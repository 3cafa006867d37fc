#pragma once

#include <QString>

using namespace Qt::StringLiterals;

// In a project's folder: the picture that lists and file managers show of it.
inline QString thumbnailFileName() {
    return u"thumbnail.png"_s;
}
// In pixels. Lists read it smaller, file managers show all of it.
constexpr int thumbnailSide = 1200;
