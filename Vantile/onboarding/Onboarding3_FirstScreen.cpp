/*
 * Brings in three lines of text and then a button, on delays counted from loading. The labels hang
 * in a chain below an empty square, which later receives an animation. A touch and Enter both go
 * through the button's touch event, and from there through the main queue to `nextButtonHandler`.
 * The button's alpha decides whether Enter counts yet.
 */
#include "Vantile/onboarding/Onboarding3_FirstScreen.h"

#include "OrvaneKit/Haptics.h"
#include "OrvaneKit/StyleObject.h"
#include "OrvaneKit/ViewAnimations.h"
#include "Vantile/onboarding/ContinueButton.h"
#include "Vantile/onboarding/Onboarding.h"
#include "platform/animations/AnimationView.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UINavigationController.h"

void Onboarding3_FirstScreen::viewDidLoad() {
    if (!isVariantLoader) reportOnboardingStep(1);
    if (const auto stack = navigationController()) stack->setNavigationBarHidden(true, true);
    view()->setBackgroundColor(UIColor::black());

    // Keeps the place of the sign.
    appImage = make<UIView>();
    appImage->pin(Anchor::width, 150);
    appImage->pin(Anchor::height, 150);
    appImage->pin(Anchor::centerX);
    appImage->pin(Anchor::top, 120);
    view()->addSubview(appImage);
    const auto hello =
        addLabel("onboarding3.hello", UIFont::system(28, UIFont::Weight::medium).expanded(), *appImage, 8, 0);
    const auto thanks = addLabel("onboarding3.thxforChoose", UIFont::system(28).expanded(), *hello, 15, 35);
    thanks->setNumberOfLines(2);
    nameAndInfo = addLabel("onboarding3.loadBirthdays", UIFont::system(20).expanded(), *thanks, 22, 40);
    nextButton = addContinueButton(*view());
    nextButton->setAlpha(0);
    nextButton->on(UIControlEvents::touchUpInside, [self = Weak<Onboarding3_FirstScreen>(this)] {
        // The next page takes the place of this one, which is still busy with the touch.
        DispatchQueue::main().async([self] {
            // The weak handle is opened here and not at the touch, so a page that went away in
            // between is left alone. The strong one then keeps the page alive while the handler
            // replaces it.
            const auto page = self.lock();
            if (!page) return;
            Vibrate(VibroStyle::minimal);
            // Calls a copy, which stays valid even if the handler is exchanged or the page let go
            // during the call. An empty handler is passed over.
            if (const auto next = page->nextButtonHandler) next();
        });
    });

    // The greeting fades in from 0.5 to 1.3 seconds and the thanks from 2.35 to 3.15. The last
    // label follows at 3.7 + 0.1 = 3.8 and the button at 3.7 + 0.45 = 4.15.
    fadeIn(*hello, {.duration = 0.8, .delay = 0.5});
    fadeIn(*thanks, {.duration = 0.8, .delay = 2.35});
    const auto& queue = DispatchQueue::main();
    queue.asyncAfter(0.5, weakly(this, [](Onboarding3_FirstScreen& self) { self.playThanksAnimation(); }));
    queue.asyncAfter(3.7, weakly(this, [](Onboarding3_FirstScreen& self) { self.revealNameAndButton(); }));
}

// As on the pages that follow, once the button is there.
bool Onboarding3_FirstScreen::keyPressed(const UIKey& key) {
    if (key.code != UIKey::Code::enter || nextButton->alpha() == 0) return UIViewController::keyPressed(key);
    nextButton->sendActions(UIControlEvents::touchUpInside);
    return true;
}

Ref<UILabel> Onboarding3_FirstScreen::addLabel(const char* key, const UIFont& font, const UIView& above, double gap,
                                               double inset) {
    const auto label = make<UILabel>();
    style(label)
        .text(key)
        .font(font)
        .textColor(UIColor::white().withAlphaComponent(0.9))
        .textAlignment(NSTextAlignment::center)
        .numberOfLines(0)
        .adjustsFontSizeToFitWidth(true)
        .alpha(0);
    // The inset counts from both sides, so 35 makes a label 70 narrower than the page.
    label->pin(Anchor::left, inset);
    label->pin(Anchor::right, -inset);
    label->pin(Anchor::top, above, Anchor::bottom, gap);
    view()->addSubview(label);
    return label;
}

void Onboarding3_FirstScreen::playThanksAnimation() {
    const auto file = Bundle::main().url("thxForDownloding", "json", "animations");
    // Without the file the square stays empty but keeps its size, so the labels below don't move.
    if (!file) return;
    const auto animation = make<AnimationView>(file->toLocalFile());
    // The pins give the square its size at layout, so its bounds can't be relied on inside
    // `viewDidLoad`. This runs half a second later.
    animation->setFrame(appImage->bounds());
    appImage->addSubview(animation);
    animation->play();
}

void Onboarding3_FirstScreen::revealNameAndButton() {
    fadeIn(*nameAndInfo, {.duration = 0.8, .delay = 0.1});
    fadeIn(*nextButton, {.duration = 0.8, .delay = 0.45});
}
