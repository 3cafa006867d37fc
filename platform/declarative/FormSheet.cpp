/*
 * Builds the contents of a form in a sheet and holds the sheet back while changes in it are
 * unsaved. FormSheet packs its arguments into a Sheet, whose body lays out header and rows, tells
 * State what is typed now and wraps the result in a GuardedNode. The place of that node lends the
 * SheetScreen around it a `mayLeave` which asks the same State. So the cancel button, a dismissal
 * of the sheet and the end of the program meet in State::mayLeave, which lets go or raises the
 * question. Saving goes through State::run and closes without asking.
 */
#include "platform/declarative/FormSheet.h"

#include "platform/declarative/Button.h"
#include "platform/declarative/Controls.h"
#include "platform/declarative/HostedScreen.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/List.h"
#include "platform/declarative/ListRow.h"
#include "platform/declarative/Presenting.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/Text.h"
#include "platform/declarative/ViewTree.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UIScreen.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;

namespace {

// The header's height includes the grabber's strip: 68 - 16 leaves 52 for the title and the
// buttons, whose disc takes 36 of it.
constexpr double headerHeight = 68, grabberHeight = 16, disc = 36;

using Leaving = SheetScreen::Leaving;

// Gives the sheet around the contents its `mayLeave`.
class GuardedNode final : public Node {
public:
    GuardedNode(const View& content, std::function<bool(Leaving)> mayLeave)
        : content(content)
        , mayLeave(std::move(mayLeave)) {}
    std::unique_ptr<Place> makePlace() const override;

    const View content;
    const std::function<bool(Leaving)> mayLeave;
};

class GuardedPlace final : public TransparentPlace {
public:
    // The sheet may outlive these contents, and its `mayLeave` holds on to their State. Without
    // one, the sheet lets itself be closed.
    ~GuardedPlace() override {
        if (const Ref<SheetScreen> last = sheet.lock()) last->mayLeave = nullptr;
    }

protected:
    // Climbs to the outermost controller, since the form stands in a screen within the sheet's
    // navigation. Where that is no SheetScreen, the contents are shown all the same and nothing is
    // guarded.
    void apply(const Node*) override {
        UIViewController* screen = tree->controller();
        while (screen && screen->parent())
            screen = screen->parent();
        if (auto* const found = dynamic_cast<SheetScreen*>(screen)) {
            sheet = found;
            // Set with each new node, so that the sheet asks by the newest closure.
            found->mayLeave = as<GuardedNode>().mayLeave;
        }
        show(as<GuardedNode>().content, surroundings);
    }

private:
    Weak<SheetScreen> sheet;
};

std::unique_ptr<Place> GuardedNode::makePlace() const {
    return std::make_unique<GuardedPlace>();
}

struct Sheet {
    QString title;
    bool canSave;
    std::function<Task<bool>()> save;
    Views sections;
    std::optional<AnyValue> typed;
    bool isBusy;

    struct State : ObservableObject {
        Published<bool> isSaving = false;
        // What a person is about to leave with changes in the form.
        Published<std::optional<Leaving>> question;
        // The first value ever given, which stays, and that of the latest build.
        std::optional<AnyValue> typedAtFirst, typedNow;
        bool isGivenUp = false;

        // A form that opens without a value takes the first one to come as its beginning. With
        // nothing, then "a", then "b", it is "b" that counts as a change, and going back to "a"
        // leaves nothing to lose.
        void remember(const std::optional<AnyValue>& typed) {
            typedNow = typed;
            if (!typedAtFirst) typedAtFirst = typed;
        }
        // Where typedNow is set, typedAtFirst is too, since `remember` fills both.
        bool mayLeave(Leaving what) {
            if (isGivenUp || !typedNow || *typedNow == *typedAtFirst) return true;
            // A question already open keeps its reason, even when another way out is tried
            // meanwhile.
            if (!question.get()) question = what;
            return false;
        }
        void giveUp(Leaving what, const SharedAction& close) {
            // Set before leaving, so that a `mayLeave` asked on the way out does not raise the
            // question again.
            isGivenUp = true;
            if (what == Leaving::sheet) return close();
            QCoreApplication::quit();
        }

