#pragma once

#include "platform/ui/UIView.h"

#include <algorithm>

using namespace Qt::StringLiterals;

// A dot in the colour of the lamp.
class CircleView final : public UIView {
public:
    explicit CircleView(const CGRect& frame = {})
        : UIView(frame) {
        setClipsToBounds(true);
        setBackgroundColor(UIColor::named(u"premium_subtitles"_s));
    }

    void layoutSubviews() override { layer()->setCornerRadius(std::min(bounds().width(), bounds().height()) / 2); }
};
