/*
 * Supplies the colours, fonts and building blocks that the pages of the flows share. Small
 * functions give the colours and fonts, and larger pieces such as FlowTitle, CTAButton and Dots
 * are put together from them. Only FlowPicture and FadeUp keep state: the one its loaded image,
 * the other whether it has been shown. The rest is built from the values it is given.
 */
#include "Vantile/onboarding/flow/FlowStyle.h"

#include "platform/declarative/ScreenRoom.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/NSAttributedString.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIFeedbackGenerator.h"

using namespace Qt::StringLiterals;

constexpr double widestButton = 400;

UIColor flowColor(unsigned rgb, double alpha) {
    // Each pair of hex digits is shifted down, cut to 8 bits and divided by 255: 0xFF6FA5 gives 1,
    // 0.435 and 0.647. Bits above the six digits are ignored, so opacity comes from alpha alone.
    return {double(rgb >> 16 & 0xFF) / 255, double(rgb >> 8 & 0xFF) / 255, double(rgb & 0xFF) / 255, alpha};
}

GradientFill flowFade(const UIColor& color, std::initializer_list<FadeStop> stops) {
    GradientFill fade;
    for (const FadeStop& stop : stops) {
        fade.colors.push_back(color.withAlphaComponent(stop.opacity));
        fade.locations.push_back(stop.location);
    }
    return fade;
}

GradientFill bottomScrim() {
    // The upper 30 percent stay clear, and from 84 percent downwards the black is full.
    return flowFade(UIColor::black(), {{0, 0}, {0.3, 0}, {0.46, 0.35}, {0.58, 0.72}, {0.7, 0.92}, {0.84, 1}, {1, 1}});
}

UIFont displayFont(double size, UIFontWeight weight) {
    // The system font steps in when the family cannot be had.
    return UIFont::ofFamily(u"Unbounded"_s, size, weight).value_or(UIFont::system(size, weight, UIFontDesign::rounded));
}

UIFont bodyFont(double size, UIFontWeight weight) {
    return UIFont::ofFamily(u"Manrope"_s, size, weight).value_or(UIFont::system(size, weight));
}

View FlowTitle::sized(double size) const {
    const UIFont font = displayFont(size, UIFontWeight::bold);
    // Both are shares of the font size. The paragraph style wants a multiple of the font's own
    // line height, hence the division: at size 27 and a line height of 33.75 it is 1.18 * 27 /
    // 33.75 = 0.944, which gives lines of 31.86 points.
    constexpr double line = 1.18, kerning = -0.02;
    NSAttributedString text;
    const auto add = [&](const QString& part, const UIColor& color) {
        text.append(NSAttributedString(
            part, {.font = font,
                   .foregroundColor = color,
                   .kern = kerning * size,
                   .paragraphStyle = NSParagraphStyle{.alignment = alignment,
                                                      .lineHeightMultiple = line * size / font.lineHeight()}}));
    };
    add(title, UIColor::white());
    add(accent, accentColor);
    add(tail, UIColor::white());
    // Fixed in height only: the headline wraps to the width on offer and takes as many lines as it
    // needs.
    return Text(text).font(font).textAlignment(alignment).fixedSize(false, true);
}

View flowSubtitle(const char* key, const UIFont& font, const UIColor& color, double lineSpacing) {
    return Text(key).font(font).foreground(color).lineSpacing(lineSpacing).fixedSize(false, true);
}

FlowPicture::State::State(const FlowPicture& picture)
    : image(UIImage::named(picture.name)) {}

View FlowPicture::body(const Ref<State>& s) const {
    return Image(s->image, ImageSize::resizable).scaledToFill();
}

View FullBleedImage(const QString& name, const Alignment& alignment) {
    // The colour sets the size, and the picture that fills it is clipped; used alone, the picture
    // could push its larger size into the layout.
    return View(UIColor()).overlay(View(FlowPicture{name}), alignment).clipped().ignoresSafeArea();
}

