#pragma once

#include "Vantile/admin/AdminUserAccessAPI.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

// The users that a search finds, at most twenty.
class AdminUserAccessListViewModel final : public ObservableObject {
public:
    Published<QString> query;
    Published<std::vector<AdminUserAccessAPI::UserRecord>> users;
    Published<bool> isLoading = false;
    Published<std::optional<QString>> errorMessage;

    // Whoever knows the id needs no search.
    std::optional<QString> directUserId() const;

    Task<> search() { return load(directUserId()); }
    Task<> load(std::optional<QString> query);

private:
    unsigned loads = 0;
};
