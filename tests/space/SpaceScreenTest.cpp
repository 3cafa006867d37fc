/*
 * Plays a person who opens the room from the editor, adds photos and texts, places them and leaves
 * again. A new thing first rides along with the eye and gets a place of its own when "Place here"
 * is tapped, so most tests begin with open, an addition and that tap. Input goes through the
 * driven screen, while results are read from the scene nodes, the project's models and pictures of
 * the view. The waits between steps let animations and redrawing catch up before anything is read.
 */
#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/space/AREditorView.h"
#include "Vantile/space/AREditorViewController.h"
#include "Vantile/space/FocusSquare.h"
#include "Vantile/space/SCNPinView.h"
#include "Vantile/space/SCNPreviewView.h"
#include "Vantile/toolbars/EditToolbarController.h"
#include "platform/graphics/ImageData.h"
#include "platform/scene/SCNPlane.h"
#include "tests/editor/EditorTest.h"
#include "tests/support/difference.h"

#include <QDirIterator>

namespace {

// A person who puts things into a room.
class SpaceScreenTest : public EditorTest {
protected:
    // Follows the chain of presented controllers from the window's root, so the room is found even
    // while it presents a picker or tools itself. It returns null when no room is open; view,
    // things and node dereference the result and therefore need an open room.
    Ref<AREditorViewController> room() {
        for (Ref<UIViewController> each = screen.window().rootViewController(); each;
             each = each->presentedViewController())
            if (const auto found = as<AREditorViewController>(each)) return found;
        return nullptr;
    }
    AREditorView& view() { return *room()->editorView; }
    std::vector<Ref<EditorPreviewModel>> things() { return room()->project->currentModel->previewModels; }
    // The index counts the view's previews, while things() lists the project's models. The tests
    // use the same index for both.
    Ref<SCNPreviewView> node(int thing) { return view().node(view().previews->at(std::size_t(thing))); }
    // On the screen.
    CGPoint placeOf(int thing) {
        return view().arView->convertTo(nullptr, view().arView->projectPoint(node(thing)->worldPosition()));
    }

    // "Room" may lie outside the visible part of the toolbar, so the bar is scrolled until the
    // word shows, at most 12 times. The method returns void because ASSERT_TRUE needs that.
    void open() {
        for (int tries = 0; tries < 12 && !screen.shows("Room"); ++tries) {
            screen.wheel({195, 100}, {120, 0});
            screen.wait(0.3);
        }
        screen.tap("Room");
        screen.wait(1.5);
        ASSERT_TRUE(room());
    }
    // Leaves the new photo riding with the eye; the caller still has to tap "Place here". Waiting
    // for the picker to close matters, because taps would otherwise meet the picker instead of the
    // room.
    void addPhotoToRoom(const char* name) {
        screen.tap("Add");
        screen.wait(0.5);
        screen.tap("Photo");
        see(name);
        screen.wait(0.5);
        // One at a time, which is put down next.
        screen.tap(name);
        waitFor("the picker closes", [&] { return !room()->presentedViewController(); });
        screen.wait(0.5);
    }
};

} // namespace

