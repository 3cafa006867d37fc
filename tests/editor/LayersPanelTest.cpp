#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/layers/LayerCell.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UITableView.h"
#include "tests/editor/EditorTest.h"

TEST_F(EditorTest, theFilmOfAPageHasARowWithItsClips) {
    pictures.video("surf.mov", 2);
    newProject();
    addPhoto("Background", "surf.mov");
    ASSERT_TRUE(page().videoAsset.get());
    addText("waves");
    endTyping();
    screen.tap("Layers");
    screen.wait(0.5);
    see("VIDEO");
    EXPECT_TRUE(screen.shows("waves"));
    page().splitClip(CMTime::fromSeconds(1, 1000));
    see("VIDEO · 2 clips");
    screen.tap("lock.open");
    EXPECT_TRUE(page().backgroundModel->additionalInfo->isLocked);
    waitFor("its pictures", [&] { return screen.picture(1).pixelColor(100, 538).saturation() > 60; });
    screen.save("layers-film");
}

TEST_F(EditorTest, aThingBesideThePageComesBackByItsRow) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const auto photo = elements().front();
    const CGRect before = photo->normFrame;
    photo->normFrame = before.offsetBy(2, 0);
    screen.tap("Layers");
    screen.wait(0.5);
    const auto chooseIt = [&] {
        const Ref<LayerView>& layers = editor()->layerView;
        screen.tap(layers->convertTo(nullptr, {100, layers->bounds().height() - 30}));
        screen.wait(0.5);
    };
    chooseIt();
    const CGRect now = photo->normFrame;
    EXPECT_NEAR(now.maxX(), 1, 0.01) << "it lies at the edge";
    EXPECT_EQ(now.minY(), before.minY());
    chooseIt();
    EXPECT_EQ(photo->normFrame.get(), now);
    screen.shortcut('z');
    EXPECT_GT(photo->normFrame->minX(), 1);
}

TEST_F(EditorTest, aLookIntoAFolderIsNoStep) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const Ref<EditorPreviewModel> boat = elements()[0];
    const auto folder = make<EditorGroupModel>(u"Trip"_s, make<GroupAdditionalInfo>());
    page().addGroup(folder, 0);
    page().moveItem(boat->id, {.groupID = folder->id});
    screen.wait(0.5);
    screen.drag(placeOf(*boat), {0, 100});
    screen.wait(0.5);
    const CGRect moved = folder->normFrame;
    screen.tap("Layers");
    screen.wait(0.5);
    screen.tap("Undo");
    screen.wait(0.5);
    screen.tap("Trip");
    screen.wait(0.5);
    EXPECT_FALSE(folder->additionalInfo->isExpanded);
    screen.save("layers-folded");
    screen.tap("Redo");
    screen.wait(0.5);
    EXPECT_EQ(folder->normFrame, moved) << "the way forth is still there";
    EXPECT_FALSE(folder->additionalInfo->isExpanded);
    reopen();
    EXPECT_FALSE(page().rootGroup->groups->front()->additionalInfo->isExpanded);
}

TEST_F(EditorTest, theMaskOfAFolderIsNamedInANarrowColumn) {
    screen.resize({980, 700});
    newProject();
    addPhoto("Photo", "boat.jpg");
    const auto folder = make<EditorGroupModel>(u"Trip"_s, make<GroupAdditionalInfo>());
    page().addGroup(folder, 0);
    page().moveItem(elements()[0]->id, {.groupID = folder->id});
    folder->additionalInfo->mask = as<Sticker>(elements()[0]->item.get());
    screen.wait(0.5);
    screen.tap("Layers");
    screen.wait(0.5);
    screen.save("layers-narrow-mask", 1);
    const std::function<Ref<UILabel>(const UIView&)> nameIn = [&](const UIView& view) -> Ref<UILabel> {
        for (const auto& each : view.subviews()) {
            const auto label = as<UILabel>(each);
            if (label && label->text() == u"Mask") return label;
            if (const auto found = nameIn(*each)) return found;
        }
        return nullptr;
    };
    const Ref<UILabel> name = nameIn(*editor()->layerView);
    ASSERT_TRUE(name);
    EXPECT_GE(name->bounds().width(), name->intrinsicContentSize().width);
}

