#pragma once

#include <QString>
#include <QUrl>

#include <optional>

struct ProjectModel;

// The address of one of the template's files. Nothing as long as no server has answered, and for what is no address of
// the web.
std::optional<QUrl> templateFileURL(const ProjectModel& project, const QString& path);
