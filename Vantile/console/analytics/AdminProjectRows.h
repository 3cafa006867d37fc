#pragma once

#include "Vantile/admin/AdminStatsProject.h"
#include "Vantile/console/numbers/ProjectActions.h"
#include "platform/declarative/Words.h"

// Rows for projects among numbers. A tap opens all numbers of the project, the round sign what can be done to it.

struct ProjectRankedLine {
    V2Project project;
    // For its numbers. It also knows the project if the project itself doesn't.
    AdminStatsAPI::ProjectDetailRequest request;
    QString value = {};
    QString detail = {};
};

// In a card: the first, the second, …
View projectRankedList(const Words& title, const std::vector<ProjectRankedLine>& lines,
                       const Ref<AdminStatsActionsViewModel>& actions);
// In no order, on one line each, without details.
View projectSampleList(const Words& title, const std::vector<ProjectRankedLine>& lines,
                       const Ref<AdminStatsActionsViewModel>& actions);

// A row of a List, with its picture: "#1 • slow-sunday", the lines, and badges.
View projectRankRow(std::size_t index, const ProjectRankedLine& line, const QStringList& lines,
                    const Ref<AdminStatsActionsViewModel>& actions);
