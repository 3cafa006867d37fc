/*
 * Wraps native controls as declarative views and builds labelled rows, growing text fields and
 * disclosures around them. For a control that a person can set, the view makes it once and
 * connects it to a coordinator, whose write function each update replaces with one for the current
 * binding. A change thus runs from the control through the coordinator to the binding, and an
 * update carries the value, limits and colours back. The functions at the end put these views
 * together with names, frames and insets.
 */
#include "platform/declarative/Controls.h"

#include "platform/declarative/Button.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/ListRow.h"
#include "platform/declarative/Representable.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/Text.h"
#include "platform/ui/UIActivityIndicatorView.h"
#include "platform/ui/UIColorPickerViewController.h"
#include "platform/ui/UIDatePicker.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIProgressView.h"
#include "platform/ui/UISlider.h"
#include "platform/ui/UIStepper.h"
#include "platform/ui/UITextView.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr CGSize stepperSize{88, 32};
constexpr double valueRowHeight = 36;

// Where a control writes what a person has set.
template <class T>
struct Written : Object {
    // Filled by the update of a view, not when the control is made. Handlers call it through the
    // coordinator, so they reach the binding of the latest update.
    std::function<void(const T&)> write;
};

template <class Control, class T, class Read>
void tell(const Ref<Control>& control, const Ref<Written<T>>& written, Read read) {
    // The control keeps this handler, so the handler holds the control only weakly; a strong
    // reference would keep both alive for good. The coordinator is held strongly, as the handler
    // needs it for as long as the control can report.
    control->on(UIControlEvents::valueChanged, [weak = Weak<Control>(control), written, read] {
        if (const Ref<Control> changed = weak.lock()) written->write(read(*changed));
    });
}

struct SliderView {
    using Coordinator = Written<double>;
    Binding<double> value;
    double from, to;

    Ref<UISlider> makeUIView(const Ref<Coordinator>& c) const {
        const auto slider = make<UISlider>();
        tell(slider, c, [](const UISlider& changed) { return changed.value(); });
        return slider;
    }
    void updateUIView(UISlider& slider, const Ref<Coordinator>& c) const {
        c->write = [value = value](double next) { value.set(next); };
        // The limits come before the value, so that the value is set against those that hold now
        // and not against the ones before.
        slider.setMinimumValue(from);
        slider.setMaximumValue(to);
        slider.setMinimumTrackTintColor(env().tint);
        slider.setEnabled(env().isEnabled);
        slider.setValue(value.get());
    }
};

struct StepperView {
    using Coordinator = Written<double>;
    Binding<double> value;
    double from, to, step;

    Ref<UIStepper> makeUIView(const Ref<Coordinator>& c) const {
        const auto stepper = make<UIStepper>();
        tell(stepper, c, [](const UIStepper& changed) { return changed.value(); });
        return stepper;
    }
    void updateUIView(UIStepper& stepper, const Ref<Coordinator>& c) const {
        c->write = [value = value](double next) { value.set(next); };
        // Limits and step are set first and the value last, as with the slider.
        stepper.setMinimumValue(from);
        stepper.setMaximumValue(to);
        stepper.stepValue = step;
        stepper.setBackgroundColor(controlSurface());
        stepper.setEnabled(env().isEnabled);
        stepper.setValue(value.get());
    }
};

struct DateView {
    using Coordinator = Written<Date>;
    Binding<Date> date;
    DateParts parts;

    Ref<UIDatePicker> makeUIView(const Ref<Coordinator>& c) const {
        const auto picker = make<UIDatePicker>();
        picker->setPreferredDatePickerStyle(UIDatePicker::Style::compact);
        tell(picker, c, [](const UIDatePicker& changed) { return changed.date(); });
        return picker;
    }
    void updateUIView(UIDatePicker& picker, const Ref<Coordinator>& c) const {
        c->write = [date = date](const Date& next) { date.set(next); };
        // The mode is set on each update, so the same picker can change between a day and a day
        // with its time.
        picker.setDatePickerMode(parts == DateParts::day ? UIDatePicker::Mode::date : UIDatePicker::Mode::dateAndTime);
        picker.setFieldColor(controlSurface());
        picker.setEnabled(env().isEnabled);
        picker.setDate(date.get());
    }
};

