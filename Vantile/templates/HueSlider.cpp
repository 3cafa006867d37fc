/*
 * Draws a strip of greys and hues and turns a place on it into a colour. Positions run from 0 to
 * 1: colorAt() maps them to colours, and positionOf() goes roughly the other way, to place the
 * thumb when the state is made. From then on a drag writes both the position and the binding; the
 * thumb takes its place from the one and its fill from the other.
 */
#include "Vantile/templates/HueSlider.h"

#include "platform/declarative/DragGesture.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double thumbSize = 28, trackHeight = 10;
// Drags snap to these steps, so tiny movements of the finger do not set the binding anew.
constexpr int positionSteps = 240;

// Parts of the strip, from left to right, and the greys at their inner ends.
constexpr double blackSegment = 0.12, colorSegment = 0.68, graySegment = 0.2;
constexpr double lightestBlack = 0.28, darkestGray = 0.6;

// Position 0.06 is the middle of the black part, a grey of 0.14; 0.46 is the middle of the
// colours, hue 0.5; 0.9 is the middle of the light greys, 0.8.
UIColor colorAt(double position) {
    if (position < blackSegment) return UIColor::gray(position / blackSegment * lightestBlack);
    const double behindBlack = position - blackSegment;
    if (behindBlack < colorSegment) return UIColor::hsb(behindBlack / colorSegment, 1, 1);
    return UIColor::gray(darkestGray + (behindBlack - colorSegment) / graySegment * (1 - darkestGray));
}

// Colours that the strip lacks get a place near their kind. A hue loses its saturation and
// brightness, a grey of 0.3 is held at the end of the black part, and greys above 0.35 and up to
// 0.6 land where the light part begins, at 0.8.
double positionOf(const UIColor& color) {
    constexpr double mostOfAGray = 0.05, mostOfABlack = 0.35;
    const auto hsb = color.hsb().value_or(UIColor::HSB{});
    if (hsb.saturation > mostOfAGray) return blackSegment + colorSegment * hsb.hue;
    if (hsb.brightness <= mostOfABlack) return std::min(hsb.brightness / lightestBlack, 1.0) * blackSegment;
    const double lightness = std::clamp((hsb.brightness - darkestGray) / (1 - darkestGray), 0.0, 1.0);
    return blackSegment + colorSegment + lightness * graySegment;
}

View track() {
    const GradientFill colors{.colors = {{0, 0, 0},
                                         {0.12, 0.12, 0.12},
                                         {1, 0, 0},
                                         {1, 0.5, 0},
                                         {1, 1, 0},
                                         {0.5, 1, 0},
                                         {0, 1, 0},
                                         {0, 1, 0.5},
                                         {0, 1, 1},
                                         {0, 0.5, 1},
                                         {0, 0, 1},
                                         {0.5, 0, 1},
                                         {1, 0, 1},
                                         {1, 0, 0.5},
                                         {0.6, 0.6, 0.6},
                                         {0.8, 0.8, 0.8},
                                         {1, 1, 1}},
                              .start = {0, 0.5},
                              .end = {1, 0.5}};
    const Shape outline = RoundedRectangle(trackHeight / 2);
    return outline.fill(colors)
        .overlay(outline.stroke(UIColor::gray(1, 0.25)))
        .frame({}, trackHeight)
        .shadow(8, {0, 4}, UIColor::gray(0, 0.35));
}

} // namespace

HueSlider::State::State(const HueSlider& slider)
    : position(positionOf(slider.selectedColor.get())) {}

View HueSlider::body(const Ref<State>& s) const {
    return GeometryReader([s, selected = selectedColor](CGSize size) {
        // The way of the thumb's centre is one thumb shorter than the strip, so that it does not
        // stick out: at a width of 328 it runs from 14 to 314.
        const double way = size.width - thumbSize;
        const View thumb = live([s, selected, way, height = size.height] {
            return Circle()
                .fill(selected.get())
                .overlay(Circle().strokeBorder(UIColor::gray(1, 0.9), 2))
                .frame(thumbSize, thumbSize)
                .shadow(3, {0, 1}, UIColor::gray(0, 0.25))
                .position(way * s->position + thumbSize / 2, height / 2);
        });
        const auto follow = [s, selected, way](const DragGesture::Value& finger) {
            // Undoes the placing of the thumb; past the ends the position stays 0 or 1. At a width
            // of 328, a finger at 100 gives 86 / 300 = 0.2867, which snaps to 69 / 240 = 0.2875.
            const double part = std::clamp((finger.location.x - thumbSize / 2) / way, 0.0, 1.0);
            const double position = std::round(part * positionSteps) / positionSteps;
            if (position == s->position) return;
            s->position = position;
            selected.set(colorAt(position));
        };
        return ZStack({track(), thumb})
            .frame(size.width, size.height)
            .gesture({.minimumDistance = 0, .onChanged = follow});
    });
}
