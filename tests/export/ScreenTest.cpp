// The screen that shows an export and shares it.

#include "Vantile/export/ExportActivityViewController.h"
#include "Vantile/export/ExportQuality.h"
#include "Vantile/export/renderSceneImage.h"
#include "Vantile/store/Project.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/OpenURL.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/photos/PHPhotoLibrary.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UIPasteboard.h"
#include "tests/export/Story.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {

// Each test presents the export screen over a bare view controller, drives it by the texts it
// shows, and checks what it leaves behind: saved files, the pasteboard, events and the idle timer.
// The members are built before the constructor body runs, so the folder and the editor can already
// be used there.
class ExportScreen : public Story {
protected:
    ExportScreen() {
        // The tests compare the whole listing of the library folder, so each one needs a folder of
        // its own.
        UserDefaults::standard().set(std::vector<QString>{photos.path()}, "photoLibraryFolders");
        setPhoto();
        addText(u"make\na wish"_s, {0.1, 0.55, 0.8, 0.3});
        page->pageThumbnail = make<UIImage>(make<CGImage>(canvas(0)), 2);
        screen.window().setRootViewController(editor);
    }

    // The export comes in as a function, so a test can hand over one page, all pages or one that
    // fails. The improve handler holds its own reference to the page.
    void open(ExportActivityViewController::Export exporting) {
        const auto controller = make<ExportActivityViewController>(project, std::move(exporting));
        controller->improveQualityHandler = [page = page] { improveQuality(*page); };
        editor->present(controller, true);
        screen.wait(0.5);
    }
    // Films are small, because they take their time.
    void openPage() {
        // The size is read when the export runs, not when the screen opens. A second run after
        // improveQuality therefore gets the new size: 1920x1920 first, then 4096x4096. Pictures
        // keep scale 1 because the tests check these numbers.
        open([page = page](ExportProgress progress) {
            const double scale = page->videoClips.empty() ? 1 : 0.4;
            return exportPage(page, page->renderSize() * scale, std::move(progress));
        });
    }
    bool waitForText(const char* text) {
        return screen.until([&] { return screen.shows(text); });
    }
    // Sorted by name, so that a test can compare it with a fixed list.
    QStringList saved() const { return QDir(PHPhotoLibrary::ownFolder()).entryList(QDir::Files, QDir::Name); }

    const QTemporaryDir photos;
    const Ref<UIViewController> editor = make<UIViewController>();
};

} // namespace

TEST_F(ExportScreen, APictureGoesWhereverAPersonWants) {
    // Its picture is larger, and that is what counts.
    page->setCanvasType(CanvasType::canvas1x1, {});
    openPage();
    ASSERT_TRUE(waitForText("Your picture is ready"));
    screen.wait(1);
    screen.save("export-result");
    EXPECT_TRUE(screen.shows("1920x1920"));
    // Drops what opening has reported, so that the count below covers only what follows.
    takeReportedEvents();

    screen.tap("Save");
    ASSERT_TRUE(waitForText("Saved. Click to open the folder."));
    screen.wait(0.5);
    screen.save("export-saved");
    QUrl opened;
    // The handler writes to a local variable, so the former browser has to be put back before this
    // test returns.
    const Browser former = replaceBrowser([&](const QUrl& url) {
        opened = url;
        return true;
    });
    screen.tap("Saved. Click to open the folder.");
    replaceBrowser(former);
    EXPECT_EQ(opened.toLocalFile(), PHPhotoLibrary::ownFolder());
    EXPECT_EQ(saved(), QStringList{"story.png"});
    const std::vector<AnalyticsEvent> events = takeReportedEvents();
    // Stops here if the count differs, since the next check reads the second event.
    ASSERT_EQ(events.size(), 2u);
    std::vector<Value::Member> wanted{{"kind", "save"}, {"type", "image"}, {"canImprove", "true"}};
    EXPECT_EQ(events[1], (AnalyticsEvent{"Export Done", Value::object(wanted)}));
    screen.wait(4);

    screen.tap("Copy");
    EXPECT_EQ(UIPasteboard::general().image()->size(), CGSize(1920, 1920));
    screen.wait(4);
    // The count changes with each write to the pasteboard. An equal count afterwards shows that
    // Stories left the copied picture alone.
    const int copied = UIPasteboard::general().changeCount();
    screen.tap("Stories");
    EXPECT_TRUE(waitForText("Stories need a phone. Save it and post it there."));
    screen.wait(0.5);
    screen.save("export-stories");
    EXPECT_EQ(UIPasteboard::general().changeCount(), copied);
    screen.wait(4);

    screen.tap("Share");
    EXPECT_TRUE(waitForText("story.png"));
    screen.wait(0.5);
    // Escape closes only the share panel. The export screen has to stay, because Project is tapped
    // next.
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    screen.tap("Project");
    EXPECT_TRUE(waitForText("story.pellamproj"));
    screen.wait(0.5);
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);

    screen.tap("Make it sharper");
    // The ready text is the same as for the first picture. Seeing Save gone first proves that the
    // wait below is met by the new export and not by the old one.
    EXPECT_FALSE(screen.shows("Save"));
    ASSERT_TRUE(waitForText("Your picture is ready"));
    EXPECT_TRUE(screen.shows("4096x4096"));
    EXPECT_TRUE(screen.shows("Best quality"));
    screen.tap("Close");
    screen.wait(0.5);
    EXPECT_FALSE(editor->presentedViewController());
}

