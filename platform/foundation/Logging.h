#pragma once

#include <QString>

#include <memory>
#include <mutex>

class RollingFile;

// Writes a line to the logs, or to the console as long as none are kept. Any thread. Keys, header values and what a
// server answered to a sign-in never go in here.
void print(const QString& text);

class Logging {
public:
    static Logging& shared();

    // From now on every line goes to the system's log and to files in `folder`: at most 7 of 10 MiB.
    void keepLogs(const QString& folder, bool alsoOnConsole = false);

private:
    friend void print(const QString& text);

    Logging();
    ~Logging();
    void write(const QString& text);

    std::mutex mutex;
    std::unique_ptr<RollingFile> file;
    bool isOnConsole = true;
};
