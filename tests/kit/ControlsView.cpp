/*
 * Builds a vertical stack of sample controls, each set up to show styling that plain controls do
 * not have. The constructor runs the add methods one after another, and since each appends to the
 * stack, their order is the order on screen. surface() and ball() draw the pictures needed, so no
 * image files are loaded here. row() sets several views side by side, while fields and sliders go
 * straight into the stack. Controls kept in public fields can be reached from outside once the
 * constructor is done; the rest live on only through the stack.
 */
#include "tests/kit/ControlsView.h"

#include "OrvaneKit/PickerViewDelegate.h"
#include "OrvaneKit/StyleObject.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/ui/UIPickerView.h"

namespace {

constexpr double space = 12;

// A surface with round corners that stretches between them.
Ref<UIImage> surface(const UIColor& color, double radius = 14) {
    // Two corners and 2 points between them: with radius 14 the picture is 30 by 30. The caps of
    // 14 on each side keep their shape, and only the 2 points in the middle stretch.
    const CGRect box(0, 0, 2 * radius + 2, 2 * radius + 2);
    return UIGraphicsImageRenderer(box.size)
        .image([&](CGContext& context) {
            context.fill(CGPath::roundedRect(box, radius), UIColor::gray(1, 0.5));
            // Covers all but a rim of 1.5 points of the half transparent grey below. The radius
            // shrinks by the same 1.5, from 14 to 12.5, so that the rim is equally wide around the
            // corners.
            context.fill(CGPath::roundedRect(box.insetBy(1.5, 1.5), radius - 1.5), color);
        })
        ->resizableImage({radius, radius, radius, radius});
}

Ref<UIImage> ball(const UIColor& color, double size) {
    return UIGraphicsImageRenderer({size, size}).image([&](CGContext& context) {
        context.fill(CGPath::oval({0, 0, size, size}), color);
    });
}

// The views share the width equally, whatever their contents would ask for. No axis is set, so the
// stack's default, horizontal, applies.
Ref<UIStackView> row(UIStackView& to, double height, const std::vector<Ref<UIView>>& views) {
    const auto made = make<UIStackView>(views);
    style(made).spacing(space).distribution(UIStackView::Distribution::fillEqually);
    made->pin(Anchor::height, height);
    to.addArrangedSubview(made);
    return made;
}

Ref<UIButton> button(const char* title) {
    const auto made = make<UIButton>();
    style(made).plainTitle(QLatin1String(title)).systemFont(15, UIFont::Weight::semibold);
    return made;
}

Ref<UILabel> words(const char* text, double size = 15) {
    const auto made = make<UILabel>();
    style(made).plainText(QLatin1String(text)).systemFont(size, UIFont::Weight::regular).textColor(UIColor::white());
    return made;
}

const UIColor blue(0.16, 0.3, 0.62), green(0.13, 0.45, 0.33), orange(0.95, 0.55, 0.2);

} // namespace

ControlsView::ControlsView() {
    style(Ref<UIStackView>(this)).axis(Axis::vertical).spacing(space);
    addButtons();
    addLabels();
    addFields();
    addSliders();
    addFilm();
}

// The highlighted picture takes the place of the normal one only while a finger is on the button.
// The title's shadow turns round at the same time.
void ControlsView::addButtons() {
    pictured = button("Picture");
    style(pictured)
        .backgroundImage(surface(blue))
        .backgroundImage(surface(green), UIControlState::highlighted)
        .titleShadowColor(UIColor::black())
        .reversesTitleShadowWhenHighlighted(true);
    pale = button("Off");
    // A disabled button would normally have its picture dimmed. Here it must keep the full blue.
    style(pale).backgroundImage(surface(blue)).adjustsImageWhenDisabled(false).enabled(false);
    glowing = button("Light");
    style(glowing).showsTouchWhenHighlighted(true).backgroundImage(surface(UIColor::gray(0.12)));
    row(*this, 48, {pictured, pale, glowing});

    // The two titles sit in opposite corners, top left and bottom right. This needs a row higher
    // than the text, hence 60 points.
    corner = button("Corner");
    style(corner)
        .backgroundColor(UIColor::gray(0.17))
        .contentHorizontalAlignment(UIControl::HorizontalAlignment::left)
        .contentVerticalAlignment(UIControl::VerticalAlignment::top);
    const auto other = button("Other corner");
    style(other)
        .backgroundColor(UIColor::gray(0.17))
        .contentHorizontalAlignment(UIControl::HorizontalAlignment::right)
        .contentVerticalAlignment(UIControl::VerticalAlignment::bottom);
    row(*this, 60, {corner, other});
}

