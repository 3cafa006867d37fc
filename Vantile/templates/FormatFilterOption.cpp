/*
 * Offers a choice of picture formats and turns it into a filter for the search. One table feeds it
 * all: the labels, the test whether a title names a format, the wanted ratio and the menu. A
 * selection is a list of ids from that table, and an empty one means no filter. The menu writes at
 * most one id, though the functions here accept several.
 */
#include "Vantile/templates/FormatFilterOption.h"

#include "Vantile/backend/SearchModel.h"
#include "Vantile/templates/CatalogueParts.h"
#include "platform/declarative/Button.h"
#include "platform/declarative/Choice.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/Lazy.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/Localized.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// In the unit of ratioValue, width divided by height: 9:16 goes out as 0.5625 with this beside it.
constexpr double tolerance = 0.01;

bool contains(const std::vector<int>& ids, int id) {
    return std::ranges::find(ids, id) != ids.end();
}

// Every way to write "by" is the same.
QString plainRatio(const QString& text) {
    QString plain;
    for (const QChar letter : text.toLower()) {
        if (letter == u' ') continue;
        plain += u"×xх/"_s.contains(letter) ? u':' : letter;
    }
    return plain;
}

} // namespace

// The order counts: menu and labels follow it, and aspectRatioOptions takes the first match. One
// side of each fraction is a double, since 9 / 16 in integers would be 0.
const std::array<FormatFilterOption, 6> FormatFilterOption::all{{
    {916, "9:16", 9 / 16.0, "rectangle.portrait.fill"},
    {101, "1:1", 1, "square.fill"},
    {169, "16:9", 16 / 9.0, "rectangle.fill"},
    {304, "3:4", 3 / 4.0, "rectangle.portrait"},
    {203, "2:3", 2 / 3.0, "rectangle.portrait"},
    {609, "6:9", 6 / 9.0, "rectangle.portrait.fill"},
}};

QString formatLabels(const std::vector<int>& ids) {
    QStringList labels;
    // Goes through the table and not through the ids, so 101 and 916 give "9:16 1:1" in whichever
    // order they were chosen. An unknown id is left out and a repeated one shows once.
    for (const FormatFilterOption& format : FormatFilterOption::all) {
        if (contains(ids, format.id)) labels += QString::fromLatin1(format.ratioLabel);
    }
    return labels.join(u' ');
}

bool isFormatLabel(const QString& title) {
    // It is enough that the title contains a ratio, so words around it do no harm. The title is
    // normalised once, not for each format.
    return std::ranges::any_of(FormatFilterOption::all, [plain = plainRatio(title)](const FormatFilterOption& format) {
        return plain.contains(QLatin1String(format.ratioLabel));
    });
}

std::optional<AspectRatioFilterOptions> aspectRatioOptions(const std::vector<int>& ids) {
    // The filter has room for a single ratio. Of 304 and 916 the latter wins, as it stands earlier
    // in the table; without a known id there is no filter.
    const auto chosen = std::ranges::find_if(
        FormatFilterOption::all, [&](const FormatFilterOption& format) { return contains(ids, format.id); });
    if (chosen == FormatFilterOption::all.end()) return std::nullopt;
    return AspectRatioFilterOptions{.target = chosen->ratioValue, .tolerance = tolerance};
}

SearchModel formatSearchModel(const std::optional<AspectRatioFilterOptions>& aspectRatio, qint64 offset, qint64 limit) {
    SearchModel model{
        .offset = offset, .limit = limit, .lang = Locale::current().languageCodeOrDefault(), .published = true};
    // Without a ratio the filter options stay unset rather than being sent empty.
    if (aspectRatio) model.filterOptions = FilterOptions{.aspectRatio = aspectRatio};
    return model;
}

View FormatFilterMenuButton::body() const {
    const auto option = [selected = selectedIds, changed = onSelectionChanged](const QString& name, const char* symbol,
                                                                               const std::vector<int>& ids) {
        // Copies everything, also the ids, which are a reference to a list that ends with the call
        // of option. The selection is set before the callback, which can thus already read the new
        // one.
        const Action choose = [=] {
            selected.set(ids);
            if (changed) changed();
        };
        // The whole lists are compared, so a selection of several ids marks none of the options.
        return PickerOption{name, selected.get() == ids, choose, QString::fromLatin1(symbol)};
    };
    return Menu(BarSymbol(u"list.bullet.circle"_s),
                [option] {
                    // The choice for all formats carries an empty list, so it is the marked one as
                    // long as nothing is selected.
                    std::vector options{option(localized("filters.all"), "square.grid.2x2.fill", {})};
                    for (const FormatFilterOption& format : FormatFilterOption::all)
                        options.push_back(
                            option(QString::fromLatin1(format.ratioLabel), format.systemImage, {format.id}));
                    return Views{Section("filters.formats", {Picker({}, options)})};
                })
        .accessibilityLabel(localized("filters.formats"));
}