struct Spinner {
    Ref<UIActivityIndicatorView> makeUIView() const {
        const auto spinner = make<UIActivityIndicatorView>();
        // It turns from the start, and nothing here stops it: it is shown for as long as something
        // takes time, and taken away afterwards.
        spinner->startAnimating();
        return spinner;
    }
    // The colour follows the text around it.
    void updateUIView(UIActivityIndicatorView& spinner) const { spinner.setColor(env().foreground); }
};

// In a row of its own it stands in the middle.
struct LoneSpinner {
    View body() const {
        const View spinner = View(Spinner()).fixedSize();
        return env().isInRow ? spinner.fillWidth() : spinner;
    }
    // There are no fields to compare, so any two are equal.
    bool operator==(const LoneSpinner&) const = default;
};

struct ProgressBar {
    double progress;

    Ref<UIProgressView> makeUIView() const { return make<UIProgressView>(); }
    void updateUIView(UIProgressView& bar) const {
        bar.setProgressTintColor(env().tint);
        // The bar glides to a new value only when it is in a window. The first value, set before
        // that, is there at once.
        bar.setProgress(progress, bar.window() != nullptr);
    }
};

// Esc ends the writing first: it would close the screen, and what is written with it.
class AreaView final : public UITextView {
public:
    // Only Esc during writing is taken. Once the view is no longer first responder, the next Esc
    // goes the usual way, as do all other keys.
    bool keyPressed(const UIKey& key) override {
        if (key.code != UIKey::Code::escape || !isFirstResponder()) return UITextView::keyPressed(key);
        return resignFirstResponder();
    }
};

struct EditorView {
    struct Coordinator : Object, UITextViewDelegate {
        // Each change goes out at once. The update that follows then finds the same text in the
        // view and leaves it as it is.
        void textViewDidChange(UITextView& view) override { write(view.text()); }
        std::function<void(const QString&)> write;
    };
    Binding<QString> text;
    // Above and below what is written.
    double inset;

    Ref<UITextView> makeUIView(const Ref<Coordinator>& c) const {
        const auto view = make<AreaView>();
        view->UITextView::delegate = c.get();
        return view;
    }
    void updateUIView(UITextView& view, const Ref<Coordinator>& c) const {
        // This has to be renewed along with the text below, or what is typed would go to an
        // earlier binding.
        c->write = [text = text](const QString& next) { text.set(next); };
        view.setEditable(env().isEnabled);
        // The caret and what an input method composes belong to the text that is there.
        if (view.text() != text.get()) view.setText(text.get());
        view.setFont(env().text.font);
        view.setTextColor(env().foreground);
        view.setTintColor(env().tint);
        view.setTextContainerInset({inset, 0, inset, 0});
    }
};

// An invisible text and the editor lie on top of each other. The text takes the height that its
// words need, within the limits, and the editor as its overlay gets the same size. Both need the
// same font and the same space above and below, or the field would be too high or too low for what
// is written.
struct GrowingText {
    QString placeholder;
    Binding<QString> text;
    int fewestLines, mostLines;

