#include "Vantile/canvas/PreviewGroupView.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UndoManager.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"
#include "tests/canvas/CanvasScreen.h"

#include <random>

using Phase = UITouch::Phase;

namespace {

// Where everything is, in whole points and degrees.
QStringList places(const CanvasScreen& screen) {
    QStringList result;
    for (const auto& model : screen.page().previewModels.get()) {
        const CGPoint middle = screen.middle(*model);
        const std::array<double, 4> numbers{middle.x, middle.y, screen.angle(*model), screen.size(*model) * 100};
        QStringList texts{model->id};
        for (const double number : numbers)
            texts.append(QString::number(std::lround(number)));
        result.append(texts.join(u' '));
    }
    result.sort();
    return result;
}

void doSomething(CanvasScreen& screen, std::mt19937& random) {
    const auto number = [&](int from, int to) { return std::uniform_int_distribution(from, to)(random); };
    const CGPoint place = screen.at(number(0, 360), number(0, 640));
    switch (number(0, 6)) {
    case 0:
        screen.tap(place);
        break;
    case 1:
        screen.pinch(place, number(-2, 2), number(0, 3) == 0);
        break;
    case 2:
        screen.turn(place, number(-4, 4), number(0, 3) == 0);
        break;
    case 3:
        screen.drag(place, screen.at(180, 640) - place);
        break;
    case 4:
        screen.dragWithMiddleButton(place, {double(number(-40, 40)), double(number(-40, 40))});
        break;
    default:
        screen.drag(place, {double(number(-90, 90)), double(number(-90, 90))});
    }
    screen.wait(0.4);
}

} // namespace

TEST(GesturesTest, aDragMovesAnItemAsOneStepOfUndo) {
    CanvasScreen screen;
    const auto below = screen.addSquare({100, 200}), item = screen.addSquare({120, 220});
    screen.drag(screen.at(120, 220), {57, 83});
    EXPECT_AT(screen.middle(*item), (CGPoint{177, 303}));
    EXPECT_AT(screen.middle(*below), (CGPoint{100, 200}));
    EXPECT_EQ(screen.selected(), item->id);
    EXPECT_TRUE(screen.view(*item)->showOutline());

    const auto undo = screen.canvas->undoManager();
    undo->undo();
    EXPECT_AT(screen.middle(*item), (CGPoint{120, 220}));
    EXPECT_FALSE(undo->canUndo());
    undo->redo();
    EXPECT_AT(screen.middle(*item), (CGPoint{177, 303}));
}

TEST(GesturesTest, whatIsPutBackWhereItLayLeavesNoStepOfUndo) {
    CanvasScreen screen;
    const auto item = screen.addSquare({120, 220}), other = screen.addSquare({250, 500});
    const auto undo = screen.canvas->undoManager();
    const auto dragThereAndBack = [&](CGPoint place) {
        screen.touchDown(screen.at(place));
        for (const CGPoint way : {CGPoint(13, 7), CGPoint(57, 83), CGPoint(31, 19), CGPoint()})
            screen.moveTo(screen.at(place + way));
        screen.touchUp();
        screen.wait(0.4);
    };
    dragThereAndBack({120, 220});
    EXPECT_AT(screen.middle(*item), (CGPoint{120, 220}));
    EXPECT_FALSE(undo->canUndo());

    screen.group({item, other});
    screen.forgetUndo();
    dragThereAndBack({250, 500});
    EXPECT_FALSE(undo->canUndo()) << "as a folder";
    screen.drag(screen.at(250, 500), {0, 40});
    EXPECT_TRUE(undo->canUndo());
}

TEST(GesturesTest, whatIsDraggedAwayStaysWithinReach) {
    CanvasScreen screen;
    const auto item = screen.addSquare({120, 220});
    for (const CGPoint way : {CGPoint(-500, 0), CGPoint(0, -600), CGPoint(700, 0)}) {
        screen.drag(screen.middle(*item) + screen.at(0, 0), way);
        screen.wait(0.5);
        const Ref<PreviewView> view = screen.view(*item);
        const CGRect seen = view->convertTo(screen.canvas.get(), view->bounds()).intersection(screen.canvas->bounds());
        EXPECT_GE(std::min(seen.width(), seen.height()), 23.9) << way.x << ", " << way.y;
        screen.canvas->undoManager()->undo();
        EXPECT_AT(screen.middle(*item), (CGPoint{120, 220})) << "all in one step";
    }
    // From close by, a part of the page is out of sight.
    screen.canvas->canvasTransform = CGAffineTransform::scale(4, 4);
    const Ref<PreviewView> view = screen.view(*item);
    const CGPoint seen = view->convertTo(nullptr, CGPoint{view->bounds().midX(), view->bounds().midY()});
    screen.canvas->canvasTransform = screen.canvas->canvasTransform->concatenating(
        CGAffineTransform::translation(screen.at(180, 320).x - seen.x, screen.at(180, 320).y - seen.y));
    screen.drag(screen.at(180, 320), {480, 0});
    screen.wait(0.5);
    EXPECT_AT(screen.middle(*item), (CGPoint{240, 220}));
}

