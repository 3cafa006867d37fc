// What comes out of an export, against what the canvas shows.

#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/export/ExportQuality.h"
#include "Vantile/export/PageFilm.h"
#include "Vantile/export/ShareDestinations.h"
#include "Vantile/export/exportElement.h"
#include "Vantile/export/exportPage.h"
#include "Vantile/export/exportType.h"
#include "Vantile/export/renderSceneImage.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/FilterInfo.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/NoiseInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/explanation.h"
#include "animated-image/ZqAnimatedImage.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/ProcessInfo.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"
#include "tests/export/Story.h"
#include "tests/support/KeptPictures.h"
#include "tests/support/Sheet.h"

#include <QFile>
#include <QFileInfo>
#include <QPainter>

using namespace Qt::StringLiterals;

namespace {

// Without a side the patch is 120 by 120. Patches serve both as photos put on a page and as plain
// reference colours, and then the side has to match the region they are compared with.
QImage patch(const QColor& color, int side = 120) {
    QImage picture(side, side, QImage::Format_RGB32);
    picture.fill(color);
    return picture;
}

// Colours and edges everywhere.
QImage garden() {
    QImage picture(360, 640, QImage::Format_RGB32);
    QPainter painter(&picture);
    QLinearGradient light(0, 0, 360, 640);
    light.setColorAt(0, QColor(250, 190, 90));
    light.setColorAt(1, QColor(40, 90, 170));
    painter.fillRect(picture.rect(), light);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    for (int i = 0; i < 12; ++i) {
        painter.setBrush(QColor::fromHsv(i * 30, 220, 230));
        // Three columns and four rows: for i = 7 the centre is 60 + 1 * 120 = 180 across and 80 +
        // 2 * 160 = 400 down. Hues go from 0 to 330 in steps of 30, so no two discs share a
        // colour.
        painter.drawEllipse(QPoint(60 + i % 3 * 120, 80 + i / 3 * 160), 40, 40);
    }
    return picture;
}

// Used as a mask, so the clear ground matters as much as the disc: of 200 pixels the outer 20 on
// each side stay transparent.
QImage disc() {
    QImage picture(200, 200, QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::white);
    painter.drawEllipse(20, 20, 160, 160);
    return picture;
}

// Takes the first file of the result, so there has to be one. The common format lets pictures with
// and without transparency be compared. A file that can't be read gives a null picture of size 0
// by 0.
QImage readPicture(const ExportResult& result) {
    return QImage(result.files.front().toLocalFile()).convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

class Export : public Story {
protected:
    // Three patches, of which the first one added lies at the back, and a word that comes later.
    void decorate() {
        // Places are fractions of the page. On 360 by 640, a width of 0.5 and a height of 0.28125
        // are both 180 pixels, so the square patch keeps its shape.
        addPicture(patch(QColor(220, 70, 60)), {0.1, 0.1, 0.5, 0.28125});
        const auto turned = addPicture(patch(QColor(60, 120, 220)), {0.3, 0.25, 0.5, 0.28125});
        turned->transform = CATransform3D::rotation(0.3, 0, 0, 1).scaledBy(0.8, 0.8, 1);
        turned->additionalInfo->cornerRadius = 0.2;
        addPicture(patch(QColor(240, 200, 70)), {0.45, 0.4, 0.4, 0.225})->additionalInfo->alpha = 0.7;
        appearAt(*addText(u"make a wish"_s, {0.1, 0.7, 0.8, 0.15}), 1, 2);
    }
};

} // namespace

TEST_F(Export, TheFilmShowsWhatTheCanvasShows) {
    setFilm(2);
    decorate();
    // The callback runs during the export and notes each step, so that it can be checked
    // afterwards that the progress never goes back.
    std::vector<double> progress;
    const ExportResult result =
        finish(exportPage(page, {360, 640}, [&](double done, ExportType) { progress.push_back(done); }));
    EXPECT_EQ(result.type, ExportType::video);
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    const std::vector<Picture> film = pictures(result.files.front());
    // Two seconds at 30 pictures a second. This has to stop the test when it fails, because the
    // loop reads the film by index.
    ASSERT_EQ(film.size(), 60u);
    // Pictures 0 and 15 are at 0 and 0.5 seconds, before the word comes. Pictures 45 and 59 are at
    // 1.5 and about 1.97 seconds, while it is there.
    for (const std::size_t number : {0, 15, 45, 59}) {
        const double time = double(number) / 30;
        const QImage seen = smallCanvas(time);
        EXPECT_LT(difference(film[number].image, seen), 3) << "at " << time;
    }
    keep("export-film", film[45].image);
    keep("export-film-canvas", smallCanvas(1.5));
}

// Applies one tool after another to the film of the page and renders it three ways: on the canvas,
// as an exported film and as a still. The canvas is the measure for the other two, and it must
// itself differ from the plain film.
TEST_F(Export, EachToolOfAFilmShowsOnTheCanvasAndInWhatLeaves) {
    using Look = std::function<void(ItemAdditionalInfo&)>;
    // This and the outline have names of their own because the masked outline applies both to the
    // same film.
    const auto mask = [this](ItemAdditionalInfo& film) { film.mask = sticker(disc()); };
    const auto outline = [](ItemAdditionalInfo& film) {
        film.outlineColor = Gradient(UIColor(1, 0.9, 0.2));
        film.outlineSize = 0.5;
        film.outlineEnabled = true;
    };
    const std::pair<const char*, Look> tools[] = {
        {"plain", [](ItemAdditionalInfo&) {}},
        {"corners", [](ItemAdditionalInfo& film) { film.cornerRadius = 0.5; }},
        {"mask", mask},
        {"shadow",
         [](ItemAdditionalInfo& film) {
             film.shadowColor = Gradient(UIColor::black());
             film.shadowRadius = 8;
             film.shadowOffset = CGSize{20, 20};
             film.shadowEnabled = true;
         }},
        {"opacity", [](ItemAdditionalInfo& film) { film.alpha = 0.4; }},
        {"glass",
         [](ItemAdditionalInfo& film) {
             film.glassinessInfo = make<GlassinessInfo>(GlassinessInfo::MaterialType::materialDark);
         }},
        {"outline", outline},
        {"masked outline",
         [&](ItemAdditionalInfo& film) {
             mask(film);
             outline(film);
         }},
        {"blur", [](ItemAdditionalInfo& film) { film.blurInfo = make<BlurInfo>(BlurInfo::BlurType::gaussian); }},
        {"noise",
         [](ItemAdditionalInfo& film) { film.noiseInfo = make<NoiseInfo>(NoiseInfo::NoiseType::pixellate, 0.8); }},
        {"filter",
         [](ItemAdditionalInfo& film) { film.filterInfo = make<FilterInfo>(FilterInfo::FilterType::photoEffectNoir); }},
        {"blend mode",
         [](ItemAdditionalInfo& film) {
             film.compositionFilter =
                 make<CompositionFilterInfo>(CompositionFilterInfo::CompositionType::differenceBlendMode);
         }},
    };
    // The square patch becomes 648 by 640 pixels and reaches past both sides of the page, so there
    // is ground behind the film wherever a tool lets something through.
    setBackdrop(patch(QColor(120, 170, 130)), {-0.4, 0, 1.8, 1});
    std::vector<Named> seen;
    QImage plain;
    for (const auto& [name, use] : tools) {
        setFilm(garden());
        // Leaves 3 percent of the page free on each side, about 11 pixels across, so that shadows,
        // outlines and cut corners have ground to show against.
        page->setClipPlacement(0, {0.03, 0.03, 0.94, 0.94}, CATransform3D());
        use(*page->backgroundModel->additionalInfo.get());
        const QImage canvas = canvasAtStart(),
                     film = pictures(finish(exportPage(page, {360, 640})).files.front()).front().image,
                     still = readPicture(finish(renderSceneImage(page, {360, 640})))
                                 .scaled(360, 640, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        // The first look in the list becomes the reference for the others, so "plain" has to stay
        // at the front.
        if (plain.isNull()) plain = canvas;
        // The plain film has nothing to differ from, and a fixed 4 stands in for its effect. That
        // passes the check for a visible effect and gives its still the limit of 1.5.
        const double effect = seen.empty() ? 4 : difference(canvas, plain);
        EXPECT_GT(effect, 2) << name;
        // The limit shrinks with weak tools. An effect of 2.4 allows 1.2 and anything from 3 on
        // allows 1.5, so a still that left the tool out would differ by about the whole effect and
        // fail.
        EXPECT_LT(difference(canvas, still), std::min(effect / 2, 1.5)) << name;
        // The encoder adds some noise.
        EXPECT_LT(difference(canvas, film), 2) << name;
        for (const QImage& picture : {canvas, film, still})
            seen.push_back({QLatin1String(name), picture});
    }
    sheet("export-film-tools", 9, seen);
}

TEST_F(Export, AFilmAsAWholeComesAndGoesAsOnTheCanvas) {
    const QColor ground(120, 170, 130);
    setBackdrop(patch(ground), {-0.4, 0, 1.8, 1});
    setFilm(2);
    const auto settings = page->backgroundModel->additionalInfo.get();
    settings->animationIn = AnimationEffect::fadeIn;
    settings->animationOut = AnimationEffect::slideLeftOut;
    const std::vector<Picture> film = pictures(finish(exportPage(page, {360, 640})).files.front());
    ASSERT_EQ(film.size(), 60u);
    std::vector<double> covered;
    // At 30 pictures a second these are 0, 0.2, 1 and about 1.87 seconds: the start of the fade, a
    // moment within it, the film at rest and the film on its way out.
    for (const std::size_t number : {0, 6, 30, 56}) {
        const QImage seen = smallCanvas(double(number) / 30);
        EXPECT_LT(difference(film[number].image, seen), 3) << number;
        // The distance of the canvas from the bare ground tells how much of the film is there. It
        // should grow during the fade and fall again during the slide, and this rules out a canvas
        // and an export that agree because neither moves.
        covered.push_back(difference(seen, patch(ground, 640).copy(0, 0, 360, 640)));
    }
    EXPECT_LT(covered[0], covered[1]);
    EXPECT_LT(covered[1], covered[2]);
    EXPECT_GT(covered[2], covered[3]);
}

TEST_F(Export, TheOutlineOfAFilmIsAroundTheClipThatIsSeen) {
    setBackdrop(patch(QColor(120, 170, 130)), {-0.4, 0, 1.8, 1});
    setFilm(1);
    page->duplicateClip(0);
    // The second clip gets a place unlike that of the first, so an outline still drawn around the
    // first one would show up as a difference.
    page->setClipPlacement(1, {0.2, 0.3, 0.6, 0.4}, CATransform3D());
    page->backgroundModel->additionalInfo->outlineColor = Gradient(UIColor(1, 0.9, 0.2));
    page->backgroundModel->additionalInfo->outlineEnabled = true;
    const std::vector<Picture> film = pictures(finish(exportPage(page, {360, 640})).files.front());
    ASSERT_EQ(film.size(), 60u);
    // Each clip lasts a second, so picture 45, at 1.5 seconds, is in the middle of the second one.
    EXPECT_LT(difference(film[45].image, playedCanvas(1.5)), 3);
}

TEST_F(Export, BetweenTwoClipsTheOutlineOfTheFilmIsARimThatGoesAlong) {
    const QColor ground(120, 170, 130), rim(255, 0, 0);
    setBackdrop(patch(ground), {-0.4, 0, 1.8, 1});
    setFilm(1);
    page->duplicateClip(0);
    page->setClipPlacement(0, {0.1, 0.1, 0.8, 0.3}, CATransform3D());
    page->setClipPlacement(1, {0.1, 0.6, 0.8, 0.3}, CATransform3D());
    page->backgroundModel->additionalInfo->outlineColor = Gradient(UIColor(1, 0, 0));
    page->backgroundModel->additionalInfo->outlineEnabled = true;
    struct Case {
        ClipTransitionType type;
        // The transition takes the pictures 18 to 29.
        std::size_t picture;
        // Lies inside the place of a clip and yet has to show the ground. For the dissolve, 130 to
        // 230 across and 430 to 530 down is within the second clip's 36 to 324 and 384 to 576. An
        // outline painted as a filled shape would colour it.
        QRect empty;
        // A single pixel that the red rim has to cover at that moment.
        QPoint edge;
    };
    // The dissolve is looked at in its first picture, 18, when the second clip has hardly begun to
    // appear. The push is looked at in picture 24, halfway through its twelve pictures.
    for (const Case& c : {Case{ClipTransitionType::dissolve, 18, {130, 430, 100, 100}, {180, 417}},
                          Case{ClipTransitionType::pushLeft, 24, {160, 80, 100, 100}, {146, 160}}}) {
        page->setTransition(c.type, 0.4, 0);
        const std::vector<Picture> film = pictures(finish(exportPage(page, {360, 640})).files.front());
        // The clips overlap during the transition: 30 + 30 pictures less the 12 of 0.4 seconds.
        ASSERT_EQ(film.size(), 48u);
        // Film and canvas are both held against fixed colours instead of against each other, so a
        // mistake that they share is found too.
        for (const QImage& seen : {film[c.picture].image, playedCanvas(double(c.picture) / 30)}) {
            EXPECT_LT(difference(seen.copy(c.empty), patch(ground, 100)), 12);
            EXPECT_LT(difference(seen.copy(QRect(c.edge, QSize(1, 1))), patch(rim, 1)), 60);
        }
    }
}

// A film begins at time 0, but what is added at the opening playhead starts at 0.001 seconds. The
// first picture must include it all the same, while a start at 0.002 seconds is already too late.
TEST_F(Export, WhatIsAddedWhenThePageOpensIsThereFromTheStart) {
    setFilm(0.2);
    // The playhead is at the first millisecond.
    const auto element = addPicture(patch(QColor(220, 70, 60)), {0, 0, 1, 0.5625});
    ASSERT_EQ(element->additionalInfo->startTime, CMTime(1, 1000));
    const auto isSeen = [](const QImage& picture) {
        // The element covers the full width and, with 0.5625 of the height, a square at the top of
        // the page. The corner of 100 pixels is therefore inside it in the small film as well as
        // in the larger still.
        return difference(picture.copy(0, 0, 100, 100), patch(QColor(220, 70, 60), 100)) < 6;
    };
    EXPECT_TRUE(isSeen(pictures(finish(exportPage(page, {360, 640})).files.front()).front().image));
    EXPECT_TRUE(isSeen(readPicture(finish(renderSceneImage(page, {360, 640})))));
    EXPECT_TRUE(isSeen(smallCanvas(0)));
    element->additionalInfo->startTime = CMTime(2, 1000);
    EXPECT_FALSE(isSeen(readPicture(finish(renderSceneImage(page, {360, 640})))));
}

TEST_F(Export, WhatIsTurnedTiltedGroupedOrUnderWayLooksTheSame) {
    setFilm(2);
    setBackdrop(patch(QColor(70, 110, 90)), {0, -0.1, 1.2, 0.675});
    page->backgroundModel->transform = CATransform3D::rotation(0.2, 0, 0, 1).scaledBy(0.6, 0.6, 1);

    const auto tilted = addPicture(patch(QColor(220, 70, 60)), {0.5, 0.05, 0.4, 0.225});
    tilted->transform = CATransform3D::rotation(1, 0, 1, 0);
    const auto arriving = addPicture(patch(QColor(60, 120, 220)), {0.1, 0.05, 0.3, 0.16875});
    // The slide takes one second, so picture 10, at a third of a second, catches the element on
    // its way, and picture 45, at 1.5 seconds, shows it in place.
    arriving->additionalInfo->animationIn = AnimationEffect::slideLeftIn;
    arriving->additionalInfo->animationInDuration = 1;
    const std::vector members{addPicture(patch(QColor(240, 200, 70)), {0.2, 0.6, 0.3, 0.16875}),
                              addPicture(patch(QColor(250, 250, 250)), {0.4, 0.7, 0.3, 0.16875})};
    const auto group = make<EditorGroupModel>(u"Group"_s, make<GroupAdditionalInfo>());
    // The group joins the page before its members do, since they are moved into it by its id.
    page->addGroup(group, 0);
    for (const auto& member : members)
        page->moveItem(member->id, {.groupID = group->id});
    // Turn, scale, corners and shadow belong to the group, so they have to apply to both members
    // together, on top of the places the members have themselves.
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

TEST_F(Export, LettersInAnEnlargedFolderAreAsSharpAsOthers) {
    // The centre of the text is at 0.4 + 0.1 and 0.47 + 0.03, the middle of the page. Enlarged
    // four times it fills 0.8 by 0.24 and still fits, whether the text or its folder is scaled.
    const auto text = addText(u"wish"_s, {0.4, 0.47, 0.2, 0.06});
    const CATransform3D enlarged = CATransform3D::scale(4, 4, 1);
    text->transform = enlarged;
    const QImage alone = readPicture(finish(renderSceneImage(page, page->renderSize())));
    // The text goes back to its own size before the folder is enlarged, or the two scales would
    // multiply to sixteen.
    text->transform = CATransform3D();
    const auto folder = make<EditorGroupModel>(u"Group"_s, make<GroupAdditionalInfo>());
    page->addGroup(folder, 0);
    page->moveItem(text->id, {.groupID = folder->id});
    folder->transform = enlarged;
    const QImage inFolder = readPicture(finish(renderSceneImage(page, page->renderSize())));
    // The limit is tight because the place is the same in both pictures. What could differ is the
    // sharpness, if the letters were painted small and then stretched with the folder.
    EXPECT_LT(difference(alone, inFolder), 0.05);
    keep("export-folder-letters", inFolder);
}

TEST_F(Export, ThePictureShowsThePageAtItsBeginning) {
    setPhoto();
    decorate();
    const ExportResult result = finish(exportPage(page, page->renderSize()));
    EXPECT_EQ(result.type, ExportType::image);
    const QImage picture = readPicture(result);
    ASSERT_EQ(picture.size(), QSize(1080, 1920));
    // The full picture is scaled down to the size of the canvas first. No film encoder is
    // involved, so the limit is half of that for films.
    EXPECT_LT(difference(picture.scaled(720, 1280, Qt::IgnoreAspectRatio, Qt::SmoothTransformation), canvas(0)), 1.5);
    keep("export-picture", picture);
}

TEST_F(Export, HiddenThingsStayHiddenAndFilmsHaveTheirFirstPicture) {
    setFilm(1);
    const auto element = addPicture(patch(Qt::red), {0, 0, 1, 0.5625});
    element->additionalInfo->isHidden = true;
    EXPECT_EQ(readPicture(finish(renderSceneImage(page, {90, 160}))).size(), QSize(90, 160)) << "as somebody typed it";
    // The same 90 by 160 is now asked of a page with a fixed canvas type. Before this line the
    // size is kept as it is, and after it the picture is enlarged to 1080 by 1920. Sizes beyond
    // that, such as 2000 by 3000, are kept.
    page->setCanvasType(CanvasType::canvas9x16, {});
    const QImage picture = readPicture(finish(renderSceneImage(page, {90, 160})));
    EXPECT_EQ(picture.size(), QSize(1080, 1920)) << "a small page is enlarged";
    EXPECT_EQ(numberOn(picture), 0);
    EXPECT_EQ(readPicture(finish(renderSceneImage(page, {2000, 3000}))).size(), QSize(2000, 3000));
}

TEST_F(Export, ListsShowAFilmAsItWasLeft) {
    setFilm(2);
    const auto late = addPicture(patch(Qt::red), {0, 0.7, 1, 0.3});
    late->additionalInfo->startTime = CMTime(1, 1);
    // The playhead rests at 1.5 seconds, which is picture 45 at 30 a second. The late element,
    // there from second 1, therefore belongs in the thumbnail.
    page->currentTime = CMTime(3, 2);
    Ref<UIImage> shown;
    // The task writes into a local variable, so the test has to let the screen run until the
    // picture has arrived before it reads it.
    Task<>::start([&]() -> Task<> { shown = co_await paintedThumbnail(page, 640); });
    ASSERT_TRUE(screen.until([&] { return shown != nullptr; }));
    const QImage picture = shown->cgImage()->pixels();
    EXPECT_EQ(numberOn(picture), 45);
    EXPECT_LT(difference(smallCanvas(1.5), picture), 1.5);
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
    // The turn of the element is left out of the export. The point 100 pixels left of the centre
    // is clear, while the one 70 left and 70 up is inside the square.
    EXPECT_EQ(qAlpha(picture.pixel(150, 250)), 0);

    // At 1200 by 420 the photo is wider than the 500 pixels of the small element above, and it is
    // neither shrunk nor padded to a square.
    const QImage photo = patch(QColor(60, 120, 220), 1200).copy(0, 0, 1200, 420);
    EXPECT_EQ(readPicture(finish(exportElement(addPicture(photo, {0, 0.3, 1, 0.2})))).size(), photo.size())
        << "a photo keeps its pixels";

    element->additionalInfo->outlineSize = 0.5;
    element->additionalInfo->outlineEnabled = true;
    const QImage outlined = readPicture(finish(exportElement(element)));
    // Walks from the centre to the first clear pixel on the right. The border of the picture ends
    // the walk too, so an outline that reaches it is not read past the end.
    int right = outlined.width() / 2;
    while (right < outlined.width() && qAlpha(outlined.pixel(right, outlined.height() / 2)) > 0)
        ++right;
    // Three pixels inwards avoid the soft edge. No outline colour is set here, so white is what an
    // outline has by itself.
    EXPECT_EQ(outlined.pixelColor(right - 3, outlined.height() / 2), QColor(Qt::white));
    EXPECT_GT(right - outlined.width() / 2, 85) << "the outline is not cut off";
}

TEST_F(Export, WordsOnAPlateOfGlassAreReadWhereTheyStandAlone) {
    const auto words = addText(u"sea"_s, {0.1, 0.4, 0.8, 0.2});
    words->additionalInfo->textBackgroundInfo = TextBackgroundInfo{Gradient(UIColor(0, 0, 0)), 0, 0.2};
    // Taken before the glass is set, as the measure for the second export. Alone there is no page
    // behind the plate to see through the letters, so the glass should make next to no difference.
    const QImage plain = readPicture(finish(exportElement(words)));
    words->additionalInfo->glassinessInfo = make<GlassinessInfo>(GlassinessInfo::MaterialType::materialLight, 0.2);
    screen.wait(0.5);
    const QImage glass = readPicture(finish(exportElement(words)));
    ASSERT_EQ(glass.size(), plain.size());
    EXPECT_LT(difference(glass, plain), 0.1);
    // The export must not change the element itself: its letters are still open for the page.
    EXPECT_TRUE(words->additionalInfo->hasOpenLetters()) << "on the page it stays as it is";
}

TEST_F(Export, AShadowGoesAlongHoweverFarItFalls) {
    const auto element = addPicture(patch(Qt::yellow), {0.3, 0.3, 0.2, 0.1});
    const auto settings = element->additionalInfo.get();
    settings->shadowEnabled = true;
    settings->shadowColor = Gradient(UIColor::black());
    settings->shadowOpacity = 1;
    // Without blur and at full opacity the shadow is a hard black copy of the patch, which can be
    // counted pixel by pixel.
    settings->shadowRadius = 0;
    settings->shadowOffset = CGSize{200, 0};
    const QImage picture = readPicture(finish(exportElement(element)));
    int black = 0, yellow = 0;
    for (int x = 0; x < picture.width(); ++x) {
        const QColor color = picture.pixelColor(x, picture.height() / 2);
        // Counts exact colours along the middle row. Blended pixels at the edges count for
        // neither, which is why the two sums may differ by 5.
        black += color == Qt::black;
        yellow += color == Qt::yellow;
    }
    EXPECT_GT(yellow, 300);
    // As much black as yellow means that the shadow is neither cut off by the picture nor partly
    // hidden behind the patch.
    EXPECT_NEAR(black, yellow, 5);
}

TEST_F(Export, LettersAndLinesAloneAreAsSharpAsTheirFile) {
    const PKDrawing line({{.points = {{.location = {10, 10}, .width = 6}, {.location = {110, 70}, .width = 6}}}});
    const auto drawing = make<EditorPreviewModel>(make<Drawing>(line), make<ItemAdditionalInfo>(), CATransform3D(),
                                                  CGRect(0, 0, 1, 0.3));
    page->addModel(drawing);
    // A thin line has more edge for its area than letters have, so it may have twice the share of
    // soft pixels.
    for (const auto& [element, mostSoft] : {std::pair(addText(u"wish"_s, {0, 0.4, 1, 0.2}), 0.1), {drawing, 0.2}}) {
        const QImage picture = readPicture(finish(exportElement(element)));
        // Soft pixels are those partly transparent, as along an edge. Something enlarged from a
        // small picture has broad soft edges. As doubles the counts divide without rounding down
        // to 0, and an empty picture fails as well, because a division by 0 gives infinity or no
        // number.
        double soft = 0, full = 0;
        for (int y = 0; y < picture.height(); ++y) {
            for (int x = 0; x < picture.width(); ++x) {
                const int alpha = qAlpha(picture.pixel(x, y));
                soft += alpha > 0 && alpha < 255;
                full += alpha == 255;
            }
        }
        EXPECT_LT(soft / full, mostSoft);
        EXPECT_GE(picture.width(), 500);
    }
}

TEST_F(Export, TheOutlineOfWhatMovesGoesAlong) {
    setFilm(0.6);
    ZqImageEncoder file(ZqImageType::gif);
    // Two frames of 0.3 seconds fill the film of 0.6 seconds, with the ball on the left in the
    // first and on the right in the second.
    for (const int x : {50, 150}) {
        QImage frame(200, 100, QImage::Format_ARGB32_Premultiplied);
        frame.fill(Qt::transparent);
        QPainter painter(&frame);
        painter.setBrush(Qt::red);
        painter.drawEllipse(QPoint(x, 50), 30, 30);
        // Painting has to be finished before the frame is handed to the encoder.
        painter.end();
        file.addImage(make<UIImage>(make<CGImage>(frame)), 0.3);
    }
    const auto ball = Sticker::withPicture(StickerKind::photo);
    ball->serializedImageData = file.encode();
    const auto settings = make<ItemAdditionalInfo>();
    settings->outlineColor = Gradient(UIColor(0, 1, 0));
    settings->outlineSize = 0.3;
    settings->outlineEnabled = true;
    page->addModel(make<EditorPreviewModel>(ball, settings, CATransform3D(), CGRect(0, 0.4, 1, 0.28125)));
    appearAt(*page->previewModels->back(), 0, 0.6);

    const std::vector<Picture> film = pictures(finish(exportPage(page, {360, 640})).files.front());
    ASSERT_GT(film.size(), 12u);
    // Finds the first green pixel from the left at height 346, the middle of the sticker, which
    // goes from 256 to 436. Without any green it returns the width of the picture, which fails the
    // check below.
    const auto greenBegins = [](const QImage& picture) {
        int x = 0;
        while (x < picture.width() &&
               !(picture.pixelColor(x, 346).green() > 200 && picture.pixelColor(x, 346).red() < 80))
            ++x;
        return x;
    };
    // The sticker is shown at 1.8 times its size. The ball begins at (50 - 30) * 1.8 = 36, and the
    // outline about 9 pixels before that, at 27. In the second frame it is 100 * 1.8 = 180 further
    // right. Pictures 3 and 12 are at 0.1 and 0.4 seconds, one in each frame.
    for (const auto& [number, left] : {std::pair(3, 0), {12, 180}}) {
        const QImage canvas = smallCanvas(number / 30.0);
        keep(number == 3 ? "export-moving-outline" : "export-moving-outline-later", film[std::size_t(number)].image);
        for (const QImage& picture : {film[std::size_t(number)].image, canvas})
            EXPECT_NEAR(greenBegins(picture), left + 27, 8) << number;
    }
}

TEST_F(Export, GlassIsWholeWhereItMovesAndHasAnOutline) {
    setFilm(1);
    // The film without the glass, exported before the glass is added, is the ground for the
    // comparisons below.
    const std::vector<Picture> ground = pictures(finish(exportPage(page, {360, 640})).files.front());
    const auto glass = addPicture(patch(QColor(60, 120, 220)), {0.6, 0.4, 0.2, 0.1125});
    const auto settings = glass->additionalInfo.get();
    settings->glassinessInfo = make<GlassinessInfo>(GlassinessInfo::MaterialType::materialDark);
    settings->outlineSize = 0.5;
    settings->outlineEnabled = true;
    settings->cornerRadius = 0.5;
    settings->animationIn = AnimationEffect::slideLeftIn;
    const std::vector<Picture> film = pictures(finish(exportPage(page, {360, 640})).files.front());
    // Compares pictures of the same number, so that what changes in the film itself cancels out
    // and the glass remains.
    const auto changed = [&](std::size_t number, const QRect& part) {
        return difference(film.at(number).image.copy(part), ground.at(number).image.copy(part)) > 20;
    };
    // At rest the glass covers 216 to 288 across and 256 to 328 down. The first region is to its
    // left, on the way of the slide. The rim is just outside its left edge, where the outline is,
    // and the corner is where rounding leaves the ground free.
    const QRect before(170, 285, 30, 10), rim(209, 285, 4, 10), corner(209, 250, 4, 4);
    EXPECT_TRUE(changed(6, before)) << "on its way";
    EXPECT_FALSE(changed(25, before));
    EXPECT_TRUE(changed(25, rim)) << "its outline";
    EXPECT_FALSE(changed(25, corner));
    for (const std::size_t number : {6, 25})
        EXPECT_LT(difference(film[number].image, smallCanvas(double(number) / 30)), 3) << number;
    keep("export-moving-glass", film[6].image);
    keep("export-moving-glass-later", film[25].image);
}

TEST_F(Export, AnElementAloneLeavesWithTheLookOfItsFolder) {
    const auto element = addPicture(patch(QColor(60, 120, 220)), {0.2, 0.3, 0.6, 0.3375});
    const auto folder = make<EditorGroupModel>(u"Group"_s, make<GroupAdditionalInfo>());
    page->addGroup(folder, 0);
    page->moveItem(element->id, {.groupID = folder->id});
    // A folder without a look of its own doesn't matter: the element still counts as alone.
    EXPECT_EQ(exportType(*page), ExportType::sticker);

    using Look = GroupAdditionalInfo;
    const std::pair<const char*, std::function<void(Look&)>> looks[] = {
        {"mask", [&](Look& look) { look.mask = sticker(disc()); }},
        {"shadow", [](Look& look) { look.shadowEnabled = true; }},
        {"corners", [](Look& look) { look.cornerRadius = 0.3; }},
        {"opacity", [](Look& look) { look.alpha = 0.5; }},
    };
    for (const auto& [name, dress] : looks) {
        // Fresh settings for each look, so that none passes because of the one before it.
        folder->additionalInfo = make<Look>();
        dress(*folder->additionalInfo.get());
        EXPECT_EQ(exportType(*page), ExportType::image) << name;
    }
}

TEST_F(Export, LettersThatMoveGoOnMovingOnThePageAndInFilms) {
    const CGRect place(0, 0.4, 1, 0.2);
    addText(u"wow"_s, place, "Jelly");
    const auto seen = [&](double wait) {
        screen.wait(wait);
        return screen.picture(1);
    };
    // Tries again until two views differ, since a single pair may both fall within one frame of
    // the letters.
    ASSERT_TRUE(screen.until([&] { return difference(seen(0.1), seen(0.1)) > 0; })) << "also without a film";

    setFilm(1);
    const std::vector<Picture> film = pictures(finish(exportPage(page, {360, 640})).files.front());
    for (const std::size_t number : {0, 8}) {
        const QImage canvas = smallCanvas(double(number) / 30);
        EXPECT_LT(difference(film.at(number).image, canvas), 2) << number;
        keep(number == 0 ? "export-moving-letters" : "export-moving-letters-later", film[number].image);
    }
    // With a film on the page the letters follow its time instead of the clock. While it rests
    // they stand still, so two views have to be exactly equal.
    EXPECT_EQ(difference(seen(0.1), seen(0.1)), 0) << "a film that rests";
}

TEST_F(Export, LettersThatMoveGoOnMovingInAGIF) {
    const ExportResult result = finish(exportElement(addText(u"wow"_s, {0, 0.4, 1, 0.2}, "Jelly")));
    EXPECT_EQ(result.type, ExportType::gif);
    const auto file = CGImageSource::create(FileManager::read(result.files.front()));
    ASSERT_TRUE(file);
    EXPECT_EQ(file->type(), CGImageSource::Type::gif);
    EXPECT_GT(file->count(), 4);
}

// Rounds of half a second and more are whole, so that the film can go on and on.
TEST_F(Export, WhatMovesOnAPageWithoutAFilmMakesASilentOne) {
    // Moving letters alone make a GIF. With a photo behind them the page becomes a film without
    // sound, and once they are hidden it is a plain picture again.
    const auto letters = addText(u"wow"_s, {0, 0.4, 1, 0.2}, "Jelly");
    EXPECT_EQ(exportType(*page), ExportType::gif) << "letters that are all that there is";
    EXPECT_EQ(loneElement(*page), letters);
    setPhoto();
    EXPECT_EQ(exportType(*page), ExportType::video);
    const QUrl file = finish(exportPage(page, {360, 640})).files.front();
    const auto film = make<AVURLAsset>(file);
    EXPECT_TRUE(film->tracks(AVMediaType::audio).empty());
    const auto moving = as<ZqAnimatedImage>(letters->baseImage);
    double round = 0;
    for (int i = 0; i < moving->animatedImageFrameCount(); ++i)
        round += moving->animatedImageDurationAtIndex(i);
    // The film lasts at least three seconds and ends with a round. If a round took 0.8 seconds,
    // three seconds would be 3.75 rounds, and the film would have to go on to 3.2 seconds for
    // four.
    const double rounds = film->duration().seconds() / round;
    EXPECT_GE(film->duration(), CMTime(3, 1));
    EXPECT_NEAR(rounds, std::round(rounds), 0.1);
    const std::vector<Picture> shown = pictures(file);
    EXPECT_GT(difference(shown.at(0).image, shown.at(8).image), 0.1);
    // Without a film the canvas moves the letters by the clock, and comes past the beginning in each round.
    EXPECT_TRUE(screen.until([&] { return difference(shown.at(0).image, smallCanvas(0)) < 1; }));
    keep("export-moving-letters-on-a-photo", shown[8].image);

    letters->additionalInfo->isHidden = true;
    EXPECT_EQ(exportType(*page), ExportType::image);
}

// Films have even sides.
TEST_F(Export, AFilmOfAnOddSizeReachesItsEdges) {
    // One film is wider than the page of 641 by 513 and the other narrower, so the height decides
    // the fit in one case and the width in the other.
    for (const QSize size : {QSize(320, 180), QSize(180, 320)}) {
        setFilm(patch(Qt::white).scaled(size));
        page->setCanvasType(CanvasType::canvasCustom, {641, 513});
        const QImage film = pictures(finish(exportPage(page, page->renderSize())).files.front()).front().image;
        EXPECT_EQ(film.size(), QSize(642, 514));
        // The size is rounded up to 642 by 514, and the added column and row must be white like
        // the rest, not a dark edge.
        for (const QPoint corner : {QPoint(0, 0), {641, 0}, {0, 513}, {641, 513}})
            EXPECT_GT(qGray(film.pixel(corner)), 250) << corner.x() << ' ' << corner.y();
    }
}

TEST_F(Export, PagesBecomeFilmsAndPictures) {
    setFilm(0.2);
    page->setCanvasType(CanvasType::canvasCustom, {360, 640});
    project->duplicateCurrentPage();
    // Exports the whole project again at each call and returns the type with the endings of the
    // files, in the order of the pages.
    const auto made = [&] {
        const ExportResult result = finish(exportPages(project));
        QStringList endings;
        for (const QUrl& file : result.files)
            endings.push_back(QFileInfo(file.fileName()).suffix());
        return std::pair(result.type, endings);
    };
    EXPECT_EQ(made(), std::pair(ExportType::videos, QStringList({"mov", "mov"})));
    project->addPage();
    // Without a background the new page has no film, so it becomes a PNG, and the type for the
    // whole changes from videos to pages.
    project->currentModel->setBackground(nullptr);
    EXPECT_EQ(made(), std::pair(ExportType::pages, QStringList({"mov", "mov", "png"})));

    // The page still lists the clip while its file is gone. The export has to fail and name the
    // page, instead of leaving it out.
    FileManager::removeItem(page->videoClips.front()->asset()->url());
    try {
        finish(exportPages(project));
        FAIL() << "a film that is not there";
    } catch (const Error& error) {
        EXPECT_EQ(error.localizedDescription(), "A video of page 1 can't be found. Put another one in its place.");
    }
}

TEST_F(Export, EachPageBecomesAPicture) {
    setPhoto();
    // An added page takes over the background of the one before, which is why pages 1 and 2 are
    // expected to look alike. The third loses it below and has to look different.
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
    // Long and large enough for the export to be still under way when the first progress arrives
    // and it is cancelled.
    setFilm(8);
    double progress = 0;
    bool hasEnded = false;
    const TaskHandle task = Task<>::start([&]() -> Task<> {
        try {
            co_await exportPage(page, {720, 1280}, [&](double done, ExportType) { progress = done; });
        } catch (const Error&) {
            // Cancelling reaches the waiting coroutine as an Error. The test waits for this flag,
            // because the task refers to local variables of the test.
            hasEnded = true;
        }
    });
    ASSERT_TRUE(screen.until([&] { return progress > 0; }));
    task.cancel();
    EXPECT_TRUE(screen.until([&] { return hasEnded; }));
    // The export stopped before it was complete, so the empty folder below is not that of an
    // export which had finished.
    EXPECT_LT(progress, 1);
    EXPECT_TRUE(exportedFiles().isEmpty());
}

TEST_F(Export, AFullDiskIsToldAndLeavesNothing) {
    setFilm(1);
    EXPECT_TRUE(isDiskFull(failOnFullDisk(exportPage(page, {360, 640}))));
    setPhoto();
    // Films and pictures are written in different ways, so a full disk is tried with both before
    // the folder is checked for remains.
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

TEST_F(Export, APhotoAloneThatIsGoneIsAFailureThatSaysSo) {
    const auto element = addPicture(patch(QColor(60, 120, 220)), {0.2, 0.3, 0.6, 0.3375});
    const auto photo = as<TransformableItem>(element->item.get());
    // The photo must not be found anywhere: it is dropped from memory here, its file is deleted
    // next, and the picture held by the element is cleared last. Otherwise a remaining copy could
    // let the export succeed.
    photo->forgetImage();
    ASSERT_TRUE(QFile::remove(project->url().toLocalFile() + u'/' + photo->pictureName().value()));
    element->baseImage = nullptr;
    try {
        finish(exportElement(element));
        FAIL();
    } catch (const Error& error) {
        EXPECT_EQ(explanation(error), "A photo of this page is missing");
    }
}

TEST_F(Export, QualityHasItsLimits) {
    struct Case {
        bool isFilm;
        // In bytes: 4LL << 30 is 4 GiB. The suffix is needed because 4 << 30 doesn't fit into an
        // int of 32 bits.
        std::int64_t memory;
        CGSize largest;
    };
    auto& computer = ProcessInfo::processInfo();
    // With 4 GiB a photo page may be larger than a film page, and with 2 GiB the limit for films
    // falls from 2160 by 3840 to 1440 by 2560.
    for (const auto& [isFilm, memory, largest] :
         {Case{false, 4LL << 30, {2304, 4096}}, Case{true, 4LL << 30, {2160, 3840}},
          Case{true, 2LL << 30, {1440, 2560}}}) {
        computer.assumedPhysicalMemory = memory;
        isFilm ? setFilm(0.2) : setPhoto();
        EXPECT_EQ(largestRenderSize(*page), largest);
    }
    // The process info is shared, so the assumed memory has to be taken back, or later tests would
    // go on with 2 GiB.
    computer.assumedPhysicalMemory = std::nullopt;
    setPhoto();
    EXPECT_TRUE(canImproveQuality(*page));
    // One step goes straight to the largest size, after which there is nothing left to improve.
    improveQuality(*page);
    EXPECT_EQ(page->renderSize(), CGSize(2304, 4096));
    EXPECT_FALSE(canImproveQuality(*page));

    EXPECT_EQ(frameDuration({1920, 1080}, 60), CMTime(1, 60));
    // Eight more rows than 1920 by 1080 are enough to bring 60 pictures a second down to 30. A
    // rate of 0, as in the next line, gives 30 as well.
    EXPECT_EQ(frameDuration({1920, 1088}, 60), CMTime(1, 30));
    EXPECT_EQ(frameDuration({1920, 1080}, 0), CMTime(1, 30));
}
