#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"
#include "platform/graphics/UIImage.h"

#include <QByteArray>

class CGImage;
class QImage;

// The pictures in an image file. What kind it is, its content tells, never its name. Usable on any thread.
class CGImageSource : public Object {
public:
    enum class Type { jpeg, png, gif, tiff, bmp, ico, heic, webp };

    // Nothing for other kinds of files, or when not even the size of the first picture can be read or borne.
    static Ref<CGImageSource> create(const QByteArray& data);

    virtual Type type() const = 0;
    virtual int count() const { return 1; }
    // Of the stored pixels.
    virtual CGSize size(int index) const = 0;
    virtual UIImageOrientation orientation() const { return UIImageOrientation::up; }

    // GIF only. 0 plays is endless; the delay is the seconds that a frame stays, as the file says.
    virtual int loopCount() const { return 0; }
    virtual double delay(int /*index*/) const { return 0; }
    // The earliest frame that must be decoded to arrive at this one, unless the one before it was read last.
    virtual int firstNeeded(int index) const { return index; }

    // In sRGB, not turned upright; frames of an animation as they are seen. Nothing when damaged or cut off.
    Ref<CGImage> image(int index) const;
    // Upright, and on no side longer than that. Never enlarged.
    Ref<CGImage> thumbnail(int maxPixelSize) const;

protected:
    // The picture, or a smaller form that is not below `atLeast` on its longer side where the format has that for free.
    virtual QImage read(int index, int atLeast) const = 0;
};
