#pragma once

#include <QString>

#include <optional>

// Where the admin key is kept.
struct AdminKeychainStore {
    QString service;
    QString account;

    static const AdminKeychainStore& shared();

    std::optional<QString> read() const;
    // False when it is only in memory.
    bool save(const QString& key) const;
    void delete_() const;
};
