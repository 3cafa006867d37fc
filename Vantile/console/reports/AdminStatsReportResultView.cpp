/*
 * Turns a loaded report into entries for the list around it. AdminStatsReportResultView() gathers
 * the meta lines and asks contentsOf() for metrics, bars and rows, then stacks them in a Group,
 * with the raw body last if it is wanted. If contentsOf() gives no rows, a note takes the place of
 * the figures, the chart and the rows. The small helpers above it build one part each, and head()
 * gives those parts their insets as list rows.
 */
#include "Vantile/console/reports/AdminStatsReportResultView.h"

#include "Vantile/console/numbers/AdminStatsParts.h"
#include "Vantile/console/reports/AdminStatsReportContents.h"
#include "platform/declarative/Charts.h"
#include "platform/declarative/PagedRows.h"

using namespace Qt::StringLiterals;

namespace {

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

// A part above the rows, with nothing between it and the next one.
View head(const View& part, const UIEdgeInsets& insets) {
    return part.fillWidth(Leading).listRowInsets(insets).listRowHeight(0).listRowLine({});
}

View tile(const StatsSummaryMetric& metric) {
    return VStack(Leading, 3,
                  {Text(metric.title).font(Caption2).foreground(quiet()),
                   Text(metric.value).font(UIFont::system(15, UIFontWeight::semibold)).foreground(metric.tint)})
        .padding(10, 8)
        .background(RoundedRectangle(10).fill(metric.tint.withAlphaComponent(0.12)));
}

View strip(const std::vector<StatsSummaryMetric>& metrics) {
    Views tiles;
    for (const StatsSummaryMetric& metric : metrics)
        tiles.push_back(tile(metric));
    return ScrollView(Axis::horizontal, HStack(8, std::move(tiles)).padding(16, 0), false);
}

View chart(const AdminStatsReportContents& contents) {
    std::vector<ChartBar> bars;
    // The empty second entry keeps the chart's place under the caption. The bars are collected in
    // the same loop as the detail lines, so the chart can only be put there after it.
    Views parts{statsCaption(contents.chartTitle), {}};
    for (const StatsBarEntry& bar : contents.bars) {
        bars.push_back({bar.label, bar.value, formattedNumber(bar.value)});
        if (bar.detail.isEmpty()) continue;
        parts.push_back(HStack(FirstTextBaseline, 6,
                               {Text(bar.label).font(UIFont::system(11, UIFontWeight::medium)).lineLimit(1),
                                Text(u"•"_s).foreground(quiet()), Text(bar.detail).foreground(quiet()).lineLimit(1)})
                            .font(Caption2));
    }
    parts[1] = BarChart(std::move(bars), {.color = contents.tint, .hasAxis = true});
    return VStack(Leading, 8, std::move(parts));
}

// The answer as it came, for whoever looks for a fault.
struct RawBody {
    // Comparison goes by this pointer, so another report object counts as a change even if it says
    // the same.
    std::shared_ptr<const AdminStatsReport> report;

    bool operator==(const RawBody&) const = default;
    View body() const {
        return SelectableText(rawReportBody(*report))
            .font(UIFont::system(11, UIFontWeight::regular, UIFontDesign::monospaced));
    }
};

} // namespace

View AdminStatsReportResultView(const AdminStatsReportResult& result, const AdminStatsViewModel& model,
                                const Ref<AdminStatsActionsViewModel>& actions) {
    Views lines;
    for (const QString& line : metaLines(*result.report))
        lines.push_back(Text(line));
    // Without meta lines the metrics come first and need the full 16 above them; otherwise 5 is
    // enough. This is read before the lines are moved away.
    const double above = lines.empty() ? 16 : 5;
    const View meta = when(!lines.empty(), [&] {
        return head(VStack(Leading, 10, std::move(lines)).font(Caption).foreground(quiet()), {16, 16, 5, 16});
    });
    const View raw =
        when(result.showsRawBody, [&] { return DisclosureGroup("admin.stats.outputRaw", {RawBody{result.report}}); });
    const AdminStatsReportContents contents =
        contentsOf(result, makeProjectDetailRequest(*result.report, model), actions);
    // The raw body stays on offer here, since an empty report is when somebody may want to see the
    // answer itself.
    if (!contents.rows) {
        // A search of nothing but spaces is no search, just as chosen() and localRows() see it.
        const bool isSearching = !result.searchText.trimmed().isEmpty();
        return Group({meta, Note(isSearching ? "admin.stats.outputNoMatches" : "admin.stats.outputEmpty"), raw});
    }
    return Group({meta, head(strip(contents.metrics), {above, 0, 5, 0}),
                  when(!contents.bars.empty(), [&] { return head(chart(contents), {13, 16, 6, 16}); }), contents.rows,
                  raw});
}
