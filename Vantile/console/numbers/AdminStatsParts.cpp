/*
 * Supplies the shared look of the statistics screens: cards, tiles, ranked lists, bars and chips,
 * along with the texts for changes and tags. Nearly all of it is functions that turn values into
 * views and keep no state. Tiles share one background helper and are arranged by TileLayout, which
 * measures each row first and then gives its tiles one common size. Cards take finished views as
 * contents, so these parts can be nested freely.
 */
#include "Vantile/console/numbers/AdminStatsParts.h"

#include "platform/declarative/ScreenRoom.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/NumberTexts.h"
#include "platform/graphics/symbolBox.h"

#include <algorithm>
#include <limits>

using namespace Qt::StringLiterals;

namespace {

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

// Sets the bordered style and marks the surroundings as a row, for single buttons and groups of
// links alike, so that both look the same within a card.
View small(const View& buttons) {
    return buttons.buttonStyle(ButtonStyle::bordered).environment([](Environment& around) { around.isInRow = true; });
}

// The unlimited frame lets the background fill whatever cell the layout hands over. Without it a
// short tile would end above its taller neighbours.
View tile(Views lines, double ground) {
    constexpr double all = std::numeric_limits<double>::infinity();
    return VStack(Leading, 6, std::move(lines))
        .frame({.maxWidth = all, .maxHeight = all}, TopLeading)
        .padding(12)
        .background(RoundedRectangle(14).fill(UIColor::gray(1, ground)));
}

// Columns of one width, in rows whose tiles are as high as the highest of them.
class TileLayout final : public Layout {
public:
    // There must be at least one column: the loops over the rows advance by this number and the
    // width is divided by it.
    explicit TileLayout(std::size_t columns)
        : columns(columns) {}

    // Takes the full width offered and adds up the rows, with a gap before each but the first.
    // Three rows of 40 give 40 + 10 + 40 + 10 + 40 = 140.
    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override {
        const double room = proposal.size(0).width, width = tileWidth(room);
        double height = 0;
        for (std::size_t i = 0; i < items.size(); i += columns)
            height += (i > 0 ? gap : 0) + rowHeight(row(items, i), width);
        return {room, height};
    }
    // Must use the same widths, row heights and gap as sizeThatFits, or the tiles would not fill
    // the size reported there.
    void place(const CGRect& bounds, const Proposal&, LayoutItems items) const override {
        const double width = tileWidth(bounds.width());
        CGPoint next = bounds.origin;
        for (std::size_t i = 0; i < items.size(); i += columns) {
            const double height = rowHeight(row(items, i), width);
            for (LayoutItem* const tile : row(items, i)) {
                tile->place(next, {width, height});
                next.x += width + gap;
            }
            // Back to the left edge, below the row just placed.
            next = {bounds.minX(), next.y + height + gap};
        }
    }

private:
    static constexpr double gap = 10;

    // With room for 330 and two columns a tile gets (330 - 10) / 2 = 160. Where the gaps alone
    // need more than the room, the result would be negative, so it stops at 0.
    double tileWidth(double room) const { return std::max(0.0, (room - gap * double(columns - 1)) / double(columns)); }
    // The last row may be short: five tiles in two columns make rows of 2, 2 and 1. The min keeps
    // subspan within the items.
    LayoutItems row(LayoutItems items, std::size_t first) const {
        return items.subspan(first, std::min(columns, items.size() - first));
    }
    // Asks each tile for its height at the final column width, because text that wraps grows
    // taller in a narrow column.
    static double rowHeight(LayoutItems row, double width) {
        double height = 0;
        for (LayoutItem* const tile : row)
            height = std::max(height, tile->size({width, {}}).height);
        return height;
    }

    const std::size_t columns;
};

} // namespace

// The border lies over the contents, so it lets touches through to the buttons and links of the
// card.
View statsCard(Views contents, const StatsCardStyle& style) {
    const Shape shape = RoundedRectangle(style.radius);
    return VStack(Leading, 12, std::move(contents))
        .fillWidth(Leading)
        .padding(style.padding)
        .background(shape.fill(UIColor::named(u"settingsCell"_s)))
        .overlay(shape.strokeBorder(UIColor::gray(1, 0.12)).allowsHitTesting(false));
}

View statsCards(Views cards) {
    return ScrollView(LazyVStack(14, std::move(cards)).padding(16, 12));
}

View statsSectionHeader(const Words& title, const Words& subtitle, const View& link) {
    const View name = Text(title.text).font(Headline);
    // Without a link the name stands alone, with no row or spacer around it.
    return VStack(Leading, 3,
                  {link ? HStack(FirstTextBaseline, 8, {name, Spacer(), link.font(Caption)}) : name,
                   Text(subtitle.text).font(Caption).foreground(quiet())})
        .fillWidth(Leading);
}

View statsCaption(const Words& title) {
    return Text(title.text).font(UIFont::system(12, UIFontWeight::semibold)).foreground(quiet());
}

View metricTile(const Words& title, const QString& value, const UIColor& tint) {
    return tile(
        {Text(title.text).font(Caption2).foreground(quiet()), Text(value).font(Headline).foreground(tint).lineLimit(2)},
        0.05);
}

