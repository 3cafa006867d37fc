/*
 * Draws one day cell from a Look and an optional number, which may be set in either order. Both
 * setters end in updateContent, which rebuilds the text and then has updateAppearance choose the
 * colours and the marking shape; a change of state needs only the latter. Sizes and corners wait
 * for layoutSubviews.
 */
#include "Vantile/calendar/CalendarDayButton.h"

#include "Vantile/calendar/spacedText.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

CalendarDayButton::CalendarDayButton()
    : imageView(make<UIImageView>())
    , titleLabel(make<UILabel>()) {
    imageView->setContentMode(UIViewContentMode::scaleAspectFit);
    titleLabel->setTextAlignment(NSTextAlignment::center);
    titleLabel->setAdjustsFontSizeToFitWidth(true);
    titleLabel->setMinimumScaleFactor(0.5);
    // The image goes in first, so that the number is drawn on top of the shape.
    addSubview(imageView);
    addSubview(titleLabel);
}

void CalendarDayButton::setLook(const Look& next) {
    look = next;
    const bool isDecorated = look.cellDecoration != CellDecoration::none;
    layer()->setBorderColor(look.cellDecorationColor);
    layer()->setBorderWidth(isDecorated ? 0.5 : 0);
    // The size of the shape and the corner radius come from the look but are worked out in
    // layoutSubviews, so a new look must ask for a layout.
    setNeedsLayout();
    updateContent();
}

void CalendarDayButton::setNumber(std::optional<int> next, bool isOnWeekend) {
    number = next;
    isWeekend = isOnWeekend;
    updateContent();
}

void CalendarDayButton::updateContent() {
    titleLabel->setAttributedText(number ? spacedText(QString::number(*number), {.font = look.font}, look.kerning)
                                         : NSAttributedString());
    // Comes after the new text, since in UIKit setting an attributed text can replace the label's
    // colour.
    updateAppearance();
}

void CalendarDayButton::updateAppearance() {
    // An empty cell shows no mark even while it is selected. On a marked day the selected colour
    // wins over that of the weekend.
    const bool isMarked = isSelected() && number;
    titleLabel->setTextColor(isMarked    ? look.selectedTextColor
                             : isWeekend ? look.weekendTextColor
                                         : look.normalTextColor);
    imageView->setImage(isMarked ? symbolImage(look.selectedBackgroundID) : nullptr);
    imageView->setTintColor(look.selectedBackgroundColor);
}

void CalendarDayButton::layoutSubviews() {
    // A width of 40 and a scale of 1.5 give (40 - 60) / 2 = -10, and a negative inset enlarges the
    // frame by 10 on each side. A scale of 0.5 gives a margin of 10.
    const double width = bounds().width(), margin = (width - width * look.selectedShapeScale) / 2;
    imageView->setFrame(bounds().insetBy(margin, margin));
    titleLabel->setFrame(bounds().insetBy(2, 2));
    layer()->setCornerRadius(look.cellDecoration == CellDecoration::circle          ? width / 2
                             : look.cellDecoration == CellDecoration::roundedSquare ? 5
                                                                                    : 0);
}
