// The picture of a project, for file managers: vantile-thumbnailer PROJECT PICTURE SIZE
// Writes a PNG file whose longer side has at most SIZE pixels.
#include "extensions/project/PellamProject.h"

#include <QImageReader>
#include <QTemporaryDir>

#include <cstdio>

int main(int count, char** arguments) {
    if (count != 4) return std::fputs("vantile-thumbnailer PROJECT PICTURE SIZE\n", stderr), 2;
    const QString project = QString::fromLocal8Bit(arguments[1]), picture = QString::fromLocal8Bit(arguments[2]);
    const int size = std::atoi(arguments[3]);
    limitProcess();
    const QTemporaryDir folder;
    try {
        QImageReader reader(PellamProject::extractProjectThumbnail(project, folder.path()), "png");
        const QSize whole = reader.size();
        if (size > 0 && std::max(whole.width(), whole.height()) > size)
            reader.setScaledSize(whole.scaled(size, size, Qt::KeepAspectRatio).expandedTo({1, 1}));
        const QImage image = reader.read();
        if (image.isNull()) throw PellamProjectError(project);
        return image.save(picture, "png") ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
