#pragma once

#include <QProcess>

// The backend of tools/backend, which runs for as long as this lives.
class BackendProcess {
public:
    BackendProcess();
    ~BackendProcess();

    // One of the settings that lead the program to it, such as VANTILE_API_GE.
    QString setting(const QString& name) const;

private:
    QProcess process;
    QStringList settings;
};
