/*
 * Shows a scrolling list of keys and their effects, in one column or two. The texts stand in a
 * fixed table; each group of it becomes a title and a rounded box of rows. Loading the view only
 * makes the empty list and the header, and the layout pass fills the list once the width is known.
 * It fills it again only when that width changes. Presenting works as a switch: a second call
 * closes the sheet if it is on top.
 */
#include "Vantile/app/KeysViewController.h"

#include "Vantile/app/SheetHeader.h"
#include "Vantile/app/WindowLookups.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UISheetPresentationController.h"
#include "platform/ui/columnsFor.h"

namespace {

// Heights and gaps in points. The list starts at 80 to leave room for the header, which is not
// part of it and does not scroll.
constexpr double margin = 16, listTop = 80, groupGap = 24, rowHeight = 44, padding = 16, titleHeight = 30;

// Both texts go through localized, also those that are plain key names such as F11. They are bare
// pointers, so they must outlive the table, as literals do.
struct Key {
    const char *keys, *effect;
};

// Built at the first call and kept from then on. The order matters: the layout picks the groups
// for the right column by their index, so a group put in before the film moves others to the wrong
// side.
const std::vector<std::pair<const char*, std::vector<Key>>>& groups() {
    static const std::vector<std::pair<const char*, std::vector<Key>>> all{
        {"shortcuts.everywhere",
         {{"F1", "shortcuts.help"},
          {"F11", "shortcuts.full_screen"},
          {"Ctrl + Q", "shortcuts.quit"},
          {"Ctrl + A", "shortcuts.select_all"},
          {"Tab", "shortcuts.next"},
          {"shortcuts.arrows", "shortcuts.neighbour"},
          {"Shift + F10", "shortcuts.menu"},
          {"shortcuts.scroll_keys", "shortcuts.scroll"},
          {"Esc", "shortcuts.close"}}},
        {"shortcuts.page",
         {{"Ctrl + Z", "editor.undo"},
          {"Ctrl + Shift + Z", "editor.redo"},
          {"Ctrl + X", "shortcuts.cut"},
          {"Ctrl + C", "shortcuts.copy"},
          {"Ctrl + V", "shortcuts.paste"},
          {"Ctrl + D", "menu.duplicate"},
          {"Ctrl + S", "shortcuts.save"},
          {"shortcuts.tab_arrows", "shortcuts.choose"},
          {"shortcuts.enter", "menu.edit"},
          {"shortcuts.delete", "common.delete_button"},
          {"shortcuts.arrows", "shortcuts.move"},
          {"shortcuts.shift_arrows", "shortcuts.move_far"},
          {"shortcuts.alt_up_down", "shortcuts.size"},
          {"shortcuts.alt_left_right", "shortcuts.turn"},
          {"shortcuts.turn_arrows", "shortcuts.tilt"},
          {"Page Up, Page Down", "shortcuts.turn_page"}}},
        {"shortcuts.film",
         {{"shortcuts.space", "shortcuts.play"},
          {"shortcuts.arrows", "shortcuts.by_picture"},
          {"shortcuts.shift_arrows", "shortcuts.by_second"},
          {"shortcuts.tab_arrows", "shortcuts.by_tab"},
          {"Home", "shortcuts.to_start"},
          {"End", "shortcuts.to_end"}}},
        {"shortcuts.rows",
         {{"shortcuts.alt_up_down", "shortcuts.move_row"}, {"shortcuts.delete", "common.delete_button"}}},
        {"shortcuts.brush",
         {{"shortcuts.arrows", "shortcuts.move"},
          {"shortcuts.shift_arrows", "shortcuts.move_far"},
          {"shortcuts.space", "handle.paint"},
          {"shortcuts.enter", "shortcuts.click_thing"}}},
        {"shortcuts.room",
         {{"shortcuts.drag", "shortcuts.look_around"},
          {"W A S D", "shortcuts.walk"},
          {"shortcuts.wheel", "shortcuts.walk_ahead"}}},
        {"shortcuts.mouse",
         {{"mouse.wheel_ctrl", "shortcuts.size"},
          {"mouse.wheel_shift", "shortcuts.turn"},
          {"shortcuts.wheel_ctrl_shift", "shortcuts.zoom"},
          {"shortcuts.middle_button", "shortcuts.move_background"},
          {"mouse.right_button", "shortcuts.menu"},
          {"Esc", "shortcuts.put_back"}}},
    };
    return all;
}

Ref<UILabel> label(const char* text, double size, const char* color) {
    const auto made = make<UILabel>();
    made->setText(localized(text));
    made->setFont(UIFont::system(size));
    made->setTextColor(UIColor::named(color));
    return made;
}

// Lays the rows out by hand for a fixed width, so another width needs a new box. The height
// follows from the count: nine keys give 9 * 44 = 396.
Ref<UIView> group(const std::vector<Key>& keys, double width) {
    const auto all = make<UIView>(CGRect(0, 0, width, rowHeight * double(keys.size())));
    all->setBackgroundColor(UIColor::named("toolbarItemBackgroundColor"));
    all->layer()->setCornerRadius(16);
    double y = 0;
    for (const Key& key : keys) {
        const auto effect = label(key.effect, 15, "label"), press = label(key.keys, 15, "secondaryLabel");
        // The key names are measured first and get the width they ask for; the effect takes what
        // is left.
        const double pressWidth = press->intrinsicContentSize().width;
        press->setFrame({width - padding - pressWidth, y, pressWidth, rowHeight});
        // Three paddings: left, between the texts, and right. In a box 426 wide with key names of
        // 80, the effect gets 298 and ends at 314, and the key names run from 330 to 410.
        effect->setFrame({padding, y, width - 3 * padding - pressWidth, rowHeight});
        // A long effect may shrink to 0.8 of its size, from 15 to 12 points, before it is cut.
        effect->setAdjustsFontSizeToFitWidth(true);
        effect->setMinimumScaleFactor(0.8);
        all->addSubview(effect);
        all->addSubview(press);
        // A line stands between two rows, so the first row has none above it. It starts where the
        // text starts and runs on to the right edge.
        if (y > 0) {
            const auto line = make<UIView>(CGRect(padding, y, width - padding, 0.5));
            line->setBackgroundColor(UIColor::gray(1, 0.08));
            all->addSubview(line);
        }
        y += rowHeight;
    }
    return all;
}

} // namespace

