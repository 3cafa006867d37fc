#pragma once

#include "platform/graphics/NSAttributedString.h"
#include "platform/ui/UIViewController.h"

#include <optional>

using namespace Qt::StringLiterals;

class UIAlertController;
class UIImage;
class UITextField;

// An answer to an alert.
class UIAlertAction final : public Object {
public:
    enum class Style { default_, cancel, destructive };
    using Handler = std::function<void(UIAlertAction&)>;

    UIAlertAction(const QString& title, Style style, Handler handler = {})
        : title(title)
        , style(style)
        , handler(std::move(handler)) {}

    const QString title;
    const Style style;
    NSTextAlignment titleTextAlignment = NSTextAlignment::center;
    Ref<UIImage> image;
    std::optional<UIColor> imageTintColor, titleTextColor;
    bool isChecked = false;

private:
    friend class UIAlertController;
    const Handler handler;
};

// A question, or something that a person has to know. Return gives the default answer, or else the safe one, and
// whoever has come by keys sees which. Esc gives the safe one.
class UIAlertController final : public UIViewController {
public:
    enum class Style {
        // A card at the foot of the screen, for a choice.
        actionSheet,
        // A card in the middle.
        alert
    };

    static constexpr double width = 326;

    // Of the next step and of check marks.
    UIColor tint = UIColor::named(u"systemYellow"_s);

    UIAlertController(const QString& title, const QString& message, Style style);

    Style preferredStyle() const { return ownStyle; }
    const QString& message() const { return text; }
    void setMessage(const QString& message) { text = message; }
    // Take the places of the plain texts.
    void setAttributedTitle(const NSAttributedString& title) { richTitle = title; }
    void setAttributedMessage(const NSAttributedString& message) { richText = message; }
    void setAttributedDetailMessage(const NSAttributedString& message) { detail = message; }

    const std::vector<Ref<UIAlertAction>>& actions() const { return answers; }
    void addAction(const Ref<UIAlertAction>& action) { answers.push_back(action); }
    // For an alert in the middle. The first field has the focus when the alert is there; Return in any gives the
    // default answer.
    void addTextField(const std::function<void(UITextField&)>& configure = {});
    const std::vector<Ref<UITextField>>& textFields() const { return fields; }
    // Stands between the texts and the buttons, as high as it is now.
    void setContentView(const Ref<UIView>& view) { content = view; }
    // Where there is room, a choice stands below what it is about, and the screen stays bright.
    Weak<UIView> source;

    // Closes the alert. The handler runs when it has left the chain of presented controllers, so that it can present
    // the next one.
    void perform(const Ref<UIAlertAction>& action);
    // The safe answer, if there is one.
    void cancel();
    // The program has closed it, or a screen below it, before there was an answer.
    std::function<void()> closedUnanswered;
    void viewWillAppear(bool) override { isAnswered = false; }
    void viewDidDisappear(bool) override {
        if (!isAnswered && closedUnanswered) closedUnanswered();
    }
    void viewDidAppear(bool animated) override;
    bool keyPressed(const UIKey& key) override;

protected:
    void loadView() override;
    Ref<UIPresentationController> makePresentationController() override;

private:
    Ref<UIAlertAction> firstOf(UIAlertAction::Style style) const;
    Ref<UIAlertAction> answerOfReturn() const;
    Ref<UIView> buttons();

    const Style ownStyle;
    QString text;
    NSAttributedString richTitle, richText, detail;
    std::vector<Ref<UIAlertAction>> answers;
    std::vector<Ref<UITextField>> fields;
    Ref<UIView> content;
    Weak<UIView> buttonOfReturn;
    bool isAnswered = false;
};
