#include "OrvaneKit/presentSystemColorPicker.h"

#include "OrvaneKit/Controllers.h"
#include "platform/ui/UIColorPickerViewController.h"
#include "platform/ui/UISheetPresentationController.h"

void presentSystemColorPicker(const std::optional<UIColor>& selectedColor,
                              const Weak<UIColorPickerViewControllerDelegate>& delegate) {
    constexpr double height = 420;
    const auto top = topController();
    if (!top) return;
    const auto picker = make<UIColorPickerViewController>();
    picker->delegate = delegate;
    if (selectedColor) picker->setSelectedColor(*selectedColor);
    using Detent = UISheetPresentationControllerDetent;
    const auto sheet = picker->sheetPresentationController();
    sheet->setDetents({Detent::custom(height), Detent::large()});
    sheet->setPrefersGrabberVisible(true);
    top->present(picker, true);
}