TEST_F(SpaceScreenTest, thingsArePutIntoARoom) {
    open();
    screen.save("space-empty");
    EXPECT_FALSE(screen.shows("Done"));
    EXPECT_TRUE(screen.shows("Drag to look around, scroll to walk"));
    addPhotoToRoom("boat.jpg");
    screen.save("space-riding");
    ASSERT_EQ(things().size(), 1U);
    // Whatever fingers do now, it is the eye that moves.
    screen.drag({200, 300}, {0, 30});
    EXPECT_FALSE(screen.shows("Drag to look around, scroll to walk"));
    screen.tap("Place here");
    screen.wait(0.5);
    screen.save("space-placed");
    EXPECT_FALSE(screen.shows("Place here"));
    // A thing is put down where it rode, in the middle of the view, give or take 3 points.
    EXPECT_NEAR(distance(placeOf(0), view().arView->convertTo(nullptr, {195, 346})), 0, 3);

    // Down onto the floor.
    screen.drag(placeOf(0), {-60, 330});
    screen.wait(0.5);
    screen.save("space-floor");
    // The floor is the plane y = 0, and looking ahead goes along negative z. The drag down the
    // screen thus has to end on the floor, less than 1.8 ahead.
    EXPECT_NEAR(node(0)->worldPosition().y, 0, 1e-6);
    EXPECT_GT(node(0)->worldPosition().z, -1.8);
    const double width = node(0)->rootNode->scale().x;
    screen.pinch(placeOf(0), 4);
    // Each of the 4 pinch steps should enlarge by a tenth: 1.1 to the power of 4 is about 1.46,
    // compared with the width before.
    EXPECT_NEAR(node(0)->rootNode->scale().x / width, std::pow(1.1, 4), 0.15);
    screen.turn(placeOf(0), 5);
    screen.wait(0.5);
    // Five steps make about half a radian. The sign is dropped, so only the amount is checked and
    // not the direction.
    EXPECT_NEAR(std::abs(node(0)->rootNode->eulerAngles().y), 0.5, 0.1);
    screen.save("space-turned");

    // The eye turns and walks; things stay.
    const SCNVector3 place = node(0)->worldPosition();
    const auto eye = [&] { return view().arView->session->currentFrame()->camera->transform; };
    const CATransform3D first = eye();
    // This drag starts beside the photo, so it turns the eye; one that starts on the photo would
    // move the photo.
    screen.drag({330, 200}, {-80, 0});
    screen.wait(0.5);
    const CATransform3D turned = eye();
    EXPECT_NE(turned, first);
    screen.save("space-eye-turned");
    screen.type("www");
    screen.wait(1);
    // Walking forward lowers z, and the distance is measured from the turned eye, so that the turn
    // before does not count as walking.
    EXPECT_LT(translation(eye()).z, translation(turned).z - 0.1);
    screen.wheel({300, 200}, {0, -120});
    screen.wait(1);
    screen.save("space-walked");
    // Compared exactly: moving the eye must not touch the world position of a thing at all.
    EXPECT_EQ(node(0)->worldPosition(), place);
}

TEST_F(SpaceScreenTest, aShadowIsSeenHoweverFarItFalls) {
    open();
    addPhotoToRoom("boat.jpg");
    screen.tap("Place here");
    const auto thing = things().front();
    const auto settings = thing->additionalInfo.get();
    settings->shadowColor = Gradient(UIColor::black());
    settings->shadowOpacity = 1;
    // With no blur, the offset alone decides how much room the shadow needs.
    settings->shadowRadius = 0;
    settings->shadowOffset = CGSize{thing->baseImage->size().width, 0};
    settings->shadowEnabled = true;
    screen.wait(0.5);
    screen.save("space-far-shadow");
    // The photo stays in the middle.
    const auto surface = node(0)->rootNode->childNodes().front()->geometry();
    // The photo is 0.3 wide and its shadow falls one whole width to the side. The surface grows by
    // that on both sides, to 0.3 + 0.3 + 0.3 = 0.9, because growing on one side only would push
    // the photo off the middle.
    EXPECT_NEAR(surface->width(), 3 * 0.3, 0.01);
}

