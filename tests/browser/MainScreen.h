#pragma once

#include "Vantile/browser/MainView.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"

class UIHostingController;

// Pictures of projects and things come a moment after their cells.
bool awaitsPictures(const UIView& view);

// Notes what the main screen asks for.
class Host final : public Object, public MainViewDelegate {
public:
    QStringList log;

    void newProject(const Ref<ProjectFolder>& folder) override { log << (folder ? "project in folder" : "project"); }
    void openProjects() override { log << "projects"; }
    void openSettings() override { log << "settings"; }
    void importFont() override { log << "font"; }
    void openRemoveBackground(const Ref<UIImage>&) override { log << "remove background"; }
    void openItem(const Ref<ItemModel>& item) override;
    void openBackgroundPack(const Ref<BackgroundPackModel>& pack) override;
};

// A screen with the catalogue that the program ships, as it starts in an empty home or once more in the same one.
class CatalogueScreen : public ScreenDriver {
public:
    CatalogueScreen();
    ~CatalogueScreen();

    // Until all pictures are there.
    void settle();
    // The middle of what bears the name.
    CGPoint place(const QString& name);
};

// The program's first screen.
class MainScreen : public CatalogueScreen {
public:
    MainScreen();

    const Ref<Host> host = make<Host>();
};
