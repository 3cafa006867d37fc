/*
 * Puts an endlessly animated panel with a caption on the top controller's view and fades it out
 * again. show() builds and centres the panel; a touch or hide() leads to leave(), which takes it
 * off the view once the fade is over. No list of open panels is kept: hide() finds them among the
 * subviews.
 */
#include "OrvaneKit/OrvaneProgressView.h"

#include "OrvaneKit/Controllers.h"
#include "platform/foundation/Bundle.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIViewController.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double side = 250, animationSide = 240, letterSpacing = 0.1, fadeDuration = 0.25;

QString animationPath() {
    const auto file = Bundle::main().url(u"ProgressView.json"_s, {}, u"animations"_s);
    return file ? file->toLocalFile() : QString();
}

} // namespace

OrvaneProgressView::OrvaneProgressView(const Ref<UILabel>& caption)
    : StatusPanel({.animation = animationPath(),
                   .side = side,
                   .animationSide = animationSide,
                   .animationSideAlone = animationSide,
                   .loop = AnimationLoop::endless()},
                  caption) {}

Ref<OrvaneProgressView> OrvaneProgressView::show(const QString& text, const std::optional<UIColor>& textColor) {
    const auto screen = topController();
    if (!screen) return nullptr;
    const auto progress = make<OrvaneProgressView>(statusCaption(text, textColor, letterSpacing));
    // Bounds, not frame, because a subview is placed in its parent's own coordinates: a view of
    // 400 by 800 gives the centre 200, 400.
    const CGRect& room = screen->view()->bounds();
    progress->setCenter({room.midX(), room.midY()});
    screen->view()->addSubview(progress);
    return progress;
}

void OrvaneProgressView::hide() {
    const auto screen = topController();
    if (!screen) return;
    for (const auto& view : screen->view()->subviews()) {
        if (const auto progress = as<OrvaneProgressView>(view)) progress->leave();
    }
}

void OrvaneProgressView::touchesBegan(const UITouches&, const UIEvent&) {
    leave();
}

void OrvaneProgressView::leave() {
    animate(
        fadeDuration, [&] { setAlpha(0); },
        [self = Ref<OrvaneProgressView>(this)](bool) { self->removeFromSuperview(); });
}
