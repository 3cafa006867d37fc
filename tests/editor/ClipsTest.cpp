#include "tests/media/Clips.h"

#include "Vantile/items/VideoItem.h"
#include "Vantile/video/VideoEditorView.h"
#include "composition/ClipTransitionType.h"
#include "tests/editor/EditorTest.h"

#include <QFile>

// A film of several clips, which a person puts in order. Their pictures bear numbers.
class ClipsTest : public EditorTest {
protected:
    struct Film {
        double seconds;
        int perSecond;
        QSize size;
    };

    void cut(const std::vector<Film>& films) {
        newProject();
        for (std::size_t i = 0; i < films.size(); ++i) {
            const auto& [seconds, perSecond, size] = films[i];
            const QString name = QStringLiteral("%1.mov").arg(i + 1);
            const QUrl file = clips.film(name, int(seconds * perSecond), perSecond, size);
            if (i == 0) {
                ASSERT_TRUE(QFile::copy(file.toLocalFile(), pictures.path(name)));
                addPhoto("Full page", "1.mov");
                see("Play");
            } else {
                QFile::copy(file.toLocalFile(), appendingPathComponent(editor()->project->url(), name).toLocalFile());
                page().appendClip(make<VideoItem>(name));
            }
        }
        screen.wait(0.5);
    }
    double time() { return page().currentTime->seconds(); }
    std::vector<Ref<VideoItem>>& order() { return page().videoClips; }

    Ref<VideoEditorView> timeline() {
        const std::function<Ref<VideoEditorView>(const Ref<UIView>&)> find = [&](const Ref<UIView>& view) {
            if (const auto found = as<VideoEditorView>(view)) return found;
            for (const auto& each : view->subviews()) {
                if (const auto found = find(each)) return found;
            }
            return Ref<VideoEditorView>();
        };
        return find(&screen.window());
    }
    CGPoint middleOf(const std::optional<CGRect>& frame) {
        return timeline()->convertTo(nullptr, CGPoint{frame->midX(), frame->midY()});
    }
    CGPoint card(int clip) { return middleOf(timeline()->clipFrame(clip)); }
    void tapChip(int joint) {
        screen.tap(middleOf(timeline()->boundaryChipFrame(joint)));
        screen.wait(0.6);
    }

    const Clips clips;
};

TEST_F(ClipsTest, cardsAreCarriedToTheirPlaces) {
    cut({{2, 30, {180, 320}}, {3, 25, {320, 180}}, {1, 30, {200, 200}}, {2.5, 24, {180, 320}}, {4, 30, {320, 180}}});
    screen.save("clips-strip");
    screen.tap("Show clips");
    screen.wait(1);
    screen.save("clips-cards");
    const auto before = order();
    // The second clip is in the middle.
    screen.drag(card(1), {-100, 0});
    screen.wait(0.5);
    const double start = time();
    EXPECT_GT(start, 2);
    screen.touchDown(card(2));
    screen.wait(0.3);
    screen.moveTo(card(0));
    screen.wait(0.3);
    screen.save("clips-carried");
    screen.touchUp();
    screen.wait(0.5);
    EXPECT_EQ(order(), (std::vector{before[2], before[0], before[1], before[3], before[4]}));
    EXPECT_NEAR(time(), start + 1, 0.01) << "the playhead stays on its clip";
    screen.tap({40, 660});
    screen.wait(0.5);
    screen.save("clips-reordered");
    screen.tap("Undo");
    screen.wait(0.5);
    EXPECT_EQ(order(), before);
    EXPECT_NEAR(time(), start, 0.01);
}

TEST_F(ClipsTest, whatIsSetForAClipStaysWithIt) {
    cut({{2, 30, {180, 320}}, {3, 25, {320, 180}}, {1, 30, {200, 200}}});
    screen.tap("Show clips");
    screen.wait(1);
    screen.tap(card(1));
    screen.wait(0.5);
    screen.save("clips-menu");
    screen.tap("Speed");
    screen.wait(0.6);
    screen.save("clips-speed");
    screen.tap("Montage");
    screen.wait(0.6);
    screen.save("clips-curve");
    EXPECT_EQ(order()[1]->speedCurvePresetID, u"montage");
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);

    tapChip(0);
    screen.save("clips-transitions");
    screen.tap("Dissolve");
    screen.wait(0.6);
    screen.save("clips-dissolve");
    EXPECT_EQ(order()[0]->transitionAfter, ClipTransitionType::dissolve);
    screen.tap("Cancel");
    screen.wait(0.6);
    EXPECT_EQ(order()[0]->transitionAfter, ClipTransitionType::none);
}
