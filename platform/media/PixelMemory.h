#pragma once

#include <QImage>

#include <cstddef>
#include <memory>
#include <mutex>
#include <vector>

// Lends memory for pictures up to one size, over and over: fresh memory costs as much as half the work on a picture.
// What is lent may outlive it.
class PixelMemory : public std::enable_shared_from_this<PixelMemory> {
public:
    explicit PixelMemory(QSize size)
        : size(size) {}
    PixelMemory(const PixelMemory&) = delete;
    PixelMemory& operator=(const PixelMemory&) = delete;
    ~PixelMemory();

    // With whatever was in it.
    QImage lend() { return lend(size); }
    // Not larger than the others on any side.
    QImage lend(QSize part);

private:
    static void giveBack(void* loan);

    const QSize size;
    std::mutex lock;
    std::vector<uchar*> free;
};
