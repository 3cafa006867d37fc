/*
 * Answers no to the program's end while it asks about the changes, and ends the program itself
 * once they are given up.
 */
#include "OrvaneKit/UnsavedChanges.h"

#include "OrvaneKit/askToDiscardChanges.h"
#include "platform/ui/UIAlertController.h"

#include <QCoreApplication>

bool UnsavedChanges::mayBeLost(UIViewController& screen, const QString& advice) {
    if (areGivenUp) return true;
    // It may have opened a panel.
    Ref<UIViewController> foremost(&screen);
    while (const auto above = foremost->presentedViewController())
        foremost = above;
    // One question at a time.
    if (as<UIAlertController>(foremost)) return false;
    // Holds the screen, of which this is a part. The flag comes first, so that quitting meets a
    // yes.
    const auto discard = [this, alive = Ref(&screen)] {
        areGivenUp = true;
        QCoreApplication::quit();
    };
    askToDiscardChanges(*foremost, discard, advice);
    return false;
}
