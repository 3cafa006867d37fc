#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/PathInfo.h"
#include "gradients/Gradient.h"
#include "platform/foundation/Coder.h"
#include "tests/editor/EditorTest.h"

namespace {

// Apart from the frame, which follows when the picture is made.
std::string written(const EditorPreviewModel& element) {
    const Ref<EditorPreviewModel> now = element.currentVersion();
    now->normFrame = CGRect();
    return encodeJSON(now).toStdString();
}

} // namespace

// Each change shows on the page at once and is a step of its own, and all of it is there on another day.
TEST_F(EditorTest, aTextIsDressedStepByStep) {
    newProject();
    addPhoto("Background", "tower.jpg");
    addText("make a wish");
    endTyping();
    const Ref<EditorPreviewModel> text = elements().back();
    const auto settings = text->additionalInfo.get();
    screen.tap("Font");
    screen.wait(0.8);
    screen.save("dress-fonts");

    const auto slide = [&](double y, double way) { screen.drag({195, 844 - 390 + y}, {way, 0}); };
    const auto open = [&](const char* panel) {
        return [&, panel] {
            screen.tap(panel);
            screen.wait(0.8);
        };
    };
    struct Step {
        const char* what;
        std::function<void()> prepare, change;
    };
    const std::vector<Step> steps{
        {"script", [] {}, [&] { screen.tap("Marck Script"); }},
        {"spacing", open("Align"), [&] { slide(24 + 64 + 56, 30); }},
        {"size", [] {}, [&] { slide(24 + 64 + 2 * 82 + 56, -60); }},
        {"gradient",
         [&] {
             open("Color")();
             screen.tap("Gradients");
             screen.wait(0.3);
         },
         [&] { screen.tap({165, 620}); }},
        {"wheel",
         [&] {
             screen.tap("Colors");
             screen.wait(0.3);
         },
         [&] {
             screen.tap("color wheel");
             screen.wait(0.8);
             screen.tap({300, 600});
             screen.wait(0.3);
             screen.save("dress-in-the-wheel");
             screen.tap("Close");
             screen.wait(0.8);
         }},
        {"eyedropper", [] {},
         [&] {
             screen.tap("eyedropper");
             screen.wait(0.8);
             // From the dark end of the photo to its bright one.
             screen.drag({100, 300}, {-100, -320});
             screen.save("dress-with-the-eyedropper");
             screen.tap("Done");
             screen.wait(0.8);
         }},
        {"curve", open("Curve"), [&] { screen.fling({300, 580}, {-60, 0}); }},
        {"plate", open("Highlight"), [&] { slide(28 + 78 + 56, 40); }},
        {"outline",
         [&] {
             for (const char* next : {"Noise", "Filter", "Blend mode"})
                 open(next)();
             open("Outline")();
         },
         [&] { screen.drag({195, 844 - 280 + 38 + 56}, {40, 0}); }},
        {"shadow",
         [&] {
             for (const char* next : {"Corners", "Shadow"})
                 open(next)();
         },
         [&] { slide(32 + 56, 40); }},
    };
    std::vector<std::string> states{written(*text)};
    for (const Step& step : steps) {
        SCOPED_TRACE(step.what);
        step.prepare();
        // What is left of the page.
        const auto seen = [&] { return screen.picture(1).copy(0, 40, 390, 320); };
        const QImage before = seen();
        step.change();
        screen.wait(0.3);
        waitFor(step.what, [&] { return seen() != before; });
        const std::string state = written(*text);
        screen.save(("dress-" + std::string(step.what)).c_str());
        EXPECT_NE(state, states.back());
        states.push_back(state);
    }
    screen.press(UIKey::Code::escape);
    screen.wait(0.8);
    screen.tap({30, 90});
    screen.wait(0.5);
    const auto page = [&] { return screen.picture(1).copy(8, 100, 374, 660); };
    const QImage dressed = page();
    screen.save("dressed");
    for (std::size_t i = steps.size(); i > 0; --i) {
        screen.tap("Undo");
        screen.wait(0.3);
        EXPECT_EQ(written(*text), states[i - 1]) << "back before " << steps[i - 1].what;
    }
    for (std::size_t i = 0; i < steps.size(); ++i) {
        screen.tap("Redo");
        screen.wait(0.3);
    }
    EXPECT_EQ(written(*text), states.back());
    waitFor("all is back", [&] { return page() == dressed; });

    reopen();
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(written(*elements()[0]), states.back());
    waitFor("the same page", [&] { return page() == dressed; });
}

TEST_F(EditorTest, lettersThatWereShrunkToFitGrowAgain) {
    newProject();
    addText("tea");
    endTyping();
    screen.wait(0.5);
    const auto frame = [&] { return elements()[0]->normFrame.get(); };
    const CGRect before = frame();
    writeAnew("A cup of tea on the balcony, early in the morning");
    EXPECT_NEAR(frame().width(), 1, 0.01);
    EXPECT_LT(frame().height(), before.height() / 2);
    writeAnew("tea");
    EXPECT_NEAR(frame().width(), before.width(), 0.01);
    EXPECT_NEAR(frame().height(), before.height(), 0.01);

    // The same after a step back.
    screen.tap("Undo");
    screen.wait(0.5);
    EXPECT_NEAR(frame().width(), 1, 0.01);
    writeAnew("tea");
    EXPECT_NEAR(frame().width(), before.width(), 0.01);
}

