#include "platform/ui/TextLines.h"

#include "platform/layers/TextDrawing.h"

#include <algorithm>

namespace {

bool looksAlike(const CTRun& one, const CTRun& other) {
    const auto isSame = [](const CTRun::Glyph& a, const CTRun::Glyph& b) {
        return a.id == b.id && a.x == b.x && a.width == b.width && a.offset == b.offset;
    };
    return one.x == other.x && one.width == other.width && one.font == other.font &&
           (one.attributes == other.attributes || *one.attributes == *other.attributes) &&
           std::ranges::equal(one.glyphs, other.glyphs, isSame);
}

bool looksAlike(const TextLine& one, const TextLine& other) {
    return one.origin == other.origin &&
           std::ranges::equal(one.runs, other.runs, [](const CTRun& a, const CTRun& b) { return looksAlike(a, b); });
}

} // namespace

void TextLines::show(const std::shared_ptr<const TextLayout>& layout) {
    const auto before = std::exchange(shown, layout);
    if (before == layout) return;
    const std::size_t count = layout->lines().size();
    while (ground->sublayers().size() > count)
        ground->sublayers().back()->removeFromSuperlayer();
    for (std::size_t i = 0; i < count; ++i) {
        if (i >= ground->sublayers().size()) {
            ground->addSublayer(make<CALayer>());
        } else if (looksAlike(before->lines()[i], layout->lines()[i])) {
            continue;
        }
        ground->sublayers()[i]->setDrawing(std::make_shared<TextDrawing>(layout->line(i), CGPoint()));
    }
}
