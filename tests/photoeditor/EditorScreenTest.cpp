#include "PhotoEditorKit/AdjustmentTilesView.h"
#include "PhotoEditorKit/EditSession.h"
#include "PhotoEditorKit/MetalImageView.h"
#include "PhotoEditorKit/PhotoEditorViewController.h"
#include "PhotoEditorKit/RulerSlider.h"
#include "PhotoEditorKit/model/PhotoEditorRenderer.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/HeldKey.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/filters/Pictures.h"
#include "tests/support/KeptPictures.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"

#include <QDir>
#include <QTemporaryDir>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

using enum AdjustmentKind;

namespace {

class Host final : public UIViewController, public PhotoEditorViewControllerDelegate {
public:
    void photoEditorDidFinish(PhotoEditorViewController& editor, const Ref<UIImage>& image,
                              const std::optional<QByteArray>& edits) override {
        result = image;
        state = edits;
        editor.dismiss(true);
    }
    void photoEditorDidCancel(PhotoEditorViewController& editor) override { editor.dismiss(true); }

    Ref<UIImage> result;
    std::optional<QByteArray> state;
};

constexpr CGPoint onRuler{195, 732};

class PhotoEditorTest : public testing::Test {
protected:
    PhotoEditorTest() {
        screen.window().setRootViewController(host);
        open();
    }

    using LaunchMode = PhotoEditorViewController::LaunchMode;
    void open(LaunchMode mode = LaunchMode::adjust) { open(original, mode); }
    void open(const Ref<UIImage>& photo, LaunchMode mode) {
        editor =
            make<PhotoEditorViewController>(photo, host->state ? StoredEdit::read(*host->state) : std::nullopt, mode);
        editor->delegate = host;
        editor->setDoneButtonColors(UIColor::named(u"systemYellow"_s), UIColor::black());
        editor->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
        host->present(editor, true);
        settle();
    }
    // Until the picture on the screen is the newest.
    void settle() {
        screen.wait(1);
        EXPECT_TRUE(runUntil([&] { return !editor->photo().isRendering(); }));
        screen.wait(0.1);
    }
    void save(const char* name) {
        settle();
        screen.save(name);
    }
    void closeTip() {
        screen.tap("xmark");
        screen.wait(0.5);
    }
    // A stroke in "Mask".
    void darken(CGPoint from, CGPoint way) {
        screen.tap("Mask");
        screen.wait(1);
        if (screen.shows("xmark")) closeTip();
        screen.drag(from, way);
        screen.tap("Exposure");
        screen.wait(0.5);
        screen.drag(onRuler, {-120, 0});
        settle();
    }
    void finish(const char* button) {
        host->result = nullptr;
        screen.tap(button);
        EXPECT_TRUE(runUntil([&] { return host->result != nullptr; }));
        screen.wait(1);
        EXPECT_FALSE(host->presentedViewController());
    }
    double valueOf(AdjustmentKind kind) {
        const auto& values = editor->session().currentValues().storage;
        return values.contains(kind) ? values.at(kind) : 0;
    }

    const TemporaryHome home;
    ScreenDriver screen;
    const Ref<Host> host = make<Host>();
    const Ref<UIImage> original = make<UIImage>(photo(1200, 1600));
    Ref<PhotoEditorViewController> editor;
};

// In the photo.
constexpr CGPoint sun{250, 200}, lamp{100, 400};

} // namespace

TEST_F(PhotoEditorTest, aTileAndTheRulerChangeThePhotoAndItOpensAgainSo) {
    save("photo-editor-open");
    screen.tap("Exposure");
    screen.wait(0.5);
    screen.drag(onRuler, {-60, 0});
    settle();
    EXPECT_NEAR(valueOf(exposure), 30, 2);
    screen.tap("Highlights");
    screen.wait(0.5);
    screen.drag(onRuler, {80, 0});
    save("photo-editor-adjusted");
    EXPECT_NEAR(valueOf(highlights), -40, 2);

    finish("Done");
    const QImage result = host->result->cgImage()->pixels();
    EXPECT_EQ(result.size(), QSize(1200, 1600));
    EXPECT_EQ(result, PhotoEditorRenderer::render(original, *host->state)->cgImage()->pixels());

    open();
    EXPECT_NEAR(valueOf(exposure), 30, 2);
    screen.tap("Auto");
    settle();
    EXPECT_EQ(valueOf(auto_), 25);
    save("photo-editor-auto");
    screen.shortcut('z');
    settle();
    EXPECT_NEAR(valueOf(exposure), 30, 2);
}

