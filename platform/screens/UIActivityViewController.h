#pragma once

#include "platform/ui/UIViewController.h"

#include <QUrl>

#include <optional>

// What a person can do with shared files.
enum class UIActivityType { saveToDownloads, copyToPasteboard, openInOtherProgram };

// A sheet that hands files over to the rest of the computer.
class UIActivityViewController final : public UIViewController {
public:
    explicit UIActivityViewController(const std::vector<QUrl>& files);

    // Called once, when the sheet has closed: also when nothing was done.
    std::function<void(std::optional<UIActivityType> activity, bool completed)> completion;

    // Where it saves them.
    static QUrl downloads();

    void viewDidDisappear(bool animated) override;

protected:
    void viewDidLoad() override;

private:
    void addDescription();
    void addActivities();
    void perform(UIActivityType activity);
    bool run(UIActivityType activity) const;
    void finish(std::optional<UIActivityType> activity, bool completed);

    const std::vector<QUrl> files;
    bool isPerforming = false;
};
