#pragma once

#include <QString>

// In a project's folder: the picture that lists and file managers show of it.
inline QString thumbnailFileName() {
    return QStringLiteral("thumbnail.png");
}
