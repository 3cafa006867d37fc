#pragma once

#include "Vantile/backend/APIClient.h"

// Makes the client of the admin screens. They always talk to the primary environment, whatever the catalogue is read
// from.
class AdminAPIProvider {
public:
    static const AdminAPIProvider& shared();

    explicit AdminAPIProvider(Ref<URLSession> session);

    APIClient makeClient() const;

private:
    const Ref<URLSession> session;
};

// What every client of the app is configured with.
APIClient::Configuration clientConfiguration(const QUrl& baseURL, APIClient::Configuration::Provider apiKey);
