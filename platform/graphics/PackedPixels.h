#pragma once

#include <QImage>

#include <cstdint>
#include <optional>
#include <vector>

// A picture that is mostly empty or of one colour, such as letters, in a fraction of its memory.
class PackedPixels {
public:
    // Nothing where it would save less than half.
    static std::optional<PackedPixels> of(const QImage& image);

    QImage image() const;
    QSize size() const { return size_; }
    QImage::Format format() const { return format_; }

private:
    QSize size_;
    QImage::Format format_ = QImage::Format_Invalid;
    // How many pixels follow, twice; one more if there is only one, for all of them.
    std::vector<std::uint32_t> words;
};
