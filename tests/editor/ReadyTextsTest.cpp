#include "Vantile/backend/ServerChecker.h"
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/components/ComponentsManager.h"
#include "Vantile/components/ProjectComponentsView.h"
#include "Vantile/templates/ShippedComponents.h"
#include "Vantile/toolbars/VerticalSliderView.h"
#include "platform/foundation/URLSession.h"
#include "tests/editor/EditorTest.h"
#include "tests/support/BackendProcess.h"

namespace {

class ReadyTexts : public EditorTest {
protected:
    void open(const char* card) {
        screen.tap("Add");
        screen.wait(0.5);
        screen.tap(card);
        screen.wait(0.7);
    }
    void addPairInWideWindow() {
        screen.resize({1366, 768});
        newProject();
        open("Font pairs");
        screen.tap({120, 300});
        waitFor("the texts", [&] { return !folders().empty(); });
        screen.wait(0.7);
    }
    static Ref<ProjectComponentsView> grid(const Ref<UIView>& in) {
        if (const auto found = as<ProjectComponentsView>(in)) return found;
        for (const Ref<UIView>& view : in->subviews()) {
            if (const auto found = grid(view)) return found;
        }
        return nullptr;
    }
    std::vector<Ref<EditorGroupModel>> folders() { return page().rootGroup->groups; }
};

} // namespace

TEST_F(ReadyTexts, ComeWithTheProgramAndLieOnThePageAtOnce) {
    newProject();
    addPhoto("Background", "tower.jpg");
    screen.tap("Add");
    screen.wait(0.5);
    screen.save("add-sheet");
    screen.tap("Font pairs");
    screen.wait(0.7);
    screen.save("ready-pairs");
    screen.tap({100, 530});
    waitFor("the texts", [&] { return !folders().empty(); });
    screen.wait(0.7);
    screen.save("ready-pair-added");
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(folders()[0]->title.get(), u"Slow");
    EXPECT_EQ(editor()->baseEditorView->focusedModelID, folders()[0]->id);
    EXPECT_FALSE(editor()->presentedViewController());
    EXPECT_NEAR(folders()[0]->normFrame->midY(), 0.5, 0.01);
    screen.press(UIKey::Code::enter);
    screen.wait(0.5);
    EXPECT_TRUE(screen.window().textInput()) << "its first words are written by keys alone";
    screen.save("ready-pair-written");
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    EXPECT_EQ(elements().size(), 2u);

    open("Text styles");
    screen.save("ready-styles");
    screen.tap({200, 540});
    waitFor("the text", [&] { return folders().size() == 2; });
    screen.wait(0.7);
    screen.save("ready-style-added");
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_EQ(elements().size(), 2u);
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_TRUE(elements().empty());
    EXPECT_TRUE(folders().empty());

    page().restoreCanvas(CanvasType::canvas16x9, {});
    open("Text styles");
    screen.tap({70, 540});
    waitFor("the text on a wide page", [&] { return !folders().empty(); });
    EXPECT_NEAR(folders()[0]->normFrame->height() * folders()[0]->transform->m11, 1, 0.001) << "it fits";
}

TEST_F(ReadyTexts, AreWrittenInWhileTheirPanelStaysOpen) {
    addPairInWideWindow();
    screen.press(UIKey::Code::enter);
    screen.wait(0.7);
    EXPECT_EQ(folders().size(), 1u);
    EXPECT_TRUE(screen.window().textInput());
}

TEST_F(ReadyTexts, AreCarriedToTheirPlace) {
    for (const CGSize size : {CGSize{390, 844}, CGSize{1366, 768}}) {
        SCOPED_TRACE(size.width);
        const bool isWide = size.width > 1000;
        screen.resize(size);
        newProject();
        open("Font pairs");
        const auto carry = [&](CGPoint to) {
            const CGPoint card = isWide ? CGPoint{120, 300} : CGPoint{100, 600};
            screen.touchDown(card);
            screen.wait(0.3);
            for (int i = 1; i <= 5; ++i) {
                screen.moveTo(card + (to - card) * (i / 5.0));
                screen.wait(0.1);
            }
            screen.wait(1);
        };
        carry(placeOnPage(0.5, 0.2));
        screen.press(UIKey::Code::escape);
        screen.touchUp();
        screen.wait(1);
        EXPECT_TRUE(folders().empty()) << "it went back";
        carry(placeOnPage(0.1, 0.2));
        screen.save(isWide ? "ready-carried-wide" : "ready-carried");
        screen.touchUp();
        waitFor("the texts", [&] { return !folders().empty(); });
        screen.wait(0.7);
        screen.save(isWide ? "ready-dropped-wide" : "ready-dropped");
        const CGRect frame = folders()[0]->normFrame;
        EXPECT_NEAR(frame.midY(), 0.2, 0.1);
        EXPECT_GE(frame.minX(), -1e-6) << "all of it is on the page";
        screen.shortcut('z');
        screen.wait(0.5);
        EXPECT_TRUE(folders().empty() && elements().empty()) << "one step";
        closeEditor();
    }
}

