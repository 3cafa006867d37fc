/*
 * Draws sample controls in their different states on titled cards at fixed coordinates. The
 * constructor builds the cards one after another; for each control a helper sets the look and
 * state, and add centres it on a point. Cards, headings, notes and controls are direct children of
 * the gallery and share its coordinates, so a card has to be added before what lies on it. Focus
 * is only drawn: rings holds the outlines, and no control is made first responder.
 */
#include "tests/ui/Gallery.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/UIActivityIndicatorView.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIDatePicker.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIProgressView.h"
#include "platform/ui/UISearchBar.h"
#include "platform/ui/UISegmentedControl.h"
#include "platform/ui/UISlider.h"
#include "platform/ui/UIStepper.h"
#include "platform/ui/UISwitch.h"

using namespace Qt::StringLiterals;

namespace {

Ref<UILabel> line(const QString& text, const UIFont& font, const char* color) {
    const auto label = make<UILabel>();
    label->setFont(font);
    label->setTextColor(UIColor::named(QLatin1String(color)));
    label->setText(text);
    // Gives the label the bounds that add and addSideNote work from.
    label->sizeToFit();
    return label;
}

Ref<UILabel> note(const QString& text) {
    return line(text, UIFont::system(11), "systemGray2");
}

} // namespace

Gallery::Gallery()
    : UIView({{}, size}) {
    setBackgroundColor(UIColor::named(u"editorVCBackgroundColor"_s));
    addButtons();
    addIconButtons();
    addChoice();
    addSliders();
    addProgress();
    addFields();
    addPickers();
}

Ref<UIView> Gallery::addCard(const CGRect& frame, const QString& title) {
    const auto card = make<UIView>(frame);
    card->setBackgroundColor({22 / 255.0, 21 / 255.0, 19 / 255.0});
    card->layer()->setCornerRadius(24);
    addSubview(card);
    const auto heading = line(title, UIFont::system(17, UIFont::Weight::semibold), "label");
    // The heading is a sibling of the card, not its child, so the origin of the card is added to
    // its position.
    heading->setFrame({{frame.minX() + 24, frame.minY() + 20.5}, heading->bounds().size});
    addSubview(heading);
    return card;
}

// Centres a view on a point and keeps its size, which must be set before. The left and top edges
// are rounded to half points, which are whole pixels at a scale of two: a width of 61.3 around 100
// gives round(200 - 61.3) / 2 = 69.5 instead of 69.35.
void Gallery::add(const Ref<UIView>& view, CGPoint middle) {
    const CGSize size = view->bounds().size;
    view->setFrame({std::round(middle.x * 2 - size.width) / 2, std::round(middle.y * 2 - size.height) / 2, size.width,
                    size.height});
    addSubview(view);
}

void Gallery::addNote(const QString& text, CGPoint middle) {
    add(note(text), middle);
}

void Gallery::addSideNote(const QString& text, CGPoint leftMiddle) {
    const auto words = note(text);
    // Turns the left edge into a centre, which is what add takes.
    add(words, {leftMiddle.x + words->bounds().width() / 2, leftMiddle.y});
}

// The radius is read from the layer at this moment, so the control needs its final shape
// beforehand. The gallery owns the ring, which would otherwise be gone at the end of this
// function.
void Gallery::showFocus(const Ref<UIControl>& control) {
    rings.push_back(std::make_unique<FocusRing>(*control, control->layer()->cornerRadius()));
}

// Fills one row from left to right. Each call of next puts a button into the following column, so
// the order of the calls must match the captions the caller wrote above, and their number the
// number of columns: five, or six when a selected button comes third.
void Gallery::addButtonStates(const UIButtonConfiguration& look, const QString& title, const Ref<UIImage>& image,
                              const std::vector<double>& columns, double middle, CGSize size) {
    const bool hasOn = columns.size() > 5;
    auto next = [&, column = columns.begin()]() mutable {
        const auto button = make<UIButton>(look, title);
        button->setImage(image);
        button->setFrame({{}, size});
        add(button, {*column++, middle});
        return button;
    };
    next();
    next()->setHighlighted(true);
    if (hasOn) next()->setSelected(true);
    showFocus(next());
    next()->setEnabled(false);
    next()->setShowsActivityIndicator(true);
}

