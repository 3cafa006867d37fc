#include "Vantile/toolbars/PipetteColorPickerViewController.h"

#include "PellamFoundation/Rects.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIBarButtonItem.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UINavigationItem.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>
#include <utility>

namespace {

constexpr double diameter = 100, blackRing = 5, wideRing = 12, dotDiameter = 10, dotRing = 2, brightEdge = 1;
// How far the middle of the loupe may leave the screen: a sliver of it stays.
constexpr double beyondEdge = diameter / 2 - 4;

Ref<UIView> ring(double inset, double size, double width, const UIColor& color) {
    const auto view = make<UIView>(CGRect(inset, inset, size, size));
    view->layer()->setCornerRadius(size / 2);
    view->layer()->setBorderWidth(width);
    view->layer()->setBorderColor(color);
    return view;
}

} // namespace

PipetteColorPickerViewController::PipetteColorPickerViewController(const Ref<UIImage>& image)
    : image(upright(image))
    , imageView(make<UIImageView>(this->image))
    , loupe(ring(0, diameter, blackRing, UIColor::black()))
    , colorRing(ring(blackRing, diameter - 2 * blackRing, wideRing, UIColor::white())) {}

void PipetteColorPickerViewController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::black());
    setTitle(localized("title.color_picker"));
    navigationItem().setLeftBarButtonItem(
        UIBarButtonItem::close(weakly(this, [](PipetteColorPickerViewController& self) {
            if (self.completion) self.completion(std::nullopt);
        })));
    navigationItem().setRightBarButtonItem(
        make<UIBarButtonItem>(localized("common.done_button"), UIBarButtonItem::Style::done,
                              weakly(this, [](PipetteColorPickerViewController& self) { self.done(); })));

    imageView->setContentMode(UIViewContentMode::scaleAspectFit);
    loupe->addSubview(colorRing);
    // Black alone is not seen on a dark picture.
    const auto addEdge = [this](double inner) {
        const double size = inner + 2 * brightEdge;
        loupe->addSubview(ring((diameter - size) / 2, size, brightEdge, UIColor::gray(1, 0.6)));
    };
    addEdge(diameter);
    addEdge(dotDiameter);
    loupe->addSubview(ring((diameter - dotDiameter) / 2, dotDiameter, dotRing, UIColor::black()));
    view()->addSubview(imageView);
    view()->addSubview(loupe);
    const auto pan = make<UIPanGestureRecognizer>(this, &PipetteColorPickerViewController::panned);
    pan->maximumNumberOfTouches = 1;
    view()->addGestureRecognizer(pan);
    view()->addGestureRecognizer(make<UITapGestureRecognizer>(this, &PipetteColorPickerViewController::tapped));
}

void PipetteColorPickerViewController::viewDidLayoutSubviews() {
    const CGRect before = pictureFrame();
    imageView->setFrame(view()->bounds().inset(view()->safeAreaInsets()));
    const CGRect now = pictureFrame();
    if (now.isEmpty() || (isLoupePlaced && now == before)) return;
    // In another window it stays on what it has shown.
    const CGPoint way = loupe->center() - before.origin;
    moveLoupe(std::exchange(isLoupePlaced, true) ? now.origin + way * (now.width() / before.width()) : center(now));
}

void PipetteColorPickerViewController::done() {
    const std::optional<UIColor> color = colorAt(loupe->center());
    if (color && completion) completion(color);
}

bool PipetteColorPickerViewController::keyPressed(const UIKey& key) {
    using enum UIKey::Code;
    const double step = key.shift ? 10 : 1;
    const CGPoint way = key.code == left    ? CGPoint{-step, 0}
                        : key.code == right ? CGPoint{step, 0}
                        : key.code == up    ? CGPoint{0, -step}
                        : key.code == down  ? CGPoint{0, step}
                                            : CGPoint();
    if (way != CGPoint()) {
        moveLoupe(loupe->center() + way);
    } else if (key.code == enter) {
        done();
    } else if (key.code == escape && completion) {
        completion(std::nullopt);
    } else {
        return UIViewController::keyPressed(key);
    }
    return true;
}

void PipetteColorPickerViewController::tapped(UITapGestureRecognizer& recognizer) {
    moveLoupe(recognizer.locationIn(view().get()));
}

// From anywhere, so that the finger need not cover what it is looking for.
void PipetteColorPickerViewController::panned(UIPanGestureRecognizer& recognizer) {
    if (recognizer.state() == UIGestureRecognizer::State::began) panStart = loupe->center();
    moveLoupe(panStart + recognizer.translationIn(view().get()));
}

void PipetteColorPickerViewController::moveLoupe(CGPoint place) {
    const CGSize room = view()->bounds().size;
    loupe->setCenter({std::clamp(place.x, -beyondEdge, room.width + beyondEdge),
                      std::clamp(place.y, -beyondEdge, room.height + beyondEdge)});
    // Beside the picture there is none to take.
    colorRing->layer()->setBorderColor(colorAt(loupe->center()).value_or(UIColor::clear()));
}

CGRect PipetteColorPickerViewController::pictureFrame() const {
    const CGSize size = image->size();
    const CGRect room = imageView->frame();
    if (size.width <= 0 || size.height <= 0 || room.isEmpty()) return {};
    return fittedInto(room, size.width / size.height);
}

std::optional<UIColor> PipetteColorPickerViewController::colorAt(CGPoint place) const {
    const CGRect frame = pictureFrame();
    const Ref<CGImage>& bitmap = image->cgImage();
    if (!bitmap || frame.isEmpty() || place.x < frame.minX() || place.x > frame.maxX() || place.y < frame.minY() ||
        place.y > frame.maxY())
        return std::nullopt;
    const int column = int((place.x - frame.minX()) / frame.width() * bitmap->width());
    const int row = int((place.y - frame.minY()) / frame.height() * bitmap->height());
    const QRgb pixel =
        bitmap->pixels().pixel(std::min(column, bitmap->width() - 1), std::min(row, bitmap->height() - 1));
    return UIColor(qRed(pixel) / 255.0, qGreen(pixel) / 255.0, qBlue(pixel) / 255.0, qAlpha(pixel) / 255.0);
}
