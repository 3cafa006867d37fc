#pragma once

#include <memory>

class QString;
class QUrl;
class ZipWriter;

// ZIP files for the app: platform/zip with URLs, and with Errors in place of ZipErrors.

void unzip(const QUrl& archive, const QUrl& folder);

class ZipArchive {
public:
    explicit ZipArchive(const QUrl& url);
    ~ZipArchive();

    void add(const QString& name, const QUrl& source);
    void finish();

private:
    const std::unique_ptr<ZipWriter> writer;
};
