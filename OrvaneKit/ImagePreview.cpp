/*
 * On a tap, opens the viewer on top of the current screen with the picture that the tapped view
 * has at that moment. Both overloads go through show, which passes the view on as the place the
 * picture grows from.
 */
#include "OrvaneKit/ImagePreview.h"

#include "OrvaneKit/Controllers.h"
#include "OrvaneKit/GestureActions.h"
#include "OrvaneKit/KbImageViewerController.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UITapGestureRecognizer.h"

namespace {

void show(const Ref<UIImage>& image, UIView& source) {
    const auto screen = topController();
    // Without an image, or a screen to present on, the tap does nothing.
    if (!image || !screen) return;
    screen->present(make<KbImageViewerController>(KbImageInfo{image}, KbTransitionInfo{.fromView = &source}), true);
}

} // namespace

void previewImageOnTap(UIImageView& view) {
    addTapGesture(view, [](UITapGestureRecognizer& tap) {
        auto& tapped = static_cast<UIImageView&>(*tap.view());
        show(tapped.image(), tapped);
    });
}

void previewImageOnTap(UIButton& button) {
    addTapGesture(button, [](UITapGestureRecognizer& tap) {
        auto& tapped = static_cast<UIButton&>(*tap.view());
        show(tapped.imageView()->image(), tapped);
    });
}
