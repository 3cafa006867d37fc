#pragma once

#include "platform/declarative/AnyValue.h"
#include "platform/declarative/Binding.h"
#include "platform/declarative/Environment.h"
#include "platform/foundation/ObservableObject.h"

#include <functional>
#include <initializer_list>
#include <typeinfo>
#include <vector>

enum class BarBackground { visible, clear, black };

class Description;
class QUrl;
class Node;
class Representation;
class ScrollProxy;
class Shape;
class UIInteraction;
struct Animation;
struct DragGesture;
struct Presented;
struct Transition;

// A struct that tells how a part of a screen looks:
//
//     struct Greeting {
//         QString name;                                   // inputs are plain members
//         View body() const { return Text(name).font(Title); }
//     };
//
// With a nested `State` it has a memory, made once for each place on the screen: View body(Ref<State> s) const.
template <class V>
concept Described = requires(const V& view) { view.body(); } || requires { typename V::State; };

// Structs that show a classic view or a controller: see Representable.h.
template <class V>
concept UIViewRepresentable = requires { &V::makeUIView; };
template <class V>
concept UIViewControllerRepresentable = requires { &V::makeUIViewController; };

class View;
using Views = std::vector<View>;

// What is to be seen: a small immutable value. Every modifier returns a new one that holds the old one, so their order
// counts. An empty view keeps its place among the others but takes no room.
class View {
public:
    View() = default;
    explicit View(std::shared_ptr<const Node> node)
        : content(std::move(node)) {}
    // Fills what it is offered.
    View(const UIColor& color);
    template <Described V>
    View(V view);
    template <class V>
        requires UIViewRepresentable<V> || UIViewControllerRepresentable<V>
    View(V view);

    explicit operator bool() const { return content != nullptr; }
    const std::shared_ptr<const Node>& node() const { return content; }

    // Room. A measure that is not given is that of the view.
    View padding(double onAllSides = 16) const { return padding(onAllSides, onAllSides); }
    View padding(double horizontal, double vertical) const {
        return padding({vertical, horizontal, vertical, horizontal});
    }
    View padding(const UIEdgeInsets& insets) const;
    View frame(std::optional<double> width, std::optional<double> height = {}, const Alignment& = Center) const;
    // A fixed measure is a lowest and a highest one that are equal.
    struct Limits {
        std::optional<double> minWidth = {}, maxWidth = {}, minHeight = {}, maxHeight = {};
    };
    View frame(const Limits& limits, const Alignment& alignment = Center) const;
    // As wide as there is room.
    View fillWidth(const Alignment& alignment = Center) const;
    View fixedSize(bool horizontal = true, bool vertical = true) const;
    // Width divided by height; that of the view itself if none is given.
    View scaledToFit(std::optional<double> aspectRatio = {}) const;
    View scaledToFill(std::optional<double> aspectRatio = {}) const;
    View offset(double x, double y) const;
    View position(double x, double y) const;
    View overlay(const View& front, const Alignment& alignment = Center) const;
    View background(const View& back, const Alignment& alignment = Center) const;

    // Runs on beneath the bars that it touches: for backgrounds. Scroll views do so by themselves.
    View ignoresSafeArea() const;
    // A bar at the top or at the bottom, over scroll views but beside everything else.
    View safeAreaInset(const Alignment& edge, const View& bar) const;
    // Where the view stands in what the scroll view around it shows, or on the screen: told after each change.
    View onFrameChange(std::function<void(const CGRect& frame)> handler) const;
    // While a part of the view is hidden at an end of the scroll view, it gets smaller and fainter.
    View scrollTransition(double scale = 0.9, double opacity = 0.64) const;
    // The one in the middle of a row is whole, its neighbours are smaller and fainter.
    View neighborTransition(double scale, double opacity) const;

    // Texts and symbols within.
    View font(const UIFont& font) const;
    View font(TextStyle style) const { return font(fontOf(style)); }
    View foreground(const UIColor& color) const;
    View tint(const UIColor& color) const;
    View lineLimit(int lines, bool reservesSpace = false) const;
    View truncation(NSLineBreakMode mode) const;
    View minimumScaleFactor(double scale) const;
    View textAlignment(NSTextAlignment alignment) const;
    View kerning(double points) const;
    View lineSpacing(double points) const;
    View upperCase() const;
    View italic() const;
    View allowsTightening() const;

