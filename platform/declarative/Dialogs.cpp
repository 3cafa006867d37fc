/*
 * Shows an alert or a sheet of choices for as long as a value is present, and one at a time in
 * each window. The place of such a view notices when the value's id changes, and after the update
 * closes the old dialog and builds a new one. It hands that to the queue of its window, which
 * presents it when its turn comes and no change of screens is under way. An answer runs the
 * choice, clears the value and tells the queue to go on. The queues are shared by all screens, and
 * a dialog that never reports its end would hold up those behind it.
 */
#include "platform/declarative/MenuContents.h"
#include "platform/declarative/Presenting.h"
#include "platform/declarative/Text.h"
#include "platform/declarative/ViewTree.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/ScreenChange.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>
#include <deque>
#include <memory>

namespace {

// A screen stays in the window of those around it while others cover it.
Ref<UIWindow> windowAround(UIViewController* screen) {
    // Climbs from the screen to its parents until one has its view in a window. Without such a
    // parent, or without a screen at all, the result is null.
    while (screen && !screen->view()->window())
        screen = screen->parent();
    return Ref<UIWindow>(screen ? screen->view()->window() : nullptr);
}

// Alerts of one window come one after the other, whichever screen has something to say.
class DialogQueue : public std::enable_shared_from_this<DialogQueue> {
public:
    static void add(UIViewController& screen, const Ref<UIAlertController>& alert) {
        const Ref<UIWindow> window = windowAround(&screen);
        if (!window) return;
        // Queues of windows that are gone are dropped here, before the search, so the list does
        // not grow with each window that was ever open.
        std::erase_if(all(), [](const auto& queue) { return queue->window.isGone(); });
        auto known =
            std::find_if(all().begin(), all().end(), [&](const auto& queue) { return queue->window.lock() == window; });
        if (known == all().end()) known = all().insert(all().end(), std::make_shared<DialogQueue>(window));
        (*known)->waiting.push_back({Weak<UIViewController>(&screen), alert});
        (*known)->next();
    }

    // Answered, or no longer needed.
    static void finish(const Ref<UIAlertController>& alert) {
        // Goes through a copy of the list, since presenting the next alert may lead to code that
        // changes the list itself.
        for (const std::shared_ptr<DialogQueue>& queue : std::vector(all())) {
            // An alert that still waits is just taken out. Only the one being shown makes room for
            // the next. A second call for the same alert finds nothing and changes nothing.
            std::erase_if(queue->waiting, [&](const Waiting& each) { return each.alert == alert; });
            if (queue->shown.alert != alert) continue;
            queue->shown = {};
            queue->next();
        }
    }

    // It went with a screen below it, and still has something to say.
    static void repeat(const Ref<UIAlertController>& alert) {
        for (const std::shared_ptr<DialogQueue>& queue : std::vector(all())) {
            // The alert keeps its place as the shown one, so those that wait do not overtake it.
            if (queue->shown.alert == alert) queue->present();
        }
    }

    explicit DialogQueue(const Ref<UIWindow>& window)
        : window(window) {}

private:
    struct Waiting {
        Weak<UIViewController> screen;
        Ref<UIAlertController> alert;
    };

    static std::vector<std::shared_ptr<DialogQueue>>& all() {
        // Never destroyed, so that it can still be used while other static objects are torn down
        // at the end of the program.
        static auto& queues = *new std::vector<std::shared_ptr<DialogQueue>>;
        return queues;
    }

    void next() {
        // The shown alert blocks the queue until finish empties it, also while it only waits for
        // screens to settle.
        if (shown.alert || waiting.empty()) return;
        shown = waiting.front();
        waiting.pop_front();
        present();
    }

    // While other screens come or go, the alert may become needless, or lose its screen.
    void present() {
        const Ref<UIWindow> around = window.lock();
        if (!around) return;
        // This may run later, when the queue has already left the list, so it holds the queue
        // itself. For that a queue has to be owned by a shared pointer.
        ScreenChange::whenOver(*around, [self = shared_from_this(), alert = shown.alert] {
            // The alert may have been finished in the meantime, and another one may have taken its
            // place.
            if (self->shown.alert != alert) return;
            const Ref<UIViewController> screen = self->shown.screen.lock();
            // This also covers a screen that no longer exists. Finishing the alert lets the next
            // one have its turn.
            if (!windowAround(screen.get())) return finish(alert);
            screen->present(alert, true);
        });
    }

    const Weak<UIWindow> window;
    Waiting shown;
    std::deque<Waiting> waiting;
};

class DialogNode final : public Node {
public:
    DialogNode(const View& content, UIAlertController::Style style, const QString& title, const QString& message,
               Presented presented)
        : content(content)
        , style(style)
        , title(title)
        , message(message)
        , presented(std::move(presented)) {}
    std::unique_ptr<Place> makePlace() const override;

