#pragma once

#include "MetalEngine/MetalEngine.h"
#include "MetalEngine/MetalEngineSubjectLayer.h"

#include <QImage>

// One picture that turns to dust: grain by grain it breaks up from the left to the right, drifts off and fades.
class DustCloud final : public MetalEngineSubjectLayer, public MetalEngineSubject {
public:
    // By then nothing is left.
    static constexpr double lastPhase = 4;

    // The picture stood in the frame.
    DustCloud(const QImage& picture, const CGRect& frame);

    // 0 … 4. It is seen after the next frame.
    double phase() const { return now; }
    void setPhase(double phase);

    void update(MetalEngineSubjectContext& context) override;

private:
    // Two pixels wide and high.
    const QImage picture;
    Ref<MTLBuffer> grains;
    double now = 0;
};
