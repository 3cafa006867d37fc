#pragma once

#include "platform/foundation/Task.h"

#include <QUrl>

class URLSession;

// Carries letters from people to those who make the program, through the web API of a chat bot. Its address is a
// secret: neither errors nor the log ever show it.
namespace Feedback {

struct Letter {
    QString email;
    QString message;
    std::vector<QUrl> pictures;
};

// Whether the settings name an address.
bool isPossible();

// With what helps to find a fault: the versions of program and system, and the person's language.
QString textOf(const Letter& letter);

Task<> send(Letter letter, Ref<URLSession> session);

} // namespace Feedback
