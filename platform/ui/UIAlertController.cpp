/*
 * Builds the card of an alert from its texts, fields, content view and answers, and lets one
 * answer through each time it is shown. The card is put together once, in loadView, and the
 * setters merely store, so everything has to be set before the view loads. A tap, Return and Esc
 * all end in perform, which closes the alert first and runs the handler afterwards. The isAnswered
 * flag also decides, when the alert disappears, whether closedUnanswered is called.
 */
#include "platform/ui/UIAlertController.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/AlertPresentation.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIStackView.h"
#include "platform/ui/UITextField.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double cornerRadius = 22, padding = 16, topPadding = 20;
constexpr double textGap = 6, partGap = 18, buttonGap = 12;
constexpr double signSize = 20, imageRoom = 32;
constexpr double fieldHeight = 42;
// The smallest scale of a title serves twice: the label may shrink that far, and buttons() reckons
// with it when it decides between row and column.
constexpr double titleMargin = 8, smallestTitle = 0.8;

UIColor color(const char* name) {
    return UIColor::named(QLatin1String(name));
}

// The button of an answer, with its text at one side if it asks for that, and a check mark.
class AnswerButton final : public UIButton {
public:
    AnswerButton(const UIButtonConfiguration& look, const UIAlertAction& action, const UIColor& tint)
        : UIButton(look, action.title)
        , alignment(action.titleTextAlignment) {
        if (action.titleTextColor) setTitleColor(*action.titleTextColor);
        if (action.image)
            setImage(action.imageTintColor ? action.image->withTintColor(*action.imageTintColor) : action.image);
        titleLabel()->setAdjustsFontSizeToFitWidth(true);
        titleLabel()->setMinimumScaleFactor(smallestTitle);
        // Without a check mark the view stays null, which layoutSubviews tests for.
        if (!action.isChecked) return;
        check = make<UIImageView>(UIImage::system(u"checkmark"_s));
        check->setContentMode(UIViewContentMode::scaleAspectFit);
        check->setTintColor(tint);
        addSubview(check);
    }

    // The base class goes first, since its frames for text and image are the starting point. Here
    // they move sideways and keep their sizes and heights.
    void layoutSubviews() override {
        UIButton::layoutSubviews();
        const CGRect& room = bounds();
        if (check) check->setFrame({room.maxX() - padding - signSize, room.midY() - signSize / 2, signSize, signSize});
        if (alignment == NSTextAlignment::center) return;
        // Below one another, the texts begin at one place, however wide their images are.
        const CGRect text = titleLabel()->frame(), image = imageView()->frame();
        const bool isLeft = alignment == NSTextAlignment::left;
        // With an image the text starts 16 + 32 = 48 from the edge, without one at 16. The middle
        // of the image lies at 16 + 10 = 26. For texts at the right the same distances count from
        // the right edge.
        const double start = padding + (image.width() > 0 ? imageRoom : 0);
        titleLabel()->setFrame(
            {isLeft ? start : room.maxX() - start - text.width(), text.minY(), text.width(), text.height()});
        const double middle = padding + signSize / 2;
        imageView()->setFrame({(isLeft ? middle : room.maxX() - middle) - image.width() / 2, image.minY(),
                               image.width(), image.height()});
    }

private:
    const NSTextAlignment alignment;
    Ref<UIImageView> check;
};

// Adds nothing and returns null if both texts are empty. The rich text wins over the plain one.
Ref<UILabel> addText(UIStackView& card, const QString& plain, const NSAttributedString& rich, const UIFont& font,
                     const char* colorName) {
    if (plain.isEmpty() && rich.isEmpty()) return nullptr;
    const auto label = make<UILabel>();
    label->setNumberOfLines(0);
    label->setFont(font);
    label->setTextColor(color(colorName));
    label->setTextAlignment(NSTextAlignment::center);
    label->setAttributedText(rich.isEmpty() ? NSAttributedString(plain) : rich);
    card.addArrangedSubview(label);
    return label;
}

} // namespace

UIAlertController::UIAlertController(const QString& title, const QString& message, Style style)
    : ownStyle(style)
    , text(message) {
    setTitle(title);
}

Ref<UIPresentationController> UIAlertController::makePresentationController() {
    return make<AlertPresentation>(*this);
}

void UIAlertController::loadView() {
    const auto card = make<UIStackView>();
    card->setAxis(UIStackView::Axis::vertical);
    card->setSpacing(textGap);
    card->setLayoutMargins({topPadding, padding, padding, padding});
    card->setBackgroundColor(color("toolbarBackgroundColor"));
    CALayer& layer = *card->layer();
    layer.setCornerRadius(cornerRadius);
    layer.setBorderWidth(0.5);
    layer.setBorderColor(UIColor::gray(1, 0.12));
    layer.setShadowOpacity(0.5);
    layer.setShadowOffset({0, 16});
    layer.setShadowRadius(24);

    addText(*card, title(), richTitle, UIFont::system(17, UIFont::Weight::semibold), "label");
    // A message that is too long for the screen ends early, so that the answers have room.
    card->setStretchedSubview(addText(*card, text, richText, UIFont::system(15), "secondaryLabel"));
    // The detail has no plain form, so it shows up just when an attributed one was set.
    addText(*card, {}, detail, UIFont::system(13), "secondaryLabel");
    // Widens the gap after the view that is last at this moment, from 6 to 18, so it has to run
    // before the next part is added. On an empty card there is nothing to part from.
    const auto separate = [&] {
        if (!card->arrangedSubviews().empty()) card->setCustomSpacing(partGap, *card->arrangedSubviews().back());
    };
    for (const auto& field : fields) {
        separate();
        card->addArrangedSubview(field);
    }
    if (content) {
        separate();
        content->pin(Anchor::height, content->bounds().height());
        card->addArrangedSubview(content);
    }
    if (!answers.empty()) {
        separate();
        card->addArrangedSubview(buttons());
    }
    setView(card);
}

