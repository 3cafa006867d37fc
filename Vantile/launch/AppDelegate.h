#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"

class URLSession;

// The start of the program, and what the desktop hands over later.
class AppDelegate final : public Object {
public:
    // Wakes everything that has to run from the beginning. Nothing waits for the network.
    void didFinishLaunching(const Ref<URLSession>& session);
    void didBecomeActive();

    // Files, links, and "--action" with the name of an entry in the menu of the program's icon.
    void open(const QStringList& arguments);

private:
    static Task<> checkBackend();
    static Task<> selectEnvironment(Ref<URLSession> session);
};
