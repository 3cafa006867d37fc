#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <functional>
#include <memory>
#include <vector>

class CGImage;
class CIFilter;
class UIColor;
enum class UIImageOrientation;

namespace filters {
struct Canvas;
struct Recipe;
} // namespace filters

// A picture that is not painted yet: what it is made of and how. Making one costs next to nothing; a CIContext works it
// out. Immutable, for any thread, and known by its identity.
class CIImage : public Object {
public:
    // From (0, 0) on, one unit a pixel. The numbers of a grey image are a mask's, not light.
    explicit CIImage(const Ref<CGImage>& image);
    // Without end.
    explicit CIImage(const UIColor& color);
    explicit CIImage(filters::Recipe recipe);
    ~CIImage() override;

    static Ref<CIImage> empty();
    // A picture of a film: it is put elsewhere quickly, and looks as on a layer.
    static Ref<CIImage> ofFilm(const Ref<CGImage>& image);
    // One whose pixels are only worked out where they are seen: `read` fills a part, `whole` gives all of them for
    // whoever shows it at another size. Opaque.
    static Ref<CIImage> ofFilm(CGSize size, std::function<void(const filters::Canvas& part)> read,
                               std::function<Ref<CGImage>()> whole);

    // Clear beyond it.
    const CGRect& extent() const;

    Ref<CIImage> transformed(const CGAffineTransform& transform) const;
    // Turned as the orientation says, at the place where it was.
    Ref<CIImage> oriented(UIImageOrientation orientation) const;
    Ref<CIImage> cropped(const CGRect& rect) const;
    // The pixels at the edges go on without end.
    Ref<CIImage> clampedToExtent() const;
    Ref<CIImage> composited(const Ref<CIImage>& background) const;

    // What would make the photo look better: vibrance, highlights and shadows, a tone curve.
    std::vector<CIFilter> autoAdjustmentFilters() const;

    const filters::Recipe& recipe() const { return *recipe_; }

private:
    const std::unique_ptr<const filters::Recipe> recipe_;
};