TEST_F(SpaceScreenTest, whatAHandDoesToAThingIsOneStep) {
    open();
    addPhotoToRoom("boat.jpg");
    screen.tap("Place here");
    screen.wait(0.5);
    // Place on the screen, size and yaw together, so that each of the three acts changes at least
    // one of the numbers.
    const auto state = [&] {
        return std::array{placeOf(0).x, placeOf(0).y, node(0)->rootNode->scale().x, node(0)->rootNode->eulerAngles().y};
    };
    // Holds one more entry than there are acts: states[0] is from before the first, and states[n]
    // from after the nth.
    std::vector states{state()};
    const std::function<void()> acts[]{[&] { screen.drag(placeOf(0), {-60, 330}); },
                                       [&] { screen.pinch(placeOf(0), 4); }, [&] { screen.turn(placeOf(0), 5); }};
    for (const auto& act : acts) {
        act();
        screen.wait(0.5);
        EXPECT_NE(state(), states.back());
        states.push_back(state());
    }
    const auto expect = [&](std::size_t step) {
        screen.wait(0.5);
        for (std::size_t i = 0; i < states[step].size(); ++i)
            EXPECT_NEAR(state()[i], states[step][i], 1e-3) << "after " << step << " acts";
    };
    // Undo visits the steps 2, 1 and 0, and redo then 1, 2 and 3. A gesture consists of many small
    // movements, but a single shortcut has to take back the whole of it; were each movement a step
    // of its own, the first comparison would already fail.
    for (std::size_t step = std::size(acts); step-- > 0;) {
        screen.shortcut('z');
        expect(step);
    }
    for (std::size_t step = 1; step <= std::size(acts); ++step) {
        screen.shortcut('z', true);
        expect(step);
    }
}

TEST_F(SpaceScreenTest, textsAreWrittenAndChangedInTheRoom) {
    open();
    screen.tap("Add");
    screen.wait(0.5);
    screen.save("space-add");
    screen.tap("Text");
    screen.wait(0.6);
    screen.tap("Inter");
    waitFor("the fonts close", [&] { return !room()->presentedViewController(); });
    screen.wait(0.3);
    screen.type("Hello");
    screen.wait(0.5);
    screen.save("space-typing");
    screen.tap("Done");
    screen.wait(0.6);
    screen.save("space-typed");
    ASSERT_EQ(things().size(), 1U);
    screen.tap("Place here");
    screen.wait(0.5);
    // A double tap on a placed text opens it for typing again, and the tap beside it further down
    // ends that without "Done".
    screen.doubleTap(placeOf(0));
    screen.wait(0.6);
    screen.save("space-typing-again");
    screen.type(" room");
    // Beside it.
    screen.tap({60, 600});
    screen.wait(0.6);
    screen.save("space-typed-again");
    EXPECT_TRUE(things()[0]->additionalInfo->currentText->contains("room"));
    // Turns the eye away from where it started, so that a reset by the tools would show in the
    // comparison at the end.
    screen.drag({330, 200}, {-40, 0});
    const auto eye = [&] { return view().arView->session->currentFrame()->camera->transform; };
    const CATransform3D before = eye();
    screen.pinch(placeOf(0), 12);
    screen.wait(0.5);
    screen.save("space-large");
    screen.tap("Color");
    screen.wait(0.8);
    screen.save("space-color");
    const auto tools = as<EditToolbarController>(room()->presentedViewController());
    ASSERT_TRUE(tools);
    // Glass and animation must be missing from the tools that a room offers.
    for (const ToolbarItems ofPages : {ToolbarItems::glass, ToolbarItems::animation})
        EXPECT_EQ(std::ranges::count(tools->availableControls(), ofPages), 0) << title(ofPages).toStdString();
    screen.press(UIKey::Code::escape);
    screen.wait(0.8);
    EXPECT_EQ(eye(), before) << "tools leave the eye where it is";
}

