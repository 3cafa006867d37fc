#include "platform/foundation/OneInstance.h"

#include "platform/foundation/MainLoop.h"

#include <QDataStream>
#include <QDir>
#include <QLocalServer>
#include <QLocalSocket>
#include <QLockFile>

namespace {

constexpr int patience = 1000; // milliseconds

} // namespace

// A socket that only this person can reach. The lock tells whether somebody is behind it, also after a crash.
class OneInstance::Door {
public:
    explicit Door(const QString& address)
        : lock(address + QLatin1String(".lock")) {
        lock.setStaleLockTime(0);
    }

    bool isMine() { return lock.tryLock(); }

    void open(const QString& address, const std::function<void(const QStringList&)>& receive) {
        QLocalServer::removeServer(address);
        server.setSocketOptions(QLocalServer::UserAccessOption);
        QObject::connect(&server, &QLocalServer::newConnection, [this, &receive] {
            QLocalSocket* visitor = server.nextPendingConnection();
            QObject::connect(visitor, &QLocalSocket::disconnected, visitor, &QObject::deleteLater);
            QObject::connect(visitor, &QLocalSocket::readyRead, [visitor, &receive] {
                QDataStream stream(visitor);
                stream.startTransaction();
                QStringList arguments;
                stream >> arguments;
                if (!stream.commitTransaction()) return;
                visitor->write("ok");
                const MainLoop::Turn turn;
                if (receive) receive(arguments);
            });
        });
        // Without a door the later runs work alone.
        server.listen(address);
    }

private:
    QLockFile lock;
    QLocalServer server;
};

OneInstance::OneInstance(const QString& folder)
    : address(QDir(folder).filePath(QStringLiteral("running")))
    , door(std::make_unique<Door>(address)) {}

OneInstance::~OneInstance() = default;

bool OneInstance::handOver(const QStringList& arguments) {
    if (door->isMine()) {
        door->open(address, receive);
        return false;
    }
    QLocalSocket socket;
    socket.connectToServer(address);
    if (!socket.waitForConnected(patience)) return false;
    QDataStream stream(&socket);
    stream << arguments;
    return socket.waitForReadyRead(patience);
}
