#include "Vantile/calendar/CalendarViewController.h"

#include "OrvaneKit/askToDiscardChanges.h"
#include "Vantile/calendar/CalendarMonthView.h"
#include "Vantile/calendar/CalendarToolbarController.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/calendar/model/CalendarStyleManager.h"
#include "platform/foundation/Calendar.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIBarButtonItem.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIDatePicker.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UINavigationBar.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UISheetPresentationController.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 24, gapBelow = 8;
// Of the card on a phone. On larger screens it is a larger picture of the same.
constexpr double usualWidth = 342;
constexpr double widest = 560, wideMargin = 40, belowBar = 54;
// A wall calendar is printed from it.
constexpr int fewestPixels = 1080;

} // namespace

CalendarViewController::CalendarViewController(const Ref<CalendarInfo>& calendar)
    : calendar(calendar)
    , monthButton(make<UIButton>(UIButtonConfiguration::barIcon())) {}

CalendarViewController::~CalendarViewController() = default;

void CalendarViewController::viewDidLoad() {
    view()->setAccessibilityLabel(localized("viewer.calendar"));
    view()->setBackgroundColor(UIColor::named(u"editorVCBackgroundColor"_s));
    const auto back = make<UIBarButtonItem>(UIImage::named(u"backIcon"_s), UIBarButtonItem::Style::plain,
                                            weakly(this, [](auto& self) { self.close(); }));
    back->accessibilityLabel = localized("editor.back");
    const auto done = make<UIBarButtonItem>(localized("common.save_button"), UIBarButtonItem::Style::done,
                                            weakly(this, [](auto& self) { self.save(); }));
    done->setTintColor(UIColor::named(u"premium_subtitles"_s));
    monthButton->setImage(UIImage::system(u"calendar"_s, symbolBox(24)));
    monthButton->setAccessibilityLabel(localized("calendar.choose_month"));
    monthButton->sizeToFit();
    monthButton->addTarget(this, &CalendarViewController::presentMonthPicker, UIControlEvents::touchUpInside);
    navigationItem().setLeftBarButtonItem(back);
    navigationItem().setRightBarButtonItems({done, make<UIBarButtonItem>(monthButton)});
    // The month stands close to the bar and would shine through its glass.
    if (const auto* stack = navigationController()) stack->navigationBar()->backgroundView()->setHidden(true);

    CalendarStyleManager::shared()->recognize(*calendar->style.get());
    former = calendar->copy();
    formerStyles = CalendarStyleManager::shared()->styles;
    monthView = make<CalendarMonthView>(std::min(view()->bounds().width() - 2 * margin, usualWidth));
    monthView->dayTapped = weakly(this, [](auto& self, int day) {
        self.calendar->selectedDays.modify([day](std::set<int>& days) {
            if (!days.erase(day)) days.insert(day);
        });
    });
    monthView->titleTapped = weakly(this, [](auto& self) { self.presentMonthPicker(); });
    view()->addSubview(monthView);
    edgeView = make<UIView>();
    edgeView->setUserInteractionEnabled(false);
    edgeView->layer()->setBorderWidth(0.5);
    edgeView->layer()->setBorderColor(UIColor::gray(1, 0.12));
    view()->addSubview(edgeView);
    followCalendar();
    refresh();
    DispatchQueue::main().async(weakly(this, [](auto& self) { self.presentCalendarToolbar(); }));
}

// What is shown

void CalendarViewController::followCalendar() {
    const auto update = weakly(this, [](auto& self) { self.refreshSoon(); });
    calendarChanges.add(calendar->month.afterChange(update));
    calendarChanges.add(calendar->year.afterChange(update));
    calendarChanges.add(calendar->style.afterChange(weakly(this, [](auto& self) {
        self.followStyle();
        self.refreshSoon();
    })));
    calendarChanges.add(calendar->selectedDays.afterChange(
        weakly(this, [](auto& self) { self.monthView->refreshDaySelection(*self.calendar); })));
    followStyle();
}

void CalendarViewController::followStyle() {
    styleChanges = calendar->style->objectWillChange.sink(weakly(this, [](auto& self) { self.refreshSoon(); }));
}

void CalendarViewController::refreshSoon() {
    if (std::exchange(isRefreshing, true)) return;
    DispatchQueue::main().async(weakly(this, [](auto& self) {
        self.isRefreshing = false;
        self.refresh();
        CalendarStyleManager::shared()->follow(*self.calendar->style.get());
    }));
}

void CalendarViewController::refresh() {
    monthView->show(*calendar);
    layOutMonth();
}

void CalendarViewController::viewDidLayoutSubviews() {
    layOutMonth();
}

// Below the bar, which keeps the way back.
std::optional<CGRect> CalendarViewController::panelFrame() {
    if (!UIScreen::main().isWide()) return std::nullopt;
    constexpr double gap = UISheetPresentationController::panelGap;
    return CGRect(gap, belowBar, UIScreen::main().panelWidth(), view()->bounds().height() - belowBar - gap);
}

