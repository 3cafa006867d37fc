#pragma once

#include "platform/foundation/Task.h"
#include "platform/ui/UIViewController.h"

#include <QUrl>

class FloatingTextField;
class UIBarButtonItem;

// Offers a project as a template for everybody, under its author's name.
class TemplateSender final : public UIViewController {
public:
    explicit TemplateSender(const QUrl& projectFile);
    ~TemplateSender() override;

    void viewDidLayoutSubviews() override;

protected:
    void viewDidLoad() override;

private:
    void sendButtonTapped();
    Task<> send();
    void setEnabled(bool isEnabled);

    const QUrl projectFile;
    const Ref<FloatingTextField> nameTextField, instagramTextField;
    const Ref<UIBarButtonItem> sendButton;
    bool hasBegun = false;
};
