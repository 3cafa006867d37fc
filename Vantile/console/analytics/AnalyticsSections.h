#pragma once

#include "Vantile/admin/AdminStatsProject.h"
#include "Vantile/console/numbers/AdminStatsActionsViewModel.h"
#include "platform/declarative/View.h"

// What the cards about one project hold, from top to bottom.
using ProjectNumbers = AdminStatsAPI::ProjectDetailResponse;

Views performanceSection(const ProjectNumbers::Summary& summary);
Views timelineSection(const std::vector<AdminStatsAPI::OverviewResponse::DailyPoint>& days);
Views qualitySection(const ProjectNumbers::Quality& quality,
                     const std::vector<ProjectNumbers::Breakdowns::TagItem>& tags);
Views languagesSection(const std::vector<ProjectNumbers::Breakdowns::LanguageItem>& languages);
// Galleries, feeds and promotions in which it stands.
Views surfacesSection(const ProjectNumbers::Relations& relations);
// Uploads and tasks, with a way to repeat them.
Views operationsSection(const ProjectNumbers::Operations& operations, const Ref<AdminStatsActionsViewModel>& actions);
