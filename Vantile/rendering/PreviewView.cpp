#include "Vantile/rendering/PreviewView.h"

#include "PellamFoundation/Transforms.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/BaseAdditionalInfo.h"
#include "Vantile/rendering/ElementLayers.h"
#include "platform/foundation/UUID.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/UIImageView.h"

#include <algorithm>

using namespace Qt::StringLiterals;

PreviewView::PreviewView(const Ref<ModelPlaceble>& placebleModel, bool observeTransform, bool perspective)
    : UIView({0, 0, 300, 300})
    , id(uuidString())
    , placebleModel(placebleModel)
    , borderImageView(make<UIImageView>())
    , observesTransform(observeTransform)
    , hasPerspective(perspective) {
    if (observeTransform) follow({placebleModel->transform}, [this] { updateTransform(); });
}

PreviewView::~PreviewView() = default;

void PreviewView::follow(Properties properties, const std::function<void()>& update) {
    for (const AnyProperty& property : properties)
        subscriptions.add(property.afterChange(weakly(this, [update](PreviewView&) { update(); })));
    update();
}

void PreviewView::followBounds(const CALayer& layer, const std::function<void()>& update) {
    subscriptions.add(layer.boundsPublisher().removeDuplicates().dropFirst().sink(
        weakly(this, [update](PreviewView&, const CGRect&) { update(); })));
}

void PreviewView::bindModel() {
    updateBorder();
    addSubview(borderImageView);

    const auto settings = additionalInfo();
    follow({settings->alpha}, [this, settings] { animatedLayer()->setOpacity(settings->alpha); });
    follow({settings->mask, settings->maskIsInverted, settings->maskIsHidden}, [this] { updateMask(); });
    follow({settings->maskTransform}, [this] { updateMaskTransform(); });
    follow({settings->cornerRadius}, [this] { updateCorners(); });
    follow({settings->shadowEnabled, settings->shadowColor, settings->shadowOpacity, settings->shadowOffset,
            settings->shadowRadius},
           [this] { updateShadow(); });
    follow({settings->startTime, settings->endTime, settings->playedBefore, settings->animationIn,
            settings->animationInDuration, settings->animationOut, settings->animationOutDuration,
            settings->animationLoop},
           [this] { applyAnimations(); });
    follow({pageScale}, [this] { contentSizeDidChange(); });
    followBounds(*snapshotLayer(), [this] {
        updateMask();
        contentSizeDidChange();
    });
    followBounds(*animationLayer, [this] {
        updateCorners();
        applyAnimations();
    });
}

void PreviewView::setPageWidth(double width) {
    const double scale = width > 0 ? width / usualPageWidth : 1;
    if (scale != pageScale) pageScale = scale;
    // It may have come into another folder.
    if (observesTransform && depth() != shownDepth) updateTransform();
}

double PreviewView::depth() const {
    const auto* element = dynamic_cast<const EditorPreviewModel*>(placebleModel.get());
    return hasPerspective && element ? elementPerspective * folderScale(*element) / pageScale : 0;
}

// The canvas places the view, so the translation does not count.
void PreviewView::updateTransform() {
    const DecomposedTransform parts = decomposed(placebleModel->transform);
    CATransform3D transform;
    transform.m34 = shownDepth = depth();
    setTransform3D(rotated(transform, parts.rotation)
                       .scaledBy(parts.scale[0], parts.scale[0], 1)
                       .concatenating(CATransform3D::from(surroundings)));
    updateBorder();
}

void PreviewView::setSurroundings(const CGAffineTransform& transform) {
    if (surroundings == transform) return;
    surroundings = transform;
    updateTransform();
}

void PreviewView::updateMask() {
    const bool isMasked = shapeMask(*maskLayer, *additionalInfo(), snapshotLayer()->bounds().size);
    contentLayer->setMask(isMasked ? maskLayer : nullptr);
}

void PreviewView::updateMaskTransform() {
    maskLayer->setTransform(
        maskTransform(additionalInfo()->maskTransform, contentSize(), snapshotLayer()->bounds().size));
}