TEST_F(ReadyTexts, ComeFromTheCatalogueToo) {
    const BackendProcess backend;
    const QString files = backend.setting("VANTILE_CONTENT_HOSTS");
    const auto store = TemplatesConfigStore::shared();
    const auto before = store->environments.get();
    TemplatesEnvironment here = store->currentEnvironment();
    here.apiBaseURL = QUrl(backend.setting("VANTILE_API_GE"));
    here.apiKey = backend.setting("VANTILE_API_KEY");
    store->environments = std::vector{here};
    ServerChecker::shared()->baseURL = QUrl(files);

    newProject();
    open("Text styles");
    const auto texts = grid(editor()->presentedViewController()->view());
    ASSERT_TRUE(texts);
    const std::size_t shipped = shippedComponents(V2ProjectType::component).size();
    waitFor("the catalogue", [&] { return texts->data().size() == shipped + 3; });
    // The last row is that of the catalogue.
    for (int i = 0; i < 3; ++i) {
        screen.drag({200, 800}, {0, -300});
        screen.wait(0.3);
    }
    screen.wait(1);
    const auto askBackend = [&](const char* what) {
        ::waitFor(URLSession::shared()->data(URLRequest(QUrl(files + what))));
    };
    askBackend("/trouble?fail=projects/peach.pellamproj");
    screen.tap({70, 770});
    see("That didn't work");
    EXPECT_TRUE(folders().empty());
    askBackend("/trouble");
    screen.wait(4);
    screen.save("ready-catalogue");
    screen.tap({70, 770});
    waitFor("the text", [&] { return !folders().empty(); });
    EXPECT_EQ(elements()[0]->additionalInfo->currentText.get(), u"peach");
    EXPECT_EQ(FileManager::namesInDirectory(ComponentsManager::componentsDirectory()),
              std::vector<QString>{"peach_peach"});

    store->environments = before;
    ServerChecker::shared()->baseURL = std::nullopt;
}

TEST_F(ReadyTexts, KeepTheirSizeWhenTheirWordsChange) {
    newProject();
    open("Font pairs");
    screen.tap({100, 530});
    waitFor("the texts", [&] { return !folders().empty(); });
    screen.wait(0.7);
    const Ref<EditorPreviewModel> title = elements()[0];
    const auto typeInPlace = [&](const char* words) {
        screen.doubleTap(placeOf(*title));
        screen.wait(0.5);
        ASSERT_TRUE(editor()->baseEditorView->focusedPreview->template_);
        if (words) {
            screen.shortcut('a');
            screen.type(words);
        }
        screen.press(UIKey::Code::escape);
        screen.wait(0.5);
    };
    const CGRect before = title->globalFrame();
    typeInPlace(nullptr);
    EXPECT_EQ(title->globalFrame(), before);
    const double letterBefore = before.height();
    typeInPlace("Calm");
    screen.save("ready-retyped");
    EXPECT_EQ(title->additionalInfo->currentText.get(), u"Calm");
    EXPECT_NEAR(title->globalFrame().height(), letterBefore, 0.1 * letterBefore);
    EXPECT_NEAR(title->globalFrame().midX(), before.midX(), 0.01);
}

TEST_F(ReadyTexts, ComeBackAsTheyWereWhenAnotherFontIsTakenBack) {
    addPairInWideWindow();
    const Ref<EditorPreviewModel> title = elements()[0];
    const auto write = [&](const char* words, const char* font) {
        screen.doubleTap(placeOf(*title));
        screen.wait(0.5);
        screen.shortcut('a');
        screen.type(words);
        if (font) {
            screen.tap("Font");
            screen.wait(0.5);
            screen.tap(font);
            screen.wait(0.5);
        }
        screen.press(UIKey::Code::escape);
        screen.wait(1);
    };
    write("Everything for the summer", nullptr);
    const CGRect written = title->globalFrame();
    EXPECT_LE(written.width(), 1.01);
    screen.shortcut('z');
    screen.wait(0.5);
    write("Everything for the summer", "Pacifico");
    screen.save("ready-other-font");
    screen.shortcut('z');
    screen.wait(0.5);
    screen.save("ready-font-before");
    const CGRect undone = title->globalFrame();
    EXPECT_EQ(title->additionalInfo->currentText.get(), u"Everything for the summer");
    EXPECT_NEAR(undone.width(), written.width(), 0.01);
    EXPECT_NEAR(undone.height(), written.height(), 0.01);
    EXPECT_LT(distance(undone.origin, written.origin), 0.01);

    // Nor does it outgrow the page when only its size is taken back.
    write("Hot summer", nullptr);
    ASSERT_LT(title->globalFrame().width(), 0.95);
    screen.doubleTap(placeOf(*title));
    screen.wait(0.5);
    screen.tap("Unbounded Black");
    screen.wait(0.5);
    screen.drag(as<UIView>(onScreen<VerticalSliderView>()), {0, 60});
    screen.wait(0.5);
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    ASSERT_LT(title->globalFrame().width(), 0.9);
    screen.shortcut('z');
    screen.wait(0.5);
    EXPECT_NEAR(title->globalFrame().width(), 1, 0.03);
}
