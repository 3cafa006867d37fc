/*
 * Opens the image picker three times on a folder of its own, with all media, films and images
 * allowed in turn, and checks what comes back. photo() makes a JPEG with Exif tags by hand, so the
 * expected metadata is known exactly. The picker's closure collects the media and a delegate
 * counts cancellations; both are compared at the end.
 */
#include "OrvaneKit/ImagePicker.h"

#include "platform/foundation/FileManager.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIDocumentPickerViewController.h"
#include "tests/support/ScreenDriver.h"

#include <QBuffer>
#include <QDataStream>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// A photo with what its camera has written down.
QByteArray photo() {
    // The length is given because the text contains zero bytes, at which it would otherwise end.
    // II announces little-endian numbers, so the stream below has to write them that way.
    QByteArray tags("Exif\0\0II*\0", 10);
    QDataStream to(&tags, QIODevice::Append);
    to.setByteOrder(QDataStream::LittleEndian);
    const auto entry = [&](int tag, int type, int count, int value) {
        to << quint16(tag) << quint16(type) << quint32(count) << quint32(value);
    };
    // Offsets count from II, not from the start of the array. A directory takes 2 bytes for its
    // count, 12 for each entry and 4 for the link to the next: more = 62, place = 80, texts = 110.
    // Adding an entry means changing these sums and the count written before it.
    constexpr int more = 8 + 2 + 4 * 12 + 4, place = more + 2 + 12 + 4, texts = place + 2 + 2 * 12 + 4;
    to << quint32(8) << quint16(4);
    // Values of up to four bytes stand in the entry itself. The first letter goes into the lowest
    // byte, as that one is written first.
    entry(0x010F, 2, 4, 'C' | 'a' << 8 | 'm' << 16);
    entry(0x0112, 3, 1, 1);
    // These two entries hold the offsets of further directories, written below in the same order.
    entry(0x8769, 4, 1, more);
    entry(0x8825, 4, 1, place);
    to << quint32(0) << quint16(1);
    // Twenty bytes do not fit into the entry, so it holds the offset where they stand.
    entry(0x9003, 2, 20, texts);
    to << quint32(0) << quint16(2);
    entry(1, 2, 2, 'S');
    // The three fractions follow the 20 bytes of the date, at 130.
    entry(2, 5, 3, texts + 20);
    to << quint32(0);
    // 19 characters and the zero that ends them.
    to.writeRawData("2019:05:04 03:02:01", 20);
    // Pairs of numerator and denominator: 33 degrees, 30 minutes and 90 / 5 = 18 seconds make
    // 33.505. The S makes it negative.
    for (const int number : {33, 1, 30, 1, 90, 5})
        to << quint32(number);

    QByteArray file;
    QBuffer buffer(&file);
    QImage(30, 20, QImage::Format_RGB32).save(&buffer, "jpg");
    // The length counts its own two bytes: 160 bytes of tags give 162. It is written high byte
    // first, unlike the numbers in the tags. The segment goes in after the first two bytes, which
    // mark the start of a JPEG.
    const int length = int(tags.size()) + 2;
    return file.insert(2, QByteArray("\xff\xe1") + char(length >> 8) + char(length) + tags);
}

} // namespace

TEST(ImagePickerTest, aPhotoOrAFilmComesBackAsWhatItIs) {
    const QUrl folder = appendingPathComponent(FileManager::temporaryDirectory(), u"Holiday"_s);
    FileManager::createDirectory(folder);
    const auto file = [&](const char* name) { return appendingPathComponent(folder, QString::fromLatin1(name)); };
    FileManager::write(photo(), file("beach.jpg"));
    for (const char* name : {"waves.MOV", "notes.txt"})
        FileManager::write("not to be opened", file(name));

    ScreenDriver screen;
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    std::vector<PickedMedia> picked;
    int cancelled = 0;
    const auto open = [&](unsigned allowed) {
        const auto picker = imagePicker(allowed, [&](const PickedMedia& media, UIDocumentPickerViewController& by) {
            picked.push_back(media);
            EXPECT_EQ(by.directoryURL, folder);
        });
        updateWithHandler(*picker, [&](ImagePickerControllerDelegate& on) { on.didCancel = [&] { ++cancelled; }; });
        picker->directoryURL = folder;
        // The film is expected under its own address in the folder, not as a copy elsewhere.
        picker->asCopy = false;
        root->present(picker, true);
        screen.wait(0.35);
    };

    open(MediaFilter::all);
    EXPECT_FALSE(screen.shows("notes.txt"));
    screen.tap("beach.jpg");
    screen.wait(0.35);
    open(MediaFilter::video);
    EXPECT_FALSE(screen.shows("beach.jpg"));
    screen.tap("waves.MOV");
    screen.wait(0.35);
    // Cancelling must not add anything to the two picked before.
    open(MediaFilter::image);
    screen.press(UIKey::Code::escape);
    screen.wait(0.35);

    // Stops here on a wrong count, as the lines below index into the list.
    ASSERT_EQ(picked.size(), 2u);
    EXPECT_EQ(picked[0].type, MediaFilter::image);
    EXPECT_EQ(picked[0].originalImage->size(), CGSize(30, 20));
    EXPECT_FALSE(picked[0].movieUrl);
    const std::map<QString, Value> told{{u"PixelWidth"_s, 30},
                                        {u"PixelHeight"_s, 20},
                                        {u"Make"_s, u"Cam"_s},
                                        {u"Orientation"_s, 1},
                                        {u"DateTimeOriginal"_s, u"2019:05:04 03:02:01"_s},
                                        {u"Latitude"_s, -33.505}};
    // Compares the whole map, so an additional tag would fail as well.
    EXPECT_EQ(picked[0].metaData, told);
    EXPECT_EQ(picked[1].type, MediaFilter::video);
    EXPECT_EQ(picked[1].movieUrl, file("waves.MOV"));
    EXPECT_FALSE(picked[1].originalImage);
    EXPECT_EQ(cancelled, 1);
}