TEST_F(ExportScreen, AFilmTellsHowFarItIsAndPlaysThen) {
    setFilm(6);
    openPage();
    ASSERT_TRUE(waitForText("Making your video"));
    EXPECT_TRUE(UIApplication::shared().isIdleTimerDisabled());
    // The top of the ring.
    EXPECT_TRUE(screen.until([&] { return screen.picture(1).pixelColor(197, 312).hsvSaturation() > 120; }));
    screen.save("export-progress");
    // While an export runs, Escape asks first. The question stays unanswered here, so the film
    // finishes beneath it and the question has to go by itself.
    screen.press(UIKey::Code::escape);
    ASSERT_TRUE(waitForText("Stop the export"));
    ASSERT_TRUE(waitForText("Your video is ready"));
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Stop the export")) << "a question about what has ended";
    EXPECT_FALSE(UIApplication::shared().isIdleTimerDisabled());
    screen.tap("Save");
    ASSERT_TRUE(waitForText("Saved. Click to open the folder."));
    EXPECT_EQ(saved(), QStringList{"story.mov"});
    screen.tap("Copy");
    // The file itself, which the next film does not replace.
    const std::vector<QUrl> copied = UIPasteboard::general().files();
    ASSERT_EQ(copied.size(), 1u);
    EXPECT_EQ(copied[0].fileName(), "story.mov");
    // The pasteboard carries the film twice, as a file and as data, and both must hold the same
    // bytes.
    EXPECT_EQ(UIPasteboard::general().data("public.mpeg-4"), FileManager::read(copied[0]));
    // Beside the controls it goes on to its last pictures, where the fifth stripe is light.
    EXPECT_TRUE(screen.until([&] { return numberOn(screen.picture(1).copy(27, 58, 335, 596)) > 60; }));
    screen.save("export-result-film");
}

TEST_F(ExportScreen, ClosingItCancelsAtOnce) {
    setFilm(10);
    openPage();
    ASSERT_TRUE(waitForText("Making your video"));
    screen.tap("Close");
    screen.wait(0.5);
    EXPECT_FALSE(editor->presentedViewController());
    // The screen goes before the cancelled work has wound down, so this polls. The check for
    // leftover files comes only after it.
    EXPECT_TRUE(screen.until([] { return !UIApplication::shared().isIdleTimerDisabled(); }));
    EXPECT_TRUE(exportedFiles().isEmpty());
}

