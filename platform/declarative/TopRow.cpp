/*
 * Shares one row among three views: the buttons get the width they like, the tabs stand in the
 * middle or as near as the others allow, and the name shrinks, then leaves. TopRow passes them as
 * items 0, 1 and 2, and place relies on that order.
 */
#include "platform/declarative/TopRow.h"

#include "platform/declarative/Layout.h"
#include "platform/declarative/Stack.h"

#include <algorithm>

namespace {

class TopRowLayout final : public Layout {
public:
    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override {
        double height = 0;
        for (LayoutItem* const item : items)
            height = std::max(height, item->size({{}, proposal.height}).height);
        return {proposal.size().width, height};
    }

    void place(const CGRect& bounds, const Proposal&, LayoutItems items) const override {
        constexpr double gap = 16, narrowestTabs = 320;
        const double buttons = items[2]->size({}).width;
        const double wanted = items[0]->size({}).width;
        const double left = std::max(bounds.width() - buttons - narrowestTabs - 2 * gap, 0.0);
        // A name of which only dots would be left stands aside.
        constexpr double readable = 0.6;
        const bool isNamed = left >= readable * wanted;
        // Minus gap cancels the gap after the name, so the tabs may begin at 0. In a width of 600
        // with buttons of 100 and a wanted name of 300, left is 148, less than 180: the name goes
        // and room is 484.
        const double name = isNamed ? std::min(wanted, left) : -gap;
        const double room = std::max(bounds.width() - name - buttons - 2 * gap, 0.0);
        const double tabs = items[1]->size({room, {}}).width;
        const auto put = [&](LayoutItem& item, double x, double width) {
            const double height = item.size({width, {}}).height;
            item.place({bounds.minX() + x, bounds.midY() - height / 2}, {width, {}});
        };
        // A name that stands aside is still placed, at its full width but wholly beyond the left
        // edge.
        put(*items[0], isNamed ? 0 : -2 * wanted, isNamed ? name : wanted);
        put(*items[1], std::clamp((bounds.width() - tabs) / 2, name + gap, name + gap + room - tabs), tabs);
        put(*items[2], bounds.width() - buttons, buttons);
    }
};

} // namespace

View TopRow(const View& name, const View& tabs, const View& buttons) {
    return Arranged(std::make_shared<TopRowLayout>(), {name, tabs, buttons});
}
