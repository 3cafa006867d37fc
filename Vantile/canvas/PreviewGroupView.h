#pragma once

#include "Vantile/rendering/PreviewView.h"

class EditorGroupModel;

// Shows a group of elements: the canvas puts their views into `contentView`. Opacity, shadow, mask, corners and
// animations of the group are those of all of them together.
class PreviewGroupView final : public PreviewView {
public:
    explicit PreviewGroupView(const Ref<EditorGroupModel>& group);

    const Ref<EditorGroupModel> group;
    const Ref<UIView> contentView = make<UIView>();

    Ref<BaseAdditionalInfo> additionalInfo() const override;
    bool hasContentPreview() const override { return false; }
    Ref<CALayer> snapshotLayer() const override { return backLayer; }
    CGSize contentSize() const override;

protected:
    void bindModel() override;

private:
    const Ref<UIView> backView = make<UIView>();
    const Ref<UIView> animationView = make<UIView>();
};
