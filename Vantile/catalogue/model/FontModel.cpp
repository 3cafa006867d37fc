#include "Vantile/catalogue/model/FontModel.h"

#include "Vantile/catalogue/model/ResourceLocations.h"
#include "platform/foundation/Coder.h"

using namespace Qt::StringLiterals;

void FontModel::fields(Coder& c) {
    c.lenient("letters", letters);
    c.lenient("animated", animated);
    c.lenientNullable("letterBackColor", letterBackColor);
    c.required("lineSpacing", lineSpacing);
    if (c.isReading()) c.lenient("testPNG", testPNG);
    ItemModel::fields(c);
}

std::optional<QUrl> FontModel::letterBackURL() const {
    return resourceURL(id + u"LetterBack.png"_s);
}

QString FontModel::promoImageName() const {
    return id + promoSuffix() + u"Promo.webp"_s;
}
