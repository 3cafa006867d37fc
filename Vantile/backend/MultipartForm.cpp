/*
 * Gathers named parts into one body and closes it when it is attached to a request.
 */
#include "Vantile/backend/MultipartForm.h"

#include "platform/foundation/URLRequest.h"
#include "platform/foundation/UUID.h"

using namespace Qt::StringLiterals;

// A fresh UUID for each form keeps the boundary from turning up inside a part.
MultipartForm::MultipartForm()
    : boundary("Boundary-" + uuidString().toLatin1()) {}

// Name, type and file name go in as they are, so they must hold no quotes or line breaks.
void MultipartForm::add(const QByteArray& name, const QByteArray& type, const QByteArray& content,
                        const QByteArray& fileName) {
    body += "\r\n--" + boundary + "\r\nContent-Disposition: form-data; name=\"" + name + '"';
    if (!fileName.isEmpty()) body += "; filename=\"" + fileName + '"';
    body += "\r\nContent-Type: " + type + "\r\n\r\n" + content;
}

// Ends the form, so it is called on an expiring one: std::move(form).attachTo(request).
void MultipartForm::attachTo(URLRequest& request) && {
    request.headers.set(u"Content-Type"_s, u"multipart/form-data; boundary="_s + QString::fromLatin1(boundary));
    request.body = body + "\r\n--" + boundary + "--\r\n";
}
