// Signing in to the console, staying there and leaving.

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/admin/AdminEnvironmentModeStore.h"
#include "Vantile/admin/AdminKeychainStore.h"
#include "Vantile/admin/AdminSessionStore.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/URLSession.h"
#include "platform/foundation/UserDefaults.h"
#include "tests/support/FakeTransport.h"
#include "tests/support/MemoryKeychain.h"
#include "tests/support/TestClock.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

using Role = AdminSessionRole;
using AuthType = AdminSessionAuthType;

// Follows an admin session from sign-in through later checks to sign-out, with network, keychain
// and clock replaced by test doubles. A test starts an action, looks at the request it caused, and
// then lets `answer` reply to the newest one and wait until the store is idle. Building a second
// store over the same defaults and keychain plays the part of a restart and shows what was really
// saved. The last two tests cover small stores that keep the chosen project type and environment.
const QByteArray superadmin =
    R"({"success": true, "data": {"isAdmin": true, "role": "superadmin", "authType": "global", "canManageAccess": true}})";
// Unlike the global reply above, a grant names its user and a key version.
const QByteArray granted = R"({"success": true, "data": {"isAdmin": true, "role": "admin", "authType": "grant",
    "userId": "kite-5517", "keyVersion": 3, "canManageAccess": false}})";

// The order of members matters: the store is built after the keychain, defaults and session it
// works with, and is destroyed before them.
struct SessionStore : testing::Test {
    Ref<AdminSessionStore> makeStore() {
        return make<AdminSessionStore>(defaults, [this] {
            auto configuration = clientConfiguration(QUrl(u"https://ge.test/"_s), [] { return u"key"_s; });
            // Both providers look at the `store` member at the moment they are asked. After a test
            // has replaced the store, a client therefore sees the new one's key and user.
            configuration.adminKeyProvider = [this] { return store->adminKey.get(); };
            configuration.adminUserIdProvider = [this] { return store->adminUserId.get(); };
            return APIClient{configuration, session};
        });
    }
    void signIn(const QString& userId, const QString& key) {
        // Forgets the outcome of an earlier attempt, so a test cannot mistake it for the new one.
        isAccepted.reset();
        // The texts are captured by value because this helper returns while the sign-in is still
        // waiting for its reply, when references to the arguments could be dangling.
        Task<>::start([=, this]() -> Task<> { isAccepted = co_await store->signIn(userId, key); });
        // Lets what is ready run without moving the time, so that a request, if there is one, can
        // be inspected as soon as the helper returns.
        clock.advance(0);
    }
    void refresh(bool force = false) {
        Task<>::start([=, this]() -> Task<> { return store->refreshStatus(force); });
        clock.advance(0);
    }
    void answer(int status, const QByteArray& body) {
        // Goes to the newest request, so one must have been sent before.
        network.exchanges.back()->answer(status, body);
        runUntil([&] { return !store->isRefreshingStatus; });
    }
    QString header(const QString& name) const {
        return network.exchanges.back()->request.headers.value(name).value_or(u"none"_s);
    }
    QString message() const { return store->sessionMessage.get().value_or(u"none"_s); }

    const LocaleOverride english{u"en_US"_s};
    TestClock clock;
    MemoryKeychain keychain;
    UserDefaults defaults;
    FakeTransport network;
    const Ref<URLSession> session = make<URLSession>(network.transport());
    Ref<AdminSessionStore> store = makeStore();
    // Empty while a sign-in is still undecided, which keeps "not yet" apart from "refused".
    std::optional<bool> isAccepted;
};