TEST_F(ExportScreen, TheProgramAsksBeforeItEndsMeanwhile) {
    setFilm(10);
    EXPECT_TRUE(screen.window().programMayEnd());
    openPage();
    ASSERT_TRUE(waitForText("Making your video"));
    screen.press(UIKey::Code::escape);
    ASSERT_TRUE(waitForText("Stop the export")) << "nor does a key end it";
    screen.tap("Cancel");
    screen.wait(0.5);
    // Cancel must come first: it keeps the export running, so the second round is asked again. The
    // film has to outlast both rounds, at least 0.5 + 0.5 + 0.3 + 1 + 0.3 = 2.6 seconds of waiting
    // before the last answer.
    for (const char* answer : {"Cancel", "Close anyway"}) {
        // The call does more than answer no: it also brings up the question awaited next.
        EXPECT_FALSE(screen.window().programMayEnd());
        ASSERT_TRUE(waitForText("Your export is not finished"));
        screen.save("export-unfinished");
        screen.wait(0.3);
        screen.tap(answer);
        screen.wait(1);
    }
    EXPECT_TRUE(screen.window().programMayEnd());
    EXPECT_FALSE(editor->presentedViewController());
    EXPECT_TRUE(exportedFiles().isEmpty());
}

TEST_F(ExportScreen, WhatIsFinishedAsksNoMore) {
    setFilm(3);
    openPage();
    ASSERT_TRUE(waitForText("Making your video"));
    // The film must be long enough to be still running here, yet it ends while the question is
    // open.
    EXPECT_FALSE(screen.window().programMayEnd());
    ASSERT_TRUE(waitForText("Your export is not finished"));
    ASSERT_TRUE(waitForText("Your video is ready"));
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Your export is not finished"));
    EXPECT_TRUE(screen.window().programMayEnd());
}

TEST_F(ExportScreen, AFailureIsToldAndCanBeTriedAgain) {
    int tries = 0;
    // The first try fails with a full disk, which has its own text, the second with an unknown
    // error, which gets the general one, and the third makes a real picture. As a coroutine it
    // passes its errors on through the task. Its captures live in the function object, which must
    // outlast the run.
    open([&](ExportProgress) -> Task<ExportResult> {
        if (++tries == 1) throw Error("NSPOSIXErrorDomain", ENOSPC, "No space left on device");
        if (tries == 2) throw ShareError(ShareError::unknown);
        co_return co_await renderSceneImage(page, page->renderSize());
    });
    ASSERT_TRUE(waitForText("The export has stopped"));
    EXPECT_TRUE(screen.shows("The disk is full. Free up some space, then try again."));
    screen.save("export-failure");
    screen.tap("Try again");
    ASSERT_TRUE(waitForText("Your project is still here. Please try again."));
    screen.tap("Try again");
    ASSERT_TRUE(waitForText("Your picture is ready"));
}

TEST_F(ExportScreen, SeveralPagesLieInAFanAndAreSavedTogether) {
    // Four copies and the first page make five.
    for (int i = 0; i < 4; ++i)
        project->duplicateCurrentPage();
    open([this](ExportProgress progress) { return exportPages(project, std::move(progress)); });
    ASSERT_TRUE(waitForText("Making your pictures"));
    ASSERT_TRUE(waitForText("Your pictures are ready"));
    screen.wait(1);
    screen.save("export-pages");
    // Enter does here what a tap on Save does.
    screen.press(UIKey::Code::enter);
    ASSERT_TRUE(waitForText("Saved. Click to open the folder."));
    EXPECT_TRUE(screen.shows("Pictures"));
    // The order is that of plain text, so with ten pages "story page 10.png" would come before
    // "story page 2.png".
    EXPECT_EQ(saved(), (QStringList{"story page 1.png", "story page 2.png", "story page 3.png", "story page 4.png",
                                    "story page 5.png"}));
}

TEST_F(ExportScreen, APictureAmongFilmsIsNamedWithItsOwnSize) {
    page->setCanvasType(CanvasType::canvas1x1, {});
    project->duplicateCurrentPage();
    // Only one of the two pages becomes a film, hence the neutral word "pages" below. This export
    // does not pass through openPage and its smaller scale, so the film is kept very short
    // instead.
    setFilm(0.2);
    open([this](ExportProgress progress) { return exportPages(project, std::move(progress)); });
    ASSERT_TRUE(waitForText("Your pages are ready"));
    EXPECT_TRUE(screen.shows("1920x1920"));
}
