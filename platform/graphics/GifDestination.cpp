/*
 * Builds an animated GIF in memory. Each added picture is reduced to a palette and colour numbers,
 * which are packed and appended with their own header to one growing run of bytes. The file header
 * is put in front only at the end, so finalizing leaves the collected frames as they are. The
 * first frame accepted fixes the size for all that follow.
 */
#include "platform/graphics/GifDestination.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/Palette.h"

#include <bit>
#include <cmath>

namespace {

// Packs colour numbers into codes of growing width, in blocks of at most 255 bytes.
class Packer {
public:
    Packer(QByteArray& target, int bitsPerColor)
        : target(target)
        , clear(1 << bitsPerColor)
        , numbers(tableSize)
        , keys(tableSize) {
        target.append(char(bitsPerColor));
        reset();
    }

    // Needs at least one colour. A pair of known code and next colour is looked up under one key;
    // while it is found, the run grows, otherwise the code goes out and the pair gets the next
    // number.
    void pack(const std::vector<unsigned char>& colors) {
        write(clear);
        int code = colors[0];
        for (std::size_t i = 1; i < colors.size(); ++i) {
            const int key = code << 8 | colors[i];
            // At most 4096 numbers share 9973 slots, so the search for a free one always ends.
            int slot = key % tableSize;
            while (keys[slot] >= 0 && keys[slot] != key)
                slot = (slot + 1) % tableSize;
            if (keys[slot] == key) {
                code = numbers[slot];
                continue;
            }
            write(code);
            code = colors[i];
            // Codes have no more than 12 bits, so a full table is dropped. The colour in hand is
            // kept and begins the first run of the new table.
            if (next == 4096) {
                write(clear);
                reset();
                continue;
            }
            keys[slot] = key;
            numbers[slot] = next;
            // The reader knows each code one step later.
            if (next++ == 1 << width) ++width;
        }
        write(code);
        // The reader adds one more entry after the last code, so the end code may need the wider
        // form: with next at 8 and width 3 it takes four bits.
        if (next == 1 << width && width < 12) ++width;
        write(clear + 1);
        if (bitCount > 0) writeByte();
        endBlock();
        target.append('\0');
    }

private:
    static constexpr int tableSize = 9973;

    void reset() {
        std::fill(keys.begin(), keys.end(), -1);
        next = clear + 2;
        width = std::countr_zero(unsigned(clear)) + 1;
    }

    void write(int code) {
        bits |= std::uint32_t(code) << bitCount;
        for (bitCount += width; bitCount >= 8;)
            writeByte();
    }

    void writeByte() {
        block.append(char(bits & 255));
        bits >>= 8;
        bitCount -= 8;
        if (block.size() == 255) endBlock();
    }

    void endBlock() {
        // A length of zero would end the chain of blocks too early.
        if (block.isEmpty()) return;
        target.append(char(block.size())).append(block);
        block.clear();
    }

    QByteArray& target;
    QByteArray block;
    const int clear;
    int next = 0;
    int width = 0;
    std::uint32_t bits = 0;
    int bitCount = 0;
    std::vector<int> numbers, keys;
};

} // namespace

void GifDestination::addWord(int value) {
    bytes.append(char(value & 255)).append(char(value >> 8 & 255));
}

void GifDestination::add(const Ref<CGImage>& image, double delay) {
    QImage pixels = image->pixels();
    if (width == 0) {
        if (pixels.width() > 0xFFFF || pixels.height() > 0xFFFF) return;
        width = pixels.width(), height = pixels.height();
    } else if (pixels.size() != QSize(width, height)) {
        pixels = pixels.scaled(width, height, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    }
    const IndexedPicture picture(pixels);
    // Five colours give bit_width(4) = 3 bits, so a palette of eight whose last three entries are
    // black.
    const int bitsPerColor = std::max(2, int(std::bit_width(picture.palette.size() - 1)));

    // Delays are whole hundredths: what one frame loses to rounding, the next gets.
    const double end = time + std::max(delay, 0.0);
    // Two delays of 0.125 s become 13 and 12 hundredths, 25 together.
    const int hundredths = int(std::min(std::round(end * 100) - std::round(time * 100), 65535.0));
    time = end;

    constexpr char clearAfterwards = 2 << 2, hasClearColor = 1;
    bytes.append("\x21\xF9\x04").append(char(clearAfterwards | hasClearColor));
    addWord(hundredths);
    // The first zero makes colour number 0 the clear one, the second ends the extension.
    bytes.append('\0').append('\0');

    bytes.append('\x2C');
    for (const int value : {0, 0, width, height})
        addWord(value);
    bytes.append(char(0x80 | (bitsPerColor - 1)));
    for (int i = 0; i < 1 << bitsPerColor; ++i) {
        const QRgb color = std::size_t(i) < picture.palette.size() ? picture.palette[i] : 0;
        bytes.append(char(qRed(color))).append(char(qGreen(color))).append(char(qBlue(color)));
    }
    Packer(bytes, bitsPerColor).pack(picture.pixels);
}

QByteArray GifDestination::finalize() const {
    if (bytes.isEmpty()) return {};
    const auto word = [](int value) { return QByteArray().append(char(value & 255)).append(char(value >> 8 & 255)); };
    QByteArray file = "GIF89a" + word(width) + word(height) + QByteArray(3, '\0');
    file += QByteArray("\x21\xFF\x0BNETSCAPE2.0\x03\x01") + word(loopCount) + '\0';
    return file + bytes + '\x3B';
}
