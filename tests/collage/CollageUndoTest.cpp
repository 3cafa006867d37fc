#include "tests/collage/CollageScreen.h"

#include <random>

namespace {

// Of the collage, at the phone's size.
QImage collageIn(ScreenDriver& screen) {
    return screen.picture(1).copy(8, 175, 374, 468).convertToFormat(QImage::Format_RGB32);
}

bool isAlike(const QImage& a, const QImage& b) {
    int different = 0;
    for (int y = 0; y < a.height(); ++y) {
        for (int x = 0; x < a.width(); ++x) {
            const QColor one = a.pixelColor(x, y), other = b.pixelColor(x, y);
            different += std::abs(one.red() - other.red()) + std::abs(one.blue() - other.blue()) > 12;
        }
    }
    return different < 20;
}

// What is in the cells, how it lies there, and what that looks like.
struct Seen {
    std::vector<CollageCanvasView::Content> cells;
    QImage picture;

    explicit Seen(ScreenDriver& screen)
        : picture(collageIn(screen)) {
        const UIView* view = screen.window().hitTest({100, 400}).get();
        while (view && !dynamic_cast<const CollageCanvasView*>(view))
            view = view->superview();
        if (view) cells = static_cast<const CollageCanvasView*>(view)->contents();
    }
    bool operator==(const Seen& other) const { return cells == other.cells && isAlike(picture, other.picture); }
};

} // namespace

TEST_F(CollageScreen, everyActIsOneStepBackAndForth) {
    open();
    pick("Add photos", {"kite.jpg", "lake.jpg", "sun.jpg"});
    see("Replace photos");
    screen.wait(0.5);
    screen.tap({100, 200});
    screen.wait(1);
    ASSERT_TRUE(editor());
    const auto choose = [&](CGPoint cell, const char* entry) {
        screen.tap(cell);
        screen.tap(entry);
        screen.wait(0.5);
    };
    const auto color = [&](const char* name) {
        screen.tap("Line color");
        screen.tap(name);
    };
    std::mt19937 chance(7);
    const auto any = [&](int count) { return int(chance() % unsigned(count)); };
    const CGPoint cells[] = {{100, 400}, {290, 250}, {290, 520}};
    const std::function<void(CGPoint)> acts[] = {
        [&](CGPoint cell) { screen.drag(cell, {40.0 - any(80), 40.0 - any(80)}); },
        [&](CGPoint cell) { screen.pinch(cell, 2 + any(3)); },
        [&](CGPoint cell) { choose(cell, "Black and white"); },
        [&](CGPoint cell) { choose(cell, "Fit every photo like this"); },
        [&](CGPoint) { screen.tap("Corners"); },
        [&](CGPoint) { color(any(2) ? "White" : "Black"); },
        [&](CGPoint) {
            screen.tap("Line width");
            screen.drag(screen.placeOf("Line width") + CGPoint(-28, -50), {30.0 + any(40), 0});
            screen.press(UIKey::Code::escape); // closes the slider only
        },
        [&](CGPoint) {
            screen.tap("Shuffle");
            screen.tap("Yes");
            screen.wait(0.5);
        },
        [&](CGPoint cell) { choose(cell, "Use in every cell"); },
    };
    std::vector<Seen> seen{Seen(screen)};
    for (int i = 0; i < 25; ++i) {
        // At the end, all photos are the same.
        const int act = i < 8 ? i : i < 24 ? any(8) : 8;
        acts[act](cells[any(3)]);
        screen.wait(3); // for what only tells of it
        waitFor("the collage is free again", [&] { return !Seen(screen).cells.empty(); });
        screen.wait(0.5);
        const Seen now(screen);
        // One that changes nothing is no step.
        if (!(now == seen.back())) seen.push_back(now);
    }
    ASSERT_GT(seen.size(), 15U);
    for (std::size_t i = seen.size() - 1; i-- > 0;) {
        screen.shortcut('z');
        screen.wait(0.5);
        ASSERT_TRUE(Seen(screen) == seen[i]) << "back to " << i;
    }
    EXPECT_TRUE(screen.window().programMayEnd()) << "nothing is left to lose";
    EXPECT_TRUE(screen.shows("Shuffle"));
    for (std::size_t i = 1; i < seen.size(); ++i) {
        screen.tap("Redo");
        screen.wait(0.5);
        ASSERT_TRUE(Seen(screen) == seen[i]) << "forth to " << i;
    }
}

TEST_F(CollageScreen, photosHaveOtherPlacesOnceTheyAreShuffled) {
    beginCollage();
    for (int i = 0; i < 8; ++i) {
        const Seen before(screen);
        screen.tap("Shuffle");
        screen.tap("Yes");
        screen.wait(0.5);
        EXPECT_FALSE(Seen(screen) == before);
    }
}

