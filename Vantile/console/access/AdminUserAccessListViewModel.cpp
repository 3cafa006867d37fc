#include "Vantile/console/access/AdminUserAccessListViewModel.h"

#include "Vantile/admin/AdminSessionStore.h"
#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/TemplatesAPIError.h"

std::optional<QString> AdminUserAccessListViewModel::directUserId() const {
    return trimmedNonEmpty(query.get());
}

Task<> AdminUserAccessListViewModel::load(std::optional<QString> wanted) {
    const Ref alive(this);
    const unsigned number = ++loads;
    isLoading = true;
    std::optional<std::vector<AdminUserAccessAPI::UserRecord>> found;
    std::optional<QString> message;
    try {
        const AdminUserAccessAPI api{AdminAPIProvider::shared().makeClient()};
        found = co_await api.searchUsers({.query = wanted, .limit = 20});
    } catch (const Error& error) {
        if (!isCancellation(error)) message = adminSessionErrorMessage(error);
    }
    if (number != loads) co_return;
    if (found) users = *found;
    if (message) errorMessage = message;
    isLoading = false;
}
