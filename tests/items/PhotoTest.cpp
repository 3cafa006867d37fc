/*
 * Checks photo items and collages against real files in a temporary home. The fixture makes a
 * project folder, and photo() puts a red picture into it, so later colours tell which file was
 * read. The tests follow a picture from its stored form through reading, editing, cropping and
 * replacing. Throughout, files that exist are not written over, because snapshots for undo and
 * other elements refer to them by name.
 */
#include "PhotoEditorKit/model/EditState.h"
#include "Vantile/catalogue/model/ItemModel.h"
#include "Vantile/items/CollageInfo.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/PhotoEdits.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "tests/support/TemporaryHome.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

Ref<UIImage> plain(const QColor& color, int width = 400, int height = 300) {
    QImage picture(width, height, QImage::Format_RGB32);
    picture.fill(color);
    return make<UIImage>(make<CGImage>(picture));
}

// A missing image gives an invalid colour, which equals no real one, so the comparison fails
// without a crash.
QColor colorOf(const Ref<UIImage>& image) {
    return image ? image->cgImage()->pixels().pixelColor(0, 0) : QColor();
}

// COLOR is a placeholder and no valid JSON; collageText() has to put an encoded gradient in its
// place.
constexpr char collage[] = R"({"collageTemplate":{"id":3,"placeholders":[{"svgPath":"M0 0"}],"dividers":[]},)"
                           R"("items":[{"assetID":"A","fileName":"one.png","type":"image"},)"
                           R"({"fileName":"two.mov","type":"video"}],"transforms":[[1,0,0,1,5,6]],)"
                           R"("canvasSize":[300,400],"borderColor":COLOR,"borderWidth":2,"cornerRadius":4})";

QByteArray collageText() {
    return QByteArray(collage).replace("COLOR", encodeJSON(Gradient(UIColor::white())));
}

} // namespace

class Photos : public testing::Test {
protected:
    // With a red picture in its project.
    Ref<ImageItem> photo() {
        FileManager::write(pngData(plain(Qt::red)), appendingPathComponent(project, u"photo.png"_s));
        auto photo = make<ImageItem>(u"photo.png"_s);
        photo->projectURL = project;
        return photo;
    }
    QUrl newFile(const QColor& color) {
        const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), u"new.png"_s);
        FileManager::write(pngData(plain(color)), file);
        return file;
    }

    // Has to be declared before project: members are initialised in this order, and the folder
    // must be made inside the temporary home.
    const TemporaryHome home;
    const QUrl project = [] {
        const QUrl folder = appendingPathComponent(FileManager::documentDirectory(), u"project"_s);
        FileManager::createDirectory(folder);
        return folder;
    }();
};

