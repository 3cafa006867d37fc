#include "platform/foundation/UserDefaults.h"

#include "platform/foundation/DecodingError.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UncaughtErrors.h"

#include <QCoreApplication>

#include <atomic>
#include <cmath>
#include <map>
#include <mutex>

using namespace Qt::StringLiterals;

namespace {

constexpr double endOfBurst = 0.3;

std::atomic<UserDefaults*> replacement = nullptr;

} // namespace

class UserDefaults::Store : public std::enable_shared_from_this<Store> {
public:
    explicit Store(const QUrl& file = {})
        : file(file) {
        if (!file.isEmpty() && FileManager::fileExists(file)) load();
    }

    Value get(const QString& key) const {
        const std::lock_guard lock(mutex);
        const auto found = values.find(key);
        return found == values.end() ? Value() : found->second;
    }

    void set(const Value& value, const QString& key) {
        const std::lock_guard lock(mutex);
        const auto stored = values.find(key);
        if (value == (stored == values.end() ? Value() : stored->second)) return;
        if (value.isNull()) {
            values.erase(stored);
        } else {
            values.insert_or_assign(key, value);
        }
        isChanged = true;
        if (file.isEmpty() || std::exchange(isWriteDue, true)) return;
        // The disk may be slow, so the main loop only waits for the moment.
        DispatchQueue::main().asyncAfter(endOfBurst, [weak = weak_from_this()] {
            DispatchQueue::global(QualityOfService::utility).async([weak] {
                if (const auto store = weak.lock()) store->write();
            });
        });
    }

    void write() {
        const std::lock_guard order(writing);
        std::map<QString, Value> snapshot;
        {
            const std::lock_guard lock(mutex);
            isWriteDue = false;
            if (file.isEmpty() || !std::exchange(isChanged, false)) return;
            snapshot = values;
        }
        try {
            FileManager::write(encodePropertyList(snapshot, PropertyListForm::binary), file);
            hasTold = false;
        } catch (const Error&) {
            // They hold folders and styles that a person has made. Once is enough for each time of trouble.
            if (!std::exchange(hasTold, true)) reportUncaught(std::current_exception());
            const std::lock_guard lock(mutex);
            isChanged = true;
        }
    }

    // Most settings outlive the application, so they are written while there is still all that writing needs.
    static void writeAtExit(const std::weak_ptr<Store>& store) {
        const std::lock_guard lock(registration);
        if (stores.empty()) qAddPostRoutine(writeAll);
        stores.push_back(store);
    }

private:
    static void writeAll() {
        std::vector<std::weak_ptr<Store>> all;
        {
            const std::lock_guard lock(registration);
            all.swap(stores);
        }
        for (const auto& each : all) {
            if (const auto store = each.lock()) store->write();
        }
    }

    void load() {
        try {
            values = decodePropertyList<std::map<QString, Value>>(FileManager::read(file));
        } catch (const Error& error) {
            print(u"The settings are damaged and start anew: "_s + error.localizedDescription());
            keepAside();
            // Folders and styles that a person has made are gone from sight.
            reportUncaught(std::make_exception_ptr(Error(u"DamagedSettings"_s, 1, error.localizedDescription())));
        }
    }

    void keepAside() const {
        const QUrl aside = QUrl::fromLocalFile(file.toLocalFile() + QLatin1String(".damaged"));
        try {
            if (FileManager::fileExists(aside)) FileManager::removeItem(aside);
            FileManager::moveItem(file, aside);
        } catch (const Error& error) {
            print(u"The damaged settings cannot be kept aside: "_s + error.localizedDescription());
        }
    }

    static inline std::mutex registration;
    static inline std::vector<std::weak_ptr<Store>> stores;

    const QUrl file;
    mutable std::mutex mutex;
    std::map<QString, Value> values;
    bool isChanged = false;
    bool isWriteDue = false;
    std::mutex writing;
    bool hasTold = false;
};

UserDefaults& UserDefaults::standard() {
    static UserDefaults& only = *new UserDefaults([]() -> UserDefaults& {
        if (UserDefaults* defaults = replacement) return *defaults;
        static UserDefaults defaults(appendingPathComponent(FileManager::preferencesDirectory(), u"settings.plist"_s));
        return defaults;
    });
    return only;
}

UserDefaults* UserDefaults::replaceStandard(UserDefaults* defaults) noexcept {
    return replacement.exchange(defaults);
}

UserDefaults::UserDefaults()
    : store(std::make_shared<Store>()) {}

UserDefaults::UserDefaults(const QUrl& file)
    : store(std::make_shared<Store>(file)) {
    Store::writeAtExit(store);
}

UserDefaults::UserDefaults(std::function<UserDefaults&()> present)
    : present(std::move(present)) {}

UserDefaults::~UserDefaults() {
    synchronize();
}

UserDefaults::Store& UserDefaults::current() const {
    return present ? present().current() : *store;
}

Value UserDefaults::object(const QString& key) const {
    return current().get(key);
}

bool UserDefaults::bool_(const QString& key) const {
    return double_(key) != 0;
}

qint64 UserDefaults::integer(const QString& key) const {
    const Value value = object(key);
    if (const auto whole = value.integer()) return *whole;
    return Value(std::trunc(double_(key))).integer().value_or(0);
}

double UserDefaults::double_(const QString& key) const {
    const Value value = object(key);
    return value.boolean() ? double(*value.boolean()) : value.real().value_or(0);
}

void UserDefaults::set(const Value& value, const QString& key) {
    try {
        // One such number would keep the whole file from being written.
        refuseNonFinite(value);
        current().set(value, key);
    } catch (const EncodingError& error) {
        print(u"The setting %1 was not stored: %2"_s.arg(key, error.localizedDescription()));
    }
}

void UserDefaults::synchronize() {
    current().write();
}
