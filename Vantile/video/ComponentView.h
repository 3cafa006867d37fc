#pragma once

#include "platform/foundation/Published.h"
#include "platform/ui/UIView.h"

class EditorPreviewModel;

// The bar of an element on a timeline, as long as the element is seen.
class ComponentView : public UIView {
public:
    explicit ComponentView(const Ref<EditorPreviewModel>& model);

    const Weak<EditorPreviewModel> model;
};