TEST_F(PhotoEditorTest, anAreaIsPaintedAndAdjustedAlone) {
    screen.tap("Mask");
    save("photo-editor-mask-tip");
    closeTip();
    screen.drag(CGPoint{80, 250}, {220, 0});
    screen.drag(CGPoint{80, 290}, {220, 0});
    save("photo-editor-mask");
    screen.tap("Exposure");
    screen.wait(0.5);
    screen.drag(onRuler, {-120, 0});
    settle();
    screen.tap("Mask");
    save("photo-editor-mask-adjusted");
    finish("Apply");
    const QImage result = host->result->cgImage()->pixels(), before = original->cgImage()->pixels();
    EXPECT_EQ(result.copy(0, 900, 1200, 700), before.copy(0, 900, 1200, 700));
    EXPECT_NE(result.pixel(600, 450), before.pixel(600, 450));
}

// Its pixels take a while, and the screen waits for them.
TEST_F(PhotoEditorTest, anAreaOfALargePhotoStaysAsItWasSeen) {
    screen.tap("Cancel");
    screen.wait(1);
    open(make<UIImage>(photo(2000, 2600)), LaunchMode::adjust);
    darken({80, 250}, {220, 0});
    const auto seen = [&] { return painted(editor->session().render(editor->session().previewBase())); };
    const QImage before = seen();
    screen.tap("Adjust");
    screen.press(UIKey::Code::escape);
    EXPECT_TRUE(runUntil([&] { return editor->mode() == ModeToolbar::Mode::adjust; }));
    settle();
    EXPECT_LE(difference(seen(), before), 2);
    EXPECT_TRUE(editor->session().canUndo());
    finish("Done");
    EXPECT_EQ(host->result->cgImage()->width(), 2000);
}

TEST_F(PhotoEditorTest, aCropCanBeChangedAndTakenBack) {
    const auto size = [&] { return editor->session().base()->size(); };
    screen.tap("Crop");
    save("photo-editor-crop");
    EXPECT_FALSE(screen.shows("RESET"));
    screen.tap("Adjust");
    settle();
    EXPECT_FALSE(editor->session().canUndo()) << "nothing was cropped";

    screen.tap("Crop");
    screen.wait(1);
    screen.drag(onRuler, {-20, 0});
    screen.wait(1);
    screen.tap("Aspect ratio");
    screen.tap("4:5");
    screen.tap("Wide");
    screen.wait(1);
    save("photo-editor-crop-wide");
    EXPECT_TRUE(screen.shows("5:7")) << "there are more";
    screen.tap("SQUARE");
    save("photo-editor-crop-square");
    screen.tap("Mask");
    settle();
    EXPECT_EQ(size().width, size().height);
    screen.tap("Adjust");
    save("photo-editor-cropped");
    screen.tap("Undo");
    EXPECT_EQ(size(), original->size());
    screen.tap("Redo");
    finish("Done");
    EXPECT_EQ(host->result->size(), size());

    open(LaunchMode::crop);
    EXPECT_TRUE(screen.shows("Unlock aspect ratio"));
    save("photo-editor-crop-again");
    // The tile of an axis takes that back alone.
    screen.tap("Straighten");
    settle();
    screen.tap("RESET");
    EXPECT_FALSE(screen.shows("RESET"));
    finish("Apply");
    EXPECT_EQ(host->result->cgImage()->pixels(), original->cgImage()->pixels());
    EXPECT_FALSE(host->state->contains("PNG")) << "it needs no picture of its own";
}

TEST_F(PhotoEditorTest, aHeldArrowOnTheRulerIsOneStep) {
    using enum UIKey::Code;
    screen.tap("Exposure");
    const auto value = [&] {
        const auto& values = editor->session().currentValues().storage;
        return values.contains(exposure) ? values.at(exposure) : 0;
    };
    editor->ruler().becomeFirstResponder();
    screen.press(right);
    screen.press(right);
    const double before = value();
    screen.press(right);
    // The ruler is on its way for longer than the window hears of the key.
    for (int i = 0; i < 5; ++i) {
        {
            const HeldKey held(true);
            screen.window().sendKey({.code = right});
        }
        screen.wait(0.04);
    }
    screen.wait(0.5);
    EXPECT_GT(value(), before + 5 * before / 2);
    screen.shortcut('z');
    EXPECT_EQ(value(), before);
}

