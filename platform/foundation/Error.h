#pragma once

#include <QByteArray>
#include <QString>

#include <exception>

// Base of everything that is thrown. A copy as plain Error keeps all that is shown to people, so errors can be stored.
class Error : public std::exception {
public:
    Error(QString domain, int code, QString localizedDescription);

    const QString& domain() const { return domain_; }
    int code() const { return code_; }
    const QString& localizedDescription() const { return description; }

    const char* what() const noexcept override { return utf8.constData(); }

    bool operator==(const Error& other) const;

private:
    QString domain_;
    int code_;
    QString description;
    QByteArray utf8;
};
