#include "Vantile/browser/MainCells.h"

#include "Vantile/browser/Luminous.h"
#include "platform/declarative/declarative.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

View TabBarCell::body() const {
    const UIColor lit = isActive ? UIColor::white() : UIColor::named(u"systemBlue"_s).withAlphaComponent(0.85);
    const UIColor tone = isActive ? UIColor::white() : UIColor::named(u"systemGray"_s);
    const auto luminous = [&](const View& view) {
        return view.foreground(lit)
            .blendMode(u"luminosityBlendMode"_s)
            .overlay(view.foreground(tone).blendMode(u"overlayBlendMode"_s));
    };
    const Ref<UIImage> icon =
        UIImage::named(QString::fromLatin1(imageName))->withRenderingMode(UIImageRenderingMode::alwaysTemplate);
    return VStack(
               0,
               {Spacer(2), luminous(Image(icon)), Spacer(2),
                luminous(
                    Text(title).font(UIFont::system(10, UIFont::Weight::medium)).lineLimit(1).minimumScaleFactor(0.7)),
                Spacer(2)})
        .frame({}, 55);
}

View CreateNewCell::body() const {
    const View tile =
        onVeil(image.font(iconFont(28, UIFont::Weight::light)).luminosityStyle().frame(80, 70), RoundedRectangle(18));
    const View name = Text(title)
                          .font(UIFont::system(11, UIFont::Weight::medium))
                          .lineLimit(2)
                          .minimumScaleFactor(0.8)
                          .textAlignment(NSTextAlignment::center)
                          .luminosityStyle()
                          .fixedSize(false, true);
    return VStack(3, {tile, name}).frame(80, 100, Top);
}
