#pragma once

#include "PhotoEditorKit/AdjustmentTilesView.h"
#include "PhotoEditorKit/PhotoEditorMode.h"

// Light and colour: a tile says what, the ruler how much.
class AdjustMode : public PhotoEditorMode, public AdjustmentTilesViewDelegate {
public:
    using PhotoEditorMode::PhotoEditorMode;

    ModeToolbar::Mode kind() const override { return ModeToolbar::Mode::adjust; }
    void begin() override;
    void end(bool keepsChanges, std::optional<ModeToolbar::Mode> next) override;
    void undo() override;
    void redo() override;

    void rulerBegan() override;
    void rulerChanged(double value) override;
    void rulerEnded() override;
    void sessionChanged() override;

    void didSelect(AdjustmentTilesView& tiles, AdjustmentKind kind) override;
    void didReselect(AdjustmentTilesView& tiles, AdjustmentKind kind) override;

protected:
    // There is something to adjust.
    virtual bool mayAdjust() const { return true; }
    // Says what the ruler changes, or what has to be done before.
    virtual void showName();
    void configureRuler();
    // The history steps aside while the ruler moves.
    virtual void rulerIsMoving(bool isMoving);

private:
    AdjustmentKind selected() const;
    double selectedValue() const;
    void allowRuler();
};
