/*
 * Makes test films without a camera: pictures are computed from sine waves and noise, encoded one
 * by one, and a finished clip can be repeated to any length by copying its packets. The pictures
 * depend only on size and number, so every run encodes the same film.
 */
#include "bench/export/Camera.h"

#include "platform/media/MediaInput.h"
#include "platform/media/MediaOutput.h"
#include "platform/media/VideoEncoder.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

QImage cameraPicture(QSize size, int number) {
    // Built once, with a fixed start value, and holding whole numbers from -6 to 6.
    static const std::vector<int> noise = [] {
        std::vector<int> values(1 << 20);
        std::uint32_t state = 1;
        for (int& value : values) {
            state = state * 1664525 + 1013904223;
            value = int(state >> 24) % 13 - 6;
        }
        return values;
    }();
    static std::vector<int> waves;
    if (waves.empty()) {
        for (int i = 0; i < 8192; ++i)
            waves.push_back(int(std::sin(i * 0.013) * 40 + std::sin(i * 0.071) * 20 + std::sin(i * 0.37) * 12));
    }
    QImage image(size, QImage::Format_RGB32);
    // The sway lies between 140 and 260, which keeps every index into the waves positive. The
    // largest index, x + y + shift + rise, has to stay below 8192: at 1080 by 1920 that holds up
    // to number 2466.
    const int shift = int(std::sin(number * 0.05) * 60) + 200, rise = number * 2;
    for (int y = 0; y < size.height(); ++y) {
        auto* row = reinterpret_cast<std::uint32_t*>(image.scanLine(y));
        for (int x = 0; x < size.width(); ++x) {
            const int wave =
                waves[std::size_t(x + shift)] + waves[std::size_t(y + rise)] + waves[std::size_t(x + y + shift + rise)];
            // The mask keeps the index within the 1 << 20 entries of noise.
            const int grain = noise[std::size_t(x * 31 + y * 1777 + number * 7919) & 0xfffff];
            const auto channel = [&](int base) { return std::uint32_t(std::clamp(base + wave + grain, 0, 255)); };
            row[x] = 0xff000000 | channel(150) << 16 | channel(120) << 8 | channel(90);
        }
    }
    return image;
}

void recordFilm(const QUrl& url, QSize size, double seconds, int framesPerSecond) {
    MediaOutput output(url, AVFileType::mov);
    VideoEncoder encoder(output, size, {1, framesPerSecond}, framesPerSecond);
    const EncoderFrames frames(size);
    output.begin(false);
    for (int i = 0; i < int(seconds * framesPerSecond); ++i)
        encoder.encode(frames.make(cameraPicture(size, i)).get(), i, 1);
    encoder.finish();
    output.finish();
}

void longFilm(const QUrl& clip, const QUrl& url, double seconds) {
    MediaOutput output(url, AVFileType::mov);
    std::optional<MediaInput> input(clip);
    output.copyStream(*(*input)->streams[0]);
    output.begin(false);
    const ffmpeg::Packet packet(av_packet_alloc());
    const AVStream& stream = *(*input)->streams[0];
    // Length and unit are copied, because emplace() below destroys the input that owns the stream.
    const auto length = stream.duration;
    const AVRational unit = stream.time_base;
    // Rounds are always whole: a clip of 7 s asked to fill 600 s is copied 86 times, which makes
    // 602 s.
    for (int round = 0; double(length) * round * av_q2d(unit) < seconds; ++round) {
        input.emplace(clip);
        while (input->read(0, packet.get())) {
            // Each round starts where the one before ended, so the times keep rising.
            packet->pts += length * round;
            packet->dts += length * round;
            output.copy(0, packet.get(), unit);
            av_packet_unref(packet.get());
        }
    }
    output.finish();
}
