/*
 * Turns a picture into the bytes of a PNG. pngBytes cuts the rows into pieces of about a mebibyte;
 * each is converted, filtered and compressed without needing the result of another. The outputs
 * still join into one zlib stream, because only the last piece ends it and the checksums of the
 * pieces are combined in order. The header and the chunks about colour and resolution go in front,
 * as PNG wants them before the pixels.
 */
#include "platform/graphics/PngBytes.h"

#include "platform/foundation/inParallel.h"
#include "platform/graphics/PngChunks.h"

#include <QImage>
#include <QtEndian>

#include <zlib.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <cstring>
#include <vector>

namespace {

using Bytes = std::vector<uchar>;

struct Layout {
    QImage::Format format;
    char colors; // as the file names them
    int step;    // bytes a pixel
};

// The bytes of the chosen format lie in memory as PNG stores them, so rows can be copied out
// directly. RGBA8888 is not premultiplied: converting to it divides the alpha out again.
Layout layoutOf(const QImage& image) {
    if (image.format() == QImage::Format_Grayscale8) return {QImage::Format_Grayscale8, 0, 1};
    if (image.hasAlphaChannel()) return {QImage::Format_RGBA8888, 6, 4};
    return {QImage::Format_RGB888, 2, 3};
}

QByteArray bigEndian(quint32 number) {
    QByteArray bytes(4, Qt::Uninitialized);
    qToBigEndian(number, bytes.data());
    return bytes;
}

// What a row is written as: the difference to what its neighbours let expect. Rows have a pixel of zeros in front.
class RowFilter {
public:
    RowFilter(int length, int step)
        : length(length)
        , step(step) {
        for (Bytes& each : tries)
            each.resize(std::size_t(length));
    }

