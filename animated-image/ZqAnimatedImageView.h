#pragma once

#include "platform/foundation/Token.h"
#include "platform/ui/UIImageView.h"

#include <memory>

class CADisplayLink;
class FrameBuffer;
class ZqAnimatedImage;

// Shows a picture, and plays it if it moves. Frames are decoded ahead in the background; one that comes late leaves the
// one before it on screen, none is left out.
class ZqAnimatedImageView : public UIImageView {
public:
    explicit ZqAnimatedImageView(const Ref<UIImage>& image = nullptr);
    ~ZqAnimatedImageView() override;

    // Plays whenever the view is in a window.
    bool autoPlayAnimatedImage() const { return playsByItself; }
    void setAutoPlayAnimatedImage(bool playsByItself);

    // After its last round an image stays on the last frame; starting again gives as many rounds anew.
    void startAnimating() override;
    void stopAnimating() override;
    bool isAnimating() const override;

    // Setting it shows that frame at once.
    int currentAnimatedImageIndex() const { return index; }
    void setCurrentAnimatedImageIndex(int index);

    // Most bytes for decoded frames; 0 leaves it to the memory of the computer. Counts from the next image on.
    qint64 maxBufferSize = 0;
    // Frames that are decoded now.
    int bufferedFrameCount() const;

    void didMoveToSuperview() override { playOrStop(); }
    void didMoveToWindow() override { playOrStop(); }

protected:
    void didInit() override { imageChanged(); }
    void imageChanged() override;
    Ref<UIImage> shownImage() const override;

private:
    void playOrStop();
    void tick(const CADisplayLink& link);
    void show(int index, const Ref<UIImage>& frame);

    Ref<ZqAnimatedImage> moving;
    std::shared_ptr<FrameBuffer> buffer;
    Ref<CADisplayLink> link;
    Token inBackground;

    Ref<UIImage> frame;
    int index = 0;
    // Seconds for which the frame has been on screen, and when that was.
    double shownFor = 0;
    double lastTick = 0;
    int rounds = 0;
    // The next frame is due: it shows as soon as it is there.
    bool isWaiting = false;
    bool playsByItself = true;
};
