/*
 * Shows colour tiles in groups, read from the groups vector, as a grid with headings or as one
 * sideways row. The constructor starts with the grid, registers tiles and labels, and adds
 * closures for tiles, headings and moves to one delegate. Moving a tile or rotating the groups
 * changes the vector along with the view, so both must keep the same order. Taps, moves, finished
 * turns and vanished headings go into a log that said() empties.
 */
#include "tests/kit/ColorShelf.h"

#include "OrvaneKit/CollectionViewDelegate.h"
#include "OrvaneKit/StyleObject.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 16;

// Headers and footers share the second identifier; their kind keeps them apart.
const QString tileIdentifier = u"Color"_s, nameIdentifier = u"Name"_s;

// A rounded tile with its colour's name in the middle. The label is made by its initializer, so it
// exists when the constructor's body sets it up.
class ColorTile final : public UICollectionViewCell {
public:
    ColorTile() {
        layer()->setCornerRadius(12);
        label->setTextColor(UIColor::named(u"editorVCBackgroundColor"_s));
        label->setTextAlignment(NSTextAlignment::center);
        label->setFont(UIFont::system(13, UIFont::Weight::semibold));
        label->pinToEdges();
        contentView()->addSubview(label);
    }
    // The base class keeps the state, and this adds a white border of 2. A width of 0 takes it
    // away again, which also matters when a tile is reused.
    void setSelected(bool isSelected) override {
        UICollectionViewCell::setSelected(isSelected);
        layer()->setBorderColor(UIColor::white());
        layer()->setBorderWidth(isSelected ? 2 : 0);
    }
    const Ref<UILabel> label = make<UILabel>();
};

// Builds a new layout for each turn. The row sets no header or footer size, and a flow layout
// shows none at their default of zero, so turning to it makes the headings vanish.
Ref<UICollectionViewFlowLayout> layoutFor(bool isRow) {
    const auto layout = make<UICollectionViewFlowLayout>();
    layout->setScrollDirection(isRow ? UICollectionViewFlowLayout::ScrollDirection::horizontal
                                     : UICollectionViewFlowLayout::ScrollDirection::vertical);
    layout->setItemSize(isRow ? CGSize{150, 220} : CGSize{96, 72});
    layout->setSectionInset(isRow ? UIEdgeInsets(0, 0, 0, margin) : UIEdgeInsets(0, 0, margin, 0));
    if (!isRow) {
        layout->setHeaderReferenceSize({0, 40});
        layout->setFooterReferenceSize({0, 28});
    }
    return layout;
}

} // namespace

// The base is built before the members, so isRow can't be read here. The false has to match its
// initial value, or the first turn() would change nothing.
ColorShelf::ColorShelf(const CGRect& frame)
    : UICollectionView(frame, layoutFor(false))
    , groups{{u"Warm"_s, {"systemRed", "systemOrange", "systemYellow", "systemPink", "systemBrown", "systemPurple"}},
             {u"Cold"_s, {"systemBlue", "systemTeal", "systemMint", "systemIndigo", "systemGreen"}},
             {u"Plain"_s, {"label", "systemGray", "systemGray2", "systemGray3"}}} {
    const auto behind = make<UIView>();
    const auto hint = make<UILabel>();
    hint->pin(Anchor::centerX);
    hint->pin(Anchor::bottom, -24);
    behind->addSubview(hint);
    // The hint lies behind the tiles and must not take their touches.
    behind->setUserInteractionEnabled(false);
    style(hint)
        .plainText(u"Hold a color and drag it"_s)
        .systemFont(13, UIFont::Weight::regular)
        .textColor(UIColor::gray(1, 0.4));
    style(Ref<ColorShelf>(this))
        .registerCell<ColorTile>(tileIdentifier)
        .registerSupplementary<UILabel>(elementKindSectionHeader, nameIdentifier)
        .registerSupplementary<UILabel>(elementKindSectionFooter, nameIdentifier)
        .backgroundView(behind)
        .delaysContentTouches(false)
        .reorderingCadence(ReorderingCadence::fast);
    // The sides take 16 and 32, so a shelf 390 wide leaves 342 for its tiles.
    setContentInset({0, margin, 0, margin + 16});
    setUpTiles();
    setUpGroups();
    setUpMoves();
}

