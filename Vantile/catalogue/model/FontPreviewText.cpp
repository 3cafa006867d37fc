#include "Vantile/catalogue/model/FontPreviewText.h"

#include "Vantile/catalogue/model/RenderedItemImageCache.h"

namespace {

QString& current() {
    static QString text;
    return text;
}

} // namespace

const QString& fontPreviewText() {
    return current();
}

void setFontPreviewText(const QString& text) {
    if (std::exchange(current(), text) != text) renderedItemImageCache().removeAllObjects();
}
