#pragma once

#include "platform/ui/UIView.h"

class UIButton;
class UILabel;
class UIProgressView;

// Stands in the place of the tiles while the eraser is not on this computer yet.
class ModelDownloadView final : public UIView {
public:
    ModelDownloadView();

    // "Download" or "Try again" was tapped.
    std::function<void()> onAction;

    void showPrompt(int megabytes);
    // 0…1
    void showProgress(double part);
    void showFailure();

private:
    void show(const QString& status, const QString& action);

    const Ref<UILabel> status;
    const Ref<UIProgressView> progress;
    const Ref<UIButton> button;
};
