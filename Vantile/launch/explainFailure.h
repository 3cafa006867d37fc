#pragma once

#include <QString>

// Shows in a window of its own why the program cannot work, until the person closes it. It needs none of their folders.
void explainFailure(const QString& title, const QString& message);
