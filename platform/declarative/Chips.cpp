/*
 * Draws coloured word chips, rows that wrap and a bar of menu buttons, each put together from
 * simpler views. Wrapping rests on one walk over the items that measures each of them and decides
 * where a new line begins. Measuring and placing both run through that walk, so the size told and
 * the spots given agree as long as both get the same proposal. The bar makes a framed sign for
 * each tile and hands the tile's builder on to the menu.
 */
#include "platform/declarative/Chips.h"

#include "platform/declarative/Button.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/Text.h"
#include "platform/graphics/symbolBox.h"

#include <algorithm>
#include <limits>

using namespace Qt::StringLiterals;

namespace {

class WrappingLayout final : public Layout {
public:
    WrappingLayout(double gap, double lineGap)
        : gap(gap)
        , lineGap(lineGap) {}

    // The size reaches to the farthest right and bottom edge of an item. The gap after the last
    // item of a line is not counted, since only an origin and an item's own size go in.
    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override {
        CGSize size;
        walk(proposal, items, [&](LayoutItem&, CGPoint origin, CGSize own) {
            size = {std::max(size.width, origin.x + own.width), std::max(size.height, origin.y + own.height)};
        });
        return size;
    }
    void place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const override {
        walk(proposal, items,
             [&](LayoutItem& item, CGPoint origin, CGSize own) { item.place(bounds.origin + origin, own); });
    }

private:
    template <class Each>
    void walk(const Proposal& proposal, LayoutItems items, const Each& each) const {
        // With no width proposed the room is endless, so everything stands in one line.
        const double room = proposal.width.value_or(std::numeric_limits<double>::infinity());
        CGPoint next;
        double lineHeight = 0;
        for (LayoutItem* const item : items) {
            CGSize size = item->size({});
            // What is wider than a whole line gets shorter.
            if (size.width > room) size = item->size({room, {}});
            // In a room of 100 with a gap of 8, items 60, 30 and 20 wide go to 0 and 68, as 68 +
            // 30 fits; the third would start at 106 and goes to the next line. The check for 0
            // keeps an item that fills the room from leaving an empty line above it.
            if (next.x > 0 && next.x + size.width > room) {
                next = {0, next.y + lineHeight + lineGap};
                lineHeight = 0;
            }
            each(*item, next, size);
            next.x += size.width + gap;
            lineHeight = std::max(lineHeight, size.height);
        }
    }

    const double gap, lineGap;
};

} // namespace

UIColor onOwnTint(const UIColor& color) {
    // Halfway to white: 0 becomes 0.5, 0.2 becomes 0.6, and 1 stays 1.
    const auto mixed = [](double part) { return (part + 1) / 2; };
    return {mixed(color.red()), mixed(color.green()), mixed(color.blue())};
}

View StatusChip(const QString& text, const UIColor& color) {
    return Text(text)
        .font(UIFont::system(12))
        .lineLimit(1)
        .foreground(onOwnTint(color))
        .padding(8, 0)
        .frame({}, 22)
        .background(Capsule().fill(color.withAlphaComponent(0.2)));
}

View WrappingRow(double gap, double lineGap, Views views) {
    return Arranged(std::make_shared<WrappingLayout>(gap, lineGap), std::move(views));
}

View FilterBar(std::vector<FilterTile> tiles) {
    Views views;
    for (const FilterTile& tile : tiles) {
        const UIColor edge = tile.isLit ? UIColor::named(u"systemOrange"_s) : UIColor::gray(1, 0.12);
        // Both parts are put in at once, so a percent sign with a digit in the name is not taken
        // for a place to fill.
        const QString tip = tile.value.isEmpty() ? tile.name.text : u"%1: %2"_s.arg(tile.name.text, tile.value);
        // The edge colour of a lit tile colours its sign, too; otherwise the sign is white and the
        // edge faint.
        const View label = SymbolOrImage(tile.symbol)
                               .font(UIFont::system(symbolBox(18).pointSize, UIFontWeight::semibold))
                               .foreground(tile.isLit ? edge : UIColor::white())
                               .frame(42, 36)
                               .overlay(Symbol(u"chevron.down"_s)
                                            .font(UIFont::system(8, UIFontWeight::bold))
                                            .foreground(UIColor::named(u"secondaryLabel"_s))
                                            .padding(4),
                                        BottomTrailing)
                               .background(RoundedRectangle(12).fill(UIColor::gray(1, 0.06)))
                               .overlay(RoundedRectangle(12).strokeBorder(edge))
                               .accessibilityLabel(tip);
        views.push_back(Menu(label, tile.menu)
                            .buttonStyle(ButtonStyle::plain)
                            .disabled(!tile.isEnabled)
                            .accessibilityLabel(tile.name.text));
    }
    return HStack(10, std::move(views)).frame({}, 56).fillWidth();
}