TEST_F(Photos, areStoredInTheirForm) {
    // A content mode or crop that cannot be read is dropped without refusing the photo. A folder
    // named in the JSON is ignored; whoever opens the project sets it.
    const auto photo = decodeJSON<Ref<ImageItem>>(
        R"({"id":"x","imageName":"a.png","contentMode":"none","cropInfo":{"scale":1},"projectURL":"file:///etc/"})");
    EXPECT_FALSE(photo->projectURL);
    EXPECT_FALSE(photo->cropIsEnabled);
    EXPECT_EQ(photo->itemModel()->id, u"x");
    EXPECT_EQ(encodeJSON(photo), R"({"id":"x","assetID":null,"imageName":"a.png","transformation":null,)"
                                 R"("cropInfo":null,"contentMode":4,"collageInfo":null})");

    const auto edited = decodeJSON<Ref<ImageItem>>(
        R"({"id":"x","imageName":"a.png","contentMode":9,"photoEditState":"e30=","collageInfo":)" + collageText() +
        "}");
    EXPECT_TRUE(edited->cropIsEnabled);
    // The edit state is stored in Base64 and held as the bytes themselves.
    EXPECT_EQ(edited->photoEditState.get(), "{}");
    // The list has the photo's own file first and then those of its collage, so all that the item
    // needs can be found through it.
    EXPECT_EQ(edited->fileNames(), (std::vector<QString>{"a.png", "one.png", "two.mov"}));
    EXPECT_TRUE(encodeJSON(edited).contains(R"("contentMode":9)"));

    EXPECT_THROW(decodeJSON<Ref<ImageItem>>(R"({"id":"x"})"), DecodingError);
    EXPECT_THROW(decodeJSON<Ref<ImageItem>>(R"({"imageName":"x"})"), DecodingError);
}

TEST_F(Photos, getANewFileForAnEditedPicture) {
    const auto photo = this->photo();
    const auto before = as<ImageItem>(photo->snapshot());
    QString told;
    const Token token = photo->objectWillChange.sink([&] { told = photo->imageName; });
    photo->setEditedImage(plain(Qt::blue));
    // Listeners are told before the change and still see the old name.
    EXPECT_EQ(told, u"photo.png");
    EXPECT_EQ(colorOf(photo->image()), QColor(Qt::blue));
    // The edited picture gets a new name, so the snapshot taken before still finds its red file.
    EXPECT_TRUE(photo->imageName.endsWith(u".heic"));
    EXPECT_EQ(colorOf(photo->copy()->image()), QColor(Qt::blue)) << "read from the file";
    EXPECT_EQ(colorOf(before->image()), QColor(Qt::red)) << "undo finds the old one";
}

TEST_F(Photos, keepTheirPictureWhenTheNewOneCannotBeWritten) {
    const auto photo = this->photo();
    EXPECT_EQ(colorOf(photo->image()), QColor(Qt::red));

    photo->replaceImage(newFile(Qt::blue));
    EXPECT_EQ(colorOf(photo->image()), QColor(Qt::red)) << "another element may show the file that is there";

    // A file in the place of the folder.
    photo->projectURL = newFile(Qt::blue);
    photo->setEditedImage(plain(Qt::blue));
    EXPECT_EQ(photo->imageName, u"photo.png");
    EXPECT_EQ(colorOf(photo->image()), QColor(Qt::red));

    photo->projectURL.reset();
    photo->setEditedImage(plain(Qt::blue));
    EXPECT_EQ(photo->imageName, u"photo.png");
}

TEST_F(Photos, fillTheirElementWithTheMiddle) {
    const auto photo = this->photo();
    // The name is changed first because replaceImage leaves a file that exists as it is.
    photo->imageName = u"second.png"_s;
    photo->replaceImage(newFile(Qt::green), 1);
    EXPECT_FALSE(photo->cropIsEnabled) << "centred pictures are not cropped";

    photo->contentMode = UIViewContentMode::scaleAspectFill;
    photo->imageName = u"third.png"_s;
    photo->replaceImage(newFile(Qt::green), 1);
    ASSERT_TRUE(photo->cropIsEnabled);
    // The 1 is the ratio of the element. A square out of 400 by 300 is 300 wide, and (400 - 300) /
    // 2 = 50 is cut off on either side.
    EXPECT_EQ(photo->transformation.get()->maskFrame, CGRect(50, 0, 300, 300));
    EXPECT_EQ(photo->cropInfo.get()->cropSize, (CGSize{300, 300}));
    EXPECT_EQ(photo->editedImage()->size(), (CGSize{300, 300}));
}

TEST_F(Photos, areShownWithAdjustmentsAndCrop) {
    const auto photo = this->photo();
    EditState state;
    state.values.setValue(AdjustmentKind::exposure, -100);
    photo->photoEditState = encodeJSON(state);
    // The crop is measured in a view of the same size as the picture, so 40 by 30 in the view is
    // 40 by 30 in the picture.
    photo->cropInfo = CropInfo{.cropSize = {40, 30}, .imageViewSize = {400, 300}};
    EXPECT_LT(colorOf(photo->editedImage()).red(), 200);
    EXPECT_EQ(photo->editedImage()->size(), (CGSize{40, 30}));
    // An edit state that cannot be read leaves the colours as they were.
    photo->photoEditState = QByteArray("nonsense");
    EXPECT_EQ(colorOf(photo->editedImage()), QColor(Qt::red));
}

// Masks, crops and shadows are measured by the whole photo.
TEST_F(Photos, areReadAsTheCanvasNeedsThemAndTellTheirTrueSize) {
    const QUrl file = appendingPathComponent(project, u"large.jpg"_s);
    ASSERT_TRUE(plain(Qt::red, 4001, 2999)->cgImage()->pixels().save(file.toLocalFile()));
    const auto photo = make<ImageItem>(u"large.jpg"_s);
    photo->projectURL = project;
    // The size is that of the file although only 2048 pixels across are held. Code that needs the
    // real pixels has to ask for wholeImage().
    EXPECT_EQ(photo->image()->size(), CGSize(4001, 2999));
    EXPECT_EQ(photo->image()->cgImage()->width(), 2048);
    EXPECT_EQ(photo->smallImage()->size(), CGSize(4001, 2999));
    EXPECT_EQ(photo->wholeImage()->cgImage()->width(), 4001);

    // The view is a tenth of the photo, 4001 / 400.1 = 10, so 100 becomes 1000. Cut out of the
    // reduced picture, the same part would have only about 512 pixels.
    photo->cropInfo = CropInfo{.cropSize = {100, 100}, .imageViewSize = {400.1, 299.9}};
    EXPECT_EQ(photo->editedImage()->size(), CGSize(1000, 1000));
    EXPECT_EQ(photo->editedImage()->cgImage()->width(), 1000) << "cut out of the whole";

    const auto before = photo->image();
    photo->forgetImage();
    EXPECT_FALSE(photo->isRead());
    EXPECT_EQ(photo->image()->size(), before->size());
    FileManager::removeItem(file);
    // The file is gone, so the picture in memory is the last one and must not be given up.
    photo->forgetImage();
    EXPECT_TRUE(photo->image()) << "what lies in no file stays";
}

TEST_F(Photos, thatCannotBeReadAreNotTakenForThoseStillToBeRead) {
    FileManager::write(QByteArray(1'000'000, 'x'), appendingPathComponent(project, u"broken.heic"_s));
    const auto photo = make<ImageItem>(u"broken.heic"_s);
    photo->projectURL = project;
    EXPECT_TRUE(photo->isSlowToRead());
    EXPECT_FALSE(photo->image());
    photo->forgetImage();
    // The failed attempt is remembered even after forgetImage. Otherwise the photo would count as
    // still to be read for good.
    EXPECT_FALSE(photo->isSlowToRead());
}

TEST_F(Photos, keepThePicturesOfTheirEditsAsFiles) {
    const auto photo = this->photo();
    EditState state{.bakedBasePNG = pngData(plain(Qt::green)), .cropBasePNG = pngData(plain(Qt::blue))};
    const QByteArray whole = encodeJSON(state);
    // Moves both PNGs out of the state into files, and what stays behind is under 300 bytes.
    // withPhotoEditFiles puts them back, byte for byte.
    setPhotoEdits(*photo, whole);
    EXPECT_LT(photo->photoEditState.get()->size(), 300);
    // The baked picture is shown, neither the red photo nor the blue base of the crop.
    EXPECT_EQ(colorOf(photo->editedImage()), QColor(Qt::green));
    EXPECT_EQ(withPhotoEditFiles(*photo->photoEditState.get(), photo->projectURL), whole);

    const auto read = decodeJSON<Ref<ImageItem>>(encodeJSON(photo));
    read->projectURL = photo->projectURL;
    EXPECT_EQ(withPhotoEditFiles(*read->photoEditState.get(), read->projectURL), whole);
    // The photo itself and the two pictures of its edits.
    EXPECT_EQ(read->fileNames().size(), 3u);

    // Only what is new is written; undo still finds the old one.
    const auto before = as<ImageItem>(photo->snapshot());
    const auto first = photoEditFiles(photo->photoEditState);
    state.bakedBasePNG = pngData(plain(Qt::yellow));
    setPhotoEdits(*photo, encodeJSON(state));
    // The base of the crop has not changed and keeps its file. The baked picture gets a new one,
    // so the snapshot still shows green.
    EXPECT_EQ(photoEditFiles(photo->photoEditState)[1], first[1]);
    EXPECT_EQ(colorOf(photo->editedImage()), QColor(Qt::yellow));
    EXPECT_EQ(colorOf(before->editedImage()), QColor(Qt::green));
}

TEST_F(Photos, haveACopyForDuplicatesAndOneForUndo) {
    const auto photo = this->photo();
    photo->id = u"mine"_s;
    photo->assetID = u"asset"_s;
    photo->cropInfo = CropInfo();
    photo->collageInfo = decodeJSON<Ref<CollageInfo>>(collageText());

    const auto duplicate = as<ImageItem>(photo->duplicate());
    // A duplicate goes back to the default id and loses its asset and collage, but keeps its crop
    // and folder. A snapshot keeps all of it.
    EXPECT_EQ(duplicate->id, u"imageItem");
    EXPECT_FALSE(duplicate->assetID);
    EXPECT_FALSE(duplicate->collageInfo);
    EXPECT_TRUE(duplicate->cropIsEnabled);
    EXPECT_EQ(duplicate->projectURL, photo->projectURL);

    const auto all = as<ImageItem>(photo->snapshot());
    EXPECT_EQ(encodeJSON(all), encodeJSON(photo));
    // The snapshot refers to the same collage and the same picture in memory; neither is read or
    // copied again.
    EXPECT_EQ(all->collageInfo, photo->collageInfo);
    EXPECT_EQ(all->image(), photo->image()) << "read once";
}

// Projects come from strangers.
TEST_F(Photos, readNothingOutsideOfTheirProject) {
    const QUrl outside = appendingPathComponent(FileManager::documentDirectory(), u"secret.png"_s);
    FileManager::write(pngData(plain(Qt::red)), outside);
    // A step upwards, an absolute path and the parent folder itself.
    for (const QString& name : {u"../secret.png"_s, outside.toLocalFile(), u".."_s}) {
        const auto photo = make<ImageItem>(name);
        photo->projectURL = project;
        EXPECT_FALSE(photo->image()) << name.toStdString();
        // Such names must not be written to either; the last line checks that the file outside is
        // still red.
        photo->replaceImage(newFile(Qt::blue));
        EXPECT_FALSE(photo->image()) << name.toStdString();

        CollageInfoItem cell;
        cell.fileName = name;
        cell.projectURL = project;
        cell.loadMedia();
        EXPECT_FALSE(cell.image) << name.toStdString();
    }
    EXPECT_EQ(colorOf(UIImage::fromFile(outside.toLocalFile())), QColor(Qt::red));
}

TEST_F(Photos, collagesAreStoredWhole) {
    const auto read = decodeJSON<Ref<CollageInfo>>(collageText());
    EXPECT_EQ(read->items[0]->assetID, u"A");
    // The asset of a cell is read but not written back.
    EXPECT_EQ(encodeJSON(read), collageText().replace(R"("assetID":"A",)", ""));

    for (const char* key : {"transforms", "cornerRadius", "collageTemplate"}) {
        // Renaming a key makes it missing. The collage alone is refused, while a photo that holds
        // it is read without it.
        const QByteArray broken = collageText().replace(key, "other");
        EXPECT_THROW(decodeJSON<Ref<CollageInfo>>(broken), DecodingError) << key;
        const auto photo = decodeJSON<Ref<ImageItem>>(R"({"id":"x","imageName":"a","collageInfo":)" + broken + "}");
        EXPECT_FALSE(photo->collageInfo) << "the photo stays";
    }
}

TEST_F(Photos, cellsFindTheirFileInTheProjectFirst) {
    CollageInfoItem cell;
    cell.fileName = u"photo.png"_s;
    cell.loadMedia();
    // With neither a folder nor a temporary path there is no medium, and the size is zero.
    EXPECT_EQ(cell.mediaSize(), CGSize());
    cell.tempPath = newFile(Qt::blue);
    // Called for its file alone, so that a red one lies in the project beside the blue temporary
    // one. The failed load before must not keep the cell from trying again.
    photo();
    cell.projectURL = project;
    cell.loadMedia();
    EXPECT_EQ(colorOf(cell.previewImage), QColor(Qt::red));
    EXPECT_EQ(cell.mediaSize(), (CGSize{400, 300}));
    const auto first = cell.image;
    cell.loadMedia();
    EXPECT_EQ(cell.image, first) << "read once";
}
