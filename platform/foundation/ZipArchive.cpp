#include "platform/foundation/ZipArchive.h"

#include "platform/foundation/Error.h"
#include "platform/zip/Unzip.h"
#include "platform/zip/ZipError.h"
#include "platform/zip/ZipWriter.h"

#include <QUrl>

#include <cerrno>

using namespace Qt::StringLiterals;

namespace {

std::string pathOf(const QUrl& url) {
    return url.toLocalFile().toStdString();
}

auto withErrors(const auto& work) {
    errno = 0;
    try {
        return work();
    } catch (const ZipError& error) {
        throw Error(u"ZipError"_s, error.code, QString::fromUtf8(error.what()));
    }
}

} // namespace

void unzip(const QUrl& archive, const QUrl& folder) {
    withErrors([&] { unzip(pathOf(archive), pathOf(folder)); });
}

ZipArchive::ZipArchive(const QUrl& url)
    : writer(withErrors([&] { return std::make_unique<ZipWriter>(pathOf(url)); })) {}

ZipArchive::~ZipArchive() = default;

void ZipArchive::add(const QString& name, const QUrl& source) {
    withErrors([&] { writer->add(name.toStdString(), pathOf(source)); });
}

void ZipArchive::finish() {
    withErrors([&] { writer->finish(); });
}
