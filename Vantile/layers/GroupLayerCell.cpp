#include "Vantile/layers/GroupLayerCell.h"

#include "PellamFoundation/Transforms.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double arrowSide = 18, beforePicture = 30;

} // namespace

GroupLayerCell::GroupLayerCell()
    : expandedGroupImageView(make<UIImageView>())
    , linkButton(addSwitch("link", "link", [this] {
        const Ref<GroupAdditionalInfo> settings = folder->additionalInfo;
        settings->isModelsLinked = !settings->isModelsLinked;
    })) {
    expandedGroupImageView->setTintColor(UIColor::named(u"secondaryLabel"_s));
    expandedGroupImageView->setContentMode(UIViewContentMode::center);
    contentView()->addSubview(expandedGroupImageView);
}

void GroupLayerCell::show(const Ref<EditorGroupModel>& next) {
    folder = next;
    setLevel(0);
    if (folder->additionalInfo->isExpanded && !folder->tree->empty()) hideLine();
    follow({folder, folder->additionalInfo.get()});
}

Ref<BaseAdditionalInfo> GroupLayerCell::settings() const {
    return folder ? folder->additionalInfo.get() : nullptr;
}

void GroupLayerCell::update() {
    const GroupAdditionalInfo& settings = *folder->additionalInfo.get();
    titleLabel->setText(folder->title);
    showPicture(UIImage::system(u"folder.fill"_s), Fit::whole, 0);
    expandedGroupImageView->setImage(UIImage::system(settings.isExpanded ? u"chevron.down"_s : u"chevron.right"_s,
                                                     symbolBox(20, UIImageSymbolWeight::bold)));
    linkButton->setSelected(settings.isModelsLinked);
    lockButton->setSelected(folder->isLocked);
    hideButton->setSelected(folder->isHidden);
    contentView()->setAlpha(folder->isHidden ? 0.5 : 1);
    const auto turned = decomposed(folder->transform).rotation;
    std::vector<SmallToolbarType::Kind> signs;
    if (settings.shadowEnabled) signs.push_back(SmallToolbarType::shadow);
    if (settings.alpha != 1) signs.push_back(SmallToolbarType::opacity);
    if (turned[0] != 0 || turned[1] != 0) signs.push_back(SmallToolbarType::rotate);
    showInfo(signs);
    showMask(settings);
}

void GroupLayerCell::layoutSubviews() {
    LayerRow::layoutSubviews();
    expandedGroupImageView->setFrame({pictureX() - beforePicture, (lineHeight - arrowSide) / 2, arrowSide, arrowSide});
    placeSwitch(*linkButton, 2);
}

// All that the folder holds goes with it.
void GroupLayerCell::toggleLocked() {
    folder->setLocked(!folder->isLocked);
}

void GroupLayerCell::toggleHidden() {
    folder->setHidden(!folder->isHidden);
}
