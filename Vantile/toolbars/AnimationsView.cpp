#include "Vantile/toolbars/AnimationsView.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/rendering/PreviewView.h"
#include "Vantile/toolbars/AnimationKind.h"
#include "Vantile/toolbars/EffectCell.h"
#include "Vantile/toolbars/EffectSamples.h"
#include "Vantile/toolbars/PanelSlider.h"
#include "Vantile/toolbars/changeInOneStep.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UISegmentedControl.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 16, kindsTop = 32, kindsHeight = 32;

QString seconds(double value) {
    return format(localized("animation.seconds"), {decimalText(value, 1)});
}

QStringList titles(const PreviewView& item) {
    QStringList all;
    for (const AnimationKind& kind : animationKinds(item))
        all.append(localized(QString::fromLatin1(kind.title)));
    return all;
}

} // namespace

AnimationsView::AnimationsView(const Ref<PreviewView>& item, const Ref<EditorModel>& page)
    : item(item)
    , page(page)
    , preview(page)
    , kinds(make<UISegmentedControl>(titles(*item)))
    , duration(panelSlider(QString(), 0, longestAnimation, seconds))
    , name(make<UILabel>())
    , note(make<UILabel>())
    , samples(make<EffectSamples>()) {
    kinds->setSelectedSegmentIndex(0);
    kinds->on(UIControlEvents::valueChanged, weakly(this, [](AnimationsView& self) { self.showKind(); }));
    duration->on(UIControlEvents::valueChanged, weakly(this, [](AnimationsView& self) {
                     self.item->placebleModel->modelChangeState = EditorPreviewModelState::editing;
                     (*self.item->additionalInfo()).*self.kind().duration = self.duration->value.get();
                 }));
    duration->on(UIControlEvents::editingDidEnd, weakly(this, [](AnimationsView& self) {
                     self.item->placebleModel->modelChangeState = EditorPreviewModelState::finished;
                     self.play();
                 }));
    samples->chosen = weakly(this, [](AnimationsView& self, int index, bool) { self.choose(index); });
    name->setFont(UIFont::system(16, UIFontWeight::bold));
    name->setTextAlignment(NSTextAlignment::center);
    note->setText(localized("animation.needs_video"));
    note->setTextColor(UIColor::named(u"secondaryLabel"_s));
    note->setTextAlignment(NSTextAlignment::center);
    note->setNumberOfLines(0);
    for (const Ref<UIView>& part : std::initializer_list<Ref<UIView>>{kinds, duration, name, samples, note})
        addSubview(part);
    film = page->videoAsset.afterChange(weakly(this, [](AnimationsView& self) { self.setNeedsLayout(); }));
    showKind();
}

AnimationsView::~AnimationsView() = default;

const AnimationKind& AnimationsView::kind() const {
    return animationKinds(*item)[std::size_t(kinds->selectedSegmentIndex())];
}

int AnimationsView::shownPart() const {
    return kinds->selectedSegmentIndex();
}

void AnimationsView::showPart(int part) {
    if (part == shownPart()) return;
    kinds->setSelectedSegmentIndex(part);
    showKind();
}

void AnimationsView::showKind() {
    const Ref<UIImage> picture = animationSample(*item);
    std::vector<Ref<EffectCell>> cells;
    for (const AnimationEffect effect : kind().effects) {
        const auto cell = make<EffectCell>();
        cell->setAccessibilityLabel(title(effect));
        if (effect == AnimationEffect::none) {
            cell->setImage(UIImage::named(u"bigNoneIcon"_s), true);
        } else {
            cell->play(effect, picture);
        }
        cells.push_back(cell);
    }
    samples->setSamples(std::move(cells));
    const auto& effects = kind().effects;
    const auto current = std::ranges::find(effects, ((*item->additionalInfo()).*kind().effect).get());
    samples->select(current == effects.end() ? 0 : int(current - effects.begin()));
    showChosen();
}

void AnimationsView::showChosen() {
    const AnimationEffect effect = kind().effects[std::size_t(samples->selected())];
    const bool hasDuration = kind().duration && effect != AnimationEffect::none;
    name->setText(title(effect));
    duration->title = title(effect);
    if (hasDuration) duration->value = ((*item->additionalInfo()).*kind().duration).get();
    duration->setHidden(!hasDuration);
    name->setHidden(hasDuration);
    setNeedsLayout();
}

void AnimationsView::choose(int index) {
    changeInOneStep(*item->placebleModel,
                    [&] { (*item->additionalInfo()).*kind().effect = kind().effects[std::size_t(index)]; });
    showChosen();
    play();
}

void AnimationsView::play() {
    preview.play(*item->additionalInfo(), kind().part);
}

void AnimationsView::layoutSubviews() {
    const double width = bounds().width() - 2 * margin;
    const bool hasFilm = bool(page->videoAsset.get());
    note->setHidden(hasFilm);
    note->setFrame({margin, 0, width, bounds().height()});
    kinds->setFrame({margin, kindsTop, width, kindsHeight});
    const double top = samples->placeIn(*this, kinds->frame().maxY() - 12);
    placeInPanel(*duration, *this, top);
    name->setFrame({margin, top, width, 21});
    for (const Ref<UIView>& part : std::initializer_list<Ref<UIView>>{kinds, duration, name, samples})
        part->setAlpha(hasFilm ? 1 : 0);
}
