// Pictures of the screens, to be laid beside the drafts.

#include "Vantile/app/FeedbackFormVC.h"
#include "Vantile/browser/MainViewController.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectFolder.h"
#include "Vantile/store/ProjectManager.h"
#include "tests/browser/Browser.h"

#include <QImage>
#include <QLinearGradient>
#include <QPainter>

namespace {

// The height is always 600 and the width follows from the ratio: 0.5625 gives 337. The sky takes
// the upper 420 and the ground the 180 below, which together fill the picture.
QImage landscape(double ratio, const char* sky, const char* ground) {
    QImage picture(int(600 * ratio), 600, QImage::Format_RGB32);
    QPainter painter(&picture);
    QLinearGradient gradient(0, 0, 0, 420);
    gradient.setColorAt(0, QColor(sky));
    gradient.setColorAt(1, QColor(sky).lighter(150));
    painter.fillRect(picture.rect(), gradient);
    painter.fillRect(0, 420, picture.width(), 180, QColor(ground));
    painter.setBrush(Qt::white);
    painter.setPen(Qt::NoPen);
    painter.drawEllipse(QPointF(picture.width() * 0.6, 180), 40, 40);
    return picture;
}

} // namespace

TEST_F(BrowserTest, looks) {
    struct Sample {
        const char* name;
        CanvasType shape;
        const char* sky;
        const char* ground;
        const char* folder = nullptr;
        bool isFavorite = false;
    };
    const Sample samples[] = {
        {"Slow evening", CanvasType::canvas9x16, "darkorange", "midnightblue", nullptr, true},
        {"Белые ночи", CanvasType::canvas9x16, "mediumpurple", "darkslateblue"},
        {"Guess who is here", CanvasType::canvas9x16, "lightgray", "saddlebrown"},
        {"Breakfast menu", CanvasType::canvas1x1, "firebrick", "dimgray"},
        {"Wind", CanvasType::canvas4x5, "royalblue", "navy", nullptr, true},
        {"Mountains", CanvasType::canvas9x16, "steelblue", "darkolivegreen"},
        {"Dandelion", CanvasType::canvas9x16, "burlywood", "olive"},
        {"Sun", CanvasType::canvas9x16, "slategray", "black"},
        {"Leaves", CanvasType::canvas9x16, "orange", "maroon", "Autumn weekends"},
        {"Boats", CanvasType::canvas9x16, "gold", "darkblue", "Autumn weekends"},
        {"Wood", CanvasType::canvas9x16, "seagreen", "darkgreen", "Autumn weekends"},
        {"Kitchen", CanvasType::canvas9x16, "tan", "sienna", "Autumn weekends"},
        {"Кофе", CanvasType::canvas9x16, "peru", "saddlebrown", "Кафе у реки"},
        {"Гранат", CanvasType::canvas9x16, "crimson", "darkred", "Кафе у реки"},
    };
    root()->addFolder("Autumn weekends");
    root()->addFolder("Кафе у реки");
    for (const Sample& sample : samples) {
        Ref<ProjectFolder> folder;
        // Samples without a folder keep a null one, which addProject takes as its default. The
        // names must match those given to addFolder above exactly, or the project lands outside
        // without a word.
        for (const auto& each : root()->folders.get())
            if (sample.folder && each->name == QString(sample.folder)) folder = each;
        const auto project = addProject(sample.name, sample.shape, folder);
        setPicture(*project, landscape(*fixedRatio(sample.shape), sample.sky, sample.ground));
        project->isFavorite = sample.isFavorite;
        // Each sample is 1000 earlier than the one before, from 800,000,000 down to 799,987,000
        // for the fourteenth. So the order by last change is that of the array, however fast the
        // loop runs.
        project->modificationDate = Date{800'000'000 - 1000.0 * double(&sample - samples)};
        if (&sample == samples)
            for (int page = 0; page < 2; ++page)
                project->addPage();
    }
    // The list opens only now because the pictures, dates and marks were set after each project
    // was saved. They are still in the same ProjectManager, which the list reads.
    openBrowser();
    screen.save("projects");
    screen.tap("ellipsis.circle");
    screen.wait(0.3);
    screen.save("projects-menu");
    chooseInMenu("Select");
    screen.save("projects-selecting");
    screen.tap("Wind");
    screen.wait(0.3);
    screen.save("projects-selecting");
}

TEST_F(BrowserTest, looksOfTheWayIn) {
    // The first screen takes the window here instead of openBrowser, so shelf stays null. settle
    // still works, since it looks at the window and not at the shelf.
    screen.window().setRootViewController(make<MainViewController>());
    settle();
    screen.save("main-now");
    // Both variables are set before the settings are opened, so they are there for whatever reads
    // them on the way to the form.
    qputenv("VANTILE_FEEDBACK", "https://127.0.0.1/bot");
    qputenv("VANTILE_FEEDBACK_CHAT", "1");
    screen.tap("gear");
    screen.wait(0.5);
    screen.save("way-settings");
    screen.tap("Write to us");
    screen.wait(0.5);
    // This tap goes by position and not by name, so it depends on the layout of the form.
    screen.tap({195, 300});
    screen.type("\nBending text is lovely.");
    screen.wait(0.5);
    screen.save("way-feedback");
    // The environment belongs to the whole process, so the variables are taken out again for the
    // tests that follow.
    qunsetenv("VANTILE_FEEDBACK");
    qunsetenv("VANTILE_FEEDBACK_CHAT");
}