void Gallery::addButtons() {
    addCard({27, 27, 800, 336}, u"Buttons"_s);
    const std::vector<double> columns{197, 333, 469, 605, 741};
    const char* states[] = {"normal", "pressed", "focused", "disabled", "loading"};
    for (std::size_t i = 0; i < columns.size(); ++i)
        addNote(QLatin1String(states[i]), {columns[i], 92});
    using Look = UIButtonConfiguration;
    const struct {
        const char *name, *title;
        Look look;
    } kinds[] = {{"Next step", "Export", Look::nextStep()},
                 {"Quiet", "Choose", Look::quiet()},
                 {"Plain", "Cancel", Look::plain()},
                 {"Danger", "Delete", Look::danger()}};
    // The rows are at 135, 195, 255 and 315, the heights where GalleryTest looks for the colours
    // of these buttons.
    double middle = 135;
    for (const auto& [name, title, look] : kinds) {
        addSideNote(QLatin1String(name), {51, middle});
        addButtonStates(look, QLatin1String(title), nullptr, columns, middle, {124, 48});
        middle += 60;
    }
}

void Gallery::addIconButtons() {
    addCard({27, 379, 392, 258}, u"Icon buttons"_s);
    const std::vector<double> columns{133, 181, 229, 277, 325, 373};
    const char* states[] = {"normal", "pressed", "on", "focused", "disabled", "loading"};
    for (std::size_t i = 0; i < columns.size(); ++i)
        addNote(QLatin1String(states[i]), {columns[i], 444});
    using Look = UIButtonConfiguration;
    const struct {
        const char *name, *symbol;
        Look look;
        double size;
    } kinds[] = {{"Floating", "square.2.layers.3d.top.filled", Look::floatingIcon(), 44},
                 {"In panels", "line.3.horizontal.decrease", Look::panelIcon(), 36},
                 {"In bars", "plus.rectangle.on.folder", Look::barIcon(), 44}};
    double middle = 483;
    for (const auto& [name, symbol, look, size] : kinds) {
        addSideNote(QLatin1String(name), {51, middle});
        addButtonStates(look, {}, UIImage::system(QLatin1String(symbol)), columns, middle, {size, size});
        middle += 54;
    }
}

void Gallery::addChoice() {
    addCard({435, 379, 392, 347}, u"Choice"_s);
    const auto segments = make<UISegmentedControl>(QStringList{"Mine", "Colors", "Gradients"});
    segments->setSelectedSegmentIndex(1);
    segments->setFrame({0, 0, 344, 32});
    add(segments, {631, 453});
    addSideNote(u"segments"_s, {459, 482});

    // Switches and chips get no frame here, so add centres them with the size they were made with.
    // The control is returned for the caller to change its state.
    const auto addSwitch = [&](bool isOn, double middle, const char* text) {
        const auto control = make<UISwitch>();
        control->setOn(isOn);
        add(control, {middle, 596.5});
        addNote(QLatin1String(text), {middle, 627});
        return control;
    };
    addSwitch(false, 484.5, "off");
    addSwitch(true, 551.5, "on");
    showFocus(addSwitch(true, 618.5, "focused"));
    addSwitch(false, 692, "off, disabled")->setEnabled(false);
    addSwitch(true, 771.5, "on, disabled")->setEnabled(false);

    const auto addChip = [&](const char* title, double middle, const char* text) {
        const auto chip = make<UIButton>(UIButtonConfiguration::chip(), QLatin1String(title));
        add(chip, {middle, 664});
        addNote(QLatin1String(text), {middle, 695});
        return chip;
    };
    addChip("All", 481, "normal");
    addChip("Script", 552, "chosen")->setSelected(true);
    addChip("Serif", 629.5, "pressed")->setHighlighted(true);
    showFocus(addChip("Bold", 703, "focused"));
    addChip("Thin", 775, "disabled")->setEnabled(false);
}

