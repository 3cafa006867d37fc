#pragma once

#include "platform/declarative/declarative.h"
#include "platform/declarative/parts.h"

using namespace Qt::StringLiterals;

// What the screens of the console are built from, beside the parts that all screens share.

// The bar of every list screen, with its title. A ring below it tells of a change that is under way.
View adminScreenChrome(const View& screen, const QString& title, bool isPerforming = false);

// The same for a list whose records have screens of their own: these stand beside it where there is room.
View adminListChrome(const View& list, const QString& title, bool isPerforming = false);

// For records that do not share the model of their list: it may stand beside them, and is told of each change.
// `changes` is another value after each, and none until the record is there.
inline const EnvironmentKey<SharedAction> recordChanged;
View tellingList(const View& record, const std::optional<AnyValue>& changes);

// A record that has been deleted takes its screen with it: Button(…, [=] { return closeWhenDone(model->delete_(id),
// close); })
Task<> closeWhenDone(Task<bool> deletion, SharedAction close);

// Tells what has worked, and goes by itself: .modifier(adminToast(model->statusMessage))
std::function<View(const View&)> adminToast(Published<std::optional<QString>>& message);

// What a colour says stands in a word beside it.
struct AdminColor {
    static UIColor green();  // in use, done
    static UIColor gray();   // not in use
    static UIColor orange(); // somebody should look; paid
    static UIColor red();    // failed, revoked, out of date
    static UIColor yellow(); // waits, changed since
    static UIColor blue();   // live, free, at work
    static UIColor purple(); // its kind
    static UIColor teal();   // where it lives
    static UIColor pink();   // pinned
    // Only tell figures apart.
    static UIColor indigo();
    static UIColor mint();
    static UIColor brown();
};

// A symbol in the bar.
View AdminToolbarButton(const Words& title, const QString& symbol, const Action& action,
                        const UIColor& color = UIColor::white());
// The plus, by which a list gets another record.
inline View AdminCreateToolbarButton(const char* title, const Action& create) {
    return AdminToolbarButton(title, u"plus"_s, create);
}

// A row that stands for a record, mostly the label of a link.
struct AdminRow {
    QString title;
    // Right below it.
    QString subtitle = {};
    Views chips = {};
    // On a line of their own.
    Views moreChips = {};
    QStringList captions = {};
    // A link has its sign on the first line, and the others run on below it.
    bool isLink = true;
    UIFont titleFont = UIFont::system(15, UIFontWeight::semibold);

    View body() const;
};

// A row of one's own with the same lines.
View AdminRowLines(const View& first, Views below, bool isLink);

// A row while several are being chosen: a mark before it, and a tap chooses.
View AdminSelectableRow(bool isSelected, const View& row, const Action& toggle);
// The button in the bar that begins and ends it.
View AdminSelectionToggleToolbarButton(bool isSelectionMode, const Words& selectLabel, const Words& doneLabel,
                                       const Action& toggle);

// Floats over the end of a long list: .safeAreaInset(Bottom, AdminFeedQuickActionsBar(…))
View AdminFeedQuickActionsBar(const Action& scrollToTop, const Action& loadMore = {}, bool isLoadMoreDisabled = false);

// A disc at the end of a row that takes away what stands there.
View AdminRemoveButton(const Action& remove);

// For a row: a ring and the text "loading." with the suffix, in its middle.
View AdminLoadingRow(const char* suffix);

// Lies over a sheet that must stay open.
View AdminBusyCard(const Words& title, const Words& note);
