#include "Vantile/video/SubtitlesComponentView.h"

#include "Vantile/subtitles/model/SubtitleSegment.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

#include <algorithm>

using namespace Qt::StringLiterals;

SubtitlesComponentView::SubtitlesComponentView(const Ref<EditorPreviewModel>& model,
                                               const Ref<SubtitleSegment>& segment)
    : ComponentView(model)
    , segment(segment)
    , breakImageView(make<UIImageView>())
    , textLabel(make<UILabel>()) {
    breakImageView->setContentMode(UIViewContentMode::scaleAspectFit);
    breakImageView->setTintColor(UIColor::white());
    textLabel->setFont(UIFont::system(12, UIFontWeight::bold));
    textLabel->setTextColor(UIColor::white());
    textLabel->setTextAlignment(NSTextAlignment::center);
    textLabel->setNumberOfLines(2);
    textLabel->setAdjustsFontSizeToFitWidth(true);
    textLabel->setMinimumScaleFactor(0.75);
    body->addSubview(breakImageView);
    body->addSubview(textLabel);

    const auto watch = [&](const AnyProperty& property) {
        subscriptions.add(property.afterChange(weakly(this, [](SubtitlesComponentView& self) { self.update(); })));
    };
    watch(segment->substring);
    watch(segment->breakMode);
    watch(segment->supersize);
    watch(segment->emphasize);
    update();
}

void SubtitlesComponentView::setSelected(bool isSelected) {
    ComponentView::setSelected(isSelected);
    update();
}

void SubtitlesComponentView::update() {
    const auto words = segment.lock();
    if (!words) return;
    textLabel->setText(words->substring);
    breakImageView->setImage(words->supersize ? UIImage::named(u"subtitlesBrakeSupersizeIcon"_s)
                                              : icon(words->breakMode));
    const bool isStressed = words->emphasize;
    body->layer()->setBorderColor(isStressed ? UIColor::named(u"subtitlesEmphasizeColor"_s) : UIColor::white());
    body->layer()->setBorderWidth(isSelected() || isStressed ? 2 : 0);
    setNeedsLayout();
}

void SubtitlesComponentView::layoutSubviews() {
    constexpr double margin = 2, gap = 2, iconWidth = 14;
    ComponentView::layoutSubviews();
    const CGSize size = body->bounds().size;
    const double icon = breakImageView->image() ? iconWidth + gap : 0;
    const double room = std::max(size.width - 2 * margin - icon, 0.0);
    const double width = std::min(textLabel->intrinsicContentSize().width, room);
    const double x = (size.width - icon - width) / 2;
    breakImageView->setFrame({x, 0, iconWidth, size.height});
    textLabel->setFrame({x + icon, 0, width, size.height});
}
