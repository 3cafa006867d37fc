#include "PellamFoundation/HexColors.h"
#include "Vantile/catalogue/model/CollagesDataManager.h"
#include "Vantile/collage/CanvasContainer.h"
#include "Vantile/collage/CollageContainerView.h"
#include "Vantile/collage/CollageMediaItemView.h"
#include "Vantile/collage/CollageVC.h"
#include "Vantile/collage/CollageVCModel.h"
#include "Vantile/items/CollageInfo.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/VideoItem.h"
#include "platform/media/AVAsset.h"
#include "platform/ui/UINavigationController.h"
#include "tests/editor/EditorTest.h"
#include "tests/support/HomeFolder.h"

#include <QDir>

// Collages on their way to the page and back.
class CollagePageTest : public EditorTest {
protected:
    CollagePageTest() { CollagesDataManager::shared()->loadLocalCollages(); }

    void pick(const char* button, const std::vector<const char*>& names) {
        screen.tap(button);
        see(names.front());
        screen.wait(0.5);
        for (const char* name : names)
            screen.tap(name);
        screen.tap("Add");
        see("Replace photos");
        screen.wait(0.5);
    }
    // The first of the layouts.
    static constexpr CGPoint twoColumns{100, 200};
    Ref<CollageVC> collage() {
        const auto top = editor()->presentedViewController();
        const auto screens = as<UINavigationController>(top);
        return screens ? as<CollageVC>(screens->topViewController()) : nullptr;
    }
    void openNewCollage(const char* besideTheBoat) {
        screen.tap("Collage");
        screen.wait(0.6);
        pick("Add photos", {"boat.jpg", besideTheBoat});
        screen.tap(twoColumns);
        waitFor("the collage opens", [&] { return collage() != nullptr; });
        screen.wait(0.5);
    }
    void pageIsBack() {
        waitFor("the collage is on the page", [&] { return !editor()->presentedViewController(); });
        screen.wait(0.5);
    }
};

TEST_F(CollagePageTest, aCollageLivesWithItsPageAndOpensAsItWas) {
    newProject();
    screen.tap("Add");
    screen.wait(0.5);
    screen.save("collage-add");
    openNewCollage("tower.jpg");
    screen.drag({100, 400}, {30, 40});
    const auto boat = as<CollageMediaItemView>(screen.window().hitTest({100, 400}));
    ASSERT_TRUE(boat);
    const CGAffineTransform moved = boat->transform();
    screen.save("collage-before-page");
    screen.tap("Share");
    pageIsBack();
    screen.save("collage-page");
    const auto photo = as<ImageItem>(page().backgroundModel->item.get());
    ASSERT_TRUE(photo && photo->collageInfo);
    EXPECT_EQ(photo->collageInfo->items.size(), 2u);
    EXPECT_EQ(photo->collageInfo->transforms.front(), moved);

    reopen();
    screen.openMenu({195, 380});
    screen.wait(0.5);
    screen.save("collage-menu");
    screen.tap("Edit collage");
    const auto reopened = [&] { return as<CollageMediaItemView>(screen.window().hitTest({100, 400})); };
    waitFor("the collage opens", [&] { return reopened() && reopened()->media(); });
    screen.wait(0.5);
    screen.save("collage-again");
    EXPECT_EQ(reopened()->transform(), moved);
    const auto makeLinesWhite = [&] {
        screen.tap("Line color");
        screen.wait(0.5);
        screen.tap("White");
        screen.wait(0.5);
    };
    makeLinesWhite();
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    screen.tap("Discard changes");
    pageIsBack();
    const auto lineColor = [&] { return as<ImageItem>(page().backgroundModel->item.get())->collageInfo->borderColor; };
    EXPECT_EQ(lineColor(), Gradient(rgb(0x7F7F7F)));
    screen.pinch({195, 380}, -4);
    screen.wait(1);
    const auto place = [&] {
        return std::pair(page().backgroundModel->normFrame.get(), page().backgroundModel->transform.get());
    };
    const auto smaller = place();
    screen.openMenu({195, 380});
    screen.wait(0.5);
    screen.tap("Edit collage");
    waitFor("the collage opens", [&] { return reopened() && reopened()->media(); });
    screen.wait(0.5);
    makeLinesWhite();
    screen.tap("Share");
    pageIsBack();
    EXPECT_EQ(lineColor(), Gradient(UIColor::white()));
    EXPECT_EQ(place(), smaller);

    page().backgroundModel->transform = CATransform3D();
    page().restoreCanvas(CanvasType::canvas1x1, {});
    screen.wait(0.5);
    screen.openMenu({195, 380});
    screen.wait(0.5);
    screen.tap("Edit collage");
    waitFor("the collage opens", [&] { return reopened() && reopened()->media(); });
    screen.wait(0.5);
    screen.save("collage-in-new-shape");
    makeLinesWhite();
    screen.tap("Share");
    pageIsBack();
    EXPECT_NEAR(page().backgroundModel->aspectRatio().value_or(0), 1, 0.01);

    as<ImageItem>(page().backgroundModel->item.get())->cropInfo = CropInfo{.scale = 2};
    screen.openMenu({195, 380});
    screen.wait(0.5);
    screen.tap("Edit collage");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("Continue")) << "the crop belongs to the picture as it is";
    screen.save("collage-edits-go");
}

