/*
 * Draws test photos and films into a temporary folder, which the constructor enters in the
 * settings as the photo library.
 */
#include "tests/photos/Pictures.h"

#include "platform/foundation/Semaphore.h"
#include "platform/media/AVAssetWriter.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/photos/PHPhotoLibrary.h"

#include <QColor>
#include <QImage>

#include <thread>

Pictures::Pictures() {
    UserDefaults::standard().set(std::vector<QString>{folder.path()}, "photoLibraryFolders");
}

// The color darkens from the top left, where darker() gets 100 and changes nothing, to the bottom
// right, where it gets 159 at 400 x 300.
QString Pictures::photo(const QString& name, QSize size, const char* color) const {
    QImage image(size, QImage::Format_RGB32);
    for (int y = 0; y < size.height(); ++y) {
        for (int x = 0; x < size.width(); ++x)
            image.setPixel(x, y, QColor(color).darker(100 + 60 * (x + y) / (size.width() + size.height())).rgb());
    }
    image.save(path(name));
    return path(name);
}

QString Pictures::video(const QString& name, double seconds, QSize size) const {
    const auto writer = make<AVAssetWriter>(QUrl::fromLocalFile(path(name)), size);
    writer->startWriting();
    const int count = int(seconds * 10);
    for (int i = 0; i < count; ++i) {
        QImage image(size, QImage::Format_RGB32);
        // One second makes 10 frames, whose hues run 0, 36 and so on up to 324.
        image.fill(QColor::fromHsv(i * 360 / count, 160, 200));
        while (!writer->isReadyForMoreMediaData())
            std::this_thread::yield();
        writer->append(make<CVPixelBuffer>(image), {i, 10});
    }
    writer->endSession({count, 10});
    Semaphore isDone(0);
    // The callback refers to the local semaphore, and the path is of use only once the film is
    // finished, so this waits for it.
    writer->finishWriting([&] { isDone.signal(); });
    isDone.wait();
    return path(name);
}

QStringList Pictures::saved() const {
    return QDir(PHPhotoLibrary::ownFolder()).entryList(QDir::Files, QDir::Name);
}
