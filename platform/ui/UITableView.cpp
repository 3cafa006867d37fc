#include "platform/ui/UITableView.h"

#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/CarriedItem.h"
#include "platform/ui/UILongPressGestureRecognizer.h"

#include <algorithm>

double UITableViewDelegate::heightForRow(UITableView& table, IndexPath) {
    return table.rowHeight();
}

// By this a row is taken, at once.
class ReorderHandle final : public UIView {
public:
    ReorderHandle(UITableView& table, UITableViewCell& cell)
        : table(&table)
        , cell(&cell) {
        const auto contact = make<UILongPressGestureRecognizer>(this, &ReorderHandle::dragged);
        contact->minimumPressDuration = 0;
        addGestureRecognizer(contact);
        setNeedsDisplay();
    }

    void draw(CGContext& context, const CGRect& rect) override {
        constexpr double height = 15;
        const auto dots =
            UIImage::system(QStringLiteral("grip"))
                ->withTintColor(UIColor::named(QStringLiteral("systemGray2")), UIImageRenderingMode::alwaysOriginal);
        const double width = height * dots->size().width / dots->size().height;
        dots->draw(context, {rect.midX() - width / 2, rect.midY() - height / 2, width, height});
    }
    bool yieldsToScrolling() const override { return false; }

private:
    void dragged(UILongPressGestureRecognizer& recognizer) {
        const auto in = table.lock();
        const auto row = cell.lock();
        if (in && row) in->dragged(*row, recognizer);
    }

    const Weak<UITableView> table;
    const Weak<UITableViewCell> cell;
};

UITableView::UITableView(const CGRect& frame)
    : ListView(frame) {}

Ref<UITableViewDelegate> UITableView::tableDelegate() const {
    return as<UITableViewDelegate>(delegate.lock());
}

void UITableView::setRowHeight(double next) {
    if (height == next) return;
    height = next;
    setNeedsArrangement();
}

// Rows

int UITableView::askNumberOfSections() {
    const auto asked = dataSource.lock();
    return asked ? asked->numberOfSections(*this) : 0;
}

int UITableView::askNumberOfItems(int section) {
    const auto asked = dataSource.lock();
    return asked ? asked->numberOfRows(*this, section) : 0;
}

Ref<ListCell> UITableView::askForCell(IndexPath row) {
    const auto asked = dataSource.lock();
    const auto cell = asked ? asked->cellForRow(*this, row) : nullptr;
    if (cell) showHandle(*cell, row);
    return cell;
}

Ref<UIView> UITableView::askForSectionView(const ListElement& element) {
    const auto asked = tableDelegate();
    if (!asked) return nullptr;
    const int section = element.indexPath.section;
    return element.kind == ListElement::Kind::header ? asked->viewForHeader(*this, section)
                                                     : asked->viewForFooter(*this, section);
}

CGSize UITableView::arrange() {
    elements.clear();
    const auto asked = tableDelegate();
    const UIEdgeInsets room = adjustedContentInset();
    const double width = std::max(bounds().width() - room.left - room.right, 0.0);
    double end = 0;
    const auto add = [&](ListElement::Kind kind, IndexPath place, double height) {
        elements.push_back({place, {0, end, width, std::max(height, 0.0)}, kind});
        end = elements.back().frame.maxY();
    };
    for (int section = 0; section < numberOfSections(); ++section) {
        const double header = asked ? asked->heightForHeader(*this, section) : 0,
                     footer = asked ? asked->heightForFooter(*this, section) : 0;
        if (header > 0) add(ListElement::Kind::header, IndexPath(0, section), header);
        for (int row = 0; row < numberOfItems(section); ++row) {
            const IndexPath place(row, section);
            add(ListElement::Kind::cell, place, asked ? asked->heightForRow(*this, itemAtPlace(place)) : height);
        }
        if (footer > 0) add(ListElement::Kind::footer, IndexPath(0, section), footer);
    }
    return {width, end};
}

std::vector<ListElement> UITableView::elementsIn(const CGRect& rect) {
    const auto first = std::partition_point(elements.begin(), elements.end(),
                                            [&](const ListElement& each) { return each.frame.maxY() <= rect.minY(); });
    const auto last = std::partition_point(first, elements.end(),
                                           [&](const ListElement& each) { return each.frame.minY() < rect.maxY(); });
    return {first, last};
}

CGRect UITableView::frameOfPlace(IndexPath place) {
    const auto order = [](const ListElement& each) {
        return std::tuple(each.indexPath.section, each.kind, each.indexPath.item);
    };
    const ListElement wanted{place, {}};
    const auto found = std::partition_point(elements.begin(), elements.end(),
                                            [&](const ListElement& each) { return order(each) < order(wanted); });
    return found == elements.end() ? CGRect() : found->frame;
}

void UITableView::willDisplay(ListCell& cell, IndexPath row) {
    if (const auto told = tableDelegate()) told->willDisplayCell(*this, static_cast<UITableViewCell&>(cell), row);
}

