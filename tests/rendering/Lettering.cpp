/*
 * Sets up a fresh catalogue of items and a maker of text pictures in the places that the program
 * shares. The constructor puts them in and the destructor takes them out, so fonts and pictures
 * are to be had while the fixture lives.
 */
#include "tests/rendering/Lettering.h"

#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/document/ElementImages.h"
#include "Vantile/items/Font.h"
#include "Vantile/rendering/TextPictures.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

Lettering::Lettering() {
    ItemsManager::replaceShared(make<ItemsManager>());
    ElementPictures::install(std::make_shared<TextPictures>());
}

Lettering::~Lettering() {
    ElementPictures::install(nullptr);
    ItemsManager::replaceShared(nullptr);
}

Ref<Font> Lettering::font(const char* id, const std::optional<Gradient>& tint) {
    return make<Font>(as<FontModel>(ItemsManager::shared()->item(QString::fromUtf8(id))), tint);
}

Ref<ItemAdditionalInfo> Lettering::text(const QString& words) {
    auto settings = make<ItemAdditionalInfo>();
    settings->currentText = words;
    return settings;
}

QImage Lettering::picture(const Ref<Font>& font, const Ref<ItemAdditionalInfo>& settings, double scale) {
    // The global function returns the work as a function, which the second pair of brackets runs
    // at once.
    const auto image = ::picture(font, settings, scale)();
    return image ? image->cgImage()->pixels() : QImage();
}
