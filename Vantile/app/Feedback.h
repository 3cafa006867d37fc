#pragma once

#include "platform/foundation/Task.h"

#include <QUrl>

#include <memory>
#include <set>

class URLSession;

// Carries letters from people to those who make the program, through the web API of a chat bot. Its address is a
// secret: neither errors nor the log ever show it.
namespace Feedback {

struct Letter {
    QString email;
    QString message;
    std::vector<QUrl> pictures;
    // Texts and pictures that an earlier try has delivered. They don't go again.
    std::shared_ptr<std::set<QString>> delivered = std::make_shared<std::set<QString>>();
};

// Whether the settings name an address.
bool isPossible();

// With what helps to find a fault: the versions of program and system, and the person's language.
QString textOf(const Letter& letter);

Task<> send(Letter letter, Ref<URLSession> session);

} // namespace Feedback
