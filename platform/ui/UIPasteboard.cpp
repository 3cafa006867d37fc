/*
 * Reads and writes the clipboard of the desktop, or `own` where no QGuiApplication runs. The
 * getters ask `contents()` anew each time. The setters build a QMimeData and give it away through
 * `setContents`, after which they no longer own it. Pictures and films are wrapped in an object
 * that makes its bytes on request, and files lie beside them as URLs.
 */
#include "platform/ui/UIPasteboard.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Timer.h"
#include "platform/foundation/UTType.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QPointer>
#include <QUrl>

#include <functional>

namespace {

// The cast gives null for a missing application as well as for one without a GUI, and callers then
// turn to `own`.
QClipboard* clipboardOfDesktop() {
    return qobject_cast<QGuiApplication*>(QCoreApplication::instance()) ? QGuiApplication::clipboard() : nullptr;
}

// Makes its bytes when somebody wants them, which may be never.
class Offered final : public QMimeData {
public:
    Offered(const QString& type, std::function<QByteArray()> make)
        : type(type)
        , make(std::move(make)) {}

    // Adds the type to what the base class holds, so that URLs set on the same object are offered
    // too.
    QStringList formats() const override { return QMimeData::formats() << type; }
    bool hasFormat(const QString& wanted) const override { return wanted == type || QMimeData::hasFormat(wanted); }

protected:
    QVariant retrieveData(const QString& wanted, QMetaType kind) const override {
        return wanted == type ? make() : QMimeData::retrieveData(wanted, kind);
    }

private:
    const QString type;
    const std::function<QByteArray()> make;
};

std::unique_ptr<QMimeData> offer(const Ref<UIImage>& image) {
    // Encodes at the first request and keeps the bytes for later ones. An empty result is not
    // kept, so the next request tries again.
    return std::make_unique<Offered>("image/png", [image, bytes = QByteArray()]() mutable {
        if (bytes.isEmpty()) bytes = pngData(image);
        return bytes;
    });
}

// Most programs take the file itself, and no memory is spent on the others before they ask.
std::unique_ptr<QMimeData> offerFilm(const QUrl& file) {
    return std::make_unique<Offered>("video/mp4", [file] {
        // Qt asks for these bytes, so an error must not travel on through it. A film that can't be
        // read gives empty bytes.
        try {
            return FileManager::read(file);
        } catch (const Error&) {
            return QByteArray();
        }
    });
}

std::unique_ptr<QMimeData> offer(const QUrl& file) {
    // A picture that can't be loaded, or a file of another type, gets plain data, to which
    // `setFiles` still adds the URL.
    const UTType type = UTType::ofFile(file.fileName());
    if (type.conformsTo("public.movie")) return offerFilm(file);
    const Ref<UIImage> image = type.conformsTo("public.image") ? UIImage::fromFile(file.toLocalFile()) : nullptr;
    return image ? offer(image) : std::make_unique<QMimeData>();
}

// Animations first: programs often offer a single picture of them beside.
QString imageFormat(const QMimeData& contents) {
    const QStringList formats = contents.formats();
    for (const char* type :
         {"image/gif", "image/png", "image/jpeg", "image/heic", "image/webp", "image/tiff", "image/bmp"}) {
        if (formats.contains(QLatin1String(type))) return type;
    }
    return {};
}

// Types that only our own programs know go under their own name.
QString formatOf(const QString& type) {
    const QString known = UTType::named(type).mimeType;
    return known.isEmpty() ? type : known;
}

std::vector<QUrl> filesIn(const QMimeData& contents) {
    std::vector<QUrl> files;
    for (const QUrl& url : contents.urls()) {
        if (url.isLocalFile()) files.push_back(url);
    }
    return files;
}

std::optional<QString> imageFile(const QMimeData& contents) {
    const QList<QUrl> urls = contents.urls();
    // Several URLs count as files, not as a picture, even if one of them is an image.
    if (urls.size() != 1 || !urls[0].isLocalFile()) return std::nullopt;
    if (!UTType::ofFile(urls[0].fileName()).conformsTo("public.image")) return std::nullopt;
    return urls[0].toLocalFile();
}

} // namespace

