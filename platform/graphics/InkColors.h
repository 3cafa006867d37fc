#pragma once

#include <QByteArray>
#include <QImage>

#include <cstdint>

// Printers' colours: four bytes a pixel for cyan, magenta, yellow and black. What they look like only their profile
// says.
class InkColors {
public:
    // Adobe's JPEGs count light in place of ink.
    enum class Count { ink, light };

    InkColors(const QByteArray& iccProfile, Count count);
    ~InkColors();
    InkColors(const InkColors&) = delete;
    InkColors& operator=(const InkColors&) = delete;

    // False for a profile that is none, or is for other colours.
    bool isValid() const { return transform != nullptr; }
    // Into a row of `QImage::Format_RGB32`.
    void convert(const std::uint8_t* inks, uchar* row, int count) const;

private:
    void* transform = nullptr;
};
