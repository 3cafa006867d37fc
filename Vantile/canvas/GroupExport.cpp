#include "Vantile/canvas/GroupExport.h"

#include "PellamFoundation/Rects.h"
#include "PellamFoundation/Transforms.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/rendering/ElementLayers.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIView.h"

GroupExport exportView(const EditorGroupModel& group, const CGRect& frame, double canvasScale) {
    const GroupAdditionalInfo& settings = *group.additionalInfo.get();
    const double effectScale = canvasScale / groupContentScale;
    const auto view = make<UIView>(CGRect({}, frame.size)), shadowed = make<UIView>(view->bounds()),
               animated = make<UIView>(view->bounds()), contents = make<UIView>(view->bounds());
    view->addSubview(shadowed);
    shadowed->addSubview(animated);
    animated->addSubview(contents);

    view->setAlpha(settings.alpha);
    castShadow(*shadowed->layer(), settings, effectScale);
    settings.addExportAnimations(*animated->layer(), animated->bounds());
    roundCorners(*contents->layer(), settings.cornerRadius, frame.size);
    const auto mask = make<CAShapeLayer>();
    if (!settings.maskIsHidden && shapeMask(*mask, settings.mask, frame.size, settings.maskIsInverted)) {
        mask->setTransform(maskTransform(settings.maskTransform, {1, 1}, {effectScale, effectScale}));
        contents->layer()->setMask(mask);
    }

    view->setCenter(center(frame));
    const DecomposedTransform parts = decomposed(group.transform);
    view->setTransform3D(rotated({}, parts.rotation).scaledBy(parts.scale[0], parts.scale[0], 1));
    settings.addExportOpacityGate(*view->layer());
    return {view, contents};
}
