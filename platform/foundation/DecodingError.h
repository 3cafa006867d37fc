#pragma once

#include "platform/foundation/Error.h"

#include <QString>
#include <QStringList>

class Value;

// Why a record could not be read: what was wrong, and where.
class DecodingError : public Error {
public:
    enum class Kind { typeMismatch, valueNotFound, keyNotFound, dataCorrupted };

    // `subject`: the expected type's name, or the missing key. `path`: keys from the root; a place in a list is "Index
    // 0".
    DecodingError(Kind kind, QString subject, QStringList path, QString debugDescription);

    Kind kind() const { return kind_; }
    const QString& subject() const { return subject_; }
    const QStringList& codingPath() const { return path; }
    const QString& debugDescription() const { return explanation; }

private:
    Kind kind_;
    QString subject_;
    QStringList path;
    QString explanation;
};

// A value that has no form in JSON or a property list, such as a number that is not finite.
class EncodingError : public Error {
public:
    EncodingError(const QStringList& path, const QString& debugDescription);
};

// Throws an EncodingError that names the first number that is not finite.
void refuseNonFinite(const Value& value);

// Keys joined by dots; "<root>" where there are none.
QString codingPathText(const QStringList& path);
