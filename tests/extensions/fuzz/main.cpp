// Reads damaged project files until its time is over: fuzz-projects [seconds] [first number]. Whatever crashes it lies
// in "fuzz-projects.last" afterwards.
#include "extensions/project/PellamProject.h"
#include "platform/zip/ZipWriter.h"

#include <QElapsedTimer>
#include <QFile>
#include <QImageReader>
#include <QTemporaryDir>

#include <algorithm>
#include <cstdio>
#include <random>

using namespace Qt::StringLiterals;

int main(int count, char** arguments) {
    const int seconds = count > 1 ? std::atoi(arguments[1]) : 60;
    unsigned number = count > 2 ? unsigned(std::atoi(arguments[2])) : 0;
    const QTemporaryDir folder;
    const QString picture = folder.filePath(u"picture.png"_s), project = folder.filePath(u"project"_s);
    QImage image(48, 64, QImage::Format_RGB32);
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x)
            image.setPixel(x, y, qRgb(x * 5, y * 3, x * y));
    }
    image.save(picture);
    ZipWriter writer(project.toStdString());
    // Both entries hold the same picture; reading the thumbnail is what is tried here.
    writer.add("project.plist", picture.toStdString());
    writer.add("thumbnail.png", picture.toStdString());
    writer.finish();
    QFile whole(project);
    if (!whole.open(QFile::ReadOnly)) return 1;
    const QByteArray sound = whole.readAll();

    const QString last = u"fuzz-projects.last"_s;
    int read = 0, total = 0;
    QElapsedTimer clock;
    for (clock.start(); clock.elapsed() < 1000 * qint64(seconds); ++number, ++total) {
        // Each round has a generator seeded with its own number, so a round can be repeated by
        // passing that number as the first, given the same intact archive.
        std::mt19937 random(number);
        QByteArray bytes = sound;
        for (unsigned changes = 1 + random() % 8; changes > 0; --changes) {
            // The heads of archives and pictures are more telling than what is packed in them.
            const auto tail = qsizetype(random() % 3 == 0 ? random() % unsigned(bytes.size()) : random() % 300);
            // Half of the places count from the end, where an archive keeps its directory. With
            // 1000 bytes a tail of 299 gives 700 or 299; with 200 bytes left the limits turn it
            // into 0 or 199.
            const qsizetype place =
                random() % 2 ? std::max<qsizetype>(bytes.size() - 1 - tail, 0) : std::min(tail, bytes.size() - 1);
            // About one change in ten removes up to 39 bytes, nearly as many insert a run of one
            // value, and the rest overwrite a byte, a third of them with 255.
            if (random() % 10 == 0)
                bytes.remove(place, qsizetype(random() % 40));
            else if (random() % 10 == 0)
                bytes.insert(place, QByteArray(qsizetype(random() % 40), char(random())));
            else
                bytes[place] = char(random() % 3 ? random() : 255);
            // The next change takes a remainder by the size and needs a byte to overwrite, so an
            // emptied file starts afresh.
            if (bytes.isEmpty()) bytes = sound;
        }
        QFile file(last);
        if (!file.open(QFile::WriteOnly)) return 1;
        file.write(bytes);
        // Closed before it is read, so the bytes are out of this process if the reading crashes;
        // the removal after the loop is then never reached.
        file.close();
        const QTemporaryDir own;
        // This error is a proper answer to a damaged file. An exception of another type ends the
        // program and leaves the file behind.
        try {
            QImageReader reader(PellamProject::extractProjectThumbnail(last, own.path()), "png");
            reader.setScaledSize({16, 16});
            read += !reader.read().isNull();
        } catch (const PellamProjectError&) {
        }
    }
    QFile::remove(last);
    std::printf("%d damaged files, of which %d still had a picture\n", total, read);
}