void PreviewView::contentSizeDidChange() {
    updateMaskTransform();
    updateShadow();
}

void PreviewView::updateCorners() {
    roundCorners(*contentLayer, additionalInfo()->cornerRadius, animationLayer->bounds().size);
}

void PreviewView::updateShadow() {
    const auto shadowed = snapshotLayer();
    const double stored = contentSize().width;
    castShadow(*shadowed, *additionalInfo(), stored > 0 ? shadowed->bounds().width() / stored : 1);
}

void PreviewView::updateForCurrentTime() {
    animationLayer->setTimeOffset(currentTime.seconds());
}

// They reach a little over both ends, because the item is still seen at the very first and the very last moment. What
// has no end does not leave, as in films.
void PreviewView::applyAnimations() {
    constexpr double margin = 0.0001;
    const auto settings = additionalInfo();
    const double start = settings->shownFrom().seconds() - margin, end = settings->endTime->seconds() + margin;
    const bool hasEnd = settings->endTime->seconds() > 0;

    std::vector<Ref<CAAnimation>> animations;
    const auto add = [&](AnimationEffect effect, double begin, double duration) {
        if (effect == AnimationEffect::none || !hasTime()) return;
        const auto animation = makeAnimation(effect, animationLayer->bounds());
        animation->beginTime = begin;
        animation->duration = duration;
        animations.push_back(animation);
    };
    constexpr double fiveMinutes = 300;
    const double loopStart = start - settings->playedBefore.get().value_or(0);
    add(settings->animationLoop, loopStart, hasEnd ? end - loopStart : fiveMinutes);
    add(settings->animationIn, start, settings->animationInDuration);
    if (hasEnd) add(settings->animationOut, end - settings->animationOutDuration, settings->animationOutDuration);
    contentLayer->setTimeOffset(-settings->movesFrom());
    animationLayer->add(*settings->makeAnimationGroup(animations, false), u"animation"_s);
}

void PreviewView::setShowOutline(bool showOutline) {
    showsOutline = showOutline;
    updateBorder();
    borderImageView->setHidden(!showOutline);
}

void PreviewView::updateBorder() {
    bringSubviewToFront(borderImageView);
    const auto scaled = transformLayer ? transformLayer : layer();
    drawFrame(*borderImageView, decomposed(scaled->transform()).scale[0]);
    if (!showsOutline) borderImageView->layer()->setBorderWidth(0);
}

void PreviewView::drawFrame(UIView& view, double scale) {
    const CGSize size = view.bounds().size;
    CALayer& border = *view.layer();
    border.setBorderWidth(4 / scale);
    border.setBorderColor(UIColor(191 / 255.0, 191 / 255.0, 191 / 255.0, 179 / 255.0));
    border.setCornerRadius(std::min({size.height / 2, size.width / 2, 12.0}) / scale);
    border.setMasksToBounds(true);
}

void PreviewView::layoutSubviews() {
    UIView::layoutSubviews();
    updateBorder();
}

void PreviewView::startShimmer() {
    const CGSize size = bounds().size;
    const auto light = make<CAGradientLayer>();
    light->setColors({UIColor::white(), UIColor::white().withAlphaComponent(0.75), UIColor::white()});
    light->setLocations({0, 0.5, 1});
    light->setStartPoint({0, 0.5});
    light->setEndPoint({1, 0.5});
    light->setFrame({-size.width, 0, 3 * size.width, size.height});
    layer()->setMask(light);

    CABasicAnimation run(u"locations"_s);
    run.fromValue = std::vector<double>{0, 0, 0.25};
    run.toValue = std::vector<double>{0.75, 1, 1};
    run.duration = 1.5;
    run.repeatCount = HUGE_VAL;
    light->add(run, u"shimmer"_s);
}

void PreviewView::publishMovingState() {
    placebleModel->modelChangeState =
        movingPreviewState ? EditorPreviewModelState::editing : EditorPreviewModelState::finished;
}
