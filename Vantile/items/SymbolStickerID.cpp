#include "Vantile/items/SymbolStickerID.h"

#include "platform/foundation/Coder.h"

constexpr auto allCases(UIImageSymbolWeight) {
    using enum UIImageSymbolWeight;
    return std::array{unspecified, ultraLight, thin, light, regular, medium, semibold, bold, heavy, black};
}

void SymbolStickerID::fields(Coder& c) {
    c.required("id", id);
    c.required("weight", weight);
}
