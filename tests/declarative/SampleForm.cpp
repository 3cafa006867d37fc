/*
 * Lays out a form with one of many kinds of control, grouped in sections, to show how they look
 * side by side. Controls that hold a value are bound to fields of one state object, so an edit
 * goes into that field and the body, which reads the same fields, can show the result. Two of the
 * buttons put a text into the state, and that raises the alert.
 */
#include "tests/declarative/Samples.h"

using namespace Qt::StringLiterals;

namespace {

// The values serve as tags: a picker stores the chosen one, not its label.
enum class Period { day, week, month };

struct Fields {
    // The starting values are chosen so that the form shows something at once, such as a filled
    // name, a switch that is on and a hint under the language.
    struct State : ObservableObject {
        Published<QString> name = QString("Summer in the city");
        Published<QString> link, password;
        Published<QString> language = QString("english");
        Published<QString> hex = QString("#F28C5A");
        Published<QString> note;
        Published<bool> isPaid = true;
        Published<double> strength = 0.6;
        Published<int> place = 3;
        Published<Date> day = Date{757382400};
        Published<UIColor> color = UIColor(0.95, 0.55, 0.35);
        Published<Period> period = Period::week;
        // Empty while no alert is shown. "Check" and "Delete" both write here, so they share one
        // alert and differ only in its text.
        Published<std::optional<QString>> message;
    };

    View body(const Ref<State>& s) const {
        // Used by both pickers below. They are bound to the same period as well, so a choice made
        // in the segmented one also shows in the other.
        const std::vector<TaggedOption<Period>> periods{
            {Period::day, u"Day"_s}, {Period::week, u"Week"_s}, {Period::month, u"Month"_s}};
        // Looks only at the length, not at whether such a code exists. "english" has seven
        // characters and gets the hint; "de" has two and gets none.
        const bool isShort = s->language->size() == 2;
        // The strength is shown in whole percent and rounded rather than cut: 0.29 * 100 comes out
        // slightly under 29 as a double, and cutting it would show 28. Buttons with an empty
        // action are here only for the look of their style or of being disabled. The tint is set
        // on the whole form, so it reaches the controls in all sections.
        return Form(
                   {Section("Texts", {TextField("Name", s->name), TextField("Link to the author", s->link),
                                      TextField("Language", s->language,
                                                isShort ? std::nullopt : std::optional(QString("Use a short code."))),
                                      SecureField("Password", s->password), GrowingField("Note", s->note, 3, 6)}),
                    Section("Choices",
                            {Toggle("Paid", s->isPaid), Picker("Period", s->period, periods, PickerStyle::segmented),
                             Picker("Period", s->period, periods), Note("A note says what a choice brings."),
                             Note("A warning is orange.", UIColor::named(u"systemOrange"_s))}),
                    Section("Values", {LabeledContent("Strength", QString::number(int(std::lround(s->strength * 100)))),
                                       LabeledContent("Address", u"orvane.stories://admin-login?userid=cloud-2048"_s),
                                       Slider(s->strength), Stepper(u"Place %1"_s.arg(s->place.get()), s->place, 1, 9),
                                       DatePicker("Day", s->day, DateParts::dayAndTime),
                                       HStack(12, {TextField("Color", s->hex), ColorPicker({}, s->color)})}),
                    Section(
                        Text("More"),
                        {DisclosureGroup("Details", {LabeledContent("Made", u"by hand"_s)}),
                         HStack({Text(u"Paper Boat.pellamproj"_s), Spacer(),
                                 Button("Choose file", [] {}).buttonStyle(ButtonStyle::bordered)}),
                         HStack({Button("Edit", [] {}).buttonStyle(ButtonStyle::tinted),
                                 Button(
                                     "Revoke", [] {}, ButtonRole::destructive)
                                     .buttonStyle(ButtonStyle::bordered),
                                 Button("Choose", [] {}).buttonStyle(ButtonStyle::bordered).disabled()}),
                         Button("Check", [s] { s->message = QString("Everything is in order."); }),
                         Button("Unschedule", [] {}).disabled(),
                         Button(
                             "Delete", [s] { s->message = QString("Nothing was deleted."); }, ButtonRole::destructive),
                         FilledButton("Save", [] {})},
                        Text(u"A note under the group says what follows from a choice."_s))})
            .navigationTitle(u"Form"_s)
            .tint(UIColor::named(u"systemOrange"_s).withAlphaComponent(0.9))
            .alert(u"Form"_s, s->message);
    }
};

} // namespace

// The stack supplies the bar in which the form's title is shown.
View SampleForm::body() const {
    return NavigationStack(Fields());
}