        // Takes its arguments by value, so that the coroutine has its own while it waits, even if
        // the button is built anew. A second call during a save returns at once.
        Task<> run(std::function<Task<bool>()> work, SharedAction close) {
            if (isSaving) co_return;
            isSaving = true;
            bool isDone = false;
            try {
                isDone = co_await work();
            } catch (const Error&) {
                // Whoever saves says why it did not work.
            }
            // Comes before closing and also after an Error or a false answer, when the sheet stays
            // open and the form can be used again.
            isSaving = false;
            if (isDone) close();
        }
    };

    View body(const Ref<State>& s) const {
        const SharedAction close = env().dismiss;
        const bool isSaving = isBusy || s->isSaving, isReady = canSave && !isSaving;
        const View mark =
            isSaving ? ProgressView() : Symbol(u"checkmark"_s).font(UIFont::system(15, UIFontWeight::bold));
        // Built only where there is a `save`; see `when` in the header below.
        const auto done = [&] {
            return Button(mark.foreground(isReady ? UIColor::black() : UIColor::named(u"secondaryLabel"_s))
                              .frame(disc, disc)
                              .background(Circle().fill(isReady ? env().tint
                                                                : UIColor::named(u"toolbarItemBackgroundColor"_s))),
                          [s, save = save, close] { return s->run(save, close); })
                .buttonStyle(ButtonStyle::plain)
                .disabled(!isReady)
                .accessibilityLabel(localized("common.save_button"));
        };
        // Belongs to each build, as this is how State learns of a change before anybody asks to
        // leave.
        s->remember(typed);
        const auto leave = [s, close] {
            if (s->mayLeave(Leaving::sheet)) close();
        };
        const View cancel = Button("common.cancel_button", leave).disabled(isSaving);
        // The title lies in the middle beneath the buttons, and its padding of 88 keeps a long one
        // clear of them.
        const View header = ZStack({Text(title).font(Headline).lineLimit(1).minimumScaleFactor(0.8).padding(88, 0),
                                    HStack({cancel, Spacer(), when(bool(save), done)})})
                                .padding(16, 0)
                                .frame({}, headerHeight - grabberHeight)
                                .padding({grabberHeight, 0, 0, 0});
        // Only the sheet of a phone can be dragged.
        const View grabber = when(!UIScreen::main().isWide(), [] {
            return Capsule().fill(UIColor::gray(1, 0.3)).frame(64, 4).padding({8, 0, 0, 0});
        });
        const View rows = SheetList(sections)
                              .environment(rowSurface, UIColor::named(u"toolbarItemBackgroundColor"_s))
                              .disabled(isSaving);
        const auto answers = [s, close](Leaving what) {
            return Views{Button(
                "photoEditorKit.discard_changes_button", [s, close, what] { s->giveUp(what, close); },
                ButtonRole::destructive)};
        };
        // `mayLeave` knows nothing of a running save and would let an unchanged form go, so
        // dragging the sheet away is disabled separately.
        const View form =
            VStack(0, {header.overlay(grabber, Top), rows})
                .background(View(UIColor::named(u"toolbarBackgroundColor"_s)).ignoresSafeArea())
                .navigationBarHidden()
                .interactiveDismissDisabled(isSaving)
                .confirmationDialog(localized("photoEditorKit.discard_changes_title"), s->question, answers);
        return View(std::make_shared<GuardedNode>(form, [s](Leaving what) { return s->mayLeave(what); }));
    }
};

} // namespace

View FormSheet(const Words& title, bool canSave, std::function<Task<bool>()> save, Views sections,
               const std::optional<AnyValue>& typed, bool isBusy) {
    return Sheet{title.text, canSave, std::move(save), std::move(sections), typed, isBusy};
}
