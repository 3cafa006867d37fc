#include "Vantile/video/clipChip.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/items/VideoItem.h"
#include "composition/ClipTransitionType.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIScreen.h"

#include <algorithm>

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

void fitChips(std::vector<Ref<UIButton>>& chips, const EditorModel& page,
              const std::function<void(int joint)>& tapped) {
    const std::size_t joints = std::max<std::size_t>(page.videoClips.size(), 1) - 1;
    for (; chips.size() > joints; chips.pop_back())
        chips.back()->removeFromSuperview();
    while (chips.size() < joints) {
        constexpr double size = 26;
        const auto chip = make<ClipChip>(CGRect(0, 0, size, size));
        chip->setTintColor(UIColor::black());
        chip->layer()->setCornerRadius(size / 2);
        chip->setAccessibilityLabel(localized("video.transitions"));
        chip->on(UIControlEvents::touchUpInside, [tapped, joint = int(chips.size())] { tapped(joint); });
        chips.push_back(chip);
    }
    for (std::size_t joint = 0; joint < joints; ++joint) {
        const ClipTransitionType transition = page.videoClips[joint]->transitionAfter;
        const bool isNone = transition == ClipTransitionType::none;
        chips[joint]->setBackgroundColor(isNone ? UIColor::white() : UIColor::named(u"premium_subtitles"_s));
        chips[joint]->setImage(
            UIImage::system(iconName(transition), {.pointSize = 10, .weight = UIImageSymbolWeight::bold}));
    }
}

void markChip(UIButton& chip, bool isMarked) {
    const UIColor lamp = UIColor::named(u"premium_subtitles"_s);
    chip.layer()->setBorderColor(chip.backgroundColor() == lamp ? UIColor::white() : lamp);
    chip.layer()->setBorderWidth(isMarked ? 3 : 0);
    chip.setTransform(isMarked ? CGAffineTransform::scale(1.25, 1.25) : CGAffineTransform());
}
