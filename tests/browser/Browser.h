#pragma once

#include "Vantile/browser/ProjectsViewController.h"
#include "Vantile/document/CanvasType.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"

class Project;
class ProjectFolder;
class QImage;

// A person at the list of their projects, in a home of its own. There is an editor, which only shows that it is one.
class BrowserTest : public testing::Test {
protected:
    BrowserTest();
    ~BrowserTest() override;

    // A project with a picture.
    static Ref<Project> addProject(const QString& name, CanvasType shape = CanvasType::canvas9x16,
                                   const Ref<ProjectFolder>& folder = nullptr);
    static void setPicture(const Project& project, const QImage& picture);
    static const Ref<ProjectFolder>& root();

    // Also after the program has ended and begun again.
    void openBrowser();
    // Until everything that was begun has ended, also on other threads.
    void settle();
    // Sees the text within some seconds.
    bool comes(const QString& text);
    // As they stand on the screen.
    QStringList names();
    void chooseInMenu(const QString& entry);

    const TemporaryHome home;
    ScreenDriver screen;
    Ref<UIViewController> shelf;
};