    // The view as one picture.
    View opacity(double opacity) const;
    View scale(double across, double down) const;
    View scale(double factor) const { return scale(factor, factor); }
    // In radians, clockwise.
    View rotation(double angle) const;
    View clipped() const;
    View clipShape(const Shape& shape) const;
    // Shows where the other view is opaque.
    View mask(const View& mask) const;
    View shadow(double radius, CGPoint offset = {}, const UIColor& color = UIColor::gray(0, 1.0 / 3)) const;
    View blur(double radius) const;
    // Named as for layers: "luminosityBlendMode".
    View blendMode(const QString& name) const;
    // Takes the light of what lies behind it, with a touch of the colour.
    View luminosityStyle(const UIColor& color = UIColor::white()) const;

    View buttonStyle(ButtonStyle style) const;
    View buttonStyle(ButtonDesign design) const;
    // The text field within has the focus while the value is true, or while it is the key.
    View focused(const Binding<bool>& hasFocus) const;
    template <class Key>
    View focused(Published<std::optional<Key>>& focus, const Key& key) const;
    View onSubmit(const Action& action) const;
    View disabled(bool isDisabled = true) const;
    View allowsHitTesting(bool allows) const;
    View onTapGesture(const Action& action) const;
    View gesture(const DragGesture& gesture) const;
    // Opens by the right button or by holding, and is built at that moment, as that of `Menu`.
    View contextMenu(std::function<std::vector<View>()> contents) const;
    // Made once, when the view comes.
    View interaction(std::function<Ref<UIInteraction>()> make) const;
    View accessibilityLabel(const QString& label) const;

    // A new identity is a new view: what was there ends with its state.
    View id(const Identity& identity) const;

    // When the view comes into sight and goes out of it. A sheet above it changes nothing.
    View onAppear(const Action& action) const;
    View onDisappear(const Action& action) const;
    // Begins at each appearance and is cancelled when the view goes; with a key also when that changes.
    View task(std::function<Task<>()> work) const { return task(AnyValue(0), std::move(work)); }
    template <class Key>
    View task(const Key& key, std::function<Task<>()> work) const {
        return task(AnyValue(key), std::move(work));
    }
    View task(const AnyValue& key, std::function<Task<>()> work) const;
    // Once for each real change between two updates, never for the first value.
    template <class Value>
    View onChange(const Value& value, const Action& action) const {
        return onChange(AnyValue(value), action);
    }
    View onChange(const AnyValue& value, const Action& action) const;

    // Changes within are shown in this way whenever the value is another one, whatever else is animated.
    template <class Value>
    View animation(const Animation& animation, const Value& value) const {
        return this->animation(animation, AnyValue(value));
    }
    View animation(const Animation& animation, const AnyValue& value) const;
    View transition(const Transition& transition) const;

    // In a List: the room around the view in its row, and the colour behind it, which may be clear.
    View listRowInsets(const UIEdgeInsets& insets) const;
    // The row is at least so high; usually that is 44.
    View listRowHeight(double least) const;
    // Where the line below the row begins, which is usually where its text does. None: it has no lines around it.
    View listRowLine(std::optional<double> start) const;
    View listRowBackground(const UIColor& color) const;
    // A swipe to the left or the menu of the right button offers to delete the row.
    View onDelete(const Action& remove) const;
    // In a LazyVGrid: the view takes so many columns.
    View gridCellColumns(int columns) const;
    View scrollProxy(const ScrollProxy& proxy) const;

    template <class T>
    View environment(const EnvironmentKey<T>& key, T value) const {
        return environment([&key, value = std::move(value)](Environment& changed) { changed.set(key, value); });
    }
    View environment(std::function<void(Environment&)> change) const;

    // Of the screen, wherever in it the view stands. The outermost title counts.
    View navigationTitle(const char* key) const;
    View navigationTitle(const QString& title) const;
    View navigationBarHidden(bool isHidden = true) const;
    // What the bar stands on. The usual ground is glass.
    View toolbarBackground(BarBackground background) const;
    // Views in the bar: Leading, Center or Trailing.
    View toolbar(const Alignment& place, Views items) const;

