#pragma once

#include <QStringList>

#include <functional>
#include <memory>

// Lets one run of the program at a time work with a person's files. A later one hands its arguments to the first:
//
//     OneInstance instance(folder);
//     if (instance.handOver(arguments)) return 0;
//     instance.receive = [](const QStringList& arguments) { … };
class OneInstance {
public:
    // The runs that share a folder are meant.
    explicit OneInstance(const QString& folder);
    ~OneInstance();
    OneInstance(const OneInstance&) = delete;
    OneInstance& operator=(const OneInstance&) = delete;

    // Whether another run has taken them. If there is none, this one becomes the first.
    bool handOver(const QStringList& arguments);

    // Called on the main loop.
    std::function<void(const QStringList& arguments)> receive;

private:
    class Door;
    const QString address;
    std::unique_ptr<Door> door;
};
