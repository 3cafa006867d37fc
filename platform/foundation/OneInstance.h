#pragma once

#include <QStringList>

#include <functional>
#include <memory>

// Lets one run of the program at a time work with a person's files. A later one hands its arguments to the first:
//
//     OneInstance instance(folder);
//     if (instance.enter(arguments) != OneInstance::Entry::first) return 0;
//     instance.receive = [](const QStringList& arguments) { … };
class OneInstance {
public:
    enum class Entry {
        first,
        handedOver,
        // Another run has the files, and is busy. It gets the arguments as soon as it can.
        unanswered,
    };

    // The runs that share a folder are meant.
    explicit OneInstance(const QString& folder);
    ~OneInstance();
    OneInstance(const OneInstance&) = delete;
    OneInstance& operator=(const OneInstance&) = delete;

    // Waits that many seconds for an answer.
    Entry enter(const QStringList& arguments, double patience = 10);

    // Called on the main loop. Meanwhile `XDG_ACTIVATION_TOKEN` holds what the desktop gave to the later run, so that
    // the windows of this one may come forward.
    std::function<void(const QStringList& arguments)> receive;

private:
    class Door;
    const std::unique_ptr<Door> door;
};
