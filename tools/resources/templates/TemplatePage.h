#pragma once

#include "gradients/GradientType.h"
#include "platform/graphics/Geometry.h"
#include "tools/resources/components/TextElement.h"

#include <QDir>
#include <QPainterPath>

#include <optional>

class EditorModel;
class UIImage;
enum class AnimationEffect : unsigned char;

// Which part of a photo is seen. With a zoom of 1 it is as much as the frame can show.
struct PhotoPart {
    CGPoint middle{0.5, 0.5};
    double zoom = 1;
};

struct PhotoFrame {
    PhotoPart part = {};
    double corner = 0;
    double turn = 0; // in degrees, as everywhere here
    Effects effects = {};
};

struct Letters {
    enum class Side { left, middle, right };

    const char* font; // its id in the catalogue
    double size;
    std::uint32_t color = 0xFFFFFF;
    // Which side of the lines stands at the given place.
    Side side = Side::left;
    // 300 puts a line's height between two letters.
    double spacing = 0;
    // Of lines, as a part of their natural height.
    double leading = 1;
    double turn = 0;
    std::optional<GradientType> gradient = {};
    Effects effects = {};
};

struct StickerLook {
    double turn = 0;
    std::optional<std::uint32_t> tint = {};
    Effects effects = {};
};

// Builds a page from real elements: what comes later lies in front. All measures are units of which 270 make the
// shorter side of the page.
class TemplatePage {
public:
    // Photos are found in their folder by their names without ending. Files go into the project's.
    TemplatePage(const Ref<EditorModel>& page, const QDir& photos);

    CGSize size() const;

    // What lies behind everything

    void ground(std::uint32_t color);
    void ground(GradientType gradient);
    // A picture of the catalogue, such as "Patterns", "terrazzo.webp".
    void ground(const char* pack, const char* picture, std::optional<std::uint32_t> tint = {});
    // The clip that the program ships.
    void evening();
    // A film of the photo, in which the page moves slowly from one part of it to another.
    void film(const char* photo, PhotoPart from, PhotoPart to);

    // Elements. What they return is for settings that are rare.

    // `place` is on the base line of the first line.
    ItemAdditionalInfo& text(const char* words, CGPoint place, const Letters& letters);

    // Another photo that is put in its place fills the frame, too.
    ItemAdditionalInfo& photo(const char* name, const CGRect& frame, const PhotoFrame& look = {});
    // Seen in a shape.
    ItemAdditionalInfo& photo(const char* name, const QPainterPath& shape, const PhotoFrame& look = {});

    ItemAdditionalInfo& shape(const QPainterPath& path, std::uint32_t color, double opacity = 1);
    ItemAdditionalInfo& box(const CGRect& frame, std::uint32_t color, double corner = 0, double turn = 0,
                            const Effects& effects = {});
    ItemAdditionalInfo& line(CGPoint from, CGPoint to, double width, std::uint32_t color);
    // Darkness that grows toward one side of the frame: words on photos need it.
    enum class Toward { top, bottom };
    ItemAdditionalInfo& shade(const CGRect& frame, Toward side, double opacity, std::uint32_t color = 0);

    // Of the catalogue, such as "Garden", "tulip.png". `width` is that of its picture.
    ItemAdditionalInfo& sticker(const char* pack, const char* picture, CGPoint middle, double width,
                                const StickerLook& look = {});

    // Films only: it comes with the page, after so many seconds at rest.
    static Effects arriving(AnimationEffect effect, double seconds);

    void finish();

private:
    void setBackdrop(const Ref<class Backdrop>& backdrop);
    void setClip(const QString& name);
    QString write(const QString& name, const QByteArray& bytes);
    QString drawn(const QString& name, CGSize size, const std::function<void(class QPainter&)>& draw);
    Ref<class Sticker> picture(const QString& file, bool isPhoto) const;
    QString cutPhoto(const char* name, CGSize size, PhotoPart part);
    ItemAdditionalInfo& add(const Ref<EditorPreviewModel>& element, const CGRect& frame);
    ItemAdditionalInfo& add(const Ref<Sticker>& sticker, const CGRect& frame, double turn, const Effects& effects);

    const Ref<EditorModel> page;
    const QDir photos;
    int files = 0;
};

// Shapes for photos and colours.
QPainterPath rectangle(const CGRect& frame, double corner = 0);
QPainterPath circle(CGPoint middle, double radius);
// A door with a round top.
QPainterPath arch(const CGRect& frame);
// Rays around a disc, as on a price tag.
QPainterPath burst(CGPoint middle, double radius, int rays, double depth);
QPainterPath polygon(std::initializer_list<CGPoint> corners);
// A closed smooth line through these points.
QPainterPath blob(const std::vector<CGPoint>& points);