View AdminStatsKPITile::body() const {
    // Without a subtitle the tile is as high as its neighbours.
    const QString below = subtitle.isEmpty() ? u" "_s : subtitle;
    return tile({Text(title.text).font(Caption2).foreground(quiet()),
                 Text(value).font(UIFont::system(17, UIFontWeight::semibold)).foreground(tint),
                 Text(below).font(Caption2).foreground(quiet()).lineLimit(1)},
                0.06)
        .overlay(RoundedRectangle(14).strokeBorder(UIColor::gray(1, 0.08)).allowsHitTesting(false));
}

View tileGrid(Views tiles, std::optional<std::size_t> columns) {
    // On a wide screen 8 tiles stand in rows of 4, and 5 or 6 in rows of 3. One or two tiles, or a
    // narrow screen, get two columns. The number is read here, before the tiles are moved away
    // below.
    const std::size_t usual = !isScreenWide() || tiles.size() < 3 ? 2 : tiles.size() % 4 == 0 ? 4 : 3;
    return Arranged(std::make_shared<TileLayout>(columns.value_or(usual)), std::move(tiles));
}

QString deltaText(const AdminStatsAPI::OverviewResponse::MetricDelta& delta) {
    // deltaPct is already a percentage and is not multiplied: 12 gives "+12%", while 0.12 would
    // give "+0%".
    return compactText(delta.delta, Sign::Always) + u"  "_s + fixed(delta.deltaPct, 0, Sign::Always) + u'%';
}

QString tagDisplayName(const AdminStatsAPI::TopTagsResponse::Item& item) {
    // A missing tag, a missing name and a name that is no text all end as an empty string, which
    // leads to the fallback with the number.
    const QString name = item.tag.value_or(JSONValue())["name"].text().value_or(QString());
    return name.isEmpty() ? format(localized("admin.stats.tag.fallback"), {item.tagId}) : name;
}

// Counts from 0, so index 0 reads "#1". The fixed width keeps the titles of a list in line.
View rankText(std::size_t index) {
    return Text(format(localized("#%lld"), {index + 1})).font(Caption2).foreground(quiet()).frame(28, {}, Leading);
}

View rankedList(const Words& title, const std::vector<RankedLine>& lines) {
    Views rows{statsCaption(title)};
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const RankedLine& line = lines[i];
        rows.push_back(HStack(Top, 10,
                              {rankText(i),
                               VStack(Leading, 2,
                                      {Text(line.title).font(UIFont::system(15, UIFontWeight::medium)).lineLimit(1),
                                       Text(line.detail).font(Caption2).foreground(quiet()).lineLimit(2)}),
                               Spacer(), Text(line.value).font(Caption).foreground(quiet())}));
    }
    return VStack(Leading, 8, std::move(rows));
}

View statsButton(const char* title, const Action& action) {
    return small(Button(title, action));
}

View statsLinks(Views links) {
    return small(WrappingRow(10, 8, std::move(links)));
}

View shareBar(double share) {
    constexpr double height = 10;
    const UIColor blue = AdminColor::blue();
    const GradientFill fill{.colors = {blue, AdminColor::teal()}, .start = {0, 0.5}, .end = {1, 0.5}};
    return GeometryReader([=](CGSize size) {
               // At 200 wide, a share of 0.5 gives 100. A share of 0.01 would give 2, less than
               // the capsule is high, so it is raised to 10 and stays round; a share of 0 shows
               // the same dot. Shares outside 0…1 are cut to the nearer end.
               const double width = std::max(height, std::clamp(share, 0.0, 1.0) * size.width);
               return Capsule().fill(fill).frame(width, height).frame(size.width, height, Leading);
           })
        .frame({}, height)
        .background(Capsule().fill(blue.withAlphaComponent(0.12)));
}

View analyticsListRow(const QString& title, const QString& detail, Views chips) {
    Views lines{Text(title).font(UIFont::system(15, UIFontWeight::medium)).lineLimit(1),
                Text(detail).font(Caption).foreground(quiet())};
    // An empty row would still add the spacing of 6 below the detail.
    if (!chips.empty()) lines.push_back(ChipRow(std::move(chips)));
    return VStack(Leading, 6, std::move(lines))
        .fillWidth(Leading)
        .padding(10)
        .background(RoundedRectangle(14).fill(UIColor::gray(1, 0.04)));
}

View AdminStatsFilterChipLabel::body() const {
    const auto sign = [](const QString& name, double size) {
        return Symbol(name).font(UIFont::system(size, UIFontWeight::semibold));
    };
    Views parts{sign(systemImage, 12),
                VStack(Leading, 1,
                       {Text(title.text).font(Caption2).foreground(quiet()),
                        Text(value).font(UIFont::system(12, UIFontWeight::semibold)).lineLimit(1)})};
    // Stands last, after the value, and only where the caller asks for it.
    if (showsChevron) parts.push_back(sign(u"chevron.down"_s, 10).foreground(UIColor::named(u"tertiaryLabel"_s)));
    const UIColor ground = isHighlighted ? AdminColor::orange().withAlphaComponent(0.14) : UIColor::gray(1, 0.06);
    return HStack(8, std::move(parts))
        .foreground(UIColor::named(u"label"_s))
        .padding(10, 8)
        .frame({.minHeight = 46})
        .background(Capsule().fill(ground))
        .overlay(Capsule().strokeBorder(UIColor::gray(1, 0.08)).allowsHitTesting(false));
}
