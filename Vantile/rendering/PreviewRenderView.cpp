#include "Vantile/rendering/PreviewRenderView.h"

#include "PellamFoundation/Images.h"
#include "PellamFoundation/Rects.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/ElementImages.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/ElementLayers.h"
#include "Vantile/rendering/MissingFileView.h"
#include "Vantile/rendering/UIBackdropView.h"
#include "animated-image/ImageAnimationCache.h"
#include "platform/foundation/Clock.h"
#include "platform/layers/draw.h"
#include "platform/ui/UIImageView.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

PreviewRenderView::PreviewRenderView(const Ref<EditorPreviewModel>& model)
    : PreviewContentView(model, true)
    , blurView(make<UIBackdropView>()) {}

PreviewRenderView::~PreviewRenderView() = default;

void PreviewRenderView::bindModel() {
    blurBackView->setFrame(bounds());
    blurBackView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    blurBackView->addSubview(blurView);
    addSubview(blurBackView);

    // Seen at the time of the page, which stands still between two of its pictures.
    animationLayer->setSpeed(0);
    backLayer->setAnchorPoint({0, 0});
    layer()->addSublayer(backLayer);
    backLayer->addSublayer(animationLayer);
    animationLayer->addSublayer(outlineLayer);
    animationLayer->addSublayer(contentLayer);
    outlineLayer->setContentsGravity(ContentsGravity::center);
    contentLayer->setContentsGravity(ContentsGravity::center);

    borderImageView->setFrame(bounds());
    borderImageView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    PreviewContentView::bindModel();

    const auto settings = model->additionalInfo.get();
    follow({settings->isHidden, settings->startTime, settings->endTime}, [this] { updateVisibility(); });
    follow({settings->startTime, settings->playedBefore},
           [this] { outlineLayer->setTimeOffset(-model->additionalInfo->movesFrom()); });
    follow({model->realtimeFinalImage}, [this] { imageDidChange(); });
    follow({model->item}, [this] { itemDidChange(); });
    follow({settings->glassinessInfo, pageScale}, [this] { updateGlass(); });
    follow({settings->compositionFilter, settings->glassinessInfo}, [this] { updateBlending(); });
    follow({model->realtimeFinalImage, settings->outlineEnabled, settings->outlineSize, settings->outlineColor},
           [this] { updateOutline(); });
}

CGSize PreviewRenderView::contentSize() const {
    return model->baseImage ? model->baseImage->size() : CGSize();
}

double PreviewRenderView::contentAspectRatio() const {
    return image ? aspectRatio(image) : 1;
}

void PreviewRenderView::updateForCurrentTime() {
    PreviewContentView::updateForCurrentTime();
    updateVisibility();
}

void PreviewRenderView::updateVisibility() {
    const auto settings = model->additionalInfo.get();
    const bool isNow =
        !settings->timeInitialized || (settings->shownFrom() <= currentTime && currentTime <= settings->endTime);
    const bool isVisible = isNow && !settings->isHidden;
    setHidden(!isVisible);
    setUserInteractionEnabled(isVisible);
}

void PreviewRenderView::imageDidChange() {
    image = model->realtimeFinalImage;
    currentSize = image ? std::optional(image->size()) : std::nullopt;
    applyContentSize();
    updateLayout(nullptr);
    contentSizeDidChange();
    updateContents();
    loadFrames();
}

void PreviewRenderView::itemDidChange() {
    itemSubscriptions.clear();
    const auto watch = [this](const AnyProperty& property, void (PreviewRenderView::*update)()) {
        itemSubscriptions.add(
            property.afterChange(weakly(this, [update](PreviewRenderView& self) { (self.*update)(); })));
    };
    if (const auto sticker = as<Sticker>(item())) {
        watch(sticker->tintColor, &PreviewRenderView::updateContents);
        watch(sticker->animationSpeed, &PreviewRenderView::playFrames);
        watch(sticker->repeatCount, &PreviewRenderView::playFrames);
    } else if (const auto backdrop = as<Backdrop>(item())) {
        watch(backdrop->tintColor, &PreviewRenderView::updateContents);
    }
    updateContents();
    playFrames();
}

void PreviewRenderView::updatePicture() {
    showPicture(*contentLayer, image, item());
}

void PreviewRenderView::updateContents() {
    // Subtitles draw themselves, and their picture only has their shape.
    if (model->additionalInfo->subtitles) return;
    updatePicture();
    showWhatIsMissing();
}

// The element keeps its place: a file may come back, or the person takes another one.
void PreviewRenderView::showWhatIsMissing() {
    const bool isMissing = !image && MissingFileView::isNeeded(*item());
    if (isMissing == bool(missingFileView)) return;
    if (isMissing) {
        missingFileView = make<MissingFileView>(item()->itemType() == EditorItemType::video);
        missingFileView->setFrame(bounds());
        missingFileView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
        insertSubviewBelow(missingFileView, *borderImageView);
    } else {
        std::exchange(missingFileView, nullptr)->removeFromSuperview();
    }
}

void PreviewRenderView::loadFrames() {
    frames = nullptr;
    // Frames may have fewer pixels than the picture.
    contentLayer->setContentsGravity(isMoving(image) ? ContentsGravity::resize : ContentsGravity::center);
    if (isMoving(image)) {
        // The layer is drawn anew with the frame that has arrived.
        const auto show = weakly(this, [](PreviewRenderView& self) { self.playFrames(); });
        frames = std::make_unique<const ImageAnimation>(imageAnimation(as<ZqAnimatedImage>(image), 1, 1, show));
    }
    playFrames();
}

