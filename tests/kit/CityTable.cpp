/*
 * Shows cities in a table that reads everything from its own sections vector. The constructor
 * fills that vector, registers the row class and then adds closures in five groups to the same
 * delegate. Closures that edit change the vector first and tell the table afterwards, so that the
 * row counts agree when it asks again. What the user does is written to a log that said() hands
 * out and empties.
 */
#include "tests/kit/CityTable.h"

#include "OrvaneKit/StyleObject.h"
#include "OrvaneKit/TableViewDelegate.h"
#include "platform/ui/UIPasteboard.h"

using namespace Qt::StringLiterals;

namespace {

using EditingStyle = UITableViewCell::EditingStyle;
using AccessoryType = UITableViewCell::AccessoryType;

// Registering and dequeuing must use the same identifier.
const QString rowIdentifier = u"City"_s;

UIColor color(const char* name) {
    return UIColor::named(QLatin1String(name));
}

// A row with a name and an optional note under it. Both labels have initializers in the class, so
// they exist before the constructor's body styles them.
class CityRow final : public UITableViewCell {
public:
    CityRow() {
        style(name).systemFont(15, UIFont::Weight::regular).textColor(color("label"));
        style(note).systemFont(13, UIFont::Weight::regular).textColor(color("systemGray2")).numberOfLines(0);
        contentView()->addSubview(name);
        contentView()->addSubview(note);
    }
    // With a note the name takes 8 to 30 and the note the rest down to 8 above the bottom: a
    // content view 78 high leaves it 78 - 38 = 40. Without one the name fills the whole height and
    // is centred in it by the label.
    void layoutSubviews() override {
        const CGSize size = contentView()->bounds().size;
        const bool hasNote = !note->text().isEmpty();
        name->setFrame({16, hasNote ? 8.0 : 0, size.width - 16, hasNote ? 22 : size.height});
        note->setFrame({16, 30, size.width - 16, size.height - 38});
    }
    const Ref<UILabel> name = make<UILabel>(), note = make<UILabel>();
};

// Makes a view for the top or bottom of the table. Its width is left at 0 because a table
// stretches such views to its own width and takes just the height from them. The label is pinned
// 16 from the sides and follows.
Ref<UIView> heading(const QString& text, double size, UIFont::Weight weight, double height) {
    const auto label = make<UILabel>();
    style(label).plainText(text).systemFont(size, weight).textColor(color("label"));
    label->pinToEdges({0, 16, 0, 16});
    const auto view = make<UIView>(CGRect(0, 0, 0, height));
    view->addSubview(label);
    return view;
}

} // namespace

CityTable::CityTable(const CGRect& frame)
    : UITableView(frame) {
    // The lists come first and have no letter. Other closures rely on this section being number 0.
    sections.push_back({{}, {{"All cities"}, {"Europe"}, {"The north"}, {"New list"}}});
    const char* names[] = {"Aarhus", "Accra",   "Athens", "Belém", "Bergen",  "Cádiz",   "Cork",  "Dakar",
                           "Delft",  "Espoo",   "Évora",  "Faro",  "Ghent",   "Hanoi",   "Izmir", "Jaffa",
                           "Kyoto",  "Lisbon",  "Lucca",  "Malmö", "Nantes",  "Oaxaca",  "Porto", "Quito",
                           "Riga",   "Tallinn", "Tartu",  "Turku", "Utrecht", "Vilnius", "Zadar", "Żory"};
    for (const char* each : names) {
        // Form D splits an accented letter into its base and the accent, so Évora gives E and
        // stands with Espoo, and Żory stands with Zadar.
        const QString name = QString::fromUtf8(each), letter = name.normalized(QString::NormalizationForm_D).left(1);
        // A name is compared with the last section alone, so the names must be sorted by base
        // letter; otherwise a letter would get two sections. The empty letter of the lists differs
        // from A, which opens the first real one.
        if (sections.back().letter != letter) sections.push_back({letter, {}});
        sections.back().cities.push_back({name});
    }
    // These places are fixed by the order of the names: Athens is the third under A, Bergen the
    // second under B. A name added before them would shift the note or the mark.
    sections[1].cities[2].note = u"Climb the hill before the sun does, and have figs with thyme honey."_s;
    sections[2].cities[1].isSeen = true;

    // The row class has to be registered before a cell is dequeued. The letters at the side need
    // 20 rows to appear, and the table starts with 4 lists and 32 cities.
    style(Ref<CityTable>(this))
        .registerCell<CityRow>(rowIdentifier)
        .estimatedRowHeight(52)
        .separatorInset({0, 16, 0, 16})
        .separatorColor(UIColor::gray(1, 0.12))
        .allowsMultipleSelectionDuringEditing(false)
        .sectionIndexMinimumDisplayRowCount(20)
        .sectionIndexTrackingBackgroundColor(color("toolbarSelectionColor"))
        .tableHeaderView(heading(u"Where to next?"_s, 22, UIFont::Weight::bold, 60))
        .tableFooterView(heading(u"That was the last one."_s, 13, UIFont::Weight::regular, 80));
    setUpRows();
    setUpSections();
    setUpEditing();
    setUpSwipes();
    setUpHands();
}

