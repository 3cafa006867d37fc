/*
 * Keeps passwords in the desktop's secret service without letting a slow service hold up the
 * caller for long. The public methods of DesktopKeychain take the lock, find their entry in
 * `answers` and hand a job to run(), which posts it to the worker's thread and waits for a limited
 * time. When the job ends, its `done` function changes the entry under the same lock, even if the
 * caller has long gone on. Without a session bus, NoKeychain stands in and keeps nothing.
 */
#include "platform/foundation/Keychain.h"

#include "platform/foundation/SessionBus.h"

#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QThread>
#include <qt6keychain/keychain.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>

using namespace Qt::StringLiterals;

namespace {

using QKeychain::Job;

constexpr std::chrono::seconds patience{1};

bool hasSecretService() {
    auto* bus = QDBusConnection::sessionBus().interface();
    if (!bus) return false;
    // A service that is not running yet but can be started on demand counts as well.
    const QStringList names = bus->registeredServiceNames().value() + bus->activatableServiceNames().value();
    return names.contains(u"org.freedesktop.secrets"_s) || names.contains(u"org.kde.kwalletd5"_s) ||
           names.contains(u"org.kde.kwalletd6"_s);
}

// Jobs run one after the other on a thread of their own, since every call to the service may hang: when there is none,
// when its wallet is locked and it asks the person for a password first. What comes too late for the caller is still
// kept in mind.
class DesktopKeychain final : public Keychain {
public:
    DesktopKeychain() {
        worker.moveToThread(&thread);
        thread.start();
    }

    std::optional<QString> password(const QString& service, const QString& account) override {
        std::unique_lock guard(lock);
        // The job may write to this entry after the call has returned. That works because
        // references into a std::map survive the adding of other entries, and nothing here erases
        // one.
        auto& [isAsked, password] = answers[{service, account}];
        // Marked before the answer is there, so the service is asked once for each entry. A later
        // call returns what has arrived by then.
        if (!std::exchange(isAsked, true)) {
            run(
                guard, account, [service] { return new QKeychain::ReadPasswordJob(service); },
                [&password](Job* job) {
                    const QString text = job ? static_cast<QKeychain::ReadPasswordJob*>(job)->textData() : QString();
                    if (!text.isEmpty()) password = text;
                });
        }
        return password;
    }

    bool save(const QString& text, const QString& service, const QString& account) override {
        std::unique_lock guard(lock);
        auto& [isAsked, password] = answers[{service, account}];
        // Shared with the job, which may end after save() has returned. In that case save() has
        // said false although the text may still be kept.
        const auto isKept = std::make_shared<bool>(false);
        const auto makeJob = [service, text] {
            auto* job = new QKeychain::WritePasswordJob(service);
            job->setTextData(text);
            return job;
        };
        run(guard, account, makeJob, [&isAsked, &password, text, isKept](Job* job) {
            if (!job) return;
            isAsked = true;
            password = text;
            *isKept = true;
        });
        return *isKept;
    }

    void remove(const QString& service, const QString& account) override {
        std::unique_lock guard(lock);
        auto& [isAsked, password] = answers[{service, account}];
        isAsked = true;
        // The reset at the end of the job clears what a read still under way may have put there
        // meanwhile. The one after run() forgets the password at once, even if the job is late or
        // fails.
        run(
            guard, account, [service] { return new QKeychain::DeletePasswordJob(service); },
            [&password](Job*) { password.reset(); });
        password.reset();
    }

private:
    struct Answer {
        bool isAsked = false;
        std::optional<QString> password;
    };

    // `done` gets no job when it has failed.
    void run(std::unique_lock<std::mutex>& guard, const QString& account, std::function<Job*()> makeJob,
             std::function<void(Job*)> done) {
        // Who has not answered the call before will not answer this one in time either.
        const bool isResponsive = unanswered++ == 0;
        // Runs on the worker's thread. It can take the lock because the caller releases it while
        // waiting, or on returning.
        const auto end = [this, done = std::move(done)](Job* job) {
            const std::lock_guard answering(lock);
            done(job && job->error() == QKeychain::NoError ? job : nullptr);
            --unanswered;
            answered.notify_all();
        };
        QMetaObject::invokeMethod(&worker, [this, account, makeJob = std::move(makeJob), end] {
            // Asked on this thread because the bus may block, and only for the first job: a
            // service installed later is not noticed until the next start.
            static const bool isThere = hasSecretService();
            if (!isThere) return end(nullptr);
            Job* job = makeJob();
            job->setKey(account);
            QObject::connect(job, &Job::finished, &worker, end);
            job->start();
        });
        // After a timeout `unanswered` stays above 0, so later calls return without waiting. Once
        // the late jobs have ended and it is back at 0, the next call waits again.
        if (isResponsive) answered.wait_for(guard, patience, [this] { return unanswered == 0; });
    }

    std::mutex lock;
    std::condition_variable answered;
    // Guarded by `lock`, as `answers` is.
    int unanswered = 0;
    std::map<std::pair<QString, QString>, Answer> answers;
    QThread thread;
    QObject worker;
};

class NoKeychain final : public Keychain {
public:
    std::optional<QString> password(const QString&, const QString&) override { return std::nullopt; }
    bool save(const QString&, const QString&, const QString&) override { return false; }
    void remove(const QString&, const QString&) override {}
};

std::atomic<Keychain*> replacement = nullptr;

} // namespace

Keychain& Keychain::standard() {
    if (Keychain* other = replacement) return *other;
    // Never destroyed: a thread that hangs cannot be waited for.
    static Keychain& desktop = hasSessionBus() ? static_cast<Keychain&>(*new DesktopKeychain) : *new NoKeychain;
    return desktop;
}

Keychain* Keychain::replaceStandard(Keychain* keychain) noexcept {
    return replacement.exchange(keychain);
}
