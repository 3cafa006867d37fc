#pragma once

#include "tools/backend/HttpServer.h"
#include "tools/backend/Records.h"

// How a call can go wrong on purpose.
//
//     stall    never answers            cut     ends in the middle of the reply
//     slow     answers after a second   html    200 with a web page
//     fail     500 with a web page      empty   200 with nothing
//     refuse   403 with an envelope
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

    Records records;
    QList<Trouble> troubles;
    const QByteArray apiKey = "local"; // everybody may know it: nobody else can connect

private:
    HttpReply call(const HttpRequest& request, const QString& path, bool isCarriedOut);
    void letIn(const HttpRequest& request, const QString& path);
    HttpReply file(const QString& path) const;

    // What was asked since somebody has looked, for tests.
    QJsonArray calls;
};
