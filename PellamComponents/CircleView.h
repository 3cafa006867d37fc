#pragma once

#include "platform/ui/UIView.h"

#include <algorithm>

// A dot in the colour of the lamp.
class CircleView final : public UIView {
public:
    explicit CircleView(const CGRect& frame = {})
        : UIView(frame) {
        setClipsToBounds(true);
        setBackgroundColor(UIColor::named(QStringLiteral("premium_subtitles")));
    }

    void layoutSubviews() override { layer()->setCornerRadius(std::min(bounds().width(), bounds().height()) / 2); }
};
