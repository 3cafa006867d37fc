#pragma once

#include "platform/ui/UIViewController.h"

#include <QUrl>

#include <optional>

// All tutorials, two in a row. A tap plays one.
class TutorialsViewController final : public UIViewController {
public:
    // Without a film nothing happens.
    static void playTutorial(UIViewController& from, const std::optional<QUrl>& url);

protected:
    void viewDidLoad() override;

private:
    void goBack();
};
