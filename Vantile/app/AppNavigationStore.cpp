#include "Vantile/app/AppNavigationStore.h"

#include "Vantile/admin/AdminSessionStore.h"
#include "Vantile/admin/trimmedNonEmpty.h"

const Ref<AppNavigationStore>& AppNavigationStore::shared() {
    static const auto& only = *new Ref<AppNavigationStore>(make<AppNavigationStore>());
    return only;
}

void AppNavigationStore::didInit() {
    sessionToken = AdminSessionStore::shared()->tabAccess.sink(weakly(this, [](AppNavigationStore& self, bool isOpen) {
        if (isOpen) {
            self.isAdminTabUnlocked = true;
        } else {
            self.lockAdminTab();
        }
    }));
}

void AppNavigationStore::unlockAdminTab(const std::optional<QString>& prefillUserId) {
    isAdminTabUnlocked = true;
    AdminSessionStore::shared()->signInPrefillUserId = trimmedNonEmpty(prefillUserId);
    selectedTab = MainTabSelection::admin;
}

void AppNavigationStore::lockAdminTab() {
    isAdminTabUnlocked = false;
    if (selectedTab == MainTabSelection::admin) selectedTab = MainTabSelection::templates;
}
