/*
 * Shows two pages, each a single list that fills the screen under buttons in the navigation bar.
 * Loading creates the list, hands it to fill, and then sets the buttons. Their handlers reach the
 * list through the page at the moment of the tap, and hold the page weakly because it owns the
 * buttons.
 */
#include "tests/kit/gallery/ListPages.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/UINavigationItem.h"
#include "tests/kit/CityTable.h"
#include "tests/kit/ColorShelf.h"

using namespace Qt::StringLiterals;

namespace {

void fill(UIViewController& screen, const Ref<UIView>& list) {
    screen.view()->setBackgroundColor(UIColor::named(u"editorVCBackgroundColor"_s));
    list->pinToEdges();
    screen.view()->addSubview(list);
}

} // namespace

TablePage::TablePage() {
    setTitle(u"Table"_s);
}

void TablePage::viewDidLoad() {
    table = make<CityTable>(view()->bounds());
    fill(*this, table);
    showButtons();
}

void TablePage::showButtons() {
    using Item = UIBarButtonItem;
    // Makes the handler for either button. Both switch the same editing state, so one button also
    // ends what the other began. The kind of selection is set first, so that it already holds when
    // editing starts.
    const auto edit = [this](bool choosesSeveral) {
        return weakly(this, [choosesSeveral](TablePage& self) {
            self.table->setAllowsMultipleSelectionDuringEditing(choosesSeveral);
            self.table->setEditing(!self.table->isEditing(), true);
        });
    };
    navigationItem().setRightBarButtonItems(
        {Item::system(Item::SystemItem::edit, edit(false)),
         make<Item>(UIImage::system(u"checkmark.circle"_s), Item::Style::plain, edit(true))});
}

CollectionPage::CollectionPage() {
    setTitle(u"Collection"_s);
}

void CollectionPage::viewDidLoad() {
    shelf = make<ColorShelf>(view()->bounds());
    fill(*this, shelf);
    const auto item = [this](const char* symbol, void (ColorShelf::*action)()) {
        return make<UIBarButtonItem>(UIImage::system(QLatin1String(symbol)), UIBarButtonItem::Style::plain,
                                     weakly(this, [action](CollectionPage& self) { (self.shelf.get()->*action)(); }));
    };
    navigationItem().setRightBarButtonItems(
        {item("rectangle.split.3x1", &ColorShelf::turn), item("arrow.triangle.2.circlepath", &ColorShelf::rotate)});
}
