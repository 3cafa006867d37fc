#include "Vantile/stickers/SymbolStickerView.h"

#include "OrvaneKit/Controllers.h"
#include "Vantile/imports/temporaryPicture.h"
#include "Vantile/stickers/SymbolPickerView.h"
#include "Vantile/stickers/SymbolSticker.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UIViewController.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double pictureSide = 120, buttonGap = 12;

} // namespace

std::optional<StickerURL> makeSymbolSticker(const SymbolStickerID& symbol) {
    const auto file = temporaryPicture(renderSymbolStickerImage(symbol.id, symbol.weight));
    return file ? std::optional(StickerURL{.url = *file, .symbolID = symbol}) : std::nullopt;
}

SymbolStickerView::SymbolStickerView()
    : ToolbarView(CGRect(0, 0, 100, 100))
    , imageView(make<UIImageView>())
    , editButton(make<UIButton>(UIButtonConfiguration::quiet()))
    , weightButton(make<UIButton>(UIButtonConfiguration::panelIcon())) {
    imageView->setTintColor(UIColor::white());
    imageView->setContentMode(UIViewContentMode::scaleAspectFit);
    editButton->setTitle(localized("viewer.symbolChoose"));
    editButton->on(UIControlEvents::touchUpInside,
                   weakly(this, [](SymbolStickerView& self) { self.showSymbolPicker(); }));
    for (const Ref<UIView>& view : {Ref<UIView>(imageView), Ref<UIView>(editButton), Ref<UIView>(weightButton)})
        addSubview(view);
    showSymbol();
}

void SymbolStickerView::layoutSubviews() {
    const CGRect room = bounds().inset(safeAreaInsets());
    const CGSize edit = editButton->intrinsicContentSize();
    const bool hasOwnButton = weightButton->superview() == this;
    const double rowWidth = edit.width + (hasOwnButton ? buttonGap + edit.height : 0);
    const double top = room.minY() + std::max(0.0, (room.height() - pictureSide - 24 - edit.height) / 2);
    imageView->setFrame({room.midX() - pictureSide / 2, top, pictureSide, pictureSide});
    editButton->setFrame({room.midX() - rowWidth / 2, top + pictureSide + 24, edit.width, edit.height});
    if (hasOwnButton)
        weightButton->setFrame(
            {editButton->frame().maxX() + buttonGap, editButton->frame().minY(), edit.height, edit.height});
}

void SymbolStickerView::setSymbol(const QString& name, UIImageSymbolWeight weight) {
    symbol = {name, weight};
    showSymbol();
}

void SymbolStickerView::setWeightButton(const Ref<UIButton>& button) {
    if (weightButton == button) return;
    if (weightButton->superview() == this) weightButton->removeFromSuperview();
    weightButton = button;
    refreshWeightMenu();
    setNeedsLayout();
}

void SymbolStickerView::showSymbol() {
    refreshWeightMenu();
    imageView->setImage(UIImage::system(symbol.id, {pictureSide, symbol.weight}));
}

void SymbolStickerView::refreshWeightMenu() {
    UIMenuElements weights;
    for (int number = int(UIImageSymbolWeight::black); number >= int(UIImageSymbolWeight::ultraLight); --number) {
        const auto weight = UIImageSymbolWeight(number);
        const auto choice = make<UIAction>(title(weight), nullptr, weakly(this, [weight](SymbolStickerView& self) {
                                               self.symbol.weight = weight;
                                               self.regenerateSticker();
                                           }));
        choice->isOn = weight == symbol.weight;
        weights.push_back(choice);
    }
    weightButton->setMenu(make<UIMenu>(localized("viewer.symbolWeightTitle"), nullptr, weights));
    weightButton->setImage(UIImage::system(u"lineweight"_s, symbolBox(20, symbol.weight)));
    weightButton->setAccessibilityLabel(localized("viewer.symbolWeightTitle"));
}

void SymbolStickerView::showSymbolPicker() {
    const Ref<UIViewController> top = topController();
    if (!top) return;
    const auto picked = weakly(this, [](SymbolStickerView& self, const QString& name) {
        self.symbol.id = name;
        self.regenerateSticker();
    });
    top->present(makeSymbolPicker({symbol.id, picked}), true);
}

void SymbolStickerView::regenerateSticker() {
    showSymbol();
    const auto sticker = makeSymbolSticker(symbol);
    if (sticker && symbolChanged) symbolChanged(*sticker);
}
