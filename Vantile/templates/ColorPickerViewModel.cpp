/*
 * Turns a picked colour into whole degrees and percents and searches for templates by it. Each
 * search clears the list and then gives load a function that fetches 20 templates from an offset.
 */
#include "Vantile/templates/ColorPickerViewModel.h"

#include "platform/graphics/UIColor.h"

#include <cmath>

namespace {

constexpr qint64 limit = 20;
// What has less of a colour, in percent, is a grey.
constexpr double mostOfAGray = 5;

ColorHSV query(const UIColor& color) {
    const auto hsb = color.hsb().value_or(UIColor::HSB{});
    const double saturation = hsb.saturation * 100, value = std::round(hsb.brightness * 100);
    // A saturation of 0.04 is 4 percent, so only the brightness is set: the hue of a near grey
    // says nothing.
    if (saturation <= mostOfAGray) return {.v = value};
    return {.h = std::round(hsb.hue * 360), .s = std::round(saturation), .v = value};
}

} // namespace

ColorPickerViewModel::ColorPickerViewModel(Ref<TemplatesNetworkManager> networkManager)
    : networkManager(std::move(networkManager)) {}

Task<> ColorPickerViewModel::search(UIColor color) {
    clear();
    co_await load([manager = networkManager, sought = query(color)](qint64 offset) {
        return manager->searchByColor(sought, limit, offset);
    });
}
