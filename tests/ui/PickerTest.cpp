/*
 * Drives the color picker and the document picker through a simulated screen, by touches and keys,
 * and checks what their delegates are told. Two small logs serve as delegates: one tells colors
 * tried during a drag from those chosen at its end, the other keeps the last files picked and
 * counts cancellations. Both tests run through one long session, so later steps build on the
 * color, the counts or the folder that earlier ones left behind.
 */
#include "platform/foundation/FileManager.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIColorPickerViewController.h"
#include "platform/ui/UIDocumentPickerViewController.h"
#include "platform/ui/UISheetPresentationController.h"
#include "tests/support/ScreenDriver.h"

using namespace Qt::StringLiterals;

namespace {

class ColorLog : public Object, public UIColorPickerViewControllerDelegate {
public:
    // A drag reports many colors on the way and one at its end; keeping them apart lets the test
    // count choices exactly.
    void colorPickerViewControllerDidSelectColor(UIColorPickerViewController&, const UIColor& color,
                                                 bool continuously) override {
        if (continuously) {
            ++tries;
        } else {
            chosen.push_back(color);
        }
    }
    void colorPickerViewControllerDidFinish(UIColorPickerViewController&) override { ++finished; }

    int tries = 0, finished = 0;
    std::vector<UIColor> chosen;
};

class FileLog : public Object, public UIDocumentPickerDelegate {
public:
    void documentPickerDidPickDocuments(UIDocumentPickerViewController&, const std::vector<QUrl>& files) override {
        // Replaces the earlier files, so a test that waits for a new answer has to clear the list
        // first.
        picked = files;
    }
    void documentPickerWasCancelled(UIDocumentPickerViewController&) override { ++cancelled; }

    std::vector<QUrl> picked;
    int cancelled = 0;
};

} // namespace

// One picker stays open through all steps, and the size of chosen grows from 1 to 3 with them. A
// step that should choose nothing is checked by the size staying the same.
TEST(PickerTest, aColorIsChosenWhenTheFingerLetsGo) {
    ScreenDriver screen;
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    const auto picker = make<UIColorPickerViewController>();
    const auto log = make<ColorLog>();
    picker->delegate = log;
    picker->setSelectedColor(UIColor(1, 0, 0));
    const auto sheet = picker->sheetPresentationController();
    sheet->setDetents({UISheetPresentationControllerDetent::custom(420), UISheetPresentationControllerDetent::large()});
    sheet->setPrefersGrabberVisible(true);
    root->present(picker, true);
    screen.wait(0.35);
    screen.save("color-picker");

    // From red in the upper right corner to black at the foot of the field.
    screen.drag({370, 505}, {0, 250});
    EXPECT_GT(log->tries, 10);
    ASSERT_EQ(log->chosen.size(), 1u);
    EXPECT_EQ(log->chosen[0], UIColor::black());
    // Black has no hue of its own, so going back up the right edge gives red again only if the
    // picker keeps the hue apart from the color.
    screen.drag({370, 700}, {0, -250});
    ASSERT_EQ(log->chosen.size(), 2u);
    EXPECT_LT(log->chosen[1].green(), 0.05) << "black remembers that it was red";
    EXPECT_GT(log->chosen[1].red(), 0.5);

    screen.touchDown(CGPoint{370, 520});
    screen.moveTo({200, 600});
    // Escape comes while the finger is still down. It has to end the drag and not the picker,
    // which the next steps go on using, and the color falls back to the last one chosen.
    screen.press(UIKey::Code::escape);
    screen.touchUp();
    EXPECT_EQ(log->chosen.size(), 2u) << "a drag that is given up chooses nothing";
    EXPECT_EQ(picker->selectedColor(), log->chosen[1]);

    screen.tap("color code");
    screen.type("f2994a");
    screen.press(UIKey::Code::enter);
    ASSERT_EQ(log->chosen.size(), 3u) << "a code can be typed";
    // The green part of f2994a is 0x99, or 153 of 255, which is 0.6. The code is taken in small
    // letters without a hash and shown in capitals with one.
    EXPECT_NEAR(log->chosen[2].green(), 0x99 / 255.0, 1e-3);
    screen.tap("color code");
    screen.type("no code");
    screen.press(UIKey::Code::enter);
    EXPECT_EQ(log->chosen.size(), 3u);
    EXPECT_TRUE(screen.shows("#F2994A")) << "what is none changes nothing";

    // The sheet is 420 high in a window of 844, so its top is at 424 and the fling takes hold 16
    // below it.
    screen.fling({195, 440}, {0, 380});
    screen.wait(0.35);
    EXPECT_EQ(root->presentedViewController(), nullptr);
    EXPECT_EQ(log->finished, 1);
}

