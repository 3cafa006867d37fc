#include "tests/ui/Gallery.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"

namespace {

Ref<UILabel> line(const QString& text, const UIFont& font, const char* color) {
    const auto label = make<UILabel>();
    label->setFont(font);
    label->setTextColor(UIColor::named(QLatin1String(color)));
    label->setText(text);
    label->sizeToFit();
    return label;
}

Ref<UILabel> note(const QString& text) {
    return line(text, UIFont::system(11), "systemGray2");
}

} // namespace

Gallery::Gallery()
    : UIView({{}, size}) {
    setBackgroundColor(UIColor::named(QStringLiteral("editorVCBackgroundColor")));
    addButtons();
    addIconButtons();
}

Ref<UIView> Gallery::addCard(const CGRect& frame, const QString& title) {
    const auto card = make<UIView>(frame);
    card->setBackgroundColor({22 / 255.0, 21 / 255.0, 19 / 255.0});
    card->layer()->setCornerRadius(24);
    addSubview(card);
    const auto heading = line(title, UIFont::system(17, UIFont::Weight::semibold), "label");
    heading->setFrame({{frame.minX() + 24, frame.minY() + 20.5}, heading->bounds().size});
    addSubview(heading);
    return card;
}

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
    add(words, {leftMiddle.x + words->bounds().width() / 2, leftMiddle.y});
}

void Gallery::showFocus(const Ref<UIControl>& control) {
    rings.push_back(std::make_unique<FocusRing>(*control, control->layer()->cornerRadius()));
}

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
    addCard({27, 27, 800, 336}, QStringLiteral("Buttons"));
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
    double middle = 135;
    for (const auto& [name, title, look] : kinds) {
        addSideNote(QLatin1String(name), {51, middle});
        addButtonStates(look, QLatin1String(title), nullptr, columns, middle, {124, 48});
        middle += 60;
    }
}

void Gallery::addIconButtons() {
    addCard({27, 379, 392, 258}, QStringLiteral("Icon buttons"));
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
