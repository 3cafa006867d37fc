#pragma once

#include "PhotoEditorKit/PhotoEditorMode.h"

#include <vector>

class BasePicture;
class LaMaImageInpenting;
class MaskPainter;
class ModelDownloadView;
class ModelDownloader;

// What a person paints over goes, and the photo closes behind it. All that was removed in one visit is one step of the
// photo's history; within the visit, each thing can be brought back by itself.
class EraseMode final : public PhotoEditorMode {
public:
    explicit EraseMode(PhotoEditorViewController& screen);
    ~EraseMode() override;

    ModeToolbar::Mode kind() const override { return ModeToolbar::Mode::erase; }
    bool paints() const override { return true; }
    bool usesPanel() const override { return false; }
    void arrange() override;
    void begin() override;
    void end(bool keepsChanges, std::optional<ModeToolbar::Mode> next) override;

    void finish() override;
    void cancel() override;
    bool canUndo() const override;
    bool canRedo() const override;
    void undo() override;
    void redo() override;
    bool isTouched() const override;

    void photoTapped(CGPoint place) override;
    void photoMoved() override;

private:
    // Only while it works can something be painted: the eraser may have to come from elsewhere first.
    enum class State { off, waiting, painting, removing };

    void wait();
    void download();
    void start();
    void remove();
    void removed(const Ref<UIImage>& result);
    void show(std::size_t step);
    void updateButtons();
    bool hasSelection() const;

    State state = State::off;
    const Ref<MaskPainter> painter;
    const Ref<ModelDownloader> downloader;
    const Ref<ModelDownloadView> downloadView;
    Ref<LaMaImageInpenting> inpainter;

    // As it was before, and after each removal: the last few of them.
    Ref<BasePicture> original;
    std::vector<Ref<BasePicture>> steps;
    std::size_t current = 0;
    // What was clicked on while something else was removed, in widths of the photo.
    std::vector<CGPoint> clicked;
};
