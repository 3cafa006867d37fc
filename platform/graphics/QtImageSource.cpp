/*
 * Opens JPEG, PNG, BMP and ICO data and decodes it with Qt. openWithQt makes a QtImageSource,
 * whose constructor notes the count and the orientation, and hands it out only if its size is
 * acceptable. Pixels are not asked for until read is called; it checks the size first, then
 * refuses files that are cut off or passes them to another decoder, and only after that lets Qt
 * read. Calls that need the file set up their own Reader on the shared bytes, and the members do
 * not change after construction.
 */
#include "platform/graphics/CameraDetails.h"
#include "platform/graphics/ImageSources.h"
#include "platform/graphics/JpegPixels.h"

#include <QBuffer>
#include <QImageReader>
#include <QtEndian>

namespace {

// Qt reads a JPEG that was cut off on its way, too, and makes its rest grey. Walks from marker to marker, through the
// compressed data too.
bool reachesItsEnd(const QByteArray& jpeg) {
    // Past the end a byte counts as 0, so a length that is cut off can be read like any other.
    const auto byte = [&](qsizetype at) { return at < jpeg.size() ? uchar(jpeg[at]) : 0; };
    qsizetype at = 2;
    while ((at = jpeg.indexOf('\xFF', at)) >= 0 && at + 1 < jpeg.size()) {
        const uchar marker = byte(at + 1);
        const bool isRestart = marker >= 0xD0 && marker <= 0xD7;
        if (marker == 0xD9) return true;
        if (marker == 0xFF) {
            ++at;
        } else if (marker <= 0x01 || isRestart) {
            at += 2;
        } else {
            // The length counts its own two bytes: a segment at 2 with length 16 leads to 20.
            // Jumping over it keeps the end mark of an embedded thumbnail from being taken for the
            // file's own.
            at += 2 + (byte(at + 2) << 8 | byte(at + 3));
        }
    }
    return false;
}

// Qt fills what is missing of an uncompressed bitmap with nothing.
bool holdsItsPixels(const QByteArray& bmp) {
    const auto number = [&](qsizetype at) {
        return bmp.size() >= at + 4 ? qFromLittleEndian<quint32>(bmp.constData() + at) : 0;
    };
    // A header of 12 bytes has width and height in 16 bits each; the later ones use 32.
    const bool isOld = number(14) == 12;
    const bool isCompressed = !isOld && (number(30) == 1 || number(30) == 2);
    // The size of run-length data does not follow from width and height, so there is nothing to
    // compare.
    if (isCompressed) return true;
    const qint64 width = isOld ? number(18) & 0xFFFF : std::abs(qint64(qint32(number(18))));
    const qint64 height = isOld ? number(18) >> 16 : std::abs(qint64(qint32(number(22))));
    const qint64 bits = isOld ? number(22) >> 16 : number(26) >> 16;
    // Rows are filled up to four bytes: 10 pixels of 24 bits take 271 / 32 * 4 = 32 bytes.
    return qint64(number(10)) + (width * bits + 31) / 32 * 4 * height <= bmp.size();
}

// What a PNG says about the camera. Nothing when it says nothing.
QByteArray detailsIn(const QByteArray& png) {
    for (qint64 at = 8; at + 8 <= png.size();) {
        const qint64 length = qFromBigEndian<quint32>(png.constData() + at);
        if (png.mid(at + 4, 4) == "eXIf") return png.mid(at + 8, length);
        at += length + 12;
    }
    return {};
}

UIImageOrientation orientationOf(QImageIOHandler::Transformations transformation) {
    switch (int(transformation)) {
    case QImageIOHandler::TransformationMirror:
        return UIImageOrientation::upMirrored;
    case QImageIOHandler::TransformationRotate180:
        return UIImageOrientation::down;
    case QImageIOHandler::TransformationFlip:
        return UIImageOrientation::downMirrored;
    case QImageIOHandler::TransformationFlipAndRotate90:
        return UIImageOrientation::leftMirrored;
    case QImageIOHandler::TransformationRotate90:
        return UIImageOrientation::right;
    case QImageIOHandler::TransformationMirrorAndRotate90:
        return UIImageOrientation::rightMirrored;
    case QImageIOHandler::TransformationRotate270:
        return UIImageOrientation::left;
    default:
        return UIImageOrientation::up;
    }
}

// Reads from the bytes anew each time, so that threads do not get into each other's way.
struct Reader {
    // The buffer keeps a pointer to `data`, which therefore has to outlive the Reader.
    Reader(QByteArray& data, CGImageSource::Type type, int index) {
        // In megabytes; enough for all that is bearable, at 16 bits a channel.
        [[maybe_unused]] static const bool isSet = (QImageReader::setAllocationLimit(1024), true);
        buffer.setBuffer(&data);
        reader.setDevice(&buffer);
        reader.setFormat(formatOf(type));
        reader.setAutoDetectImageFormat(false);
        if (index > 0) reader.jumpToImage(index);
    }

