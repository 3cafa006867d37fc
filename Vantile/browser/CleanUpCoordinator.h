#pragma once

#include "PhotoEditorKit/PhotoEditorViewController.h"

// A photo is picked, freed of what was in the way, and goes back among the person's photos. No project has to do with
// it. The coordinator keeps itself until that is over.
class CleanUpCoordinator final : public Object, public PhotoEditorViewControllerDelegate {
public:
    void start(UIViewController& screen);

    void photoEditorDidFinish(PhotoEditorViewController& editor, const Ref<UIImage>& image,
                              const std::optional<QByteArray>& state) override;
    void photoEditorDidCancel(PhotoEditorViewController& editor) override;

private:
    Task<> edit(Ref<UIImage> photo, bool isUnsaved);
    void tryAgain(const Ref<UIImage>& photo);

    Ref<CleanUpCoordinator> retain;
};
