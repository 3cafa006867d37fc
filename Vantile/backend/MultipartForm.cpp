#include "Vantile/backend/MultipartForm.h"

#include "platform/foundation/URLRequest.h"
#include "platform/foundation/UUID.h"

MultipartForm::MultipartForm()
    : boundary("Boundary-" + uuidString().toLatin1()) {}

void MultipartForm::add(const QByteArray& name, const QByteArray& type, const QByteArray& content,
                        const QByteArray& fileName) {
    body += "\r\n--" + boundary + "\r\nContent-Disposition: form-data; name=\"" + name + '"';
    if (!fileName.isEmpty()) body += "; filename=\"" + fileName + '"';
    body += "\r\nContent-Type: " + type + "\r\n\r\n" + content;
}

void MultipartForm::attachTo(URLRequest& request) && {
    request.headers.set(QStringLiteral("Content-Type"),
                        QStringLiteral("multipart/form-data; boundary=") + QString::fromLatin1(boundary));
    request.body = body + "\r\n--" + boundary + "--\r\n";
}
