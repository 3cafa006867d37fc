#pragma once

#include <QString>

#include <optional>

using namespace Qt::StringLiterals;

// Stickers and backgrounds are members of packs, or stand alone.

// The pack itself may be gone since the catalogue was loaded anew, but its members have its id.
template <class Model>
std::optional<QString> packIDOf(const Model& member) {
    const bool isAlone = member.pack == decltype(member.pack)();
    return isAlone ? std::nullopt : std::optional(member.id);
}

// Names one among all.
inline QString memberIdentifier(const std::optional<QString>& packID, const QString& memberID) {
    const QString pack = packID ? u"Optional(\"%1\")"_s.arg(*packID) : u"nil"_s;
    return pack + u':' + memberID;
}
