#include "platform/foundation/DecodingError.h"

namespace {

QString fullText(DecodingError::Kind kind, const QString& subject, const QStringList& path,
                 const QString& explanation) {
    const QString place = codingPathText(path);
    switch (kind) {
    case DecodingError::Kind::typeMismatch:
        return QStringLiteral("Type mismatch for %1 at %2: %3").arg(subject, place, explanation);
    case DecodingError::Kind::valueNotFound:
        return QStringLiteral("Missing value for %1 at %2: %3").arg(subject, place, explanation);
    case DecodingError::Kind::keyNotFound:
        return QStringLiteral("Missing key '%1' at %2: %3")
            .arg(subject, codingPathText(path + QStringList(subject)), explanation);
    case DecodingError::Kind::dataCorrupted:
        break;
    }
    return QStringLiteral("Data corrupted at %1: %2").arg(place, explanation);
}

} // namespace

DecodingError::DecodingError(Kind kind, QString subject, QStringList path, QString debugDescription)
    : Error(QStringLiteral("DecodingError"), int(kind), fullText(kind, subject, path, debugDescription))
    , kind_(kind)
    , subject_(std::move(subject))
    , path(std::move(path))
    , explanation(std::move(debugDescription)) {}

EncodingError::EncodingError(const QStringList& path, const QString& debugDescription)
    : Error(QStringLiteral("EncodingError"), 0,
            QStringLiteral("Invalid value at %1: %2").arg(codingPathText(path), debugDescription)) {}

QString codingPathText(const QStringList& path) {
    return path.isEmpty() ? QStringLiteral("<root>") : path.join(u'.');
}
