/*
 * Lays out a text whose letters are small films and draws it frame by frame. The work goes through
 * a Scene, which scene() fills with the places of the letters, one film for each distinct letter
 * and a scale. From there makeImage() and file() draw all frames at once and encode them, while
 * makeMovingImage() wraps the Scene in a picture that draws a frame when it is asked for. Films
 * and middle frames are cached by letter alone, so clearCache() has to come before another colour
 * or other files can show.
 */
#include "Vantile/rendering/AnimatedImageCreator.h"

#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/items/Font.h"
#include "animated-image/ZqImage.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <algorithm>
#include <cmath>

namespace {

// Of a frame in which no letter moves any more.
constexpr double longestDuration = 5;

} // namespace

// A text with all its letters in their places, ready to be drawn frame by frame.
struct AnimatedImageCreator::Scene {
    std::vector<PathBoxLocation> boxes;
    // Has an entry only where a film was found, so frame() and duration() use the films without a
    // test for null.
    QHash<QString, Ref<ZqImage>> letters;
    // Stays empty unless makeMovingImage() sets it, so encoded texts have no plate behind them.
    CGPath plate;
    UIColor plateColor;
    CGRect bounds;
    double scale = 1;
    int frameCount = 1;
    double lastDelay = 0;

    Ref<UIImage> frame(int index) const;
    double duration(int index) const;
    QByteArray encoded(ZqImageType type) const;
};

// Gives the middle picture where cgImage() is asked, and draws from the scene where frames are.
// The scene holds its own references to the films, so clearCache() doesn't take them away.
class AnimatedImageCreator::MovingImage final : public UIImage, public ZqAnimatedImage {
public:
    MovingImage(const UIImage& middle, Scene scene)
        : UIImage(middle.cgImage(), middle.scale())
        , scene(std::move(scene)) {}

    int animatedImageFrameCount() const override { return scene.frameCount; }
    int animatedImageLoopCount() const override { return 0; }
    qint64 animatedImageBytesPerFrame() const override { return cgImage()->bytesPerRow() * cgImage()->height(); }
    Ref<UIImage> animatedImageFrameAtIndex(int index) const override { return scene.frame(index); }
    double animatedImageDurationAtIndex(int index) const override { return scene.duration(index); }

private:
    const Scene scene;
};

AnimatedImageCreator::AnimatedImageCreator(const Ref<Font>& font, const Ref<PathInfo>& pathInfo,
                                           const TextBackgroundInfo& textBackgroundInfo)
    : StaticImageCreator(font, pathInfo, textBackgroundInfo)
    , animatedImageFont(as<AnimatedImageFontModel>(model)) {
    // While the base constructor runs, a virtual call doesn't reach the cellSize() of this class,
    // so the sizes are set to its 256 here.
    mappingLetterSize = AnimatedImageCreator::cellSize();
    letterSize = AnimatedImageCreator::cellSize();
}

Ref<CGImage> AnimatedImageCreator::letterImage(const QString& letter) {
    if (const auto cached = middleFrames.constFind(letter); cached != middleFrames.constEnd()) return *cached;
    const auto moving = animatedLetterImage(letter);
    // Of 9 frames this is the one at index 4.
    const auto middle = moving ? moving->animatedImageFrameAtIndex(moving->animatedImageFrameCount() / 2) : nullptr;
    if (!middle || !middle->cgImage()) return emptyLetter();
    return middleFrames[letter] = middle->cgImage();
}

void AnimatedImageCreator::clearCache() {
    middleFrames.clear();
    films.clear();
}

Ref<ZqImage> AnimatedImageCreator::animatedLetterImage(const QString& letter) const {
    // A null entry counts as known, too: a file that gave no picture isn't read again before
    // clearCache().
    if (const auto known = films.constFind(letter); known != films.constEnd()) return *known;
    const auto folder = animatedImageFont->resourcesDirectoryURL();
    const auto name = plainFileName(AnimatedImageFontModel::letterFileName(letter));
    // Leaves no entry behind, so a letter is looked up again once its folder is known.
    if (!folder || !name || letter == u" ") return nullptr;
    return films[letter] = ZqImage::fromFile(appendingPathComponent(*folder, *name).toLocalFile(), font->tintColor);
}

