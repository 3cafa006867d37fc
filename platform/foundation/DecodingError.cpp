#include "platform/foundation/DecodingError.h"

#include "platform/foundation/Value.h"

#include <cmath>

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

bool findNonFinite(const Value& value, QStringList& path) {
    switch (value.kind()) {
    case Value::Kind::real:
        return !std::isfinite(*value.real());
    case Value::Kind::date:
        return !std::isfinite(value.date()->timeIntervalSinceReferenceDate);
    default:
        break;
    }
    const auto isIn = [&](const Value& part, auto name) {
        if (!findNonFinite(part, path)) return false;
        path.prepend(name());
        return true;
    };
    qsizetype index = -1;
    for (const Value& entry : value.entries()) {
        ++index;
        if (isIn(entry, [&] { return QStringLiteral("Index %1").arg(index); })) return true;
    }
    for (const auto& member : value.members()) {
        if (isIn(member.value, [&] { return *member.key.text(); })) return true;
    }
    return false;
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

void refuseNonFinite(const Value& value) {
    QStringList path;
    if (findNonFinite(value, path)) throw EncodingError(path, QStringLiteral("The number is not finite."));
}

QString codingPathText(const QStringList& path) {
    return path.isEmpty() ? QStringLiteral("<root>") : path.join(u'.');
}
