// Feeds damaged images to the codec until its time is over. Whatever crashes it lies in "fuzz-images.last" afterwards.
//
//     fuzz-images [seconds] [first number] [file…]
//
// Files that are named are decoded as they are.

#include "animated-image/ZqImage.h"
#include "animated-image/ZqImageDecoder.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/PngChunks.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "tests/pictures/MovingFiles.h"

#include <QElapsedTimer>
#include <QFile>
#include <QGuiApplication>

#include <cstdio>
#include <random>

using namespace Qt::StringLiterals;

namespace {

using Random = std::mt19937;

// The result is from 0 to end - 1. An end of 0, as from an empty file, counts as 1 and gives 0
// instead of a division by zero.
int below(Random& random, qint64 end) {
    return int(random() % quint64(std::max<qint64>(end, 1)));
}

// Images of each kind, still and moving, of whole frames and of parts that build on each other.
std::vector<QByteArray> soundFiles() {
    std::vector<QByteArray> files;
    for (const ZqImageType type : {ZqImageType::gif, ZqImageType::png, ZqImageType::webp}) {
        for (const bool lossless : {false, true}) {
            for (const int count : {1, 4}) {
                ZqImageEncoder encoder(type);
                encoder.lossless = lossless;
                for (int i = 0; i < count; ++i) {
                    const auto frame = UIGraphicsImageRenderer({24.0 + i, 16}, 1).image([&](CGContext& context) {
                        context.fill({0, 0, 12, 16}, UIColor(1, 0.2 * i, 0));
                        context.fill({double(i), 4, 8, 8}, UIColor(0, 0, 1, 0.5));
                    });
                    encoder.addImage(frame, 0.1 * i);
                }
                files.push_back(encoder.encode());
            }
        }
    }
    std::vector<ColorFrame> parts{{{0, 0, 24, 16}, Qt::red}};
    // 3 and 2 have no common factor, so the six parts after the full red one meet each pair of
    // disposal and blending once.
    for (int i = 0; i < 6; ++i)
        parts.push_back({{2 * i, i, 8, 8}, QColor(0, 0, 255, 128), ZqFrameDispose(i % 3), ZqFrameBlend(i % 2)});
    // Repeated so that these files come up more often: they make 8 of 20.
    for (int i = 0; i < 4; ++i) {
        files.push_back(apngFile({24, 16}, parts));
        files.push_back(webpFile({24, 16}, parts));
    }
    return files;
}

void damage(QByteArray& file, const std::vector<QByteArray>& others, Random& random) {
    const auto place = [&] { return below(random, file.size()); };
    // Five kinds of damage get one draw in eight each, and single bytes get the other three.
    switch (below(random, 8)) {
    case 0:
        file.truncate(place());
        break;
    case 1:
        file.remove(place(), below(random, 64));
        break;
    case 2: {
        const int from = place();
        file.insert(place(), file.mid(from, below(random, 256)));
        break;
    }
    case 3: {
        // Numbers at which sizes and sums run over.
        constexpr quint32 edges[] = {0, 1, 0xFF, 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF, 0xFFFFFFF4, 0x00010000};
        const quint32 number = edges[below(random, std::size(edges))];
        const int at = place();
        // The highest byte goes first, as PNG stores its numbers: 0x00010000 is written as 0, 1,
        // 0, 0. Near the end only the bytes that fit are written.
        for (int i = 0; i < 4 && at + i < file.size(); ++i)
            file[at + i] = char(number >> 8 * (3 - i));
        break;
    }
    case 4: {
        const QByteArray& other = others[std::size_t(below(random, qint64(others.size())))];
        file = file.left(place()) + other.mid(below(random, other.size()));
        break;
    }
    default:
        // One to four bytes. An empty file has no place to write to, and place() would still give
        // 0.
        for (int i = below(random, 4); i >= 0 && !file.isEmpty(); --i)
            file[place()] = char(random());
    }
}

// Most damage to a PNG is noticed by its checksums. With new ones the decoder has to look at it.
void repairChecksums(QByteArray& file) {
    QByteArray repaired(pngSignature);
    const auto chunks = pngChunks(file);
    for (const PngChunk& chunk : chunks)
        appendPngChunk(repaired, chunk.type, chunk.data);
    // Without a chunk the file is no PNG, or no longer one, and stays as it is.
    if (!chunks.empty()) file = repaired;
}

// Looks at all frames, also out of order.
int decodeAll(const QByteArray& file, Random& random) {
    const auto source = CGImageSource::create(file);
    constexpr double largest = 1 << 20;
    // A damaged header can claim a huge canvas. Above 1024 by 1024 pixels the file is skipped
    // before its frames are decoded.
    if (source && source->size(0).width * source->size(0).height > largest) return 0;
    const auto image = ZqImage::fromData(file);
    if (!image) return 0;
    // Starts at 1 for a file that opens, so main can tell it from 0, and more than 2 means that at
    // least two frames came out.
    int whole = 1;
    const int count = std::min(image->animatedImageFrameCount(), 50);
    for (int i = 0; i < count; ++i) {
        // Every third step jumps to any frame, so that frames which build on earlier ones are also
        // asked for out of turn.
        const int index = i % 3 == 2 ? below(random, count) : i;
        whole += image->animatedImageFrameAtIndex(index) != nullptr;
        image->animatedImageDurationAtIndex(index);
    }
    return whole;
}

} // namespace

int main(int count, char** arguments) {
    const double seconds = count > 1 ? std::atof(arguments[1]) : 10;
    unsigned number = count > 2 ? unsigned(std::atoi(arguments[2])) : 1;
    Random random(number);
    for (int i = 3; i < count; ++i) {
        QFile file(QString::fromLocal8Bit(arguments[i]));
        if (file.open(QIODevice::ReadOnly))
            std::printf("%s: %d frames\n", arguments[i], decodeAll(file.readAll(), random));
    }

    const auto files = soundFiles();
    QFile last(u"fuzz-images.last"_s);
    if (!last.open(QIODevice::WriteOnly | QIODevice::Unbuffered)) return 1;
    QElapsedTimer time;
    time.start();
    qint64 decoded = 0, moving = 0, done = 0;
    for (; double(time.elapsed()) < seconds * 1000; ++number, ++done) {
        // The number alone sets the file and its damage, so a run can be repeated from it or go on
        // where the last one ended.
        random.seed(number);
        QByteArray file = files[number % files.size()];
        for (int i = below(random, 2); i >= 0; --i)
            damage(file, files, random);
        // Every fourth number keeps its broken checksums, so the checks on them are tried as well.
        if (number % 4 > 0) repairChecksums(file);
        // Written before decoding and without a buffer, so a crash leaves the guilty file on disk.
        // It is emptied first, or the end of a longer one would remain.
        last.resize(0);
        last.seek(0);
        last.write(file);
        const int frames = decodeAll(file, random);
        decoded += frames > 0;
        moving += frames > 2;
    }
    last.remove();
    std::printf("%lld damaged images, %lld of them with a picture, %lld moving; next number: %u\n", done, decoded,
                moving, number);
}