// Cells are reused, so name, note and accessory are set every time, even when the note is empty.
// The new layout is asked for because the place of the name depends on whether there is a note,
// which can change while the size does not.
Ref<UITableViewCell> CityTable::cellFor(IndexPath row) {
    const auto cell = dequeueReusableCell<CityRow>(rowIdentifier);
    const City& city = at(row);
    cell->name->setText(city.name);
    cell->note->setText(city.note);
    cell->setNeedsLayout();
    cell->setAccessoryType(row.section == 0 ? AccessoryType::disclosure
                           : city.isSeen    ? AccessoryType::checkmark
                                            : AccessoryType::detailButton);
    return cell;
}

void CityTable::setUpRows() {
    updateWithHandler(*this, [this](TableViewDelegate& on) {
        on.numberOfSections = [this] { return int(sections.size()); };
        on.numberOfRows = [this](int section) { return int(sections[std::size_t(section)].cities.size()); };
        on.cellForRow = [this](IndexPath row) { return cellFor(row); };
        // 52 fits a name alone and 78 a name with its note, as CityRow lays them out. 52 is also
        // the estimate given to the table.
        on.heightForRowAt = [this](IndexPath row) { return at(row).note.isEmpty() ? 52 : 78; };
        // The first three lists step inwards by 0, 2 and 4 levels; other rows stay at the edge.
        on.indentationLevelForRowAt = [](IndexPath row) { return row.section == 0 && row.item < 3 ? row.item * 2 : 0; };
        on.accessoryButtonTappedForRowWith = [this](IndexPath row) { say("info", row); };
        on.didSelectRowAt = [this](IndexPath row) { say("select", row); };
        on.didDeselectRowAt = [this](IndexPath row) { say("deselect", row); };
    });
}

void CityTable::setUpSections() {
    updateWithHandler(*this, [this](TableViewDelegate& on) {
        on.titleForHeaderInSection = [this](int section) { return sections[std::size_t(section)].letter; };
        on.sectionIndexTitles = [this] {
            QStringList letters;
            for (const Section& each : sections) {
                if (!each.letter.isEmpty()) letters.append(each.letter);
            }
            return letters;
        };
        // The lists have no letter and so no title, which puts the titles one behind the sections:
        // title 0, A, leads to section 1. This holds because a section stays even when its last
        // city is deleted.
        on.sectionForSectionIndexTitle = [](const QString&, int index) { return index + 1; };
    });
}

