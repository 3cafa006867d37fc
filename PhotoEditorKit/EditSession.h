#pragma once

#include "PhotoEditorKit/BasePicture.h"
#include "PhotoEditorKit/PhotoPreview.h"
#include "PhotoEditorKit/StoredEdit.h"

#include <functional>
#include <vector>

class CIImage;

// What a person gets in the end. It takes a while to paint and to write, on any thread.
struct FinishedEdit {
    Ref<CIImage> image;
    EditState state;
    // Still to be written into the state.
    Ref<CGImage> bakedBase, cropBase;

    Ref<UIImage> painted() const;
    EditState wholeState() const;
};

// All that the photo editor knows about a photo while it is edited: its pictures and adjustments, step by step, and
// what is under way. It paints nothing but new pictures for the steps.
//
// A drag of the ruler is a live edit; an area that is adjusted by itself is a region, which lies over the step until it
// is applied. Each step knows everything to which undo leads back.
class EditSession final : public Object {
public:
    using Values = AdjustmentValues::Values;
    struct Adjustments {
        AdjustmentValues values;
        // What "auto" has replaced, for when it is switched off.
        std::optional<Values> autoBackup;

        bool operator==(const Adjustments&) const = default;
    };

    EditSession();

    // Something looks different now. Steps of a live edit don't tell: whoever makes them knows.
    std::function<void()> onChange;
    // Of pictures that will be loaded or restored.
    std::vector<PhotoPreview> readyPreviews;

    // A photo without a bitmap changes nothing.
    void load(const Ref<UIImage>& photo);
    // As the loaded photo was left.
    void restore(const StoredEdit& edit);
    // The disk has not given back the picture of the present step.
    bool isLost() const;
    // Of a loaded photo: the whole base with the adjustments of the present step.
    FinishedEdit finished() const;
    bool hasPhoto() const { return original != nullptr; }

    // What applies now, and what the present step holds.
    const AdjustmentValues& currentValues() const { return current().values; }
    const AdjustmentValues& committedValues() const { return step().adjustments.values; }
    void beginLiveEdit();
    void setValue(AdjustmentKind kind, double value);
    void commitLiveEdit();
    // Switched off, a kind keeps its value.
    void setEnabled(AdjustmentKind kind, bool isEnabled);
    bool isAutoOn() const;
    void toggleAuto();

    // Until it ends, adjustments apply where the selection is white. It may be of any size.
    void beginRegion();
    void selectRegion(const Ref<CIImage>& selection);
    void cancelRegion();
    // What applies there; nothing unless there is a region. A mode may lead back to it.
    const std::optional<Adjustments>& regionAdjustments() const { return region; }
    void restoreRegion(const Adjustments& adjustments, const Ref<CIImage>& selection);
    // Makes the area a part of the picture, with those of the photo's own adjustments that could not lie over it.
    void applyRegion();
    // The same in two steps: painting a large photo takes a while, on any thread. None when there is nothing to paint.
    struct PaintedRegion {
        Ref<CGImage> pixels;
        // Of the photo's own adjustments, those that have gone into it.
        Values within;
        std::optional<PhotoPreview> preview;
    };
    std::function<PaintedRegion()> regionPainter() const;
    void applyRegion(const PaintedRegion& painted);

    bool canUndo() const { return cursor > 0; }
    bool canRedo() const { return cursor + 1 < steps.size(); }
    void undo();
    void redo();

    // The picture of the present step, without adjustments; nothing before a photo is loaded.
    const Ref<BasePicture>& base() const { return step().picture; }
    // New steps. A crop can be taken up again later, from `cropSource`, which gets what is changed meanwhile.
    void applyCrop(const Ref<UIImage>& cropped, const CropState& state);
    // The whole `cropSource` is there again.
    void removeCrop();
    // For the same photo after something has changed its pixels. Of its adjustments, `within` has gone into them.
    void replaceBase(const Ref<BasePicture>& picture, const Values& within = {});
    // Another one, whole.
    void startAgain(const Ref<UIImage>& photo);
    // Within the present step, to try something out.
    void replaceCurrentBase(const Ref<BasePicture>& picture);

    const Ref<BasePicture>& cropSource() const { return step().cropSource ? step().cropSource : step().picture; }
    const std::optional<CropState>& savedCropState() const { return step().cropState; }
    // As it is seen while it is cropped, with its longer side no longer than that.
    Ref<CIImage> adjustedCropSource(double longest = HUGE_VAL) const;

    // For the screen: the base as large as is needed there, and smaller still for while something moves.
    const Ref<CIImage>& previewBase() const { return preview; }
    const Ref<CIImage>& interactiveBase() const { return interactive; }
    void setPreviewMaxDimension(double pixels);
    double previewMaxDimension() const { return maxDimension; }
    void setInteractiveScale(double scale);
    double interactiveScale() const { return movingScale; }

    // One of the bases with what applies now.
    Ref<CIImage> render(const Ref<CIImage>& base) const;
    Ref<CIImage> renderFull() const;

private:
    struct Step {
        Adjustments adjustments;
        Ref<BasePicture> picture;
        Ref<BasePicture> cropSource;
        std::optional<CropState> cropState;
    };

    const Step& step() const { return steps[cursor]; }
    const Adjustments& current() const;
    void push(Step next);
    void push(const Adjustments& next);
    void start(Step first);
    void moveTo(std::size_t place);
    void changed();
    void endEdits();
    void rebuildBases();
    Ref<CIImage> makePreview() const;
    void rebuildInteractiveBase();

    const Values& autoPreset();
    void applyAuto(double strength, Adjustments& to);
    static void releaseAuto(const Adjustments& before, Adjustments& now);

    std::vector<Step> steps;
    std::size_t cursor = 0;
    Ref<BasePicture> original;

    std::optional<Adjustments> live, region, regionLive;
    // By a key that is held.
    bool isLiveRepeated = false;
    Ref<CIImage> selection;

    Ref<BasePicture> shown;
    Ref<CIImage> preview, interactive;
    double maxDimension = 1600;
    double movingScale = 0.5;
    std::optional<Values> preset;
};
