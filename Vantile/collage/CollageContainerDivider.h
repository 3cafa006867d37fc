#pragma once

#include "platform/ui/UIView.h"

#include <QString>

class CAShapeLayer;

// A line between the cells of a collage. It is as large as the canvas.
class CollageContainerDivider final : public UIView {
public:
    CollageContainerDivider(const QString& pathString, const UIColor& borderColor, double borderWidth);

    const QString pathString;
    void setBorderColor(const UIColor& color);
    void setBorderWidth(double width);

    void layoutSubviews() override;

private:
    CAShapeLayer& line() const;
};
