#pragma once

#include <QProcess>

// The backend of tools/backend, which runs for as long as this lives.
class BackendProcess {
public:
    // With options of its own, such as "--records=300". Its day is always the same, on which no promotion runs.
    explicit BackendProcess(const QStringList& options = {});
    ~BackendProcess();

    // One of the settings that lead the program to it, such as VANTILE_API_GE.
    QString setting(const QString& name) const;

private:
    QProcess process;
    QStringList settings;
};
