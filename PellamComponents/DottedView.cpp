#include "PellamComponents/DottedView.h"

#include "platform/graphics/UIImage.h"

DottedView::DottedView(const CGRect& frame)
    : UIView(frame) {
    setBackgroundColor(UIColor::named(QStringLiteral("magnetColor")));
    setUserInteractionEnabled(false);
}

void DottedView::setDotted(bool isDotted) {
    if (dotted == isDotted) return;
    dotted = isDotted;
    setBackgroundColor(isDotted ? UIColor::pattern(UIImage::named(QStringLiteral("dottedLine")))
                                : UIColor::named(QStringLiteral("magnetColor")));
}
