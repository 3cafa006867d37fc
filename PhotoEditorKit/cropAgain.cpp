/*
 * Repeats a stored crop by setting up a CropEditController that nobody sees: it gets the size of
 * the photo, the stored state and a view as large as the stored room needs, and is then laid out.
 * After that it can cut out the same part again or put changed pixels back into the whole photo. A
 * state without a room gives null.
 */
#include "PhotoEditorKit/cropAgain.h"

#include "PhotoEditorKit/CropEditController.h"
#include "platform/filters/CIImage.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

namespace {

// In a view with the same room as then, so that every point falls where it did.
Ref<CropEditController> openedAgain(const CGImage& photo, const CropState& state) {
    constexpr double margin = CropEditController::margin;
    if (!state.room) return nullptr;
    // Grown by the margin on each side. The insets below then place its top left corner, and the
    // size of the view its bottom right one.
    const CGRect room = state.room->insetBy(-margin, -margin);
    const auto crop = make<CropEditController>(CGSize{double(photo.width()), double(photo.height())});
    crop->pendingRestore = state;
    crop->safeInsets = [room](double) { return UIEdgeInsets{room.minY(), room.minX(), 0, 0}; };
    crop->view()->setFrame({0, 0, room.maxX(), room.maxY()});
    crop->view()->layoutIfNeeded();
    return crop;
}

// One format for both crops lets their pixels be compared as whole numbers, and its alpha lets 0
// stand for a transparent one.
QImage withAlpha(const CGImage& picture) {
    return picture.pixels().convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

} // namespace

CropState filledFrame(CGSize photo, double ratio) {
    const auto crop = make<CropEditController>(photo);
    crop->view()->setFrame({0, 0, 1000, 1000});
    crop->view()->layoutIfNeeded();
    // The view has its size and layout before the ratio is set, and the state is read only after
    // settle.
    crop->setAspectRatio(ratio);
    crop->settle();
    return crop->currentState();
}

Ref<UIImage> croppedAgain(const Ref<CGImage>& photo, const CropState& state) {
    const auto crop = openedAgain(*photo, state);
    return crop ? crop->renderCroppedImage(make<CIImage>(photo)) : nullptr;
}

Ref<CGImage> withChangedCrop(const Ref<CGImage>& photo, const Ref<CGImage>& before, const Ref<CGImage>& after,
                             const CropState& state) {
    const auto crop = openedAgain(*photo, state);
    const QImage old = withAlpha(*before);
    QImage changes = withAlpha(*after);
    // The loop walks both pictures by the same x and y, so their sizes have to match.
    if (!crop || old.size() != changes.size()) return nullptr;
    // What is equal in both crops becomes transparent, so that only real changes keep a colour
    // when the crop is put back.
    for (int y = 0; y < changes.height(); ++y) {
        const auto* from = reinterpret_cast<const QRgb*>(old.constScanLine(y));
        auto* to = reinterpret_cast<QRgb*>(changes.scanLine(y));
        for (int x = 0; x < changes.width(); ++x)
            if (to[x] == from[x]) to[x] = 0;
    }
    return make<CGImage>(crop->putBack(changes, photo->pixels()));
}