void PreviewRenderView::playFrames() {
    for (const auto& [layer, moving] : {std::pair(contentLayer, frames.get()), {outlineLayer, outlineFrames.get()}})
        moving ? ::playFrames(*layer, *moving, item()) : layer->removeAnimation(frameAnimation);
    letTimeGoBy();
}

void PreviewRenderView::setHasFilm(bool hasFilm) {
    if (std::exchange(isOnFilm, hasFilm) == hasFilm) return;
    letTimeGoBy();
    applyAnimations();
}

void PreviewRenderView::letTimeGoBy() {
    animationLayer->setSpeed(frames && !isOnFilm && as<Font>(item()) ? 1 : 0);
}

void PreviewRenderView::applyContentSize() {
    if (!currentSize) return;
    const CGSize size = fittedContentSize(*currentSize);
    backLayer->setFrame({{}, size});
    layoutContent();
}

void PreviewRenderView::layoutContent() {
    animationLayer->setFrame(backLayer->bounds());
    contentLayer->setFrame(backLayer->bounds());
}

void PreviewRenderView::layoutSubviews() {
    PreviewContentView::layoutSubviews();
    updateLayout(layer()->animation(u"position"_s));
}

void PreviewRenderView::updateLayout(const Ref<const CAAnimation>& animation) {
    const double width = currentSize ? currentSize->width : bounds().width();
    const double scale = width > 0 ? bounds().width() / width : 1;
    const CATransform3D target = CATransform3D::scale(scale, scale, 1);
    if (const auto shown = backLayer->presentation(); animation && shown) {
        CABasicAnimation resize(u"transform"_s);
        resize.fromValue = shown->transform;
        resize.toValue = target;
        resize.duration = animation->duration;
        resize.timingFunction = animation->timingFunction;
        backLayer->add(resize, u"animation"_s);
    }
    backLayer->setTransform(target);
}

// Of subtitles each word has its own.
bool PreviewRenderView::isGlass() const {
    return model->additionalInfo->glassinessInfo->isActive() && !model->additionalInfo->subtitles;
}

// Not of the whole view: the frame around a selected element has to be seen on any ground.
void PreviewRenderView::updateBlending() {
    const QString filter = compositingFilter(*model->additionalInfo->compositionFilter.get());
    blurBackView->layer()->setCompositingFilter(isGlass() ? filter : QString());
    backLayer->setCompositingFilter(isGlass() ? QString() : filter);
}

// Glass is seen in the shape of the element, which itself is not.
void PreviewRenderView::updateGlass() {
    const auto info = model->additionalInfo->glassinessInfo.get();
    blurBackView->setHidden(!isGlass());
    if (isGlass()) {
        showGlass(*blurView, *blurBackView, info, backLayer, pageScale);
    } else if (backLayer->superlayer() != layer().get()) {
        layer()->insertSublayerAbove(backLayer, *blurBackView->layer());
    }
}

void PreviewRenderView::updateOutline() {
    const auto settings = model->additionalInfo.get();
    const Ref<UIImage> picture = model->realtimeFinalImage;
    isOutlineActive = settings->outlineEnabled && picture;
    if (isOutlineActive) {
        drawOutline({picture, outlineWidth * settings->outlineSize, settings->outlineColor->color});
    } else {
        outlines.forgetWaiting();
        outlineLayer->setContents(nullptr);
        loadOutlineFrames(nullptr);
    }
}

void PreviewRenderView::drawOutline(const OutlineRequest& request) {
    if (!outlines.begin(request)) return;
    outlineRenderQueue.async([request, self = Weak<PreviewRenderView>(this)] {
        if (self.isGone()) return;
        DispatchQueue::main().async([outline = outlineImage(request.image, request.color, request.radius), request,
                                     scale = request.image->scale(), self] {
            const auto view = self.lock();
            if (!view) return;
            if (view->isOutlineActive && outline) {
                view->outlineLayer->setContents(outline);
                view->outlineLayer->setContentsScale(scale);
                view->loadOutlineFrames(&request);
            }
            if (const auto next = view->outlines.finish()) view->drawOutline(*next);
        });
    });
}

void PreviewRenderView::loadOutlineFrames(const OutlineRequest* request) {
    const bool moves = request && isMoving(request->image);
    if (!moves && !outlineFrames) return;
    outlineFrames = nullptr;
    outlineLayer->setContentsGravity(moves ? ContentsGravity::resize : ContentsGravity::center);
    if (moves) {
        const auto show = weakly(this, [](PreviewRenderView& self) { self.playFrames(); });
        outlineFrames = std::make_unique<const ImageAnimation>(
            outlineAnimation(request->image, request->color, request->radius, show));
    }
    playFrames();
}

bool PreviewRenderView::isSeenIn(const CGRect& region) const {
    const CGRect part = region.intersection(bounds());
    if (part.isEmpty()) return false;
    QImage picture(int(std::ceil(part.width())), int(std::ceil(part.height())), QImage::Format_ARGB32_Premultiplied);
    ::draw(snapshot(*layer()), Clock::current().mediaTime(), picture, 1, part);
    const auto* pixels = reinterpret_cast<const QRgb*>(picture.constBits());
    return std::any_of(pixels, pixels + picture.width() * picture.height(), [](QRgb pixel) { return qAlpha(pixel); });
}

bool PreviewRenderView::pointInside(CGPoint point) const {
    if (!isUserInteractionEnabled() || !bounds().contains(point) || !reachableBounds().contains(point)) return false;
    if (!as<Drawing>(item())) {
        if (as<FontModel>(item()->itemModel())) return true;
        const double reach = std::max(bounds().width(), bounds().height()) / 3;
        if (distance(point, ::center(bounds())) < reach) return true;
    }
    return ::alpha(snapshot(*layer()), Clock::current().mediaTime(), point) > 0;
}
