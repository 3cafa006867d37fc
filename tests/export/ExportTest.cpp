// What comes out of an export, against what the canvas shows.

#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/export/ExportQuality.h"
#include "Vantile/export/PageFilm.h"
#include "Vantile/export/ShareDestinations.h"
#include "Vantile/export/exportElement.h"
#include "Vantile/export/exportPage.h"
#include "Vantile/export/renderSceneImage.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/store/Project.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/ProcessInfo.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "tests/export/Story.h"
#include "tests/support/KeptPictures.h"

namespace {

QImage patch(const QColor& color, int side = 120) {
    QImage picture(side, side, QImage::Format_RGB32);
    picture.fill(color);
    return picture;
}

QImage readPicture(const ExportResult& result) {
    return QImage(result.files.front().toLocalFile()).convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

class Export : public Story {
protected:
    // Three patches, of which the first one added lies at the back, and a word that comes later.
    void decorate() {
        addPicture(patch(QColor(220, 70, 60)), {0.1, 0.1, 0.5, 0.28125});
        const auto turned = addPicture(patch(QColor(60, 120, 220)), {0.3, 0.25, 0.5, 0.28125});
        turned->transform = CATransform3D::rotation(0.3, 0, 0, 1).scaledBy(0.8, 0.8, 1);
        turned->additionalInfo->cornerRadius = 0.2;
        addPicture(patch(QColor(240, 200, 70)), {0.45, 0.4, 0.4, 0.225})->additionalInfo->alpha = 0.7;
        appearAt(*addText(QStringLiteral("make a wish"), {0.1, 0.7, 0.8, 0.15}), 1, 2);
    }
};

} // namespace

TEST_F(Export, TheFilmShowsWhatTheCanvasShows) {
    setFilm(2);
    decorate();
    std::vector<double> progress;
    const ExportResult result =
        finish(exportPage(page, {360, 640}, [&](double done, ExportType) { progress.push_back(done); }));
    EXPECT_EQ(result.type, ExportType::video);
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    const std::vector<Picture> film = pictures(result.files.front());
    ASSERT_EQ(film.size(), 60u);
    for (const std::size_t number : {0, 15, 45, 59}) {
        const double time = double(number) / 30;
        const QImage seen = smallCanvas(time);
        EXPECT_LT(difference(film[number].image, seen), 3) << "at " << time;
    }
    keep("export-film", film[45].image);
    keep("export-film-canvas", smallCanvas(1.5));
}

TEST_F(Export, WhatIsTurnedTiltedGroupedOrUnderWayLooksTheSame) {
    setFilm(2);
    setBackdrop(patch(QColor(70, 110, 90)), {0, -0.1, 1.2, 0.675});
    page->backgroundModel->transform = CATransform3D::rotation(0.2, 0, 0, 1).scaledBy(0.6, 0.6, 1);

    const auto tilted = addPicture(patch(QColor(220, 70, 60)), {0.5, 0.05, 0.4, 0.225});
    tilted->transform = CATransform3D::rotation(1, 0, 1, 0);
    const auto arriving = addPicture(patch(QColor(60, 120, 220)), {0.1, 0.05, 0.3, 0.16875});
    arriving->additionalInfo->animationIn = AnimationEffect::slideLeftIn;
    arriving->additionalInfo->animationInDuration = 1;
    const std::vector members{addPicture(patch(QColor(240, 200, 70)), {0.2, 0.6, 0.3, 0.16875}),
                              addPicture(patch(QColor(250, 250, 250)), {0.4, 0.7, 0.3, 0.16875})};
    const auto group = make<EditorGroupModel>(QStringLiteral("Group"), make<GroupAdditionalInfo>());
    page->addGroup(group, 0);
    for (const auto& member : members)
        page->moveItem(member->id, {.groupID = group->id});
    group->transform = CATransform3D::rotation(-0.4, 0, 0, 1).scaledBy(1.3, 1.3, 1);
    group->additionalInfo->cornerRadius = 0.3;
    group->additionalInfo->shadowColor = Gradient(UIColor::black());
    group->additionalInfo->shadowEnabled = true;

    const std::vector<Picture> film = pictures(finish(exportPage(page, {360, 640})).files.front());
    for (const std::size_t number : {10, 45}) {
        const QImage seen = smallCanvas(double(number) / 30);
        EXPECT_LT(difference(film.at(number).image, seen), 3) << "picture " << number;
        keep(number == 10 ? "export-turned" : "export-turned-later", film[number].image);
        keep(number == 10 ? "export-turned-canvas" : "export-turned-canvas-later", seen);
    }
}

TEST_F(Export, ThePictureShowsThePageAtItsBeginning) {
    setPhoto();
    decorate();
    const ExportResult result = finish(exportPage(page, page->renderSize()));
    EXPECT_EQ(result.type, ExportType::image);
    const QImage picture = readPicture(result);
    ASSERT_EQ(picture.size(), QSize(1080, 1920));
    EXPECT_LT(difference(picture.scaled(720, 1280, Qt::IgnoreAspectRatio, Qt::SmoothTransformation), canvas(0)), 1.5);
    keep("export-picture", picture);
}

TEST_F(Export, HiddenThingsStayHiddenAndFilmsHaveTheirFirstPicture) {
    setFilm(1);
    const auto element = addPicture(patch(Qt::red), {0, 0, 1, 0.5625});
    element->additionalInfo->isHidden = true;
    const QImage picture = readPicture(finish(renderSceneImage(page, {90, 160})));
    EXPECT_EQ(picture.size(), QSize(1080, 1920)) << "a small page is enlarged";
    EXPECT_EQ(numberOn(picture), 0);
    EXPECT_EQ(readPicture(finish(renderSceneImage(page, {2000, 3000}))).size(), QSize(2000, 3000));
}

TEST_F(Export, AnElementAloneStandsOnAClearGround) {
    const auto element = addPicture(patch(QColor(60, 120, 220), 50), {0.3, 0.3, 0.2, 0.1});
    element->transform = CATransform3D::rotation(0.5, 0, 0, 1);
    const ExportResult result = finish(exportElement(element));
    EXPECT_EQ(result.type, ExportType::sticker);
    const QImage picture = readPicture(result);
    ASSERT_EQ(picture.size(), QSize(500, 500));
    EXPECT_EQ(picture.pixelColor(250, 250), QColor(60, 120, 220));
    EXPECT_EQ(picture.pixelColor(180, 180), QColor(60, 120, 220)) << "upright";
    EXPECT_EQ(qAlpha(picture.pixel(150, 250)), 0);

    element->additionalInfo->outlineSize = 0.5;
    element->additionalInfo->outlineEnabled = true;
    const QImage outlined = readPicture(finish(exportElement(element)));
    int right = outlined.width() / 2;
    while (right < outlined.width() && qAlpha(outlined.pixel(right, outlined.height() / 2)) > 0)
        ++right;
    EXPECT_EQ(outlined.pixelColor(right - 3, outlined.height() / 2), QColor(Qt::white));
    EXPECT_GT(right - outlined.width() / 2, 85) << "the outline is not cut off";
}

TEST_F(Export, LettersThatMoveGoOnMovingInAGIF) {
    const ExportResult result = finish(exportElement(addText(QStringLiteral("wow"), {0, 0.4, 1, 0.2}, "Jelly")));
    EXPECT_EQ(result.type, ExportType::gif);
    const auto file = CGImageSource::create(FileManager::read(result.files.front()));
    ASSERT_TRUE(file);
    EXPECT_EQ(file->type(), CGImageSource::Type::gif);
    EXPECT_GT(file->count(), 4);
}

TEST_F(Export, EachPageBecomesAPicture) {
    setPhoto();
    project->addPage();
    project->addPage();
    project->currentModel->setBackground(nullptr);
    const ExportResult result = finish(exportPages(project));
    ASSERT_EQ(result.files.size(), 3u);
    const auto picture = [&](std::size_t page) { return QImage(result.files[page].toLocalFile()); };
    EXPECT_LT(difference(picture(0), picture(1)), 0.5);
    EXPECT_GT(difference(picture(0), picture(2)), 50);
}

TEST_F(Export, ACancelledExportLeavesNothing) {
    setFilm(8);
    double progress = 0;
    bool hasEnded = false;
    const TaskHandle task = Task<>::start([&]() -> Task<> {
        try {
            co_await exportPage(page, {720, 1280}, [&](double done, ExportType) { progress = done; });
        } catch (const Error&) {
            hasEnded = true;
        }
    });
    ASSERT_TRUE(waitUntil([&] { return progress > 0; }));
    task.cancel();
    EXPECT_TRUE(waitUntil([&] { return hasEnded; }));
    EXPECT_LT(progress, 1);
    EXPECT_TRUE(exportedFiles().isEmpty());
}

TEST_F(Export, AFullDiskIsToldAndLeavesNothing) {
    setFilm(1);
    EXPECT_TRUE(isDiskFull(failOnFullDisk(exportPage(page, {360, 640}))));
    setPhoto();
    EXPECT_TRUE(isDiskFull(failOnFullDisk(exportPage(page, {360, 640}))));
    EXPECT_TRUE(exportedFiles().isEmpty());
}

TEST_F(Export, AFilmThatIsGoneIsAFailure) {
    setFilm(1);
    for (const auto& item : FileManager::itemsInDirectory(project->url()))
        FileManager::removeItem(item.url);
    page->videoClips.front()->projectURL = project->url();
    EXPECT_THROW(finish(exportPage(page, {360, 640})), Error);
}

TEST_F(Export, QualityHasItsLimits) {
    struct Case {
        bool isFilm;
        std::int64_t memory;
        CGSize largest;
    };
    auto& computer = ProcessInfo::processInfo();
    for (const auto& [isFilm, memory, largest] :
         {Case{false, 4LL << 30, {2304, 4096}}, Case{true, 4LL << 30, {2160, 3840}},
          Case{true, 2LL << 30, {1440, 2560}}}) {
        computer.assumedPhysicalMemory = memory;
        isFilm ? setFilm(0.2) : setPhoto();
        EXPECT_EQ(largestRenderSize(*page), largest);
    }
    computer.assumedPhysicalMemory = std::nullopt;
    setPhoto();
    EXPECT_TRUE(canImproveQuality(*page));
    improveQuality(*page);
    EXPECT_EQ(page->renderSize(), CGSize(2304, 4096));
    EXPECT_FALSE(canImproveQuality(*page));

    EXPECT_EQ(frameDuration({1920, 1080}, 60), CMTime(1, 60));
    EXPECT_EQ(frameDuration({1920, 1088}, 60), CMTime(1, 30));
    EXPECT_EQ(frameDuration({1920, 1080}, 0), CMTime(1, 30));
}
