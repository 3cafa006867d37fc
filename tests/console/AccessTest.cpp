// Who may enter the console, and who lets others in.

#include "PellamFoundation/Setting.h"
#include "Vantile/admin/AdminSessionStore.h"
#include "Vantile/app/AppNavigationStore.h"
#include "Vantile/console/access/AdminUserAccessManagementView.h"
#include "Vantile/console/home/AdminTabView.h"
#include "platform/foundation/URLSession.h"
#include "platform/ui/UIPasteboard.h"
#include "tests/console/Console.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

// The empty key signs out whoever an earlier test has left signed in, so this one starts at the
// form.
TEST(ConsoleHome, LetsAdminsInAndOutAgain) {
    const Ref<AdminSessionStore>& session = AdminSessionStore::shared();
    Console screen(AdminTabView(), {});
    // The ID is given with spaces around it and shown without them.
    AppNavigationStore::shared()->unlockAdminTab(u" kite-5517 "_s);
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("kite-5517"));
    // With nothing typed, the button starts no request.
    screen.tap("Sign in");
    EXPECT_FALSE(session->isRefreshingStatus) << "there is no key yet";
    screen.type("wrong");
    screen.save("admin-sign-in");
    screen.tap("Sign in");
    screen.until(u"Message"_s);
    // A key that was refused is not kept in the session.
    EXPECT_FALSE(session->adminKey.get());

    // What was typed is still there, and the keyboard goes on writing it.
    screen.tap("Show key");
    EXPECT_TRUE(screen.shows("wrong"));
    screen.save("admin-sign-in-failed");
    // The tap on the text puts the cursor into the field, and Enter sends the form. The letters
    // typed after the answer land behind "wrong", so the field has kept the keyboard through the
    // request.
    screen.tap("wrong");
    screen.press(UIKey::Code::enter);
    runUntil([&] { return !session->isRefreshingStatus; });
    screen.wait(0.1);
    screen.type("er");
    EXPECT_TRUE(screen.shows("wronger"));
    // "wronger" has seven letters. They have to go before the right key is typed.
    for (int i = 0; i < 7; ++i)
        screen.press(UIKey::Code::backspace);
    screen.type("kite");
    screen.press(UIKey::Code::enter);
    screen.until(u"Signed in"_s);
    EXPECT_FALSE(screen.shows("User access")) << "for superadmins only";
    screen.tap("Sign out");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("kite-5517"));
    // The user ID stays for the next time, the key does not. This works because shows() compares
    // whole texts; a part of "kite-5517" doesn't count.
    EXPECT_FALSE(screen.shows("kite"));
    EXPECT_EQ(AppNavigationStore::shared()->selectedTab, MainTabSelection::templates);
}

TEST(ConsoleHome, HasAWayOutAsTheOtherTabs) {
    Console screen{AdminTabView()};
    screen.resize({1366, 768});
    screen.until(u"Projects"_s);
    EXPECT_TRUE(screen.shows("Back"));
    screen.save("admin-home-wide");
}

// Whose key is no longer good is let in nowhere, and nobody but a superadmin gives keys.
TEST(ConsoleAccess, EndsWithTheKey) {
    // Asks the backend directly, past the session and the screens, so the status is the server's
    // own decision and not that of a hidden button.
    const auto answer = [](const QString& userId, const QString& key, const QString& path) {
        URLRequest request(QUrl(setting("VANTILE_API_GE") + u"api/v2/"_s + path));
        request.method = u"POST"_s;
        request.body = "{}";
        request.headers = {{u"api-key"_s, u"local"_s}, {u"admin-key"_s, key}, {u"admin-user-id"_s, userId}};
        return waitFor(URLSession::shared()->data(request)).response.status;
    };
    // An unknown key gets 401, also on a path outside admin/.
    EXPECT_EQ(answer({}, u"nonsense"_s, u"admin/projects/list"_s), 401);
    EXPECT_EQ(answer({}, u"nonsense"_s, u"promotions/list"_s), 401);
    // A key that is good but not a superadmin's opens the projects and gets 403 for the access
    // list. The superadmin's key needs no user ID.
    EXPECT_EQ(answer(u"kite-5517"_s, u"kite"_s, u"admin/projects/list"_s), 200);
    EXPECT_EQ(answer(u"kite-5517"_s, u"kite"_s, u"admin/access/users/search"_s), 403);
    EXPECT_EQ(answer({}, u"local"_s, u"admin/access/users/search"_s), 200);
}

