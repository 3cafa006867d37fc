#include "tests/declarative/Samples.h"

namespace {

enum class Period { day, week, month };

struct Fields {
    struct State : ObservableObject {
        Published<QString> name = QString("Summer in the city");
        Published<QString> password;
        Published<QString> note;
        Published<bool> isPaid = true;
        Published<double> strength = 0.6;
        Published<double> count = 3;
        Published<Date> day = Date{757382400};
        Published<UIColor> color = UIColor(0.95, 0.45, 0.3);
        Published<Period> period = Period::week;
        Published<std::optional<QString>> message;
    };

    View body(const Ref<State>& s) const {
        const std::vector<std::pair<Period, QString>> periods{{Period::day, QStringLiteral("Day")},
                                                              {Period::week, QStringLiteral("Week")},
                                                              {Period::month, QStringLiteral("Month")}};
        return Form({Section("Texts",
                             {TextField("Name", s->name), SecureField("Password", s->password), TextArea(s->note)}),
                     Section("Choices",
                             {Toggle("Paid", s->isPaid), Picker("Period", s->period, periods, PickerStyle::segmented),
                              LabeledContent("Period", Picker("Period", s->period, periods))}),
                     Section("Values",
                             {LabeledContent("Strength", QString::number(int(std::lround(s->strength * 100)))),
                              Slider(s->strength), Stepper("Copies", s->count, 1, 9),
                              LabeledContent("Chosen", QString::number(s->count)),
                              DatePicker("Day", s->day, DateParts::dayAndTime), ColorPicker("Color", s->color)}),
                     Section(Text("More"),
                             {DisclosureGroup("Details", {LabeledContent("Made", QStringLiteral("by hand"))}),
                              Button("Check", [s] { s->message = QString("Everything is in order."); }),
                              Button(
                                  "Delete", [s] { s->message = QString("Nothing was deleted."); },
                                  ButtonRole::destructive)},
                             Text(QStringLiteral("A note under the group says what follows from a choice.")))})
            .navigationTitle(QStringLiteral("Form"))
            .alert(QStringLiteral("Form"), s->message);
    }
};

} // namespace

View SampleForm::body() const {
    return NavigationStack(Fields());
}
