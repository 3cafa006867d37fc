#pragma once

#include <QByteArray>

struct URLRequest;

// A body of named parts, as web forms send them.
class MultipartForm {
public:
    MultipartForm();

    void add(const QByteArray& name, const QByteArray& type, const QByteArray& content,
             const QByteArray& fileName = {});
    void attachTo(URLRequest& request) &&;

private:
    const QByteArray boundary;
    QByteArray body;
};
