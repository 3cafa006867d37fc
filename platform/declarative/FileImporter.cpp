/*
 * Opens a document picker on behalf of a binding, and keeps a screen from being dismissed by a
 * gesture. FilesPlace shows its content and, once the binding is true and no picker is under way,
 * opens one after the update. A FileChoice takes the picker's answer, lets the place open again,
 * resets the binding and calls the handler, in that order. HeldPlace instead writes its flag to
 * the outermost view controller.
 */
#include "platform/declarative/Place.h"
#include "platform/declarative/ViewTree.h"
#include "platform/ui/UIDocumentPickerViewController.h"

namespace {

class FilesNode final : public Node {
public:
    FilesNode(const View& content, const Binding<bool>& isOpen, const QStringList& types,
              std::function<void(const std::optional<QUrl>&)> chosen)
        : content(content)
        , isOpen(isOpen)
        , types(types)
        , chosen(std::move(chosen)) {}
    std::unique_ptr<Place> makePlace() const override;

    const View content;
    const Binding<bool> isOpen;
    const QStringList types;
    const std::function<void(const std::optional<QUrl>&)> chosen;
};

// Keeps itself until the picker has closed.
class FileChoice final : public Object, public UIDocumentPickerDelegate {
public:
    explicit FileChoice(std::function<void(const std::optional<QUrl>&)> done)
        : done(std::move(done))
        , itself(this) {}

    void documentPickerDidPickDocuments(UIDocumentPickerViewController&, const std::vector<QUrl>& files) override {
        // Only the first file is passed on; an empty list counts as a cancellation.
        end(files.empty() ? std::nullopt : std::optional(files.front()));
    }
    void documentPickerWasCancelled(UIDocumentPickerViewController&) override { end({}); }

private:
    void end(const std::optional<QUrl>& file) {
        // Moves the reference to itself into a local, so the object lives until done has returned
        // and can be freed after that. It also breaks the cycle.
        const Ref<FileChoice> alive = std::exchange(itself, nullptr);
        done(file);
    }

    const std::function<void(const std::optional<QUrl>&)> done;
    Ref<FileChoice> itself;
};

class FilesPlace final : public TransparentPlace {
protected:
    void apply(const Node*) override {
        const auto& now = as<FilesNode>();
        show(now.content, surroundings);
        // The exchange runs only while the binding is true, and remembers the opening: further
        // updates with the binding still true do not open a second picker.
        if (now.isOpen.get() && !std::exchange(isOpen, true)) tree->afterUpdate(whileHere([this] { open(); }));
    }

private:
    void open() {
        UIViewController* const screen = tree->controller();
        if (!screen) return;
        const auto& now = as<FilesNode>();
        const auto picker = make<UIDocumentPickerViewController>(now.types);
        picker->asCopy = false;
        // The picker may outlast this place, whose member this writes, hence the wrapper.
        const auto closed = whileHere([this] { isOpen = false; });
        picker->delegate =
            make<FileChoice>([binding = now.isOpen, chosen = now.chosen, closed](const std::optional<QUrl>& file) {
                closed();
                // Comes before the handler: if that sets the binding to true to ask again, the
                // request is not undone here.
                binding.set(false);
                chosen(file);
            }).get();
        screen->present(picker, true);
    }

    bool isOpen = false;
};

std::unique_ptr<Place> FilesNode::makePlace() const {
    return std::make_unique<FilesPlace>();
}

class HeldNode final : public Node {
public:
    HeldNode(const View& content, bool isHeld)
        : content(content)
        , isHeld(isHeld) {}
    std::unique_ptr<Place> makePlace() const override;

    const View content;
    const bool isHeld;
};

class HeldPlace final : public TransparentPlace {
protected:
    void apply(const Node*) override {
        const auto& now = as<HeldNode>();
        UIViewController* screen = tree->controller();
        // A screen inside a container is not itself the one presented, so the flag goes to the
        // controller that has no parent.
        while (screen && screen->parent())
            screen = screen->parent();
        // Written at each apply, false included, so that a hold can be lifted again.
        if (screen) screen->isModalInPresentation = now.isHeld;
        show(now.content, surroundings);
    }
};

std::unique_ptr<Place> HeldNode::makePlace() const {
    return std::make_unique<HeldPlace>();
}

} // namespace

View View::fileImporter(const Binding<bool>& isOpen, const QStringList& types,
                        std::function<void(const std::optional<QUrl>&)> chosen) const {
    return View(std::make_shared<FilesNode>(*this, isOpen, types, std::move(chosen)));
}

View View::interactiveDismissDisabled(bool isDisabled) const {
    return View(std::make_shared<HeldNode>(*this, isDisabled));
}