TEST_F(SpaceScreenTest, severalThingsFindTheirPlaces) {
    open();
    // Picked together, they ride together.
    for (const Qt::GlobalColor color : {Qt::red, Qt::blue}) {
        QImage picture(300, 300, QImage::Format_RGB32);
        picture.fill(color);
        const auto sticker = Sticker::withPicture(StickerKind::photo);
        sticker->serializedImageData = pngData(make<CGImage>(picture));
        // The models go straight into the project, without the picker, so that two of them are
        // riding at once.
        room()->project->currentModel->addModel(
            make<EditorPreviewModel>(sticker, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0.3, 0.3, 0.4, 0.3)));
    }
    screen.wait(0.5);
    // Each tap puts down one thing only, so two things need two taps.
    screen.tap("Place here");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("Place here")) << "the other one still rides";
    screen.save("space-next");
    screen.tap("Place here");
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Place here"));

    // What is locked lets fingers through.
    const CGPoint middle{195, 346};
    const auto front = view().previewNodeAt(middle);
    EXPECT_EQ(front, node(1)) << "the newer one lies in front";
    // A locked thing stays visible but is passed over when a point is looked up, so the thing
    // behind it is found.
    front->preview->model->additionalInfo->isLocked = true;
    EXPECT_EQ(view().previewNodeAt(middle), node(0));
    // Hiding the front one leaves the other in plain sight for the looks that are tried below.
    front->preview->model->additionalInfo->isHidden = true;
    screen.wait(0.2);
    screen.save("space-hidden");

    // The model itself is kept, because indices shift when a thing is deleted and brought back.
    const auto changed = node(0)->preview->model;
    ItemAdditionalInfo& look = *changed->additionalInfo.get();
    look.outlineColor = Gradient(UIColor(0, 1, 0));
    look.outlineSize = 0.5;
    look.outlineEnabled = true;
    screen.wait(0.2);
    screen.save("space-outlined");
    const QImage outlined = screen.picture(1);
    int green = 0;
    // Walks along the pixel row through the middle of the thing and counts pure green only, so
    // blended edge pixels do not help. The picture itself is red or blue, hence any green belongs
    // to the outline.
    for (int x = 0; x < outlined.width(); ++x)
        green += outlined.pixelColor(x, int(placeOf(0).y)) == QColor(Qt::green);
    EXPECT_GT(green, 2) << "it lies beyond the picture";
    look.outlineEnabled = false;
    changed->additionalInfo->cornerRadius = 0.5;
    screen.wait(0.2);
    screen.save("space-corners");
    using Mode = CompositionFilterInfo::CompositionType;
    changed->additionalInfo->compositionFilter = make<CompositionFilterInfo>(Mode::multiplyBlendMode);
    screen.wait(0.2);
    screen.save("space-multiplied");
    // Backspace acts on the selected thing, so it is tapped first. Its place is noted before it
    // goes.
    screen.tap(placeOf(0));
    const CGPoint place = placeOf(0);
    screen.press(UIKey::Code::backspace);
    screen.wait(0.3);
    EXPECT_EQ(things().size(), 1U);
    screen.shortcut('z');
    screen.wait(0.3);
    ASSERT_EQ(things().size(), 2U);
    // Undo returns the thing to its place in the room and does not let it ride again.
    EXPECT_FALSE(screen.shows("Place here"));
    // The index after undo is looked up by the model and not taken for granted.
    const int back = things()[0] == changed ? 0 : 1;
    EXPECT_LT(distance(placeOf(back), place), 1) << "it comes back to where it was";
}

TEST_F(SpaceScreenTest, thingsInARoomAreNotLostByAKey) {
    const char* question = "Your changes are not saved yet.";
    const auto isOpen = [&] { return room() != nullptr; };
    open();
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    ASSERT_FALSE(isOpen()) << "nobody is asked about an empty one";
    open();
    addPhotoToRoom("boat.jpg");
    screen.tap("Place here");
    screen.wait(0.5);
    // The room has to fill a wide window as well. The narrow size is restored before the test goes
    // on.
    screen.resize({1366, 768});
    screen.wait(0.5);
    screen.save("space-wide", 1);
    EXPECT_EQ(view().bounds().height(), 768);
    screen.resize({390, 844});
    // The first presses may only end a selection, so Escape is repeated until the question
    // appears, three times at most.
    for (int i = 0; i < 3 && !screen.shows(question); ++i) {
        screen.press(UIKey::Code::escape); // the thing is left first
        screen.wait(0.5);
    }
    ASSERT_TRUE(screen.shows(question));
    screen.save("space-left");
    screen.tap("Cancel");
    screen.wait(0.5);
    // Ending the program is refused as well and raises the question again, which the next Cancel
    // puts away.
    EXPECT_FALSE(screen.window().programMayEnd());
    screen.wait(0.5);
    screen.tap("Cancel");
    screen.wait(0.5);
    screen.tap("Close");
    screen.wait(0.5);
    screen.tap("Discard changes");
    screen.wait(1);
    EXPECT_FALSE(isOpen());
}

