/*
 * Looks up the localized title of a report kind by its raw text, and writes a response as sorted
 * JSON, giving an empty string if the encoder throws an `Error`.
 */
#include "Vantile/console/reports/AdminStatsReport.h"

#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

QString title(AdminStatsReportKind kind) {
    return localized(u"admin.stats.report."_s + rawValue(kind));
}

QString rawReportBody(const AdminStatsReport& report) {
    try {
        return std::visit(
            [](const auto& response) {
                return QString::fromUtf8(encodeJSON(response, JSONStyle::prettySorted, Coder::Dates::iso8601));
            },
            report);
    } catch (const Error&) {
        return {};
    }
}
