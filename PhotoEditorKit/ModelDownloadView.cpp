/*
 * Shows a card with a title, a status line and either a progress bar or a button. The three public
 * show methods choose the words and pass them to the private show, where an empty action means
 * that work is under way. Prompt and failure share one button and one onAction, so the owner has
 * to know which of them a tap answers.
 */
#include "PhotoEditorKit/ModelDownloadView.h"

#include "OrvaneKit/Callback.h"
#include "PhotoEditorKit/photoEditorText.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIProgressView.h"
#include "platform/ui/UIStackView.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 16, cornerRadius = 24, progressWidth = 200;

Ref<UILabel> line(double size, UIFont::Weight weight, const UIColor& color) {
    const auto label = make<UILabel>();
    label->setFont(UIFont::system(size, weight));
    label->setTextColor(color);
    label->setTextAlignment(NSTextAlignment::center);
    return label;
}

} // namespace

ModelDownloadView::ModelDownloadView()
    : status(line(12, UIFont::Weight::regular, UIColor::named(u"secondaryLabel"_s)))
    , progress(make<UIProgressView>())
    , button(make<UIButton>(UIButtonConfiguration::quiet().small())) {
    const auto card = make<UIView>();
    card->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    card->layer()->setCornerRadius(cornerRadius);
    card->pinToEdges({0, margin, 0, margin});
    addSubview(card);

    const auto title = line(15, UIFont::Weight::semibold, UIColor::white());
    title->setText(photoEditorText(u"Object Eraser"_s));
    progress->pin(Anchor::width, progressWidth);
    // onAction is read at the tap, not here, so it can be set or replaced after the view was made.
    button->on(UIControlEvents::touchUpInside, [this] { tell(onAction); });
    const auto lines = make<UIStackView>(std::vector<Ref<UIView>>{title, status, progress, button});
    lines->setAxis(UIStackView::Axis::vertical);
    lines->setAlignment(UIStackView::Alignment::center);
    lines->setSpacing(8);
    lines->pin(Anchor::centerX);
    lines->pin(Anchor::centerY);
    card->addSubview(lines);
}

void ModelDownloadView::show(const QString& text, const QString& action) {
    status->setText(text);
    button->setTitle(action);
    // Button and bar exclude each other: a title such as the one for retrying shows the button and
    // hides the bar, and an empty one does the opposite.
    button->setHidden(action.isEmpty());
    progress->setHidden(!action.isEmpty());
}

void ModelDownloadView::showPrompt(int megabytes) {
    show(format(photoEditorText(u"Removes objects from your photo · %d MB"_s), {megabytes}),
         localized("button.download"));
}

void ModelDownloadView::showProgress(double part) {
    progress->setProgress(part);
    // The percentage is cut off, not rounded: 0.999 gives 99, so 100 appears only once the part
    // reaches 1. The empty action keeps the bar visible.
    show(format(photoEditorText(u"Downloading… %d%%"_s), {int(part * 100)}), {});
}

void ModelDownloadView::showFailure() {
    show(photoEditorText(u"Download failed. Check your connection."_s), localized("common.retry_button"));
}
