/*
 * Builds one alert controller through chained calls and puts it on the screen. The setters
 * localize their text, write it into that controller and return the same builder, so a temporary
 * can carry the whole expression. Buttons of all styles end in action(), whose wrapper saves the
 * first field's text in the file-wide lastText and then runs the caller's handler. Since show()
 * presents the controller as it stands, texts, fields and buttons belong before it.
 */
#include "OrvaneKit/OrvaneAlert.h"

#include "OrvaneKit/Controllers.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UITextField.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double fontSize = 16;

// Shared by all alerts and replaced only when one with a text field is answered: after "Ann" is
// entered in one alert, answering another without fields still leaves "Ann" here.
QString lastText;

// Only the font and the letter colour have fallbacks; an unset background stays unset.
NSAttributedString styled(const QString& text, const AlertTextLook& look) {
    return NSAttributedString(localized(text),
                              {.font = look.font.value_or(UIFont::system(fontSize)),
                               .foregroundColor = look.textColor.value_or(UIColor::named(u"systemRed"_s)),
                               .backgroundColor = look.backgroundColor});
}

// An empty text is no key.
QString localizedOrEmpty(const QString& text) {
    return text.isEmpty() ? text : localized(text);
}

} // namespace

OrvaneAlert::OrvaneAlert(const QString& title, const QString& message, Style style)
    : alert(make<UIAlertController>(localizedOrEmpty(title), localizedOrEmpty(message), style)) {}

OrvaneAlert& OrvaneAlert::title(const QString& text) {
    alert->setTitle(localizedOrEmpty(text));
    return *this;
}

OrvaneAlert& OrvaneAlert::message(const QString& text) {
    alert->setMessage(localizedOrEmpty(text));
    return *this;
}

OrvaneAlert& OrvaneAlert::attributedTitle(const QString& text, const AlertTextLook& look) {
    alert->setAttributedTitle(styled(text, look));
    return *this;
}

OrvaneAlert& OrvaneAlert::attributedMessage(const QString& text, const AlertTextLook& look) {
    alert->setAttributedMessage(styled(text, look));
    return *this;
}

// The label colour has to be given, or styled() would fall back to red.
OrvaneAlert& OrvaneAlert::roundedMessage(const QString& text) {
    return attributedMessage(text,
                             {.textColor = UIColor::named(u"label"_s),
                              .font = UIFont::system(fontSize, UIFont::Weight::regular, UIFont::Design::rounded)});
}

OrvaneAlert& OrvaneAlert::attributedDetailMessage(const QString& text, const AlertTextLook& look) {
    // Goes round styled(), so a look left unset stays unset here instead of becoming red letters
    // of 16 points.
    alert->setAttributedDetailMessage(NSAttributedString(
        localized(text),
        {.font = look.font, .foregroundColor = look.textColor, .backgroundColor = look.backgroundColor}));
    return *this;
}

OrvaneAlert& OrvaneAlert::action(const std::optional<QString>& title, UIAlertAction::Style style, Handler handler,
                                 const ActionSettings& settings) {
    // Weak, because the alert holds its actions and an action holds this closure: a strong
    // reference would close a ring, and the alert would never be freed.
    const auto answered = [shown = Weak<UIAlertController>(alert),
                           handler = std::move(handler)](UIAlertAction& action) {
        const auto alert = shown.lock();
        // Saved before the handler runs, so that it can read the answer through textFieldText().
        if (alert && !alert->textFields().empty()) lastText = alert->textFields().front()->text();
        if (handler) handler(action);
    };
    const auto action = make<UIAlertAction>(title ? localized(*title) : u"None"_s, style, answered);
    action->titleTextAlignment = settings.alignment;
    action->image = settings.image;
    action->imageTintColor = settings.imageColor;
    action->titleTextColor = settings.titleColor;
    action->isChecked = settings.checked;
    alert->addAction(action);
    return *this;
}

OrvaneAlert& OrvaneAlert::defaultAction(const std::optional<QString>& title, Handler handler,
                                        const ActionSettings& settings) {
    return action(title, UIAlertAction::Style::default_, std::move(handler), settings);
}

OrvaneAlert& OrvaneAlert::cancelAction(const std::optional<QString>& title, Handler handler,
                                       const ActionSettings& settings) {
    return action(title, UIAlertAction::Style::cancel, std::move(handler), settings);
}

OrvaneAlert& OrvaneAlert::destructiveAction(const std::optional<QString>& title, Handler handler,
                                            const ActionSettings& settings) {
    return action(title, UIAlertAction::Style::destructive, std::move(handler), settings);
}

OrvaneAlert& OrvaneAlert::actions(const QStringList& titles, const Handler& handler) {
    for (const QString& title : titles)
        defaultAction(title, handler);
    return *this;
}

OrvaneAlert& OrvaneAlert::textField(const std::function<void(UITextField&)>& configure) {
    alert->addTextField(configure);
    return *this;
}

const QString& OrvaneAlert::textFieldText() {
    return lastText;
}

OrvaneAlert& OrvaneAlert::show(const Ref<UIViewController>& presenter) {
    // With neither a presenter nor a top controller nothing is presented, and the caller is not
    // told.
    const auto from = presenter ? presenter : topController();
    if (from) from->present(alert, true);
    return *this;
}

OrvaneAlert& OrvaneAlert::dismiss(double afterSeconds) {
    // The time counts from this call, not from the moment the alert appears. The weak hold lets
    // the alert go earlier, and then nothing is left to dismiss.
    DispatchQueue::main().asyncAfter(afterSeconds,
                                     weakly(alert.get(), [](UIAlertController& self) { self.dismiss(true); }));
    return *this;
}