TEST(GesturesTest, tapsFindWhatIsSeen) {
    CanvasScreen screen;
    const auto behind = screen.addSquare({40, 40}, 40);
    const auto ring = screen.add(screen.ring(), {100, 100}, 160);
    const auto locked = screen.addSquare({300, 500});
    locked->additionalInfo->isLocked = true;
    const auto small = screen.addSquare({100, 400}, 40);

    const QString none;
    struct Case {
        const char* what;
        CGPoint place;
        QString found;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"the band of the ring", {100, 34}, ring->id},
             {"its clear corner, where another shows through", {30, 30}, behind->id},
             {"its middle, though clear", {100, 100}, ring->id},
             {"8 points beside", {100, 428}, small->id},
             {"12 points beside", {100, 432}, none},
             {"locked", {300, 500}, none},
             {"the page", {250, 250}, none},
         }) {
        screen.tap(screen.at(each.place));
        screen.wait(0.2);
        EXPECT_EQ(screen.selected().value_or(none), each.found) << each.what;
        EXPECT_EQ(screen.shows(localized("viewer.tip_locked")), qstrcmp(each.what, "locked") == 0) << each.what;
        screen.wait(0.5);
    }
    screen.drag(screen.at(100, 460), {0, 30});
    EXPECT_AT(screen.middle(*small), (CGPoint{100, 430})) << "a drag reaches 50 points";
}

TEST(GesturesTest, twoTapsOpenAnItem) {
    CanvasScreen screen;
    const auto item = screen.addSquare({100, 200});
    screen.doubleTap(screen.at(100, 200));
    EXPECT_EQ(screen.listener->log.join(u' '), "edit");
    EXPECT_EQ(screen.canvas->focusedPreview->status, FocusInfoOptions::selected | FocusInfoOptions::editing);
    screen.canvas->removeTemplate();
    EXPECT_EQ(screen.canvas->focusedPreview->status, FocusInfoOptions::selected);
}

TEST(GesturesTest, twoFingersSizeAndTurn) {
    CanvasScreen screen;
    const auto item = screen.addSquare({180, 320});
    screen.pinch(screen.at(180, 320), 3);
    EXPECT_NEAR(screen.size(*item), 1.331, 0.001);
    screen.turn(screen.at(180, 320), 5);
    EXPECT_NEAR(screen.angle(*item), 30, 0.01);
    EXPECT_AT(screen.middle(*item), (CGPoint{180, 320}));

    // Fingers that do all of it at once.
    const auto other = screen.addSquare({100, 250}, 40);
    double time = screen.clock().mediaTime();
    const auto send = [&](Phase phase, CGPoint one, CGPoint two) {
        screen.window().sendTouches({{1, phase, screen.at(one)}, {2, phase, screen.at(two)}}, time += 0.02);
        screen.clock().advance(0.02);
    };
    send(Phase::began, {50, 250}, {150, 250});
    for (int way = 5; way <= 100; way += 5)
        send(Phase::moved, {50 + way / 2.0, 250 - way / 2.0}, {150.0 + way, 250.0 + way});
    send(Phase::ended, {100, 200}, {250, 350});
    EXPECT_NEAR(screen.size(*other), std::hypot(150, 150) / 100, 0.02);
    EXPECT_NEAR(screen.angle(*other), 45, 1);
    EXPECT_LT(distance(screen.middle(*other), {175, 275}), 1);
    screen.canvas->undoManager()->undo();
    EXPECT_EQ(screen.size(*other), 1);
    EXPECT_EQ(screen.angle(*other), 0);
    EXPECT_AT(screen.middle(*other), (CGPoint{100, 250}));
    EXPECT_FALSE(screen.canvas->undoManager()->canUndo());
}

