/*
 * Drives a screen of the console against the sample backend and tells what was sent to it. A
 * screen signs in before it shows its view; after that, waiting, scrolling and closing alerts let
 * time go by until the expected text is there. The backend keeps a record of calls, and looking at
 * it uses it up. Settings and keychain belong to the whole test program, so the session goes over
 * from one test to the next.
 */
#include "tests/console/Console.h"

#include "PellamFoundation/Setting.h"
#include "Vantile/admin/AdminSessionStore.h"
#include "platform/foundation/URLSession.h"
#include "tests/support/MemoryKeychain.h"
#include "tests/support/TemporaryHome.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

// One for all tests, since the stores that are shared keep the settings of the first.
struct Home final : testing::Environment {
    void SetUp() override {
        home.emplace();
        keychain.emplace();
    }
    void TearDown() override {
        keychain.reset();
        home.reset();
    }
    std::optional<TemporaryHome> home;
    std::optional<MemoryKeychain> keychain;
};

// GoogleTest owns the environment and deletes it. The variable is there to have it registered
// before the tests start.
[[maybe_unused]] const auto* const home = testing::AddGlobalTestEnvironment(new Home);

// An empty key signs out. A key that is already in use costs no request, so tests with the same
// key go on in the same session.
void signIn(const QString& key) {
    const Ref<AdminSessionStore>& session = AdminSessionStore::shared();
    if (key.isEmpty()) return session->signOut(true, true);
    if (session->adminKey.get() != key) waitFor(session->signIn({}, key));
}

} // namespace

// The comma has the sign-in finished before the base class gets the view, so the view finds the
// session in place from the start.
Console::Console(const View& view, const QString& key)
    : Screen((signIn(key), view.tint(UIColor::named(u"systemOrange"_s).withAlphaComponent(0.9)))) {}

void Console::until(const QString& text, bool isThere) {
    // A sheet or a pushed screen may come on top.
    if (until([&] { return shows(text) == isThere; })) return wait(0.6);
    throw std::runtime_error(
        (u"“%1” is %2 in sight, but:\n%3"_s.arg(text, isThere ? u"not"_s : u"still"_s, this->text())).toStdString());
}

void Console::scrollTo(const QString& text) {
    for (int i = 0; i < 100 && !shows(text); ++i) {
        // True at the fourth asking: the screen gets a few turns before it is dragged on.
        runUntil([n = 0]() mutable { return ++n > 3; });
        drag({195, 700}, {0, -400});
        wait(0.6);
    }
    // Brings the text to a height of 400: one at 650 is dragged by -250.
    drag({195, 600}, {0, 400 - place(text).midY()});
    wait(2);
}

void Console::closeAlert(const char* text) {
    until(QString::fromUtf8(text));
    // An alert has a button, while a toast is closed by a tap on its text.
    tap(shows("OK") ? "OK" : text);
    wait(0.6);
}

// The request doesn't name the path, so a look at one path also uses up the calls of the others.
// Whoever needs several bodies has to take them from one look.
std::vector<JSONValue> Console::allSent(const QString& path) {
    const URLRequest request(QUrl(setting("VANTILE_API_GE") + u"calls"_s));
    const JSONValue calls = readJSON(waitFor(URLSession::shared()->data(request)).data);
    std::vector<JSONValue> bodies;
    for (const JSONValue& call : calls.entries()) {
        if (call["path"] == Value(path)) bodies.push_back(call["body"]);
    }
    return bodies;
}

JSONValue Console::nextSent(const QString& path) {
    JSONValue body;
    // The body is kept from inside the condition, because a second look would no longer find it.
    until([&] {
        body = sent(path);
        return !body.isNull();
    });
    return body;
}

JSONValue Console::sent(const QString& path) {
    const std::vector<JSONValue> bodies = allSent(path);
    return bodies.empty() ? JSONValue() : bodies.back();
}