TEST_F(EditorTest, keysMeanTheRowThatTheyHaveReached) {
    using enum UIKey::Code;
    newProject();
    addPhoto("Photo", "boat.jpg");
    addPhoto("Photo", "tower.jpg");
    const Ref<EditorPreviewModel> boat = elements()[0], tower = elements()[1];
    const Ref<LayerView>& layers = editor()->layerView;
    layers->expandPanel();
    page().addGroup(make<EditorGroupModel>(u"Trip"_s, make<GroupAdditionalInfo>()), 0);
    page().select(boat->id);
    screen.wait(0.5);
    const auto list = onScreen<UITableView>();
    const auto isThere = [&] { return list->itemOfKeys().has_value(); };
    for (int tries = 0; tries < 30 && !isThere(); ++tries)
        screen.press(tab);
    ASSERT_TRUE(isThere());
    // Trip, tower, boat.
    list->focus(IndexPath(1));
    screen.window().sendKey({.code = up, .alt = true});
    screen.wait(0.3);
    EXPECT_EQ(page().groupWith(tower->id)->title, u"Trip");
    EXPECT_EQ(list->itemOfKeys(), IndexPath(1));
    screen.save("layers-keys");
    screen.shortcut('d');
    screen.wait(0.3);
    ASSERT_EQ(elements().size(), 3u);
    screen.press(deleteForward);
    screen.wait(0.3);
    EXPECT_EQ(elements(), (std::vector{boat, tower})) << "the copy has the keys";
    list->focus(IndexPath(1));
    screen.press(deleteForward);
    screen.wait(0.3);
    EXPECT_EQ(elements(), std::vector{boat}) << "another one is selected";
    screen.press(deleteForward);
    EXPECT_TRUE(elements().empty());
    EXPECT_EQ(page().rootGroup->groups->size(), 1u);
    closeEditor();
}

TEST_F(EditorTest, onTheEyeOfALayerTheKeysMeanThatLayer) {
    using enum UIKey::Code;
    newProject();
    for (const char* name : {"boat.jpg", "tower.jpg", "boat.jpg"})
        addPhoto("Photo", name);
    const auto low = elements()[0], middle = elements()[1], high = elements()[2];
    editor()->layerView->expandPanel();
    page().select(low->id);
    screen.wait(0.5);
    const auto list = onScreen<UITableView>();
    for (int tries = 0; tries < 30 && !list->itemOfKeys(); ++tries)
        screen.press(tab);
    ASSERT_TRUE(list->itemOfKeys());
    list->focus(IndexPath(0));
    for (const auto code : {tab, tab, enter, down, enter})
        screen.press(code);
    EXPECT_TRUE(high->additionalInfo->isHidden && middle->additionalInfo->isHidden);
    EXPECT_FALSE(low->additionalInfo->isHidden);
    EXPECT_FALSE(list->isFirstResponder());
    EXPECT_EQ(list->itemOfKeys(), IndexPath(1));
    screen.save("layers-eye");

    const CGRect place = low->normFrame;
    screen.window().sendKey({.code = up, .alt = true});
    screen.wait(0.3);
    EXPECT_EQ(page().rootGroup->tree.get(), std::vector({middle->id, high->id, low->id}));
    EXPECT_EQ(list->itemOfKeys(), IndexPath(0));
    for (const auto code : {tab, tab, deleteForward})
        screen.press(code);
    screen.wait(0.3);
    EXPECT_EQ(elements(), std::vector({low, high})) << "another one is selected";
    EXPECT_EQ(low->normFrame, place);
    EXPECT_TRUE(list->itemOfKeys());
    closeEditor();
}

TEST_F(EditorTest, whatIsDarkLiesOnLightGroundInTheLayers) {
    newProject();
    addText("waves");
    endTyping();
    screen.tap("Layers");
    screen.wait(0.5);
    // At the corner of the picture, beside the letters.
    const auto ground = [&] {
        const CGPoint place = onScreen<LayerCell>()->convertTo(nullptr, {54, 13});
        return screen.picture(1).pixelColor(int(place.x), int(place.y)).lightness();
    };
    EXPECT_LT(ground(), 100);
    as<Font>(elements()[0]->item.get())->tintColor = Gradient(UIColor::black());
    waitFor("light ground", [&] { return ground() > 150; });
    screen.save("layers-dark-text");
}
