/*
 * Builds the view of a group from three views, one inside the other, so that what is done to an
 * outer layer holds for the elements within. When the group is transformed, its elements are told
 * to update their transforms, too.
 */
#include "Vantile/canvas/PreviewGroupView.h"

#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/rendering/ElementLayers.h"
#include "platform/ui/UIImageView.h"

PreviewGroupView::PreviewGroupView(const Ref<EditorGroupModel>& group)
    : PreviewView(group, true, false)
    , group(group) {}

Ref<BaseAdditionalInfo> PreviewGroupView::additionalInfo() const {
    return group->additionalInfo.get();
}

CGSize PreviewGroupView::contentSize() const {
    return bounds().size * (groupContentScale / pageScale);
}

void PreviewGroupView::bindModel() {
    backLayer = backView->layer();
    animationLayer = animationView->layer();
    contentLayer = contentView->layer();
    // Seen at the time of the page, like its elements.
    animationLayer->setSpeed(0);

    // Each view goes into the one before: back, animation, content. The speed of 0 therefore stops
    // the time of the content as well, but not that of `backLayer`.
    UIView* outer = this;
    for (const auto& view : {backView, animationView, contentView}) {
        view->setFrame(bounds());
        view->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
        outer->addSubview(view);
        outer = view.get();
    }
    borderImageView->setFrame(bounds());
    borderImageView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    PreviewView::bindModel();
    follow({group->transform}, [this] {
        for (const auto& view : contentView->subviews())
            if (const auto element = as<PreviewView>(view)) element->updateTransform();
    });
}
