/*
 * Answers what a table asks its delegate and data source with the closures of a TableViewDelegate.
 * updateWithHandler obtains the wrapper of the table, puts its TableViewAnswers into both roles,
 * lets the handler set closures in `on` and reloads. Events go out through tell and questions
 * through ask, with an answer to fall back on; scrolling is left to ScrollViewAnswers. Headers,
 * heights, editing and swipe actions are worked out from several closures, so setting one can
 * change more than the answer that bears its name.
 */
#include "OrvaneKit/TableViewDelegate.h"

#include "OrvaneKit/DelegateWrapper.h"
#include "OrvaneKit/EditMenu.h"
#include "OrvaneKit/ScrollViewAnswers.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UITableView.h"

namespace {

constexpr double titleHeight = 28, titleMargin = 16;

Ref<UIView> titleView(const QString& title) {
    // No title means no view, and heightOf then makes the section's header or footer 0 high.
    if (title.isEmpty()) return nullptr;
    const auto label = make<UILabel>();
    label->setText(title);
    label->setFont(UIFont::system(13, UIFont::Weight::semibold));
    label->setTextColor(UIColor::gray(1, 0.6));
    label->pinToEdges({0, titleMargin, 0, titleMargin});
    // The height counts, since heightOf reads it from the bounds. The width may be 0, because the
    // pinned label follows whatever width the view is given.
    const auto view = make<UIView>(CGRect(0, 0, 0, titleHeight));
    view->addSubview(label);
    return view;
}

class TableViewAnswers : public ScrollViewAnswers<TableViewDelegate>,
                         public UITableViewDelegate,
                         public UITableViewDataSource {
    using Style = UITableViewCell::EditingStyle;

public:
    // Without closures the table has one section with no rows, so a plain list needs just
    // numberOfRows and cellForRow.
    int numberOfSections(UITableView&) override { return ask(on.numberOfSections, 1); }
    int numberOfRows(UITableView&, int section) override { return ask(on.numberOfRows, 0, section); }
    Ref<UITableViewCell> cellForRow(UITableView&, IndexPath row) override {
        const auto cell = ask(on.cellForRow, nullptr, row);
        // The table needs a cell for each row it counts, so an empty one stands in when the
        // closure is not set or gives null.
        return cell ? cell : make<UITableViewCell>();
    }
    void willDisplayCell(UITableView&, UITableViewCell& cell, IndexPath row) override {
        tell(on.willDisplay, cell, row);
    }
    void didEndDisplayingCell(UITableView&, UITableViewCell& cell, IndexPath row) override {
        tell(on.didEndDisplaying, cell, row);
    }
    void willDisplayHeaderView(UITableView&, UIView& view, int section) override {
        tell(on.willDisplayHeaderView, view, section);
    }
    void willDisplayFooterView(UITableView&, UIView& view, int section) override {
        tell(on.willDisplayFooterView, view, section);
    }
    void didEndDisplayingHeaderView(UITableView&, UIView& view, int section) override {
        tell(on.didEndDisplayingHeaderView, view, section);
    }
    void didEndDisplayingFooterView(UITableView&, UIView& view, int section) override {
        tell(on.didEndDisplayingFooterView, view, section);
    }

    Ref<UIView> viewForHeader(UITableView&, int section) override {
        // A closure for the view wins over one for the title, even when it gives null: the title
        // is not asked for then.
        return on.viewForHeaderInSection ? ask(on.viewForHeaderInSection, nullptr, section)
                                         : titleView(ask(on.titleForHeaderInSection, {}, section));
    }
    Ref<UIView> viewForFooter(UITableView&, int section) override {
        return on.viewForFooterInSection ? ask(on.viewForFooterInSection, nullptr, section)
                                         : titleView(ask(on.titleForFooterInSection, {}, section));
    }

    double heightForRow(UITableView& table, IndexPath row) override {
        // Without a closure the table's own row height holds for the row.
        return ask(on.heightForRowAt, table.rowHeight(), row);
    }
    double heightForHeader(UITableView& table, int section) override {
        // The closure comes first, then the height set on the table if it is above 0, and last the
        // height of the view itself. That last way makes a header just to measure it, so the
        // closures for header views and titles can run more often than headers appear.
        if (on.heightForHeaderInSection) return ask(on.heightForHeaderInSection, 0, section);
        const double usual = table.sectionHeaderHeight();
        return usual > 0 ? usual : heightOf(viewForHeader(table, section), table);
    }
    // Goes the same three steps as the header. A footer with neither closures nor a height set on
    // the table ends at 0, as there is no view to measure.
    double heightForFooter(UITableView& table, int section) override {
        if (on.heightForFooterInSection) return ask(on.heightForFooterInSection, 0, section);
        const double usual = table.sectionFooterHeight();
        return usual > 0 ? usual : heightOf(viewForFooter(table, section), table);
    }
    std::optional<double> estimatedHeightForRow(UITableView& table, IndexPath row) override {
        // The base class answers when there is no closure, since it can also give no estimate at
        // all. A 0 to fall back on would be an estimate like any other.
        return on.estimatedHeightForRowAt ? ask(on.estimatedHeightForRowAt, 0, row)
                                          : UITableViewDelegate::estimatedHeightForRow(table, row);
    }
    std::optional<double> estimatedHeightForHeader(UITableView& table, int section) override {
        return on.estimatedHeightForHeaderInSection ? ask(on.estimatedHeightForHeaderInSection, 0, section)
                                                    : UITableViewDelegate::estimatedHeightForHeader(table, section);
    }
    std::optional<double> estimatedHeightForFooter(UITableView& table, int section) override {
        return on.estimatedHeightForFooterInSection ? ask(on.estimatedHeightForFooterInSection, 0, section)
                                                    : UITableViewDelegate::estimatedHeightForFooter(table, section);
    }
    int indentationLevelForRow(UITableView&, IndexPath row) override {
        return ask(on.indentationLevelForRowAt, 0, row);
    }
    void accessoryButtonTapped(UITableView&, IndexPath row) override { tell(on.accessoryButtonTappedForRowWith, row); }

    bool shouldHighlightRow(UITableView&, IndexPath row) override { return ask(on.shouldHighlightRowAt, true, row); }
    void didHighlightRow(UITableView&, IndexPath row) override { tell(on.didHighlightRowAt, row); }
    void didUnhighlightRow(UITableView&, IndexPath row) override { tell(on.didUnhighlightRowAt, row); }
    std::optional<IndexPath> willSelectRow(UITableView&, IndexPath row) override {
        return ask(on.willSelectRowAt, row, row).value_or(row);
    }
    std::optional<IndexPath> willDeselectRow(UITableView&, IndexPath row) override {
        return ask(on.willDeselectRowAt, row, row).value_or(row);
    }
    void didSelectRow(UITableView&, IndexPath row) override { tell(on.didSelectRowAt, row); }
    void didDeselectRow(UITableView&, IndexPath row) override { tell(on.didDeselectRowAt, row); }

    std::vector<UISwipeAction> leadingSwipeActionsForRow(UITableView&, IndexPath row) override {
        return ask(on.leadingSwipeActionsConfigurationForRowAt, {}, row);
    }
    std::vector<UISwipeAction> swipeActionsForRow(UITableView&, IndexPath row) override {
        // This closure settles the matter alone: neither canEditRowAt nor commit is looked at once
        // it is set.
        if (on.trailingSwipeActionsConfigurationForRowAt)
            return ask(on.trailingSwipeActionsConfigurationForRowAt, {}, row);
        if (!ask(on.canEditRowAt, true, row)) return {};
        // Actions of the caller's own replace the usual delete button. Without them and without
        // commit nothing could carry out a deletion, so the row gets no actions.
        if (on.editActionsForRowAt || !on.commit) return ask(on.editActionsForRowAt, {}, row);
        // The button below only deletes, so rows with another editing style, such as insert, go
        // without it.
        if (ask(on.editingStyleForRowAt, Style::delete_, row) != Style::delete_) return {};
        const auto title = ask(on.titleForDeleteConfirmationButtonForRowAt, {}, row);
        // The handler keeps copies of commit and row, so it still works if the closures are
        // changed while the button is showing. The row is the one the actions were asked for, not
        // where it may have moved since.
        return {{.title = title ? *title : localized("Delete"),
                 .handler = [commit = on.commit, row] { commit(Style::delete_, row); }}};
    }
    void willBeginEditingRow(UITableView&, IndexPath row) override { tell(on.willBeginEditingRowAt, row); }
    void didEndEditingRow(UITableView&, std::optional<IndexPath> row) override { tell(on.didEndEditingRowAt, row); }

    Style editingStyleForRow(UITableView&, IndexPath row) override {
        // The whole `&&` is the condition: without commit, or where canEditRowAt says no, the
        // style is none and editingStyleForRowAt is not asked. An editable row is otherwise one to
        // delete.
        return on.commit && ask(on.canEditRowAt, true, row) ? ask(on.editingStyleForRowAt, Style::delete_, row)
                                                            : Style::none;
    }
    bool shouldIndentWhileEditingRow(UITableView&, IndexPath row) override {
        return ask(on.shouldIndentWhileEditingRowAt, true, row);
    }
    // Insertion and deletion share the commit closure, which tells them apart by the style it
    // gets.
    void insertRow(UITableView&, IndexPath row) override { tell(on.commit, Style::insert, row); }
    // Without moveRowAt nobody would take over the new order, so no row can be moved, whatever
    // canMoveRowAt would say.
    bool canMoveRow(UITableView&, IndexPath row) override { return on.moveRowAt && ask(on.canMoveRowAt, true, row); }
    IndexPath targetForMove(UITableView&, IndexPath from, IndexPath proposed) override {
        // The proposed row is handed in twice: as the answer without a closure, and as what the
        // closure gets to judge.
        return ask(on.targetIndexPathForMoveFromRowAt, proposed, from, proposed);
    }
    void moveRow(UITableView&, IndexPath from, IndexPath to) override { tell(on.moveRowAt, from, to); }

    Ref<UIContextMenuConfiguration> contextMenuForRow(UITableView&, IndexPath row, CGPoint) override {
        // The menu has to be asked for: canPerformAction and performAction alone bring up none, as
        // the answer without shouldShowMenuForRowAt is no.
        return ask(on.shouldShowMenuForRowAt, false, row) ? editMenu(row, on.canPerformAction, on.performAction)
                                                          : nullptr;
    }

    bool canFocusRow(UITableView&, IndexPath row) override { return ask(on.canFocusRowAt, true, row); }
    bool shouldUpdateFocus(UITableView&, std::optional<IndexPath> from, std::optional<IndexPath> to) override {
        return ask(on.shouldUpdateFocus, true, from, to);
    }
    void didUpdateFocus(UITableView&, std::optional<IndexPath> from, std::optional<IndexPath> to) override {
        tell(on.didUpdateFocus, from, to);
    }
    std::optional<IndexPath> indexPathForPreferredFocusedView(UITableView&) override {
        return ask(on.indexPathForPreferredFocusedView, std::nullopt);
    }

    QStringList sectionIndexTitles(UITableView&) override { return ask(on.sectionIndexTitles, {}); }
    int sectionForSectionIndexTitle(UITableView&, const QString& title, int index) override {
        // Without a closure, titles and sections are taken to match one to one, so the title at
        // index 3 leads to section 3. An index that leaves sections out needs the closure.
        return ask(on.sectionForSectionIndexTitle, index, title, index);
    }

    bool shouldBeginMultipleSelectionInteraction(UITableView&, IndexPath row) override {
        // Unlike highlighting and focus, which are allowed unless a closure forbids them, this is
        // off until a closure allows it.
        return ask(on.shouldBeginMultipleSelectionInteractionAt, false, row);
    }
    void didBeginMultipleSelectionInteraction(UITableView&, IndexPath row) override {
        tell(on.didBeginMultipleSelectionInteractionAt, row);
    }
    void didEndMultipleSelectionInteraction(UITableView&) override { tell(on.didEndMultipleSelectionInteraction); }

private:
    static double heightOf(const Ref<UIView>& view, const UITableView& table) {
        // Takes the larger of the height the view already has and the one its contents need at the
        // table's width: a title view of 28 whose contents need 40 gives 40. No view gives 0.
        return view ? std::max(view->bounds().height(), view->intrinsicHeight(table.bounds().width())) : 0;
    }
};

using Wrapper = DelegateWrapper<UITableView, TableViewAnswers>;

} // namespace

UITableView& updateWithHandler(UITableView& table, const std::function<void(TableViewDelegate&)>& handler) {
    // One object plays both roles, so rows and their looks come from the same set of closures.
    handler(Wrapper::obtain(table, [&](auto& delegate) {
                table.delegate = &delegate;
                table.dataSource = &delegate;
            })->on);
    // The reload comes after the handler, so that the table asks the new closures. It happens at
    // each call, even if only a scroll closure was set.
    table.reloadData();
    return table;
}

// Also takes away a delegate or data source that was set by other means, as both are emptied in
// any case.
void clearClosureDelegates(UITableView& table) {
    Wrapper::remove(table);
    table.delegate = nullptr;
    table.dataSource = nullptr;
    // Comes last, when the data source is gone, so that the table does not go on showing rows
    // nobody answers for.
    table.reloadData();
}
