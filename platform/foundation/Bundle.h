#pragma once

#include <QString>

#include <optional>

class QUrl;

// A folder of resources. Names come from the code or from catalogues; none leads out of the folder.
class Bundle {
public:
    // The program's own `resources/`: what `useAsMain` or the variable VANTILE_RESOURCES name, else the folder beside
    // the program, else that of the source tree.
    static Bundle main();
    // An empty path goes back to the folder found at the start.
    static void useAsMain(const QString& folder);

    // The resources of one module: "<name>.bundle". They are part of every build; without them the program stops.
    static Bundle ofModule(const QString& name);

    explicit Bundle(const QString& folder);

    const QString& path() const { return folder; }

    // A file or a folder. The name may bring its extension along.
    std::optional<QUrl> url(const QString& name, const QString& extension = {}, const QString& subfolder = {}) const;

    // Whatever extension the folder has.
    bool hasFolder(const QString& name) const;

    // In the first of the person's languages that the bundle speaks. A missing key is its own text.
    QString localizedString(const QString& key, const QString& table = {}) const;

    // "CFBundleShortVersionString", "CFBundleIdentifier"
    std::optional<QString> info(const QString& key) const;

private:
    QString folder;
};
