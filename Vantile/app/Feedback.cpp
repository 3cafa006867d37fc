#include "Vantile/app/Feedback.h"

#include "OrvaneKit/FileSizes.h"
#include "OrvaneKit/Regions.h"
#include "OrvaneKit/Texts.h"
#include "PellamFoundation/Setting.h"
#include "Vantile/backend/MultipartForm.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/ProcessInfo.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/URLSession.h"
#include "platform/ui/UIDevice.h"

namespace {

// Larger ones travel as documents.
constexpr std::int64_t megabytesOfAPhoto = 10;

Task<> post(URLRequest request, Ref<URLSession> session) {
    request.method = "POST";
    const URLReply reply = co_await session->data(std::move(request));
    if (reply.response.status != 200) throw Error("Feedback", reply.response.status, "The letter was not taken.");
}

URLRequest requestFor(const char* method) {
    const auto base = urlFromText(setting("VANTILE_FEEDBACK"));
    const auto address = base ? joined(*base, {}, method) : std::nullopt;
    if (!address) throw Error("Feedback", 0, "There is no address to write to.");
    return URLRequest(*address);
}

URLRequest pictureRequest(const QUrl& picture) {
    const bool isDocument = fileSizeInMB(picture).value_or(0) >= megabytesOfAPhoto;
    MultipartForm form;
    form.add("chat_id", "text/plain", setting("VANTILE_FEEDBACK_CHAT").toUtf8());
    form.add(isDocument ? "document" : "photo", "application/octet-stream", FileManager::read(picture), "picture");
    URLRequest request = requestFor(isDocument ? "sendDocument" : "sendPhoto");
    std::move(form).attachTo(request);
    return request;
}

} // namespace

bool Feedback::isPossible() {
    return !setting("VANTILE_FEEDBACK").isEmpty() && !setting("VANTILE_FEEDBACK_CHAT").isEmpty();
}

QString Feedback::textOf(const Letter& letter) {
    QStringList lines{letter.message, {}};
    if (!letter.email.isEmpty()) lines.append(letter.email);
    lines.append("Vantile " + Bundle::main().info("CFBundleShortVersionString").value_or(QString()));
    lines.append(versionString(ProcessInfo::processInfo().operatingSystemVersion) + ", " +
                 UIDevice::current().machineName());
    lines.append((Locale::current().identifier() + ' ' + emojiFlag()).trimmed());
    return lines.join('\n');
}

Task<> Feedback::send(Letter letter, Ref<URLSession> session) {
    const QString text = textOf(letter);
    if (!letter.delivered->contains(text)) {
        Value::Member members[] = {{"chat_id", setting("VANTILE_FEEDBACK_CHAT")}, {"text", text}};
        URLRequest message = requestFor("sendMessage");
        message.headers.set("Content-Type", "application/json");
        message.body = writeJSON(Value::object(members));
        co_await post(std::move(message), session);
        letter.delivered->insert(text);
    }
    for (const QUrl& picture : letter.pictures) {
        if (letter.delivered->contains(picture.toString())) continue;
        co_await post(pictureRequest(picture), session);
        letter.delivered->insert(picture.toString());
    }
}