TEST_F(PhotoEditorTest, whoeverTakesAdjustByAKeyIsLedToItsTools) {
    using enum UIKey::Code;
    screen.tap("Crop");
    screen.wait(1);
    const auto reached = [&] { return as<UIView>(screen.window().firstResponder()); };
    for (int tries = 0; tries < 40 && (!reached() || reached()->accessibilityLabel() != "Adjust"); ++tries)
        screen.press(tab);
    screen.press(enter);
    screen.wait(1);
    screen.press(tab);
    ASSERT_TRUE(reached());
    EXPECT_TRUE(reached()->isDescendantOf(editor->tiles()));
}

TEST_F(PhotoEditorTest, arrowsMoveAPhotoInItsFrameOnlyFromThere) {
    using enum UIKey::Code;
    screen.tap("Crop");
    screen.wait(1);
    screen.window().sendKey({.code = up, .shift = true, .alt = true});
    screen.wait(1);
    const auto seen = [&] { return screen.picture(1).copy(120, 300, 150, 100); };
    const auto reached = [&] { return as<UIView>(screen.window().firstResponder()); };
    const QImage before = seen();
    for (const char* wanted : {"Rotate", "Photo"}) {
        for (int tries = 0; tries < 30 && (!reached() || reached()->accessibilityLabel() != wanted); ++tries)
            screen.press(tab);
        ASSERT_TRUE(reached() && reached()->accessibilityLabel() == wanted) << wanted;
        screen.press(down, true);
        screen.wait(1);
        EXPECT_EQ(seen() == before, reached()->accessibilityLabel() == "Rotate");
    }
    save("photo-editor-crop-keys");
}

// Whatever is done to a crop is done to the photo: the crop can still be changed, or taken back.
TEST_F(PhotoEditorTest, aCropIsNeverFinal) {
    struct Case {
        const char* name;
        std::function<void()> crop;
    };
    const Case cases[]{{"turned", [&] { screen.tap("Rotate"); }},
                       {"straightened", [&] { screen.drag(onRuler, {-60, 0}); }}};
    for (const Case& each : cases) {
        screen.tap("Crop");
        screen.wait(1);
        each.crop();
        screen.wait(1);
        screen.tap("Aspect ratio");
        screen.tap("SQUARE");
        screen.wait(1);
        screen.tap("Mask");
        settle();
        if (screen.shows("xmark")) closeTip();
        const QImage cropped = editor->session().base()->pixels()->pixels();
        screen.drag(CGPoint{150, 380}, {60, 0});
        screen.tap("Exposure");
        screen.wait(0.5);
        screen.drag(onRuler, {-120, 0});
        settle();
        finish("Apply");
        EXPECT_GT(difference(host->result->cgImage()->pixels(), cropped), 20) << each.name;

        open(LaunchMode::crop);
        screen.tap("RESET");
        screen.wait(1);
        finish("Apply");
        const QImage whole = host->result->cgImage()->pixels(), before = original->cgImage()->pixels();
        ASSERT_EQ(whole.size(), before.size()) << each.name;
        EXPECT_GT(difference(whole, before), 20) << "what was brightened stays so: " << each.name;
        const QRect beside(0, 0, 1200, 150);
        EXPECT_EQ(difference(whole.copy(beside), before.copy(beside)), 0) << each.name;
        keep(std::string("photo-crop-taken-back-").append(each.name).c_str(), whole.scaledToHeight(600));
        host->state.reset();
        open();
    }
}

TEST_F(PhotoEditorTest, photosAreCroppedAsTheyWereHeld) {
    using enum UIImageOrientation;
    screen.tap("Cancel");
    screen.wait(1);
    for (const auto held : {up, down, left, right, upMirrored, downMirrored, leftMirrored, rightMirrored}) {
        host->state.reset();
        const auto photo = make<UIImage>(marked(UIColor::gray(0.4), 120, 80), 1, held);
        open(photo, LaunchMode::crop);
        screen.tap("Rotate");
        screen.wait(1);
        finish("Apply");
        const QImage seen = upright(photo)->cgImage()->pixels();
        EXPECT_EQ(difference(host->result->cgImage()->pixels(), seen.transformed(QTransform().rotate(-90))), 0)
            << int(held);
    }
}

