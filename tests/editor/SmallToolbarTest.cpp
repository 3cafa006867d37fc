#include "Vantile/canvas/PreviewGroupView.h"
#include "Vantile/canvas/PreviewTextContainerView.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/editor/SmallToolbarActions.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/subtitles/pictures/PreviewSubtitlesView.h"
#include "Vantile/toolbars/EditToolbarController.h"
#include "Vantile/toolbars/stripPlaces.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/canvas/CanvasScreen.h"

using namespace Qt::StringLiterals;

namespace {

using Type = SmallToolbarType;
using Kinds = std::vector<Type::Kind>;

Kinds kinds(EditMode::Kind mode, const Ref<PreviewView>& view) {
    const auto page = make<EditorModel>();
    Kinds result;
    for (const auto& action : smallToolbarActions({mode, view}, *page, StripPlace::page, [](SmallToolbarAction&) {}))
        result.push_back(action->type->kind);
    return result;
}

Ref<EditorPreviewModel> element(const Ref<ItemIdentifiable>& item) {
    return make<EditorPreviewModel>(item, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1));
}

Kinds selected(const Ref<ItemIdentifiable>& item) {
    return kinds(EditMode::selected, make<PreviewRenderView>(element(item)));
}

Ref<Sticker> stickerOf(const char* id) {
    return make<Sticker>(make<StickerModel>(QString::fromUtf8(id), QString::fromUtf8(id)));
}

QByteArray movingFile() {
    ZqImageEncoder file(ZqImageType::gif);
    for (const Qt::GlobalColor color : {Qt::red, Qt::blue}) {
        QImage frame(8, 8, QImage::Format_ARGB32_Premultiplied);
        frame.fill(color);
        file.addImage(make<UIImage>(make<CGImage>(frame)), 0.1);
    }
    return file.encode();
}

} // namespace

TEST(SmallToolbarTest, offersWhatSuitsAnElement) {
    const auto vector = make<Font>(make<TextFontModel>(u"Inter"_s));
    const auto moving = make<AnimatedImageFontModel>(u"Jelly"_s);
    moving->animated = true;
    using enum Type::Kind;
    EXPECT_EQ(selected(vector), (Kinds{keyboard, font,           color,       corners,       mask,   alignment,
                                       path,     textBackground, lineSpacing, letterSpacing, shadow, opacity,
                                       effect,   outline,        blur,        noise,         filter, compositionFilter,
                                       rotate,   delete_}));
    EXPECT_EQ(selected(make<Font>(moving)), (Kinds{keyboard, font, color, alignment, path, lineSpacing, letterSpacing,
                                                   opacity, effect, rotate, delete_}));
    EXPECT_EQ(selected(stickerOf("cat")),
              (Kinds{Type::sticker, crop, color, corners, mask, shadow, opacity, glass, effect, outline, blur, noise,
                     filter, compositionFilter, rotate, delete_}));
    EXPECT_EQ(selected(make<Sticker>(make<AnimatedStickerModel>(u"dog"_s))),
              (Kinds{Type::sticker, corners, mask, gifAnimation, shadow, opacity, glass, effect, rotate, delete_}));
    EXPECT_EQ(selected(stickerOf("photoSticker")),
              (Kinds{photoSticker, crop, color, corners, mask, removeBG, shadow, opacity, glass, effect, outline, blur,
                     noise, filter, compositionFilter, rotate, delete_}));
    const auto movingPhoto = stickerOf("photoSticker");
    movingPhoto->serializedImageData = movingFile();
    EXPECT_EQ(selected(movingPhoto),
              (Kinds{photoSticker, corners, mask, gifAnimation, shadow, opacity, glass, effect, rotate, delete_}));
    EXPECT_EQ(selected(make<Drawing>()), (Kinds{drawing, corners, mask, shadow, opacity, glass, effect, outline, blur,
                                                noise, filter, compositionFilter, rotate, delete_}));
    EXPECT_EQ(selected(make<ImageItem>()),
              (Kinds{corners, opacity, blur, noise, filter, compositionFilter, rotate, delete_}));
    EXPECT_EQ(kinds(EditMode::selected,
                    make<PreviewGroupView>(make<EditorGroupModel>(QString(), make<GroupAdditionalInfo>()))),
              (Kinds{corners, mask, shadow, opacity}));

    const auto words = element(vector);
    words->additionalInfo->subtitles = make<Subtitles>(std::vector<Ref<SubtitleSegment>>(), 1);
    EXPECT_EQ(kinds(EditMode::selected, make<PreviewSubtitlesView>(words)),
              (Kinds{subtitlesStyle, keyboard, font, subtitlesEffect, color, corners, mask, alignment, textCase, shadow,
                     opacity, effect, rotate, delete_}));

    const auto typed = make<PreviewTextContainerView>(element(vector));
    EXPECT_EQ(kinds(EditMode::input, typed), (Kinds{font, color, alignment, textCase, path, textBackground, lineSpacing,
                                                    letterSpacing, outline, blur, noise, filter}));
    EXPECT_EQ(kinds(EditMode::edit, typed), (Kinds{keyboard}));
}

