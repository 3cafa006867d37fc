/*
 * Keeps the newest picture of a player as the contents of a layer and fits it into the bounds.
 * Pictures arrive through a subscription to the player. Each change of player, gravity, bounds or
 * contents ends in `layOut`, which picks the part of the film that is seen and tells the player
 * how many pixels that takes.
 */
#include "platform/media/AVPlayerLayer.h"

#include "platform/media/AVPlayer.h"

namespace {

constexpr double pixelsPerPoint = 2;

} // namespace

AVPlayerLayer::AVPlayerLayer(const Ref<AVPlayer>& player) {
    layOut();
    setPlayer(player);
}

AVPlayerLayer::~AVPlayerLayer() = default;

void AVPlayerLayer::setPlayer(const Ref<AVPlayer>& player) {
    if (player_ == player) return;
    player_ = player;
    pictures = {};
    if (!player) {
        setContents(nullptr);
        return;
    }
    // The new player has not heard from this layer yet, and the contents may stay as they are.
    layOut();
    // Until the new player has a picture, the last one of the former player stays.
    if (!player->currentItem()) setContents(nullptr);
    pictures = player->picture().sink(weakly(this, [](AVPlayerLayer& self, const Ref<CGImage>& picture) {
        // Null from a player that has an item only means that no picture is there yet.
        if (!picture && self.player_->currentItem()) return;
        self.setContents(picture);
    }));
}

void AVPlayerLayer::setVideoGravity(AVLayerVideoGravity videoGravity) {
    gravity = videoGravity;
    layOut();
}

void AVPlayerLayer::setBounds(const CGRect& bounds) {
    CALayer::setBounds(bounds);
    layOut();
}

void AVPlayerLayer::setContents(const Ref<CGImage>& contents) {
    CALayer::setContents(contents);
    layOut();
}

// Nothing of the film lies outside of the bounds, whether the layer clips or not.
void AVPlayerLayer::layOut() {
    setContentsGravity(gravity == AVLayerVideoGravity::resizeAspect ? ContentsGravity::resizeAspect
                                                                    : ContentsGravity::resize);
    CGRect part{0, 0, 1, 1};
    const CGSize room = bounds().size;
    if (gravity == AVLayerVideoGravity::resizeAspectFill && contents() && room.width > 0 && room.height > 0) {
        // A film of 1920 by 1080 in a square room has `film` 1.78 and `wanted` 1: the part is
        // 0.5625 wide, begins at 0.21875 and has the full height.
        const double film = double(contents()->width()) / contents()->height(), wanted = room.width / room.height;
        const double width = std::min(wanted / film, 1.0), height = std::min(film / wanted, 1.0);
        part = {(1 - width) / 2, (1 - height) / 2, width, height};
    }
    setContentsRect(part);
    if (player_ && room.width > 0 && room.height > 0) player_->showWithin(shownSide(part));
}

// How long the longer side of the film is on the screen.
double AVPlayerLayer::shownSide(const CGRect& part) const {
    const CALayer* window = this;
    while (const CALayer* above = window->superlayer())
        window = above;
    const CGRect room = bounds();
    const auto onScreen = [&](double x, double y) { return convertPoint({x, y}, *window); };
    // Measured between corners in the topmost layer, so scaling and turning on the way up count.
    // Dividing by the part adds what is cut off: 100 points that show 0.5625 of the width stand
    // for 178 points, or 356 pixels.
    const CGPoint corner = onScreen(room.minX(), room.minY());
    const double width = distance(corner, onScreen(room.maxX(), room.minY())) / part.width(),
                 height = distance(corner, onScreen(room.minX(), room.maxY())) / part.height();
    return std::max(width, height) * pixelsPerPoint;
}
