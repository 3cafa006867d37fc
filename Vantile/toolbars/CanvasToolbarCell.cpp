#include "Vantile/toolbars/CanvasToolbarCell.h"

#include "platform/ui/UILabel.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double height = 46, padding = 16;

Ref<UILabel> ratioLabelWith(const QString& title) {
    const auto label = make<UILabel>();
    label->setFont(UIFont::system(14, UIFont::Weight::bold));
    label->setTextAlignment(NSTextAlignment::center);
    label->setText(title);
    return label;
}

} // namespace

CanvasToolbarCell::CanvasToolbarCell()
    : ratioLabel(ratioLabelWith({})) {
    contentView()->layer()->setCornerRadius(height / 2);
    contentView()->addSubview(ratioLabel);
    updateLook();
}

CGSize CanvasToolbarCell::sizeFor(const QString& title) {
    return {std::ceil(ratioLabelWith(title)->intrinsicContentSize().width) + 2 * padding, height};
}

void CanvasToolbarCell::setTitle(const QString& title) {
    ratioLabel->setText(title);
}

void CanvasToolbarCell::setSelected(bool isSelected) {
    UICollectionViewCell::setSelected(isSelected);
    updateLook();
}

void CanvasToolbarCell::updateLook() {
    contentView()->setBackgroundColor(isSelected() ? UIColor::white()
                                                   : UIColor::named(u"toolbarItemBackgroundColor"_s));
    ratioLabel->setTextColor(isSelected() ? UIColor::black() : UIColor::named(u"label"_s));
}

void CanvasToolbarCell::layoutSubviews() {
    UICollectionViewCell::layoutSubviews();
    ratioLabel->setFrame(contentView()->bounds());
}
