#pragma once

#include "PhotoEditorKit/AdjustMode.h"

class MaskPainter;

// Light and colour of an area alone, which a person paints or taps.
class MaskMode final : public AdjustMode {
public:
    explicit MaskMode(PhotoEditorViewController& screen);
    ~MaskMode() override;

    ModeToolbar::Mode kind() const override { return ModeToolbar::Mode::mask; }
    bool paints() const override { return true; }
    void arrange() override;
    void begin() override;
    void end(bool keepsChanges, std::optional<ModeToolbar::Mode> next) override;

    bool canUndo() const override;
    bool canRedo() const override;
    void undo() override;
    void redo() override;
    void photoTapped(CGPoint place) override;
    void photoMoved() override;

protected:
    void rulerIsMoving(bool isMoving) override;

private:
    const Ref<MaskPainter> painter;
};