TEST_F(PhotoEditorTest, aTapFindsTheThingUnderIt) {
    screen.tap("Mask");
    screen.wait(1);
    closeTip();
    // The person at the lake, and the sky.
    for (const auto& [place, answer] :
         {std::pair{CGPoint{95, 430}, "Subject selected"}, {CGPoint{330, 130}, "No subject found"}}) {
        screen.tap(place);
        EXPECT_TRUE(screen.shows("Finding subject…"));
        EXPECT_TRUE(screen.until([&] { return screen.shows(answer); })) << answer;
        save("photo-editor-subject");
    }
    // Whoever takes a click back has not chosen what it finds: there is only the first selection to take back.
    screen.tap(CGPoint{95, 430});
    screen.tap("Undo");
    EXPECT_FALSE(screen.shows("Finding subject…"));
    screen.tap(CGPoint{330, 130});
    EXPECT_TRUE(screen.until([&] { return screen.shows("No subject found"); }));
    screen.tap("Undo");
    EXPECT_FALSE(as<UIControl>(screen.find("Undo"))->isEnabled());
}

TEST_F(PhotoEditorTest, keysPaintAndClickOnThePhoto) {
    using enum UIKey::Code;
    const auto reached = [&] { return as<UIView>(screen.window().firstResponder()); };
    const auto color = [&](CGPoint place) { return screen.picture(1).pixelColor(int(place.x), int(place.y)); };
    const CGPoint person{95, 430};
    const auto goToPerson = [&] {
        for (int tries = 0; tries < 40 && !(reached() && reached()->accessibilityLabel() == "Brush on the photo");
             ++tries)
            screen.press(tab);
        const CGRect photo = editor->photo().convertTo(nullptr, editor->photo().displayedRect());
        const CGPoint way = person - CGPoint{photo.midX(), photo.midY()};
        // With Shift by half of the brush.
        for (int step = 0; step < std::lround(std::abs(way.x) / 26); ++step)
            screen.press(way.x < 0 ? left : right, true);
        for (int step = 0; step < std::lround(std::abs(way.y) / 5.2); ++step)
            screen.press(way.y < 0 ? up : down);
    };
    screen.tap("Mask");
    screen.wait(1);
    closeTip();
    goToPerson();
    save("photo-editor-key-brush");
    const QColor before = color(person);
    screen.type(" ");
    EXPECT_LT(color(person).green(), before.green() - 10) << "it is selected";
    save("photo-editor-key-painted");
    screen.shortcut('z');
    EXPECT_EQ(color(person), before);
    screen.press(enter);
    EXPECT_TRUE(screen.until([&] { return screen.shows("Subject selected"); })) << "as after a click";

    screen.tap("Clean up");
    settle();
    closeTip();
    goToPerson();
    screen.type(" ");
    EXPECT_TRUE(screen.shows("Erase"));
}

TEST_F(PhotoEditorTest, whoAppliesAtOnceChangesAlsoWhatWasJustClicked) {
    const auto goOnWithColors = [&] {
        screen.tap("Adjust");
        EXPECT_TRUE(screen.until([&] { return screen.shows("Done"); }));
        finish("Done");
    };
    const std::pair<const char*, std::function<void()>> ways[]{{"at the end", [&] { finish("Apply"); }},
                                                               {"on the way to another tool", goOnWithColors}};
    for (const auto& [way, apply] : ways) {
        darken({300, 250}, {20, 0});
        const CGPoint person{95, 430};
        const CGRect shown = editor->photo().convertTo(nullptr, editor->photo().displayedRect());
        const CGPoint place = (person - shown.origin) * (1200 / shown.width());
        screen.tap(person);
        apply();
        const auto colorIn = [&](const Ref<UIImage>& photo) {
            return photo->cgImage()->pixels().pixel(int(place.x), int(place.y));
        };
        EXPECT_NE(colorIn(host->result), colorIn(original)) << way;
        host->state.reset();
        open();
    }
}

TEST_F(PhotoEditorTest, aClickFromNearMarksASpotOfWhoIsSeenInPart) {
    screen.tap("Cancel");
    screen.wait(1);
    open(LaunchMode::cleanUp);
    closeTip();
    const CGPoint person{95, 430};
    screen.pinch(person, 40);
    settle();
    const auto erase = [&] {
        const Ref<BasePicture> before = editor->session().base();
        screen.tap("Erase");
        EXPECT_TRUE(runUntil([&] { return editor->session().base() != before; }));
        const QImage all = before->uiImage()->cgImage()->pixels(),
                     done = editor->session().base()->uiImage()->cgImage()->pixels();
        QRect changed;
        for (int y = 0; y < all.height(); ++y)
            for (int x = 0; x < all.width(); ++x)
                if (all.pixel(x, y) != done.pixel(x, y)) changed |= QRect(x, y, 1, 1);
        return changed;
    };
    screen.tap(person);
    screen.tap("Done");
    ASSERT_TRUE(screen.until([&] { return screen.shows("Erase"); })) << "nobody is done who has just begun";
    save("photo-editor-spot");
    const QRect spot = erase();
    EXPECT_FALSE(spot.isEmpty());
    EXPECT_LT(spot.width(), original->cgImage()->width() / 15);

    screen.drag(CGPoint{300, 250}, {20, 0});
    screen.tap(person);
    EXPECT_GT(erase().width(), 3 * spot.width()) << "who erases at once means both";
}

