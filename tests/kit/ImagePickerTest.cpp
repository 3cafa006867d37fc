#include "OrvaneKit/ImagePicker.h"

#include "platform/foundation/FileManager.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIDocumentPickerViewController.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

TEST(ImagePickerTest, aPhotoOrAFilmComesBackAsWhatItIs) {
    const QUrl folder = appendingPathComponent(FileManager::temporaryDirectory(), QStringLiteral("Holiday"));
    FileManager::createDirectory(folder);
    const auto file = [&](const char* name) { return appendingPathComponent(folder, QString::fromLatin1(name)); };
    QImage(30, 20, QImage::Format_RGB32).save(file("beach.png").toLocalFile());
    for (const char* name : {"waves.MOV", "notes.txt"})
        FileManager::write("not to be opened", file(name));

    ScreenDriver screen;
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    std::vector<PickedMedia> picked;
    int cancelled = 0;
    const auto open = [&](unsigned allowed) {
        const auto picker = imagePicker(allowed, [&](const PickedMedia& media) { picked.push_back(media); });
        updateWithHandler(*picker, [&](ImagePickerControllerDelegate& on) { on.didCancel = [&] { ++cancelled; }; });
        picker->directoryURL = folder;
        picker->asCopy = false;
        root->present(picker, true);
        screen.wait(0.35);
    };

    open(MediaFilter::all);
    EXPECT_FALSE(screen.shows("notes.txt"));
    screen.tap("beach.png");
    screen.wait(0.35);
    open(MediaFilter::video);
    EXPECT_FALSE(screen.shows("beach.png"));
    screen.tap("waves.MOV");
    screen.wait(0.35);
    open(MediaFilter::image);
    screen.press(UIKey::Code::escape);
    screen.wait(0.35);

    ASSERT_EQ(picked.size(), 2u);
    EXPECT_EQ(picked[0].type, MediaFilter::image);
    EXPECT_EQ(picked[0].originalImage->size(), CGSize(30, 20));
    EXPECT_FALSE(picked[0].movieUrl);
    EXPECT_EQ(picked[1].type, MediaFilter::video);
    EXPECT_EQ(picked[1].movieUrl, file("waves.MOV"));
    EXPECT_FALSE(picked[1].originalImage);
    EXPECT_EQ(cancelled, 1);
}