void KeysViewController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::named("toolbarBackgroundColor"));
    list = make<UIScrollView>();
    view()->addSubview(list);
    // Added after the list, so the header lies above it.
    addSheetHeader(*this, "shortcuts.help");
}

// What goes everywhere stands at the left, what is about a page and its film at the right.
void KeysViewController::viewDidLayoutSubviews() {
    const CGSize size = view()->bounds().size;
    // Set at every layout, so a change of height alone just resizes the list and leaves its rows
    // as they are.
    list->setFrame({0, listTop, size.width, size.height - listTop});
    // Stores the new width and compares the old one in one step. Since shownWidth begins at 0, a
    // layout with no width yet builds nothing, and the first real width does.
    if (size.width == std::exchange(shownWidth, size.width)) return;
    // Goes over a copy, because each removal changes the list's own subviews during the loop.
    for (const Ref<UIView>& each : std::vector(list->subviews()))
        each->removeFromSuperview();
    const int columns = isWideRoom(size.width) ? 2 : 1;
    // There is one margin more than there are columns. A sheet 900 wide with two columns gives
    // (900 - 48) / 2 = 426 each.
    const double width = (size.width - margin * (columns + 1)) / columns;
    // For each column, the height at which its next group begins. With one column only the first
    // entry moves.
    double ends[2] = {};
    for (std::size_t i = 0; i < groups().size(); ++i) {
        const auto& [title, keys] = groups()[i];
        // Indexes 1 and 2 are the page and the film. In a single column nothing is right, so the
        // groups follow one another in the order of the table.
        const bool isRight = columns == 2 && (i == 1 || i == 2);
        const double x = isRight ? width + 2 * margin : margin;
        // A reference, so that setting y at the end of the loop moves this column on and leaves
        // the other alone.
        double& y = ends[isRight ? 1 : 0];
        const auto name = label(title, 13, "secondaryLabel");
        name->setFrame({x + padding, y, width - 2 * padding, titleHeight});
        const auto rows = group(keys, width);
        rows->setFrame({x, y + titleHeight, width, rows->bounds().height()});
        list->addSubview(name);
        list->addSubview(rows);
        // The first group has its title at 0 and its rows from 30 to 426, so the next title in
        // that column starts at 450.
        y = rows->frame().maxY() + groupGap;
    }
    // The longer column decides how far one can scroll. With two columns the left one has 24 rows
    // in five groups: 24 * 44 + 5 * 54 = 1326, the last gap included.
    list->setContentSize({size.width, std::max(ends[0], ends[1])});
}

void presentKeys() {
    const auto top = topPresentedViewController();
    if (!top) return;
    // Asked for again while it is on top, the sheet closes instead of opening a second time.
    if (as<KeysViewController>(top)) return top->dismiss(true);
    const auto keys = make<KeysViewController>();
    keys->setPreferredContentSize({900, 920});
    keys->sheetPresentationController()->setPrefersGrabberVisible(true);
    top->present(keys, true);
}
