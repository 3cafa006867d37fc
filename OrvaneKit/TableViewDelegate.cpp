#include "OrvaneKit/TableViewDelegate.h"

#include "OrvaneKit/DelegateWrapper.h"
#include "OrvaneKit/ScrollViewAnswers.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UITableView.h"

namespace {

constexpr double titleHeight = 28, titleMargin = 16;

Ref<UIView> titleView(const QString& title) {
    if (title.isEmpty()) return nullptr;
    const auto label = make<UILabel>();
    label->setText(title);
    label->setFont(UIFont::system(13, UIFont::Weight::semibold));
    label->setTextColor(UIColor::gray(1, 0.6));
    label->pinToEdges({0, titleMargin, 0, titleMargin});
    const auto view = make<UIView>(CGRect(0, 0, 0, titleHeight));
    view->addSubview(label);
    return view;
}

class TableViewAnswers : public ScrollViewAnswers<TableViewDelegate>,
                         public UITableViewDelegate,
                         public UITableViewDataSource {
public:
    int numberOfSections(UITableView&) override { return ask(on.numberOfSections, 1); }
    int numberOfRows(UITableView&, int section) override { return ask(on.numberOfRows, 0, section); }
    Ref<UITableViewCell> cellForRow(UITableView&, IndexPath row) override {
        const auto cell = ask(on.cellForRow, nullptr, row);
        return cell ? cell : make<UITableViewCell>();
    }
    void willDisplayCell(UITableView&, UITableViewCell& cell, IndexPath row) override {
        tell(on.willDisplay, cell, row);
    }

    Ref<UIView> viewForHeader(UITableView&, int section) override {
        return on.viewForHeaderInSection ? ask(on.viewForHeaderInSection, nullptr, section)
                                         : titleView(ask(on.titleForHeaderInSection, {}, section));
    }
    Ref<UIView> viewForFooter(UITableView&, int section) override {
        return on.viewForFooterInSection ? ask(on.viewForFooterInSection, nullptr, section)
                                         : titleView(ask(on.titleForFooterInSection, {}, section));
    }

    double heightForRow(UITableView& table, IndexPath row) override {
        return ask(on.heightForRowAt, table.rowHeight(), row);
    }
    double heightForHeader(UITableView& table, int section) override {
        return on.heightForHeaderInSection ? ask(on.heightForHeaderInSection, 0, section)
                                           : heightOf(viewForHeader(table, section), table);
    }
    double heightForFooter(UITableView& table, int section) override {
        return on.heightForFooterInSection ? ask(on.heightForFooterInSection, 0, section)
                                           : heightOf(viewForFooter(table, section), table);
    }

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

    std::vector<UISwipeAction> swipeActionsForRow(UITableView&, IndexPath row) override {
        if (!ask(on.canEditRowAt, true, row)) return {};
        if (on.editActionsForRowAt || !on.commitDeletion) return ask(on.editActionsForRowAt, {}, row);
        return {{.title = localized(QStringLiteral("Delete")),
                 .handler = [commit = on.commitDeletion, row] { commit(row); }}};
    }

    bool canMoveRow(UITableView&, IndexPath row) override { return ask(on.canMoveRowAt, true, row); }
    IndexPath targetForMove(UITableView&, IndexPath from, IndexPath proposed) override {
        return ask(on.targetIndexPathForMoveFromRowAt, proposed, from, proposed);
    }
    void moveRow(UITableView&, IndexPath from, IndexPath to) override { tell(on.moveRowAt, from, to); }

private:
    static double heightOf(const Ref<UIView>& view, const UITableView& table) {
        return view ? std::max(view->bounds().height(), view->intrinsicHeight(table.bounds().width())) : 0;
    }
};

using Wrapper = DelegateWrapper<UITableView, TableViewAnswers>;

} // namespace

UITableView& updateWithHandler(UITableView& table, const std::function<void(TableViewDelegate&)>& handler) {
    handler(Wrapper::obtain(table, [&](auto& delegate) {
                table.delegate = &delegate;
                table.dataSource = &delegate;
            })->on);
    table.reloadData();
    return table;
}

void clearClosureDelegates(UITableView& table) {
    Wrapper::remove(table);
    table.delegate = nullptr;
    table.dataSource = nullptr;
    table.reloadData();
}