TEST_F(CollageScreen, aPressBesideTheThumbBelongsToTheDrag) {
    beginCollage();
    screen.tap("Line width");
    const Seen before(screen);
    const CGPoint beside = screen.placeOf("Line width") + CGPoint(40, -50);
    for (const bool isGivenUp : {true, false}) {
        screen.touchDown(beside);
        screen.moveTo(beside + CGPoint{30, 0});
        if (isGivenUp) screen.press(UIKey::Code::escape);
        screen.touchUp();
        EXPECT_EQ(Seen(screen) == before, isGivenUp);
    }
    screen.shortcut('z');
    screen.wait(0.5);
    EXPECT_TRUE(Seen(screen) == before);
    EXPECT_TRUE(screen.window().programMayEnd()) << "there is no other step";
}

TEST_F(CollageScreen, aSecondReturnOpensNoSecondCollage) {
    open();
    for (int stop = 0; stop < 20 && !as<UICollectionView>(screen.window().firstResponder()); ++stop)
        screen.press(UIKey::Code::tab);
    screen.window().sendKey({.code = UIKey::Code::enter});
    screen.window().sendKey({.code = UIKey::Code::enter});
    screen.wait(1.5);
    ASSERT_TRUE(editor());
    screen.press(UIKey::Code::escape);
    screen.wait(1.5);
    EXPECT_EQ(screens->topViewController(), layouts);
}

TEST_F(CollageScreen, whoHasChangedSomethingIsAskedBeforeItGoes) {
    const char* question = "Your changes are not saved yet.";
    open();
    pick("Add photos", {"kite.jpg", "lake.jpg"});
    see("Replace photos");
    screen.wait(0.5);
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"Esc", [&] { screen.press(UIKey::Code::escape); }},
        {"Back", [&] { screen.tap("Back"); }},
    };
    for (const auto& [name, leave] : ways) {
        for (const bool hasChanges : {false, true}) {
            screen.tap(twoColumns);
            screen.wait(1);
            ASSERT_TRUE(editor()) << name;
            screen.touchDown({100, 400});
            for (const double way : {10, 20, 30})
                screen.moveTo({100 + way, 400});
            if (!hasChanges) screen.press(UIKey::Code::escape);
            screen.touchUp();
            screen.wait(0.5);
            EXPECT_EQ(screen.window().programMayEnd(), !hasChanges);
            if (hasChanges) {
                see(question);
                screen.tap("Cancel");
            }
            leave();
            screen.wait(1);
            ASSERT_EQ(screen.shows(question), hasChanges) << name;
            if (hasChanges) screen.tap("Discard changes");
            screen.wait(1);
            EXPECT_FALSE(editor()) << name;
        }
    }

    // A photo that is handed over meanwhile opens above it.
    screen.tap(twoColumns);
    screen.wait(1);
    screen.drag({100, 400}, {30, 0});
    const auto above = make<UIViewController>();
    above->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    editor()->present(above, false);
    EXPECT_FALSE(screen.window().programMayEnd());
    see("This is about your collage, which lies below.");
}

TEST_F(CollageScreen, aWindowThatChangesItsSizeKeepsADragUnderWay) {
    beginCollage();
    const QImage before = collageIn(screen);
    screen.touchDown({100, 400});
    screen.moveTo({100, 420});
    screen.moveTo({100, 440});
    screen.resize({1366, 768});
    screen.moveTo({600, 400});
    screen.save("collage-resized", 1);
    screen.resize({390, 844});
    screen.moveTo({100, 460});
    screen.touchUp();
    screen.wait(0.5);
    const QImage moved = collageIn(screen);
    EXPECT_FALSE(isAlike(moved, before));
    screen.resize({1920, 1080});
    screen.wait(0.5);
    screen.resize({390, 844});
    screen.wait(0.5);
    EXPECT_TRUE(isAlike(collageIn(screen), moved));
    screen.tap("Undo");
    EXPECT_TRUE(isAlike(collageIn(screen), before));
}