    View body() const {
        const QString written = text.get();
        // The inset is the space above and below together, 8 each. With a line height of 17.4,
        // three lines make 52.2, rounded up to 53, and with the inset 69. An empty text is
        // measured as a blank, so that it still takes up a line.
        const double line = env().text.font.lineHeight(), inset = 16;
        // A text of the same words tells how high the field has to be.
        const View measure = Text(written.isEmpty() ? u" "_s : written)
                                 .lineLimit(mostLines)
                                 .fillWidth(TopLeading)
                                 .padding(0, inset / 2)
                                 .opacity(0)
                                 .frame({.minHeight = std::ceil(line * fewestLines) + inset,
                                         .maxHeight = std::ceil(line * mostLines) + inset},
                                        TopLeading);
        // The hint lies above the editor, so it must let clicks through to it.
        const View hint = when(written.isEmpty(), [&] {
            return Text(placeholder)
                .foreground(UIColor::named(u"secondaryLabel"_s))
                .padding(0, inset / 2)
                .allowsHitTesting(false);
        });
        // The overlays are added after the opacity, so only the measuring text is invisible.
        return measure.overlay(EditorView{text, inset / 2}).overlay(hint, TopLeading);
    }
};

// Passes colours from the picker on to a function. It holds a reference to itself from the opening
// of the picker until its end, since nobody else keeps it.
class ColorChoice final : public Object, public UIColorPickerViewControllerDelegate {
public:
    explicit ColorChoice(std::function<void(const UIColor&)> write)
        : write(std::move(write)) {}

    void colorPickerViewControllerDidSelectColor(UIColorPickerViewController&, const UIColor& color, bool) override {
        write(color);
    }
    // This may be the last reference, so nothing may touch the object after this line.
    void colorPickerViewControllerDidFinish(UIColorPickerViewController&) override { itself = nullptr; }

    const std::function<void(const UIColor&)> write;
    // Until the picker has closed, which only knows it weakly.
    Ref<ColorChoice> itself;
};

// A disc in the colour, and a window from which the picker can open.
struct ColorWell {
    Binding<UIColor> color;
    bool supportsOpacity;

    Ref<UIControl> makeUIView(const Ref<Written<UIColor>>& c) const {
        const auto well = make<UIControl>(CGRect(0, 0, size, size));
        // Half the side as the radius makes the square a disc: 15 for a side of 30.
        well->layer()->setCornerRadius(size / 2);
        well->layer()->setBorderColor(UIColor::gray(1, 0.18));
        well->layer()->setBorderWidth(1);
        well->on(UIControlEvents::touchUpInside, [weak = Weak<UIControl>(well), c, opacity = supportsOpacity] {
            const Ref<UIControl> pressed = weak.lock();
            // Without a window and its root controller there is nothing to present the picker
            // from, and the press does nothing.
            if (!pressed || !pressed->window() || !pressed->window()->rootViewController()) return;
            const auto picker = make<UIColorPickerViewController>();
            // Writes through the coordinator and not through a binding of its own, so that a
            // picker that stays open across updates still reaches the current one.
            const auto choice = make<ColorChoice>([c](const UIColor& next) { c->write(next); });
            // A deliberate circle, which ends when the picker reports that it has finished.
            choice->itself = choice;
            picker->delegate = choice.get();
            picker->supportsAlpha = opacity;
            // The background is the chosen colour, as each update sets it, so the picker starts
            // from what the well shows.
            picker->setSelectedColor(pressed->backgroundColor());
            pressed->window()->rootViewController()->present(picker, true);
        });
        return well;
    }
    using Coordinator = Written<UIColor>;
    void updateUIView(UIControl& well, const Ref<Coordinator>& c) const {
        c->write = [color = color](const UIColor& next) { color.set(next); };
        well.setEnabled(env().isEnabled);
        well.setBackgroundColor(color.get());
    }

    // The frame around the well uses the same number. If the two differed, the corner radius would
    // no longer give a disc.
    static constexpr double size = 30;
};

// Whether it is open is kept in the state and not in the binding of a caller, so it starts closed.
struct Disclosure {
    QString title;
    Views contents;