TEST_F(EditorTest, firstWordsThatWereTooLongLeaveNoSmallLetters) {
    newProject();
    addText("tea");
    endTyping();
    screen.wait(0.5);
    const CGRect usual = elements()[0]->normFrame;
    addText("A cup of tea on the balcony, early in the morning");
    endTyping();
    screen.wait(0.5);
    ASSERT_NEAR(elements().back()->normFrame->width(), 1, 0.01);
    writeAnew("tea");
    EXPECT_NEAR(elements().back()->normFrame->width(), usual.width(), 0.01);

    // The project remembers it, too.
    screen.tap("Undo");
    screen.wait(0.5);
    const auto stored = Coder::read<Ref<EditorPreviewModel>>(Coder::write(elements().back()));
    EXPECT_NEAR(stored->narrowing(), elements().back()->narrowing(), 1e-6);
    EXPECT_LT(stored->narrowing(), 0.8);
}

TEST_F(EditorTest, lettersThatWereMadeToFitStaySoInAFolder) {
    newProject();
    addText("A cup of tea on the balcony, early in the morning");
    endTyping();
    screen.wait(0.5);
    const Ref<EditorPreviewModel> text = elements()[0];
    ASSERT_NEAR(text->normFrame->width(), 1, 0.01);
    const auto folder = make<EditorGroupModel>(u"Card"_s, make<GroupAdditionalInfo>());
    page().addGroup(folder, 0);
    page().moveItem(text->id, {.groupID = folder->id});
    page().select(text->id);
    screen.wait(0.5);
    screen.tap("Font");
    screen.wait(0.8);
    const CGRect before = text->normFrame;
    screen.tap("Yeseva One");
    waitFor("the other letters", [&] { return text->normFrame != before; });
    EXPECT_NEAR(text->normFrame->width(), 1, 0.01);
}

TEST_F(EditorTest, aTextThatWasSizedUpStaysOnThePageInAnotherFont) {
    newProject();
    addText("tea");
    endTyping();
    screen.wait(0.5);
    const Ref<EditorPreviewModel> text = elements()[0];
    const double scale = 0.98 / text->normFrame->width();
    text->transform = CATransform3D::scale(scale, scale, 1);
    writeAnew("A cup of tea on the balcony");
    const CGRect before = text->normFrame;
    ASSERT_NEAR(before.width() * scale, 1, 0.05);
    screen.tap("Font");
    screen.wait(0.8);
    for (const char* font : {"Yeseva One", "Inter"}) {
        const CGRect last = text->normFrame;
        screen.tap(font);
        waitFor("the other letters", [&] { return text->normFrame != last; });
        EXPECT_LT(text->normFrame->width() * scale, 1.05) << font;
    }
    EXPECT_NEAR(text->normFrame->height(), before.height(), 0.002) << "they are as large as they were";
}

TEST_F(EditorTest, lettersThatNoFontHasAreTold) {
    newProject();
    addText("tea \U000F1234");
    endTyping();
    see("Some letters can't be shown");
    screen.wait(6);
    EXPECT_FALSE(screen.shows("Some letters can't be shown"));
    addText("more \U000F1234");
    endTyping();
    screen.wait(1);
    EXPECT_FALSE(screen.shows("Some letters can't be shown")) << "once is enough";
}

TEST_F(EditorTest, aColourThatWasTakenBackIsNotThatOfTheNextText) {
    newProject();
    addText("one");
    endTyping();
    const auto text = [&] { return as<Font>(elements().back()->item.get()); };
    const auto before = text()->tintColor.get();
    screen.tap("Color");
    screen.wait(0.8);
    screen.tap({165, 620});
    screen.wait(0.3);
    const auto chosen = text()->tintColor.get();
    ASSERT_NE(chosen, before);
    EXPECT_EQ(text()->font->tintColor(), chosen);
    screen.press(UIKey::Code::escape);
    screen.wait(0.8);
    screen.tap("Undo");
    screen.wait(0.5);
    EXPECT_EQ(text()->font->tintColor(), before);
    screen.tap("Redo");
    screen.wait(0.5);
    EXPECT_EQ(text()->font->tintColor(), chosen);

    // Nor is one that went with its text.
    addText("two");
    const Ref<FontModel> font = text()->font;
    font->saveTintColor(before);
    endTyping();
    for (const auto& [step, tint] : {std::pair("Undo", chosen), std::pair("Redo", before)}) {
        screen.tap(step);
        screen.wait(0.5);
        EXPECT_EQ(font->tintColor(), tint) << step;
    }
}
