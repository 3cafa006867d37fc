/*
 * Reads GIF animations in two stages. A parser first walks the whole file and notes for each
 * complete frame where its palette and packed colours lie, without unpacking them. The source then
 * unpacks and paints a frame when it is asked for, on a canvas it keeps between calls. As frames
 * may build on earlier ones, each knows the frame where drawing has to begin; playing in order
 * goes on from the canvas, while a jump back starts again from there.
 */
#include "platform/graphics/ImageSources.h"

#include <array>
#include <cstring>
#include <mutex>
#include <optional>
#include <vector>

namespace {

// What becomes of a frame before the next one is drawn: it stays, its area is emptied, or the
// canvas returns to what it was before.
enum class Disposal { keep, clear, restore };

struct Frame {
    QRect area;
    double delay = 0;
    Disposal disposal = Disposal::keep;
    // Colour numbers run from 0 to 255, so -1 matches none and the frame is opaque.
    int transparentIndex = -1;
    bool isInterlaced = false;
    // An offset into the bytes of the Gif, like `pixels`, so a frame means nothing without them.
    qsizetype palette = 0;
    int paletteSize = 0;
    // Where the compressed pixels begin: the smallest code size, then the blocks.
    qsizetype pixels = 0;
    // The earliest frame with which drawing must begin to arrive at this one.
    int start = 0;
};

struct Gif {
    QByteArray data;
    QSize canvas;
    // Stays 1 when the file has no looping extension.
    int loopCount = 1;
    std::vector<Frame> frames;
};

// Walks through the blocks without looking at pixels. Ends where the file does; frames that are cut off do not count.
class GifParser {
public:
    // Good for one parse, which moves the result out.
    explicit GifParser(const QByteArray& data) { gif.data = data; }

    Gif parse() {
        gif.canvas = {word(6), word(8)};
        const int flags = byte(10);
        at = 13;
        if (flags & 0x80) readPalette(flags, globalPalette, globalPaletteSize);
        while (at < gif.data.size()) {
            const int kind = byte(at++);
            if (kind == 0x21) {
                readExtension();
            } else if (kind == 0x2C) {
                readFrame();
            } else {
                // The end marker 0x3B lands here, as does anything unknown; the frames found so
                // far are kept.
                break;
            }
        }
        return std::move(gif);
    }

private:
    // Zero past the end lets the headers be read without checks. Whether a frame was cut off shows
    // later, when its blocks are skipped.
    int byte(qsizetype offset) const { return offset < gif.data.size() ? uchar(gif.data[offset]) : 0; }
    int word(qsizetype offset) const { return byte(offset) | byte(offset + 1) << 8; }

    void readPalette(int flags, qsizetype& palette, int& size) {
        palette = at;
        // From 2 to 256 colours of three bytes each: flags ending in 7 give 2 << 7 = 256 colours,
        // 768 bytes.
        size = 2 << (flags & 7);
        at += 3 * size;
    }

    // Whether the chain of blocks ends within the file.
    bool skipBlocks() {
        while (at < gif.data.size()) {
            const int length = byte(at++);
            if (length == 0) return true;
            // This may jump past the end; then the loop stops and the chain counts as cut off.
            at += length;
        }
        return false;
    }

    void readExtension() {
        const int label = byte(at++);
        if (label == 0xF9) {
            // Here `at` is still on the length byte of the block, so the flags follow one byte
            // later.
            const int flags = byte(at + 1), disposal = flags >> 2 & 7;
            next.disposal = disposal == 2 ? Disposal::clear : disposal == 3 ? Disposal::restore : Disposal::keep;
            next.delay = word(at + 2) / 100.0;
            next.transparentIndex = flags & 1 ? byte(at + 4) : -1;
        } else if (label == 0xFF && QByteArrayView(gif.data)
                                        .sliced(std::min(at, gif.data.size()))
                                        .startsWith("\x0BNETSCAPE2.0\x03\x01")) {
            // The count follows one length byte, eleven letters and the bytes 3 and 1: 1 + 11 + 2
            // = 14.
            gif.loopCount = word(at + 14);
        }
        skipBlocks();
    }

