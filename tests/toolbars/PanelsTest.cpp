/*
 * Tests single panels placed straight on a root view, with no toolbar controller around them. A
 * test gives a panel its values, calls show() of the fixture to lay it out, and then works it by
 * touch or keys; what a person chose comes back through callbacks such as filterChanged, which the
 * tests record and compare. Values set from code must not come back that way. Some tests give the
 * panel a second frame after show() to see it arranged for another size.
 */
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/FilterInfo.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/toolbars/ColorPickerView.h"
#include "Vantile/toolbars/CornersView.h"
#include "Vantile/toolbars/FilterView.h"
#include "Vantile/toolbars/GIFAnimationView.h"
#include "Vantile/toolbars/OutlineView.h"
#include "Vantile/toolbars/PhotoStickerView.h"
#include "Vantile/toolbars/RoundCornerImageView.h"
#include "Vantile/toolbars/ShadowView.h"
#include "Vantile/toolbars/base/ToolbarHeaderView.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"
#include "tests/support/TestClock.h"

using namespace Qt::StringLiterals;

namespace {

class Panels : public testing::Test {
protected:
    Panels() {
        screen.window().setRootViewController(root);
        root->view()->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    }
    // Gives the panel its preferred height at a width of 390. A test that wants another size sets
    // the frame after this call, or it would be overwritten.
    void show(const Ref<ToolbarView>& panel) {
        panel->setFrame({0, 0, 390, panel->preferredHeight()});
        root->view()->addSubview(panel);
        screen.wait(0.3);
    }

    const TemporaryHome home;
    ScreenDriver screen;
    const Ref<UIViewController> root = make<UIViewController>();
};

Ref<UIImage> landscape() {
    CGContext context(300, 200);
    context.fill({0, 0, 300, 120}, UIColor(0.95, 0.6, 0.3));
    context.fill(CGPath::oval({180, 30, 60, 60}), UIColor(1, 0.95, 0.8));
    context.fill({0, 120, 300, 80}, UIColor(0.15, 0.3, 0.35));
    return make<UIImage>(context.makeImage());
}

} // namespace

TEST_F(Panels, MovingAShadowTurnsItOn) {
    const auto panel = make<ShadowView>();
    QStringList told;
    // Each report becomes a short text: the colour, whether the opacity is above 0.6, and whether
    // the shadow is on. "black 1 0" means black, strong, off.
    panel->shadowChanged = [&](const UIColor& color, double opacity, double, bool isOn) {
        told << u"%1 %2 %3"_s.arg(color == UIColor::black() ? "black" : "other").arg(opacity > 0.6).arg(isOn);
    };
    // The panel starts with no colour, at 0.5 and off. One drag has to bring black, more than 0.6
    // and on, all in the same report.
    panel->show(std::nullopt, 0.5, 12, false);
    show(panel);
    screen.drag({195, 88}, {80, 0});
    screen.wait(0.5);
    screen.save("panel-shadow");
    EXPECT_EQ(told.last(), "black 1 1");
    // Only the switch may change here: colour and opacity stay, so the next drag can turn the same
    // shadow on again.
    screen.tap("no color");
    EXPECT_EQ(told.last(), "black 1 0");
    screen.drag({195, 88}, {80, 0});
    EXPECT_EQ(told.last(), "black 1 1");
    screen.wait(0.5);
    screen.tap("no color");
    EXPECT_EQ(told.last(), "black 1 0");
}

TEST_F(Panels, BesideThePageAllIsInSight) {
    screen.resize({1366, 768});
    const CGRect place(8, 58, 390, 634);
    const auto isSeen = [&](const Ref<UIView>& panel, const QString& part) {
        const Ref<UIView> found = screen.find(part);
        const CGRect seen = found->convertTo(panel.get(), found->bounds());
        return seen.minY() >= 0 && seen.maxY() <= panel->bounds().height() && seen.maxX() <= place.width();
    };
    const auto shadow = make<ShadowView>();
    shadow->show(std::nullopt, 0.5, 12, false);
    show(shadow);
    shadow->setFrame(place);
    screen.wait(0.3);
    screen.save("panel-shadow-beside");
    EXPECT_TRUE(isSeen(shadow, u"Direction of the shadow"_s));
    EXPECT_TRUE(isSeen(shadow, u"no color"_s)) << "it keeps its place before there is a colour";
    EXPECT_FALSE(screen.shows("Direction")) << "there is no other half to which it would lead";
    shadow->setFrame({place.minX(), place.minY(), place.width(), 445});
    screen.wait(0.3);
    screen.save("panel-shadow-beside-film");
    EXPECT_TRUE(isSeen(shadow, u"Direction of the shadow"_s)) << "a timeline takes a third of the window";
    // Leaves before the effects take the same place, so that searches and taps do not meet the old
    // panel.
    shadow->removeFromSuperview();

    const auto effects = make<FilterView>();
    std::vector<Ref<FilterBasicInfo>> all;
    for (const auto type : allCases(BlurInfo::BlurType()))
        all.push_back(make<BlurInfo>(type));
    int chosen = 0;
    effects->filterChanged = [&](const Ref<FilterBasicInfo>& effect, double, const auto&) {
        chosen = int(std::ranges::find(all, effect) - all.begin());
    };
    effects->setFilters(all, landscape());
    effects->setCurrentFilter(all.front());
    show(effects);
    effects->setFrame(place);
    screen.wait(0.3);
    screen.tap(all[1]->tipText());
    EXPECT_EQ(chosen, 1);
    screen.press(UIKey::Code::tab);
    // Down changes nothing until the focus is on the list, so Tab moves it on, for three rounds at
    // most, until the choice changes. With three effects to a row, the one below index 1 is index
    // 4.
    for (int i = 0; i < 3 && chosen == 1; ++i) {
        screen.press(UIKey::Code::down);
        screen.press(UIKey::Code::tab);
    }
    EXPECT_EQ(chosen, 4) << "an arrow goes to the row below";
    screen.save("panel-blur-beside");
}

