#pragma once

#include "OrvaneKit/UnsavedChanges.h"
#include "Vantile/editor/BaseEditorViewController.h"
#include "Vantile/space/ARExportToolbarController.h"

class AREditorView;
class SceneRecording;
struct ExportResult;

// The screen on which texts, stickers and photos are put onto the floor and the wall of a room, and the room is left as
// a picture or a film.
class AREditorViewController final : public BaseEditorViewController, public ARExportToolbarDelegate {
public:
    explicit AREditorViewController(const Ref<Project>& project);
    ~AREditorViewController() override;

    const Ref<AREditorView> editorView;

    void viewDidLayoutSubviews() override { layOut(); }
    bool keyPressed(const UIKey& key) override;
    bool programMayEnd() override;

protected:
    void viewDidLoad() override;
    void setHeaderStyle(const HeaderStyle& style) override;
    bool editsPage() const override { return false; }
    Ref<UIImage> pagePicture() const override;
    void reservedBottomSpaceDidChange() override { layOut(); }
    void obscuredBottomSpaceDidChange() override;
    void shareBottomSpaceDidChange() override;
    void projectWasNotSaved(const Error&) override {}

private:
    using Export = std::function<Task<ExportResult>()>;

    void addHeader();
    void layOut();
    void updateControls();
    double bottomConstraint() const { return reservedBottomSpace; }
    // In no picture and no film yet: nothing keeps a room.
    bool hasUnsharedThings() const;
    void askToClose();
    void close();

    // A photo of the person's own room.
    void presentRoomPicker();

    // New things ride to their places.
    bool selectStickersToolbarDidMove(const CGRect&) override { return false; }
    void selectStickersToolbarDidDrop(const Ref<StickerModel>&, const CGRect&, double) override {}
    void selectStickersToolbarDidDrop(const StickerURL&, const CGRect&, double) override {}
    bool componentsToolbarDidMove(const CGRect&) override { return false; }
    void componentsToolbarDidDrop(const Ref<Project>&, const CGRect&, double) override {}

    void takePhoto() override;
    void startVideoRecording() override;
    void stopVideoRecording() override;
    // Nothing that helps only the person is seen; a moment later `capture` runs.
    void prepareCapture(std::function<void()> capture);
    void endCapture();
    void presentExport(Export exporting);

    const Ref<UIView> navigationView;
    const Ref<UIButton> closeButton, roomButton, doneButton;
    const Ref<ARExportToolbarController> exportController;
    Ref<SceneRecording> videoRecording;
    bool isCapturing = false;
    // The last step before a picture was taken.
    std::optional<int> shared;
    UnsavedChanges changes;
    Tokens tokens;
};