TEST_F(SpaceScreenTest, theRoomIsLeftAsAPictureAndAFilm) {
    open();
    // Takes the view without its controls at one pixel per point and shows them again afterwards.
    // The fixed pixel format makes two such pictures comparable.
    const auto taken = [&] {
        view().setHidesInternalControls(true);
        screen.wait(0.2);
        const QImage picture = view().arView->picture(1).convertToFormat(QImage::Format_RGB32);
        view().setHidesInternalControls(false);
        return picture;
    };
    const QImage emptyRoom = taken();
    addPhotoToRoom("boat.jpg");
    EXPECT_GT(difference(taken(), emptyRoom), 1) << "what has no place yet is seen, so it is in the picture, too";
    screen.tap("Place here");
    screen.wait(1);
    const CGPoint photoWord{80, 795}, shutter{195, 795};
    screen.tap(photoWord);
    screen.wait(0.3);
    screen.save("space-photo-mode");
    screen.tap(shutter);
    waitFor("the photo is made", [&] { return screen.shows("Save"); });
    screen.wait(0.6);
    screen.save("space-photo");
    // It outlives the program, for whoever has it from there.
    QDirIterator made(FileManager::documentDirectory().toLocalFile(), {"Room.jpg"}, QDir::Files,
                      QDirIterator::Subdirectories);
    // The picture is looked for on disk, in the documents or any folder below, and is loaded
    // before its screen closes.
    const QImage photo(made.next());
    screen.tap("Close");
    screen.wait(0.8);
    // The signs are back, and nothing is selected.
    EXPECT_FALSE(view().focusedPreview->preview);
    view().setHidesInternalControls(true);
    screen.wait(0.2);
    // JPEG loses a little, so the saved photo only has to come close to what the view shows now,
    // with its controls hidden again.
    EXPECT_LT(difference(photo.convertToFormat(QImage::Format_RGB32),
                         view().arView->picture(2).convertToFormat(QImage::Format_RGB32)),
              1.5);
    view().setHidesInternalControls(false);

    screen.tap("Video");
    screen.tap(shutter);
    screen.wait(0.5);
    screen.save("space-recording");
    EXPECT_FALSE(screen.shows("Drag to look around, scroll to walk"));
    // The eye can still be turned while a film is being recorded.
    screen.drag({330, 200}, {-80, 0});
    screen.wait(0.5);
    EXPECT_TRUE(view().focusSquare->isOwnHidden()) << "signs belong in no film";
    screen.tap(shutter);
    waitFor("the film is made", [&] { return screen.shows("Save"); });
    screen.wait(1);
    screen.save("space-film");
    screen.tap("Close");
    screen.wait(0.8);
    screen.save("space-after");

    // The mode is still video, so this tap starts another film. Escape ends it and leads to the
    // same screen as the shutter, so the film is not thrown away.
    screen.tap(shutter);
    screen.wait(0.5);
    screen.press(UIKey::Code::escape);
    waitFor("the film that a key has ended", [&] { return screen.shows("Save"); });
    screen.tap("Close");
    screen.wait(0.8);
    // Unlike after Escape in thingsInARoomAreNotLostByAKey, no question has to be answered before
    // the room closes.
    screen.tap("Close");
    waitFor("the room closes", [&] { return !room(); });
}

TEST_F(SpaceScreenTest, anotherPhotoIsAnotherRoom) {
    open();
    addPhotoToRoom("boat.jpg");
    screen.tap("Place here");
    screen.wait(0.5);
    screen.tap("A photo of your own room");
    screen.wait(0.5);
    see("tower.jpg");
    screen.wait(0.5);
    screen.tap("tower.jpg");
    waitFor("the picker closes", [&] { return !room()->presentedViewController(); });
    screen.wait(1);
    screen.save("space-own-room");
    // The width of 300 tells that the session has taken the new photo, and the thing placed before
    // must still be visible in it.
    EXPECT_EQ(view().arView->session->room()->photo->width(), 300);
    EXPECT_FALSE(node(0)->isHidden());
}
