#pragma once

#include "platform/ui/UIViewController.h"

class UIImageView;

// One look at a project without opening it.
class PreviewViewController final : public UIViewController {
public:
    PreviewViewController();

    // Throws a PellamProjectError when there is nothing to show. What is no picture leaves the screen empty.
    void preparePreviewOfFile(const QString& project);

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;

private:
    const Ref<UIImageView> thumbnailImageView;
};