AnimatedImageCreator::Scene AnimatedImageCreator::scene(const NSAttributedString& text, double inset,
                                                        double longestSide) {
    // Initializers in braces run in order, so the text is laid out before its bounds are asked.
    // The negative inset grows them on each side.
    Scene scene{.boxes = layoutPathText(text),
                .bounds = letterLayout.textBounds().insetBy(-inset, -inset),
                .frameCount = int(std::max<qint64>(animatedImageFont->frameCount.value_or(1), 1)),
                .lastDelay = animatedImageFont->animationDelay.value_or(0)};
    for (const PathBoxLocation& box : scene.boxes) {
        if (scene.letters.contains(box.letter)) continue;
        if (const auto image = animatedLetterImage(box.letter)) scene.letters[box.letter] = image;
    }
    // Only ever shrinks. With 1200 as the longest side, bounds of 2400 by 600 give 0.5, while 300
    // by 100 would give 4 and stay at 1.
    scene.scale = std::min(1.0, longestSide / std::max(scene.bounds.width(), scene.bounds.height()));
    return scene;
}

Ref<UIImage> AnimatedImageCreator::Scene::frame(int index) const {
    return UIGraphicsImageRenderer(bounds.size * scale, 1).image([&](CGContext& context) {
        // Scaled first, so that the shift and the boxes below stay in units of the layout.
        context.scaleBy(scale, scale);
        context.translateBy(-bounds.minX(), -bounds.minY());
        context.fill(plate, plateColor);
        QHash<QString, Ref<UIImage>> frames;
        for (auto letter = letters.begin(); letter != letters.end(); ++letter) {
            // A film that has ended leaves its letter out: one of 10 frames is drawn at 0 to 9,
            // not at 10. A picture that reports 0 frames still appears at index 0.
            if (index < std::max((*letter)->animatedImageFrameCount(), 1))
                frames[letter.key()] = (*letter)->animatedImageFrameAtIndex(index);
        }
        for (const PathBoxLocation& box : boxes) {
            const auto frame = frames.value(box.letter);
            if (!frame) continue;
            context.saveGState();
            // Turns the letter about the middle of its box: a box 256 wide is drawn from -128 to
            // 128.
            context.translateBy(box.frame.midX(), box.frame.midY());
            context.rotate(box.angle);
            frame->draw(context, {{-box.frame.width() / 2, -box.frame.height() / 2}, box.frame.size});
            context.restoreGState();
        }
    });
}

// The quickest letter sets the pace: 0.1 and 0.04 give 0.04. Letters that have ended don't count,
// and the last frame takes the font's delay instead if a letter still has a picture there.
double AnimatedImageCreator::Scene::duration(int index) const {
    double shortest = longestDuration;
    bool isMoving = false;
    for (const auto& letter : letters) {
        if (index >= letter->animatedImageFrameCount()) continue;
        shortest = std::min(shortest, letter->animatedImageDurationAtIndex(index));
        isMoving = true;
    }
    return isMoving && index == frameCount - 1 ? lastDelay : shortest;
}

QByteArray AnimatedImageCreator::Scene::encoded(ZqImageType type) const {
    if (boxes.empty() || bounds.isEmpty()) return {};
    ZqImageEncoder encoder(type);
    for (int i = 0; i < frameCount; ++i)
        encoder.addImage(frame(i), duration(i));
    return encoder.encode();
}

Ref<UIImage> AnimatedImageCreator::makeImage(const NSAttributedString& text, bool /*padToMinimumSize*/) {
    const QByteArray bytes = scene(text, 0, 1200).encoded(ZqImageType::webp);
    return bytes.isEmpty() ? nullptr : ZqImage::fromData(bytes);
}

Ref<UIImage> AnimatedImageCreator::makeMovingImage(const NSAttributedString& text) {
    const Ref<UIImage> middle = StaticImageCreator::makeImage(text, false);
    if (!middle) return nullptr;
    const Gradient& plate = textBackgroundInfo.color;
    const CGPath shape = plate.isClear() ? CGPath() : textPlate(lineRects(text));
    // The infinite side keeps scene() from shrinking; the scale comes from density() in the next
    // step.
    Scene moving = scene(text, textInset(), HUGE_VAL);
    moving.scale = density(moving.bounds.size);
    // Boxes are drawn in their order, so this changes which of two overlapping letters lies on
    // top.
    if (animatedImageFont->reverse) std::ranges::reverse(moving.boxes);
    moving.plate = shape;
    moving.plateColor = plate.color;
    return make<MovingImage>(*middle, std::move(moving));
}

QByteArray AnimatedImageCreator::file(const QString& text, const QString& fileExtension, bool /*padToMinimumSize*/) {
    const bool isGif = fileExtension == u"gif";
    if (!isGif && fileExtension != u"webp") return {};
    const NSAttributedString styled(text, font->textAttributes(letterSize));
    return scene(styled, textInset(), 2048).encoded(isGif ? ZqImageType::gif : ZqImageType::webp);
}
