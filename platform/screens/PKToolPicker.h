#pragma once

#include "platform/screens/PKCanvasView.h"
#include "platform/ui/UIColorPickerViewController.h"

class UIButton;

// A strip with what a person draws with: the kinds of ink, the eraser, how wide and in which colour.
class PKToolPicker final : public UIView, public UIColorPickerViewControllerDelegate {
public:
    static constexpr double height = 76;

    // The picker gives this canvas its tool.
    explicit PKToolPicker(const Ref<PKCanvasView>& canvas);

    void layoutSubviews() override;
    void colorPickerViewControllerDidSelectColor(UIColorPickerViewController& picker, const UIColor& color,
                                                 bool continuously) override;

protected:
    void didInit() override;

private:
    void addTool(const char* name, const char* symbol, const PKTool& chosen);
    void addWidth(double width);
    void addColors();
    void pickColor();
    void choose(const PKTool& next);
    PKTool inColor(const UIColor& color) const;

    const Ref<PKCanvasView> canvas;
    PKTool tool;
    std::vector<std::pair<Ref<UIButton>, PKTool>> tools;
    std::vector<std::pair<Ref<UIView>, double>> widths;
    std::vector<std::pair<Ref<UIView>, UIColor>> colors;
    Ref<UIButton> anyColor;
};