    static const char* formatOf(CGImageSource::Type type) {
        switch (type) {
            using enum CGImageSource::Type;
        case jpeg:
            return "jpeg";
        case png:
            return "png";
        case bmp:
            return "bmp";
        case ico:
            return "ico";
        case gif:
        case tiff:
        case heic:
        case webp:
            break; // have readers of their own
        }
        return "";
    }

    // Declared before the reader, so that it still exists when the reader is destroyed.
    QBuffer buffer;
    QImageReader reader;
};

class QtImageSource : public CGImageSource {
public:
    QtImageSource(const QByteArray& data, Type type)
        : data(data)
        , type_(type) {
        Reader file(this->data, type, 0);
        count_ = type == Type::ico ? std::max(file.reader.imageCount(), 1) : 1;
        // For a PNG the orientation comes from its eXIf chunk, not from Qt.
        orientation_ = type == Type::png ? orientationIn(detailsIn(data)) : orientationOf(file.reader.transformation());
    }

    Type type() const override { return type_; }
    int count() const override { return count_; }
    UIImageOrientation orientation() const override { return orientation_; }

    CGSize size(int index) const override {
        QByteArray bytes = data;
        const QSize size = Reader(bytes, type_, index).reader.size();
        return {double(size.width()), double(size.height())};
    }

protected:
    QImage read(int index, int atLeast) const override {
        QByteArray bytes = data;
        Reader file(bytes, type_, index);
        QSize size = file.reader.size();
        const bool isReduced = type_ == Type::jpeg && atLeast < std::max(size.width(), size.height());
        // 4000 x 3000 with 1000 asked for becomes 1000 x 750. A very thin picture keeps at least
        // one pixel.
        if (isReduced) size = size.scaled(atLeast, atLeast, Qt::KeepAspectRatio).expandedTo({1, 1});
        // Judged by the reduced size, so a photo too large to be read whole can still be read
        // small.
        if (!isBearable(size.width(), size.height())) return {};
        if (type_ == Type::jpeg && !reachesItsEnd(data)) return readCutJpeg(data);
        if (type_ == Type::jpeg) {
            // A null picture here, as from readSmallJpeg below, passes the file on to the next
            // way.
            if (const QImage inks = readInkJpeg(data, atLeast); !inks.isNull()) return inks;
        }
        if (type_ == Type::bmp && !holdsItsPixels(data)) return {};
        if (isReduced) {
            if (const QImage small = readSmallJpeg(data, atLeast); !small.isNull()) return small;
            file.reader.setScaledSize(size);
        }
        return toSRGB(file.reader.read());
    }

private:
    QByteArray data;
    Type type_;
    int count_ = 1;
    UIImageOrientation orientation_ = UIImageOrientation::up;
};

} // namespace

Ref<CGImageSource> openWithQt(const QByteArray& data, CGImageSource::Type type) {
    auto source = make<QtImageSource>(data, type);
    const CGSize size = source->size(0);
    if (isBearable(size.width, size.height)) return source;
    // Phones take photos of 200 megapixels. They are never read whole.
    constexpr double mostOfJpeg = 1 << 28;
    // The width is asked too, since an unreadable size is -1 by -1, whose product 1 would pass.
    // 16320 x 12240 is about 200 million and stays below 2^28 = 268435456.
    const bool isLargePhoto =
        type == CGImageSource::Type::jpeg && size.width >= 1 && size.width * size.height <= mostOfJpeg;
    return isLargePhoto ? source : nullptr;
}
