/*
 * Moves two copies of a block by one number, scrollY, so that the wall seems endless. drift raises
 * it about sixty times a second until the first drag; from then on only the drag writes it, and
 * the drifting does not come back.
 */
#include "Vantile/onboarding/flow/DriftingWall.h"

#include "platform/declarative/declarative.h"

#include <cmath>

Task<> DriftingWall::State::drift(double pointsPerSecond) {
    constexpr double frame = 1.0 / 60;
    while (!userTookOver) {
        co_await Task<>::sleep(frame);
        // Asked again because a drag can begin during the sleep.
        if (!userTookOver) scrollY = scrollY + pointsPerSecond * frame;
    }
}

View DriftingWall::body(const Ref<State>& s) const {
    const View measured = block.onFrameChange([s](const CGRect& frame) {
        if (s->blockHeight != frame.size.height) s->blockHeight = frame.size.height;
    });
    // One picture, so that only its place changes.
    const View both = VStack(gap, {measured, block}).clipped();
    const DragGesture drag{.minimumDistance = 1,
                           .onChanged =
                               [s](const DragGesture::Value& finger) {
                                   s->userTookOver = true;
                                   // The translation counts from the start of the drag, so that
                                   // start is kept: from 100, a finger 30 points up gives 130.
                                   if (!s->dragStart) s->dragStart = s->scrollY;
                                   s->scrollY = *s->dragStart - finger.translation.y;
                               },
                           .onEnded =
                               [s](const DragGesture::Value& finger) {
                                   const double start = s->dragStart.value_or(s->scrollY);
                                   s->dragStart.reset();
                                   withAnimation(Animation::easeOut(0.6),
                                                 [&] { s->scrollY = start - finger.predictedEndTranslation.y; });
                               }};
    const View wall = GeometryReader([s, both, gap = gap](CGSize size) {
                          return live([s, both, gap] {
                                     // Whole pixels: what has been painted is used again.
                                     const double height = s->blockHeight, way = std::round(s->scrollY * 2) / 2;
                                     // With a height of 500 and a gap of 20, a way of 530 gives an
                                     // offset of -10: the second copy has taken the place of the
                                     // first. Until the block is measured nothing moves.
                                     return both.offset(0, height > 0 ? -std::fmod(way, height + gap) : 0);
                                 })
                              .frame(size.width, size.height, Top)
                              .clipped();
                      }).gesture(drag);
    if (env().reduceMotion) return wall;
    return wall.task([s, speed = pointsPerSecond] { return s->drift(speed); });
}
