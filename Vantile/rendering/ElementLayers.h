#pragma once

#include "Vantile/items/BaseAdditionalInfo.h"
#include "gradients/Gradient.h"
#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <QString>

using namespace Qt::StringLiterals;

class CALayer;
class CAShapeLayer;
class CGImage;
class CompositionFilterInfo;
class EditorPreviewModel;
class GlassinessInfo;
class ItemIdentifiable;
class UIBackdropView;
class UIView;
struct ImageAnimation;

// What the canvas and exports do alike with the layers of an element, so that both look the same.

// How much smaller looks what turns away.
constexpr double elementPerspective = -0.002;
// An outline of size 1 reaches so many points of the picture beyond it.
constexpr double outlineWidth = 30;
// The scale of all folders in which the element lies; its depth grows with it.
double folderScale(const EditorPreviewModel& element);

// Shows the picture in the colour of its item.
void showPicture(CALayer& layer, const Ref<UIImage>& picture, const Ref<ItemIdentifiable>& item);
// What a picture does by itself, whether or not its element comes and goes in a movement.
inline const QString frameAnimation = u"imageAnimation"_s;
// Plays it as fast and as often as its sticker says; letters go on and on. The frames come from `imageAnimation`.
void playFrames(CALayer& layer, const ImageAnimation& frames, const Ref<ItemIdentifiable>& item);
// Moving stickers keep their colours.
std::optional<Gradient> tint(const Ref<ItemIdentifiable>& item, const Ref<UIImage>& picture);

// The shape of the picture in one colour, grown by the radius on all sides. Any thread.
Ref<CGImage> outlineImage(const Ref<UIImage>& image, const UIColor& color, double radius);
// The same for each frame of a picture that moves, as `imageAnimation` gives them.
ImageAnimation outlineAnimation(const Ref<UIImage>& image, const UIColor& color, double radius,
                                std::function<void()> arrived = nullptr);

// Gives the mask the shape of the settings' sticker, as large as fits into the box, or inverted that of all around it;
// grown by an outline if there is one. False when nothing is masked.
bool shapeMask(CAShapeLayer& mask, const BaseAdditionalInfo& settings, CGSize box, double outline = 0);
// Masks are moved in the measures of `stored`.
CATransform3D maskTransform(const CATransform3D& transform, CGSize stored, CGSize shown);

// The shadow is stored for a layer that is smaller by `scale`.
void castShadow(CALayer& layer, const BaseAdditionalInfo& settings, double scale);
// Shows glass in place of the element, in the shape of its layer, on a page that is so many times as large as the usual
// one. The pane lies in the holder; clear glass has a bright rim.
void showGlass(UIBackdropView& pane, UIView& holder, const Ref<GlassinessInfo>& info, const Ref<CALayer>& shape,
               double pageScale = 1);
// The radius is a part of the shorter side.
void roundCorners(CALayer& layer, double radius, CGSize size);

QString compositingFilter(const CompositionFilterInfo& info);
