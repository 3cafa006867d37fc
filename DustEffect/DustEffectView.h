/*
 * A view whose own layer is a DustEffectLayer; touches are switched off, so they reach what lies
 * below.
 */
#pragma once

#include "DustEffect/DustEffectLayer.h"
#include "platform/ui/UIView.h"

class DustEffectView final : public UIView {
public:
    explicit DustEffectView(const CGRect& frame = {})
        : UIView(frame, make<DustEffectLayer>())
        , dustLayer(as<DustEffectLayer>(layer())) {
        setUserInteractionEnabled(false);
    }

    const Ref<DustEffectLayer> dustLayer;
};
