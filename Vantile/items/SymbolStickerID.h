#pragma once

#include "platform/graphics/UIImage.h"

#include <QString>

class Coder;

// A system symbol as a sticker.
struct SymbolStickerID {
    QString id;
    UIImageSymbolWeight weight = UIImageSymbolWeight::unspecified;

    void fields(Coder& c);
    bool operator==(const SymbolStickerID&) const = default;
};
