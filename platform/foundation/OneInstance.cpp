#include "platform/foundation/OneInstance.h"

#include "platform/foundation/MainLoop.h"

#include <QDataStream>
#include <QDeadlineTimer>
#include <QFile>
#include <QLocalServer>
#include <QLocalSocket>
#include <QThread>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

using namespace Qt::StringLiterals;

namespace {

constexpr auto permission = "XDG_ACTIVATION_TOKEN";

// For as long as the object lives.
class Permission {
public:
    explicit Permission(const QByteArray& token)
        : isGiven(!token.isEmpty()) {
        if (isGiven) qputenv(permission, token);
    }
    ~Permission() {
        if (isGiven) qunsetenv(permission);
    }

private:
    const bool isGiven;
};

} // namespace

// A socket that only this person can reach. The lock on the folder tells whether somebody is behind it: it needs no
// room on the disk, and ends with its process.
class OneInstance::Door {
public:
    explicit Door(const QString& path)
        : folder(::open(QFile::encodeName(path), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {}
    ~Door() {
        server.close();
        if (lock != folder) close(lock);
        close(folder);
    }

    bool isMine() {
        if (flock(lock, LOCK_EX | LOCK_NB) == 0) return true;
        if (errno == EWOULDBLOCK) return false;
        if (lock != folder) return true;
        // Network drives lock nothing but files.
        lock = openat(folder, "running.lock", O_RDWR | O_CREAT | O_CLOEXEC, 0600);
        return isMine();
    }

    // Through the open folder, since the address of a socket has room for a hundred letters only.
    QString address() const { return u"/proc/self/fd/%1/running"_s.arg(folder); }

    void open(const std::function<void(const QStringList&)>& receive) {
        QLocalServer::removeServer(address());
        server.setSocketOptions(QLocalServer::UserAccessOption);
        QObject::connect(&server, &QLocalServer::newConnection, [this, &receive] {
            QLocalSocket* visitor = server.nextPendingConnection();
            const auto read = [visitor, &receive] {
                QDataStream stream(visitor);
                stream.startTransaction();
                QStringList arguments;
                stream >> arguments;
                if (!stream.commitTransaction()) return;
                QByteArray token;
                // Older versions send none.
                if (!stream.atEnd()) stream >> token;
                visitor->write("ok");
                const MainLoop::Turn turn;
                const Permission given(token);
                if (receive) receive(arguments);
            };
            QObject::connect(visitor, &QLocalSocket::readyRead, read);
            QObject::connect(visitor, &QLocalSocket::disconnected, visitor, &QObject::deleteLater);
        });
        server.listen(address());
    }

private:
    const int folder;
    int lock = folder;
    QLocalServer server;
};

OneInstance::OneInstance(const QString& folder)
    : door(std::make_unique<Door>(folder)) {}

OneInstance::~OneInstance() = default;

OneInstance::Entry OneInstance::enter(const QStringList& arguments, double patience) {
    const QDeadlineTimer deadline(qint64(patience * 1000));
    const auto left = [&] { return int(deadline.remainingTime()); };
    do {
        if (door->isMine()) {
            door->open(receive);
            return Entry::first;
        }
        QLocalSocket socket;
        socket.connectToServer(door->address());
        if (socket.waitForConnected(left())) {
            // In one piece, so that the permission is there together with the arguments.
            QByteArray message;
            QDataStream stream(&message, QIODevice::WriteOnly);
            stream << arguments << qgetenv(permission);
            socket.write(message);
            return socket.waitForReadyRead(left()) ? Entry::handedOver : Entry::unanswered;
        }
        // The first one is just beginning, or just ending.
        QThread::msleep(20);
    } while (!deadline.hasExpired());
    return Entry::unanswered;
}
