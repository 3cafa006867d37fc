/*
 * Offers erase and restore in the order of Mode, so the chosen index converts straight to it.
 */
#include "Vantile/cutout/CutoutModeBar.h"

#include "platform/foundation/Localized.h"

CutoutModeBar::CutoutModeBar()
    : CapsuleBar({{localized("removebg.erase"), "eraser"}, {localized("removebg.restore"), "paintbrush.pointed"}}) {}

void CutoutModeBar::tapped(int choice) {
    // Comes first, because mode() reads the chosen index.
    chooseIndex(choice);
    if (onMode) onMode(mode());
}
