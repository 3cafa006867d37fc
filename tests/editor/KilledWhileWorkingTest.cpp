// The program may end at any moment, without a word: what a person was making is there again.

#include "PellamFoundation/Images.h"
#include "Vantile/items/Drawing.h"
#include "platform/foundation/UndoManager.h"
#include "tests/editor/EditorTest.h"
#include "tests/support/FullDisk.h"

namespace {

class KilledWhileWorking : public EditorTest {
protected:
    // Nobody gets to save anything.
    void kill() {
        const Ref<Project> project = editor()->project;
        project->finishSaving();
        restart();
        openProject(project->id);
        ASSERT_TRUE(editor());
    }
    // Without ever resting.
    void typeInAHurry(const QString& words) {
        for (const QChar letter : words) {
            screen.type(letter);
            screen.wait(0.35);
        }
    }
    QString text() { return elements().empty() ? "nothing" : elements().front()->additionalInfo->currentText.get(); }
    // Letters are as wide as they should be.
    void expectRightShape(const EditorPreviewModel& element) {
        const CGRect frame = element.globalFrame();
        const double shape = frame.width() / frame.height() * page().aspectRatio();
        EXPECT_NEAR(shape / *element.aspectRatio(), 1, 0.02);
    }
};

} // namespace

TEST_F(KilledWhileWorking, ATextIsThereAgain) {
    newProject();
    beginText();
    typeInAHurry("once upon a time");
    kill();
    EXPECT_TRUE(text().startsWith("once up")) << text().toStdString();
    waitFor("its picture", [&] { return elements().front()->baseImage != nullptr; });
    expectRightShape(*elements().front());
    screen.save("killed-new-text");

    screen.tap(placeOf(*elements().front()));
    screen.press(UIKey::Code::enter);
    screen.type(", long ago");
    screen.wait(0.6);
    const QString longer = text();
    kill();
    EXPECT_EQ(text(), longer);
    waitFor("its picture", [&] { return elements().front()->baseImage != nullptr; });
    expectRightShape(*elements().front());
    screen.save("killed-old-text");

    // Whoever has cleared it may only want other words.
    screen.tap(placeOf(*elements().front()));
    screen.press(UIKey::Code::enter);
    screen.shortcut('a');
    screen.press(UIKey::Code::backspace);
    screen.wait(0.6);
    ASSERT_EQ(text(), "");
    kill();
    EXPECT_EQ(text(), longer);

    // What is nothing yet leaves nothing.
    beginText();
    screen.wait(1);
    kill();
    EXPECT_EQ(elements().size(), 1U);
}

TEST_F(KilledWhileWorking, ADrawingIsThereAgain) {
    const auto strokes = [&] {
        const auto drawing = elements().empty() ? nullptr : as<Drawing>(elements().front()->item.get());
        return drawing ? drawing->drawing->strokes().size() : 0;
    };
    newProject();
    screen.tap("Draw");
    screen.wait(0.6);
    screen.drag({100, 200}, {150, 60});
    screen.wait(0.6);
    screen.save("killed-drawing-before");
    kill();
    EXPECT_EQ(strokes(), 1U);
    const CGPoint place = placeOf(*elements().front());
    EXPECT_NEAR(place.x, 175, 30);
    screen.save("killed-drawing");

    screen.tap(place);
    screen.press(UIKey::Code::enter);
    screen.wait(0.8);
    screen.drag({100, 400}, {150, 60});
    screen.drag({100, 500}, {150, 60});
    screen.shortcut('z');
    screen.wait(0.6);
    kill();
    EXPECT_EQ(strokes(), 2U) << "without the one that was taken back";
    EXPECT_EQ(elements().size(), 1U);
}

TEST_F(KilledWhileWorking, APastedPhotoIsThereAgain) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    screen.shortcut('c');
    see("Copied");
    screen.shortcut('v');
    screen.wait(0.6);
    kill();
    ASSERT_EQ(elements().size(), 2U);
    waitFor("both pictures", [&] { return elements()[0]->baseImage && elements()[1]->baseImage; });
}

TEST_F(EditorTest, AFullDiskWaitsForTheEndOfASentence) {
    newProject();
    const FullDisk disk(512);
    beginText();
    const QString sentence = "the sea is calm tonight";
    for (const QChar letter : sentence) {
        screen.type(letter);
        runUntil([&, end = screen.clock().mediaTime() + 0.4] {
            screen.wait(0.05);
            return screen.clock().mediaTime() > end;
        });
    }
    EXPECT_EQ(elements().front()->additionalInfo->currentText.get(), sentence);
    screen.tap("Done");
    see("Your changes are not saved yet");
}
