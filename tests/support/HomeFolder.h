#pragma once

#include <QByteArray>
#include <QString>

// Pickers of files begin in that folder as long as this lives.
class HomeFolder {
public:
    explicit HomeFolder(const QString& path) { qputenv("HOME", path.toUtf8()); }
    HomeFolder(const HomeFolder&) = delete;
    HomeFolder& operator=(const HomeFolder&) = delete;
    ~HomeFolder() { qputenv("HOME", former); }

private:
    const QByteArray former = qgetenv("HOME");
};