    // The kind of the filter and the bytes, by the usual rule: the smallest sum compresses best.
    void write(const uchar* row, const uchar* above, uchar* out) {
        // The zeros in front let the first pixel read its left and corner neighbours like the
        // others: left[i] is x[i - step].
        const uchar *const x = row + step, *const left = row, *const up = above + step, *const corner = above;
        const int count = length; // no byte that is written can change it
        const auto fill = [&, count](int kind, auto expected) {
            uchar* const differences = tries[std::size_t(kind)].data();
            for (int i = 0; i < count; ++i)
                differences[i] = uchar(x[i] - expected(i));
        };
        fill(0, [](int) { return 0; });
        fill(1, [=](int i) { return left[i]; });
        fill(2, [=](int i) { return up[i]; });
        fill(3, [=](int i) { return (left[i] + up[i]) / 2; });
        // PNG takes whichever of left, up and corner is closest to a + b - c; ties go to a, then
        // b. With a = 10, b = 20, c = 12 the distances are 8, 2 and 6, so 20 is expected.
        fill(4, [=](int i) {
            const auto a = short(left[i]), b = short(up[i]), c = short(corner[i]);
            const auto toA = short(std::abs(b - c)), toB = short(std::abs(a - c)), toC = short(std::abs(a + b - 2 * c));
            const short other = toB <= toC ? b : c;
            return toA <= toB && toA <= toC ? a : other;
        });
        // Bytes count as signed here: a difference of 255 weighs 1, as it means -1.
        const auto size = [count](const Bytes& differences) {
            const uchar* const bytes = differences.data();
            int sum = 0;
            for (int i = 0; i < count; ++i)
                sum += std::abs(int(std::int8_t(bytes[i])));
            return sum;
        };
        // Of equal sums the first wins, and the place in the array is the number that PNG gives
        // the filter.
        const auto best = std::ranges::min_element(tries, {}, size);
        *out = uchar(best - tries.begin());
        std::memcpy(out + 1, best->data(), std::size_t(length));
    }

private:
    const int length, step;
    std::array<Bytes, 5> tries;
};

// Some rows, filtered.
Bytes filteredRows(const QImage& image, const Layout& layout, int top, int bottom) {
    // The row above the piece is read along, as the filters need it although another piece writes
    // it.
    const int length = image.width() * layout.step, first = std::max(top - 1, 0);
    const QImage rows =
        QImage(image.constScanLine(first), image.width(), bottom - first, image.bytesPerLine(), image.format())
            .convertToFormat(layout.format);
    Bytes row(std::size_t(length + layout.step)), above(row.size());
    const auto read = [&](int y) { std::memcpy(row.data() + layout.step, rows.constScanLine(y - first), length); };
    // At the top of the picture `above` keeps its zeros, as PNG expects.
    if (top > 0) {
        read(first);
        row.swap(above);
    }
    RowFilter filter(length, layout.step);
    Bytes result(std::size_t(length + 1) * std::size_t(bottom - top));
    for (int y = top; y < bottom; ++y) {
        read(y);
        filter.write(row.data(), above.data(), result.data() + std::size_t(length + 1) * std::size_t(y - top));
        // Both buffers keep their zeros in front, since `read` writes only behind them.
        row.swap(above);
    }
    return result;
}

// A piece of one long stream, which the next piece goes on with.
QByteArray deflated(Bytes& bytes, int level, int strategy, bool isLast) {
    z_stream stream{};
    // Negative window bits leave out zlib's own header and checksum, which pngBytes adds once for
    // all pieces.
    if (deflateInit2(&stream, level, Z_DEFLATED, -MAX_WBITS, 8, strategy) != Z_OK) throw std::bad_alloc();
    constexpr uLong endOfPiece = 16;
    QByteArray result(qsizetype(deflateBound(&stream, bytes.size()) + endOfPiece), Qt::Uninitialized);
    stream.next_in = bytes.data();
    stream.avail_in = uInt(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(result.data());
    stream.avail_out = uInt(result.size());
    // A sync flush ends on a whole byte without marking the end of the stream, so the next piece
    // can be appended directly.
    deflate(&stream, isLast ? Z_FINISH : Z_SYNC_FLUSH);
    result.truncate(qsizetype(stream.total_out));
    deflateEnd(&stream);
    return result;
}

// In photos next to nothing repeats. Not to look for it is quicker then, and makes smaller files.
int strategyFor(const Bytes& bytes, int level) {
    constexpr std::size_t samples = 8, length = 6000;
    if (bytes.size() < 4 * samples * length) return Z_FILTERED;
    Bytes some;
    for (std::size_t i = 0; i < samples; ++i) {
        const auto from = bytes.begin() + std::ptrdiff_t(i * (bytes.size() / samples));
        some.insert(some.end(), from, from + length);
    }
    const auto size = [&](int strategy) { return deflated(some, level, strategy, true).size(); };
    return size(Z_HUFFMAN_ONLY) < size(Z_FILTERED) ? Z_HUFFMAN_ONLY : Z_FILTERED;
}

} // namespace

QByteArray pngBytes(const QImage& image, int level) {
    if (image.isNull()) return {};
    constexpr int bytesOfPiece = 1 << 20;
    const Layout layout = layoutOf(image);
    // At 1000 pixels of four bytes a piece gets 1048576 / 4000 = 262 rows, so 1000 rows make 4
    // pieces, the last with 214.
    const int rows = std::max(bytesOfPiece / (image.width() * layout.step), 1),
              count = (image.height() + rows - 1) / rows;

    // Checksum and length are those of the filtered bytes before compression, as adler32_combine
    // needs them.
    struct Piece {
        QByteArray bytes;
        uLong checksum = 0;
        z_off_t length = 0;
    };
    std::vector<Piece> pieces(count);
    inParallel(count, [&](int number) {
        const int top = number * rows;
        Bytes filtered = filteredRows(image, layout, top, std::min(top + rows, image.height()));
        pieces[std::size_t(number)] = {deflated(filtered, level, strategyFor(filtered, level), number == count - 1),
                                       adler32_z(adler32(0, nullptr, 0), filtered.data(), filtered.size()),
                                       z_off_t(filtered.size())};
    });

    uLong checksum = adler32(0, nullptr, 0);
    for (const Piece& piece : pieces)
        checksum = adler32_combine(checksum, piece.checksum, piece.length);
    // The zlib header belongs before the first piece only, and the checksum of all filtered bytes
    // after the last.
    pieces.front().bytes.prepend("\x78\x01", 2);
    pieces.back().bytes.append(bigEndian(quint32(checksum)));

    QByteArray file(pngSignature);
    const char header[] = {8, layout.colors, 0, 0, 0};
    appendPngChunk(file, "IHDR",
                   bigEndian(quint32(image.width())) + bigEndian(quint32(image.height())) +
                       QByteArray(header, sizeof header));
    // The colours are sRGB, meant perceptually.
    appendPngChunk(file, "sRGB", QByteArray(1, '\0'));
    appendPngChunk(file, "pHYs",
                   bigEndian(quint32(image.dotsPerMeterX())) + bigEndian(quint32(image.dotsPerMeterY())) + '\x01');
    qsizetype size = file.size();
    for (const Piece& piece : pieces)
        size += piece.bytes.size() + 12;
    file.reserve(size + 12);
    // Each piece is freed once it is copied, so the compressed picture is not held twice until the
    // end.
    for (Piece& piece : pieces)
        appendPngChunk(file, "IDAT", std::exchange(piece.bytes, {}));
    appendPngChunk(file, "IEND", QByteArray());
    return file;
}
