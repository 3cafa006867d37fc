#pragma once

#include "tools/backend/HttpServer.h"
#include "tools/backend/Records.h"

// How a call can go wrong on purpose.
//
//     stall    never answers            cut     ends in the middle of the reply
//     fail     500 with a web page      html    200 with a web page
//     refuse   403 with an envelope     empty   200 with nothing
struct Trouble {
    QString kind;
    QString path; // for this path only, or for all when it is empty
};

// Answers for the catalogue, the files that it names, and the older services.
class Backend {
public:
    explicit Backend(const QString& folder)
        : records(folder) {}

    HttpReply answer(const HttpRequest& request);

    QList<Trouble> troubles;
    const QByteArray apiKey = "local"; // everybody may know it: nobody else can connect

private:
    HttpReply call(const HttpRequest& request, const QString& path);
    HttpReply file(const QString& path) const;

    Records records;
};