TEST_F(PhotoEditorTest, whatIsPaintedOverGoesAndComesBack) {
    screen.tap("Cancel");
    screen.wait(1);
    open(LaunchMode::cleanUp);
    save("photo-editor-erase-tip");
    closeTip();
    EXPECT_FALSE(screen.shows("Erase")) << "there is nothing to erase";

    const auto base = [&] { return editor->session().base(); };
    const Ref<BasePicture> whole = base();
    const auto erase = [&](CGPoint from, CGPoint way) {
        const Ref<BasePicture> before = base();
        screen.drag(from, way);
        save("photo-editor-erase");
        screen.tap("Erase");
        EXPECT_TRUE(screen.shows("Removing…"));
        EXPECT_TRUE(runUntil([&] { return base() != before; }));
        save("photo-editor-erased");
        EXPECT_TRUE(screen.shows("Done"));
        return base();
    };
    const Ref<BasePicture> first = erase(sun, {60, 0}), second = erase(lamp, {40, 20});
    screen.tap("Undo");
    EXPECT_EQ(base(), first);
    screen.tap("Undo");
    EXPECT_EQ(base(), whole);
    screen.tap("Redo");
    EXPECT_EQ(base(), first);
    // What is only painted goes first, and takes the place of what was to come.
    screen.drag(lamp, {40, 20});
    screen.tap("Undo");
    EXPECT_EQ(base(), first);
    EXPECT_TRUE(screen.shows("Done"));
    for (int step = 0; step < 2; ++step)
        screen.tap("Redo");
    EXPECT_EQ(base(), first);
    EXPECT_TRUE(screen.shows("Erase"));
    screen.tap("Undo");

    screen.tap("Adjust");
    settle();
    EXPECT_EQ(base(), first);
    screen.tap("Undo");
    EXPECT_EQ(base(), whole) << "a visit is one step";
    EXPECT_FALSE(editor->session().canUndo());
    screen.tap("Redo");
    finish("Done");
    EXPECT_EQ(host->result->cgImage()->pixels(), first->pixels()->pixels());
}

TEST_F(PhotoEditorTest, whatIsClickedOnWhileSomethingGoesIsSelectedThen) {
    screen.tap("Clean up");
    EXPECT_TRUE(runUntil([&] { return screen.shows("Paint what to remove · then Erase"); }));
    closeTip();
    screen.drag(sun, {60, 0});
    screen.tap("Erase");
    screen.tap(CGPoint{95, 430});
    EXPECT_TRUE(screen.shows("Removing…"));
    EXPECT_TRUE(screen.until([&] { return screen.shows("Subject selected"); }));
    EXPECT_TRUE(screen.shows("Erase"));

    screen.tap("Erase");
    screen.tap(CGPoint{95, 430});
    EXPECT_TRUE(screen.until([&] { return screen.shows("Removed · paint to erase more"); }))
        << "nobody looks for what has gone";
}

TEST_F(PhotoEditorTest, aRemovalThatWasGivenUpDoesNotComeLater) {
    screen.tap("Clean up");
    EXPECT_TRUE(runUntil([&] { return screen.shows("Paint what to remove · then Erase"); }));
    closeTip();
    const Ref<BasePicture> whole = editor->session().base();
    const CGRect place = editor->photo().displayedRect();
    const auto around = [&](const Ref<BasePicture>& picture, CGPoint point) {
        const double scale = 1200 / place.width();
        const CGPoint pixel = (point - place.origin) * scale;
        return picture->pixels()->pixels().copy(int(pixel.x) - 20, int(pixel.y) - 20, 40, 40);
    };
    screen.drag(sun, {60, 0});
    screen.tap("Erase");
    screen.tap("Adjust");
    screen.tap("Clean up");
    screen.drag(lamp, {40, 20});
    screen.tap("Erase");
    EXPECT_TRUE(screen.shows("Removing…"));
    EXPECT_TRUE(runUntil([&] { return editor->session().base() != whole; }));
    const Ref<BasePicture> result = editor->session().base();
    EXPECT_EQ(around(result, sun), around(whole, sun));
    EXPECT_NE(around(result, lamp), around(whole, lamp));

    screen.drag(sun, {60, 0});
    screen.tap("Erase");
    EXPECT_FALSE(editor->programMayEnd()) << "what was removed before is there, too";
}