    void readFrame() {
        // Delay, disposal and clear colour count for one frame. They are taken here even if the
        // frame is then dropped, so they cannot pass to a later one.
        Frame frame = std::exchange(next, {});
        frame.area = {word(at), word(at + 2), word(at + 4), word(at + 6)};
        const int flags = byte(at + 8);
        at += 9;
        frame.palette = globalPalette;
        frame.paletteSize = globalPaletteSize;
        if (flags & 0x80) readPalette(flags, frame.palette, frame.paletteSize);
        frame.isInterlaced = flags & 0x40;
        frame.pixels = at++;
        // A chain that ends within the file proves that the palettes before it lie within it too.
        // The drawing code relies on this and reads both without checking offsets.
        if (!skipBlocks() || !isBearable(frame.area.width(), frame.area.height())) return;

        // A frame that hides all before it needs none of them.
        const int index = int(gif.frames.size());
        const bool hidesAll = frame.transparentIndex < 0 && frame.area.contains(QRect({}, gif.canvas));
        frame.start = index == 0 || hidesAll ? index : startOfNext;
        const bool leavesNothing = frame.disposal == Disposal::clear && frame.area.contains(QRect({}, gif.canvas));
        // A frame that is taken back leaves the next one with the same needs as before. If frame 0
        // stays, frame 1 is opaque, covers the canvas and is restored, and frame 2 is small, they
        // start at 0, 1 and 0.
        startOfNext = leavesNothing ? index + 1 : frame.disposal == Disposal::restore ? startOfNext : frame.start;
        gif.frames.push_back(frame);
    }

    Gif gif;
    qsizetype at = 0;
    qsizetype globalPalette = 0;
    int globalPaletteSize = 0;
    Frame next;
    int startOfNext = 0;
};

// The colour numbers of a frame, row after row. Nothing when the codes are damaged or too few.
std::optional<std::vector<uchar>> unpack(const Gif& gif, const Frame& frame) {
    const auto* data = reinterpret_cast<const uchar*>(gif.data.constData());
    qsizetype at = frame.pixels;
    const int smallest = data[at++];
    // Up to 8 bits, so each colour number fits a byte.
    if (smallest < 1 || smallest > 8) return std::nullopt;
    const int clear = 1 << smallest, end = clear + 1;

    // Each code is another code and one more colour.
    constexpr int mostCodes = 4096;
    std::array<std::uint16_t, mostCodes> prefix;
    std::array<uchar, mostCodes> last, first;
    std::array<std::uint16_t, mostCodes> length;
    for (int i = 0; i < clear; ++i)
        prefix[i] = 0, last[i] = first[i] = uchar(i), length[i] = 1;

    const std::size_t total = std::size_t(frame.area.width()) * std::size_t(frame.area.height());
    std::vector<uchar> colors(total);
    std::size_t done = 0;
    int known = end + 1, width = smallest + 1, previous = -1;
    std::uint32_t bits = 0;
    int bitCount = 0, blockLeft = 0;
    while (done < total) {
        // A code may run across two blocks. A block of length zero here means that the codes ended
        // before all pixels were filled.
        while (bitCount < width) {
            if (blockLeft == 0) blockLeft = data[at++];
            if (blockLeft == 0) return std::nullopt;
            bits |= std::uint32_t(data[at++]) << bitCount;
            bitCount += 8;
            --blockLeft;
        }
        const int code = int(bits & ((1u << width) - 1));
        bits >>= width;
        bitCount -= width;

        if (code == clear) {
            known = end + 1, width = smallest + 1, previous = -1;
            continue;
        }
        // A code equal to `known` is the very one about to be entered. That works only with a
        // previous code to build it from, so the first code after a clear has to be a plain
        // colour.
        if (code == end || code > known || (code == known && previous < 0)) return std::nullopt;
        if (previous >= 0 && known < mostCodes) {
            prefix[known] = std::uint16_t(previous);
            first[known] = first[previous];
            // With smallest size 2, the codes 4, 1, 6 use number 6 before it is known. It becomes
            // the previous run, 1, followed by its own first colour, so the pixels are 1, 1, 1.
            last[known] = first[code == known ? previous : code];
            length[known] = std::uint16_t(length[previous] + 1);
            // At 4096 entries the table stays as it is, with codes of 12 bits, until a clear code
            // comes.
            if (++known == 1 << width && width < 12) ++width;
        }
        // The colours of a code come out last one first.
        int each = code;
        for (std::size_t target = done + length[code]; target > done; each = prefix[each]) {
            // A last run may reach beyond the final pixel; what is too much is dropped.
            if (--target < total) colors[target] = last[each];
        }
        done = std::min(done + length[code], total);
        previous = code;
    }
    return colors;
}

// Whether the frame was whole. A damaged one leaves the canvas alone.
bool drawFrame(QImage& canvas, const Gif& gif, const Frame& frame) {
    const auto colors = unpack(gif, frame);
    if (!colors) return false;
    std::array<QRgb, 256> palette;
    // Colour numbers beyond the palette come out as opaque black, so a frame without a clear
    // colour really covers its whole area.
    palette.fill(0xFF000000);
    const auto* entries = reinterpret_cast<const uchar*>(gif.data.constData()) + frame.palette;
    for (int i = 0; i < frame.paletteSize; ++i)
        palette[i] = qRgb(entries[3 * i], entries[3 * i + 1], entries[3 * i + 2]);

    const int width = frame.area.width(), height = frame.area.height();
    // Offsets in the file are never negative, so a frame can stick out only to the right and
    // below. Without any overlap the bottom is -1 and every row is skipped.
    const QRect visible = frame.area & canvas.rect();
    const auto drawRow = [&](int stored, int y) {
        if (frame.area.y() + y > visible.bottom()) return;
        const uchar* source = colors->data() + std::size_t(stored) * width;
        auto* target = reinterpret_cast<QRgb*>(canvas.scanLine(frame.area.y() + y)) + frame.area.x();
        for (int x = 0; x < visible.width(); ++x) {
            if (source[x] != frame.transparentIndex) target[x] = palette[source[x]];
        }
    };
    int stored = 0;
    if (frame.isInterlaced) {
        // Rows are stored in four passes, each with a first row and a step. For a height of 10
        // they go to 0, 8, then 4, then 2, 6, then 1, 3, 5, 7, 9.
        constexpr int passes[][2] = {{0, 8}, {4, 8}, {2, 4}, {1, 2}};
        for (const auto& [first, step] : passes) {
            for (int y = first; y < height; y += step)
                drawRow(stored++, y);
        }
    } else {
        for (int y = 0; y < height; ++y)
            drawRow(y, y);
    }
    return true;
}

class GifSource : public CGImageSource {
public:
    explicit GifSource(Gif parsed)
        : gif(std::move(parsed)) {}

