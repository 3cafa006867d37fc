#include "platform/foundation/DecodingError.h"

#include "platform/foundation/Value.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

QString fullText(DecodingError::Kind kind, const QString& subject, const QStringList& path,
                 const QString& explanation) {
    const QString place = codingPathText(path);
    switch (kind) {
    case DecodingError::Kind::typeMismatch:
        return u"Type mismatch for %1 at %2: %3"_s.arg(subject, place, explanation);
    case DecodingError::Kind::valueNotFound:
        return u"Missing value for %1 at %2: %3"_s.arg(subject, place, explanation);
    case DecodingError::Kind::keyNotFound:
        return u"Missing key '%1' at %2: %3"_s.arg(subject, codingPathText(path + QStringList(subject)), explanation);
    case DecodingError::Kind::dataCorrupted:
        break;
    }
    return u"Data corrupted at %1: %2"_s.arg(place, explanation);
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
        if (isIn(entry, [&] { return u"Index %1"_s.arg(index); })) return true;
    }
    for (const auto& member : value.members()) {
        if (isIn(member.value, [&] { return *member.key.text(); })) return true;
    }
    return false;
}

} // namespace

DecodingError::DecodingError(Kind kind, QString subject, QStringList path, QString debugDescription)
    : Error(u"DecodingError"_s, int(kind), fullText(kind, subject, path, debugDescription))
    , kind_(kind)
    , subject_(std::move(subject))
    , path(std::move(path))
    , explanation(std::move(debugDescription)) {}

EncodingError::EncodingError(const QStringList& path, const QString& debugDescription)
    : Error(u"EncodingError"_s, 0, u"Invalid value at %1: %2"_s.arg(codingPathText(path), debugDescription)) {}

void refuseNonFinite(const Value& value) {
    QStringList path;
    if (findNonFinite(value, path)) throw EncodingError(path, u"The number is not finite."_s);
}

QString codingPathText(const QStringList& path) {
    return path.isEmpty() ? u"<root>"_s : path.join(u'.');
}
