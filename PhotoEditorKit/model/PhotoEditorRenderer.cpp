#include "PhotoEditorKit/model/PhotoEditorRenderer.h"

#include "PhotoEditorKit/model/EditState.h"
#include "PhotoEditorKit/model/ImageProcessor.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/Coder.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

namespace {

std::optional<EditState> readState(const QByteArray& data) {
    try {
        return decodeJSON<EditState>(data);
    } catch (const Error&) {
        return std::nullopt;
    }
}

} // namespace

Ref<UIImage> PhotoEditorRenderer::render(const Ref<UIImage>& image, const QByteArray& stateData,
                                         const Ref<UIImage>& base) {
    const auto state = readState(stateData);
    if (!state) return nullptr;
    const Ref<UIImage> baked = state->bakedBasePNG ? UIImage::fromData(*state->bakedBasePNG) : base;
    const Ref<CGImage> pixels = upright(baked ? baked : image)->cgImage();
    if (!pixels) return nullptr;

    const Ref<CIImage> adjusted = ImageProcessor::apply(make<CIImage>(pixels), state->values.effectiveValues());
    const Ref<CGImage> rendered = CIContext().createCGImage(adjusted, adjusted->extent());
    return rendered ? make<UIImage>(rendered) : nullptr;
}
