#pragma once

#include "Vantile/items/ItemAdditionalInfo.h"
#include "gradients/Gradient.h"
#include "tests/support/TemporaryHome.h"

#include <gtest/gtest.h>

class Font;
class QImage;
class UIImage;

// Tests with the fonts that the program ships, and with texts that have pictures.
class Lettering : public testing::Test {
protected:
    Lettering();
    ~Lettering() override;

    // By its id in the catalogue.
    static Ref<Font> font(const char* id, const std::optional<Gradient>& tint = std::nullopt);
    static Ref<ItemAdditionalInfo> text(const QString& words);
    // As thumbnails and exports get it; empty if there is none.
    static QImage picture(const Ref<Font>& font, const Ref<ItemAdditionalInfo>& settings, double scale = 1);

private:
    const TemporaryHome home;
};