TEST(GesturesTest, aCornerSizesAndTheRingAroundItTurns) {
    CanvasScreen screen;
    const auto item = screen.addSquare({180, 320});
    screen.tap(screen.at(180, 320));
    screen.wait(0.5);
    screen.save("canvas-selected");
    screen.drag(screen.at(220, 360), {60, 10});
    EXPECT_NEAR(screen.size(*item), std::hypot(100, 50) / std::hypot(40, 40), 0.05);
    EXPECT_EQ(screen.angle(*item), 0) << "wherever the finger goes";
    screen.canvas->undoManager()->undo();
    EXPECT_EQ(screen.size(*item), 1);

    screen.drag(screen.at(240, 380), {-120, 0}, 0.6);
    EXPECT_NEAR(screen.angle(*item), 90, 3);
    EXPECT_EQ(screen.size(*item), 1) << "at any distance";
    EXPECT_AT(screen.middle(*item), (CGPoint{180, 320}));
    screen.canvas->undoManager()->undo();
    EXPECT_EQ(screen.angle(*item), 0);

    screen.drag(screen.at(196, 336), {50, 50});
    EXPECT_AT(screen.middle(*item), (CGPoint{230, 370})) << "most of the item is there to move it";
}

TEST(GesturesTest, threeFingersMoveAndSizeTheWholeCanvas) {
    CanvasScreen screen;
    const auto item = screen.addSquare({180, 320});
    screen.tap(screen.at(180, 320));
    screen.pinch(screen.at(180, 320), 4, true);
    screen.dragWithMiddleButton(screen.at(180, 320), {30, -20}, true);
    const CGAffineTransform& seen = screen.canvas->canvasTransform;
    EXPECT_NEAR(seen.a, 1.4641, 0.001);
    EXPECT_NEAR(seen.tx, 30, 0.01);
    EXPECT_NEAR(seen.ty, -20, 0.01);
    EXPECT_AT(screen.middle(*item), (CGPoint{180, 320}));
    EXPECT_EQ(screen.size(*item), 1);
    EXPECT_FALSE(screen.selected());
    screen.save("canvas-zoomed");

    // A finger goes as far on the screen as the item.
    screen.drag(screen.at(210, 300), {-14.641, 29.282});
    EXPECT_AT(screen.middle(*item), (CGPoint{170, 340}));

    // A new item that comes into sight leaves the canvas alone, another one brings the whole page back.
    screen.page().select(screen.addSquare({180, 320})->id);
    EXPECT_FALSE(seen.isIdentity());
    screen.dragWithMiddleButton(screen.at(180, 320), {300, 0}, true);
    screen.page().select(screen.addSquare({180, 320})->id);
    EXPECT_TRUE(seen.isIdentity());
}

TEST(GesturesTest, itemsAreThrownAwayAtTheLowerEnd) {
    CanvasScreen screen;
    const auto item = screen.addSquare({180, 320}), other = screen.addSquare({60, 60});
    const CGPoint bin{180, 640};
    screen.touchDown(screen.at(180, 320));
    screen.wait(0.1);
    const auto drag = [&](CGPoint to) {
        for (int step = 1; step <= 8; ++step) {
            screen.moveTo(screen.at(CGPoint{180, 320} + (to - CGPoint{180, 320}) * (step / 8.0)));
            screen.wait(0.05);
        }
    };
    drag(bin);
    screen.wait(0.4);
    screen.save("canvas-delete-zone");
    EXPECT_NEAR(screen.size(*item), 0.25, 0.001);
    EXPECT_AT(screen.middle(*item), bin);
    screen.moveTo(screen.at(180, 500));
    EXPECT_NEAR(screen.size(*item), 1, 0.001) << "it may be taken back";
    screen.moveTo(screen.at(bin));
    screen.touchUp();
    EXPECT_EQ(screen.page().previewModels.get(), (std::vector{other}));
    EXPECT_FALSE(screen.selected());

    screen.canvas->undoManager()->undo();
    ASSERT_EQ(screen.page().previewModels->size(), 2);
    const auto restored = screen.page().previewModels->front();
    EXPECT_AT(screen.middle(*restored), (CGPoint{180, 320}));
    EXPECT_NEAR(screen.size(*restored), 1, 0.001);
    EXPECT_FALSE(screen.canvas->undoManager()->canUndo());

    // The page records again what comes next.
    screen.forgetUndo();
    screen.drag(screen.at(60, 60), {30, 0});
    screen.canvas->undoManager()->undo();
    EXPECT_AT(screen.middle(*other), (CGPoint{60, 60}));
}

