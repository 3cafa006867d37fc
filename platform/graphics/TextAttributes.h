#pragma once

#include "platform/graphics/Geometry.h"
#include "platform/graphics/UIColor.h"
#include "platform/graphics/UIFont.h"

#include <QUrl>

#include <optional>

// The numbers are stored.
enum class NSTextAlignment { left, center, right, justified, natural };

enum class NSLineBreakMode { byWordWrapping, byClipping, byTruncatingTail, byTruncatingMiddle, byCharWrapping };

struct NSParagraphStyle {
    NSTextAlignment alignment = NSTextAlignment::natural;
    // Of the height of the font; what is added or taken away stands above the letters.
    double lineHeightMultiple = 1;
    // Between two lines.
    double lineSpacing = 0;
    // Between two paragraphs, on top of the line spacing.
    double paragraphSpacing = 0;

    bool operator==(const NSParagraphStyle&) const = default;
};

struct NSShadow {
    CGSize offset;
    double blurRadius = 0;
    UIColor color = UIColor::gray(0, 1.0 / 3);

    bool operator==(const NSShadow&) const = default;
};

// A picture among the letters. It stands in the text as `character`.
struct NSTextAttachment {
    static constexpr char16_t character = 0xFFFC;

    // A template takes the colour of the text.
    Ref<UIImage> image;
    // From the place on the baseline where a letter would begin.
    CGRect bounds;

    bool operator==(const NSTextAttachment&) const = default;
};

// The numbers are part of what callers hand on.
enum class NSUnderlineStyle { none = 0, single = 1, thick = 2, double_ = 9 };

// How a stretch of text looks. What is not set falls back to black letters of 12 points.
struct TextAttributes {
    std::optional<UIFont> font = {};
    std::optional<UIColor> foregroundColor = {};
    std::optional<UIColor> backgroundColor = {};
    // Added after every letter, the last one too.
    std::optional<double> kern = {};
    // Upwards.
    std::optional<double> baselineOffset = {};
    std::optional<NSParagraphStyle> paragraphStyle = {};
    // In points. Below 0 the letters are filled as well.
    std::optional<double> strokeWidth = {};
    // Without it, strokes have the foreground colour.
    std::optional<UIColor> strokeColor = {};
    std::optional<NSShadow> shadow = {};
    std::optional<NSUnderlineStyle> underlineStyle = {};
    std::optional<NSUnderlineStyle> strikethroughStyle = {};
    std::optional<UIColor> strikethroughColor = {};
    std::optional<QUrl> link = {};
    std::optional<NSTextAttachment> attachment = {};

    // These, but what the others set wins.
    TextAttributes merging(const TextAttributes& others) const;

    bool operator==(const TextAttributes&) const = default;
};
