#pragma once

#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

enum class MainTabSelection { templates, feed, recommendations, search, favorites, admin };

// Which tab of the templates is open, and whether there is one for the console. Links and the console's session lead
// there from outside.
class AppNavigationStore final : public ObservableObject {
public:
    static const Ref<AppNavigationStore>& shared();

    Published<MainTabSelection> selectedTab = MainTabSelection::templates;
    Published<bool> isAdminTabUnlocked = false;

    // Shows where to sign in, with the user id filled in. Signing in stays with the person.
    void unlockAdminTab(const std::optional<QString>& prefillUserId);
    void lockAdminTab();

protected:
    void didInit() override;

private:
    Token sessionToken;
};
