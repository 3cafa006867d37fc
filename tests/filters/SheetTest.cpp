#include "platform/graphics/CGImage.h"
#include "tests/filters/Pictures.h"

#include <gtest/gtest.h>

TEST(Sheets, colorFilters) {
    const auto picture = photo();
    std::vector<Named> all{{"original", picture->pixels()}};
    const auto add = [&](const char* name, std::initializer_list<CIFilter::Parameter> parameters) {
        all.push_back({name, filtered(picture, name, parameters)});
        EXPECT_FALSE(all.back().picture.isNull()) << name;
    };
    add("CIPhotoEffectNoir", {});
    add("CIVignette", {{"inputRadius", 0.5}, {"inputIntensity", 10.5}});
    add("CISharpenLuminance", {{"inputSharpness", 0.5}});
    add("CISepiaTone", {{"inputIntensity", 0.5}});
    add("CIBloom", {{"inputIntensity", 0.5}});
    add("CIGloom", {{"inputIntensity", 0.5}});
    add("CIVibrance", {{"inputAmount", 0.5}});
    add("CIPhotoEffectTransfer", {});
    add("CIPhotoEffectInstant", {});
    add("CIPhotoEffectMono", {});
    add("CIPhotoEffectProcess", {});
    add("CIColorPosterize", {{"inputLevels", 6}});
    add("CIEdges", {{"inputIntensity", 0.5}});
    add("CIGaussianBlur", {{"inputRadius", 5}});
    add("CIBoxBlur", {{"inputRadius", 8}});
    add("CIBokehBlur", {{"inputRadius", 8}});
    add("CIMotionBlur", {{"inputRadius", 8}});
    add("CIBokehBlur", {{"inputRadius", 30}});
    sheet("filters-colors-and-blurs", 4, all);
}
