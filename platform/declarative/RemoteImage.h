#pragma once

#include "platform/declarative/View.h"

#include <QUrl>

// A picture from the web or from a file, which fills its room. Until it is there, and if it never comes, a quiet
// surface with a sign takes its place.
View RemoteImage(const QUrl& url, const QString& symbol = QStringLiteral("photo"));
