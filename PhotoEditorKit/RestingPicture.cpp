#include "PhotoEditorKit/RestingPicture.h"

#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/layers/Digest.h"

#include <QUrl>

#include <fcntl.h>
#include <unistd.h>

#include <cstring>
#include <mutex>
#include <unordered_map>

namespace {

// A small thing that was cleaned away changes little more than one band.
constexpr int rowsOfBand = 128;

struct Hash {
    std::size_t operator()(const Digest& digest) const { return digest.hash(); }
};

// Without the gaps between the rows.
qsizetype lengthOfRow(const QImage& image) {
    return qsizetype(image.width()) * image.depth() / 8;
}

Digest digestOf(const QByteArray& bytes) {
    Digest digest;
    digest.add(bytes.size());
    qsizetype at = 0;
    for (; at + 8 <= bytes.size(); at += 8) {
        std::uint64_t number;
        std::memcpy(&number, bytes.constData() + at, 8);
        digest.add(number);
    }
    for (; at < bytes.size(); ++at)
        digest.add(bytes[at]);
    return digest;
}

} // namespace

// It has no name, so the system takes it away with the program, whatever ends that.
class RestingPicture::File {
public:
    static File& shared() {
        static File& file = *new File;
        return file;
    }

    std::shared_ptr<const Band> keep(const QByteArray& bytes);
    bool read(qint64 at, char* to, qsizetype length) const {
        for (ssize_t done; length > 0; at += done, to += done, length -= done) {
            done = ::pread(descriptor, to, std::size_t(length), at);
            if (done <= 0) return false;
        }
        return true;
    }
    void release(qint64 at, qsizetype length) const {
        ::fallocate(descriptor, FALLOC_FL_PUNCH_HOLE | FALLOC_FL_KEEP_SIZE, at, length);
    }

private:
    File() {
        QByteArray name = FileManager::temporaryDirectory().toLocalFile().toLocal8Bit() + "/photo-XXXXXX";
        descriptor = ::mkostemp(name.data(), O_CLOEXEC);
        if (descriptor >= 0) ::unlink(name.constData());
    }

    bool write(qint64 at, const char* from, qsizetype length) const {
        for (ssize_t done; length > 0; at += done, from += done, length -= done) {
            done = ::pwrite(descriptor, from, std::size_t(length), at);
            if (done <= 0) return false;
        }
        return true;
    }

    int descriptor = -1;
    std::mutex lock;
    qint64 end = 0;
    std::unordered_map<Digest, std::weak_ptr<const Band>, Hash> known;
};

class RestingPicture::Band {
public:
    Band(qint64 at, qsizetype length)
        : at(at)
        , length(length) {}
    ~Band() { File::shared().release(at, length); }

    const qint64 at;
    const qsizetype length;
};

std::shared_ptr<const RestingPicture::Band> RestingPicture::File::keep(const QByteArray& bytes) {
    const Digest digest = digestOf(bytes);
    const std::scoped_lock locked(lock);
    std::weak_ptr<const Band>& band = known[digest];
    if (auto same = band.lock()) return same;
    if (!write(end, bytes.constData(), bytes.size())) {
        // The disk is full, and whoever saves next needs what is left of it.
        release(end, bytes.size());
        return nullptr;
    }
    const auto fresh = std::make_shared<const Band>(end, bytes.size());
    end += bytes.size();
    band = fresh;
    return fresh;
}

std::shared_ptr<const RestingPicture> RestingPicture::of(const Ref<CGImage>& picture) {
    const QImage image = picture->pixels();
    const qsizetype row = lengthOfRow(image);
    const auto resting = std::make_shared<RestingPicture>();
    resting->size = image.size();
    resting->format = image.format();
    for (int y = 0; y < image.height(); y += rowsOfBand) {
        const int count = std::min(rowsOfBand, image.height() - y);
        QByteArray bytes(row * count, Qt::Uninitialized);
        for (int i = 0; i < count; ++i)
            std::memcpy(bytes.data() + row * i, image.constScanLine(y + i), std::size_t(row));
        const auto band = File::shared().keep(bytes);
        if (!band) return nullptr;
        resting->bands.push_back(band);
    }
    return resting;
}

Ref<CGImage> RestingPicture::picture() const {
    QImage image(size, format);
    if (image.isNull()) return nullptr;
    const qsizetype row = lengthOfRow(image);
    for (int y = 0; y < size.height(); ++y) {
        const Band& band = *bands[std::size_t(y / rowsOfBand)];
        if (!File::shared().read(band.at + row * (y % rowsOfBand), reinterpret_cast<char*>(image.scanLine(y)), row))
            return nullptr;
    }
    return make<CGImage>(image);
}
