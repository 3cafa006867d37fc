#include "Vantile/layers/LayerRow.h"

#include "PellamFoundation/HexColors.h"
#include "PellamFoundation/Images.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/items/BaseAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/symbolBox.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double maskSide = 32, radius = 8, indent = 30;
constexpr double infoSide = 13, infoGap = 6, infoTop = 31, switchSide = 44;

// In a narrow column all is a little smaller and closer, so that names keep their room.
struct Measures {
    double pictureLeft;
    double pictureSide;
    double gap;
    double letters;
    double switchEnd; // from the middle of the last one to the end of the row
    double switchStep;
};
const Measures& measures(const UIView& row) {
    constexpr double narrow = 300;
    static constexpr Measures wide{46, 36, 10, 15, 24, 44}, inColumn{36, 30, 8, 13, 20, 30};
    return row.bounds().width() < narrow ? inColumn : wide;
}

// Behind pictures.
const UIColor pale = UIColor::gray(1, 0.08);

UIColor resting() {
    return UIColor::named(u"secondaryLabel"_s).withAlphaComponent(0.62);
}

} // namespace

LayerRow::LayerRow()
    : titleLabel(make<UILabel>())
    , lockButton(addSwitch("lock.open", "lock.fill", [this] { toggleLocked(); }))
    , hideButton(addSwitch("eye", "eye.slash", [this] { toggleHidden(); }))
    , ground(make<UIView>())
    , imageView(make<UIImageView>())
    , maskImageView(make<UIImageView>())
    , maskTitleLabel(make<UILabel>())
    , editMaskButton(addSwitch("", "",
                               [this] {
                                   if (editMaskHandler) editMaskHandler();
                               }))
    , hideMaskButton(addSwitch("eye", "eye.slash",
                               [this] {
                                   const Ref<BaseAdditionalInfo> now = settings();
                                   if (now) now->maskIsHidden = !now->maskIsHidden;
                               }))
    , hook(make<CAShapeLayer>()) {
    setSelectionStyle(SelectionStyle::none);
    setHandleHeight(lineHeight);
    ground->setUserInteractionEnabled(false);
    ground->layer()->setCornerRadius(6);
    ground->layer()->setMaskedCorners(CornerMask::topLeft | CornerMask::bottomLeft);
    for (const Ref<UIImageView>& view : {imageView, maskImageView}) {
        view->setBackgroundColor(pale);
        view->setClipsToBounds(true);
        view->setTintColor(UIColor::white());
        view->layer()->setCornerRadius(radius);
    }
    titleLabel->setTextColor(UIColor::named(u"label"_s));
    maskTitleLabel->setTextColor(UIColor::named(u"secondaryLabel"_s));
    maskTitleLabel->setFont(UIFont::system(13));
    editMaskButton->setImage(
        UIImage::named(u"smallToolbarMask"_s)->withRenderingMode(UIImageRenderingMode::alwaysTemplate));
    editMaskButton->setAccessibilityLabel(localized("viewer.fonts_mask"));
    hook->setFillColor(UIColor::clear());
    hook->setStrokeColor(UIColor::gray(1, 0.24));
    contentView()->insertSubview(ground, 0);
    contentView()->layer()->addSublayer(hook);
    for (const Ref<UIView>& view : std::vector<Ref<UIView>>{imageView, titleLabel, maskImageView, maskTitleLabel})
        contentView()->addSubview(view);
    showState();
}

Ref<UIButton> makeLayerSwitch(const char* off, const char* on) {
    UIButtonConfiguration look = UIButtonConfiguration::barIcon();
    look.foregroundColor = resting();
    look.selectedForegroundColor = UIColor::named(u"systemYellow"_s);
    look.minimumSize = {switchSide, switchSide};
    const auto button = make<UIButton>(look);
    const QString name = QString::fromLatin1(off);
    if (!name.isEmpty()) {
        button->setImage(UIImage::system(name, symbolBox(20)));
        button->setImage(UIImage::system(QString::fromLatin1(on), symbolBox(20)), UIControlState::selected);
        button->setAccessibilityLabel(name);
    }
    return button;
}

Ref<UIButton> LayerRow::addSwitch(const char* off, const char* on, std::function<void()> pressed) {
    const auto button = makeLayerSwitch(off, on);
    button->on(UIControlEvents::touchUpInside, std::move(pressed));
    contentView()->addSubview(button);
    return button;
}

void LayerRow::follow(const std::vector<Ref<ObservableObject>>& objects) {
    subscriptions = {};
    for (const Ref<ObservableObject>& object : objects)
        subscriptions.add(object->objectWillChange.sink(weakly(this, [](LayerRow& self) { self.updateSoon(); })));
    update();
}

void LayerRow::updateSoon() {
    if (std::exchange(isWaiting, true)) return;
    DispatchQueue::main().async(weakly(this, [](LayerRow& self) {
        self.isWaiting = false;
        if (self.settings()) self.update();
    }));
}

void LayerRow::prepareForReuse() {
    subscriptions = {};
    isFocused = isDestination = false;
    showState();
}

void LayerRow::setFocused(bool next) {
    isFocused = next;
    showState();
}

void LayerRow::setIsDestination(bool next) {
    isDestination = next;
    showState();
}

void LayerRow::showState() {
    const UIColor chosen = rgba(0xC4C4C420);
    const UIColor shade = UIColor::named(u"layerViewGroupContentColor"_s);
    setBackgroundColor(isDestination             ? UIColor::named(u"layerViewDestinationColor"_s)
                       : isFocused && level == 0 ? chosen
                                                 : UIColor::clear());
    ground->setBackgroundColor(level == 0 ? UIColor::clear() : isFocused ? chosen : shade);
    titleLabel->setFont(
        UIFont::system(measures(*this).letters, isFocused ? UIFontWeight::semibold : UIFontWeight::regular));
}

