#include "animated-image/readFrames.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/PngChunks.h"

#include <QtEndian>

namespace {

quint32 number(QByteArrayView data, qsizetype offset) {
    return qFromBigEndian<quint32>(data.data() + offset);
}

// Frames share all parts of the file but their pixels, so each can be written as a file of its own.
struct Apng {
    // Keeps what the views below look at.
    QByteArray file;
    std::vector<PngChunk> beforePixels, afterPixels;
    std::vector<std::vector<QByteArrayView>> pixels;
    ZqImageFrames animation;

    QByteArray stillFile(std::size_t index) const {
        QByteArray png(pngSignature);
        for (const PngChunk& chunk : beforePixels) {
            QByteArray data = chunk.data.toByteArray();
            if (chunk.type == "IHDR") {
                qToBigEndian(quint32(animation.frames[index].area.width()), data.data());
                qToBigEndian(quint32(animation.frames[index].area.height()), data.data() + 4);
            }
            appendPngChunk(png, chunk.type, data);
        }
        for (const QByteArrayView data : pixels[index])
            appendPngChunk(png, "IDAT", data);
        for (const PngChunk& chunk : afterPixels)
            appendPngChunk(png, chunk.type, chunk.data);
        return png;
    }
};

// Takes the parts one after the other. Each must come where the format allows it.
class ApngReader {
public:
    explicit ApngReader(const QByteArray& file) { apng.file = file; }

    std::optional<Apng> read() {
        const auto chunks = pngChunks(apng.file);
        if (chunks.size() < 3 || chunks.front().type != "IHDR" || chunks.back().type != "IEND") return std::nullopt;
        for (const PngChunk& chunk : chunks) {
            if (!take(chunk)) return std::nullopt;
            previous = chunk.type;
        }
        const bool isWhole =
            hasPixels && promisedFrames == apng.pixels.size() &&
            std::none_of(apng.pixels.begin(), apng.pixels.end(), [](const auto& data) { return data.empty(); });
        return isWhole && apng.animation.isPlayable() ? std::optional(std::move(apng)) : std::nullopt;
    }

private:
    bool take(const PngChunk& chunk) {
        if (previous == "fcTL" && chunk.type != "IDAT" && chunk.type != "fdAT") return false;
        if (chunk.type == "acTL") return takeControl(chunk.data);
        if (chunk.type == "fcTL") return takeFrame(chunk.data);
        if (chunk.type == "fdAT") return takeFrameData(chunk.data);
        if (chunk.type == "IDAT") return takeData(chunk.data);
        if (chunk.type == "IHDR") {
            if (!previous.isEmpty() || chunk.data.size() != 13) return false;
            const quint32 width = number(chunk.data, 0), height = number(chunk.data, 4);
            if (!isBearable(width, height)) return false;
            apng.animation.canvas = {int(width), int(height)};
        }
        (hasPixels ? apng.afterPixels : apng.beforePixels).push_back(chunk);
        return true;
    }

    bool takeControl(QByteArrayView data) {
        if (hasControl || data.size() != 8) return false;
        hasControl = true;
        promisedFrames = number(data, 0);
        apng.animation.loopCount = int(std::min<quint32>(number(data, 4), std::numeric_limits<int>::max()));
        return true;
    }

    // Frames and their data are counted through.
    bool isNext(QByteArrayView data) { return number(data, 0) == sequence++; }

    bool takeFrame(QByteArrayView data) {
        if (data.size() != 26 || !isNext(data)) return false;
        const auto side = [&](qsizetype offset) { return int(std::min<quint32>(number(data, offset), 1 << 24)); };
        const auto word = [&](qsizetype offset) { return qFromBigEndian<quint16>(data.data() + offset); };
        ZqImageFrame frame;
        frame.area = {side(12), side(16), side(4), side(8)};
        frame.duration = double(word(20)) / (word(22) == 0 ? 100 : word(22));
        frame.dispose = data[24] == 1   ? ZqFrameDispose::background
                        : data[24] == 2 ? ZqFrameDispose::previous
                                        : ZqFrameDispose::none;
        frame.blend = data[25] == 1 ? ZqFrameBlend::over : ZqFrameBlend::none;
        apng.animation.frames.push_back(frame);
        apng.pixels.emplace_back();
        return true;
    }

    bool takeFrameData(QByteArrayView data) {
        if (data.size() < 5 || !isNext(data) || (previous != "fcTL" && previous != "fdAT")) return false;
        apng.pixels.back().push_back(data.sliced(4));
        return true;
    }

    // The picture that other programs show. It is a frame only if one was announced right before it.
    bool takeData(QByteArrayView data) {
        if (hasPixels && previous != "IDAT") return false;
        if (!hasPixels) isFrame = previous == "fcTL";
        hasPixels = true;
        if (isFrame) apng.pixels.back().push_back(data);
        return true;
    }

    Apng apng;
    QByteArrayView previous;
    quint32 sequence = 0;
    std::size_t promisedFrames = 0;
    bool hasControl = false;
    bool hasPixels = false;
    bool isFrame = false;
};

} // namespace

std::optional<ZqImageFrames> readApngFrames(const QByteArray& file) {
    auto read = ApngReader(file).read();
    if (!read) return std::nullopt;
    const auto apng = std::make_shared<const Apng>(std::move(*read));
    ZqImageFrames animation = apng->animation;
    animation.read = [apng](int index) {
        const auto source = CGImageSource::create(apng->stillFile(std::size_t(index)));
        const auto image = source ? source->image(0) : nullptr;
        return image ? image->pixels() : QImage();
    };
    return animation;
}