TEST(GesturesTest, fingersThatTurnToTheCanvasTakeTheItemOutOfTheBin) {
    CanvasScreen screen;
    const auto item = screen.addSquare({180, 320}), other = screen.addSquare({60, 60});
    const CGPoint bin = screen.at(180, 640);
    screen.walk({180, 320}, {0, 40}, 8);
    EXPECT_NEAR(screen.size(*item), 0.25, 0.001);
    const auto send = [&](Phase phase) {
        screen.window().sendTouches({{1, phase, bin - CGPoint{80, 0}}, {2, phase, bin + CGPoint{80, 0}}},
                                    screen.clock().mediaTime());
    };
    send(Phase::began);
    EXPECT_NEAR(screen.size(*item), 1, 0.001);
    send(Phase::ended);
    screen.touchUp();
    screen.drag(screen.at(60, 60), {30, 0});
    EXPECT_EQ(screen.size(*other), 1);
    EXPECT_EQ(screen.page().previewModels->size(), 2);
}

TEST(GesturesTest, aSecondFingerThatOnlyRestsLeavesTheDragItsEnd) {
    CanvasScreen screen;
    screen.addSquare({180, 320});
    screen.walk({180, 320}, {0, 10}, 8);
    const auto send = [&](Phase phase) {
        screen.window().sendTouches({{1, phase, screen.at(60, 60)}}, screen.clock().mediaTime());
    };
    send(Phase::began);
    send(Phase::ended);
    screen.touchUp();
    EXPECT_EQ(screen.canvas->focusedPreview->status, FocusInfoOptions::selected);
    EXPECT_TRUE(screen.canvas->undoManager()->canUndo());
}

// A small movement is not meant to throw away what lies below the bin.
TEST(GesturesTest, whatLiesBelowTheBinStays) {
    CanvasScreen screen;
    const auto item = screen.addSquare({180, 630}, 100);
    screen.drag(screen.at(180, 636), {15, 2});
    EXPECT_EQ(screen.page().previewModels->size(), 1);
    EXPECT_EQ(screen.size(*item), 1);
}

TEST(GesturesTest, linkedElementsMoveTogether) {
    CanvasScreen screen;
    const auto one = screen.addSquare({100, 200}), other = screen.addSquare({200, 300});
    const auto group = screen.group({one, other});
    screen.drag(screen.at(100, 200), {30, 40});
    EXPECT_AT(screen.middle(*one), (CGPoint{130, 240}));
    EXPECT_AT(screen.middle(*other), (CGPoint{230, 340}));
    screen.turn(screen.at(130, 240), 5);
    EXPECT_NEAR(screen.angle(*other), 30, 0.01);
    EXPECT_AT((screen.middle(*one) + screen.middle(*other)) * 0.5, (CGPoint{180, 290}));
    screen.save("canvas-group");

    group->additionalInfo->isModelsLinked = false;
    const CGPoint before = screen.middle(*other), start = screen.middle(*one);
    screen.drag(screen.at(start), {-20, 30});
    EXPECT_AT(screen.middle(*one), (start + CGPoint{-20, 30}));
    EXPECT_AT(screen.middle(*other), before);
}

TEST(GesturesTest, aFolderStaysSelected) {
    CanvasScreen screen;
    const auto member = screen.addSquare({100, 200});
    const auto folder = screen.group({member, screen.addSquare({200, 300})});
    // Like a long line whose letters were made to fit.
    member->setNarrowing(0.5);
    screen.forgetUndo();
    screen.page().select(folder->id);
    screen.wait(0.5);
    screen.drag(screen.at(240, 340), {-40, -40});
    EXPECT_LT(folder->transform->m11, 0.9);
    EXPECT_EQ(member->narrowing(), 1);
    EXPECT_EQ(screen.selected(), folder->id);
    screen.canvas->undoManager()->undo();
    EXPECT_EQ(folder->transform->m11, 1);
    EXPECT_EQ(member->narrowing(), 0.5);
    EXPECT_EQ(screen.selected(), folder->id);
}

