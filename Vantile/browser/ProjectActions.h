#pragma once

#include "platform/foundation/Object.h"

#include <functional>
#include <vector>

class Project;
class ProjectFolder;
class UIViewController;

// What a person can do with the projects and folders that they have, beside opening them. `over` is the screen that
// asks back.

// Hands a project file over to other programs.
void shareProject(const Ref<Project>& project);
// Offers it as a template for everybody.
void sendProject(const Ref<Project>& project);
void duplicateProject(const Ref<Project>& project, UIViewController& over);

void renameProject(const Ref<Project>& project, UIViewController& over);
void renameFolder(const Ref<ProjectFolder>& folder, UIViewController& over);
void deleteProjects(const std::vector<Ref<Project>>& projects, UIViewController& over);
// The projects in it stay.
void deleteFolder(const Ref<ProjectFolder>& folder, UIViewController& over);

void addFolder(UIViewController& over);
// Where something that lies in `folder` can go.
std::vector<Ref<ProjectFolder>> moveTargets(const Ref<ProjectFolder>& folder);
void moveProjects(const std::vector<Ref<Project>>& projects, const Ref<ProjectFolder>& target);

// Goes on when the person knows what the project uses of the catalogue and is not there. A font they bring along, or
// take another one.
void withAllItems(const Ref<Project>& project, UIViewController& over, std::function<void()> goOn);
