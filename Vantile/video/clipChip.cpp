#include "Vantile/video/clipChip.h"

#include "composition/ClipTransitionType.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIScreen.h"

using namespace Qt::StringLiterals;

namespace {

class ClipChip final : public UIButton {
public:
    using UIButton::UIButton;

private:
    // Beside the circle, a mouse takes hold of the clip that it sees.
    bool pointInside(CGPoint point) const override {
        return UIScreen::main().isWide() ? bounds().contains(point) : UIButton::pointInside(point);
    }
};

} // namespace

Ref<UIButton> clipChip(ClipTransitionType transition) {
    constexpr double size = 26;
    const auto chip = make<ClipChip>(CGRect(0, 0, size, size));
    chip->setBackgroundColor(transition == ClipTransitionType::none ? UIColor::white()
                                                                    : UIColor::named(u"premium_subtitles"_s));
    chip->setTintColor(UIColor::black());
    chip->layer()->setCornerRadius(size / 2);
    chip->setImage(UIImage::system(iconName(transition), {.pointSize = 10, .weight = UIImageSymbolWeight::bold}));
    chip->setAccessibilityLabel(localized("video.transitions"));
    return chip;
}

void markChip(UIButton& chip, bool isMarked) {
    const UIColor lamp = UIColor::named(u"premium_subtitles"_s);
    chip.layer()->setBorderColor(chip.backgroundColor() == lamp ? UIColor::white() : lamp);
    chip.layer()->setBorderWidth(isMarked ? 3 : 0);
    chip.setTransform(isMarked ? CGAffineTransform::scale(1.25, 1.25) : CGAffineTransform());
}
