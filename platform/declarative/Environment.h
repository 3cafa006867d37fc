#pragma once

#include "platform/declarative/Action.h"
#include "platform/declarative/Binding.h"
#include "platform/declarative/Layout.h"
#include "platform/graphics/TextAttributes.h"

#include <QString>

#include <map>
#include <memory>

using namespace Qt::StringLiterals;

// The text styles of the system.
enum TextStyle { LargeTitle, Title, Title2, Title3, Headline, Body, Callout, Subheadline, Footnote, Caption, Caption2 };
UIFont fontOf(TextStyle style);

// An action that is handed down. Two are equal if they are the same one.
class SharedAction {
public:
    SharedAction() = default;
    explicit SharedAction(Action action)
        : action(std::make_shared<const Action>(std::move(action))) {}

    explicit operator bool() const { return action != nullptr; }
    void operator()() const {
        if (const auto kept = action) (*kept)();
    }
    bool operator==(const SharedAction&) const = default;

private:
    std::shared_ptr<const Action> action;
};

// How texts look and break.
struct TextLook {
    UIFont font = fontOf(Body);
    // 0 stands for as many as it takes.
    int lineLimit = 0;
    // Takes the room of all its lines, whether there is text for them or not.
    bool reservesSpace = false;
    NSLineBreakMode truncation = NSLineBreakMode::byTruncatingTail;
    double minimumScale = 1;
    NSTextAlignment alignment = NSTextAlignment::left;
    double kerning = 0;
    double lineSpacing = 0;
    bool isUpperCase = false;
    bool isItalic = false;
    bool tightens = false;

    bool operator==(const TextLook&) const = default;
};

class View;

// How buttons look: one of these, or a function of one's own from the label to the whole button.
enum class ButtonStyle {
    // The label as it is.
    plain,
    // The label in the tint.
    borderless,
    // On a quiet surface, which is small in rows.
    bordered,
    // On a breath of the tint: the one that matters among several.
    tinted,
    // On the tint: the next step, of which a screen has one.
    prominent
};
using ButtonDesign = std::function<View(const View& label, bool isPressed)>;
struct ButtonLook {
    ButtonStyle style = ButtonStyle::borderless;
    std::shared_ptr<const ButtonDesign> design = {};

    bool operator==(const ButtonLook&) const = default;
};

// The name of a value of one's own in the environment. It is told apart by its address:
//
//     inline const EnvironmentKey<OpenProject> openProject;
//     view.environment(openProject, OpenProject(…));  …  if (const OpenProject* open = env()[openProject]) …
template <class T>
struct EnvironmentKey {
    EnvironmentKey() = default;
    EnvironmentKey(const EnvironmentKey&) = delete;
};

// What a view learns from those around it. Sheets and pushed screens learn the same.
struct Environment {
    TextLook text;
    UIColor foreground = UIColor::named(u"label"_s);
    // Of words that act and of what is on.
    UIColor tint = UIColor::named(u"systemYellow"_s);
    ButtonLook button;
    // Of the text field within: whether it has the focus, and what the Return key does.
    std::shared_ptr<const Binding<bool>> focus;
    SharedAction submit;
    bool isEnabled = true;
    // A label with a symbol is the symbol alone, as in bars.
    bool iconsOnly = false;
    bool isInRow = false;
    bool reduceMotion = false;
    // Closes the screen: goes back, closes the sheet or the hosting controller, whichever is nearest.
    SharedAction dismiss;

    template <class T>
    const T* operator[](const EnvironmentKey<T>& key) const {
        const auto found = others.find(&key);
        return found == others.end() ? nullptr : static_cast<const T*>(found->second.get());
    }
    template <class T>
    void set(const EnvironmentKey<T>& key, T value) {
        others[&key] = std::make_shared<const T>(std::move(value));
    }
    template <class T>
    void remove(const EnvironmentKey<T>& key) {
        others.erase(&key);
    }

    bool operator==(const Environment&) const = default;

private:
    std::map<const void*, std::shared_ptr<const void>> others;
};

// The environment of the view whose body is being built.
const Environment& env();