void ControlsView::addLabels() {
    const auto shadow = words("Shadow", 22);
    style(shadow).shadowColor(orange).shadowOffset({2, 2});
    highlighted = words("Highlighted", 17);
    style(highlighted).highlightedTextColor(orange);
    // highlightedTextColor has no effect until the label is highlighted, and nothing else here
    // does that.
    highlighted->setHighlighted(true);
    row(*this, 32, {shadow, highlighted});

    std::vector<Ref<UIView>> shrunk;
    // The three labels differ only in where the text stands once it has shrunk. At 28 points it
    // does not fit a third of the row; if it did, the font would stay as it is and the adjustment
    // would make no difference.
    for (const auto adjustment :
         {UIBaselineAdjustment::baseline, UIBaselineAdjustment::middle, UIBaselineAdjustment::top}) {
        const auto small = words("Too long for its place", 28);
        style(small)
            .adjustsFontSizeToFitWidth(true)
            .baselineAdjustment(adjustment)
            .backgroundColor(UIColor::gray(0.17));
        shrunk.push_back(small);
    }
    row(*this, 40, shrunk);

    // 24 points from line to line, whatever the size of the letters.
    const auto lines = make<UIStackView>(std::vector<Ref<UIView>>{words("One"), words("Two", 20), words("Three", 11)});
    // Without baselineRelativeArrangement the 24 points would lie between the edges of the labels,
    // and taller letters would push the lines further apart.
    style(lines).axis(Axis::vertical).spacing(24).baselineRelativeArrangement(true);
    addArrangedSubview(lines);
}

void ControlsView::addFields() {
    // Makes a field and appends it to the stack at once, so the order of the calls is the order on
    // screen.
    const auto field = [&](const char* text) {
        const auto made = make<UITextField>();
        style(made).borderStyle(UITextField::BorderStyle::roundedRect);
        made->setText(QLatin1String(text));
        made->pin(Anchor::height, 44);
        addArrangedSubview(made);
        return made;
    };
    shrinking = field("These letters shrink before the text begins to scroll");
    style(shrinking).minimumFontSize(9);
    clearing = field("The first letter replaces all");
    // The ball on the right is there only while the field is being edited.
    style(clearing)
        .clearsOnInsertion(true)
        .background(surface(green))
        .leftView(make<UIImageView>(ball(orange, 16)))
        .rightView(make<UIImageView>(ball(UIColor::white(), 16)))
        .rightViewMode(UITextField::ViewMode::whileEditing);
}

void ControlsView::addSliders() {
    pictures = make<UISlider>();
    // The track pictures use radius 5, which makes them 12 points high. The thumb, 28 points
    // across, turns orange while it is held.
    style(pictures)
        .value(0.4)
        .minimumValueImage(ball(orange, 10))
        .maximumValueImage(ball(orange, 20))
        .setMinimumTrackImage(surface(orange, 5))
        .setMaximumTrackImage(surface(UIColor::gray(0.25), 5))
        .setThumbImage(ball(UIColor::white(), 28))
        .setThumbImage(ball(orange, 28), UIControlState::highlighted);
    patient = make<UISlider>();
    // Not continuous: the slider reports its value when the finger lets go, not on the way.
    style(patient).value(0.6).thumbTintColor(orange).continuous(false);
    for (const auto& slider : {pictures, patient}) {
        slider->pin(Anchor::height, 32);
        addArrangedSubview(slider);
    }
}

void ControlsView::addFilm() {
    film = make<UIImageView>();
    std::vector<Ref<UIImage>> frames;
    // From a blue ball of 20 points (i = 0) to an orange one of 56 (i = 9). Ten frames in one
    // second show each for a tenth.
    for (int i = 0; i < 10; ++i)
        frames.push_back(ball(UIColor(0.1 * i, 0.5, 1 - 0.1 * i), 20 + 4 * i));
    // The frames differ in size, so they are centred rather than scaled; scaled to fit, the ball
    // would not seem to grow.
    style(film).contentMode(UIViewContentMode::center).animationImages(frames).animationDuration(1);
    // Setting the frames does not start them.
    film->startAnimating();

    wheel = make<UIPickerView>();
    const std::vector<UIColor> colors{blue, green, orange, UIColor::white()};
    // The wheel may hand back a view that has scrolled out, or none. The cast relies on this
    // closure making nothing but image views.
    addElements(*wheel, colors, [](const UIColor& color, const Ref<UIView>& reusable, int, int) {
        const auto view = reusable ? as<UIImageView>(reusable) : make<UIImageView>();
        style(view).image(ball(color, 30)).contentMode(UIViewContentMode::center);
        return Ref<UIView>(view);
    });
    // Adds the row height to the binding made above, so it has to come after it. Rows of 44 leave
    // room around the balls of 30, and about three of them fit into the 140 points below.
    updateWithHandler(*wheel, [](PickerViewDelegate& on) { on.rowHeightForComponent = [](int) { return 44; }; });
    row(*this, 140, {film, wheel});
}
