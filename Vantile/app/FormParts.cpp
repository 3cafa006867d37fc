/*
 * Supplies the pieces from which a form is put together: its fields, its close button, the sheet
 * around it and the thanks at its end. The sheet wraps the form in a navigation stack that handles
 * Esc before the usual key handling. The thanks empty the view they are given, so they come last.
 */
#include "Vantile/app/FormParts.h"

#include "OrvaneKit/FloatingTextField.h"
#include "OrvaneKit/Haptics.h"
#include "Vantile/app/WindowLookups.h"
#include "platform/animations/AnimationView.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UIBarButtonItem.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UINavigationBar.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIWindow.h"

namespace {

// Esc ends typing first, so that no letter goes by mistake.
class FormStack final : public UINavigationController {
public:
    using UINavigationController::UINavigationController;

    bool keyPressed(const UIKey& key) override {
        // Only Esc is treated here; other keys keep the behaviour of the base class.
        if (key.code != UIKey::Code::escape) return UINavigationController::keyPressed(key);
        const auto window = view()->window();
        // While a text input is active, Esc just ends editing. The next Esc finds none and closes
        // the sheet.
        if (window && window->textInput()) {
            window->endEditing(*view());
        } else {
            dismiss(true);
        }
        // Esc counts as handled in both cases, so it is not passed on to the base class.
        return true;
    }
};

} // namespace

Ref<FloatingTextField> formField(const char* title) {
    const auto field = make<FloatingTextField>();
    field->setBackgroundColor(UIColor::named("toolbarItemBackgroundColor"));
    field->layer()->setCornerRadius(formCornerRadius);
    field->setTitleFont(UIFont::system(12, UIFont::Weight::bold));
    field->setTextColor(UIColor::named("label"));
    field->setTitle(localized(title), false);
    field->pin(Anchor::left, formMargin);
    // Offsets count to the right, so the inset at the right edge is negative. In a form 390 wide
    // the field runs from 24 to 366.
    field->pin(Anchor::right, -formMargin);
    field->pin(Anchor::height, formFieldHeight);
    return field;
}

void presentForm(const Ref<UIViewController>& form) {
    const auto top = topPresentedViewController();
    // With no screen to present from, the call does nothing and tells the caller nothing.
    if (!top) return;
    const auto stack = make<FormStack>(form);
    stack->isModalInPresentation = true;
    // The bar of a sheet lies on its surface, and a little lower.
    stack->navigationBar()->backgroundView()->setHidden(true);
    stack->navigationBar()->setTransform(CGAffineTransform::translation(0, 3));
    top->present(stack, true);
}

Ref<UIBarButtonItem> closeItem(UIViewController& form) {
    // The form is bound weakly because it may itself hold this button; a strong reference back
    // would keep both alive.
    return UIBarButtonItem::close(weakly(&form, [](UIViewController& self) {
        Vibrate(VibroStyle::minimal);
        self.dismiss(true);
    }));
}

void showThanks(UIView& form) {
    constexpr double side = 180;
    // Everything in the view goes, fields included, so a caller must have read what it needs from
    // them before.
    const auto parts = form.subviews();
    for (const auto& part : parts)
        part->removeFromSuperview();
    // If the animation is not in the bundle, the view gets an empty path, and the words are still
    // placed below it.
    const auto file = Bundle::main().url("success", "json", "animations");
    const auto animation = make<AnimationView>(file ? file->toLocalFile() : QString());
    animation->pin(Anchor::width, side);
    animation->pin(Anchor::height, side);
    animation->pin(Anchor::centerX);
    // Raised by half its height, the drawing ends at the middle of the form: 90 above the centre
    // plus 90 down. The words begin 16 below that.
    animation->pin(Anchor::centerY, -side / 2);
    form.addSubview(animation);
    animation->play();
    const auto thanks = make<UILabel>();
    thanks->setText(localized("feedbackForm.thanks"));
    thanks->setFont(UIFont::system(22, UIFont::Weight::semibold));
    thanks->setTextAlignment(NSTextAlignment::center);
    thanks->setNumberOfLines(0);
    thanks->pin(Anchor::top, *animation, Anchor::bottom, 16);
    thanks->pin(Anchor::left, formMargin);
    thanks->pin(Anchor::right, -formMargin);
    form.addSubview(thanks);
}
