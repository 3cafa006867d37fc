#include "Vantile/catalogue/EmptyListView.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

namespace {

Ref<UILabel> line(const char* key, const UIFont& font, const UIColor& color) {
    const auto label = make<UILabel>();
    label->setText(localized(QString::fromLatin1(key)));
    label->setFont(font);
    label->setTextColor(color);
    label->setTextAlignment(NSTextAlignment::center);
    return label;
}

} // namespace

EmptyListView::EmptyListView()
    : symbolView(make<UIImageView>(UIImage::system(u"magnifyingglass"_s)))
    , titleLabel(line("fontList.empty_title", UIFont::system(17, UIFontWeight::semibold), UIColor::named(u"label"_s)))
    , subtitleLabel(line("fontList.empty_subtitle", UIFont::system(15), UIColor::named(u"secondaryLabel"_s))) {
    setUserInteractionEnabled(false);
    symbolView->setTintColor(UIColor::named(u"secondaryLabel"_s));
    symbolView->setContentMode(UIViewContentMode::scaleAspectFit);
    for (const Ref<UIView>& view : {Ref<UIView>(symbolView), Ref<UIView>(titleLabel), Ref<UIView>(subtitleLabel)})
        addSubview(view);
}

void EmptyListView::layoutSubviews() {
    constexpr double top = 56, symbol = 32, gap = 12, title = 22, subtitle = 20;
    const CGRect room = bounds().inset(safeAreaInsets());
    symbolView->setFrame({room.midX() - symbol / 2, room.minY() + top, symbol, symbol});
    titleLabel->setFrame({room.minX(), symbolView->frame().maxY() + gap, room.width(), title});
    subtitleLabel->setFrame({room.minX(), titleLabel->frame().maxY() + 4, room.width(), subtitle});
}
