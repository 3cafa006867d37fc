#pragma once

// How raw pixels lie in memory: where alpha stands among the four bytes and whether it is multiplied in.
struct CGBitmapInfo {
    enum class Alpha { premultipliedFirst, premultipliedLast, first, last, noneSkipFirst, noneSkipLast, gray };
    enum class ByteOrder { big, little };

    Alpha alpha = Alpha::premultipliedFirst;
    ByteOrder order = ByteOrder::little;

    int bytesPerPixel() const { return alpha == Alpha::gray ? 1 : 4; }
    bool operator==(const CGBitmapInfo&) const = default;

    static constexpr CGBitmapInfo rgba() { return {Alpha::premultipliedLast, ByteOrder::big}; }
    static constexpr CGBitmapInfo bgra() { return {Alpha::premultipliedFirst, ByteOrder::little}; }
    static constexpr CGBitmapInfo gray() { return {Alpha::gray, ByteOrder::big}; }
};
