#pragma once

#include "platform/ui/UIView.h"

#include <optional>

class ModelPlaceble;
class SmallToolbarView;

// Changes one thing about an element, in the place of the strip's actions.
class SmallToolbarCustomView : public UIView {
public:
    using UIView::UIView;

    Ref<ModelPlaceble> model;
    // The strip, while it shows the panel.
    const Weak<SmallToolbarView>& delegate() const { return strip; }
    void setDelegate(const Weak<SmallToolbarView>& delegate);
    // Shown above the page.
    const std::optional<QString>& title() const { return text; }
    void setTitle(const std::optional<QString>& title);
    // To the step before. False at the first one.
    virtual bool goBack() { return false; }

private:
    Weak<SmallToolbarView> strip;
    std::optional<QString> text;
};
