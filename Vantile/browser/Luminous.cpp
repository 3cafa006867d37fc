#include "Vantile/browser/Luminous.h"

#include "platform/declarative/declarative.h"

using namespace Qt::StringLiterals;

View luminousSymbol(const QString& symbol) {
    return onVeil(Symbol(symbol).font(iconFont(24)).luminosityStyle().frame(44, 44), Circle());
}

UIFont iconFont(double side, UIFont::Weight weight) {
    return UIFont::system(side / 1.4, weight);
}

View onVeil(const View& view, const Shape& shape) {
    return view.background(shape.fill(UIColor::named(u"brown"_s))).blendMode(u"luminosityBlendMode"_s);
}