TEST_F(SessionStore, KeepsWhoSignedInButTheKeyOnlyInTheKeychain) {
    std::vector<bool> tab;
    // Holds the subscription for the rest of the test; the list then shows how often access
    // changed as well as its final state.
    const auto token = store->tabAccess.sink([&](bool isOpen) { tab.push_back(isOpen); });
    // The blanks and the line break are pasted in on purpose and must be gone from the headers.
    signIn(u" kite-5517\n"_s, u" vk_1 "_s);
    EXPECT_TRUE(store->isRefreshingStatus);
    EXPECT_EQ(network.exchanges.back()->request.url(), QUrl(u"https://ge.test/api/v2/admin/session/validate"_s));
    EXPECT_EQ(header(u"admin-key"_s), u"vk_1"_s);
    EXPECT_EQ(header(u"admin-user-id"_s), u"kite-5517"_s);
    // The typed key is already on the wire but not yet the store's own. It is adopted only once
    // the backend has accepted it.
    EXPECT_EQ(store->adminKey, std::nullopt);
    answer(200, granted);
    EXPECT_EQ(isAccepted, true);
    EXPECT_EQ(tab, std::vector{true});

    EXPECT_EQ(AdminKeychainStore::shared().read(), u"vk_1"_s);
    // The defaults may hold details of the session but not the key itself.
    EXPECT_TRUE(defaults.object(u"pellam.adminKey"_s).isNull());
    // A new store sees only what was saved, so the expectations after this would fail for state
    // that lived in memory alone.
    store = makeStore();
    EXPECT_EQ(store->adminKey, u"vk_1"_s);
    EXPECT_EQ(store->adminUserId, u"kite-5517"_s);
    EXPECT_EQ(store->signInPrefillUserId, u"kite-5517"_s);
    EXPECT_EQ(store->role, Role::admin);
    EXPECT_EQ(store->authType, AuthType::grant);
    EXPECT_EQ(store->keyVersion, 3);
    // The clock has not moved since the reply, so the two times must be equal.
    EXPECT_EQ(store->lastValidatedAt, clock.now());

    store->signOut(false, false);
    // Shows that signing out cleared the saved state too, not just the store that was in use.
    store = makeStore();
    EXPECT_EQ(store->adminKey, std::nullopt);
    EXPECT_EQ(store->adminUserId, std::nullopt);
    EXPECT_EQ(store->role, std::nullopt);
    EXPECT_EQ(store->keyVersion, std::nullopt);
    EXPECT_EQ(store->lastValidatedAt, std::nullopt);
}

TEST_F(SessionStore, ForgetsTheUserOfAKeyThatIsGoodForAll) {
    signIn(u"kite-5517"_s, u"shared"_s);
    answer(200, superadmin);
    EXPECT_TRUE(store->isSuperadmin());
    // A global key is not tied to a person, so the id that was typed is dropped from the session.
    // It survives only as the text offered at the next sign-in.
    EXPECT_EQ(store->adminUserId, std::nullopt);
    EXPECT_EQ(store->signInPrefillUserId, u"kite-5517"_s);

    std::vector<bool> tab;
    // Subscribed after the sign-in, so the list holds the closing alone.
    const auto token = store->tabAccess.sink([&](bool isOpen) { tab.push_back(isOpen); });
    // With these arguments the remembered user id goes as well, so nothing is offered at the next
    // sign-in.
    store->signOut(true, true);
    EXPECT_EQ(store->signInPrefillUserId, std::nullopt);
    EXPECT_EQ(tab, std::vector{false});
}

TEST_F(SessionStore, TakesNoKeyThatIsNoAdmins) {
    // The key is empty once trimmed, so the attempt ends without a request and has its result at
    // once.
    signIn(u""_s, u" \n"_s);
    EXPECT_EQ(isAccepted, false);
    EXPECT_EQ(message(), localized("admin.signin.emptyKeyError"));
    EXPECT_TRUE(network.exchanges.empty());

    // Keeps the reply a success in all other respects, so that the missing admin right alone
    // decides.
    QByteArray nobody = granted;
    nobody.replace(R"("isAdmin": true)", R"("isAdmin": false)");
    // The refusal can lie in the data, in the status, or in an error inside a reply with status
    // 200. All four must lead to the same message and leave no key behind.
    const std::vector<std::pair<int, QByteArray>> refusals{
        {200, nobody},
        {401, "no"},
        {403, R"({"success": false, "error": {"code": "FORBIDDEN", "message": "m"}})"},
        {200, R"({"success": false, "error": {"code": "UNAUTHORIZED", "message": "m"}})"}};
    for (const auto& [status, body] : refusals) {
        signIn(u" "_s, u"vk_1"_s);
        // A blank user id is left out of the headers altogether instead of being sent empty.
        EXPECT_EQ(header(u"admin-user-id"_s), u"none"_s);
        answer(status, body);
        EXPECT_EQ(isAccepted, false);
        EXPECT_EQ(message(), localized("admin.error.invalidAdminKey")) << body.data();
        EXPECT_EQ(store->adminKey, std::nullopt);
    }
    signIn({}, u"vk_1"_s);
    // A failing server says nothing about the key, so the message gives the status and body and
    // does not blame the key.
    answer(500, "down");
    EXPECT_EQ(message(), u"HTTP 500: down"_s);
    EXPECT_EQ(adminSessionErrorMessage(TemplatesAPIError(TemplatesAPIError::MissingAdminKey())),
              localized("admin.error.missingAdminKey"));
}

