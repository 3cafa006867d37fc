#pragma once

#include <QString>

#include <optional>

class Coder;

// The photo from which an item's picture was cut out, so that its ground can be brought back on any day. These are
// files in the project's folder, which keeps them as long as a page names them.
struct CutoutSource {
    // The picture that was cut out. All this counts for no other.
    QString cutout;
    // The whole photo, with what was cut away.
    QString photo;
    // As it came, if it was changed before.
    std::optional<QString> original;

    void fields(Coder& c);
    bool operator==(const CutoutSource&) const = default;
};
