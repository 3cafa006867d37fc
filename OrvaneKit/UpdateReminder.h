#pragma once

#include "platform/foundation/URLSession.h"
#include "platform/ui/UIViewController.h"

// Asks for a newer version of the program. It can be put off twice for each version.
class UpdateReminder final : public UIViewController {
public:
    // Asks the store of the settings (VANTILE_STORE) for the newest version, and presents the reminder if that is newer
    // and runs on this system. Whatever goes wrong on the way ends it in silence.
    static void checkForUpdate(const Ref<UIViewController>& presenter, const QString& appID, const QString& imageName,
                               const Ref<URLSession>& session = URLSession::shared());

    UpdateReminder(const QString& appID, const QString& imageName);

protected:
    void viewDidLoad() override;

private:
    void addPicturesAndTexts();
    void addButtons();
    void explain();
    void openStore();
    void skip();

    const QString appID, imageName, version;
};

// "1.2" comes before "1.10"; a part that is missing or no number counts as 0.
bool isVersionLower(const QString& version, const QString& than);
