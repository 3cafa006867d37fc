#include "Vantile/subtitles/tool/SubtitlesToolbarView.h"

#include "PellamComponents/CircleView.h"
#include "PellamFoundation/HexColors.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

SubtitlesToolbarView::SubtitlesToolbarView(const char* image, const char* title)
    : actionButton(make<UIButton>())
    , imageView(make<UIImageView>(UIImage::named(QString::fromLatin1(image))))
    , indicatorView(make<CircleView>())
    , titleLabel(make<UILabel>()) {
    const QString text = localized(QString::fromLatin1(title));
    actionButton->setAccessibilityLabel(text);
    actionButton->addTarget(this, &SubtitlesToolbarView::buttonPressed, UIControlEvents::touchUpInside);
    imageView->setContentMode(UIViewContentMode::center);
    indicatorView->setBackgroundColor(UIColor::named(u"premium_subtitles"_s));
    titleLabel->setText(text);
    titleLabel->setFont(UIFont::system(10, UIFont::Weight::medium));
    titleLabel->setTextColor(rgb(0x9B9B9B));
    titleLabel->setTextAlignment(NSTextAlignment::center);
    addSubview(actionButton);
    for (const Ref<UIView>& part : std::initializer_list<Ref<UIView>>{imageView, indicatorView, titleLabel}) {
        part->setUserInteractionEnabled(false);
        actionButton->addSubview(part);
    }
    setEnabled(false);
    setOn(false);
}

void SubtitlesToolbarView::setEnabled(bool isEnabled) {
    setUserInteractionEnabled(isEnabled);
    actionButton->setEnabled(isEnabled);
    for (const Ref<UIView>& part : std::initializer_list<Ref<UIView>>{imageView, titleLabel})
        part->setAlpha(isEnabled ? 1 : 0.5);
}

void SubtitlesToolbarView::setOn(bool isOn) {
    on = isOn;
    indicatorView->setAlpha(isOn ? 1 : 0);
}

void SubtitlesToolbarView::buttonPressed() {
    if (const auto handler = actionHandler) handler();
}

void SubtitlesToolbarView::layoutSubviews() {
    constexpr double dot = 3;
    const double width = bounds().width();
    actionButton->setFrame(bounds());
    imageView->setFrame({0, 4, width, 24});
    indicatorView->setFrame({(width - dot) / 2, 31, dot, dot});
    titleLabel->setFrame({0, 36, width, 12});
}