// There the panel itself has no row of tools.
TEST(SmallToolbarTest, besideThePanelEachToolHasItsPlace) {
    const auto moving = make<AnimatedImageFontModel>(u"Jelly"_s);
    moving->animated = true;
    const auto words = element(make<Font>(make<TextFontModel>(u"Inter"_s)));
    words->additionalInfo->subtitles = make<Subtitles>(std::vector<Ref<SubtitleSegment>>(), 1);
    const std::pair<const char*, Ref<PreviewView>> things[] = {
        {"text", make<PreviewRenderView>(element(make<Font>(make<TextFontModel>(u"Inter"_s))))},
        {"moving letters", make<PreviewRenderView>(element(make<Font>(moving)))},
        {"lettering", make<PreviewRenderView>(element(make<Font>(make<ImageFontModel>(u"Foil"_s))))},
        {"captions", make<PreviewSubtitlesView>(words)},
        {"sticker", make<PreviewRenderView>(element(stickerOf("cat")))},
        {"moving sticker", make<PreviewRenderView>(element(make<Sticker>(make<AnimatedStickerModel>(u"dog"_s))))},
        {"photo", make<PreviewRenderView>(element(stickerOf("photoSticker")))},
        {"symbol", make<PreviewRenderView>(element(stickerOf("symbolSticker")))},
        {"drawing", make<PreviewRenderView>(element(make<Drawing>()))},
        {"photo behind the page", make<PreviewRenderView>(element(make<ImageItem>(u"photo.jpg"_s)))},
        {"film", make<PreviewRenderView>(element(make<VideoItem>(u"film.mov"_s)))},
        {"folder", make<PreviewGroupView>(make<EditorGroupModel>(u"Folder"_s, make<GroupAdditionalInfo>()))},
    };
    const auto page = make<EditorModel>();
    for (const auto& [name, thing] : things) {
        Kinds kinds;
        std::vector<ToolbarItems> offered;
        for (const auto& action : smallToolbarActions({EditMode::selected, thing}, *page, StripPlace::besidePanel,
                                                      [](SmallToolbarAction&) {})) {
            kinds.push_back(action->type->kind);
            if (const auto panel = action->type->panelBeside()) offered.push_back(*panel);
        }
        for (const ToolbarItems tool : EditToolbarController::controls(*thing))
            EXPECT_EQ(std::ranges::count(offered, tool), 1) << name << ": " << title(tool).toStdString();
        std::vector<int> places = stripPlaces(kinds, true);
        std::ranges::sort(places);
        EXPECT_EQ(std::ranges::adjacent_find(places), places.end()) << name << ": two in one place";
        EXPECT_LT(places.back(), stripPlaceCount) << name;
    }
}

TEST(SmallToolbarTest, actionsShowTheStateAndChangeIt) {
    CanvasScreen screen;
    const auto text = make<PreviewTextContainerView>(element(make<Font>(make<TextFontModel>(u"Inter"_s))));
    const EditMode typing{EditMode::input, text};
    const auto actions = smallToolbarActions(typing, screen.page(), StripPlace::page, [&](SmallToolbarAction& action) {
        EXPECT_TRUE(performInPlace(action, typing, screen.page()));
    });
    const Ref<SmallToolbarAction> alignment = actions[2], textCase = actions[3];
    alignment->handler();
    EXPECT_EQ(alignment->type.get(), SmallToolbarType(NSTextAlignment::right));
    textCase->handler();
    EXPECT_EQ(textCase->type.get(), SmallToolbarType(TextCase::uppercase));

    const auto item = screen.addSquare({100, 100});
    const EditMode selected{EditMode::selected, screen.view(*item)};
    const auto offered =
        smallToolbarActions(selected, screen.page(), StripPlace::page,
                            [&](SmallToolbarAction& action) { performInPlace(action, selected, screen.page()); });
    bool hasShadow = false;
    for (const auto& action : offered) {
        if (action->type->kind != Type::shadow) continue;
        const Token token = action->enabledModelPublisher->sink([&](bool isOn) { hasShadow = isOn; });
        item->additionalInfo->shadowEnabled = true;
        EXPECT_TRUE(hasShadow);
    }
    offered.back()->handler();
    EXPECT_TRUE(screen.page().previewModels->empty());
}

TEST(SmallToolbarTest, allHaveAnIconAndATitle) {
    for (int kind = Type::layers; kind <= Type::duration; ++kind) {
        for (const int value : {0, 1}) {
            const SmallToolbarType type(Type::Kind(kind), value);
            EXPECT_TRUE(type.image()) << kind;
            EXPECT_FALSE(type.title().startsWith(u"smallToolbar"_s)) << type.title().toStdString();
        }
    }
}
