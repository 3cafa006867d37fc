#include "PellamComponents/PassThroughView.h"
#include "PellamFoundation/Rects.h"
#include "PellamFoundation/Transforms.h"
#include "Vantile/canvas/BaseEditorView.h"
#include "Vantile/canvas/PreviewTextContainerView.h"
#include "Vantile/canvas/wayBetween.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/PageRecord.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// While the canvas moves, both move alike.
void followMovement(CALayer& layer, const CALayer& other) {
    const auto movement = other.animation(u"position"_s);
    const auto shown = other.presentation();
    if (!movement || !shown || !(other.bounds().width() > 0)) return;
    CABasicAnimation move(u"position"_s);
    move.fromValue = layer.position() * (shown->bounds.width() / other.bounds().width());
    move.toValue = layer.position();
    move.duration = movement->duration;
    move.timingFunction = movement->timingFunction;
    layer.add(move, u"position"_s);
}

// Of a frame on a page of that ratio.
double longerSide(const CGRect& frame, double ratio) {
    return std::max(frame.width(), frame.height() / ratio);
}

// A text that keeps to one side grows towards the other. How far its middle moves on the page, in points.
CGPoint wayOfMiddle(const PreviewTextContainerView& text, const EditorPreviewModel& model, double pageWidth) {
    const auto font = as<Font>(model.item.get());
    if (!font || !text.frameBefore || !(text.widthBefore > 0)) return {};
    const double before = text.sizeBefore.width * pageWidth * model.normFrame->width() / text.widthBefore;
    const double way = font->growingSide() * (text.textSize().width - before) / 2;
    const CATransform3D turned = model.transform;
    return {way * turned.m11, way * turned.m12};
}

} // namespace

void BaseEditorView::showTemplate(const Ref<PreviewView>& preview, const Ref<PreviewContentView>& template_) {
    const Ref<PreviewContentView> before = focusedPreview->template_;
    if (before == template_) {
        if (template_) {
            overviewView->addSubview(template_);
            template_->setHidden(false);
        }
        if (preview) preview->setHidden(true);
        return;
    }
    if (before) before->removeFromSuperview();
    focus(preview, FocusInfoOptions::editing, template_);
    if (!template_) return;

    const auto element = as<PreviewRenderView>(preview);
    placeTemplate(*template_, *(element ? element->model : before ? before->model : template_->model));
    template_->setHidden(false);
    overviewView->addSubview(template_);
    if (const auto text = as<PreviewTextContainerView>(template_)) {
        saveWhileTyping(*text);
        text->showsOther = [weak = Weak<BaseEditorView>(this)](CGPoint place) {
            const auto self = weak.lock();
            return self && self->hasLettersAt(place);
        };
    }
    if (!preview) return;
    followMovement(*template_->layer(), *preview->layer());
    preview->setHidden(true);
}

bool BaseEditorView::hasLettersAt(CGPoint placeInWindow) const {
    return std::ranges::any_of(previews.get(), [&](const Ref<PreviewRenderView>& view) {
        if (!as<Font>(view->item()) || view->isHidden() || !view->window()) return false;
        return view->isSeenIn(CGRect(view->convertFrom(nullptr, placeInWindow), {}).insetBy(-4, -4));
    });
}

CGAffineTransform BaseEditorView::wayToOverview() const {
    const auto& preview = focusedPreview->preview;
    const UIView* around = preview ? preview->superview() : nullptr;
    return around ? wayBetween(*around, *overviewView) : CGAffineTransform();
}

CGRect BaseEditorView::pageInOverview() const {
    return overviewView->bounds();
}

