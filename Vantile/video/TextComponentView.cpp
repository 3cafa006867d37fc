#include "Vantile/video/TextComponentView.h"

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/elementTitle.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double colorWidth = 3, margin = 8, gap = 6, pictureSide = 18, signSide = 12, loopHeight = 2;

UIColor light(double part = 1) {
    return UIColor::gray(1, 0.34 * part);
}

Ref<CAGradientLayer> fade(bool isAtEnd) {
    const auto layer = make<CAGradientLayer>();
    layer->setColors({light(), light(0)});
    layer->setStartPoint({isAtEnd ? 1.0 : 0.0, 0.5});
    layer->setEndPoint({isAtEnd ? 0.0 : 1.0, 0.5});
    return layer;
}

UIButtonConfiguration signButton() {
    UIButtonConfiguration look = UIButtonConfiguration::barIcon();
    look.contentInsets = {};
    look.minimumSize = {};
    return look;
}

Ref<UIImage> sign(const char* name) {
    return UIImage::system(QString::fromLatin1(name), {.pointSize = 9, .weight = UIImageSymbolWeight::semibold});
}

} // namespace

TextComponentView::TextComponentView(const Ref<EditorPreviewModel>& model)
    : ComponentView(model)
    , shade(make<UIView>())
    , animationInLayer(fade(false))
    , animationOutLayer(fade(true))
    , animationLoopView(make<UIView>())
    , titleView(make<UIView>())
    , imageView(make<UIImageView>())
    , label(make<UILabel>())
    , hiddenView(make<UIImageView>(sign("eye.slash")))
    , unlockButton(make<UIButton>(signButton())) {
    // White letters can be read on all colours.
    shade->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s).withAlphaComponent(0.6));
    shade->layer()->addSublayer(animationInLayer);
    shade->layer()->addSublayer(animationOutLayer);
    shade->setClipsToBounds(true);
    shade->setAutoresizingMask(UIViewAutoresizing::flexibleWidth);
    animationLoopView->setBackgroundColor(light());
    shade->addSubview(animationLoopView);
    body->addSubview(shade);

    imageView->setClipsToBounds(true);
    imageView->setTintColor(UIColor::white());
    imageView->layer()->setCornerRadius(3);
    label->setFont(UIFont::system(11, UIFontWeight::semibold));
    label->setTextColor(UIColor::white());
    hiddenView->setTintColor(UIColor::white());
    hiddenView->setContentMode(UIViewContentMode::center);
    unlockButton->setImage(sign("lock.fill"));
    unlockButton->setAccessibilityLabel(localized("menu.unlock_layer"));
    unlockButton->on(UIControlEvents::touchUpInside, [this] {
        if (const auto element = this->model.lock()) element->additionalInfo->isLocked = false;
    });
    for (const Ref<UIView>& part : std::initializer_list<Ref<UIView>>{imageView, label, hiddenView, unlockButton})
        titleView->addSubview(part);
    body->addSubview(titleView);
    follow();
    update();
}

void TextComponentView::follow() {
    const auto element = model.lock();
    const auto react = weakly(this, [](TextComponentView& self) { self.updateSoon(); });
    const auto reactAnew = weakly(this, [](TextComponentView& self) {
        self.follow();
        self.updateSoon();
    });
    subscriptions.clear();
    subscriptions.add(element->item.afterChange(reactAnew));
    subscriptions.add(element->additionalInfo.afterChange(reactAnew));
    subscriptions.add(element->realtimeFinalImage.afterChange(react));
    subscriptions.add(element->item->objectWillChange.sink(react));
    subscriptions.add(element->additionalInfo->objectWillChange.sink(react));
}

void TextComponentView::updateSoon() {
    if (std::exchange(isWaiting, true)) return;
    DispatchQueue::main().async(weakly(this, [](TextComponentView& self) {
        self.isWaiting = false;
        self.update();
    }));
}

void TextComponentView::update() {
    const auto element = model.lock();
    if (!element) return;
    const ItemAdditionalInfo& settings = *element->additionalInfo.get();
    const auto sticker = as<Sticker>(element->item.get());
    const bool isPhoto = sticker && sticker->kind() == StickerKind::photo;
    // A text is its own picture.
    imageView->setImage(settings.subtitles.get()        ? UIImage::named(u"subtitleComponentIcon"_s)
                        : as<Font>(element->item.get()) ? nullptr
                                                        : element->thumbnailFinalImage());
    imageView->setContentMode(isPhoto ? UIViewContentMode::scaleAspectFill : UIViewContentMode::scaleAspectFit);
    label->setText(elementTitle(*element));
    hiddenView->setHidden(!settings.isHidden);
    unlockButton->setHidden(!settings.isLocked);
    titleView->setAlpha(settings.isHidden ? 0.5 : 1);
    animationInLayer->setHidden(settings.animationIn == AnimationEffect::none);
    animationOutLayer->setHidden(settings.animationOut == AnimationEffect::none);
    animationLoopView->setHidden(settings.animationLoop == AnimationEffect::none);
    setNeedsLayout();
}

void TextComponentView::setSecondWidth(double width) {
    if (secondWidth == width) return;
    secondWidth = width;
    setNeedsLayout();
}

void TextComponentView::setOffset(double next) {
    if (std::max(offset, 0.0) != std::max(next, 0.0)) {
        offset = next;
        placeTitle();
    }
}

void TextComponentView::placeTitle() {
    titleView->setFrame({margin + std::max(offset, 0.0), 0, titleView->bounds().width(), body->bounds().height()});
}

void TextComponentView::layoutSubviews() {
    ComponentView::layoutSubviews();
    const auto element = model.lock();
    if (!element) return;
    const CGSize size = body->bounds().size;
    shade->setFrame({colorWidth, 0, std::max(size.width - colorWidth, 0.0), size.height});
    const CGSize shaded = shade->bounds().size;
    const double in = element->additionalInfo->animationInDuration * secondWidth;
    const double out = element->additionalInfo->animationOutDuration * secondWidth;
    animationInLayer->setFrame({-colorWidth, 0, in, size.height});
    animationOutLayer->setFrame({shaded.width - out, 0, out, size.height});
    animationLoopView->setFrame({0, size.height - loopHeight, shaded.width, loopHeight});

    const auto middle = [&](double side) { return (size.height - side) / 2; };
    double x = 0;
    if (imageView->image()) {
        imageView->setFrame({0, middle(pictureSide), pictureSide, pictureSide});
        x = pictureSide + gap;
    }
    double signs = 0;
    for (const Ref<UIView>& each : std::initializer_list<Ref<UIView>>{hiddenView, unlockButton})
        signs += each->isHidden() ? 0 : gap + signSide;
    const CGSize words = label->intrinsicContentSize();
    const double width = std::clamp(size.width - 1.5 * margin - x - signs, 0.0, words.width);
    label->setFrame({x, middle(words.height), width, words.height});
    x += width;
    for (const Ref<UIView>& each : std::initializer_list<Ref<UIView>>{hiddenView, unlockButton}) {
        if (each->isHidden()) continue;
        each->setFrame({x, 0, signSide + 2 * gap, size.height});
        x += gap + signSide;
    }
    titleView->setBounds({0, 0, x + gap, size.height});
    placeTitle();
}
