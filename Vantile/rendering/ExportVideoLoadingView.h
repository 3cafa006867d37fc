#pragma once

#include "platform/foundation/Token.h"
#include "platform/ui/UIBlurEffect.h"
#include "platform/ui/UIView.h"

#include <QString>

class ProgressRing;
class UILabel;
class UIVisualEffectView;

// Covers a screen while its film is exported: shows how far that has come, and lets a person cancel it. It leaves by
// itself at the end. The other side is `ExportVideoObservers`.
class ExportVideoLoadingView final : public UIView {
public:
    ExportVideoLoadingView(UIBlurEffect::Style style, const CGRect& frame);
    ~ExportVideoLoadingView() override;

    // To be set before the view is shown.
    QString loadingText;
    bool showCancelButton = true;

    void didMoveToSuperview() override;

private:
    void addContent();
    void showProgress(double progress);
    void cancelTapped();
    void dismiss();

    const Ref<UIVisualEffectView> visualEffectView;
    Ref<ProgressRing> progressRing;
    Ref<UILabel> percent;
    Tokens subscriptions;
};