TEST(ConsoleAccess, GrantsReplacesAndRevokesKeys) {
    Console screen{AdminTabView()};
    screen.until(u"User access"_s);
    screen.save("admin-home");
    screen.tap("User access");
    screen.until(u"cloud-2048"_s);
    // Called for its side effect: a look uses up the calls recorded so far, so the check below
    // sees just what the tap on the user has caused.
    Console::sent({});
    screen.tap("cloud-2048");
    screen.until(u"Key version"_s);
    screen.wait(0.3);
    EXPECT_TRUE(Console::sent(u"admin/access/users/search"_s).isNull()) << "who only looks changes nothing";
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    screen.tap("User ID");
    screen.type("  river ");
    // The spaces around the word are dropped, both in this offer to open the ID directly and in
    // the query that is sent.
    EXPECT_TRUE(screen.shows("Open river"));
    screen.save("admin-access");
    screen.tap("Search");
    screen.untilGone(u"cloud-2048"_s);
    EXPECT_EQ(Console::sent(u"admin/access/users/search"_s)["query"], Value(u"river"_s));
    screen.tap("river-7702");
    screen.until(u"Make a key"_s);
    screen.save("admin-access-user");
    EXPECT_TRUE(screen.shows("No access"));

    // The button does nothing for a user without access. Had the question opened, its Cancel would
    // be in sight.
    screen.tap("Revoke access");
    EXPECT_FALSE(screen.shows("Cancel")) << "there is nothing to revoke";
    // The first key is made without a question, as there is none yet that could stop working.
    screen.tap("Make a key");
    screen.until(u"Hand over"_s);
    screen.save("admin-access-key");
    // The new key makes the list behind the sheet search again. That may take a moment, so the
    // test waits for the call.
    EXPECT_FALSE(screen.nextSent(u"admin/access/users/search"_s).isNull()) << "the list shows it, too";
    screen.tap("Copy key");
    const QString key = UIPasteboard::general().string();
    EXPECT_TRUE(key.startsWith(u"vk_"_s));
    EXPECT_TRUE(screen.shows(key));

    // A key that works is not ended by one click.
    screen.closeAlert("Copied");
    // Both buttons ask the same question once there is a key. After Cancel no grant has gone out
    // and the key shown is still the old one.
    for (const char* const action : {"Make a key", "Replace the key"}) {
        Console::sent({});
        screen.tap(action);
        screen.until(u"Make a new key? The present one stops working at once."_s);
        screen.tap("Cancel");
        screen.wait(0.6);
        EXPECT_TRUE(Console::sent(u"admin/access/grant"_s).isNull());
        EXPECT_TRUE(screen.shows(key));
    }

    // A failure keeps the key in sight.
    Catalogue::trouble(u"fail=admin/access/revoke"_s);
    // The first tap opens the question, the second one, on a button with the same text, answers
    // it. The wait between them gives the question time to come up.
    const auto revoke = [&] {
        screen.tap("Revoke access");
        screen.wait(0.6);
        screen.tap("Revoke access");
    };
    revoke();
    screen.closeAlert("That didn't work");
    EXPECT_TRUE(screen.shows(key));
    // Without an argument the trouble is over, and the same two taps go through.
    Catalogue::trouble();
    revoke();
    screen.untilGone(key);
    EXPECT_TRUE(screen.shows("Revoked"));

    // The way back leads to what was found.
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    EXPECT_TRUE(screen.shows("river-7702"));
    EXPECT_FALSE(screen.shows("cloud-2048"));
}
