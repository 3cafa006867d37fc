#include "platform/ui/DateField.h"

#include "platform/foundation/DateTexts.h"
#include "platform/ui/MonthView.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIDatePicker.h"
#include "platform/ui/UIPopoverPresentationController.h"
#include "platform/ui/UIViewController.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double betweenDayAndTime = 8;
constexpr CGSize timePanel{220, 216};

UIButtonConfiguration look() {
    UIButtonConfiguration look = UIButtonConfiguration::quiet().small();
    look.font = UIFont::system(15);
    return look;
}

class PanelController final : public UIViewController {
public:
    explicit PanelController(const Ref<UIView>& panel)
        : panel(panel) {
        setModalPresentationStyle(UIModalPresentationStyle::popover);
        setPreferredContentSize(panel->bounds().size);
    }

protected:
    void loadView() override { setView(panel); }

private:
    const Ref<UIView> panel;
};

} // namespace

DateField::DateField(const Calendar& calendar, Date date, bool showsTime)
    : calendar(calendar)
    , chosen(date)
    , day(make<UIButton>(look()))
    , time(make<UIButton>(look())) {
    setSpacing(betweenDayAndTime);
    setAlignment(Alignment::center);
    day->addTarget(this, &DateField::openDays, UIControlEvents::touchUpInside);
    time->addTarget(this, &DateField::openTime, UIControlEvents::touchUpInside);
    time->setHidden(!showsTime);
    addArrangedSubview(day);
    addArrangedSubview(time);
    setDate(date);
}

void DateField::setDate(Date date) {
    chosen = date;
    day->setTitle(dateText(date, DateStyle::Medium));
    time->setTitle(dateText(date, countsHoursTo24() ? u"HH:mm"_s : u"h:mm a"_s));
}

void DateField::setColor(const UIColor& color) {
    UIButtonConfiguration next = look();
    next.backgroundColor = color;
    day->setConfiguration(next);
    time->setConfiguration(next);
}

void DateField::choose(Date date) {
    setDate(date);
    if (onChange) onChange(date);
}

void DateField::openDays() {
    const auto month = make<MonthView>(calendar, chosen);
    month->on(UIControlEvents::valueChanged, weakly(this, [month = Weak<MonthView>(month)](DateField& self) {
                  if (const auto living = month.lock()) self.choose(living->date());
              }));
    open(month, day);
}

void DateField::openTime() {
    const auto wheels = make<UIDatePicker>(CGRect({}, timePanel));
    wheels->setCalendar(calendar);
    wheels->setDatePickerMode(UIDatePicker::Mode::time);
    wheels->setDate(chosen);
    wheels->on(UIControlEvents::valueChanged, weakly(this, [wheels = Weak<UIDatePicker>(wheels)](DateField& self) {
                   if (const auto living = wheels.lock()) self.choose(living->date());
               }));
    open(wheels, time);
}

void DateField::open(const Ref<UIView>& panel, const Ref<UIButton>& at) {
    UIResponder* screen = this;
    while (screen && !dynamic_cast<UIViewController*>(screen))
        screen = screen->nextResponder();
    if (!screen) return;
    const auto controller = make<PanelController>(panel);
    controller->popoverPresentationController()->setSource(at, at->bounds());
    static_cast<UIViewController*>(screen)->present(controller, true);
}