TEST_F(PhotoEditorTest, whatIsHeldOrStillGlidesIsTheLastThingThatWasDone) {
    screen.tap("Exposure");
    screen.wait(0.5);
    const auto pull = [&] {
        screen.touchDown(onRuler);
        for (const double way : {20, 40, 60}) {
            screen.clock().advance(0.016);
            screen.moveTo(onRuler - CGPoint{way, 0});
        }
        EXPECT_GT(valueOf(exposure), 10);
    };
    pull();
    screen.shortcut('z');
    screen.touchUp();
    EXPECT_EQ(valueOf(exposure), 0);
    screen.shortcut('y');
    EXPECT_GT(valueOf(exposure), 10);
    screen.shortcut('z');

    pull();
    screen.touchUp();
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    EXPECT_TRUE(screen.shows("Discard changes"));
}

TEST_F(PhotoEditorTest, undoLeadsBackThroughAllModes) {
    const auto go = [&](const char* mode) {
        screen.tap(mode);
        screen.wait(0.5);
    };
    EditSession& session = editor->session();
    const Ref<BasePicture> first = session.base();
    go("Clean up");
    // It asks first whether it has all that it needs.
    EXPECT_TRUE(runUntil([&] { return screen.shows("Done"); }));
    closeTip();
    screen.drag(sun, {60, 0});
    screen.tap("Erase");
    EXPECT_TRUE(runUntil([&] { return session.base() != first; }));
    const Ref<BasePicture> cleaned = session.base();

    go("Crop");
    screen.tap("Rotate");
    screen.drag(onRuler, {-30, 0});
    go("Mask");
    EXPECT_EQ(session.cropSource(), cleaned);
    closeTip();
    screen.drag(CGPoint{80, 290}, {220, 0});
    go("Exposure");
    screen.drag(onRuler, {-60, 0});
    go("Adjust");
    screen.tap("Exposure");
    screen.drag(onRuler, {40, 0});
    save("photo-editor-all-modes");

    int steps = 0;
    for (; session.canUndo(); ++steps)
        screen.tap("Undo");
    EXPECT_EQ(steps, 4);
    EXPECT_EQ(session.base(), first);
    // What was cleaned away stays where it was.
    go("Crop");
    screen.tap("Mirror");
    finish("Apply");
    EXPECT_EQ(host->result->cgImage()->pixels(), original->cgImage()->pixels().mirrored(true, false));
}

TEST_F(PhotoEditorTest, theEraserMayHaveToComeFirst) {
    const QDir all(Bundle::main().path());
    const QTemporaryDir some;
    const auto add = [&](const QString& name) { QFile::link(all.filePath(name), some.filePath(name)); };
    const QString eraser = u"LaMaFP16_1024.mlmodelc"_s;
    for (const QString& name : all.entryList(QDir::AllEntries | QDir::NoDotAndDotDot))
        if (name != eraser) add(name);
    Bundle::useAsMain(some.path());

    screen.tap("Clean up");
    EXPECT_TRUE(runUntil([&] { return screen.shows("Download failed. Check your connection."); }));
    save("photo-editor-no-eraser");
    screen.tap("Cancel");
    screen.wait(0.5);
    EXPECT_EQ(editor->mode(), ModeToolbar::Mode::adjust);
    screen.tap("Clean up");
    EXPECT_TRUE(runUntil([&] { return screen.shows("Try again"); }));
    add(eraser);
    screen.tap("Try again");
    EXPECT_TRUE(runUntil([&] { return screen.shows("Paint what to remove · then Erase"); }));
    Bundle::useAsMain({});
}

TEST_F(PhotoEditorTest, comesNearerAndShowsTheOriginal) {
    screen.pinch(CGPoint{195, 300}, 8);
    save("photo-editor-near");
    screen.pinch(CGPoint{195, 300}, -20);
    settle();
    screen.tap(CGPoint{195, 300});
    screen.wait(0.3);
    EXPECT_TRUE(screen.shows("ORIGINAL"));
    screen.wait(3);
    EXPECT_FALSE(screen.shows("ORIGINAL"));
}

