#pragma once

#include <QByteArray>
#include <QStringList>

// A model for the larger engine that has learned nothing: it "hears" these words in every half minute of sound, until
// `end` seconds. So a test can run the real engine.
QByteArray madeUpModel(const QStringList& words, double end);
