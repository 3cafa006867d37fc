#pragma once

#include "Vantile/toolbars/BaseEditToolbarController.h"

class CaptionButton;
class ModelPlaceble;

// Beside the page while fingers there turn an element in space: mirrors it, or lays it flat again.
class Rotate3DToolbarController final : public BasePullUpSheetController {
public:
    static constexpr double height = 248;

    Rotate3DToolbarController();
    ~Rotate3DToolbarController() override;

    Weak<ToolbarControllerDelegate> delegate;
    // An element or a folder.
    Ref<ModelPlaceble> previewModel;

    CGSize preferredSize() const override;
    // Only its own button and Esc close it: elsewhere fingers turn the element.
    bool keyPressed(const UIKey& key) override;

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;

private:
    void addButton(const char* symbol, const char* name, std::function<void()> action);
    void change(const std::function<CATransform3D(const CATransform3D&)>& next);
    void resetRotation();
    // A half turn about an axis in the plane of the element.
    void mirror(double x, double y);

    const Ref<UILabel> titleLabel;
    const Ref<UIButton> closeButton;
    std::vector<Ref<CaptionButton>> buttons;
};
