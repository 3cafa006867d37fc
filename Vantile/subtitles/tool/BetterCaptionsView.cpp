#include "Vantile/subtitles/tool/BetterCaptionsView.h"

#include "Vantile/subtitles/tool/CaptionModel.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

BetterCaptionsView::BetterCaptionsView(const Ref<CaptionModel>& model)
    : model(model)
    , note(make<UILabel>())
    , button(make<UIButton>(UIButtonConfiguration::plain())) {
    note->setFont(UIFont::system(12));
    note->setTextColor(UIColor::named(u"secondaryLabel"_s));
    note->setNumberOfLines(2);
    note->setAdjustsFontSizeToFitWidth(true);
    note->setMinimumScaleFactor(0.7);
    button->addTarget(this, &BetterCaptionsView::pressed, UIControlEvents::touchUpInside);
    addSubview(note);
    addSubview(button);
    const auto follow = weakly(this, [](BetterCaptionsView& self) { self.update(); });
    subscriptions.add(model->progress.afterChange(follow));
    subscriptions.add(model->failure.afterChange(follow));
    update();
}

BetterCaptionsView::~BetterCaptionsView() = default;

void BetterCaptionsView::update() {
    const std::optional<double> progress = model->progress;
    setHidden(!progress && !model->isWanted());
    note->setText(progress ? format(localized("captions.model_arriving"), {int(*progress * 100)})
                           : model->failure.get());
    const bool isOffer = note->text().isEmpty();
    note->setHidden(isOffer);
    button->setTitle(localized(isOffer    ? u"captions.better"_s
                               : progress ? u"common.cancel_button"_s
                                          : u"common.retry_button"_s));
    setNeedsLayout();
}

void BetterCaptionsView::pressed() {
    model->progress.get() ? model->cancel() : model->fetch();
}

void BetterCaptionsView::layoutSubviews() {
    const CGSize size = bounds().size;
    const double wanted = button->intrinsicContentSize().width;
    const double width = note->isHidden() ? size.width : std::min(wanted, size.width / 2);
    button->setFrame({size.width - width, 0, width, size.height});
    note->setFrame({0, 0, size.width - width - 8, size.height});
}
