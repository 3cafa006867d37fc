#include "Vantile/toolbars/SmallToolbarAnimationsView.h"

#include "PellamComponents/SmallSlider.h"
#include "PellamFoundation/HexColors.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/items/BaseAdditionalInfo.h"
#include "Vantile/rendering/PreviewView.h"
#include "Vantile/toolbars/AnimationKind.h"
#include "Vantile/toolbars/SmallToolbarCell.h"
#include "Vantile/toolbars/SmallToolbarCollectionView.h"
#include "Vantile/toolbars/SmallToolbarSliderView.h"
#include "Vantile/toolbars/base/SmallToolbarAction.h"
#include "Vantile/toolbars/changeInOneStep.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIStackView.h"

using namespace Qt::StringLiterals;

namespace {

// Yellow while the element moves so.
class KindButton final : public UIButton {
public:
    KindButton(const char* icon, const char* title) {
        picture->setImage(
            UIImage::named(QString::fromLatin1(icon))->withRenderingMode(UIImageRenderingMode::alwaysTemplate));
        picture->setContentMode(UIViewContentMode::center);
        name->setText(localized(QString::fromLatin1(title)));
        name->setFont(UIFont::system(10, UIFont::Weight::medium));
        name->setTextAlignment(NSTextAlignment::center);
        addSubview(picture);
        addSubview(name);
    }

    void setOn(bool isOn) {
        const UIColor color = isOn ? UIColor::named(u"premium_subtitles"_s) : rgb(0xDFDFDF);
        picture->setTintColor(color);
        name->setTextColor(color);
    }

    void layoutSubviews() override {
        UIButton::layoutSubviews();
        picture->setFrame({0, 8, bounds().width(), 30});
        name->setFrame({1, 38, bounds().width() - 2, 12});
    }

private:
    const Ref<UIImageView> picture = make<UIImageView>();
    const Ref<UILabel> name = make<UILabel>();
};

} // namespace

SmallToolbarAnimationsView::SmallToolbarAnimationsView(const Ref<PreviewView>& previewView,
                                                       const Ref<EditorModel>& page)
    : previewView(previewView)
    , preview(page) {
    model = previewView->placebleModel;
    if (!page->videoAsset.get()) {
        constexpr double margin = 16;
        const auto step = make<UIView>(CGRect(0, 0, 100, 40));
        const auto note = make<UILabel>(step->bounds().insetBy(margin, 0));
        note->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
        note->setText(localized("animation.needs_video"));
        note->setFont(UIFont::system(13));
        note->setTextAlignment(NSTextAlignment::center);
        note->setNumberOfLines(2);
        step->addSubview(note);
        showStep(step);
        return;
    }
    const auto buttons = make<UIStackView>();
    buttons->setDistribution(UIStackView::Distribution::fillEqually);
    for (const AnimationKind& kind : animationKinds(*previewView)) {
        const auto button = make<KindButton>(kind.title, kind.title);
        button->on(UIControlEvents::touchUpInside,
                   weakly(this, [&kind](SmallToolbarAnimationsView& self) { self.showAnimations(kind); }));
        subscriptions.add(((*previewView->additionalInfo()).*kind.effect)
                              .sink(weakly(button.get(), [](KindButton& self, AnimationEffect effect) {
                                  self.setOn(effect != AnimationEffect::none);
                              })));
        buttons->addArrangedSubview(button);
    }
    showStep(buttons);
}

SmallToolbarAnimationsView::~SmallToolbarAnimationsView() = default;

void SmallToolbarAnimationsView::showAnimations(const AnimationKind& kind) {
    const auto strip = make<SmallToolbarCollectionView>(
        std::vector<SmallToolbarCollectionView::Item>(kind.effects.begin(), kind.effects.end()),
        animationSample(*previewView));
    if (kind.duration)
        strip->toolbarActionCell->setAction(make<SmallToolbarAction>(
            SmallToolbarType::duration,
            weakly(this, [&kind](SmallToolbarAnimationsView& self) { self.showDurationSlider(kind); })));
    strip->handler = weakly(this, [&kind](SmallToolbarAnimationsView& self, int row) {
        auto& current = (*self.previewView->additionalInfo()).*kind.effect;
        const AnimationEffect next = kind.effects[std::size_t(row)];
        if (next != current) changeInOneStep(*self.model, [&] { current = next; });
        self.play(kind);
    });
    selection = ((*previewView->additionalInfo()).*kind.effect)
                    .sink(weakly(strip.get(), [](SmallToolbarCollectionView& self, AnimationEffect effect) {
                        self.select(effect);
                    }));
    showStep(strip);
}

void SmallToolbarAnimationsView::play(const AnimationKind& kind) {
    preview.play(*previewView->additionalInfo(), kind.part);
}

void SmallToolbarAnimationsView::showDurationSlider(const AnimationKind& kind) {
    const auto panel = make<SmallToolbarSliderView>();
    panel->sliderView->maxValue = longestAnimation;
    panel->follow((*previewView->additionalInfo()).*kind.duration);
    panel->model = model;
    panel->toolbarActionCell->setAction(make<SmallToolbarAction>(SmallToolbarType::duration));
    panel->handler = weakly(this, [&kind](SmallToolbarAnimationsView& self, double seconds) {
        (*self.previewView->additionalInfo()).*kind.duration = seconds;
    });
    panel->sliderView->on(UIControlEvents::editingDidEnd,
                          weakly(this, [&kind](SmallToolbarAnimationsView& self) { self.play(kind); }));
    showStep(panel);
}