// The files differ in ending, in the case of the ending and in folder, so that filtering,
// selection and navigation can be told apart by name.
TEST(PickerTest, documentsAreChosenFolderByFolder) {
    const QUrl folder = appendingPathComponent(FileManager::temporaryDirectory(), u"Stories"_s);
    const QUrl inner = appendingPathComponent(folder, u"Summer"_s);
    FileManager::createDirectory(inner);
    for (const QUrl& file :
         {appendingPathComponent(inner, u"Wind.pellamproj"_s), appendingPathComponent(inner, u"Sea.PELLAMPROJ"_s),
          appendingPathComponent(inner, u"notes.txt"_s), appendingPathComponent(folder, u"Rain.pellamproj"_s)})
        FileManager::write("a story", file);
    // Lives outside the block, because the last answer may come after the screen is gone.
    const auto log = make<FileLog>();
    {
        ScreenDriver screen;
        const auto root = make<UIViewController>();
        screen.window().setRootViewController(root);
        const auto open = [&] {
            const auto picker = make<UIDocumentPickerViewController>(QStringList{u"orvane.pellamproj"_s});
            picker->directoryURL = folder;
            picker->allowsMultipleSelection = true;
            // Without copying, the picker hands out the original addresses, which can be compared
            // with the paths built above.
            picker->asCopy = false;
            picker->delegate = log;
            root->present(picker, true);
            screen.wait(0.35);
            return picker;
        };
        open();
        EXPECT_TRUE(screen.shows("Rain.pellamproj"));
        screen.tap("Summer");
        screen.wait(0.35);
        EXPECT_FALSE(screen.shows("notes.txt"));
        screen.tap("Wind.pellamproj");
        screen.tap("Sea.PELLAMPROJ");
        screen.wait(0.35);
        screen.save("document-picker");
        // A second tap takes Sea out of the selection again, so Done hands over Wind alone.
        screen.tap("Sea.PELLAMPROJ");
        screen.tap("Done");
        screen.wait(0.35);
        EXPECT_EQ(log->picked, std::vector{appendingPathComponent(inner, u"Wind.pellamproj"_s)});
        EXPECT_EQ(root->presentedViewController(), nullptr);

        open();
        // Back also leads out of the folder the picker was opened at.
        screen.tap("Back");
        screen.wait(0.35);
        EXPECT_TRUE(screen.shows("/"));
        screen.press(UIKey::Code::escape);
        screen.wait(0.35);
        EXPECT_EQ(log->cancelled, 1);

        // Nobody has to find the folder of the last file again.
        root->present(make<UIDocumentPickerViewController>(QStringList{u"orvane.pellamproj"_s}), true);
        screen.wait(0.35);
        // No directoryURL is set here, so the picker itself has to come back to Summer, where Wind
        // was picked. It has no delegate either, and its Escape does not count in the log.
        EXPECT_TRUE(screen.shows("Summer"));
        EXPECT_TRUE(screen.shows("Sea.PELLAMPROJ"));
        screen.press(UIKey::Code::escape);
        screen.wait(0.35);

        const auto picker = open();
        picker->asCopy = true;
        picker->choose({appendingPathComponent(folder, u"Rain.pellamproj"_s)});
        // Drops Wind from the first round; otherwise the wait below would end at once with the old
        // answer. The copy must therefore be reported later than choose returns.
        log->picked.clear();
        screen.wait(0.35);
    }
    // The copy arrives in its own time. The assertion also guards the access to the first element
    // below.
    ASSERT_TRUE(runUntil([&] { return !log->picked.empty(); }));
    // A copy has another address but the same file name and contents.
    EXPECT_NE(log->picked[0], appendingPathComponent(folder, u"Rain.pellamproj"_s));
    EXPECT_EQ(log->picked[0].fileName(), "Rain.pellamproj");
    EXPECT_EQ(FileManager::read(log->picked[0]), "a story");
}
