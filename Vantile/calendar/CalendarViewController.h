#pragma once

#include "Vantile/toolbars/base/PullUpSheetController.h"
#include "Vantile/toolbars/base/ToolbarController.h"
#include "platform/foundation/Published.h"

#include <map>
#include <set>

class CalendarInfo;
class CalendarMonthView;
class CalendarStyleInfo;
class UIButton;
class UIImage;

// A month in which a person marks days and chooses how it looks. What they change is in the calendar at once; its
// picture is handed over when they save.
class CalendarViewController final : public UIViewController, public PullUpSheetControllerDelegate {
public:
    explicit CalendarViewController(const Ref<CalendarInfo>& calendar);
    ~CalendarViewController() override;

    // Whether the picture could be taken in. If not, the screen stays.
    std::function<bool(const Ref<UIImage>&)> saveHandler;
    // The person has left without saving.
    std::function<void()> closeHandler;

    // Of the month as it is now.
    Ref<UIImage> picture();
    void save();
    // Asks first if there is something to lose.
    void close();

    std::optional<CGRect> panelFrame() override;
    void pullUpSheetControllerDidMove(double height, bool animated) override;

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;
    bool keyPressed(const UIKey& key) override;

private:
    void presentCalendarToolbar();
    void presentMonthPicker();
    void showMonth(int year, int month);
    void dismissScreen();

    void followCalendar();
    void followStyle();
    // When all that is changed now has been written.
    void refreshSoon();
    void refresh();
    void layOutMonth();

    const Ref<CalendarInfo> calendar;
    // As they were found. The person's own styles follow a calendar that wears them.
    Ref<CalendarInfo> former;
    std::vector<Ref<CalendarStyleInfo>> formerStyles;
    // Of the months that were left, by year and month.
    std::map<std::pair<int, int>, std::set<int>> marks;
    const Ref<UIButton> monthButton;
    Ref<CalendarMonthView> monthView;
    // Dark cards keep their shape on the dark floor.
    Ref<UIView> edgeView;
    double obscuredBottomSpace = 0;
    bool isRefreshing = false;
    Tokens calendarChanges;
    Token styleChanges;
};
