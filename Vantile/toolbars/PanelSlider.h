#pragma once

#include "platform/foundation/NumberTexts.h"
#include "platform/foundation/Object.h"

#include <QString>

#include <functional>

class BigSlider;
class SmallColorPickerView;
class UIView;

QString integerText(double value);
// With the number that the card offers in which a value is typed.
QString wholePercentText(double fraction);

// The sliders of panels: under a title, in the middle between the sides.
Ref<BigSlider> panelSlider(const QString& title, double from, double to, const std::function<QString(double)>& text);
void placeInPanel(BigSlider& slider, const UIView& panel, double top);
// Colours below them, down to the foot of the panel at most.
void placeInPanel(SmallColorPickerView& colors, const UIView& panel, double top);