View WordsBesidePicture(const UIColor& ground, const View& words, const View& picture) {
    // pictureShape is width over height, so a picture 800 high is about 450 wide. Both halves may
    // grow without limit and so share the width equally; the limit of 400 holds for the words
    // within theirs.
    constexpr double all = std::numeric_limits<double>::infinity(), around = 24, pictureShape = 950.0 / 1689;
    const View column = words.frame({.maxWidth = widestButton}).padding(flowMargin, 0);
    const View shown = picture.scaledToFit(pictureShape).clipShape(RoundedRectangle(28)).padding(around);
    return ZStack({View(ground).ignoresSafeArea(), HStack(0, {column.frame({.maxWidth = all, .maxHeight = all}),
                                                              shown.frame({.maxWidth = all, .maxHeight = all})})});
}

View CTAButton::body() const {
    const Shape outline = RoundedRectangle(16);
    const auto line = [](const QString& text, const UIFont& font) { return Text(text).font(font.expanded()); };
    const View lines = VStack(1, {line(title, UIFont::system(16, UIFontWeight::heavy)), when(en.has_value(), [&] {
                                      return line(*en, UIFont::system(10.5, UIFontWeight::bold)).opacity(0.8);
                                  })});
    const View ground = style == Style::gradient ? outline.fill(GradientFill{{flowPink(), flowColor(0xE64B86)}})
                                                 : Material(UIBlurEffect::Style::systemUltraThinMaterialDark);
    const View face =
        lines.foreground(UIColor::white())
            .padding(0, 17)
            .fillWidth()
            .background(ground)
            .clipShape(outline)
            .shadow(16, {0, 8}, style == Style::gradient ? flowPink().withAlphaComponent(0.45) : UIColor());
    const View fitting = isScreenWide() ? face.frame({.maxWidth = widestButton}) : face;
    return Button(fitting,
                  [action = action] {
                      UISelectionFeedbackGenerator().selectionChanged();
                      UIImpactFeedbackGenerator(UIImpactFeedbackGenerator::Style::light).impactOccurred(0.7);
                      action();
                  })
        .buttonStyle([](const View& label, bool isPressed) {
            return label.scale(isPressed ? 0.975 : 1).animation(Animation::easeOut(0.12), isPressed);
        });
}

View Dots::body() const {
    return HStack(6, {ForEach(total,
                              [index = index](int i) {
                                  const Shape dot = Capsule();
                                  const GradientFill warm{{flowColor(0xFFD66B), flowColor(0xFFA85C), flowPink()},
                                                          {0, 0.45, 1},
                                                          {0, 0.42},
                                                          {1, 0.58}};
                                  // The current dot is 22 wide, the others 6. With five dots and
                                  // gaps of 6 the row stays 70 wide, whichever dot is current.
                                  return (i == index ? dot.fill(warm) : dot.fill(UIColor::gray(1, 0.25)))
                                      .frame(i == index ? 22 : 6, 6);
                              })})
        .animation(Animation::spring(0.3, 0.8), index);
}

namespace {

struct FadeUp {
    View content;

    struct State : ObservableObject {
        Published<bool> shown = false;
    };

    View body(const Ref<State>& s) const {
        const bool shown = s->shown;
        return content.opacity(shown ? 1 : 0).offset(0, shown ? 0 : 14).onAppear([s, isStill = env().reduceMotion] {
            // Appearing again must not repeat the entrance.
            if (s->shown) return;
            if (isStill) {
                s->shown = true;
            } else {
                withAnimation(Animation::easeOut(0.5), [&] { s->shown = true; });
            }
        });
    }
};

} // namespace

View fadeUp(const View& content) {
    return FadeUp{content};
}

QString templatePreviewName(int index) {
    // Counts from 1 with two digits and starts over after 29: 0 gives Tpl01, 28 gives Tpl29 and 29
    // gives Tpl01 again. The index has to be 0 or more.
    return u"Tpl%1"_s.arg(index % templatePreviews + 1, 2, 10, QChar(u'0'));
}
