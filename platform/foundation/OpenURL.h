#pragma once

#include <functional>

class QUrl;

// Only web pages: http and https. Everything else, such as the schemes of other apps, has nobody to open it here.
bool canOpenURL(const QUrl& url);

// Shows the page in the desktop's browser, and says whether that went well. Addresses from outside may come straight
// here.
bool openURL(const QUrl& url);

// Shows a file of the person's in the program that the desktop has for it.
bool openFile(const QUrl& file);

// For tests: puts `open` in place of the desktop and returns what it replaces.
using Browser = std::function<bool(const QUrl&)>;
Browser replaceBrowser(Browser open);