// A square, in which the item may grow in both directions. Texts break their lines at the width of the canvas.
void BaseEditorView::placeTemplate(PreviewContentView& template_, const EditorPreviewModel& model) {
    const CGSize canvas = page()->editorFrame->size;
    auto* text = dynamic_cast<PreviewTextContainerView*>(&template_);
    const double side = canvas.width * (text ? text->room() : model.globalSquareFrame().width());
    const CGAffineTransform way = wayToOverview();
    template_.setPageWidth(canvas.width);
    template_.setSurroundings({way.a, way.b, way.c, way.d, 0, 0});
    template_.setBounds({0, 0, side, side});
    const CGPoint place = ::center(scaled(model.normFrame, canvas.width, canvas.height)), before = applying(place, way);
    if (!text) return template_.setCenter(before);
    const auto boxOf = [&](CGSize size, CGPoint middle) {
        return projectedBoundingRect(text->layer()->transform(), centered({{}, size}, {})).offsetBy(middle.x, middle.y);
    };
    CGPoint middle = applying(place + wayOfMiddle(*text, model, canvas.width), way);
    text->shiftBefore = 0;
    if (text->frameBefore) {
        const CGRect boxBefore = boxOf(text->sizeBefore * canvas.width, before), box = boxOf(text->textSize(), middle);
        text->shiftBefore = shiftIntoSight(boxBefore);
        // Longer words stay on the page if the text was on it. A turned line that is as wide as the page stands in the
        // middle: its corners go beyond.
        const CGRect sheet = pageInOverview();
        const bool wasOnPage = boxBefore.minX() >= sheet.minX() && boxBefore.maxX() <= sheet.maxX();
        const double left = sheet.minX() - box.minX(), right = sheet.maxX() - box.maxX();
        if (wasOnPage) {
            const double aside = left <= right ? std::clamp(0.0, left, right) : (left + right) / 2;
            // Along its own line, or a turned text would come to lie over the next one.
            const CATransform3D turn = text->layer()->transform();
            const double rise = std::abs(turn.m12) < std::abs(turn.m11) ? aside * turn.m12 / turn.m11 : 0;
            middle.x += aside;
            middle.y +=
                std::clamp(rise, std::min(sheet.minY() - box.minY(), 0.0), std::max(sheet.maxY() - box.maxY(), 0.0));
        }
    }
    text->setCenter({middle.x + shiftIntoSight(boxOf(text->textSize(), middle)), middle.y});
}

void BaseEditorView::placeTemplate() {
    const auto& [status, preview, template_] = focusedPreview.get();
    if (const auto element = as<PreviewRenderView>(preview); element && template_)
        placeTemplate(*template_, *element->model);
}

void BaseEditorView::removeTemplate() {
    const Ref<PreviewView> preview = focusedPreview->preview;
    if (const auto& template_ = focusedPreview->template_) template_->removeFromSuperview();
    if (!preview) return;
    clearTemplate();
    preview->setHidden(false);
}

void BaseEditorView::clearTemplate() {
    typing.clear();
    if (const auto page = this->page()) page->addUnfinished = nullptr;
    const auto& [status, preview, template_] = focusedPreview.get();
    if (!preview) return clearFocus();
    focusedPreview =
        EditorFocusPreviewInfo{(status | FocusInfoOptions::selected) & ~FocusInfoOptions::editing, preview, nullptr};
}

CGRect BaseEditorView::frameOfTyped(const PreviewTextContainerView& text) const {
    const CGSize canvas = page()->editorFrame->size;
    const CGRect size = scaled({{}, text.textSize()}, 1 / canvas.width, 1 / canvas.height);
    const CGAffineTransform way = wayToOverview();
    // In a folder that is seen from its edge there is no telling where it lies.
    constexpr double edge = 1e-6;
    if (std::abs(way.a * way.d - way.b * way.c) < edge) return centered(size, ::center(text.model->normFrame));
    const CGPoint place = applying(text.center() - CGPoint(text.shiftBefore, 0), way.inverted());
    return centered(size, {place.x / canvas.width, place.y / canvas.height});
}