TEST_F(PhotoEditorTest, whatIsPointedAtStaysUnderTheMouse) {
    screen.resize(CGSize{1366, 768});
    settle();
    const CGRect whole = editor->photo().displayedRect();
    const CGPoint place{whole.minX() + 0.2 * whole.width(), whole.minY() + 0.75 * whole.height()};
    screen.pinch(place, 16);
    const CGRect near = editor->photo().displayedRect();
    EXPECT_NEAR((place.x - near.minX()) / near.width(), 0.2, 0.01);
    EXPECT_NEAR((place.y - near.minY()) / near.height(), 0.75, 0.01);

    // A wheel leads to each corner, out from under the bars, also while a brush has the fingers.
    for (const char* mode : {"Adjust", "Mask"}) {
        screen.tap(mode);
        settle();
        if (screen.shows("xmark")) closeTip();
        screen.pinch(place, 16);
        screen.wheel(place, {9000, 9000});
        screen.wait(1);
        EXPECT_NEAR(editor->photo().displayedRect().maxY(), whole.maxY(), 1) << mode;
        EXPECT_NEAR(editor->photo().displayedRect().maxX(), 1366, 1) << mode;
        screen.wheel(place, {-9000, -9000});
        screen.wait(1);
        EXPECT_NEAR(editor->photo().displayedRect().minY(), whole.minY(), 1) << mode;
    }
}

TEST_F(PhotoEditorTest, leavingAsksOnlyWhoHasChangedSomething) {
    const auto cancel = [&] {
        screen.tap("Cancel");
        screen.wait(1);
        return screen.shows("Discard changes");
    };
    for (const char* mode : {"Adjust", "Mask", "Crop", "Clean up"}) {
        screen.tap(mode);
        screen.wait(1);
        EXPECT_TRUE(editor->programMayEnd()) << mode;
        EXPECT_FALSE(cancel()) << mode;
        EXPECT_FALSE(host->presentedViewController()) << mode;
        open();
    }
    // Whether the eraser is there is not known yet.
    editor->choose(ModeToolbar::Mode::erase);
    editor->keyPressed({.code = UIKey::Code::escape});
    screen.wait(1);
    EXPECT_FALSE(host->presentedViewController());
    open();

    screen.tap("Crop");
    screen.wait(1);
    screen.tap("Mirror");
    EXPECT_TRUE(cancel());
    save("photo-editor-discard");
    screen.tap("Discard changes");
    screen.wait(1);
    EXPECT_FALSE(host->presentedViewController());

    open();
    screen.tap("Mask");
    screen.wait(1);
    screen.drag(CGPoint{80, 250}, {220, 0});
    EXPECT_TRUE(cancel());
}

// What is painted and what is set there are steps of one list.
TEST_F(PhotoEditorTest, undoInTheMaskTakesBackTheLastThing) {
    screen.tap("Mask");
    screen.wait(1);
    closeTip();
    screen.tap("Exposure");
    screen.wait(0.5);
    screen.drag(onRuler, {-60, 0});
    settle();
    EXPECT_EQ(valueOf(exposure), 0) << "nothing is selected";
    EXPECT_TRUE(screen.shows("Select an area · then adjust"));

    screen.drag(CGPoint{80, 250}, {220, 0});
    screen.drag(onRuler, {-60, 0});
    settle();
    const double first = valueOf(exposure);
    EXPECT_NEAR(first, 30, 2);
    screen.drag(CGPoint{80, 350}, {220, 0});
    screen.drag(onRuler, {-40, 0});
    settle();
    save("photo-editor-mask-steps");
    const auto seen = [&] { return painted(editor->session().render(editor->session().previewBase())); };
    const QImage last = seen();

    // A stroke that is taken from the hand leaves nothing, whichever key does it.
    for (const bool isEscape : {true, false}) {
        screen.touchDown(CGPoint{80, 300});
        screen.moveTo({200, 300});
        isEscape ? screen.press(UIKey::Code::escape) : screen.shortcut('z');
        screen.touchUp();
        EXPECT_EQ(seen(), last);
    }

    screen.tap("Undo");
    EXPECT_EQ(valueOf(exposure), first);
    const QImage twoStrokes = seen();
    screen.tap("Undo");
    EXPECT_NE(seen(), twoStrokes) << "the second stroke has gone";
    EXPECT_EQ(valueOf(exposure), first);
    screen.shortcut('z');
    EXPECT_EQ(valueOf(exposure), 0);
    screen.shortcut('z');
    EXPECT_TRUE(editor->programMayEnd());
    for (int step = 0; step < 4; ++step)
        screen.tap("Redo");
    EXPECT_EQ(seen(), last);
}

