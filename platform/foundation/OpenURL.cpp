#include "platform/foundation/OpenURL.h"

#include "platform/foundation/URL.h"

#include <QProcess>

using namespace Qt::StringLiterals;

namespace {

Browser browser = [](const QUrl& url) { return QProcess::startDetached(u"xdg-open"_s, {absoluteString(url)}); };

} // namespace

bool canOpenURL(const QUrl& url) {
    const bool isWeb = url.scheme() == QLatin1String("https") || url.scheme() == QLatin1String("http");
    return isWeb && url.isValid() && !url.host().isEmpty();
}

bool openURL(const QUrl& url) {
    return canOpenURL(url) && browser(url);
}

bool openFile(const QUrl& file) {
    return file.isLocalFile() && browser(file);
}

Browser replaceBrowser(Browser open) {
    return std::exchange(browser, std::move(open));
}