TEST_F(CollagePageTest, aNewCollageIsSeenWholeOnAWidePage) {
    newProject();
    page().restoreCanvas(CanvasType::canvas16x9, {});
    screen.wait(0.5);
    screen.tap("Add");
    screen.wait(0.5);
    openNewCollage("tower.jpg");
    screen.save("collage-wide");
    screen.tap("Share");
    pageIsBack();
    EXPECT_NEAR(page().backgroundModel->aspectRatio().value_or(0), 16.0 / 9, 0.01);
}

TEST_F(CollagePageTest, aProjectBeginsWithACollageInItsShape) {
    screen.tap("Collage");
    screen.wait(0.6);
    pick("Add photos", {"boat.jpg", "tower.jpg"});
    screen.tap(twoColumns);
    screen.wait(1);
    screen.tap("Line width");
    screen.wait(0.5);
    screen.save("collage-line-width");
    screen.tap("Share");
    screen.wait(0.5);
    screen.tap("Open in the editor");
    waitFor("the editor opens", [&] { return editor() != nullptr; });
    screen.wait(0.5);
    screen.save("collage-project");
    EXPECT_NEAR(page().aspectRatio(), 0.8, 0.001);
    const auto photo = as<ImageItem>(page().backgroundModel->item.get());
    ASSERT_TRUE(photo && photo->collageInfo);
    for (const auto& cell : photo->collageInfo->items)
        EXPECT_TRUE(FileManager::fileExists(appendingPathComponent(editor()->project->url(), cell->fileName)));

    // Another photo behind the page leaves it its shape, and comes and goes in one step.
    screen.openMenu({195, 380});
    screen.wait(0.5);
    screen.tap("Replace");
    see("tower.jpg");
    screen.wait(0.5);
    screen.tap("tower.jpg");
    const auto isCollage = [&] {
        const auto shown = as<ImageItem>(page().backgroundModel->item.get());
        return shown && shown->collageInfo;
    };
    waitFor("the other photo", [&] { return !isCollage(); });
    screen.wait(0.5);
    EXPECT_NEAR(page().aspectRatio(), 0.8, 0.001);
    screen.tap("Undo");
    screen.wait(0.5);
    EXPECT_TRUE(isCollage());
    EXPECT_EQ(page().canvasType, CanvasType::original);

    // So does an empty one.
    screen.openMenu({195, 380});
    screen.wait(0.5);
    screen.tap("Delete");
    screen.wait(0.5);
    EXPECT_FALSE(page().backgroundModel);
    EXPECT_NEAR(page().aspectRatio(), 0.8, 0.001);
    screen.tap("Undo");
    screen.wait(0.5);
    EXPECT_TRUE(isCollage());
    EXPECT_EQ(page().canvasType, CanvasType::original);
    closeEditor();
    EXPECT_TRUE(screen.shows("Add photos")) << "the collage is still there, to be changed";
}

TEST_F(CollagePageTest, aCollageOfPhotosAmongClipsOpensAgain) {
    newFilm(1);
    page().duplicateClip(0);
    screen.wait(0.5);
    openNewCollage("tower.jpg");
    screen.tap("Share");
    see("This video has several clips");
    screen.wait(0.5);
    screen.tap("Add one more");
    pageIsBack();
    waitFor("the clip", [&] { return page().videoClips.size() == 3; });
    page().trimClip(2, 0, 4);
    page().removeClip(0);
    page().removeClip(0);
    screen.wait(0.5);

    reopen();
    screen.openMenu({195, 300});
    screen.wait(0.5);
    screen.save("collage-clip-menu");
    screen.tap("Edit collage");
    waitFor("the collage opens", [&] { return collage() != nullptr; });
    screen.wait(1);
    screen.save("collage-clip-again");
    screen.tap("Line color");
    screen.wait(0.5);
    screen.tap("White");
    screen.wait(0.5);
    const Ref<VideoItem> former = page().videoClips[0];
    screen.tap("Share");
    pageIsBack();
    waitFor("the new clip", [&] { return page().videoClips[0] != former; });
    const Ref<VideoItem> clip = page().videoClips[0];
    EXPECT_EQ(clip->collageInfo->borderColor, Gradient(UIColor::white()));
    EXPECT_TRUE(clip->isPhoto);
    EXPECT_EQ(clip->trimmedDuration().seconds(), 4) << "as long as before";
    screen.wait(0.5);
    screen.save("collage-clip-changed");
}

