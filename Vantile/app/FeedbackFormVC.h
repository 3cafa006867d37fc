/*
 * Declares the screen where a person writes a letter with pictures. It is itself the delegate for
 * changes in a text view, and its views sit in const references that cannot be swapped for others,
 * while the picture list and the sending flag change.
 */
#pragma once

#include "OrvaneKit/PlaceHolderTextView.h"
#include "platform/foundation/Task.h"
#include "platform/ui/UIViewController.h"

#include <QUrl>

#include <memory>
#include <set>

class FloatingTextField;
class UIBarButtonItem;
class UILabel;
class UIStackView;

// A letter to those who make the program, with pictures if need be.
class FeedbackFormVC final : public UIViewController, public PlaceHolderTextViewDelegate {
public:
    FeedbackFormVC();
    ~FeedbackFormVC() override;

    void viewWillLayoutSubviews() override;

protected:
    void viewDidLoad() override;

private:
    void placeHolderTextViewDidChange(const QString& text) override;
    void placeHolderTextViewDidBeginEditing(const QString& text) override;

    void showPictures();
    void addPicture();
    void removePicture(const QUrl& picture);
    void updateSendItem();
    Task<> send();

    const Ref<FloatingTextField> emailField;
    const Ref<PlaceHolderTextView> messageView;
    const Ref<UIStackView> pictureRow;
    const Ref<UILabel> note;
    const Ref<UIBarButtonItem> sendItem;
    std::vector<QUrl> pictures;
    // Only the pointer is const: the set can still grow, and whoever copies the pointer keeps the
    // set alive even after this screen is gone.
    const std::shared_ptr<std::set<QString>> delivered = std::make_shared<std::set<QString>>();
    bool isSending = false;
};

// Above whatever a person sees.
void presentFeedbackForm();