TEST(GesturesTest, aFingerTurnsAnItemInSpace) {
    CanvasScreen screen;
    const auto item = screen.addSquare({180, 320}, 160);
    screen.canvas->setGesturesMode(GesturesMode::rotate3D);
    screen.drag(screen.at(180, 320), {90, 0});
    screen.save("canvas-space");
    EXPECT_AT(screen.middle(*item), (CGPoint{180, 320}));
    EXPECT_NEAR(std::acos(item->transform->m11) * 180 / std::numbers::pi, 30, 0.1);
}

TEST(GesturesTest, whatIsHeldHasItsMenu) {
    CanvasScreen screen;
    const auto item = screen.addSquare({100, 100});
    const auto ask = [&](CGPoint place) {
        screen.listener->log.clear();
        screen.openMenu(screen.at(place));
        const QString asked = screen.listener->log.join(u' ');
        if (screen.shows(asked)) screen.tap(asked);
        screen.wait(0.5);
        return asked;
    };
    EXPECT_EQ(ask({100, 100}), "element");
    EXPECT_EQ(ask({170, 100}), "element") << "30 points beside it";
    EXPECT_EQ(ask({200, 500}), "canvas");
    screen.setBackground(screen.landscape())->additionalInfo->isLocked = true;
    EXPECT_EQ(ask({200, 500}), "background");
    screen.canvas->focus(screen.view(*item), FocusInfoOptions::pinned);
    EXPECT_EQ(ask({100, 100}), "") << "while another tool has it";
}

TEST(GesturesTest, theMenuIsThatOfTheSelectedItem) {
    CanvasScreen screen;
    const auto covered = screen.addSquare({180, 300}, 100), photo = screen.addSquare({180, 300}, 200),
               sticker = screen.addSquare({180, 300}, 40);
    const auto held = [&](const Ref<EditorPreviewModel>& selected, CGPoint place) {
        screen.page().select(selected->id);
        screen.openMenu(screen.at(place));
        screen.press(UIKey::Code::escape);
        screen.wait(0.5);
        return screen.listener->elementOfMenu;
    };
    EXPECT_EQ(held(covered, {215, 300}), covered);
    EXPECT_EQ(held(covered, {250, 300}), photo) << "beside it";
    EXPECT_EQ(held(photo, {180, 300}), sticker) << "on it";

    sticker->additionalInfo->isLocked = true;
    photo->additionalInfo->isLocked = true;
    covered->additionalInfo->isLocked = true;
    screen.page().select(sticker->id);
    screen.openMenu(screen.at(180, 300));
    screen.tap("Unlock");
    EXPECT_FALSE(sticker->additionalInfo->isLocked);
    EXPECT_TRUE(photo->additionalInfo->isLocked);
}

TEST(GesturesTest, aDragAndAWheelMeanWhatIsSelected) {
    CanvasScreen screen;
    const auto film = screen.setBackground(screen.landscape());
    const auto title = screen.addSquare({180, 200}, 100), person = screen.addSquare({180, 200}, 200),
               drawing = screen.addSquare({180, 480}, 160);
    screen.page().select(title->id);
    screen.drag(screen.at(215, 200), {0, 50});
    EXPECT_AT(screen.middle(*person), (CGPoint{180, 200}));
    EXPECT_AT(screen.middle(*title), (CGPoint{180, 250}));
    screen.drag(screen.at(100, 120), {0, 50});
    EXPECT_AT(screen.middle(*person), (CGPoint{180, 250})) << "beside what is selected";

    const auto behind = film->transform.get(), before = drawing->transform.get();
    screen.page().select(drawing->id);
    screen.pinch(screen.at(180, 567), 2);
    EXPECT_NE(drawing->transform.get(), before);
    EXPECT_EQ(film->transform.get(), behind);
}

TEST(GesturesTest, whatIsSelectedIsHeldAnywhereInItsFrame) {
    CanvasScreen screen;
    const auto behind = screen.addSquare({38, 255}, 40), ring = screen.add(screen.ring(), {180, 320}, 300),
               inFront = screen.addSquare({322, 255}, 40);
    screen.page().select(ring->id);
    const auto before = ring->transform.get();
    screen.pinch(screen.at(38, 255), 1);
    EXPECT_NE(ring->transform.get(), before);
    screen.drag(screen.at(38, 255), {0, 50});
    EXPECT_AT(screen.middle(*ring), (CGPoint{180, 370}));
    EXPECT_AT(screen.middle(*behind), (CGPoint{38, 255})) << "seen through it";
    screen.drag(screen.at(322, 255), {0, 50});
    EXPECT_AT(screen.middle(*inFront), (CGPoint{322, 305})) << "lies on it";
    screen.drag(screen.at(38, 255), {0, 50});
    EXPECT_AT(screen.middle(*behind), (CGPoint{38, 305})) << "once nothing selected lies before it";
}

