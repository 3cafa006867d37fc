/*
 * Draws sliders and toasts into one tall window and compares chosen pixels with the colours they
 * should have. Small helpers place the views, one slider is caught in the middle of a drag, and a
 * single picture then serves all comparisons. The same state is saved as a file for the eye.
 */
#include "PellamComponents/BigSlider.h"
#include "PellamComponents/ToastView.h"
#include "tests/support/ScreenDriver.h"

#include <QColor>

// For the eye there is build/pictures/gallery-components.png, to be laid over the picture of the look as that of the
// gallery. The colours here are those of that picture.
TEST(LookTest, slidersAndToastsLookAsTheyShould) {
    ScreenDriver screen;
    screen.window().setFrame({0, 0, 1700, 1857});
    screen.window().setBackgroundColor({22 / 255.0, 21 / 255.0, 19 / 255.0});
    const auto addSlider = [&](const char* title, double value, double top) {
        const auto slider = make<BigSlider>(CGRect(51, top, 344, 83));
        slider->title = QString::fromUtf8(title);
        slider->valueDescription = [](double now) {
            return QString::number(std::lround(now * 100)) + QLatin1Char('%');
        };
        slider->additionalPoints = std::vector{0.5};
        slider->value = value;
        screen.window().addSubview(slider);
        return slider;
    };
    addSlider("Size", 0.58, 711);
    addSlider("Size", 0.3, 829);
    addSlider("Blur", 0.2, 959)->setEnabled(false);
    const auto addToast = [&](const char* title, const char* message, double top) {
        const auto toast = make<ToastView>();
        toast->setTitle(QString::fromUtf8(title));
        toast->setMessage(QString::fromUtf8(message));
        toast->setFrame({{1275, top}, toast->bounds().size});
        screen.window().addSubview(toast);
    };
    addToast("Saved", "Your video is in Photos.", 317);
    addToast("Downloading template", "48%", 393);
    screen.wait(0.1);
    // The finger is not lifted, so the picture shows the second slider held and grown. Its thumb
    // has come to stand under the finger at 175.5, which is why the left side of its ring is
    // sought at 154.
    screen.touchDown({140, 885});
    screen.moveTo({160, 885});
    screen.moveTo({175.5, 885});
    screen.wait(0.5);
    screen.save("gallery-components");
    const QImage picture = screen.picture(1);

    // The middle of a slider's track lies 56 below its top: 711 + 56 = 767. A disabled colour is
    // half way between the usual one and the ground, for red (255 + 22) / 2, about 0x8B.
    const struct {
        const char* name;
        int x, y;
        QRgb color;
    } points[] = {{"slider, filled", 100, 767, 0xFFDE54},
                  {"ring of its thumb", 237, 767, 0xFFFFFF},
                  {"within the ring", 246, 767, 0xFFDE54},
                  {"slider, empty", 300, 767, 0x2C2B2D},
                  {"above it", 300, 755, 0x161513},
                  {"held, at its upper edge", 100, 860, 0xFFDE54},
                  {"its larger ring", 154, 885, 0xFFFFFF},
                  {"its empty part", 300, 910, 0x2C2B2D},
                  {"beyond its lower edge", 300, 914, 0x161513},
                  {"disabled, filled", 100, 1015, 0x8B7933},
                  {"disabled, empty", 200, 1015, 0x212020},
                  {"toast", 1500, 320, 0xDC8C44},
                  {"between two toasts", 1500, 387, 0x161513},
                  {"end of the lower toast", 1647, 425, 0xDC8C44},
                  {"beyond it", 1651, 425, 0x161513}};
    for (const auto& [name, x, y, expected] : points) {
        // QColor ignores the alpha of a QRgb, so the table can leave it out.
        const QColor seen = picture.pixelColor(x, y), wanted(expected);
        // The channel that is farthest off decides, so two that match cannot hide a third.
        const int difference = std::max({std::abs(seen.red() - wanted.red()), std::abs(seen.green() - wanted.green()),
                                         std::abs(seen.blue() - wanted.blue())});
        EXPECT_LE(difference, 3) << name << ": " << seen.name().toStdString();
    }
}
