/*
 * Presents the colour picker of the platform as a sheet on the topmost controller and returns it,
 * or null if there is no controller to present on.
 */
#include "OrvaneKit/presentSystemColorPicker.h"

#include "OrvaneKit/Controllers.h"
#include "platform/ui/UIColorPickerViewController.h"
#include "platform/ui/UISheetPresentationController.h"

Ref<UIColorPickerViewController> presentSystemColorPicker(const std::optional<UIColor>& selectedColor,
                                                          const Weak<UIColorPickerViewControllerDelegate>& delegate) {
    const auto top = topController();
    if (!top) return nullptr;
    const auto picker = make<UIColorPickerViewController>();
    picker->delegate = delegate;
    if (selectedColor) picker->setSelectedColor(*selectedColor);
    using Detent = UISheetPresentationControllerDetent;
    const auto sheet = picker->sheetPresentationController();
    // The low height has to come first: its identifier is taken from the front of the list, and
    // dimming begins only above it.
    sheet->setDetents({Detent::custom(systemColorPickerHeight), Detent::large()});
    // What gets the colour is seen in its own light.
    sheet->setLargestUndimmedDetentIdentifier(sheet->detents().front().identifier);
    sheet->setPrefersGrabberVisible(true);
    top->present(picker, true);
    return picker;
}
