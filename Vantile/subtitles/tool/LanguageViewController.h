#pragma once

#include "platform/ui/UIPickerView.h"
#include "platform/ui/UIViewController.h"

class UIButton;

class LanguageViewControllerDelegate {
public:
    virtual void languageDidChange() = 0;

protected:
    ~LanguageViewControllerDelegate() = default;
};

// Which language is spoken in the film.
class LanguageViewController final : public UIViewController, public UIPickerViewDelegate {
public:
    static constexpr double height = 228;

    LanguageViewController();
    ~LanguageViewController() override;

    Weak<LanguageViewControllerDelegate> delegate;

    int numberOfRows(const UIPickerView&, int component) override;
    QString titleForRow(const UIPickerView&, int row, int component) override;
    void viewDidLayoutSubviews() override;

protected:
    void viewDidLoad() override;

private:
    void donePressed();

    const Ref<UIPickerView> pickerView;
    const Ref<UIButton> doneButton;
};
