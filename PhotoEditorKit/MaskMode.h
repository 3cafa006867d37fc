/*
 * Joins a painted selection to the adjustments that apply inside it, as one mode of the editor.
 * MaskPainter makes and changes the selection, while AdjustMode is the base for the adjusting
 * side. Each history entry holds both halves together, so undo and redo need one list and one
 * position in it.
 */
#pragma once

#include "PhotoEditorKit/AdjustMode.h"
#include "PhotoEditorKit/EditSession.h"
#include "PhotoEditorKit/MaskCanvas.h"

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
    void whenReady(std::function<void()> go) override;
    std::function<void()> lastWork() override;

    bool canUndo() const override;
    bool canRedo() const override;
    void undo() override;
    void redo() override;
    void photoTapped(CGPoint place) override;
    void photoMoved() override;

    void sessionChanged() override;

protected:
    bool mayAdjust() const override;
    void showName() override;
    void rulerIsMoving(bool isMoving) override;

private:
    // What is selected, and what applies there: undo leads back to both.
    struct Step {
        MaskCanvas::Layers selection;
        EditSession::Adjustments adjustments;

        // Steps are equal only if both selection and adjustments match, so a change to either
        // makes a different step.
        bool operator==(const Step&) const = default;
    };

    void goTo(std::size_t step);
    void showHint();

    std::shared_ptr<EditSession::PaintedRegion> painted;
    std::vector<Step> steps;
    std::size_t cursor = 0;
    // The reference is const: one painter serves the mode through every begin and end.
    const Ref<MaskPainter> painter;
};
