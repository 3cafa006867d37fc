/*
 * Shows an action sheet and returns without waiting for the answer; `discard` runs only when the
 * destructive button is chosen, so whatever it captures has to last until then.
 */
#include "OrvaneKit/askToDiscardChanges.h"

#include "platform/foundation/Localized.h"
#include "platform/ui/UIAlertController.h"

void askToDiscardChanges(UIViewController& screen, std::function<void()> discard, const QString& advice) {
    const auto sheet = make<UIAlertController>(localized("photoEditorKit.discard_changes_title"), advice,
                                               UIAlertController::Style::actionSheet);
    using Style = UIAlertAction::Style;
    sheet->addAction(make<UIAlertAction>(localized("photoEditorKit.discard_changes_button"), Style::destructive,
                                         [discard](UIAlertAction&) { discard(); }));
    // No handler: the changes stay, and the caller is not told.
    sheet->addAction(make<UIAlertAction>(localized("common.cancel_button"), Style::cancel));
    screen.present(sheet, true);
}
