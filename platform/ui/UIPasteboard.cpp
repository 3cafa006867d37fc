#include "platform/ui/UIPasteboard.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

namespace {

QClipboard* clipboardOfDesktop() {
    return qobject_cast<QGuiApplication*>(QCoreApplication::instance()) ? QGuiApplication::clipboard() : nullptr;
}

} // namespace

UIPasteboard::UIPasteboard() = default;
UIPasteboard::~UIPasteboard() = default;

UIPasteboard& UIPasteboard::general() {
    static UIPasteboard pasteboard;
    return pasteboard;
}

const QMimeData* UIPasteboard::contents() const {
    const QClipboard* clipboard = clipboardOfDesktop();
    return clipboard ? clipboard->mimeData() : own.get();
}

void UIPasteboard::setContents(std::unique_ptr<QMimeData> contents) {
    if (QClipboard* clipboard = clipboardOfDesktop()) {
        clipboard->setMimeData(contents.release());
    } else {
        own = std::move(contents);
    }
}

bool UIPasteboard::hasStrings() const {
    const QMimeData* now = contents();
    return now && now->hasText();
}

QString UIPasteboard::string() const {
    const QMimeData* now = contents();
    return now ? now->text() : QString();
}

void UIPasteboard::setString(const QString& text) {
    auto next = std::make_unique<QMimeData>();
    next->setText(text);
    setContents(std::move(next));
}
