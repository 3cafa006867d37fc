/*
 * Rebuilds the test page as a document of the editor, with the clip as background and one photo
 * for each element. Size, starting place and time of appearance come from the page; the movement
 * comes from the editor's own effects instead, so the end place of an element is not used.
 */
#include "bench/export/Story.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/VideoItem.h"
#include "bench/export/Page.h"

#include <QTemporaryDir>

using namespace Qt::StringLiterals;

Ref<EditorModel> makeStory(const Page& page, const QTemporaryDir& folder) {
    using enum AnimationEffect;
    // Dealt out in turn: element 5 enters with scaleCenterUp and has no loop.
    constexpr AnimationEffect entrances[] = {fadeIn, scaleCenterUp, slideLeftIn, slideUpIn};
    constexpr AnimationEffect loops[] = {beat, none, shake, none};
    const auto story = make<EditorModel>();
    const QUrl project = QUrl::fromLocalFile(folder.path());
    story->projectURL = project;
    story->setCanvasType(CanvasType::canvasCustom, {double(page.size.width()), double(page.size.height())});
    const auto add = [&](const Ref<ItemIdentifiable>& item, const CGRect& frame) {
        // Items carry bare file names, so each is also given the folder that they belong to.
        item->projectURL = project;
        return make<EditorPreviewModel>(item, make<ItemAdditionalInfo>(), CATransform3D(), frame);
    };
    story->setBackground(add(make<VideoItem>(u"clip.mov"_s), {0, 0, 1, 1}));

    page.savePictures(folder.path());
    for (std::size_t i = 0; i < page.elements.size(); ++i) {
        const Page::Element& element = page.elements[i];
        const double width = page.size.width(), height = page.size.height();
        // Frames are fractions of the page: an element of 270 on a width of 1080 is 0.25 wide.
        const auto photo =
            add(make<ImageItem>(u"%1.png"_s.arg(i)),
                {element.from.x() / width, element.from.y() / height, element.size / width, element.size / height});
        ItemAdditionalInfo& settings = *photo->additionalInfo.get();
        settings.timeInitialized = true;
        // Kept in thousandths of a second, so 1.5 s is 1500 of 1000.
        settings.startTime = CMTime::fromSeconds(element.appears, 1000);
        settings.endTime = CMTime::fromSeconds(page.seconds, 1000);
        settings.animationIn = entrances[i % 4];
        settings.animationLoop = loops[i % 4];
        settings.animationOut = fadeOut;
        story->addModel(photo);
    }
    return story;
}