    struct State : ObservableObject {
        Published<bool> isOpen = false;
    };
    View body(const Ref<State>& s) const {
        const QString symbol = s->isOpen ? u"chevron.down"_s : u"chevron.right"_s;
        const View head = HStack({Text(title), Spacer(), Symbol(symbol).font(Footnote).foreground(env().tint)});
        // The whole head is the button, not just the sign at its end. The contents are part of the
        // stack only while it is open.
        return VStack(Leading, 12,
                      {Button(head, [s] { s->isOpen = !s->isOpen; }).buttonStyle(ButtonStyle::plain),
                       when(s->isOpen, [this] { return Group(contents); })});
    }
};

struct NamedText {
    QString name, value;

    View body() const {
        // A limit of 0 in the environment becomes one line; a limit of 3 stays 3.
        const int lines = std::max(env().text.lineLimit, 1);
        const View text = Text(value).lineLimit(lines).textAlignment(NSTextAlignment::right);
        return LabeledContent(name, text).listRowHeight(valueRowHeight);
    }
    bool operator==(const NamedText&) const = default;
};

// The control alone if it has no name.
View named(const Words& title, const View& control) {
    if (title.text.isEmpty()) return control;
    // The name stands beside the control as a text of its own, so the control gets it as an
    // accessibility label, too.
    return LabeledContent(title, control.accessibilityLabel(title.text));
}

} // namespace

View Slider(const Binding<double>& value, double from, double to) {
    // The width is left to the surroundings, and the height is the slider's own.
    return View(SliderView{value, from, to}).fixedSize(false, true);
}

View Stepper(const Words& title, const Binding<double>& value, double from, double to, double step) {
    const View control = View(StepperView{value, from, to, step}).frame(stepperSize.width, stepperSize.height);
    // What it says is the value.
    return title.text.isEmpty() ? control
                                : HStack({Text(title.text), Spacer(), control.accessibilityLabel(title.text)});
}

View Stepper(const Words& title, const Binding<int>& value, int from, int to, int step) {
    return Stepper(title,
                   Binding<double>([value] { return double(value.get()); },
                                   [value](double next) { value.set(int(std::lround(next))); }),
                   from, to, step);
}

View DatePicker(const Words& title, const Binding<Date>& date, DateParts parts) {
    return named(title, View(DateView{date, parts}).fixedSize());
}

View ColorPicker(const Words& title, const Binding<UIColor>& color, bool supportsOpacity) {
    // Well and frame share one size, so the disc keeps its shape.
    return named(title, View(ColorWell{color, supportsOpacity}).frame(ColorWell::size, ColorWell::size));
}

View TextArea(const Binding<QString>& text, double minimumHeight) {
    // Smallest and greatest height are the same, so the area does not grow with its text. The
    // editor has no inset of its own here, as the row gives the space around it.
    return View(EditorView{text, 0})
        .frame({.minHeight = minimumHeight, .maxHeight = minimumHeight})
        .listRowInsets({12, 16, 12, 16});
}

View GrowingField(const Words& placeholder, const Binding<QString>& text, int fewestLines, int mostLines) {
    return GrowingText{placeholder.text, text, fewestLines, mostLines};
}

View ProgressView() {
    return LoneSpinner();
}

View ProgressView(const Words& title) {
    return VStack(8, {ProgressView(), Text(title.text).font(Footnote).foreground(UIColor::named(u"secondaryLabel"_s))});
}

View ProgressView(double progress) {
    return View(ProgressBar{progress}).fixedSize(false, true);
}

View LabeledContent(const Words& title, const View& value) {
    // The stack adds no gap of its own; the spacer alone keeps name and value apart.
    return HStack(0, {Text(title.text).foreground(UIColor::named(u"secondaryLabel"_s)), Spacer(12), value});
}

View LabeledContent(const Words& title, const QString& value) {
    // Made as a view of its own because the line limit comes from the environment, which is read
    // in its body.
    return NamedText{title.text, value};
}

View DisclosureGroup(const Words& title, Views contents) {
    return Disclosure{title.text, std::move(contents)};
}
