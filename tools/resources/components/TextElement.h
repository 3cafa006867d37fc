#pragma once

#include "platform/foundation/Object.h"

#include <QRect>
#include <QString>

#include <cstdint>
#include <functional>

class EditorPreviewModel;
class Font;
class ItemAdditionalInfo;
struct CGSize;

// What makes a text more than letters.
using Effects = std::function<void(ItemAdditionalInfo&)>;
Effects plate(std::uint32_t color, double radius = 0.3, double inset = -0.5);
Effects outline(std::uint32_t color, double size);
Effects shadow(std::uint32_t color, CGSize offset, double radius, double opacity = 1);
Effects both(const Effects& one, const Effects& other);

// A text with its picture. Its place on the page is still to be set; `turn` is in degrees.
Ref<EditorPreviewModel> textElement(const QString& words, const Ref<Font>& font, const Effects& effects, double turn);

// The smallest rectangle that holds all that can be seen.
QRect inkOf(const class QImage& picture);