UIPasteboard::UIPasteboard() {
    if (const QClipboard* clipboard = clipboardOfDesktop())
        QObject::connect(clipboard, &QClipboard::dataChanged, clipboard, [this] { ++changes; });
}

UIPasteboard::~UIPasteboard() = default;

UIPasteboard& UIPasteboard::general() {
    // Made at the first call. The constructor connects to the clipboard just once, so the
    // application object must exist by then for its changes to be counted.
    static UIPasteboard pasteboard;
    return pasteboard;
}

const QMimeData* UIPasteboard::contents() const {
    const QClipboard* clipboard = clipboardOfDesktop();
    return clipboard ? clipboard->mimeData() : own.get();
}

void UIPasteboard::setContents(std::unique_ptr<QMimeData> contents) {
    if (QClipboard* clipboard = clipboardOfDesktop()) {
        // The clipboard takes ownership, and its `dataChanged` signal raises `changes`. Counting
        // here as well would count each copy twice.
        clipboard->setMimeData(contents.release());
    } else {
        own = std::move(contents);
        ++changes;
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

bool UIPasteboard::hasImages() const {
    const QMimeData* now = contents();
    return now && (!imageFormat(*now).isEmpty() || imageFile(*now));
}

Ref<UIImage> UIPasteboard::image() const {
    const QMimeData* now = contents();
    if (!now) return nullptr;
    // Picture data goes before a copied file. If the data is there but can't be decoded, the file
    // isn't tried.
    if (const QString format = imageFormat(*now); !format.isEmpty()) return UIImage::fromData(now->data(format));
    const std::optional<QString> file = imageFile(*now);
    return file ? UIImage::fromFile(*file) : nullptr;
}

QString UIPasteboard::imageType() const {
    const QMimeData* now = contents();
    return now ? UTType::ofMimeType(imageFormat(*now)).identifier : QString();
}

void UIPasteboard::setImage(const Ref<UIImage>& image) {
    setContents(offer(image));
}

std::optional<QByteArray> UIPasteboard::data(const QString& type) const {
    const QMimeData* now = contents();
    const QString format = formatOf(type);
    // A missing type gives nothing at all, which callers can tell from a type that is present with
    // empty bytes.
    if (!now || !now->hasFormat(format)) return std::nullopt;
    return now->data(format);
}

void UIPasteboard::setData(const QByteArray& data, const QString& type) {
    setItem({{type, data}});
}

void UIPasteboard::setItem(const std::vector<std::pair<QString, QByteArray>>& dataByType,
                           std::optional<Date> expirationDate) {
    auto next = std::make_unique<QMimeData>();
    for (const auto& [type, data] : dataByType)
        next->setData(formatOf(type), data);
    // Taken before the move, which leaves `next` empty. It turns null by itself once the clipboard
    // deletes the item.
    const QPointer<QMimeData> item = next.get();
    setContents(std::move(next));
    if (!expirationDate) return;
    make<Timer>(expirationDate->timeIntervalSince(Clock::current().now()), Timer::once, [this, item] {
        // Clears only while this very item is still the content. The first check matters because a
        // deleted item and an absent content would both be null and seem equal.
        if (item && item == contents()) setContents(std::make_unique<QMimeData>());
    });
}

std::vector<QUrl> UIPasteboard::files() const {
    const QMimeData* now = contents();
    return now ? filesIn(*now) : std::vector<QUrl>();
}

void UIPasteboard::setFiles(const std::vector<QUrl>& files) {
    std::unique_ptr<QMimeData> next = files.size() == 1 ? offer(files[0]) : std::make_unique<QMimeData>();
    // The URLs go onto whichever object was chosen, so a single picture can be pasted both as a
    // file and as an image.
    next->setUrls({files.begin(), files.end()});
    setContents(std::move(next));
}