    // Hides the bar of the tabs around the screen while the view is in sight.
    View tabBarHidden() const;
    // A field for what is sought, under the bar. Typing only changes the text.
    View searchable(const Binding<QString>& text, const char* prompt, const Action& submit = {}) const;
    // Pulling the scroll view within beyond its top, turning the wheel on there, or Ctrl+R starts the work; a ring
    // turns until it is done.
    View refreshable(std::function<Task<>()> work) const;

    // Another screen while the value is there, or the flag is set: navigationDestination(s->opened, [s](const Tag& t)
    // { return TagDetail{t}; }). Going back clears the value. See Presenting.h.
    template <class Value, class Build>
    View navigationDestination(Published<Value>& value, const Build& build) const {
        return navigationDestination(presentedWhile(value, build));
    }
    View navigationDestination(const Presented& presented) const;
    template <class Value, class Build>
    View sheet(Published<Value>& value, const Build& build) const {
        return sheet(presentedWhile(value, build));
    }
    View sheet(const Presented& presented) const;

    // Shown while the text is there, even an empty one, above whatever is open; closing it clears the text. Alerts of a
    // window come one after the other.
    View alert(const char* title, Published<std::optional<QString>>& text) const;
    View alert(const QString& title, Published<std::optional<QString>>& text) const;
    // Asks while the value is there or the flag is set. The answers are buttons; the way out comes by itself.
    template <class Value, class Build>
    View confirmationDialog(const QString& title, Published<Value>& value, const Build& answers) const {
        return confirmationDialog(
            title, presentedWhile(value, [answers](const auto&... item) { return Group(answers(item...)); }));
    }
    View confirmationDialog(const QString& title, const Presented& presented) const;

    // Lets a person choose a file while the flag is set. Giving up is an answer too.
    View fileImporter(const Binding<bool>& isOpen, const QStringList& types,
                      std::function<void(const std::optional<QUrl>& file)> chosen) const;
    // Only the program closes the sheet around it.
    View interactiveDismissDisabled(bool isDisabled = true) const;

    // Any function from a view to a view.
    template <class Modifier>
    View modifier(const Modifier& modifier) const {
        return modifier(*this);
    }

private:
    static View describedBy(std::unique_ptr<const Description> description);
    static View representedBy(std::unique_ptr<const Representation> representation);

    std::shared_ptr<const Node> content;
};

template <class Key>
View View::focused(Published<std::optional<Key>>& focus, const Key& key) const {
    const Binding<std::optional<Key>> field(focus);
    return focused(Binding<bool>([field, key] { return field.get() == key; },
                                 [field, key](bool hasFocus) {
                                     if (hasFocus) {
                                         field.set(key);
                                     } else if (field.get() == key) {
                                         field.set({});
                                     }
                                 }));
}

// Everything that an object announces rebuilds the view whose body says so: for members that are no Published.
void observe(const ObservableObject& object);

// A part that is rebuilt alone, for what changes many times a second.
View live(std::function<View()> build);

// The struct behind a View, without its type. Few templates and no shared pointers to them: each screen compiles its
// own.
class Description {
public:
    virtual ~Description() = default;
    virtual const std::type_info& type() const = 0;
    virtual Ref<Object> makeState() const = 0;
    virtual View body(const Ref<Object>& state) const = 0;
    // Only structs that can be compared ever are equal.
    virtual bool equals(const Description& other) const = 0;
};

template <class V>
class DescriptionOf final : public Description {
public:
    explicit DescriptionOf(V view)
        : view(std::move(view)) {}

    const std::type_info& type() const override { return typeid(V); }
    Ref<Object> makeState() const override {
        if constexpr (requires { typename V::State; }) {
            if constexpr (std::constructible_from<typename V::State, const V&>) {
                return make<typename V::State>(view);
            } else {
                return make<typename V::State>();
            }
        } else {
            return nullptr;
        }
    }
    View body(const Ref<Object>& state) const override {
        if constexpr (requires { typename V::State; }) {
            return view.body(Ref<typename V::State>(static_cast<typename V::State*>(state.get())));
        } else {
            return view.body();
        }
    }
    bool equals(const Description& other) const override {
        if constexpr (std::equality_comparable<V>) {
            return typeid(other) == typeid(DescriptionOf) && static_cast<const DescriptionOf&>(other).view == view;
        } else {
            return false;
        }
    }

private:
    const V view;
};

template <Described V>
View::View(V view)
    : View(describedBy(std::unique_ptr<const Description>(new DescriptionOf<V>(std::move(view))))) {}
