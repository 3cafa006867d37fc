#pragma once

#include "PellamComponents/BigSlider.h"
#include "platform/declarative/Binding.h"
#include "platform/declarative/Representable.h"
#include "platform/ui/UISegmentedControl.h"

#include <QStringList>

class ColorPickerView;
class Font;
class FontModel;
class FontsView;
struct Gradient;

// Classic controls on declarative pages. What a program writes into them comes back to nobody.

// The list itself stays when the page is built anew.
struct FontsViewRepresentable {
    Ref<FontsView> fontsView;
    Ref<Font> font;
    std::optional<QString> customText;
    std::function<void(const Ref<FontModel>&)> onChange;

    Ref<FontsView> makeUIView() const;
    void updateUIView(FontsView& view) const;
};

struct ColorPickerViewRepresentable {
    Ref<ColorPickerView> colorPicker;
    Binding<Gradient> gradient;
    bool supportsGradients;

    struct Coordinator : Object {
        std::optional<bool> supportsGradients;
    };
    Ref<ColorPickerView> makeUIView(const Ref<Coordinator>&) const;
    void updateUIView(ColorPickerView& view, const Ref<Coordinator>& known) const;
};

struct BigSliderRepresentable {
    Binding<double> value;
    QString title; // a text, or the key of one
    double from, to;
    double valueMultiplier = 1;
    std::vector<double> additionalPoints;
    std::function<QString(double)> valueDescription;

    Ref<BigSlider> makeUIView() const;
    void updateUIView(BigSlider& view) const;
};

// The chosen one lights up.
struct SegmentsRepresentable {
    QStringList titles;
    int selected;
    std::function<void(int)> choose;

    Ref<UISegmentedControl> makeUIView() const;
    void updateUIView(UISegmentedControl& view) const;
};
