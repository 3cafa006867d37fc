#pragma once

#include "OrvaneKit/StatusPanel.h"

// Says that something takes a while, in the middle of the screen that a person sees, until it is hidden or touched.
class OrvaneProgressView final : public StatusPanel {
public:
    // The text may be a key. Nothing when there is no screen.
    static Ref<OrvaneProgressView> show(const QString& text = {}, const std::optional<UIColor>& textColor = {});
    // All of them on that screen.
    static void hide();

    explicit OrvaneProgressView(const Ref<UILabel>& caption);

    void leave();
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
};