    Type type() const override { return Type::gif; }
    int count() const override { return int(gif.frames.size()); }
    CGSize size(int) const override { return {double(gif.canvas.width()), double(gif.canvas.height())}; }
    int loopCount() const override { return gif.loopCount; }
    double delay(int index) const override { return index >= 0 && index < count() ? gif.frames[index].delay : 0; }
    int firstNeeded(int index) const override { return gif.frames[index].start; }

protected:
    QImage read(int index, int) const override {
        // Reading changes the kept canvas and picture, so calls take turns. The parsed file never
        // changes and the other methods need no lock.
        const std::lock_guard lock(mutex);
        if (index == shownIndex) return shown;
        const int start = gif.frames[index].start;
        // The canvas can be used only if it stands between the start and the wanted frame.
        // Otherwise it is emptied and drawing begins at the start.
        if (canvas.isNull() || next > index || next < start) {
            canvas = QImage(gif.canvas, QImage::Format_ARGB32_Premultiplied);
            canvas.fill(Qt::transparent);
            next = start;
        }
        for (; next < index; ++next)
            leave(gif.frames[next]);
        const Frame& frame = gif.frames[index];
        // Shares its pixels with the canvas until the first row is written, so the canvas still
        // holds the state before this frame.
        QImage drawn = canvas;
        const bool isWhole = drawFrame(drawn, gif, frame);
        // Playing on, a frame that stays need not be drawn a second time.
        if (frame.disposal == Disposal::keep) canvas = drawn, ++next;
        // A damaged frame gives a null image, which is remembered like any other.
        shown = isWhole ? drawn : QImage();
        shownIndex = index;
        return shown;
    }

private:
    // Brings the canvas to what the frame leaves behind.
    void leave(const Frame& frame) const {
        // A restored frame needs no work, since it was never drawn on this canvas; a cleared one
        // just has its area emptied, four bytes for each pixel.
        if (frame.disposal == Disposal::keep) drawFrame(canvas, gif, frame);
        if (frame.disposal != Disposal::clear) return;
        const QRect area = frame.area & canvas.rect();
        for (int y = area.top(); y <= area.bottom(); ++y)
            std::memset(canvas.scanLine(y) + 4 * area.x(), 0, 4 * std::size_t(area.width()));
    }

    const Gif gif;
    mutable std::mutex mutex;
    // What lies there when frame `next` is about to be drawn.
    mutable QImage canvas;
    mutable int next = 0;
    mutable QImage shown;
    mutable int shownIndex = -1;
};

} // namespace

// Gives null without a single complete frame. Damaged codes are not noticed here but when the
// frame is read.
Ref<CGImageSource> openGif(const QByteArray& data) {
    Gif gif = GifParser(data).parse();
    if (gif.frames.empty() || !isBearable(gif.canvas.width(), gif.canvas.height())) return nullptr;
    return make<GifSource>(std::move(gif));
}
