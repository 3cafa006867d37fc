#pragma once

#include "platform/foundation/Object.h"

#include <QDir>

#include <functional>

class Project;
class TemplatePage;
enum class CanvasType;

// A project of one page, which lies in that folder.
Ref<Project> drawnProject(const QString& id, const QString& folder, CanvasType shape, const QDir& photos,
                          const std::function<void(TemplatePage&)>& draw);
