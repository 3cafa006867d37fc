#pragma once

#include "platform/declarative/View.h"

#include <QUrl>

// Text in which "[the rules](https://…)" is a word to be tapped. Without `open` the page opens in the browser.
View LinkedText(const char* key, std::function<void(const QUrl&)> open = {});
View LinkedText(const QString& text, std::function<void(const QUrl&)> open = {});

// Text that a person can mark and copy.
View SelectableText(const QString& text);
