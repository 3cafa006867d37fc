#pragma once

#include "platform/foundation/Published.h"

#include <QString>

#include <optional>
#include <vector>

class ComponentView;
class EditorGroupModel;
class EditorPreviewModel;
class UIContextMenuConfiguration;

// Whose elements lie on a timeline, and what happens to them there.
class ComponentsViewDataSource {
public:
    virtual const Published<std::vector<Ref<EditorPreviewModel>>>& previewModelsPublisher() const = 0;
    // In whose order the bars lie; without a group, in that of the elements.
    virtual const Published<Ref<EditorGroupModel>>& rootGroupPublisher() const = 0;
    virtual const Published<std::optional<QString>>& focusedModelIDPublisher() const = 0;

    virtual Ref<ComponentView> makeComponentView(const Ref<EditorPreviewModel>& model) = 0;
    // Nothing for a tap beside the bars.
    virtual void selectComponent(const Ref<EditorPreviewModel>& model) = 0;
    virtual void editComponent(const Ref<EditorPreviewModel>& model) = 0;
    virtual Ref<UIContextMenuConfiguration> contextMenuConfiguration(const Ref<EditorPreviewModel>& model) = 0;
    // For one of the clips behind the elements.
    virtual Ref<UIContextMenuConfiguration> clipMenu(int /*clip*/) { return nullptr; }

protected:
    ~ComponentsViewDataSource() = default;
};