TEST_F(CollageScreen, whoTakesBackAPhotoThatIsStillReadLosesNothingElse) {
    pictures.photo("large.jpg", {7000, 5000}, "seagreen");
    const CGPoint cell{60, 250};
    const std::pair<const char*, std::function<void()>> acts[] = {
        {"another photo",
         [&] {
             screen.tap(cell);
             screen.tap("Replace photo");
             see("large.jpg");
             screen.wait(0.5);
             screen.tap("large.jpg");
             while (screens->presentedViewController())
                 screen.wait(0.02);
         }},
        {"in grey",
         [&] {
             screen.tap(cell);
             screen.tap("Black and white");
         }},
    };
    const CGPoint beside{290, 250};
    for (const auto& [name, act] : acts) {
        SCOPED_TRACE(name);
        beginCollage();
        screen.drag(cell, {40, 0});
        const auto seen = [&] { return as<CollageMediaItemView>(screen.window().hitTest(cell)); };
        const auto photo = seen()->media();
        const auto place = seen()->transform();
        act();
        screen.shortcut('z');
        const UIView* canvas = seen().get();
        while (!dynamic_cast<const CollageCanvasView*>(canvas))
            canvas = canvas->superview();
        waitFor("what is read", [&] { return static_cast<const CollageCanvasView*>(canvas)->isComplete(); });
        screen.wait(0.5);
        EXPECT_EQ(seen()->media(), photo);
        EXPECT_EQ(seen()->transform(), place);
        screen.shortcut('y');
        screen.wait(0.5);
        EXPECT_NE(seen()->media(), photo);
        screen.shortcut('z');
        screen.wait(0.5);

        // What was done meanwhile goes first.
        const auto neighbour = as<CollageMediaItemView>(screen.window().hitTest(beside));
        const auto former = neighbour->transform();
        act();
        screen.drag(beside, {40, 0});
        ASSERT_NE(neighbour->transform(), former);
        // On a quick computer it was read before the hand was done.
        if (seen()->media() != photo) continue;
        screen.shortcut('z');
        EXPECT_EQ(neighbour->transform(), former);
        waitFor("the photo", [&] { return seen() && seen()->media() != photo; });
    }
}

TEST_F(CollageScreen, whatIsDoneWhilePhotosAreReadIsNotLeftWithoutAQuestion) {
    const char* question = "Your changes are not saved yet.";
    pictures.photo("large.jpg", {7000, 5000}, "seagreen");
    const auto stored = make<CollageInfo>();
    stored->collageTemplateID = CollagesDataManager::shared()->categories.get().front().collages.front();
    stored->canvasSize = {1080, 1350};
    stored->borderColor = Gradient(UIColor::black());
    stored->transforms.resize(1);
    stored->items.push_back(make<CollageInfoItem>());
    stored->items.back()->fileName = u"large.jpg"_s;
    stored->items.back()->projectURL = QUrl::fromLocalFile(pictures.path({}));
    const auto open = [&] {
        screens = CollageScreenController::stack(make<CollageVC>(stored));
        const auto root = make<UIViewController>();
        screen.window().setRootViewController(root);
        root->present(screens, false);
        screen.wait(0.1);
    };
    const auto isRead = [&] {
        const auto cell = as<CollageMediaItemView>(screen.window().hitTest({60, 250}));
        return cell && cell->media();
    };
    const auto isAsked = [&] { return !screen.window().programMayEnd() && screen.shows(question); };

    open();
    ASSERT_FALSE(isRead());
    EXPECT_FALSE(isAsked()) << "nothing was done";
    screen.tap("Corners");
    waitFor("the photo", isRead);
    EXPECT_TRUE(isAsked());
    screen.tap("Cancel");
    screen.shortcut('z');
    screen.wait(0.5);
    EXPECT_TRUE(isRead());
    EXPECT_FALSE(isAsked()) << "that was the only step";

    screen.tap({60, 250});
    screen.tap("Black and white");
    EXPECT_TRUE(isAsked());
}

TEST_F(CollageScreen, whatIsMovedWhileThePictureIsMadeIsNotInIt) {
    beginCollage();
    screen.tap("Share");
    screen.wait(0.5);
    screen.tap("Save to Pictures");
    screen.drag({60, 250}, {40, 0});
    waitFor("the picture is saved", [&] { return !pictures.saved().isEmpty(); });
    screen.wait(0.5);
    EXPECT_FALSE(screen.window().programMayEnd()) << "the move is not saved yet";
}

TEST_F(CollageScreen, ofTwoPhotosForOneCellTheLastIsMeant) {
    pictures.photo("large.jpg", {7000, 5000}, "seagreen");
    beginCollage();
    const auto replace = [&](const char* name) {
        screen.tap({60, 250});
        screen.tap("Replace photo");
        see(name);
        screen.tap(name);
        while (screens->presentedViewController())
            screen.wait(0.02);
    };
    const auto size = [&] {
        const auto cell = as<CollageMediaItemView>(screen.window().hitTest({60, 250}));
        return cell && cell->media() ? cell->media()->mediaSize() : CGSize();
    };
    replace("large.jpg");
    replace("sun.jpg");
    waitFor("the small one", [&] { return size() == CGSize(400, 300); });
    screen.until([] { return false; }, 1.5);
    EXPECT_EQ(size(), CGSize(400, 300));
}