TEST_F(Panels, ACroppedPhotoHasItsOwnShape) {
    screen.resize({1366, 768});
    const QUrl folder = FileManager::documentDirectory();
    const Ref<UIImage> whole = landscape();
    FileManager::write(pngData(whole), appendingPathComponent(folder, u"photo.png"_s));
    const auto photo = make<ImageItem>(u"photo.png"_s);
    photo->projectURL = folder;
    photo->contentMode = UIViewContentMode::scaleAspectFill;
    // A ratio of 4 leaves a strip of the 300 by 200 picture, 300 by 75 at full width. The frame
    // must take this shape and not the 1.5 of the whole.
    photo->cropToFill(whole->size(), 4);

    const auto panel = make<PhotoStickerView>();
    show(panel);
    panel->setFrame({8, 58, 390, 634});
    panel->setModel(make<EditorPreviewModel>(photo, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1)));
    // The photo comes when everything has its place.
    panel->layoutIfNeeded();
    const auto shown = as<RoundCornerImageView>(panel->subviews().front());
    ASSERT_TRUE(shown && !shown->image());
    EXPECT_TRUE(runUntil([&] { return shown->image() != nullptr; }));
    screen.wait(0.1);
    screen.save("panel-photo-cropped");
    EXPECT_NEAR(shown->frame().width() / shown->frame().height(), 4, 0.1);
}

TEST_F(Panels, ColorsAreChosenKeptAndMixed) {
    const auto panel = make<ColorPickerView>();
    const auto header = make<ToolbarHeaderView>();
    std::optional<Gradient> color;
    int changes = 0;
    panel->chosen = [&](const std::optional<Gradient>& next) {
        color = next;
        ++changes;
    };
    panel->fontSupportsBlendmode = true;
    panel->setHeaderView(header);
    panel->setCurrentColor(Gradient(UIColor::white()));
    // The inset equals the header's height of 68, which keeps the panel's content clear of the
    // header laid over it.
    root->setAdditionalSafeAreaInsets({68, 0, 0, 0});
    show(panel);
    header->setFrame({0, 0, 390, 68});
    root->view()->addSubview(header);
    panel->configureHeader();
    screen.wait(0.3);
    screen.save("panel-colors");
    screen.tap("Gradients");
    screen.wait(0.3);
    screen.save("panel-gradients");
    screen.tap("no color");
    screen.wait(0.3);
    // Just one: setting the white colour and changing to the gradients are not choices and must
    // not be reported.
    EXPECT_EQ(changes, 1);
    screen.tap({100, 100});
    screen.wait(0.3);
    ASSERT_TRUE(color);
    EXPECT_NE(color->type, GradientType::color);
}

TEST_F(Panels, OnlyAPersonChangesAnEffect) {
    const auto panel = make<FilterView>();
    std::vector<double> values;
    panel->filterChanged = [&](const Ref<FilterBasicInfo>&, double value, const auto&) { values.push_back(value); };
    std::vector<Ref<FilterBasicInfo>> blurs;
    for (const BlurInfo::BlurType type : allCases(BlurInfo::BlurType()))
        blurs.push_back(make<BlurInfo>(type, 0.3));
    panel->setFilters(blurs, landscape());
    // An object apart from the list: the type is that of the second blur, but the value is 0.7 and
    // not 0.3.
    const auto own = make<BlurInfo>(allCases(BlurInfo::BlurType())[1], 0.7);
    panel->setCurrentFilter(own);
    show(panel);
    panel->setFrame({0, 0, 380, 390});
    screen.wait(0.5);
    EXPECT_TRUE(values.empty());
    screen.save("panel-blur");
    screen.drag({195, 120}, {-130, 0});
    screen.wait(1);
    // One drag passes through many positions, yet only one report may come.
    EXPECT_EQ(values.size(), 1u);
    screen.save("panel-blur-next");
}

TEST_F(Panels, AMovingPictureIsCountedOrPlaysForEver) {
    const auto panel = make<GIFAnimationView>();
    std::vector<float> told;
    panel->repeatCountChanged = [&](float count) { told.push_back(count); };
    panel->show(2.7F, 1);
    show(panel);
    screen.save("panel-moving");
    EXPECT_TRUE(screen.shows("2"));
    // Begins at 2, as 2.7 loses its fraction. The first minus gives 1, the second 1 again at the
    // lower limit, still reported; plus gives 2 and 3; Forever gives its constant, and "A few
    // times" returns to the 3 from before.
    for (const char* button : {"minus", "minus", "plus", "plus", "Forever", "A few times"}) {
        screen.tap(button);
        screen.wait(0.2);
    }
    EXPECT_EQ(told, (std::vector<float>{1, 1, 2, 3, GIFAnimationView::repeatForeverValue, 3}));
    // 99 is the upper limit: plus reports 99 again.
    panel->show(99, 1);
    screen.tap("plus");
    EXPECT_EQ(told.back(), 99);
    screen.tap("Forever");
    screen.wait(0.2);
    screen.save("panel-moving-forever");
    EXPECT_FALSE(screen.shows("plus"));
}
