#include "platform/ui/UITableView.h"

#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/CarriedItem.h"
#include "platform/ui/SectionIndexView.h"
#include "platform/ui/UILongPressGestureRecognizer.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double editingDuration = 0.25;

std::optional<double> ifAny(double height) {
    return height > 0 ? std::optional(height) : std::nullopt;
}

} // namespace

double UITableViewDelegate::heightForRow(UITableView& table, IndexPath) {
    return table.rowHeight();
}

double UITableViewDelegate::heightForHeader(UITableView& table, int) {
    return table.sectionHeaderHeight();
}

double UITableViewDelegate::heightForFooter(UITableView& table, int) {
    return table.sectionFooterHeight();
}

std::optional<double> UITableViewDelegate::estimatedHeightForRow(UITableView& table, IndexPath) {
    return ifAny(table.estimatedRowHeight());
}

std::optional<double> UITableViewDelegate::estimatedHeightForHeader(UITableView& table, int) {
    return ifAny(table.estimatedSectionHeaderHeight());
}

std::optional<double> UITableViewDelegate::estimatedHeightForFooter(UITableView& table, int) {
    return ifAny(table.estimatedSectionFooterHeight());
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
        const auto dots = UIImage::system(u"grip"_s)->withTintColor(UIColor::named(u"systemGray2"_s),
                                                                    UIImageRenderingMode::alwaysOriginal);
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

void UITableView::set(double& measure, double next) {
    if (measure == next) return;
    measure = next;
    setNeedsArrangement();
}

void UITableView::set(End& end, const Ref<UIView>& view) {
    if (end.view) end.view->removeFromSuperview();
    end = {view, view ? view->bounds().height() : 0};
    if (view) addSubview(view);
    setNeedsArrangement();
}

void UITableView::setSeparator(const UITableViewSeparator& next) {
    line = next;
    surroundRows();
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
    if (cell) surround(*cell, row);
    return cell;
}

Ref<UIView> UITableView::askForSectionView(const ListElement& element) {
    const auto asked = tableDelegate();
    if (!asked) return nullptr;
    const int section = element.indexPath.section;
    return element.kind == ListElement::Kind::header ? asked->viewForHeader(*this, section)
                                                     : asked->viewForFooter(*this, section);
}

// Answers where it ends.
double UITableView::place(const End& end, double top, double width) const {
    if (!end.view) return top;
    const double height = end.height > 0 ? end.height : std::max(end.view->intrinsicHeight(width), 0.0);
    end.view->setFrame({0, top, width, height});
    return top + height;
}

CGSize UITableView::arrange() {
    elements.clear();
    estimated.clear();
    const auto asked = tableDelegate();
    const UIEdgeInsets room = adjustedContentInset();
    const double width =
        std::max(bounds().width() - room.left - room.right - (sectionIndex() ? SectionIndexView::width : 0), 0.0);
    double end = place(head, 0, width);
    const auto add = [&](ListElement::Kind kind, IndexPath place, double height) {
        elements.push_back({place, {0, end, width, std::max(height, 0.0)}, kind});
        end = elements.back().frame.maxY();
    };
    // Answers whether it was enough.
    const auto estimate = [&](ListElement::Kind kind, IndexPath place, std::optional<double> height) {
        if (!height || measured.contains({kind, kind == ListElement::Kind::cell ? itemAtPlace(place) : place}))
            return false;
        add(kind, place, *height);
        estimated.resize(elements.size());
        estimated.back() = true;
        return true;
    };
    for (int section = 0; section < numberOfSections(); ++section) {
        const IndexPath first(0, section);
        if (!asked || !estimate(ListElement::Kind::header, first, asked->estimatedHeightForHeader(*this, section))) {
            const double header = asked ? asked->heightForHeader(*this, section) : headerHeight;
            if (header > 0) add(ListElement::Kind::header, first, header);
        }
        for (int row = 0, count = numberOfPlaces(section); row < count; ++row) {
            const IndexPath place(row, section);
            if (!asked) {
                add(ListElement::Kind::cell, place, height);
            } else if (const IndexPath item = itemAtPlace(place);
                       !estimate(ListElement::Kind::cell, place, asked->estimatedHeightForRow(*this, item))) {
                add(ListElement::Kind::cell, place, asked->heightForRow(*this, item));
            }
        }
        if (!asked || !estimate(ListElement::Kind::footer, first, asked->estimatedHeightForFooter(*this, section))) {
            const double footer = asked ? asked->heightForFooter(*this, section) : footerHeight;
            if (footer > 0) add(ListElement::Kind::footer, first, footer);
        }
    }
    return {width, place(foot, end, width)};
}

void UITableView::settle(const CGRect& rect) {
    CGRect wanted = rect;
    // A height that turns out smaller lets more rows in.
    while (!estimated.empty()) {
        const CGPoint before = contentOffset();
        if (!measure(wanted)) return;
        const CGPoint way = contentOffset() - before;
        wanted = wanted.offsetBy(way.x, way.y);
    }
}

// Gives what lies there its real height. The first row in sight whose height was known stays where it is.
bool UITableView::measure(const CGRect& rect) {
    const auto isEstimated = [&](std::size_t i) { return i < estimated.size() && estimated[i]; };
    const auto firstBelow = [&](double y) {
        return std::size_t(std::partition_point(elements.begin(), elements.end(),
                                                [&](const ListElement& each) { return each.frame.maxY() <= y; }) -
                           elements.begin());
    };
    const std::size_t top = firstBelow(bounds().minY());
    std::size_t anchor = top;
    while (anchor < elements.size() && isEstimated(anchor) && elements[anchor].frame.minY() < bounds().maxY())
        ++anchor;
    if (anchor == elements.size() || elements[anchor].frame.minY() >= bounds().maxY()) anchor = top;
    const double before = anchor < elements.size() ? elements[anchor].frame.minY() : 0;

    const auto asked = tableDelegate();
    double growth = 0;
    bool isChanged = false;
    for (std::size_t i = firstBelow(rect.minY()); i < elements.size(); ++i) {
        auto& [place, frame, kind, alpha] = elements[i];
        frame.origin.y += growth;
        const bool isWithin = frame.minY() < rect.maxY();
        if (!isWithin && growth == 0) break;
        if (!isWithin || !isEstimated(i)) continue;
        const IndexPath item = kind == ListElement::Kind::cell ? itemAtPlace(place) : place;
        const double real = !asked                              ? frame.height()
                            : kind == ListElement::Kind::header ? asked->heightForHeader(*this, item.section)
                            : kind == ListElement::Kind::footer ? asked->heightForFooter(*this, item.section)
                                                                : asked->heightForRow(*this, item);
        growth += std::max(real, 0.0) - frame.height();
        frame.size.height = std::max(real, 0.0);
        estimated[i] = false;
        measured.emplace(kind, item);
        isChanged = true;
    }
    if (!isChanged) return false;
    const double end = elements.empty() ? 0 : elements.back().frame.maxY(), width = contentSize().width;
    const CGSize size{width, place(foot, end, width)};
    const double way = anchor < elements.size() ? elements[anchor].frame.minY() - before : 0;
    // Never beyond the end of the contents, which would hold it back.
    if (way > 0) setContentSize(size);
    if (way != 0) followContents({0, way});
    setContentSize(size);
    return true;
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

void UITableView::didEndDisplaying(ListCell& cell, IndexPath row) {
    if (const auto told = tableDelegate()) told->didEndDisplayingCell(*this, static_cast<UITableViewCell&>(cell), row);
}

void UITableView::willDisplaySectionView(UIView& view, ListElement::Kind kind, int section) {
    const auto told = tableDelegate();
    if (!told) return;
    if (kind == ListElement::Kind::header) {
        told->willDisplayHeaderView(*this, view, section);
    } else {
        told->willDisplayFooterView(*this, view, section);
    }
}

void UITableView::didEndDisplayingSectionView(UIView& view, ListElement::Kind kind, int section) {
    const auto told = tableDelegate();
    if (!told) return;
    if (kind == ListElement::Kind::header) {
        told->didEndDisplayingHeaderView(*this, view, section);
    } else {
        told->didEndDisplayingFooterView(*this, view, section);
    }
}

void UITableView::accessoryTapped(const UITableViewCell& cell) {
    const auto row = indexPathForCell(cell);
    const auto told = tableDelegate();
    if (row && told) told->accessoryButtonTapped(*this, *row);
}

// Titles at the edge

QStringList UITableView::askForIndexTitles() {
    const auto asked = dataSource.lock();
    const QStringList titles = asked ? asked->sectionIndexTitles(*this) : QStringList();
    if (titles.isEmpty() || leastRowsForIndex <= 0) return titles;
    int rows = 0;
    for (int section = 0; section < numberOfSections(); ++section)
        rows += numberOfItems(section);
    return rows < leastRowsForIndex ? QStringList() : titles;
}

void UITableView::goToIndexTitle(int number) {
    const auto asked = dataSource.lock();
    if (!asked) return;
    const int section = asked->sectionForSectionIndexTitle(*this, sectionIndex()->titles()[number], number);
    const auto first = std::partition_point(elements.begin(), elements.end(),
                                            [&](const ListElement& each) { return each.indexPath.section < section; });
    const double top = first == elements.end() ? contentSize().height : first->frame.minY();
    setContentOffset(withinContents({contentOffset().x, top - adjustedContentInset().top}));
}

void UITableView::didMakeSectionIndex(SectionIndexView& index) {
    index.setColor(indexColor);
    index.setBackgrounds(indexBackground, indexTrackingBackground);
}

void UITableView::setSectionIndexColor(const std::optional<UIColor>& color) {
    indexColor = color;
    if (sectionIndex()) didMakeSectionIndex(*sectionIndex());
}

void UITableView::setSectionIndexBackgroundColor(const UIColor& color) {
    indexBackground = color;
    if (sectionIndex()) didMakeSectionIndex(*sectionIndex());
}

void UITableView::setSectionIndexTrackingBackgroundColor(const std::optional<UIColor>& color) {
    indexTrackingBackground = color;
    if (sectionIndex()) didMakeSectionIndex(*sectionIndex());
}

void UITableView::setSectionIndexMinimumDisplayRowCount(int count) {
    leastRowsForIndex = count;
    reloadSectionIndexTitles();
}

// Selection

bool UITableView::maySelect() const {
    return allowsSelection && (!editing || allowsSelectionDuringEditing || selectsInEditing);
}

void UITableView::scrollToNearestSelectedRow(ScrollPosition position, bool animated) {
    const double middle = bounds().inset(adjustedContentInset()).midY();
    const auto distance = [&](IndexPath row) { return std::abs(frameOfItem(row).midY() - middle); };
    const auto& rows = indexPathsForSelectedItems();
    const auto nearest =
        std::min_element(rows.begin(), rows.end(), [&](IndexPath a, IndexPath b) { return distance(a) < distance(b); });
    if (nearest != rows.end()) scrollToItem(*nearest, position, animated);
}

bool UITableView::mayGather(IndexPath row) {
    const auto asked = tableDelegate();
    return asked && asked->shouldBeginMultipleSelectionInteraction(*this, row);
}

void UITableView::didBeginGathering(IndexPath row) {
    if (const auto told = tableDelegate()) told->didBeginMultipleSelectionInteraction(*this, row);
}

void UITableView::didEndGathering() {
    if (const auto told = tableDelegate()) told->didEndMultipleSelectionInteraction(*this);
}

bool UITableView::mayFocus(IndexPath row) {
    const auto asked = tableDelegate();
    return !asked || asked->canFocusRow(*this, row);
}

bool UITableView::mayMoveFocus(std::optional<IndexPath> from, std::optional<IndexPath> to) {
    const auto asked = tableDelegate();
    return !asked || asked->shouldUpdateFocus(*this, from, to);
}

void UITableView::didMoveFocus(std::optional<IndexPath> from, std::optional<IndexPath> to) {
    if (const auto told = tableDelegate()) told->didUpdateFocus(*this, from, to);
}

std::optional<IndexPath> UITableView::preferredFocus() {
    const auto asked = tableDelegate();
    return asked ? asked->indexPathForPreferredFocusedView(*this) : std::nullopt;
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

std::vector<UISwipeAction> UITableView::leadingSwipeActionsFor(IndexPath row) {
    const auto asked = tableDelegate();
    return asked ? asked->leadingSwipeActionsForRow(*this, row) : std::vector<UISwipeAction>();
}

void UITableView::willUncover(IndexPath row) {
    if (const auto told = tableDelegate()) told->willBeginEditingRow(*this, row);
}

void UITableView::didCover(std::optional<IndexPath> row) {
    if (const auto told = tableDelegate()) told->didEndEditingRow(*this, row);
}

// Editing

void UITableView::setEditing(bool isEditing, bool animated) {
    if (editing == isEditing) return;
    editing = isEditing;
    coverActions();
    if (!animated) return surroundRows();
    animate(editingDuration, [&] { surroundRows(true); });
}

void UITableView::setAllowsMultipleSelectionDuringEditing(bool allows) {
    if (selectsInEditing == allows) return;
    selectsInEditing = allows;
    surroundRows();
}

void UITableView::setShowsHandlesOnLeft(bool areLeft) {
    if (handlesOnLeft == areLeft) return;
    handlesOnLeft = areLeft;
    surroundRows();
}

void UITableView::surroundRows(bool animated) {
    for (const auto& cell : visibleCells()) {
        if (const auto row = indexPathForCell(*cell)) surround(static_cast<UITableViewCell&>(*cell), *row, animated);
    }
}

void UITableView::surround(UITableViewCell& cell, IndexPath row, bool animated) {
    const auto told = tableDelegate();
    UITableViewCell::Surroundings next{.isHandleLeft = handlesOnLeft, .separator = line};
    if (told) next.indentation = told->indentationLevelForRow(*this, row);
    if (editing) {
        const auto asked = dataSource.lock();
        next.isEditing = true;
        next.hasChoice = selectsInEditing;
        if (told) next.style = told->editingStyleForRow(*this, row);
        if (told) next.isIndented = told->shouldIndentWhileEditingRow(*this, row);
        if (asked && asked->canMoveRow(*this, row))
            next.handle = cell.handle ? cell.handle : Ref<UIView>(make<ReorderHandle>(*this, cell));
    }
    cell.surround(next, animated);
}

void UITableView::markTapped(const UITableViewCell& cell) {
    const auto row = indexPathForCell(cell);
    if (!row) return;
    const auto asked = tableDelegate();
    if (!asked || asked->editingStyleForRow(*this, *row) != UITableViewCell::EditingStyle::insert)
        return uncoverActions(*row);
    if (const auto told = dataSource.lock()) told->insertRow(*this, *row);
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
        return lift(*row, finger, UIColor::named(u"toolbarSelectionColor"_s), true);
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

// The place at which the top of the row would come nearest to where it is now, in the section below its middle.
void UITableView::carriedItemMoved() {
    const IndexPath from = *carriedItem();
    const CGRect row = frameOfItem(from);
    const double own = row.height(), middle = carriedPicture()->frame().midY(), top = middle - own / 2;
    const auto below = std::partition_point(elements.begin(), elements.end(),
                                            [&](const ListElement& each) { return each.frame.maxY() <= middle; });
    const int section = (below == elements.end() ? elements.back() : *below).indexPath.section;
    int place = 0;
    // What lies below its gap is going to move up.
    double above = 0;
    for (const ListElement& each : elements) {
        if (each.kind == ListElement::Kind::cell && itemAtPlace(each.indexPath) == from) {
            above = own;
        } else if (each.indexPath.section == section && each.kind == ListElement::Kind::cell) {
            if (each.frame.midY() - above >= top) break;
            ++place;
        }
    }
    propose(IndexPath(place, section));
}

void UITableView::propose(IndexPath place) {
    if (place == proposed.value_or(*carriedItem())) return;
    proposed = place;
    const auto asked = tableDelegate();
    const IndexPath wanted = asked ? asked->targetForMove(*this, *carriedItem(), place) : place;
    const bool isThere = wanted.section >= 0 && wanted.section < numberOfSections() && wanted.item >= 0 &&
                         wanted.item <= numberOfItems(wanted.section) - (wanted.section == carriedItem()->section);
    answer = isThere ? wanted : place;
    makeRoomAt(answer);
}
