/*
 * Gives views feedback to touch, a shimmer, blurred glass, a loading spinner and melting changes
 * of content. Nothing is remembered here between calls; the state sits on the views: the transform
 * tells `toggleUpsideDown` which way to turn, the layer mask is the shimmer, and a tag leads back
 * to the spinner. So `hideLoading` needs the same tag and look that `showLoading` got.
 */
#include "OrvaneKit/ViewEffects.h"

#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/ListView.h"
#include "platform/ui/UIActivityIndicatorView.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIVisualEffectView.h"

#include <limits>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr double pressedScale = 0.97, dissolve = 0.25;

void move(UIView& view, const UIViewAnimation& how, const CGAffineTransform& transform) {
    UIView::animate(how, [&] { view.setTransform(transform); });
}

Ref<UIVisualEffectView> glassFor(const UIView& view, UIBlurEffect::Style style) {
    const auto glass = make<UIVisualEffectView>(UIBlurEffect{style});
    glass->setFrame(view.bounds());
    // Lets the glass follow when the view changes its size later.
    glass->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    return glass;
}

// The search starts at the superview, so views that load side by side need different tags, or they
// share one spinner.
Ref<UIActivityIndicatorView> spinnerBeside(const UIView& view, int tag) {
    UIView* parent = view.superview();
    return parent ? as<UIActivityIndicatorView>(parent->viewWithTag(tag)) : nullptr;
}

} // namespace

void animatePressDown(UIView& view) {
    move(view, {.duration = 0.15, .curve = CAMediaTimingFunction::easeIn()},
         CGAffineTransform::scale(pressedScale, pressedScale));
}

void animatePressUp(UIView& view) {
    move(view, {.duration = 0.1, .curve = CAMediaTimingFunction::easeOut()}, {});
}

void animateHighlight(UIView& view, double scale, bool dims) {
    // A tap may be over before the view has given way: it comes back from where it would have been.
    if (scale == 1) {
        for (const QString& pressed : {u"transform"_s, u"opacity"_s})
            view.layer()->removeAnimation(pressed);
    }
    UIView::animate({.duration = 0.2, .curve = CAMediaTimingFunction::linear()}, [&] {
        view.setTransform(CGAffineTransform::scale(scale, scale));
        // Only exactly 1 brings back full alpha; a scale of 0.99 still dims to 0.5.
        if (dims) view.setAlpha(scale == 1 ? 1 : 0.5);
    });
}

void toggleUpsideDown(UIView& view) {
    // Any other transform, even a mere scale, counts as turned and is reset by the call.
    const bool isUpright = view.transform().isIdentity();
    move(view, {.duration = 0.12}, isUpright ? CGAffineTransform::rotation(std::numbers::pi) : CGAffineTransform());
}

void startShimmer(UIView& view, double duration) {
    const CGSize size = view.bounds().size;
    const auto band = make<CAGradientLayer>();
    // The band is three views wide and the view lies under its middle third: at a width of 100 it
    // reaches from -100 to 200.
    band->setFrame({-size.width, 0, 3 * size.width, size.height});
    // A mask counts only by its alpha: black keeps the contents, and the middle colour lets a
    // tenth of them through.
    band->setColors({UIColor::black(), UIColor::gray(0, 0.1), UIColor::black()});
    band->setLocations({0.4, 0.5, 0.6});
    // A little aslant.
    band->setStartPoint({0, 0.5});
    band->setEndPoint({1, 0.525});

    const auto run = make<CABasicAnimation>(u"locations"_s);
    // At a width of 100 the dip goes from -100...-40 to 140...200. Both places are outside of the
    // view, so the jump back to the start is not seen.
    run->fromValue = std::vector{0.0, 0.1, 0.2};
    run->toValue = std::vector{0.8, 0.9, 1.0};
    run->duration = duration;
    run->repeatCount = std::numeric_limits<double>::infinity();
    band->add(*run, u"shimmer"_s);
    view.layer()->setMask(band);
}

void stopShimmer(UIView& view) {
    view.layer()->setMask(nullptr);
}

void addBlurView(UIView& view, UIBlurEffect::Style style) {
    view.addSubview(glassFor(view, style));
}

void addBlurBackground(UIView& view, UIBlurEffect::Style style, std::optional<double> cornerRadius) {
    const auto glass = glassFor(view, style);
    glass->setClipsToBounds(true);
    if (cornerRadius) {
        glass->layer()->setCornerRadius(*cornerRadius);
        view.layer()->setCornerRadius(*cornerRadius);
    }
    // A background of the view would lie behind the glass and cover what should shine through.
    view.setBackgroundColor(UIColor::clear());
    view.insertSubview(glass, 0);
}

bool hasSubview(const UIView& view, const UIView& subview) {
    return subview.superview() == &view;
}

void showLoading(UIView& view, int tag, WhileLoading look) {
    if (look == WhileLoading::hidden) view.setHidden(true);
    if (look == WhileLoading::clear) view.setAlpha(0);
    // The look above applies even without a superview; only the spinner needs one.
    if (!view.superview()) return;
    auto spinner = spinnerBeside(view, tag);
    if (!spinner) {
        spinner = make<UIActivityIndicatorView>();
        spinner->tag = tag;
        view.superview()->addSubview(spinner);
    }
    // A spinner found again still has its pins from the last call, and new ones would add to them.
    spinner->removePins();
    spinner->pin(Anchor::centerX, view, Anchor::centerX);
    spinner->pin(Anchor::centerY, view, Anchor::centerY);
    spinner->startAnimating();
}

void hideLoading(UIView& view, int tag, WhileLoading look) {
    if (look == WhileLoading::hidden) view.setHidden(false);
    if (look == WhileLoading::clear) view.setAlpha(1);
    // The spinner is stopped but not taken out of the parent, so the next `showLoading` with this
    // tag can use it again.
    if (const auto spinner = spinnerBeside(view, tag)) spinner->stopAnimating();
}

void setTitleAnimated(UIButton& button, const QString& title) {
    UIView::crossDissolve(&button, dissolve, [&] { button.setTitle(title); });
}

void setImageAnimated(UIImageView& view, const Ref<UIImage>& image) {
    UIView::crossDissolve(&view, dissolve, [&] { view.setImage(image); });
}

void reloadDataAnimated(ListView& list, double duration) {
    UIView::crossDissolve(&list, duration, [&] { list.reloadData(); });
}