void Gallery::addSliders() {
    addCard({27, 653, 392, 527}, u"Sliders"_s);
    // With 344 points around 223 the slider begins at 51, in line with its note.
    const auto addSlider = [&](double value, double middle, const char* text) {
        const auto slider = make<UISlider>(CGRect(0, 0, 344, 44));
        slider->setValue(value);
        add(slider, {223, middle});
        addSideNote(QLatin1String(text), {51, middle + 33});
        return slider;
    };
    addSlider(0.42, 1097, "small, in the strip");
    addSlider(0.6, 1017, "disabled")->setEnabled(false);
    const auto colored = addSlider(0.6, 937, "in a colour");
    colored->setMinimumTrackTintColor(UIColor::named(u"systemYellow"_s));
    const auto stepper = make<UIStepper>();
    add(stepper, {98, 740});
    addSideNote(u"steps"_s, {51, 773});
}

void Gallery::addProgress() {
    addCard({435, 1020, 392, 159}, u"Progress"_s);
    const auto spinner = make<UIActivityIndicatorView>();
    // From here on the picture depends on the time, so two pictures are alike only if taken
    // equally long afterwards.
    spinner->startAnimating();
    add(spinner, {477.5, 1122});
    addNote(u"waiting"_s, {477.5, 1149});
    const auto bar = make<UIProgressView>();
    bar->setFrame({0, 0, 150, 6});
    // The bar spans 653 to 803, so 0.62 of it ends at 746; GalleryTest looks at 660 for the filled
    // part and at 790 for the rest.
    bar->setProgress(0.62);
    add(bar, {728, 1122});
    addNote(u"in a row"_s, {728, 1149});
}

void Gallery::addFields() {
    addCard({27, 1196, 800, 358}, u"Fields"_s);
    // top is the upper edge of the field: half its height of 44 leads to the centre, and the note
    // is centred 13 points below the lower edge. Its left end is that of the field, half of 368
    // from the middle.
    const auto addField = [&](const char* text, double middle, double top, const char* name) {
        const auto field = make<UITextField>(CGRect(0, 0, 368, 44));
        field->setBorderStyle(UITextField::BorderStyle::roundedRect);
        field->setPlaceholder(u"Project name"_s);
        field->setText(QLatin1String(text));
        add(field, {middle, top + 22});
        addSideNote(QLatin1String(name), {middle - 184, top + 57});
        return field;
    };
    addField("", 235, 1254, "empty");
    addField("Slow evening", 235, 1330, "filled");
    const auto wrong = addField("240", 235, 1406, "");
    wrong->setShowsError(true);
    const auto help = line(u"Choose a number from 5 to 100."_s, UIFont::system(12), "errorColor");
    // The help stands where the note of another field would, so the note of this one goes lower,
    // to 1485 instead of 1406 + 57 = 1463.
    add(help, {51 + help->bounds().width() / 2, 1464});
    addSideNote(u"error"_s, {51, 1485});
    // Not made by showFocus, which takes the radius from the layer and passes no third value. The
    // Ref returned here ends with the statement; the field lives on as a child of the gallery, and
    // the ring can refer to it.
    rings.push_back(std::make_unique<FocusRing>(*addField("Slow evening", 619, 1254, "focused"), 10, 1.5));
    addField("Slow evening", 619, 1330, "disabled")->setEnabled(false);

    const auto addSearch = [&](const char* text, double top, const char* name) {
        const auto bar = make<UISearchBar>(CGRect(0, 0, 368, 36));
        bar->setPlaceholder(u"Search fonts"_s);
        bar->setText(QLatin1String(text));
        add(bar, {619, top + 18});
        addSideNote(QLatin1String(name), {435, top + 49});
        return bar;
    };
    addSearch("", 1406, "search");
    const auto searching = addSearch("Mar", 1474, "search, focused");
    // The ring goes around the field inside the bar, not around the bar.
    rings.push_back(std::make_unique<FocusRing>(*searching->searchTextField(), 12, 1.5));
}

void Gallery::addPickers() {
    addCard({27, 1843, 800, 300}, u"Pickers"_s);
    const auto addPicker = [&](UIDatePicker::Mode mode, double width, double middle) {
        const auto picker = make<UIDatePicker>(CGRect(0, 0, width, 216));
        picker->setDatePickerMode(mode);
        // A fixed moment, so that the pickers do not change with the day of the run.
        picker->setDate(Date::since1970(1766934000));
        add(picker, {middle, 2016});
    };
    addPicker(UIDatePicker::Mode::dateAndTime, 470, 286);
    addPicker(UIDatePicker::Mode::yearAndMonth, 250, 678);
}
