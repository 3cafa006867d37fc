/*
 * Declares the cards that the dashboard is put together from. Each takes a summary that is already
 * there, so the caller tests for it first; those with a context also need the model and actions.
 */
#pragma once

#include "Vantile/console/statistics/AdminStatsView.h"

// The cards of the statistics.

using AdminStatsContext = Ref<AdminStatsView::State>;

View overviewCard(const AdminStatsAPI::ContentSummaryResponse& summary);
View trendCard(const std::vector<AdminStatsAPI::OverviewResponse::DailyPoint>& days);
View contentCard(const AdminStatsContext& s, const AdminStatsAPI::ContentSummaryResponse& summary);
View searchCard(const AdminStatsContext& s, const AdminStatsAPI::SearchSummaryResponse& summary);
View qualityCard(const AdminStatsContext& s, const AdminStatsAPI::QualitySummaryResponse& summary);
View opsCard(const AdminStatsContext& s, const AdminStatsAPI::OpsSummaryResponse& summary);
