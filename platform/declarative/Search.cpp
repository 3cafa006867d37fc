/*
 * Puts a UISearchBar into the view tree and finds a place for it around searchable content. Typed
 * text runs from the bar through the coordinator into a binding, and each update brings the bar
 * back in line with that binding. Return and clearing the text both call submit. A wide screen
 * with navigation takes the field into its bar; otherwise it is inset above the content.
 */
#include "platform/declarative/HostedScreen.h"
#include "platform/declarative/Representable.h"
#include "platform/declarative/ScreenBar.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/TextField.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/ui/UISearchBar.h"

using namespace Qt::StringLiterals;

namespace {

struct SearchView {
    struct Coordinator : Object, UISearchBarDelegate {
        void searchBarTextDidChange(UISearchBar&, const QString& text) override { write(text); }
        // Whoever seeks nothing more wants to see everything again.
        void searchBarTextWasCleared(UISearchBar&) override { submit(); }
        std::function<void(const QString&)> write;
        Action submit;
    };
    Binding<QString> text;
    QString prompt;
    Action submit;

    Ref<UISearchBar> makeUIView(const Ref<Coordinator>& c) const {
        const auto bar = make<UISearchBar>();
        bar->delegate = c.get();
        bar->searchTextField()->on(UIControlEvents::editingDidEndOnExit, [c] {
            // Looked up only when Return is pressed, so it is the action of the latest update. The
            // copy stays alive even if running it leads to an update that assigns submit anew.
            const Action act = c->submit;
            act();
        });
        return bar;
    }
    void updateUIView(UISearchBar& bar, const Ref<Coordinator>& c) const {
        c->write = [text = text](const QString& next) { text.set(next); };
        c->submit = submit;
        bar.setPlaceholder(prompt);
        bar.searchTextField()->setTintColor(env().tint);
        // Text that already matches is left alone, so typing is not answered by writing the same
        // text into the field again.
        if (bar.text() != text.get()) bar.setText(text.get());
        // It is asked for once: nobody is kept in the field.
        const auto focus = env().focus;
        if (!focus || !focus->get()) return;
        // Deferred, so that this update changes neither the binding nor the first responder while
        // it runs. The flag is cleared first, and later updates then leave the field alone.
        DispatchQueue::main().async([focus = *focus, field = bar.searchTextField()] {
            focus.set(false);
            field->becomeFirstResponder();
        });
    }
};

// Continues the bar above it.
struct SearchBar {
    View field;

    View body() const {
        const BarBackground* const around = env()[barBackgroundKey];
        if (around && *around == BarBackground::black)
            return field.padding({1, 20, 15, 20}).background(UIColor::black());
        return field.padding({0, 16, 8, 16})
            .background(Material().overlay(UIColor::named(u"settingsBackground"_s).withAlphaComponent(0.86)));
    }
};

// In the bar itself where that is long enough.
struct Searchable {
    View content, field;

    View body() const {
        // Decides for exactly one place: the other gets an empty view, and the content keeps its
        // position in the tree.
        const bool isInBar = isScreenWide() && env()[hasNavigation];
        return withBarPart(content.safeAreaInset(Top, when(!isInBar, [this] { return SearchBar{field}; })),
                           {.search = isInBar ? field : View()});
    }
};

} // namespace

View SearchField(const Binding<QString>& text, const Words& prompt, const Action& submit) {
    return View(SearchView{text, prompt.text, submit}).fixedSize(false, true);
}

View View::searchable(const Binding<QString>& text, const char* prompt, const Action& submit) const {
    return Searchable{*this, SearchField(text, prompt, submit)};
}