// In the middle of what the toolbar leaves free. A long month gets smaller, so that every day can be tapped.
void CalendarViewController::layOutMonth() {
    const CGSize room = view()->bounds().size, card = monthView->bounds().size;
    const auto panel = panelFrame();
    const double left = panel ? panel->maxX() : 0, above = panel ? belowBar : view()->safeAreaInsets().top,
                 free = room.height - (panel ? 0 : obscuredBottomSpace),
                 largest = panel ? std::min(room.width - left - 2 * wideMargin, widest) / card.width : 1;
    const double scale = std::min((free - above - (panel ? wideMargin : gapBelow)) / card.height, largest);
    const double top = std::max((free + (panel ? above : 0) - card.height * scale) / 2, above);
    monthView->setTransform(CGAffineTransform::scale(scale, scale));
    monthView->setCenter({(left + room.width) / 2, top + card.height * scale / 2});
    edgeView->setFrame(monthView->frame());
    edgeView->layer()->setCornerRadius(monthView->layer()->cornerRadius() * scale);
}

void CalendarViewController::pullUpSheetControllerDidMove(double height, bool animated) {
    // Behind a toolbar that fills the screen the month stays where it was.
    obscuredBottomSpace = std::min(height, CalendarToolbarController::height);
    const auto place = [this] { layOutMonth(); };
    animated ? UIView::animate(0.3, place) : place();
}

// Screens above it

void CalendarViewController::presentCalendarToolbar() {
    const auto toolbar = make<CalendarToolbarController>(calendar);
    toolbar->pullUpDelegate = this;
    toolbar->pagePicture = [month = monthView] { return month->picture(fewestPixels); };
    toolbar->isModalInPresentation = true;
    toolbar->leave = weakly(this, [](auto& self) { self.close(); });
    toolbar->view()->setAccessibilityLabel(localized("calendar.look"));
    toolbar->view()->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    const auto sheet = toolbar->sheetPresentationController();
    sheet->setDetents(toolbar->detents());
    sheet->setSelectedDetentIdentifier(sheet->detents().front().identifier);
    sheet->setLargestUndimmedDetentIdentifier(sheet->detents().back().identifier);
    sheet->setPrefersGrabberVisible(true);
    present(toolbar, true);
}

void CalendarViewController::presentMonthPicker() {
    constexpr double pickerHeight = 216;
    const Calendar days = Calendar::current();
    const auto picker = make<UIDatePicker>(CGRect(0, 0, UIAlertController::width - 32, pickerHeight));
    picker->setPreferredDatePickerStyle(UIDatePicker::Style::wheels);
    picker->setDatePickerMode(UIDatePicker::Mode::yearAndMonth);
    picker->setDate(days.date({.year = calendar->year, .month = calendar->month, .hour = 12}));

    const auto question =
        make<UIAlertController>(localized("calendar.choose_month"), QString(), UIAlertController::Style::actionSheet);
    question->setContentView(picker);
    question->addAction(make<UIAlertAction>(localized("common.cancel_button"), UIAlertAction::Style::cancel));
    question->addAction(make<UIAlertAction>(localized("common.done_button"), UIAlertAction::Style::default_,
                                            weakly(this, [picker, days](auto& self, UIAlertAction&) {
                                                const auto chosen = days.components(picker->date());
                                                self.showMonth(chosen.year, chosen.month);
                                            })));
    question->source = monthButton;
    present(question, true);
}

// It has no marks yet, unless the person comes back to it.
void CalendarViewController::showMonth(int year, int month) {
    const std::pair shown(calendar->year.get(), calendar->month.get()), next(year, month);
    if (shown == next) return;
    marks[shown] = calendar->selectedDays;
    calendar->year = year;
    calendar->month = month;
    calendar->selectedDays = marks[next];
}

// The end

Ref<UIImage> CalendarViewController::picture() {
    refresh();
    return monthView->picture(fewestPixels);
}

void CalendarViewController::save() {
    if (saveHandler && !saveHandler(picture())) return;
    dismissScreen();
}

void CalendarViewController::close() {
    const auto leave = [](CalendarViewController& self) {
        self.dismissScreen();
        if (self.closeHandler) self.closeHandler();
    };
    if (hasSameFields(*calendar, *former)) return leave(*this);
    askToDiscardChanges(*this, weakly(this, [leave](CalendarViewController& self) {
        for (const auto& style : self.formerStyles)
            CalendarStyleManager::shared()->follow(*style);
        leave(self);
    }));
}

bool CalendarViewController::keyPressed(const UIKey& key) {
    if (key.code != UIKey::Code::escape) return UIViewController::keyPressed(key);
    close();
    return true;
}

// Together with the toolbar.
void CalendarViewController::dismissScreen() {
    if (UIViewController* below = presentingViewController()) below->dismiss(true);
}
