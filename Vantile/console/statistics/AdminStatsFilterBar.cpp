/*
 * Draws the statistics filters as a row of chips that scrolls sideways, with date fields below it
 * for a custom range and a summary in words at the bottom. The chips write straight into the view
 * model, apart from the project type, which lives in the shared AdminContextStore. The summary is
 * built from the model alone and so leaves the project type out.
 */
#include "Vantile/console/statistics/AdminStatsFilterBar.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/console/numbers/AdminStatsParts.h"
#include "platform/foundation/DateTexts.h"

using namespace Qt::StringLiterals;

namespace {

using Model = Ref<AdminStatsViewModel>;

template <class Option>
View menuChip(const char* name, Published<Option>& chosen, const QString& symbol) {
    return Menu(AdminStatsFilterChipLabel{name, title(chosen.get()), symbol},
                [name, &chosen] { return Views{Picker(name, chosen, adminOptions<Option>())}; })
        .buttonStyle(ButtonStyle::plain);
}

View testChip(const Model& model) {
    // Decides the text and the symbol of the label. The action reads the model again, so it flips
    // the value as it is at the tap.
    const bool isOn = model->includeTest;
    const AdminStatsFilterChipLabel label{
        "admin.stats.filter.test",
        localized(isOn ? u"admin.stats.filter.toggle.on"_s : u"admin.stats.filter.toggle.off"_s),
        isOn ? u"checkmark.circle.fill"_s : u"circle"_s, isOn, false};
    return Button(label, [model] { model->includeTest = !model->includeTest; }).buttonStyle(ButtonStyle::plain);
}

View resetChip(const Model& model) {
    const AdminStatsFilterChipLabel label{"admin.stats.filter.reset", localized("admin.stats.filter.defaults"),
                                          u"arrow.uturn.backward"_s, false, false};
    return Button(label,
                  [model] {
                      // Set separately, since the project type is not a field of the model.
                      AdminContextStore::shared()->selectedProjectType = V2ProjectType::template_;
                      model->resetDashboardFilters();
                  })
        .buttonStyle(ButtonStyle::plain);
}

// Chips that run on at the right fade, so that nobody takes them for the last ones.
View fadingOut(const View& row) {
    constexpr double length = 24;
    // The mask is solid except for its last 24 units, where it runs from white to fully
    // transparent. In a row 320 wide, the first 296 stay as they are.
    const GradientFill end{.colors = {UIColor::white(), UIColor::gray(1, 0)}, .start = {0, 0.5}, .end = {1, 0.5}};
    return row.mask(HStack(0, {View(UIColor::white()), View(end).frame(length)}));
}

} // namespace

QString filterSummary(const AdminStatsViewModel& model) {
    QStringList parts{title(model.timeRange.get()), title(model.platformFilter.get()), title(model.paidFilter.get()),
                      localized(model.includeTest ? u"admin.stats.filters.includeTest.on"_s
                                                  : u"admin.stats.filters.includeTest.off"_s)};
    // The dates are added only if the requested period has a range.
    if (const auto days = model.period().requested().dateRange) {
        QString range = dateText(days->from, DateStyle::Medium) + u" — "_s + dateText(days->to, DateStyle::Medium);
        // On one line, wherever that is.
        parts << range.replace(u' ', QChar::Nbsp);
    }
    return parts.join(u"  •  "_s);
}

View AdminStatsFilterBar::body() const {
    const View chips =
        HStack(8, {menuChip("admin.stats.filter.projectType", AdminContextStore::shared()->selectedProjectType,
                            u"square.grid.2x2"_s),
                   menuChip("admin.stats.filter.platform", model->platformFilter, symbol(model->platformFilter.get())),
                   menuChip("admin.stats.filter.timeRange", model->timeRange, u"calendar"_s),
                   menuChip("admin.stats.filter.paid", model->paidFilter, u"creditcard"_s), testChip(model),
                   resetChip(model)});
    // The two dates matter for the custom range alone and take up no room otherwise.
    const View dates = when(model->timeRange == AdminStatsAPI::TimeRange::custom, [&] {
        const auto picker = [](const char* name, Published<Date>& date) {
            // The pickers have no visible title, so the name is given to screen readers instead.
            return DatePicker({}, date).accessibilityLabel(localized(QString::fromLatin1(name))).fillWidth(Leading);
        };
        return HStack(10, {picker("admin.stats.filter.fromDate", model->dateFrom),
                           picker("admin.stats.filter.toDate", model->dateTo)})
            .padding(12, 0);
    });
    // One shape for clipping and for the border, so that their corners match. The border lies on
    // top and lets taps through to the chips.
    const Shape shape = RoundedRectangle(16);
    return VStack(Leading, 10,
                  {fadingOut(ScrollView(Axis::horizontal, chips.padding({0, 14, 0, 24}), false)), dates,
                   Text(filterSummary(*model))
                       .font(Caption2)
                       .foreground(UIColor::named(u"secondaryLabel"_s))
                       .lineLimit(2)
                       .padding(12, 0)})
        .fillWidth(Leading)
        .padding(0, 10)
        .background(UIColor::named(u"settingsCell"_s))
        .clipShape(shape)
        .overlay(shape.strokeBorder(UIColor::gray(1, 0.08)).allowsHitTesting(false));
}