TEST_F(CollagePageTest, photosOfOtherFoldersStay) {
    newProject();
    screen.tap("Collage");
    screen.wait(0.6);
    screen.tap("Add photos");
    see("boat.jpg");
    screen.wait(0.5);
    const QTemporaryDir elsewhere;
    QStringList names;
    for (int i = 0; i < 10; ++i) {
        names.append(u"photo%1.jpg"_s.arg(i));
        ASSERT_TRUE(QFile::copy(pictures.path("tower.jpg"), elsewhere.filePath(names.back())));
    }
    const HomeFolder home(elsewhere.path());
    screen.tap("Other folders");
    screen.wait(0.5);
    for (const QString& name : names)
        screen.tap(name);
    screen.tap("Done");
    see("9 at most");
    screen.wait(0.5);
    screen.tap("OK");
    see("Replace photos");
    screen.wait(0.5);
    screen.tap(twoColumns);
    waitFor("the collage opens", [&] { return collage() != nullptr; });
    screen.wait(0.5);
    const auto last = [&] { return as<CollageMediaItemView>(screen.window().hitTest({330, 700})); };
    ASSERT_TRUE(last() && last()->media());
    const Ref<CollageInfoItem> photo = last()->media();
    screen.tap("Add photos");
    see("boat.jpg");
    screen.wait(0.5);
    screen.tap("boat.jpg");
    screen.tap("Add");
    const auto first = [&] { return as<CollageMediaItemView>(screen.window().hitTest({70, 200})); };
    waitFor("the boat", [&] { return first() && first()->media() && first()->media()->assetID; });
    screen.save("collage-other-folders");
    EXPECT_EQ(last()->media(), photo) << "the list of photos doesn't know it";
}

TEST_F(CollagePageTest, aFilmBelongsToASinglePage) {
    pictures.video("waves.mov", 1);
    newProject();
    editor()->project->addPage();
    screen.wait(0.5);
    screen.tap("Collage");
    screen.wait(0.6);
    screen.tap("Add photos");
    see("waves.mov");
    screen.wait(0.5);
    screen.save("collage-film-not-offered");
    screen.tap("boat.jpg");
    screen.tap("waves.mov");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("A video needs a project with a single page. Start a new one for it."));
    screen.save("collage-film-refused");
    screen.tap("OK");
    screen.wait(0.5);
    screen.tap("tower.jpg");
    screen.tap("Add");
    see("Replace photos");
    screen.wait(0.5);
    screen.tap("Back");
    screen.wait(0.6);
    editor()->project->removePage(0);
    screen.wait(0.5);
    openNewCollage("waves.mov");
    see("Pause");
    // A film that begins or stops leaves the buttons alone, and so the click that is under way.
    const Ref<UIView> share = screen.find(u"Share"_s);
    screen.tap("Pause");
    see("Play");
    EXPECT_EQ(screen.find(u"Share"_s), share);
    screen.tap("Share");
    screen.wait(0.5);
    screen.tap("Good");
    pageIsBack();
    ASSERT_TRUE(page().backgroundModel);
    const auto film = as<VideoItem>(page().backgroundModel->item.get());
    ASSERT_TRUE(film && film->collageInfo);
    screen.save("collage-film-page");
    page().restoreCanvas(CanvasType::canvas16x9, {});
    screen.wait(0.5);
    screen.openMenu({195, 380});
    screen.wait(0.5);
    screen.tap("Edit collage");
    waitFor("the collage opens", [&] { return collage() != nullptr; });
    EXPECT_NEAR(collage()->model->canvasSize.width / collage()->model->canvasSize.height, 16.0 / 9, 0.01);
    screen.tap("Back");
    pageIsBack();

    // Who has several clips by now may want one more.
    page().duplicateClip(0);
    screen.wait(0.5);
    const auto makeAnother = [&](const char* answer) {
        openNewCollage("waves.mov");
        screen.tap("Share");
        screen.wait(0.5);
        screen.tap("Good");
        see("This video has several clips");
        screen.wait(0.5);
        screen.save("collage-one-more");
        screen.tap(answer);
        pageIsBack();
    };
    makeAnother("Add one more");
    ASSERT_EQ(page().videoClips.size(), 3u);
    EXPECT_TRUE(page().videoClips.back()->collageInfo);
    makeAnother("Replace them all");
    EXPECT_EQ(page().videoClips.size(), 1u);
}
