#pragma once

#include "platform/ui/UIColorPickerViewController.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UITextView.h"

#include <optional>

class TextFontModel;
struct Gradient;

// What is chosen for the selected letters; nothing stands for the look of the whole text.
class CaretTextViewDelegate {
public:
    virtual void applyFont(const Ref<TextFontModel>& font) = 0;
    virtual void applyColor(const std::optional<Gradient>& color) = 0;
    // An input method begins to compose letters, which are no part of the text yet, or has ended.
    virtual void composingDidChange() {}

protected:
    ~CaretTextViewDelegate() = default;
};

// Where the text of an element is typed. The menu of a selection offers favourite fonts and colours.
class PasteTextView final : public UITextView, public UIColorPickerViewControllerDelegate {
public:
    using UITextView::UITextView;

    // The letters are pictures, which cannot differ in font and colour.
    bool hasOneLook = false;
    // The view is as large as its text. Letters that an input method is still composing get room up to here.
    double widestText = TextLayoutOptions::unlimited;
    Weak<CaretTextViewDelegate> caretDelegate;

    Ref<UIMenu> editMenu(NSRange range, const UIMenuElements& suggested) override;
    // In a wide window, fonts and colours stand beside the page, and the next click is for them.
    bool offersMenu() const override { return !UIScreen::main().isWide(); }
    // Undo is for the page once all letters are back: font and colour may have changed as well.
    bool keyPressed(const UIKey& key) override;
    void layoutSubviews() override;

    void colorPickerViewControllerDidSelectColor(UIColorPickerViewController& picker, const UIColor& color,
                                                 bool continuously) override;
    void colorPickerViewControllerDidFinish(UIColorPickerViewController& picker) override;

private:
    bool wasComposing = false;

    void chooseOtherColor();
    Ref<UIAction> colorAction(const std::optional<Gradient>& color, const Ref<UIImage>& image);
    Ref<UIAction> fontAction(const Ref<TextFontModel>& font, const QString& title, const Ref<UIImage>& image);
    Ref<UIMenu> colorMenu();
    Ref<UIMenu> fontMenu(NSRange range);
};
