#pragma once

#include <QStringList>

#include <functional>

class Bundle;
class QUrl;

// Makes the fonts in a folder of resources, and in those within it, known by their names.
class FontRegistrar {
public:
    // The completion gets the names of all fonts that were found since the start of the program.
    static void registerFonts(const Bundle& bundle, const std::function<void(const QStringList&)>& completion = {});
    static const QStringList& registeredFontNames() { return names; }

    // Whether the log hears of each file.
    static inline bool isLoggingEnabled = false;

private:
    static void registerFont(const QUrl& file);

    static inline QStringList names;
};
