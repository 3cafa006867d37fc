#pragma once

#include "PhotoEditorKit/CropToolsView.h"
#include "PhotoEditorKit/PhotoEditorMode.h"

class AspectRatioBar;
class ButtonPill;
class CropEditController;
class UIButton;

// Which part of the photo stays, and how it is turned.
class CropMode final : public PhotoEditorMode {
public:
    explicit CropMode(PhotoEditorViewController& screen);
    ~CropMode() override;

    ModeToolbar::Mode kind() const override { return ModeToolbar::Mode::crop; }
    bool needsWholePhoto() const override { return true; }
    bool showsHistory() const override { return false; }
    void arrange() override;
    void begin() override;
    void end(bool keepsChanges, std::optional<ModeToolbar::Mode> next) override;

    bool canUndo() const override;
    bool canRedo() const override;
    void undo() override;
    void redo() override;
    bool keyPressed(const UIKey& key) override;

    void rulerBegan() override;
    void rulerChanged(double value) override;
    void rulerEnded() override;

private:
    UIEdgeInsets insets(double ratio);
    void loadPhoto();
    void apply();
    double value(CropAxis axis) const;
    void setValue(double value);
    void configureRuler();
    void showName(std::optional<double> seconds);
    // After anything but the ruler has changed the crop.
    void cropChanged();
    void refresh();
    void placeLock(const CGRect& box);
    void setBarOpen(bool isOpen);
    // The photo goes from one place to another, as the old view of it gives way to the new ones.
    void pass(const Ref<UIView>& picture, const CGRect& from, const CGRect& to,
              const std::vector<Ref<UIView>>& arriving);

    Ref<CropEditController> crop;
    const Ref<UIView> cropStage;
    const Ref<CropToolsView> tools;
    const Ref<AspectRatioBar> bar;
    const Ref<ButtonPill> turns, shapes;
    const Ref<UIButton> mirrorButton, turnButton, shapeButton, moreButton;
    const Ref<UIButton> resetButton, lockButton;
};
