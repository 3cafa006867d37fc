#include "Vantile/video/ComponentView.h"

#include "Vantile/document/EditorPreviewModel.h"

ComponentView::ComponentView(const Ref<EditorPreviewModel>& model)
    : model(model) {}