    const View content;
    const UIAlertController::Style style;
    const QString title, message;
    // Builds the answers.
    const Presented presented;
};

class DialogPlace final : public TransparentPlace {
public:
    ~DialogPlace() override { close(); }

protected:
    void apply(const Node*) override {
        const auto& now = as<DialogNode>();
        // What is written first speaks first.
        show(now.content, surroundings);
        // Only the id counts. A new title or message under the same id leaves the open dialog as
        // it is.
        if (!(now.presented.id == known)) {
            known = now.presented.id;
            // The block reads the id and the node when it runs, so it opens what holds after the
            // update.
            tree->afterUpdate(whileHere([this] {
                close();
                if (known) open();
            }));
        }
    }

private:
    void open() {
        const auto& now = as<DialogNode>();
        UIViewController* const screen = tree->controller();
        if (!screen) return;
        alert = make<UIAlertController>(now.title, now.message, now.style);
        alert->tint = environment().tint;
        // What was chosen happens first, then the question is over.
        const auto answered = [this, own = alert, clear = now.presented.clear](const std::function<void()>& choice) {
            const std::function<void()> finish = whileHere([this, own] {
                // The choice may already have led to another dialog here, and that one must not be
                // forgotten.
                if (alert != own) return;
                alert = nullptr;
                known.reset();
            });
            // The order matters. The alert is forgotten before the value is cleared, so the update
            // that follows finds nothing to close. The queue goes on last. The choice may also
            // remove this place, so the closure holds copies of what it needs.
            return [own, clear, choice, finish](UIAlertAction&) {
                if (choice) choice();
                finish();
                clear();
                DialogQueue::finish(own);
            };
        };
        // The answers are collected like the entries of a menu, so the same views serve for both.
        MenuContents answers(environment());
        answers.add(now.presented.build());
        bool hasWayOut = false;
        const Ref<UIMenu> entries = answers.menu();
        for (const Ref<UIMenuElement>& element : entries->children) {
            const Ref<UIAction> entry = ::as<UIAction>(element);
            if (!entry) continue;
            // An entry that is both destructive and a cancel looks destructive, but still counts
            // as the way out below.
            const auto style = entry->isDestructive ? UIAlertAction::Style::destructive
                               : entry->isCancel    ? UIAlertAction::Style::cancel
                                                    : UIAlertAction::Style::default_;
            // A lone destructive answer, for instance, is no way out, so a cancel button is added
            // to it.
            hasWayOut |= entry->isCancel;
            alert->addAction(make<UIAlertAction>(entry->title, style, answered([entry] { entry->handler(); })));
        }
        if (alert->actions().empty()) {
            // It only closes, so it is no next step, and Esc does the same.
            alert->addAction(
                make<UIAlertAction>(localized("common.ok_button"), UIAlertAction::Style::cancel, answered({})));
        } else if (!hasWayOut) {
            alert->addAction(
                make<UIAlertAction>(localized("common.cancel_button"), UIAlertAction::Style::cancel, answered({})));
        }
        // The alert keeps this closure, so it is held weakly in there. It is shown again only if
        // it is still the current one and nobody has answered it.
        alert->closedUnanswered = whileHere([this, own = Weak<UIAlertController>(alert)] {
            if (alert && alert == own.lock()) DialogQueue::repeat(alert);
        });
        // Comes last, as the queue may present the alert at once, and its answers have to be there
        // by then.
        DialogQueue::add(*screen, alert);
    }

    void close() {
        // Emptied before the dismissal, so that the check for an unanswered alert no longer
        // matches and what is closed here does not come back.
        const Ref<UIAlertController> last = std::exchange(alert, nullptr);
        if (!last) return;
        // While it is on the screen, the queue goes on only after the dismissal is done. One that
        // still waits is simply taken out.
        if (last->presentingViewController()) {
            last->dismiss(true, [last] { DialogQueue::finish(last); });
        } else {
            DialogQueue::finish(last);
        }
    }

    std::optional<AnyValue> known;
    Ref<UIAlertController> alert;
};

std::unique_ptr<Place> DialogNode::makePlace() const {
    return std::make_unique<DialogPlace>();
}

} // namespace

View View::alert(const QString& title, Published<std::optional<QString>>& text) const {
    // The builder gives an empty view and so no answers, which is why the alert gets the single
    // button that closes it.
    const Presented presented = presentedWhile(text, [](const QString&) { return View(); });
    return View(std::make_shared<DialogNode>(*this, UIAlertController::Style::alert, title,
                                             text.get().value_or(QString()), presented));
}

View View::alert(const char* title, Published<std::optional<QString>>& text) const {
    // A plain C string is a key to be translated; a QString is shown as it stands.
    return alert(localized(QString::fromUtf8(title)), text);
}

View View::confirmationDialog(const QString& title, const Presented& presented) const {
    // A sheet has only a title, and its answers come from the builder of the caller.
    return View(
        std::make_shared<DialogNode>(*this, UIAlertController::Style::actionSheet, title, QString(), presented));
}
