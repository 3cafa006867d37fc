#pragma once

#include "platform/ui/UIView.h"

class GlassinessInfo;

// A pane of glass: what lies behind the view is seen through the material of a `GlassinessInfo`.
class UIBackdropView : public UIView {
public:
    UIBackdropView();
    ~UIBackdropView() override;

    const Ref<GlassinessInfo>& glassinessInfo() const { return info; }
    // The blur grows with the scale.
    void setGlassinessInfo(const Ref<GlassinessInfo>& info, double scale = 1);
    // To be called after a change within the object.
    void applyGlassinessInfo();

private:
    Ref<GlassinessInfo> info;
    double scale = 1;
};
