#include "Vantile/layers/VideoLayerCell.h"

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/layers/LayerRow.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

VideoLayerCell::VideoLayerCell()
    : titleLabel(make<UILabel>())
    , filmstrip(make<AssetVideoScrollView>())
    , lockButton(makeLayerSwitch("lock.open", "lock.fill")) {
    setSelectionStyle(SelectionStyle::none);
    constexpr UIImageSymbolConfiguration small{.pointSize = 13};
    lockButton->setImage(UIImage::system(u"lock.open"_s, small));
    lockButton->setImage(UIImage::system(u"lock.fill"_s, small), UIControlState::selected);
    titleLabel->setFont(UIFont::system(13, UIFontWeight::semibold));
    titleLabel->setTextColor(UIColor::named(u"label"_s));
    filmstrip->setUserInteractionEnabled(false);
    filmstrip->layer()->setCornerRadius(4);
    filmstrip->setClipsToBounds(true);
    lockButton->on(UIControlEvents::touchUpInside, [this] {
        const Ref<EditorPreviewModel> film = model.lock();
        if (!film) return;
        const Ref<ItemAdditionalInfo> settings = film->additionalInfo;
        settings->isLocked = !settings->isLocked;
    });
    for (const Ref<UIView>& view : std::vector<Ref<UIView>>{titleLabel, filmstrip, lockButton})
        contentView()->addSubview(view);
}

void VideoLayerCell::configure(const Ref<EditorPreviewModel>& film, Clips shown, const QString& title) {
    model = film;
    clips = std::move(shown);
    appliedWidth = 0;
    titleLabel->setText(title);
    isLocked = film->additionalInfo->isLocked.sink([this](bool isOn) { lockButton->setSelected(isOn); });
    setNeedsLayout();
}

void VideoLayerCell::prepareForReuse() {
    isLocked = {};
    appliedWidth = 0;
}

void VideoLayerCell::layoutSubviews() {
    constexpr double margin = 12, top = 5, titleHeight = 14, stripHeight = 28, lockSide = 24;
    UITableViewCell::layoutSubviews();
    const double width = std::max(contentView()->bounds().width() - 2 * margin, 0.0);
    const double middle = top + titleHeight / 2, touched = lockButton->intrinsicContentSize().height;
    titleLabel->setFrame({margin, top, std::max(width - lockSide, 0.0), titleHeight});
    filmstrip->setFrame({margin, top + titleHeight + 3, width, stripHeight});
    lockButton->setFrame({margin + width - (lockSide + touched) / 2, middle - touched / 2, touched, touched});
    if (width == 0 || clips.empty() || width == appliedWidth) return;
    appliedWidth = width;
    filmstrip->setSegments(clips, width);
}
