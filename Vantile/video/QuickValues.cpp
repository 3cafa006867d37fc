/*
 * Lays out a row of equally wide buttons, one for each value, and reports a tap through chosen. A
 * tap doesn't mark its button: the owner does so by calling show.
 */
#include "Vantile/video/QuickValues.h"

#include "platform/ui/UIButton.h"

#include <cmath>

QuickValues::QuickValues(std::vector<double> values, const std::function<QString(double)>& text,
                         std::function<void(double)> chosen)
    : values(std::move(values)) {
    // The member is meant here, as the parameter of the same name has been moved from.
    for (const double value : this->values) {
        UIButtonConfiguration look = UIButtonConfiguration::chip();
        look.contentInsets = {};
        look.minimumSize = {0, height};
        buttons.push_back(make<UIButton>(look, text(value)));
        buttons.back()->on(UIControlEvents::touchUpInside, [chosen, value] { chosen(value); });
        addSubview(buttons.back());
    }
}

void QuickValues::show(double value) {
    // A value of 2.004 still marks the button for 2, while 2.01 marks none.
    constexpr double near = 0.005;
    for (std::size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->setSelected(std::abs(values[i] - value) < near);
}

void QuickValues::layoutSubviews() {
    constexpr double gap = 8;
    // Four buttons in 343 points are (343 + 8) / 4 - 8 = 79.75 wide, with three gaps between them.
    const double width = (bounds().width() + gap) / double(buttons.size()) - gap;
    for (std::size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->setFrame({double(i) * (width + gap), 0, width, bounds().height()});
}
