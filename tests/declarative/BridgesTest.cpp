/*
 * Checks the border between declarative views and classic ones, in both directions. Small structs
 * wrap a classic view or controller by offering make and update methods, which the host calls, and
 * logs record the order of those calls. Other tests put a hosting controller into classic
 * surroundings and look at its size, its appearing and its dismissal. Changes to the model are
 * usually applied at the next wait, so a missing wait is deliberate where something has to happen
 * at once.
 */
#include "platform/declarative/Representable.h"
#include "platform/ui/UILabel.h"
#include "tests/declarative/Screen.h"

using namespace Qt::StringLiterals;

namespace {

struct Model : ObservableObject {
    Published<QString> title = u"one"_s;
    Published<bool> isThere = true;
};

// A plain description that may be made anew at any time. What has to last is kept in the
// coordinator and the label; the log is a bare pointer and must outlive the screen.
struct ClassicLabel {
    Ref<Model> model;
    QStringList* log;

    struct Coordinator : Object {
        explicit Coordinator(const ClassicLabel& view) { view.log->append(u"coordinator"_s); }
        // Kept here and not in the struct, so the count goes on from one update to the next.
        int updates = 0;
    };
    Ref<UILabel> makeUIView(const Ref<Coordinator>&) const {
        log->append(u"make"_s);
        return make<UILabel>();
    }
    void updateUIView(UILabel& label, const Ref<Coordinator>& coordinator) const {
        // Reading the title here is what ties the view to it: a new title leads to another update.
        label.setText(model->title);
        log->append(u"update %1"_s.arg(++coordinator->updates));
    }
};

TEST(Bridges, aClassicViewIsMadeOnceAndFollows) {
    const auto model = make<Model>();
    QStringList log;
    Screen screen(ClassicLabel{model, &log});
    EXPECT_TRUE(screen.shows("one"));
    model->title = u"two"_s;
    model->title = u"two"_s;
    screen.wait(0);
    model->title = u"two"_s;
    screen.wait(0);
    EXPECT_TRUE(screen.shows("two"));
    // Of the three writes only the first brings a new value. So there is one update for the start
    // and one for the change, and nothing is made twice.
    EXPECT_EQ(log.join(", "), "coordinator, make, update 1, update 2") << "an equal value is no news";
    EXPECT_EQ(screen.place("two"), screen.window().bounds());
}

struct ClassicOwner {
    Ref<Model> model;
    Ref<UIHostingController>* owned;

    Ref<UIView> makeUIView() const { return make<UIView>(); }
    void updateUIView(UIView&) const {
        // Lets go of another hosting controller in the middle of an update, the moment the test is
        // about.
        if (!model->isThere) *owned = nullptr;
    }
};

TEST(Bridges, anAnimatedChangeMayDoAwayWithOtherScreens) {
    const auto model = make<Model>();
    Ref<UIHostingController> other;
    Screen screen(ClassicOwner{model, &other});
    other = make<UIHostingController>(Text(u"other"_s));
    // Asking for the view makes it exist, so the controller that goes away is one with content.
    other->view();
    withAnimation(Animation::linear(1), [&] { model->isThere = false; });
    // There is no wait before this: the change has to be carried out within withAnimation itself.
    EXPECT_FALSE(other);
}

class Part final : public UIViewController {
public:
    explicit Part(QStringList& log)
        : log(log) {}
    void viewDidAppear(bool) override { log.append(u"appear"_s); }
    void viewDidDisappear(bool) override { log.append(u"disappear"_s); }
    // A null parent means that the controller has been taken out.
    void didMoveToParent(UIViewController* parent) override { log.append(parent ? u"moved in"_s : u"moved out"_s); }

private:
    QStringList& log;
};

struct ClassicPart {
    QStringList* log;
    Ref<Part> makeUIViewController() const { return make<Part>(*log); }
    void updateUIViewController(Part&) const {}
};

TEST(Bridges, aClassicControllerIsAPartOfTheScreen) {
    const auto model = make<Model>();
    QStringList log;
    struct Holder {
        Ref<Model> model;
        QStringList* log;
        View body() const {
            return when(model->isThere, [&] { return ClassicPart{log}; });
        }
    };
    Screen screen(Holder{model, &log});
    ASSERT_EQ(screen.controller->children().size(), 1u);
    // Checks that both calls came, but not in which order; for leaving, the order is checked
    // further down.
    EXPECT_TRUE(log.contains("moved in") && log.contains("appear")) << log.join(", ").toStdString();
    log.clear();
    model->isThere = false;
    screen.wait(0);
    EXPECT_TRUE(screen.controller->children().empty());
    EXPECT_EQ(log.join(", "), "disappear, moved out");
}

TEST(Bridges, aHostedViewTellsItsSizeAtOnce) {
    const auto model = make<Model>();
    struct Titled {
        Ref<Model> model;
        View body() const { return Text(model->title); }
    };
    const TestClock clock;
    const auto hosting = make<UIHostingController>(Titled{model});
    const double line = hosting->sizeThatFits(100).height;
    model->title = u"a title that needs several lines in so little room"_s;
    // Measured right after the change, without a wait, so the hosting controller has to take in
    // the new title before it answers.
    EXPECT_GT(hosting->sizeThatFits(100).height, 2 * line);
    // Without a limit in width the long title fits into one line again.
    EXPECT_LT(hosting->sizeThatFits({}).height, 1.5 * line);
}

TEST(Bridges, aViewAloneAppearsWithoutAParentController) {
    ScreenDriver screen;
    const auto page = make<UIViewController>();
    screen.window().setRootViewController(page);
    QStringList log;
    const auto hosting =
        make<UIHostingController>(Text(u"title"_s).onAppear([&log] { log.append(u"appear"_s); }).onDisappear([&log] {
            log.append(u"disappear"_s);
        }));
    hosting->view()->setFrame({0, 100, 390, 50});
    // The view is added without making its controller a child, so appearing and disappearing have
    // to follow from the view entering and leaving the window.
    page->view()->addSubview(hosting->view());
    screen.wait(0);
    EXPECT_TRUE(screen.shows("title"));
    hosting->view()->removeFromSuperview();
    screen.wait(0);
    EXPECT_EQ(log.join(", "), "appear, disappear");
}

TEST(Bridges, aScreenClosesItself) {
    ScreenDriver screen;
    const auto page = make<UIViewController>();
    screen.window().setRootViewController(page);
    screen.wait(0);
    struct Sheet {
        View body() const {
            // The dismiss action is taken from the environment while the body is built and kept by
            // the button for later.
            return Button("Close", [close = env().dismiss] { close(); });
        }
    };
    page->present(make<UIHostingController>(Sheet{}), true);
    // Lets the animated presentation finish, so that the button can be tapped.
    screen.wait(1);
    screen.tap("Close");
    screen.wait(1);
    EXPECT_FALSE(page->presentedViewController());
}

} // namespace