TEST_F(SessionStore, AsksAgainAfterHalfAMinuteAndStaysWhateverTheAnswer) {
    // Without a key there is nothing to check, so no request goes out.
    refresh();
    EXPECT_TRUE(network.exchanges.empty());
    signIn(u"kite-5517"_s, u"vk_1"_s);
    answer(200, granted);

    refresh();
    refresh(true);
    // The sign-in was the first request, so the two calls above made only one between them.
    ASSERT_EQ(network.exchanges.size(), 2u);
    EXPECT_EQ(network.exchanges.back()->request.url().path(), u"/api/v2/admin/session/status"_s);
    // The same status that refuses a key at sign-in does not end a running session: the key stays
    // and the message says so.
    answer(401, "no");
    EXPECT_EQ(message(), localized("admin.session.checkFailedPreserved"));
    EXPECT_EQ(store->adminKey, u"vk_1"_s);

    // One second short of the half minute, an ordinary refresh is skipped, while a forced one goes
    // through.
    clock.advance(29);
    refresh();
    EXPECT_EQ(network.exchanges.size(), 2u);
    refresh(true);
    ASSERT_EQ(network.exchanges.size(), 3u);
    answer(200, superadmin);
    // A successful check removes the warning left by the failed one, and the new role takes
    // effect.
    EXPECT_EQ(message(), u"none"_s);
    EXPECT_TRUE(store->isSuperadmin());
    EXPECT_EQ(store->adminUserId, std::nullopt);

    // Exactly thirty seconds after the last check is late enough.
    clock.advance(30);
    refresh();
    ASSERT_EQ(network.exchanges.size(), 4u);
    // A cancelled request is no failure worth telling, so no message may appear.
    network.exchanges.back()->fail(URLError::cancelled);
    runUntil([&] { return !store->isRefreshingStatus; });
    EXPECT_EQ(message(), u"none"_s);
}

TEST_F(SessionStore, DropsAnAnswerAboutAnEarlierSession) {
    signIn(u"kite-5517"_s, u"vk_1"_s);
    answer(200, granted);
    refresh();
    store->signOut(false, false);
    // The reply is a good one, but it arrives after the sign-out. Taking it in would bring back a
    // session the person has left.
    answer(200, granted);
    EXPECT_EQ(store->adminKey, std::nullopt);
    EXPECT_EQ(store->role, std::nullopt);
    EXPECT_EQ(store->adminUserId, std::nullopt);
}

TEST_F(SessionStore, MovesAnOldKeyIntoTheKeychain) {
    const QString old = u"pellam.adminKey"_s;
    defaults.set(u"vk_0"_s, old);
    // When the keychain cannot store the key, the old copy has to stay in the defaults, or it
    // would be lost at the next start. The session can use it all the same.
    keychain.isWorking = false;
    store = makeStore();
    EXPECT_EQ(store->adminKey, u"vk_0"_s);
    EXPECT_EQ(defaults.object(old).text(), u"vk_0"_s);
    keychain.isWorking = true;
    store = makeStore();
    EXPECT_TRUE(defaults.object(old).isNull());
    // The old copy is gone by now, so this value can only come from the keychain.
    EXPECT_EQ(makeStore()->adminKey, u"vk_0"_s);

    // With a key in both places the one in the keychain wins, and the leftover is removed without
    // being used.
    defaults.set(u"older"_s, old);
    EXPECT_EQ(makeStore()->adminKey, u"vk_0"_s);
    EXPECT_TRUE(defaults.object(old).isNull());
}

TEST(AdminContextStore, KeepsTheProjectType) {
    UserDefaults defaults;
    EXPECT_EQ(make<AdminContextStore>(defaults)->selectedProjectType, V2ProjectType::template_);
    // The store is gone at the end of this statement, so the choice must be saved as it is
    // assigned.
    make<AdminContextStore>(defaults)->selectedProjectType = V2ProjectType::fontStyle;
    EXPECT_EQ(make<AdminContextStore>(defaults)->selectedProjectType, V2ProjectType::fontStyle);
    // A saved name that is not known falls back to the type used when nothing is saved.
    defaults.set(u"video"_s, u"templates.adminProjectType"_s);
    EXPECT_EQ(make<AdminContextStore>(defaults)->selectedProjectType, V2ProjectType::template_);
}

TEST(AdminEnvironmentModeStore, BeginsWithThePrimaryBackend) {
    UserDefaults defaults;
    make<AdminEnvironmentModeStore>(defaults)->mode = AdminEnvironmentMode::us;
    // The choice is written to the defaults, yet the next store does not start from it and begins
    // with `ge` again.
    EXPECT_EQ(defaults.object(u"templates.adminEnvironmentMode"_s).text(), u"us"_s);
    EXPECT_EQ(make<AdminEnvironmentModeStore>(defaults)->mode, AdminEnvironmentMode::ge);
}

} // namespace
