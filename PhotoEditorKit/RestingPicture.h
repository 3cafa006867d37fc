#pragma once

#include "platform/foundation/Object.h"

#include <QImage>

#include <memory>
#include <vector>

class CGImage;

// A picture that nobody looks at for the moment. It waits on the disk, and what pictures have in common waits there
// once. Nothing is left of it when the program ends, however that comes about. For any thread.
class RestingPicture {
public:
    // Nothing when the disk has no room.
    static std::shared_ptr<const RestingPicture> of(const Ref<CGImage>& picture);

    // Nothing when it cannot be read.
    Ref<CGImage> picture() const;

private:
    class File;
    class Band;

    QSize size;
    QImage::Format format = QImage::Format_Invalid;
    // From the top, each as high as the others, but for the last one.
    std::vector<std::shared_ptr<const Band>> bands;
};
