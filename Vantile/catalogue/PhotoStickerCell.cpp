#include "Vantile/catalogue/PhotoStickerCell.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

PhotoStickerCell::PhotoStickerCell()
    : imageView(make<UIImageView>())
    , symbolView(make<UIImageView>())
    , titleLabel(make<UILabel>()) {
    layer()->setCornerRadius(16);
    setClipsToBounds(true);
    setBackgroundColor(UIColor::named(u"toolbarItemBackgroundColor"_s));
    imageView->setContentMode(UIViewContentMode::scaleAspectFill);
    symbolView->setContentMode(UIViewContentMode::scaleAspectFit);
    titleLabel->setFont(UIFont::system(15, UIFont::Weight::semibold));
    for (const Ref<UIView>& view : {Ref<UIView>(imageView), Ref<UIView>(symbolView), Ref<UIView>(titleLabel)})
        contentView()->addSubview(view);
}

void PhotoStickerCell::show(const Ref<UIImage>& picture, const QString& title, const Ref<UIImage>& symbol,
                            const UIColor& color) {
    imageView->setImage(picture);
    // The person's own picture may have any colour beneath the words.
    imageView->setAlpha(symbol ? 1 : 0.4);
    symbolView->setImage(symbol);
    symbolView->setTintColor(color);
    titleLabel->setText(title);
    titleLabel->setTextColor(color);
    setAccessibilityLabel(title);
    setNeedsLayout();
}

void PhotoStickerCell::layoutSubviews() {
    constexpr double symbolSide = 22, gap = 8, drawnSide = 24;
    const CGSize size = bounds().size;
    imageView->setFrame(bounds());
    const CGSize text = titleLabel->intrinsicContentSize();
    const double symbolRoom = symbolView->image() ? symbolSide + gap : 0;
    const double left = (size.width - symbolRoom - text.width) / 2;
    if (const auto& symbol = symbolView->image()) {
        const double width = symbol->size().width * symbolSide / drawnSide;
        symbolView->setFrame({left + (symbolSide - width) / 2, (size.height - symbolSide) / 2, width, symbolSide});
    }
    titleLabel->setFrame({left + symbolRoom, (size.height - text.height) / 2, text.width, text.height});
}
