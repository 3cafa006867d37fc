#pragma once

#include "platform/declarative/Shape.h"
#include "platform/graphics/UIFont.h"

#include <span>

// What the pages of the onboarding flows are made of. A world of its own: ink, pink and wide headlines.

constexpr double flowMargin = 22;

// Six digits: 0xFF6FA5.
UIColor flowColor(unsigned rgb, double alpha = 1);
inline UIColor flowYellow() {
    return flowColor(0xFFC94D);
}
inline UIColor flowPink() {
    return flowColor(0xFF6FA5);
}
inline UIColor flowInk() {
    return flowColor(0x0A0A0C);
}
inline UIColor flowInkGreen() {
    return flowColor(0x0A0C0B);
}
inline UIColor flowGreen() {
    return flowColor(0x43C683);
}
inline UIColor flowDim() {
    return UIColor::gray(1, 0.58);
}
inline UIColor flowLine() {
    return UIColor::gray(1, 0.1);
}

// A colour from top to bottom: where, and how much of it.
struct FadeStop {
    double location, opacity;
};
GradientFill flowFade(const UIColor& color, std::initializer_list<FadeStop> stops);
// Makes white words readable at the foot of any picture.
GradientFill bottomScrim();

UIFont displayFont(double size, UIFontWeight weight);
UIFont bodyFont(double size, UIFontWeight weight = UIFontWeight::regular);

// A headline; one part of it has another colour. It wraps and is never cut.
struct FlowTitle {
    QString title;
    QString accent = {};
    QString tail = {};
    UIColor accentColor = flowPink();
    NSTextAlignment alignment = NSTextAlignment::left;

    View sized(double size) const;
};
// A few quiet lines under it.
View flowSubtitle(const char* key, const UIFont& font, const UIColor& color, double lineSpacing = 3);

// A picture of the resources, read once for each place. One that is missing shows nothing.
struct FlowPicture {
    QString name;

    struct State : ObservableObject {
        explicit State(const FlowPicture& picture);
        const Ref<UIImage> image;
    };
    View body(const Ref<State>& s) const;
    bool operator==(const FlowPicture&) const = default;
};
// Covers the screen; what the alignment names stays in sight.
View FullBleedImage(const QString& name, const Alignment& alignment = Top);

// A wide page: the picture in its own shape at the right, the words at the left, both in the middle of the height.
View WordsBesidePicture(const UIColor& ground, const View& words, const View& picture);

// The next step. A page has one.
struct CTAButton {
    enum class Style { gradient, dark };

    QString title;
    Action action;
    // A smaller second line.
    std::optional<QString> en = {};
    Style style = Style::gradient;

    View body() const;
};

// How far one has come, on dark ground.
struct Dots {
    int total;
    int index;

    View body() const;
    bool operator==(const Dots&) const = default;
};

// Comes up into its place once.
View fadeUp(const View& content);

// Pictures of templates, for as long as the catalogue has not answered.
constexpr int templatePreviews = 29;
QString templatePreviewName(int index);
