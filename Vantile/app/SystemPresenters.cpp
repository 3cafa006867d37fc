#include "Vantile/app/SystemPresenters.h"

#include "PellamComponents/ToastView.h"
#include "Vantile/app/WindowLookups.h"
#include "platform/screens/UIActivityViewController.h"
#include "platform/ui/UIColorPickerViewController.h"
#include "platform/ui/UISheetPresentationController.h"

void presentShareSheet(const QUrl& file) {
    if (const auto top = topPresentedViewController())
        top->present(make<UIActivityViewController>(std::vector{file}), true);
}

void presentSystemColorPicker(const std::optional<UIColor>& selectedColor,
                              const Weak<UIColorPickerViewControllerDelegate>& delegate) {
    constexpr double height = 420;
    const auto top = topPresentedViewController();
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

Ref<ToastView> showToast(const QString& title, const QString& message, double seconds) {
    const auto toast = make<ToastView>();
    toast->setTitle(title);
    toast->setMessage(message);
    toast->setDismisTimer(seconds);
    toast->showNotification();
    return toast;
}
