#include "PellamFoundation/Transforms.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/ElementExport.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "platform/graphics/ImageData.h"
#include "tests/rendering/Elements.h"
#include "tests/support/Sheet.h"

namespace {

using Composition = CompositionFilterInfo::CompositionType;
using Material = GlassinessInfo::MaterialType;

class ElementPictures : public testing::Test, protected Elements {
protected:
    Ref<Sticker> starMask() { return stickerItem(pngData(make<CGImage>(star()))); }
};

TEST_F(ElementPictures, LookTheSameOnTheCanvasAndInExports) {
    const auto turned = rotated(CATransform3D(), 40, -30, 20).scaledBy(1.3, 1.3, 1);
    const QImage view = landscape(), shape = star(QColor(230, 90, 60));
    const struct {
        const char* name;
        Ref<EditorPreviewModel> element;
        std::function<void(ItemAdditionalInfo&)> change;
    } cases[] = {
        {"photo", photo(view), [](auto&) {}},
        {"sticker", sticker(shape), [](auto&) {}},
        {"round corners", photo(view), [](auto& s) { s.cornerRadius = 0.25; }},
        {"mask", photo(view), [&](auto& s) { s.mask = starMask(); }},
        {"moved mask", photo(view),
         [&](auto& s) {
             s.mask = starMask();
             s.maskTransform = CATransform3D::scale(0.6, 0.6, 1).concatenating(CATransform3D::translation(60, 30, 0));
         }},
        {"inverted mask", photo(view),
         [&](auto& s) {
             s.mask = starMask();
             s.maskIsInverted = true;
         }},
        {"shadow", sticker(shape),
         [](auto& s) {
             s.shadowEnabled = true;
             s.shadowColor = Gradient(UIColor::black());
             s.shadowOffset = CGSize{12, 16};
             s.shadowRadius = 6;
         }},
        {"see-through with shadow", photo(view),
         [](auto& s) {
             s.shadowEnabled = true;
             s.shadowColor = Gradient(UIColor::black());
             s.alpha = 0.5;
         }},
        {"outline", sticker(shape),
         [](auto& s) {
             s.outlineEnabled = true;
             s.outlineSize = 0.3;
         }},
        {"masked outline", photo(view),
         [&](auto& s) {
             s.mask = starMask();
             s.outlineEnabled = true;
             s.outlineSize = 0.3;
         }},
        {"multiply", photo(view),
         [](auto& s) { s.compositionFilter = make<CompositionFilterInfo>(Composition::multiplyBlendMode); }},
        {"in space", photo(view), [](auto&) {}},
        {"glass", sticker(shape),
         [](auto& s) { s.glassinessInfo = make<GlassinessInfo>(Material::materialLight, 0.2); }},
        {"clear glass", sticker(shape),
         [](auto& s) { s.glassinessInfo = make<GlassinessInfo>(Material::materialClearGlass); }},
        {"blur", photo(view), [](auto& s) { s.blurInfo = make<BlurInfo>(BlurInfo::BlurType::gaussian, 0.3); }},
        {"everything", photo(view),
         [&](auto& s) {
             s.mask = starMask();
             s.outlineEnabled = true;
             s.outlineSize = 0.2;
             s.outlineColor = Gradient(UIColor(1, 0.3, 0.5));
             s.shadowEnabled = true;
             s.shadowColor = Gradient(UIColor::black());
             s.alpha = 0.8;
         }},
    };
    std::vector<Named> pictures;
    for (const auto& [name, element, change] : cases) {
        change(*element->additionalInfo.get());
        const QString title = QString::fromLatin1(name);
        if (title == u"in space" || title == u"everything") element->transform = turned;
        const QImage seen = onCanvas(element), sharp = onCanvas(element, 3);
        const QImage once = exported(element), thrice = exported(element, 3);
        EXPECT_LT(difference(seen, once), 0.002) << name;
        EXPECT_LT(difference(sharp, thrice), 0.002) << name << " at three times the size";
        pictures.push_back({title, seen});
        pictures.push_back({title + QStringLiteral(" exported"), once});
    }
    sheet("elements", 8, pictures);
}

} // namespace
