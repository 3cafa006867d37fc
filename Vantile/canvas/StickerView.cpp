/*
 * Animates a sticker between lying flat and being peeled off. setPeeled() sets the goal and starts
 * a display link unless one is running; tick() turns the time into a progress, and show() draws
 * that progress as a bent picture over a blurred copy of the sticker. At the end the link is
 * dropped and the completion is called.
 */
#include "Vantile/canvas/StickerView.h"

#include "PellamFoundation/Rects.h"
#include "Vantile/canvas/peeled.h"
#include "platform/foundation/CADisplayLink.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"

#include <algorithm>

namespace {

QImage pixels(const Ref<UIImage>& image, CGSize size) {
    const auto drawn =
        UIGraphicsImageRenderer(size).image([&](CGContext& context) { image->draw(context, CGRect({}, size)); });
    return drawn ? drawn->cgImage()->pixels() : QImage();
}

} // namespace

StickerView::StickerView(const Ref<UIImage>& image, const CGRect& frame, bool liftOff)
    : UIView(frame)
    , sticker(pixels(image, frame.size))
    , lift(liftOff ? 0.1 : 0.01) {
    setUserInteractionEnabled(false);
    reflection->setFrame(bounds());
    reflection->layer()->setContents(make<CGImage>(sticker));
    addSubview(reflection);
    addSubview(picture);
}

StickerView::~StickerView() {
    if (link) link->invalidate();
}

// A call during a movement keeps the link and starts anew from what is shown; the earlier
// completion is dropped without being called.
void StickerView::setPeeled(bool isPeeled, std::function<void()> completion) {
    isUp = isPeeled;
    first = shown;
    start.reset();
    ended = std::move(completion);
    if (!link) {
        link = make<CADisplayLink>(weakly(this, [](StickerView& self, const CADisplayLink& link) { self.tick(link); }));
    }
}

// From wherever it is: a finger may let go at once.
void StickerView::tick(const CADisplayLink& now) {
    if (!start) start = now.timestamp();
    // The full time is taken even for part of the way: going down from 0.5, after 0.4 s the
    // progress is 0.25.
    const double time = std::min((now.targetTimestamp() - *start) / peelingTime, 1.0);
    show(first + ((isUp ? 1 : 0) - first) * time);
    if (time < 1) return;
    // The completion may release the last other reference to this view. Both link and ended are
    // emptied before it runs, so it can call setPeeled() again.
    const Ref<StickerView> alive(this);
    std::exchange(link, nullptr)->invalidate();
    if (const auto completion = std::exchange(ended, nullptr)) completion();
}

void StickerView::show(double progress) {
    shown = progress;
    const QImage pixels = peeled(sticker, progress, lift);
    picture->layer()->setContents(make<CGImage>(pixels));
    // The picture is larger than the view, so it gets its own size, in points, around the same
    // middle.
    picture->setBounds({0, 0, pixels.width() / screenScale, pixels.height() / screenScale});
    picture->setCenter(::center(bounds()));

    constexpr double blur = 12, way = 10;
    const bool isFarUp = lift > 0.05;
    reflection->setHidden(progress == 0);
    reflection->setAlpha(0.6 - 0.2 * progress);
    reflection->layer()->setFilters({CAFilter::gaussianBlur(blur * progress)});
    reflection->setCenter(::center(bounds()) + CGPoint{0, isFarUp ? way * progress : 0});
}
