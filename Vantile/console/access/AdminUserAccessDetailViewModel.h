#pragma once

#include "Vantile/admin/AdminUserAccessAPI.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

// A user and what they may do here. A new key comes once, in plain text, and is only ever in this memory.
class AdminUserAccessDetailViewModel final : public ObservableObject {
public:
    explicit AdminUserAccessDetailViewModel(const QString& userId)
        : userId(userId) {}

    Published<std::optional<AdminUserAccessAPI::UserRecord>> user;
    Published<bool> isLoading = false;
    Published<std::optional<QString>> errorMessage;
    Published<std::optional<QString>> lastGeneratedKey;
    Published<std::optional<QString>> lastLoginLink;

    Task<> load();
    Task<> generateKey() { return change(&AdminUserAccessAPI::grant); }
    Task<> rotateKey() { return change(&AdminUserAccessAPI::rotate); }
    Task<> revokeAccess() { return change(&AdminUserAccessAPI::revoke); }

    const QString userId;

private:
    using Mutation = Task<AdminUserAccessAPI::KeyMutationResponse> (AdminUserAccessAPI::*)(
        const AdminUserAccessAPI::UserRequest&) const;

    Task<> change(Mutation mutation);
    void fail(const Error& error);

    // Tells late answers from those that are still wanted.
    unsigned requests = 0;
};