void ColorShelf::turn() {
    // Flipped first, since the layout is built from the new value. The log gets its entry when the
    // animation has finished and not at the call.
    isRow = !isRow;
    style(Ref<ColorShelf>(this)).setCollectionViewLayout(layoutFor(isRow), true, [this](bool) {
        log.append(u"turned"_s);
    });
}

void ColorShelf::rotate() {
    // Warm, Cold, Plain becomes Cold, Plain, Warm. Moving section 0 to the last place, here 2,
    // tells the view the same change. There must be at least one group, as begin() + 1 would
    // otherwise pass the end.
    std::rotate(groups.begin(), groups.begin() + 1, groups.end());
    moveSection(0, int(groups.size()) - 1);
    // The titles come from the order of the groups, and moving a section doesn't ask for them
    // again by itself.
    reloadSectionIndexTitles();
}

void ColorShelf::setUpTiles() {
    updateWithHandler(*this, [this](CollectionViewDelegate& on) {
        on.numberOfSectionsIn = [this] { return int(groups.size()); };
        on.numberOfItemsInSection = [this](int section) { return int(groups[std::size_t(section)].colors.size()); };
        on.cellForItemAt = [this](IndexPath item) {
            const auto tile = dequeueReusableCell<ColorTile>(tileIdentifier);
            // A copy, because remove() below changes the string in place and the group must keep
            // the full name. The colour is looked up first, while the name is whole: systemTeal
            // paints the tile, Teal is written on it, and label stays as it is.
            QString name = groups[std::size_t(item.section)].colors[item.item];
            tile->setBackgroundColor(UIColor::named(name));
            tile->label->setText(name.remove(u"system"_s));
            return tile;
        };
        on.didSelectItemAt = [this](IndexPath item) { log.append(u"%1.%2"_s.arg(item.section).arg(item.item)); };
    });
}

// Serves both kinds. A label may come back from another group, so text, font and colour are set
// each time. The header shows the name, the footer the size, such as 6 colors for Warm.
Ref<UIView> ColorShelf::groupView(const QString& kind, int section) {
    const Group& group = groups[std::size_t(section)];
    const auto label = dequeueReusableSupplementary<UILabel>(kind, nameIdentifier);
    const bool isHeader = kind == elementKindSectionHeader;
    style(label)
        .plainText(isHeader ? group.name : u"%1 colors"_s.arg(group.colors.size()))
        .systemFont(isHeader ? 17 : 11, isHeader ? UIFont::Weight::semibold : UIFont::Weight::regular)
        .textColor(UIColor::named(isHeader ? u"label"_s : u"systemGray2"_s));
    return label;
}

void ColorShelf::setUpGroups() {
    updateWithHandler(*this, [this](CollectionViewDelegate& on) {
        on.viewForSupplementaryElementOfKind = [this](const QString& kind, IndexPath place) {
            return groupView(kind, place.section);
        };
        on.didEndDisplayingSupplementaryView = [this](const QString& kind, IndexPath place) {
            // Footers go unseen in the log, so a heading that leaves the screen gives one entry
            // with its section.
            if (kind == elementKindSectionHeader) log.append(u"gone:%1"_s.arg(place.section));
        };
        on.indexTitlesFor = [this] {
            QStringList titles;
            for (const Group& each : groups)
                titles.append(each.name.left(1));
            return titles;
        };
    });
}

void ColorShelf::setUpMoves() {
    updateWithHandler(*this, [this](CollectionViewDelegate& on) {
        // The first of each group stays.
        on.canMoveItemAt = [](IndexPath item) { return item.item > 0; };
        on.targetIndexPathForMoveFromItemAt = [](IndexPath, IndexPath proposed) {
            // A tile dropped at 0 is sent to 1 in the same group, so the first tile can't be
            // pushed from its place either. IndexPath takes the item before the section.
            return IndexPath(std::max(proposed.item, 1), proposed.section);
        };
        on.moveItemAt = [this](IndexPath from, IndexPath to) {
            // The target counts without the moved tile, so it is taken out before it is put in.
            // From 1 to 3 in Warm, orange leaves red, yellow, pink, brown and purple and lands
            // behind pink; the log reads 1>3, without the groups.
            const QString moved = groups[std::size_t(from.section)].colors.takeAt(from.item);
            groups[std::size_t(to.section)].colors.insert(to.item, moved);
            log.append(u"%1>%2"_s.arg(from.item).arg(to.item));
        };
    });
}
