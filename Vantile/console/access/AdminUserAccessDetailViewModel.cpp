#include "Vantile/console/access/AdminUserAccessDetailViewModel.h"

#include "Vantile/admin/AdminSessionStore.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/TemplatesAPIError.h"

Task<> AdminUserAccessDetailViewModel::load() {
    const Ref alive(this);
    const unsigned number = ++requests;
    isLoading = true;
    try {
        const AdminUserAccessAPI api{AdminAPIProvider::shared().makeClient()};
        const AdminUserAccessAPI::UserRecord record = co_await api.getUser({userId});
        if (number != requests) co_return;
        user = record;
    } catch (const Error& error) {
        if (number != requests) co_return;
        fail(error);
    }
    isLoading = false;
}

// Its answer always counts: nobody else will ever learn the key.
Task<> AdminUserAccessDetailViewModel::change(Mutation mutation) {
    const Ref alive(this);
    ++requests;
    isLoading = true;
    try {
        const AdminUserAccessAPI api{AdminAPIProvider::shared().makeClient()};
        const AdminUserAccessAPI::KeyMutationResponse reply = co_await (api.*mutation)({userId});
        ++requests;
        user = reply.user;
        lastGeneratedKey = reply.plainKey;
        lastLoginLink = reply.loginLink;
    } catch (const Error& error) {
        fail(error);
    }
    isLoading = false;
}

void AdminUserAccessDetailViewModel::fail(const Error& error) {
    if (!isCancellation(error)) errorMessage = adminSessionErrorMessage(error);
}
