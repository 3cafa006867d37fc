/*
 * Builds the overlay with its ring, percentage, message and cancel button, and drives it by the
 * values of `ExportVideoObservers`. Content and subscriptions are made once, when the view first
 * gets a superview. From then on progress arrives on the main queue, and both the end of the
 * export and a cancellation lead to `dismiss`, which fades the view out and removes it. The screen
 * is kept awake until the destructor runs, which also resets the shared values.
 */
#include "Vantile/rendering/ExportVideoLoadingView.h"

#include "OrvaneKit/BigAreaButton.h"
#include "OrvaneKit/Haptics.h"
#include "OrvaneKit/ViewAnimations.h"
#include "Vantile/rendering/ExportVideoObservers.h"
#include "Vantile/rendering/ProgressRing.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/NumberTexts.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIVisualEffectView.h"

using namespace Qt::StringLiterals;

namespace {

UIFont rounded(double size) {
    return UIFont::system(size, UIFont::Weight::bold, UIFont::Design::rounded);
}

Ref<UILabel> centeredLabel(const UIFont& font) {
    const auto label = make<UILabel>();
    label->setFont(font);
    label->setTextColor(UIColor::named(u"label"_s));
    label->setTextAlignment(NSTextAlignment::center);
    return label;
}

} // namespace

ExportVideoLoadingView::ExportVideoLoadingView(UIBlurEffect::Style style, const CGRect& frame)
    : UIView(frame)
    , visualEffectView(make<UIVisualEffectView>(UIBlurEffect{style})) {
    setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    visualEffectView->setFrame(bounds());
    visualEffectView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    // The blur starts clear and is faded in by `didMoveToSuperview`.
    visualEffectView->setAlpha(0);
    addSubview(visualEffectView);
}

ExportVideoLoadingView::~ExportVideoLoadingView() {
    UIApplication::shared().setIdleTimerDisabled(false);
    ExportVideoObservers::shared().reset();
}

void ExportVideoLoadingView::didMoveToSuperview() {
    UIView::didMoveToSuperview();
    // This is called on removal too, then without a superview. An existing ring means that the
    // content is there, so a move to another superview doesn't subscribe a second time.
    if (!superview() || progressRing) return;
    addContent();

    auto& observers = ExportVideoObservers::shared();
    const auto main = DispatchQueue::main();
    // A published value is sent at once to each new subscriber; `dropFirst` skips it, so a value
    // left from before is not taken for news. Progress may be set on any thread, but views are
    // changed on the main one.
    subscriptions.add(observers.progress.publisher().dropFirst().removeDuplicates().receive(main).sink(
        weakly(this, [](ExportVideoLoadingView& self, float progress) { self.showProgress(progress); })));
    subscriptions.add(observers.cancelExport.publisher().dropFirst().receive(main).sink(
        weakly(this, [](ExportVideoLoadingView& self, bool isCancelled) {
            // The `reset` below publishes false, which comes back to this place and must not
            // dismiss again.
            if (!isCancelled) return;
            self.dismiss();
            ExportVideoObservers::shared().reset();
        })));
    UIView::animate(0.15, [this] { visualEffectView->setAlpha(1); });
    UIApplication::shared().setIdleTimerDisabled(true);
}

void ExportVideoLoadingView::addContent() {
    progressRing = make<ProgressRing>();
    addSubview(progressRing);
    progressRing->pin(Anchor::centerX);
    progressRing->pin(Anchor::centerY);
    progressRing->pin(Anchor::width, 280);
    progressRing->pin(Anchor::height, 280);

    // Digits of equal width keep the centred text from jittering as it counts up.
    percent = centeredLabel(rounded(22).withMonospacedDigits());
    addSubview(percent);
    percent->pin(Anchor::centerX);
    percent->pin(Anchor::centerY);

    const auto message = centeredLabel(rounded(25));
    message->setText(loadingText);
    message->setNumberOfLines(3);
    message->setAdjustsFontSizeToFitWidth(true);
    addSubview(message);
    message->pin(Anchor::top, *progressRing, Anchor::bottom, 24);
    message->pin(Anchor::left, 12);
    message->pin(Anchor::right, -12);

    const auto cancel = make<BigAreaButton>(true);
    cancel->setTitle(localized("common.cancel_button"));
    cancel->setTitleColor(UIColor::named(u"systemBlue"_s));
    cancel->titleLabel()->setFont(rounded(20));
    cancel->setAlpha(showCancelButton ? 1 : 0);
    cancel->addTarget(this, &ExportVideoLoadingView::cancelTapped, UIControlEvents::touchUpInside);
    addSubview(cancel);
    cancel->pin(Anchor::centerX);
    cancel->pin(Anchor::bottom, -32);
}

void ExportVideoLoadingView::showProgress(double progress) {
    // Anything above 0.99 counts as complete: 0.995 is shown as 1 and starts the departure, while
    // 0.98 is shown as it is.
    const double shown = progress > 0.99 ? 1 : progress;
    progressRing->setProgress(shown);
    percent->setText(percentText(shown));
    if (shown == 1)
        DispatchQueue::main().asyncAfter(0.55, weakly(this, [](ExportVideoLoadingView& self) { self.dismiss(); }));
}

void ExportVideoLoadingView::cancelTapped() {
    Vibrate(VibroStyle::error);
    // The value is set in a later turn of the main queue, and the closure doesn't need the view.
    // The subscription to `cancelExport` then resets both values.
    DispatchQueue::main().async([] { ExportVideoObservers::shared().cancelExport = true; });
    dismiss();
}

void ExportVideoLoadingView::dismiss() {
    fadeOut(*this, {.duration = 0.25, .completion = weakly(this, [](ExportVideoLoadingView& self, bool) {
                                          self.removeFromSuperview();
                                      })});
}