TEST(GesturesTest, aWheelAndTheMiddleButtonIgnoreTheCorners) {
    CanvasScreen screen;
    const auto item = screen.addSquare({180, 200}, 100);
    screen.page().select(item->id);
    const auto before = item->transform.get();
    screen.pinch(screen.at(230, 250), 2);
    EXPECT_NE(item->transform.get(), before);
    EXPECT_AT(screen.middle(*item), (CGPoint{180, 200}));
    const auto sized = item->transform.get();
    screen.dragWithMiddleButton(screen.at(230, 250), {50, 30});
    EXPECT_EQ(item->transform.get(), sized);
    EXPECT_AT(screen.middle(*item), (CGPoint{230, 230}));
}

TEST(GesturesTest, aSlowDragOfAFewPointsOpensNoMenu) {
    CanvasScreen screen;
    const auto item = screen.addSquare({100, 100});
    screen.touchDown(screen.at(100, 100));
    screen.wait(0.1);
    screen.moveTo(screen.at(105, 100));
    screen.wait(1);
    screen.moveTo(screen.at(107, 100));
    screen.touchUp();
    EXPECT_TRUE(screen.listener->log.isEmpty()) << screen.listener->log.join(u' ').toStdString();
    EXPECT_AT(screen.middle(*item), (CGPoint{107, 100}));
}

TEST(GesturesTest, allThatFingersDoCanBeTakenBack) {
    for (unsigned seed = 1; seed <= 6; ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        CanvasScreen screen;
        std::vector<Ref<EditorPreviewModel>> items;
        for (int i = 0; i < 6; ++i)
            items.push_back(screen.addSquare({60.0 + i % 3 * 120, 120.0 + double(i / 3) * 240}, 90));
        screen.group({items[0], items[4]});
        const QStringList before = places(screen);
        for (int i = 0; i < 25; ++i)
            doSomething(screen, random);
        const QStringList after = places(screen);
        EXPECT_NE(after, before);
        const auto undo = screen.canvas->undoManager();
        while (undo->canUndo())
            undo->undo();
        EXPECT_EQ(places(screen), before);
        while (undo->canRedo())
            undo->redo();
        EXPECT_EQ(places(screen), after);
    }
}

// Files may hold a folder in a folder, and the outer one moves as a whole.
TEST(GesturesTest, foldersInFoldersMoveInOneStep) {
    CanvasScreen screen;
    const auto item = screen.addSquare({100, 300}), neighbour = screen.addSquare({250, 400});
    const auto inner = screen.group({item}), outer = screen.group({neighbour});
    const auto middle = [&] {
        const auto view = screen.view(*item);
        return screen.canvas->convertFrom(view.get(), center(view->bounds())) - screen.at({});
    };
    const CGPoint before = middle();
    // As a file has it whose folder is as large as the page.
    screen.page().rootGroup->removeGroup(inner->id);
    neighbour->normFrame = neighbour->globalFrame();
    outer->normFrame = CGRect(0, 0, 1, 1);
    outer->insertGroup(inner, 0);
    outer->subscribeToChildren();
    screen.page().rootGroup->treeModified = true;
    screen.forgetUndo();
    EXPECT_LT(distance(middle(), before), 0.01);
    screen.canvas->focusedPreview = EditorFocusPreviewInfo{FocusInfoOptions::selected, screen.view(*item), nullptr};
    const auto expectBack = [&](const char* act) {
        screen.wait(0.3);
        EXPECT_GT(distance(middle(), before), 5) << act;
        screen.canvas->undoManager()->undo();
        screen.wait(0.3);
        EXPECT_LT(distance(middle(), before), 0.01) << act;
    };
    screen.drag(screen.at(before), {0, 90});
    expectBack("drag");
    screen.canvas->handleKey({.code = UIKey::Code::right, .shift = true});
    expectBack("key");
}