// Selection

bool UITableView::maySelect() const {
    return allowsSelection && (!editing || allowsSelectionDuringEditing);
}

bool UITableView::mayHighlight(IndexPath row) {
    const auto asked = tableDelegate();
    return !asked || asked->shouldHighlightRow(*this, row);
}

void UITableView::didHighlight(IndexPath row, bool isHighlighted) {
    const auto told = tableDelegate();
    if (!told) return;
    if (isHighlighted) {
        told->didHighlightRow(*this, row);
    } else {
        told->didUnhighlightRow(*this, row);
    }
}

std::optional<IndexPath> UITableView::willSelect(IndexPath row) {
    const auto asked = tableDelegate();
    return asked ? asked->willSelectRow(*this, row) : row;
}

std::optional<IndexPath> UITableView::willDeselect(IndexPath row) {
    const auto asked = tableDelegate();
    return asked ? asked->willDeselectRow(*this, row) : row;
}

void UITableView::didSelect(IndexPath row) {
    if (const auto told = tableDelegate()) told->didSelectRow(*this, row);
}

void UITableView::didDeselect(IndexPath row) {
    if (const auto told = tableDelegate()) told->didDeselectRow(*this, row);
}

Ref<UIContextMenuConfiguration> UITableView::menuFor(IndexPath row, CGPoint place) {
    const auto asked = tableDelegate();
    return asked ? asked->contextMenuForRow(*this, row, place) : nullptr;
}

std::vector<UISwipeAction> UITableView::swipeActionsFor(IndexPath row) {
    const auto asked = tableDelegate();
    return asked ? asked->swipeActionsForRow(*this, row) : std::vector<UISwipeAction>();
}

// Editing

void UITableView::setEditing(bool isEditing) {
    if (editing == isEditing) return;
    editing = isEditing;
    for (const IndexPath row : indexPathsForVisibleItems())
        showHandle(static_cast<UITableViewCell&>(*cellForItem(row)), row);
}

void UITableView::setShowsHandlesOnLeft(bool areLeft) {
    if (handlesOnLeft == areLeft) return;
    handlesOnLeft = areLeft;
    for (const IndexPath row : indexPathsForVisibleItems())
        showHandle(static_cast<UITableViewCell&>(*cellForItem(row)), row);
}

void UITableView::showHandle(UITableViewCell& cell, IndexPath row) {
    const auto asked = dataSource.lock();
    const bool isMovable = editing && asked && asked->canMoveRow(*this, row);
    const Ref<UIView> handle = !isMovable    ? nullptr
                               : cell.handle ? cell.handle
                                             : Ref<UIView>(make<ReorderHandle>(*this, cell));
    cell.setReorderHandle(handle, handlesOnLeft);
}

void UITableView::dragged(const UITableViewCell& cell, UILongPressGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    const Ref<UITableView> alive(this);
    const CGPoint finger = recognizer.locationIn(nullptr);
    if (recognizer.state() == State::began) {
        proposed = std::nullopt;
        const auto row = indexPathForCell(cell);
        if (!row) return;
        answer = *row;
        handle = recognizer.view();
        return lift(*row, finger, UIColor::named(QStringLiteral("toolbarSelectionColor")), true);
    }
    if (recognizer.state() == State::changed) {
        if (carriedItem()) carriedPicture()->follow(finger);
        return;
    }
    handle = nullptr;
    if (!carriedItem()) return;
    // Taken away, the row goes back as if the hand had brought it.
    if (recognizer.state() == State::cancelled && proposed) propose(*carriedItem());
    const IndexPath from = *carriedItem(), to = answer;
    putDown([&]() -> std::optional<IndexPath> {
        const auto told = dataSource.lock();
        if (!proposed || !told) return std::nullopt;
        told->moveRow(*this, from, to);
        if (carriedItem() && from != to) moveItem(from, to);
        return to;
    });
}

// The place at which the top of the row would come nearest to where it is now.
void UITableView::carriedItemMoved() {
    const IndexPath from = *carriedItem();
    const double own = frameOfItem(from).height(), top = carriedPicture()->frame().midY() - own / 2;
    int place = 0;
    double above = 0;
    for (const ListElement& each : elements) {
        if (each.indexPath.section != from.section || each.kind != ListElement::Kind::cell) continue;
        if (itemAtPlace(each.indexPath) == from) {
            above = own;
            continue;
        }
        if (each.frame.midY() - above >= top) break;
        ++place;
    }
    propose(IndexPath(place, from.section));
}

void UITableView::propose(IndexPath place) {
    if (place == proposed.value_or(*carriedItem())) return;
    proposed = place;
    const auto asked = tableDelegate();
    answer = asked ? asked->targetForMove(*this, *carriedItem(), place) : place;
    answer.section = place.section;
    makeRoomAt(answer);
}
