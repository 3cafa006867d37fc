#include "PhotoEditorKit/BasePicture.h"

#include "PhotoEditorKit/RestingPicture.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

BasePicture::BasePicture(const Ref<CGImage>& pixels)
    : extent{double(pixels->width()), double(pixels->height())}
    , present(pixels) {}

BasePicture::~BasePicture() = default;

Ref<CGImage> BasePicture::pixels() const {
    isWanted = true;
    if (!present) present = resting->picture();
    // That must not end the program.
    lacksPixels = lacksPixels || !present;
    if (!present) present = CGContext(int(extent.width), int(extent.height)).makeImage();
    return present;
}

bool BasePicture::isLost() const {
    pixels();
    return lacksPixels;
}

Ref<CIImage> BasePicture::image() const {
    return make<CIImage>(pixels());
}

Ref<UIImage> BasePicture::uiImage() const {
    return make<UIImage>(pixels());
}

void BasePicture::rest() {
    isWanted = false;
    if (resting) present = nullptr;
    if (resting || std::exchange(isLeaving, true)) return;
    // If the disk is full, it stays.
    DispatchQueue::global(QualityOfService::utility).async([pixels = present, weak = Weak<BasePicture>(this)] {
        DispatchQueue::main().async([written = RestingPicture::of(pixels), weak] {
            const auto self = weak.lock();
            if (!self) return;
            self->resting = written;
            if (written && !self->isWanted) self->present = nullptr;
        });
    });
}