void UIAlertController::addTextField(const std::function<void(UITextField&)>& configure) {
    // An action sheet takes no fields, and configure is not called for it.
    if (ownStyle == Style::actionSheet) return;
    const auto field = make<UITextField>();
    field->setBorderStyle(UITextField::BorderStyle::roundedRect);
    field->setBackgroundColor(color("systemGray").withAlphaComponent(0.2));
    field->pin(Anchor::height, fieldHeight);
    // Stored before configure runs, so that configure already finds the field in textFields().
    fields.push_back(field);
    if (configure) configure(*field);
}

// A field comes before the button for the focus. The button is known once buttons() has run in
// loadView, and is held weakly because the card owns it.
void UIAlertController::viewDidAppear(bool) {
    if (!fields.empty()) {
        fields.front()->becomeFirstResponder();
    } else if (const Ref<UIView> button = buttonOfReturn.lock()) {
        goOnWithKeys(button);
    }
}

// Two stand side by side, the safe one left, if their texts have room. Else they make a column that ends with the safe
// one.
Ref<UIView> UIAlertController::buttons() {
    using Action = UIAlertAction::Style;
    // The default answer stands out in the tint when it is the single one of its style. With two
    // or more of them, all stay quiet.
    const bool hasNextStep = std::count_if(answers.begin(), answers.end(),
                                           [](const auto& each) { return each->style == Action::default_; }) == 1;
    std::vector<Ref<UIView>> safe, others;
    double widest = 0;
    for (const auto& action : answers) {
        UIButtonConfiguration look = UIButtonConfiguration::quiet();
        look.backgroundColor = color("systemGray").withAlphaComponent(0.3);
        if (action->style == Action::destructive) look = UIButtonConfiguration::danger();
        if (action->style == Action::default_ && hasNextStep) {
            look = UIButtonConfiguration::nextStep();
            look.backgroundColor = tint;
        }
        // Set after the look is chosen, because danger() and nextStep() replace the whole
        // configuration.
        look.contentInsets = {0, titleMargin, 0, titleMargin};
        const auto button = make<AnswerButton>(look, *action, tint);
        // The controller owns the card and so the button; a strong hold on the controller in this
        // block would keep both alive for good.
        button->on(UIControlEvents::touchUpInside,
                   weakly(this, [action](UIAlertController& self) { self.perform(action); }));
        if (action == answerOfReturn()) buttonOfReturn = Weak<UIView>(button);
        (action->style == Action::cancel ? safe : others).push_back(button);
        widest = std::max(widest, button->titleLabel()->intrinsicContentSize().width);
    }
    const double half = (width - 2 * padding - buttonGap) / 2;
    // Half a row is (326 - 32 - 12) / 2 = 141, less 16 for the margins makes 125. A title 156 wide
    // shrinks to 124.8 and fits; one of 157 needs 125.6 and makes a column. Three answers make a
    // column whatever their width.
    const bool isRow = answers.size() <= 2 && widest * smallestTitle <= half - 2 * titleMargin;
    // The list that comes first takes in the other: cancel answers lead in a row and close a
    // column. Within each list the order of adding stays.
    std::vector<Ref<UIView>>& order = isRow ? safe : others;
    const std::vector<Ref<UIView>>& rest = isRow ? others : safe;
    order.insert(order.end(), rest.begin(), rest.end());

    const auto stack = make<UIStackView>(order);
    stack->setAxis(isRow ? UIStackView::Axis::horizontal : UIStackView::Axis::vertical);
    stack->setDistribution(UIStackView::Distribution::fillEqually);
    stack->setSpacing(buttonGap);
    return stack;
}

// Answers

void UIAlertController::perform(const Ref<UIAlertAction>& action) {
    // A key that is held comes again.
    if (std::exchange(isAnswered, true)) return;
    // The block holds the action and not the controller, so the handler does not depend on the
    // alert still being alive.
    dismiss(true, [action] {
        if (action->handler) action->handler(*action);
    });
}

// The first in the order of adding, or null if no answer has the style.
Ref<UIAlertAction> UIAlertController::firstOf(UIAlertAction::Style style) const {
    const auto found =
        std::find_if(answers.begin(), answers.end(), [&](const auto& each) { return each->style == style; });
    return found == answers.end() ? nullptr : *found;
}

// A destructive answer is never chosen here. If an alert has no other kind, the result is null and
// Return does nothing.
Ref<UIAlertAction> UIAlertController::answerOfReturn() const {
    const auto next = firstOf(UIAlertAction::Style::default_);
    return next ? next : firstOf(UIAlertAction::Style::cancel);
}

void UIAlertController::cancel() {
    if (const auto safe = firstOf(UIAlertAction::Style::cancel)) perform(safe);
}

// Esc and Return count as handled even when no answer fits them, so they go no further. Other keys
// go to the base class.
bool UIAlertController::keyPressed(const UIKey& key) {
    if (key.code == UIKey::Code::escape) {
        // What only has to be read goes by either key.
        const bool isNotice = answers.size() == 1 && !answers.front()->handler;
        // A single answer without a handler goes by Esc whatever its style. If it has a handler,
        // Esc reaches it just when its style is cancel.
        isNotice ? perform(answers.front()) : cancel();
        return true;
    }
    if (key.code != UIKey::Code::enter) return UIViewController::keyPressed(key);
    if (const auto answer = answerOfReturn()) perform(answer);
    return true;
}
