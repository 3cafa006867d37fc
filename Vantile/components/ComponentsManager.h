#pragma once

#include <QUrl>

// Keeps the components that were used, each unpacked in a folder of its own.
namespace ComponentsManager {

QUrl componentsDirectory();
// Into the folder that is called like the project file, in place of what was there. Returns that folder; throws an
// Error when the file cannot be unpacked.
QUrl unpackComponent(const QUrl& archive);

} // namespace ComponentsManager