// The window gets wide and narrow again in the middle of everything.
TEST_F(PhotoEditorTest, theArrangementFollowsTheWindow) {
    const auto resize = [&](CGSize size, const char* name) {
        screen.resize(size);
        settle();
        save(name);
    };
    const CGSize phone{390, 844}, laptop{1366, 768}, smaller{800, 900};
    const auto place = [&](const char* text) { return screen.placeOf(text); };

    screen.tap("Exposure");
    screen.wait(0.5);
    resize(laptop, "photo-editor-wide");
    EXPECT_LT(place("Cancel").x, 100);
    EXPECT_GT(place("Done").x, 1300);
    EXPECT_TRUE(screen.shows("Vignette")) << "the panel has all of them";
    screen.drag(CGPoint{158, 122}, {-60, 0});
    settle();
    EXPECT_NEAR(valueOf(exposure), 30, 2);
    const CGRect lies = editor->photo().displayedRect();
    EXPECT_NEAR(lies.midX(), 683, 1);

    screen.tap("Mask");
    settle();
    closeTip();
    EXPECT_EQ(editor->photo().displayedRect(), lies);
    // A stroke that is under way goes on.
    screen.touchDown(CGPoint{600, 300});
    screen.moveTo({640, 300});
    screen.resize(smaller);
    screen.moveTo({420, 420});
    screen.touchUp();
    save("photo-editor-mask-800");
    EXPECT_TRUE(editor->programMayEnd() == false);
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);

    resize(laptop, "photo-editor-mask-wide");
    screen.tap("Crop");
    settle();
    save("photo-editor-crop-wide");
    const auto besideMore = [&](const char* finish) {
        const Ref<UIView> button = screen.find(finish);
        return button->convertTo(nullptr, button->bounds()).minX() - place("More").x;
    };
    const double distance = besideMore("Done");
    screen.tap("4:5");
    screen.wait(1);
    EXPECT_NEAR(besideMore("Apply"), distance, 0.5) << "also when its words are longer";
    save("photo-editor-crop-wide-ratio");
    resize(smaller, "photo-editor-crop-800");
    resize(phone, "photo-editor-crop-phone");
    EXPECT_TRUE(screen.shows("RESET"));
    resize(laptop, "photo-editor-crop-wide-again");
    EXPECT_TRUE(screen.shows("RESET"));

    screen.tap("Clean up");
    EXPECT_TRUE(runUntil([&] { return screen.shows("Paint what to remove · then Erase"); }));
    save("photo-editor-erase-wide");
    resize(phone, "photo-editor-erase-phone");
    screen.tap("Adjust");
    settle();
    save("photo-editor-phone-again");

    // What is seen from nearby stays in sight.
    screen.pinch(CGPoint{95, 430}, 12);
    screen.wait(0.5);
    const auto middle = [&] {
        const CGRect photo = editor->photo().displayedRect(), room = editor->photo().bounds();
        return CGPoint{(room.midX() - photo.minX()) / photo.width(), (room.midY() - photo.minY()) / photo.height()};
    };
    const CGPoint seen = middle();
    EXPECT_LT(seen.x, 0.4);
    resize(laptop, "photo-editor-near-wide");
    EXPECT_NEAR(middle().x, seen.x, 0.12);
    EXPECT_GT(editor->photo().zoomScale(), 2);
    screen.dragWithMiddleButton(CGPoint{700, 400}, {600, 0});
    screen.dragWithMiddleButton(CGPoint{700, 400}, {600, 0});
    EXPECT_NEAR(editor->photo().displayedRect().minX(), 316, 1) << "nothing stays under the panel";

    screen.tap("Mask");
    settle();
    const auto panel = [&] { return screen.picture(1).pixelColor(20, 700); };
    const QColor before = panel();
    screen.tap("More");
    screen.tap("Invert");
    screen.pinch(CGPoint{700, 400}, 12);
    save("photo-editor-mask-near");
    EXPECT_EQ(panel(), before) << "the selection lies on the photo alone";
    EXPECT_NEAR(valueOf(exposure), 30, 2);
}
