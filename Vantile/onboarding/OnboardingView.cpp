/*
 * Stacks a picture above a title and a subtitle, with the words in a band of fixed height at the
 * bottom and the picture in the room that is left.
 */
#include "Vantile/onboarding/OnboardingView.h"

#include "OrvaneKit/StyleObject.h"

OnboardingView::OnboardingView()
    : imageView(make<UIImageView>())
    , titleLabel(make<UILabel>())
    , subtitleLabel(make<UILabel>()) {
    constexpr double margin = 32, top = 64, words = 104;
    style(subtitleLabel).systemFont(17, UIFont::Weight::regular).textColor(UIColor::white()).numberOfLines(2);
    style(titleLabel).systemFont(28, UIFont::Weight::bold).textColor(UIColor::white()).adjustsFontSizeToFitWidth(true);
    style(imageView).contentMode(UIViewContentMode::scaleAspectFit);
    for (const Ref<UIView>& part : std::vector<Ref<UIView>>{imageView, titleLabel, subtitleLabel}) {
        part->pin(Anchor::left, margin);
        part->pin(Anchor::right, -margin);
        addSubview(part);
    }
    for (const auto& label : {titleLabel, subtitleLabel})
        label->setTextAlignment(NSTextAlignment::center);
    imageView->pin(Anchor::top, top);
    // Ends 104 + 24 = 128 above the bottom. In a view 700 high the picture reaches from 64 to 572
    // and the title begins at 596.
    imageView->pin(Anchor::bottom, -words - 24);
    // Hung from its top, so a second line in the subtitle doesn't move the title.
    titleLabel->pin(Anchor::top, *this, Anchor::bottom, -words);
    subtitleLabel->pin(Anchor::top, *titleLabel, Anchor::bottom, 12);
}