void CityTable::setUpEditing() {
    updateWithHandler(*this, [this](TableViewDelegate& on) {
        on.canEditRowAt = [](IndexPath row) { return row.section > 0 || row.item == 3; };
        on.editingStyleForRowAt = [](IndexPath row) {
            return row.section == 0 ? EditingStyle::insert : EditingStyle::delete_;
        };
        on.commit = [this](EditingStyle style, IndexPath row) {
            auto& cities = sections[std::size_t(row.section)].cities;
            if (style == EditingStyle::delete_) {
                // The city leaves the vector before the table is told, since the table compares
                // its row counts with numberOfRows after the update.
                cities.erase(cities.begin() + row.item);
                return deleteItems({row});
            }
            // The number comes from the size before the insertion: four lists at first give 4 - 3
            // = 1, so the new one is called List 1, and the next List 2. It takes the place of the
            // tapped row and pushes that row down.
            cities.insert(cities.begin() + row.item, {u"List %1"_s.arg(cities.size() - 3)});
            insertItems({row});
        };
        on.canMoveRowAt = [](IndexPath row) { return row.section > 0; };
        // The lists stay among themselves.
        on.targetIndexPathForMoveFromRowAt = [](IndexPath, IndexPath proposed) {
            // IndexPath takes the item first and the section second, so a city dropped among the
            // lists goes to the top of A.
            return proposed.section == 0 ? IndexPath(0, 1) : proposed;
        };
        on.moveRowAt = [this](IndexPath from, IndexPath to) {
            // A copy, since erasing would leave a reference pointing at another city or at
            // nothing. The target is counted without the moved row: Aarhus going from 0 to 2 is
            // erased first and then inserted behind Accra and Athens. The table has already moved
            // the row itself and isn't told.
            const City moved = at(from);
            auto& old = sections[std::size_t(from.section)].cities;
            old.erase(old.begin() + from.item);
            auto& now = sections[std::size_t(to.section)].cities;
            now.insert(now.begin() + to.item, moved);
        };
    });
}

void CityTable::setUpSwipes() {
    updateWithHandler(*this, [this](TableViewDelegate& on) {
        on.titleForDeleteConfirmationButtonForRowAt = [](IndexPath) { return u"Remove"_s; };
        on.leadingSwipeActionsConfigurationForRowAt = [this](IndexPath row) -> std::vector<UISwipeAction> {
            if (row.section == 0) return {};
            // The state is read and flipped when the action runs, and the row is reloaded so that
            // cellFor picks the other accessory.
            const auto mark = [this, row] {
                at(row).isSeen = !at(row).isSeen;
                reloadItems({row});
            };
            // The title names what the swipe will do, so a city already seen offers Not yet.
            return {{.title = at(row).isSeen ? u"Not yet"_s : u"Seen"_s,
                     .handler = mark,
                     .backgroundColor = color("systemGreen")}};
        };
        on.willBeginEditingRowAt = [this](IndexPath row) { say("open", row); };
        // There is no path when the row itself has gone, so its name can't be looked up.
        on.didEndEditingRowAt = [this](std::optional<IndexPath> row) {
            log.append(row ? u"close:"_s + at(*row).name : u"gone"_s);
        };
    });
}

void CityTable::setUpHands() {
    updateWithHandler(*this, [this](TableViewDelegate& on) {
        on.shouldShowMenuForRowAt = [](IndexPath row) { return row.section > 0; };
        on.canPerformAction = [](UIEditAction action, IndexPath) { return action == UIEditAction::copy; };
        // The action needs no check here, as canPerformAction lets nothing but copy through.
        on.performAction = [this](UIEditAction, IndexPath row) { UIPasteboard::general().setString(at(row).name); };
        // Two fingers begin to choose rows, one goes on.
        on.shouldBeginMultipleSelectionInteractionAt = [](IndexPath row) { return row.section > 0; };
        on.didBeginMultipleSelectionInteractionAt = [this](IndexPath) {
            // Choosing several rows is off from the constructor on, so that ordinary editing shows
            // its insert and delete controls. It is turned on before editing starts, and the end
            // of the gesture turns neither off.
            setAllowsMultipleSelectionDuringEditing(true);
            setEditing(true, true);
        };
        on.didEndMultipleSelectionInteraction = [this] { log.append(u"end"_s); };
        on.canFocusRowAt = [](IndexPath row) { return row != IndexPath(1); };
    });
}
