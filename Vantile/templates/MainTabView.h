#pragma once

#include "Vantile/templates/TemplateUse.h"
#include "platform/declarative/View.h"

class UIViewController;

// The catalogue of templates: its screens side by side.
struct MainTabView {
    // Gets the project that was made from a template.
    OpenTemplateProject openProjectFile;

    View body() const;
};

// The same over the whole screen, not yet presented.
Ref<UIViewController> makeTemplatesController(OpenTemplateProject openProject);
// Whether the screen shows these tabs.
bool isTemplatesController(const UIViewController& screen);

// The console stands above this room, so it is the program that puts its screen here. Its tab shows to those who are
// signed in, or were led there by a link.
void setAdminTab(std::function<View()> content);
