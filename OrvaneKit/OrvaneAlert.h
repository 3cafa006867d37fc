#pragma once

#include "platform/ui/UIAlertController.h"

// How the button of an answer looks beside the usual.
struct ActionSettings {
    NSTextAlignment alignment = NSTextAlignment::center;
    Ref<UIImage> image = {};
    std::optional<UIColor> imageColor = {}, titleColor = {};
    bool checked = false;
};

// Red letters of 16 points unless told otherwise.
struct AlertTextLook {
    std::optional<UIColor> textColor = {}, backgroundColor = {};
    std::optional<UIFont> font = {};
};

// An alert in one expression. All texts may be keys.
//
//     OrvaneAlert().title("🙈").roundedMessage("feedback.isEmpty").defaultAction("Ok").show();
class OrvaneAlert {
public:
    using Style = UIAlertController::Style;
    using Handler = UIAlertAction::Handler;

    explicit OrvaneAlert(const QString& title = {}, const QString& message = {}, Style style = Style::alert);

    OrvaneAlert& title(const QString& text);
    OrvaneAlert& message(const QString& text);

    // Attributed texts take the places of the plain ones.
    OrvaneAlert& attributedTitle(const QString& text, const AlertTextLook& look = {});
    OrvaneAlert& attributedMessage(const QString& text, const AlertTextLook& look = {});
    // In the friendly letters of most notices.
    OrvaneAlert& roundedMessage(const QString& text);
    // A smaller line below the message.
    OrvaneAlert& attributedDetailMessage(const QString& text, const AlertTextLook& look = {});

    // Without a title it is "None".
    OrvaneAlert& action(const std::optional<QString>& title, UIAlertAction::Style style, Handler handler = {},
                        const ActionSettings& settings = {});
    OrvaneAlert& defaultAction(const std::optional<QString>& title, Handler handler = {},
                               const ActionSettings& settings = {});
    OrvaneAlert& cancelAction(const std::optional<QString>& title, Handler handler = {},
                              const ActionSettings& settings = {});
    OrvaneAlert& destructiveAction(const std::optional<QString>& title, Handler handler = {},
                                   const ActionSettings& settings = {});
    // All go to one handler, which tells them apart by the action that it gets.
    OrvaneAlert& actions(const QStringList& titles, const Handler& handler);

    // Not in an action sheet.
    OrvaneAlert& textField(const std::function<void(UITextField&)>& configure = {});
    // What stood in the first field when an alert was last answered: for its handlers.
    static const QString& textFieldText();

    // Above the screen that a person sees, if there is no presenter.
    OrvaneAlert& show(const Ref<UIViewController>& presenter = nullptr);
    OrvaneAlert& dismiss(double afterSeconds);

private:
    const Ref<UIAlertController> alert;
};