void LayerRow::setLevel(int next) {
    level = next;
    hasLine = level == 0;
    showState();
    setNeedsLayout();
}

void LayerRow::hideLine() {
    hasLine = false;
    setNeedsLayout();
}

void LayerRow::showPicture(const Ref<UIImage>& picture, Fit fit, double cornerRadius) {
    constexpr double light = 0.7;
    imageView->setImage(picture);
    imageView->setBackgroundColor(isLostOnDark(picture) ? UIColor::gray(light, 1) : pale);
    const double pictureSide = measures(*this).pictureSide;
    imageView->layer()->setCornerRadius(std::max(radius, cornerRadius * pictureSide));
    const bool isSmall = !picture || picture->size().width < pictureSide;
    imageView->setContentMode(fit == Fit::fill ? UIViewContentMode::scaleAspectFill
                              : isSmall        ? UIViewContentMode::center
                                               : UIViewContentMode::scaleAspectFit);
}

void LayerRow::showInfo(const std::vector<SmallToolbarType::Kind>& signs) {
    for (const Ref<UIImageView>& old : std::exchange(infoViews, {}))
        old->removeFromSuperview();
    for (const SmallToolbarType::Kind sign : signs) {
        const auto view =
            make<UIImageView>(SmallToolbarType(sign).image()->withRenderingMode(UIImageRenderingMode::alwaysTemplate));
        view->setTintColor(UIColor::named(u"secondaryLabel"_s));
        view->setContentMode(UIViewContentMode::scaleAspectFit);
        contentView()->addSubview(view);
        infoViews.push_back(view);
    }
    setNeedsLayout();
}

void LayerRow::showMask(const BaseAdditionalInfo& settings) {
    const Ref<Sticker> mask = settings.mask;
    for (const Ref<UIView>& view :
         std::vector<Ref<UIView>>{maskImageView, maskTitleLabel, editMaskButton, hideMaskButton})
        view->setHidden(!mask);
    hook->setHidden(!mask);
    hideMaskButton->setSelected(settings.maskIsHidden);
    if (mask) {
        const Ref<UIImage>& picture = mask->thumbnailImage();
        if (picture) maskImageView->setImage(picture->withRenderingMode(UIImageRenderingMode::alwaysTemplate));
        maskImageView->setContentMode(UIViewContentMode::scaleAspectFit);
        const Ref<StickerPackModel> pack = mask->sticker.get() ? mask->sticker.get()->pack.lock() : nullptr;
        maskTitleLabel->setText(pack ? pack->localizedName() : localized("viewer.fonts_mask"));
    }
    if (std::exchange(hasMask, mask != nullptr) != (mask != nullptr) && heightChanged) heightChanged();
    setNeedsLayout();
}

double LayerRow::pictureX() const {
    return measures(*this).pictureLeft + indent * (isFolder() ? 1 : level) - shift();
}

double LayerRow::switchX(int place) const {
    const Measures& row = measures(*this);
    return bounds().width() - row.switchEnd - place * row.switchStep;
}

void LayerRow::placeSwitch(UIButton& button, int place, double line) const {
    const double width = std::min(switchSide, measures(*this).switchStep);
    button.setFrame(
        {switchX(place) - shift() - width / 2, line * lineHeight + (lineHeight - switchSide) / 2, width, switchSide});
}

void LayerRow::layoutSubviews() {
    UITableViewCell::layoutSubviews();
    showState();
    const auto [pictureLeft, pictureSide, gap, letters, switchEnd, switchStep] = measures(*this);
    setSeparatorInset({0, hasLine ? pictureLeft - shift() : bounds().width(), 0, 0});
    const CGSize size = contentView()->bounds().size;
    const double left = pictureX(), textX = left + pictureSide + gap;
    const auto widthUpTo = [&](int place, double x) {
        return std::max(switchX(place) - shift() - std::min(switchSide, switchStep) / 2 - x, 0.0);
    };
    // Folders have one more.
    const double textWidth = widthUpTo(isFolder() ? 2 : 1, textX);
    ground->setFrame({left - gap, 3, size.width - left + gap, size.height - 6});
    imageView->setFrame({left, (lineHeight - pictureSide) / 2, pictureSide, pictureSide});
    titleLabel->setFrame({textX, infoViews.empty() ? (lineHeight - 20) / 2 : 9, textWidth, 20});
    double x = textX;
    for (const Ref<UIImageView>& view : infoViews) {
        view->setFrame({x, infoTop, infoSide, infoSide});
        view->setHidden(x + infoSide > textX + textWidth);
        x += infoSide + infoGap;
    }
    placeSwitch(*lockButton, 1);
    placeSwitch(*hideButton, 0);

    const double middle = lineHeight * 1.5, maskX = left + 40;
    maskImageView->setFrame({maskX, middle - maskSide / 2, maskSide, maskSide});
    const double maskTextX = maskX + maskSide + gap;
    maskTitleLabel->setFrame({maskTextX, middle - 10, widthUpTo(1, maskTextX), 20});
    placeSwitch(*editMaskButton, 1, 1);
    placeSwitch(*hideMaskButton, 0, 1);
    CGPath path;
    const double from = left + pictureSide / 2, bend = 8;
    path.move({from, (lineHeight + pictureSide) / 2 + 3});
    path.addLine({from, middle - bend});
    path.addQuadCurve({from + bend, middle}, {from, middle});
    path.addLine({maskX - gap, middle});
    hook->setPath(path);
}