void BaseEditorView::keepLetterSize() {
    const auto& [status, preview, template_] = focusedPreview.get();
    const auto element = as<PreviewRenderView>(preview);
    const auto text = as<PreviewTextContainerView>(template_);
    if (!element || !text) return;
    const double ratio = page()->aspectRatio(), side = longerSide(frameOfTyped(*text), ratio);
    constexpr double smallest = 0.01;
    const double scale = side > 0 ? longerSide(element->model->normFrame, ratio) / side : 1;
    // What fills more than the page may do so. Other texts get smaller letters once they would.
    const CGSize shown = text->textSize() * scale;
    const double room = std::max(shown.width, shown.height) / page()->editorFrame->size.width;
    const double seen = std::max(double(decomposed(element->model->globalTransform()).scale[0]), smallest);
    // Letters that were only made to fit grow again as soon as there is room.
    text->setLetterScale(scale * text->letterScale() / element->model->narrowing(), std::max(1 / seen, room));
    text->frameBefore = element->model->normFrame;
    text->widthBefore = element->model->normFrame->width();
    text->sizeBefore = text->textSize() * (1 / page()->editorFrame->size.width);
    placeTemplate();
    text->frameBefore = frameOfTyped(*text);
}

std::optional<CGRect> BaseEditorView::typedFrame(const EditorPreviewModel& model,
                                                 const PreviewTextContainerView& text) const {
    const CGRect typed = frameOfTyped(text), before = text.frameBefore.value_or(model.normFrame);
    // Unchanged text keeps its place to the last bit, so that there is nothing to take back.
    constexpr double noise = 1e-4;
    const CGPoint end{typed.maxX(), typed.maxY()}, endBefore{before.maxX(), before.maxY()};
    if (distance(typed.origin, before.origin) < noise && distance(end, endBefore) < noise) return std::nullopt;
    return typed;
}

void BaseEditorView::takeSize(EditorPreviewModel& model, const PreviewTextContainerView& text) const {
    const auto frame = typedFrame(model, text);
    if (frame) model.normFrame = *frame;
    model.setNarrowing(text.narrowing());
    if (!frame) return;
    if (const auto group = page()->groupWith(model.id)) group->fitFrameToContents();
}

void BaseEditorView::completeTyped(EditorPreviewModel& model, PreviewTextContainerView& text) {
    placeTemplate();
    model.completeImage();
    takeSize(model, text);
    text.sizeBefore = text.textSize() * (1 / page()->editorFrame->size.width);
    text.widthBefore = model.normFrame->width();
}

void BaseEditorView::saveWhileTyping(const PreviewTextContainerView& text) {
    const auto place = weakly(this, [](BaseEditorView& self) { self.placeTemplate(); });
    const auto follow = weakly(this, [place](BaseEditorView& self) {
        self.saveSoon();
        DispatchQueue::main().async(place);
    });
    typing.clear();
    typing.add(text.model->additionalInfo->objectWillChange.sink(follow));
    typing.add(text.model->item->objectWillChange.sink(follow));
    page()->addUnfinished = weakly(this, [](BaseEditorView& self, PageRecord& record) { self.addTyped(record); });
}

// As if the person had finished. A text without letters stays what it was before: they may have something better in
// mind. A new one would be nothing.
void BaseEditorView::addTyped(PageRecord& record) const {
    const auto text = as<PreviewTextContainerView>(focusedPreview->template_);
    if (!text) return;
    const EditorPreviewModel& model = *text->model;
    const auto stored = std::ranges::find(record.previewModels, model.id, &EditorPreviewModel::id);
    if (stored == record.previewModels.end()) return;
    const auto isEmpty = [](const EditorPreviewModel& each) {
        return each.additionalInfo->currentText->trimmed().isEmpty();
    };
    if (!isEmpty(model)) {
        if (const auto frame = typedFrame(model, *text)) (*stored)->normFrame = *frame;
        (*stored)->setNarrowing(text->narrowing());
    } else if (const auto before = model.makeSnapshot(); !isEmpty(*before)) {
        *stored = before->currentVersion();
    } else {
        record.previewModels.erase(stored);
        record.rootGroup->removeChild(model.id);
    }
}

void BaseEditorView::endTemplateEditing(bool ended) {
    const auto& [status, preview, template_] = focusedPreview.get();
    const bool isTyping = !ended && template_;
    const auto element = as<PreviewRenderView>(preview);
    if (!isTyping && element) {
        const auto text = as<PreviewTextContainerView>(template_);
        text ? completeTyped(*element->model, *text) : element->model->regenerateImage(nullptr, false);
    }
    if (template_) template_->setHidden(!isTyping);
    if (preview) preview->setHidden(isTyping);
}
