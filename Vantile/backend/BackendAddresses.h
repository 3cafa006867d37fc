#pragma once

#include <QString>
#include <QUrl>

#include <vector>

// Where the backend lives, as docs/settings.md tells. What is not set is empty, and what needs it stays offline.
struct BackendAddresses {
    QUrl geAPI;
    QUrl usAPI;
    QString apiKey;
    // Bases of pictures and project files, the nearest to most people first.
    std::vector<QUrl> assets;

    // Origins without a path: "https://host".
    QString primaryHost;
    QString fallbackHost;
    std::vector<QString> contentHosts;
    std::vector<QString> olderAPIHosts;

    static const BackendAddresses& fromSettings();
};
