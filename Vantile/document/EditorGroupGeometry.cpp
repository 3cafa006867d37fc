/*
 * Carries places between the space of a folder and that of its parent, and fits the frame of a
 * folder to its elements. Frames are fractions of the canvas, so they are squared before a
 * transform acts on them and stretched again afterwards. When the frame is fitted, its elements,
 * the groups within, its centre and its mask are adjusted along with it.
 */
#include "PellamFoundation/Images.h"
#include "PellamFoundation/Rects.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "platform/graphics/UIImage.h"

#include <utility>

namespace {

// Transforms act where both directions have the same unit: the width of the canvas.
CGPoint squared(CGPoint point, double ratio) {
    // With a ratio of 2, a y of 0.5 is 0.25 widths of the canvas.
    return {point.x, point.y / ratio};
}
CGRect squared(const CGRect& rect, double ratio) {
    return scaled(rect, 1, 1 / ratio);
}

CGPoint projected(CGPoint offset, const CATransform3D& transform, double ratio) {
    const CGPoint seen = projectedBoundingRect(transform, {squared(offset, ratio), {}}).origin;
    return {seen.x, seen.y * ratio};
}

// Who looks from behind sees the far side of what is turned in space nearer. It stays what it is for those who see it.
CATransform3D seenThrough(const CATransform3D& folder, const CATransform3D& transform) {
    if (folder.m33 >= 0) return transform;
    CATransform3D result = transform;
    for (double* member : {&result.m13, &result.m23, &result.m31, &result.m32})
        *member = -*member;
    return result;
}

CGPoint half(CGSize size) {
    return {size.width / 2, size.height / 2};
}

bool isNearly(const CGRect& one, const CGRect& other) {
    constexpr double noise = 1e-9;
    return distance(one.origin, other.origin) < noise && distance(half(one.size), half(other.size)) < noise;
}

} // namespace

EditorGroupModel::Placement EditorGroupModel::convertToParentSpace(const CGRect& frame,
                                                                   const CATransform3D& transform) const {
    // The transform acts about the middle of the folder. Say the folder is 0.4 wide and high,
    // centred at (0.5, 0.5) and doubled in size: an element centred at (0.3, 0.2) is 0.1 right of
    // the middle, lands 0.2 right of it, and so at (0.7, 0.5). The frame keeps its size, as the
    // growth is in the transform.
    const CGPoint offset = center(frame) - half(normFrame->size);
    return {centered(frame, projected(offset, this->transform, ratio) + center(normFrame)),
            seenThrough(this->transform, transform).concatenating(this->transform)};
}

EditorGroupModel::Placement EditorGroupModel::convertFromParentSpace(const CGRect& frame,
                                                                     const CATransform3D& transform) const {
    // Undoes convertToParentSpace in the opposite order: first the folder's transform is taken
    // out, and then the signs for the view from behind are turned back.
    const CATransform3D inverse = this->transform->inverted();
    const CGPoint offset = center(frame) - center(normFrame);
    return {centered(frame, projected(offset, inverse, ratio) + half(normFrame->size)),
            seenThrough(inverse, transform.concatenating(inverse))};
}

void EditorGroupModel::fitFrameToContents() {
    if (originalGroup || previewModels->empty() || id == rootID) return;

    CGRect contents = CGRect::null();
    for (const auto& model : previewModels.get()) {
        const CGRect frame = squared(model->normFrame, ratio);
        // An element turns about its own middle, so its box is measured around zero and then moved
        // to its centre.
        const CGRect box = projectedBoundingRect(model->transform, centered(frame, {}));
        contents = contents.union_(scaled(centered(box, center(box) + center(frame)), 1, ratio));
    }
    // Fitting twice is fitting once, to the last bit.
    const CGRect old = normFrame;
    if (isNearly(contents, {{}, old.size})) return;

    for (const auto& model : previewModels.get())
        model->normFrame = model->normFrame->offsetBy(-contents.minX(), -contents.minY());
    for (const auto& group : groups.get())
        group->normFrame = group->normFrame->offsetBy(-contents.minX(), -contents.minY());
    // The folder's new middle has to go where the transform showed it before. Subtracting the
    // projected zero point takes out the shift within the transform, which would otherwise count
    // twice.
    const CGPoint moved =
        projected(center(contents) - half(old.size), transform, ratio) - projected({}, transform, ratio);
    normFrame = centered(contents, center(old) + moved);
    // Both frames are in the folder's coordinates from before the shift, so their centres can be
    // compared.
    keepMask({{}, old.size}, contents);
}

// It lies in the middle of the frame, as large as fits, and is moved and resized from there.
void EditorGroupModel::keepMask(const CGRect& before, const CGRect& after) {
    const Ref<Sticker> mask = additionalInfo->mask;
    // What is read or restored has the place that belongs to its frame.
    const Ref<UIImage> shape = mask && isReady_ ? mask->shape() : nullptr;
    if (!shape) return;
    const auto fitted = [&](const CGRect& frame) { return fittedInto(squared(frame, ratio), aspectRatio(shape)); };
    const CGRect own = fitted(before), now = fitted(after);
    if (own.isEmpty() || now.isEmpty()) return;
    // If the fitted width goes from 0.4 to 0.5, the mask is scaled by 0.8 and looks as large as
    // before.
    const double growth = own.width() / now.width();
    const CGPoint way = (center(own) - center(now)) * (usualPageWidth * groupContentScale);
    CATransform3D transform = additionalInfo->maskTransform->scaledBy(growth, growth, growth);
    transform.m41 += way.x;
    transform.m42 += way.y;
    placeMask(transform);
}

void EditorGroupModel::placeMask(const CATransform3D& transform) {
    // Moving the mask along must not look like an edit to the observers, which heed isReady_. The
    // former value is put back instead of true, since this may run while the folder is not ready.
    const bool wasReady = std::exchange(isReady_, false);
    additionalInfo->maskTransform = transform;
    isReady_ = wasReady;
}
